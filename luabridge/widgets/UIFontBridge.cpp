// The scripts' fonts and materials: assets that sit on a node of a view.
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/views/UIMaterial.h"

namespace client {
namespace {

// Gives scripts two classes, one for fonts and one for materials. The empty structs are mere tags:
// each has its own describe overload, which gives the class its script name and lists its
// functions. Most entries pass a member function on through Widgets, while lambdas cover calls
// whose arguments or missing-part handling differ. A script names a widget by the id of its view
// and the id of the component in it.
struct UIFontBridge {};
struct UIMaterialBridge {};

void describe(LuaClass<UIFontBridge>& c) {
  using F = UIFont;
  c.name("luaBridge.UIBridge.UIFontBridge");
  Widgets<F> w(c);
  w.rw("texWidth", &F::texWidth, &F::setTexWidth).rw("texHeight", &F::texHeight, &F::setTexHeight);
  w.rw("spriteName", &F::spriteName, &F::setSpriteName).rw("defaultSize", &F::defaultSize, &F::setDefaultSize);
  w.fn("isValid", &F::isValid).fn("isDynamic", &F::isDynamic).fn("hasSymbols", &F::hasSymbols);
  w.fn("premultipliedAlphaShader", &F::premultipliedAlphaShader).fn("packedFontShader", &F::packedFontShader);
  w.fn("MarkAsChanged", &F::MarkAsChanged).fn("UpdateUVRect", &F::UpdateUVRect).fn("UsesSprite", &F::UsesSprite);
  w.fn("AddSymbol", &F::AddSymbol).fn("RemoveSymbol", &F::RemoveSymbol);
  w.fn("RenameSymbolBefore", &F::RenameSymbolBefore);
}

// None for a part that is missing or of another class; a missing view is an error all the same.
UIMaterial* materialIfAny(int32_t fatherId, int32_t componentId) {
  // Has to come before the lookup: callers take the null from below as "nothing to do", so a
  // missing view would otherwise pass in silence.
  requireInterface(fatherId);
  return as<UIMaterial>(uiDirectory().component(fatherId, componentId));
}

// A named property, on an object of the bridge.
template <class V, auto get, auto set>
void property(LuaClass<UIMaterialBridge>& c, const char* getName, const char* setName) {
  // The property's name arrives with each call, while the accessor pair is fixed at compile time.
  // So the lambdas capture nothing, and each use of the template makes two functions of its own.
  c.fn(getName, [](Self, Ui<UIMaterial> m, std::string_view name) { return ((*m).*get)(name); });
  c.fn(setName, [](Self, Ui<UIMaterial> m, std::string_view name, V v) { ((*m).*set)(name, v); });
}

void describe(LuaClass<UIMaterialBridge>& c) {
  using M = UIMaterial;
  c.name("luaBridge.UIBridge.UIMaterialBridge");
  Widgets<M> w(c);
  w.rw("GetTextureOffset", "SetTextureOffset", &M::GetTextureOffset, &M::SetTextureOffset);
  w.rw("GetMainTexOffset", "SetMainTexOffset", &M::GetMainTexOffset, &M::SetMainTexOffset);
  w.rw("GetTex2Offset", "SetTex2Offset", &M::GetTex2Offset, &M::SetTex2Offset);
  // Takes the two ids as plain numbers and looks the material up itself, so that a missing
  // component skips the call without an error. The same holds for the next function.
  c.fn("SetMainTexAlpha", [](int32_t fatherId, int32_t componentId, float a) {
    if (M* m = materialIfAny(fatherId, componentId)) m->SetMainTexAlpha(a);
  });
  c.fn("SetAlphaPropertyBlock", [](int32_t fatherId, int32_t componentId, float a) {
    if (M* m = materialIfAny(fatherId, componentId)) m->SetAlphaPropertyBlock(a);
  });
  // The value type must be spelled out, because only the setter's last parameter uses it and
  // nothing in the call would let it be deduced.
  property<Color, &M::GetColor, &M::SetColor>(c, "GetColor", "SetColor");
  property<int32_t, &M::GetInt, &M::SetInt>(c, "GetInt", "SetInt");
  property<float, &M::GetFloat, &M::SetFloat>(c, "GetFloat", "SetFloat");
  property<Vec4, &M::GetVector, &M::SetVector>(c, "GetVector", "SetVector");
}

}  // namespace

void bindFontAndMaterialBridges(LuaState& lua) {
  bindLua<UIFontBridge>(lua);
  bindLua<UIMaterialBridge>(lua);
}

}  // namespace client
