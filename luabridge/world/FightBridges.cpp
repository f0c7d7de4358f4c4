// What a fight shows beside its figures: the atlas of the floating numbers, and loot on the ground.
#include "core/LDebug.h"
#include "core/text/StringProxy.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/UIObjectSingleton.h"
#include "objects/drops/DPBackground.h"
#include "objects/drops/DropItemHandler.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/lua/bind.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"
#include "ui/sprites/UIAtlas.h"

namespace client {

struct DPItemBridgeManager {};

// CCore.LostHpBridgeManager.Ins:SetFlowEffect(callId) has the atlas loaded, once a run.
struct LostHpBridgeManager {
  bool hasinit = false;
  bool SetFlowEffect(int32_t callId);
  static void describe(ClassOf<LostHpBridgeManager>& c) {
    c.name("CCore.LostHpBridgeManager").msg("SetFlowEffect", &LostHpBridgeManager::SetFlowEffect);
  }
};

namespace {

// --- Numbers

// A sprite is called "a_b_TYPE" or "a_b_TYPE_SIGN". Scripts give the type a number, which counts in hundreds; the signs
// 1 to 9 add themselves, "+" 10, "-" 11 and "0" 12.
int32_t keyOf(std::string_view spriteName) {
  const std::vector<std::string_view> parts = splitViews(spriteName, "_");
  if (parts.size() != 3 && parts.size() != 4) return -1;
  const uint32_t type = uint32_t(CsCallLuaMgr::GetFightResultKeyByType(parts[2])) * 100;
  if (parts.size() == 3) return int32_t(type);
  const std::string_view sign = parts[3];
  return int32_t(type + (sign == "+" ? 10 : sign == "-" ? 11 : sign == "0" ? 12 : StringProxy::String2Int(sign)));
}

void loadAltas(SceneObject& go) {
  auto* atlas = go.get<UIAtlas>();
  const Texture* texture = atlas ? atlas->texture() : nullptr;
  if (!texture) return;
  std::vector<AtlasInfo> infos;
  for (const auto& sprite : UIAtlas::SpriteList(atlas->spriteList())) {  // a copy: scripts run meanwhile
    if (const int32_t key = keyOf(sprite->name))
      infos.emplace_back().SetInfo(key, *sprite, texture->width(), texture->height());
  }
  FloatStringEffectManager::Inst()->SetUIAtlas(infos, atlas->spriteMaterial(), eCombineType::eCT_ImageTrans);
  // For good: a window may use the same atlas, and have it unloaded with its end.
  ResourceSingleton::Inst()->GetResource(UIObjectSingleton::Inst()->GetUIResourceId("pre_fightword"));
}

std::shared_ptr<LostHpBridgeManager> lostHp;

// It comes twice for a template that was loaded already, and again for scripts that have started anew.
void install(SceneObject& go, int32_t callId) {
  if (Atlas::GetInst().IsEmpty(eCombineType::eCT_ImageTrans)) loadAltas(go);
  go.setActive(false);
  CallBackManager::CallOnLoadComplete(callId, LoadCompleteVo{.value0 = {callId}});
}

// None comes of a damaged template; then scripts may ask once more.
void UILostHpLoadOver(const Value& loaded, int32_t callId, const Value&) {
  if (SceneObject* go = InstanceAs<SceneObject>(loaded))
    install(*go, callId);
  else if (lostHp)
    lostHp->hasinit = false;
}

// --- Loot

DPItem& item(int32_t id) {
  const DPBackground* all = DropItemHandler::background();
  if (DPItem* found = all ? all->Find(id) : nullptr) return *found;
  throw Error("there is no drop item " + toText(id));
}

void CreateItem(int32_t id) {
  if (DPBackground* all = DropItemHandler::background())
    all->CreateItem(id);
  else
    LDebug::Error("DPItemBridgeManager->CreateItem id = ", toText(id) + ": the model of drop items isn't loaded");
}

}  // namespace

bool LostHpBridgeManager::SetFlowEffect(int32_t callId) {
  if (std::exchange(hasinit, true)) return false;
  if (SceneObject* go =
          UIObjectSingleton::Inst()->CreateUIByName("pre_fightword", callId, {}, bind<&UILostHpLoadOver>(), 1))
    install(*go, callId);
  return true;
}

void describe(LuaClass<LostHpBridgeManager>& c) {
  c.name("CCore.LostHpBridgeManager").whole();
  c.value("Ins", [] { return lostHp; }).value("_instance", [] { return lostHp; });
}

void describe(LuaClass<DPItemBridgeManager>& c) {
  c.name("luaBridge.manager.DPItemBridgeManager");
  c.fn("CreateItem", &CreateItem);
  c.fn("Release", [](int32_t id) { item(id).Release(); });
  c.fn("SetPos", [](int32_t id, float x, float y, float z) { item(id).SetPosition({x, y, z}); });
}

void bindFightBridges(LuaState& lua) {
  registerClass<LostHpBridgeManager>();
  lostHp = std::make_shared<LostHpBridgeManager>();
  bindLua<LostHpBridgeManager>(lua);
  bindLua<DPItemBridgeManager>(lua);
}

}  // namespace client
