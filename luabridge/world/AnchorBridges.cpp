// Anchors, on which scripts hang models and effects, and resources whose bytes scripts read themselves.
#include "engine/lua/CsCallLuaMgr.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/lua/bind.h"
#include "resources/ResourceManager.h"
#include "resources/ResourceSingleton.h"

namespace client {

struct EmptyDisplayObjectBridge {};
struct CustomResourceBridgeManager {};

namespace {

EmptyDisplayObject* find(uint32_t handle) { return ObjectSingleton::Inst()->GetEmptyDisplayObject(handle); }
// A handle that names no anchor: the call does nothing and answers 0.
using Anchor = Handle<&find>;

// Each request has a callback and a reference of its own.
void OnLoaded(const ResourcePtr& res) {
  Bytes content;
  if (const StreamPtr& stream = res->GetStream(); stream && res->IsLoaded()) {
    stream->Seek(0);
    content = stream->ReadView(stream->Length()).copy();
    stream->Seek(0);
  }
  CsCallLuaMgr::CsCallCustomResLoaded(res->GetOrgName(), content);
  ResourceSingleton::Inst()->UnLoadResource(res);
}

bool LoadCustomResource(const std::string& name) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  // One that was read a moment ago is still there, but without its bytes: it must be read again.
  if (ResourceManager* files = resources.GetManager(eResType::eCustom)) files->UnLoadUnRefResource();
  const ResourcePtr res = resources.LoadResourceByID(
      FeatureCsv::Table()->GetFeatureIdByName(name), [](const ResourcePtr& one) { OnLoaded(one); }, 1);
  if (!res) throw NullReference("there is no resource " + name);
  if (res->IsLoaded()) OnLoaded(res);
  return true;
}

}  // namespace

void describe(LuaClass<EmptyDisplayObjectBridge>& c) {
  c.name("luaBridge.manager.EmptyDisplayObjectBridge");
  c.fn("AttachObject", [](Anchor a, const std::string& name, Vec3 offset, Vec3 dir, float size) {
    a->AttachObject(name, offset, dir, size);
  });
  c.fn("DetachObject", [](Anchor a, const std::string& name) { a->DetachObject(name); });
  c.fn("AttachDisplayObject", [](Anchor a, int32_t row, Vec3 offset, Vec3 dir, float size) {
    return a->AttachDisplayObject(row, offset, dir, size);
  });
  c.fn("RemoveAttachedDisplayObject", [](Anchor a) { a->RemoveAttachedDisplayObject(); });
  c.fn("SetSize", [](Anchor a, float size) { a->SetSize(size); });
  c.fn("setPosXYZ", [](Anchor a, float x, float y, float z) { a->SetPosition({x, y, z}); });
}

void describe(LuaClass<CustomResourceBridgeManager>& c) {
  c.name("luaBridge.manager.CustomResourceBridgeManager").fn("LoadCustomResource", &LoadCustomResource);
}

void bindAnchorBridges(LuaState& lua) {
  bindLua<EmptyDisplayObjectBridge>(lua);
  bindLua<CustomResourceBridgeManager>(lua);
}

}  // namespace client
