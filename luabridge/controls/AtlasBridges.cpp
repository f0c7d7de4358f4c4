// The scripts' atlases, and what all kinds of sprite share.
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "ui/sprites/UISprite.h"

namespace client {
namespace {

// The part is an atlas, or a sprite that has one.
UIAtlas* findAtlas(int32_t fatherId, int32_t componentId) {
  // Throws for a dead interface, so below this only the part itself can be missing.
  requireInterface(fatherId);
  Component* part = uiDirectory().component(fatherId, componentId);
  const auto* sprite = as<UISprite>(part);
  return sprite ? sprite->atlas() : as<UIAtlas>(part);
}

// The method is a template argument, so each instance is a plain function that c.fn can take by
// address: onAtlas<&A::setPixelSize, float> takes the two numbers and a float. The argument types
// must be spelled out there, since nothing is passed to deduce them from.
template <auto method, class... A>
auto onAtlas(int32_t fatherId, int32_t componentId, A... arguments) {
  return (*Ref<UIAtlas>(findAtlas(fatherId, componentId)).*method)(arguments...);
}

struct UIAtlasBridge {};
// These don't go through Widgets<UIAtlas>, which would refuse a sprite: findAtlas accepts one and
// goes on to its atlas. So pixelSizeSet on a sprite changes the atlas, not the sprite.
void describe(LuaClass<UIAtlasBridge>& c) {
  using A = UIAtlas;
  c.name("luaBridge.UIBridge.UIAtlasBridge");
  c.fn("GetAtlas", &findAtlas).fn("premultipliedAlpha", &onAtlas<&A::premultipliedAlpha>);
  c.fn("pixelSize", &onAtlas<&A::pixelSize>).fn("pixelSizeSet", &onAtlas<&A::setPixelSize, float>);
  c.fn("GetRandomSprite", &onAtlas<&A::GetRandomSprite, std::string>);
  // The lambda fills in the method's own argument, so scripts pass just the two numbers.
  c.fn("GetListOfSprites", [](int32_t f, int32_t part) { return onAtlas<&A::GetListOfSprites>(f, part, ""); });
  c.fn("GetListOfSpritesMatch", &onAtlas<&A::GetListOfSpritesMatch, std::string_view>);
  c.fn("SortAlphabetically", &onAtlas<&A::SortAlphabetically>).fn("MarkAsChanged", &onAtlas<&A::MarkAsChanged>);
  c.fn("MarkSpriteListAsChanged", &onAtlas<&A::MarkSpriteListAsChanged>);
}

struct UIBasicSpriteBridge {};
void describe(LuaClass<UIBasicSpriteBridge>& c) {
  using S = UIBasicSprite;
  c.name("luaBridge.UIBridge.UIBasicSpriteBridge");
  Widgets<S> w(c);
  w.rw("fillAmount", &S::fillAmount, &S::setFillAmount).rw("invert", &S::invert, &S::setInvert);
  w.fn("hasBorder", &S::hasBorder).fn("GetMinWidth", &S::GetMinWidth).fn("GetMinHeight", &S::GetMinHeight);
  w.fn("GetPremultipliedAlpha", &S::GetPremultipliedAlpha).fn("GetPixelSize", &S::GetPixelSize);
  c.fn("InitTempData", [] {});
}

}  // namespace

void bindAtlasBridges(LuaState& lua) {
  bindLua<UIAtlasBridge>(lua);
  bindLua<UIBasicSpriteBridge>(lua);
}

}  // namespace client
