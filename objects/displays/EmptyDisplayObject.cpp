/*
 * Keeps one scene node and what is parented to it: at most one display, held by a weak reference,
 * and a list of features, each with its own loaded resource. Both arrive by callback: the display
 * is parented when it reports that it is initialised, a feature when its resource has loaded.
 * Removal therefore has to withdraw the callback as well as the object. Destroy takes everything
 * off the node before the node itself goes.
 */
#include "objects/displays/EmptyDisplayObject.h"

#include <utility>

#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

EmptyDisplayObject::EmptyDisplayObject(uint32_t handle, eWorldType world, Vec3 position, Vec3 direction, float size)
    : LeakTracker("emptydis"), m_nHandle(handle), m_world(world), m_emtpy(SceneObject::make("emptyObject")) {
  SetPosition(position);
  SetDir(direction);
  SetSize(size);
}

void EmptyDisplayObject::SetPosition(Vec3 v) { m_emtpy->transform().setLocalPosition(v); }
void EmptyDisplayObject::SetDir(Vec3 degrees) { m_emtpy->transform().setEuler(degrees); }
void EmptyDisplayObject::SetSize(float s) { m_emtpy->transform().setLocalScale(Vec3(s)); }

void EmptyDisplayObject::SetShow(bool show) {
  m_bShow = show;
  // Both flags decide. A call with true while off stage is remembered in m_bShow but leaves the
  // node inactive.
  m_emtpy->setActive(m_bShow && !m_offStage);
}

void EmptyDisplayObject::SetOffStage(bool off) {
  m_offStage = off;
  // Feeding the flag back recomputes the active state without changing what was asked for: after
  // SetShow(true), SetOffStage(true) hides the node and SetOffStage(false) brings it back.
  SetShow(m_bShow);
}

void EmptyDisplayObject::SetWorld(eWorldType world) {
  // Setting the same world again returns here, so it doesn't end an off-stage state.
  if (std::exchange(m_world, world) == world) return;
  SetOffStage(false);
  // A feature that is still loading has no node yet. OnAttResLoaded reads m_world when it makes
  // the node, so that one gets the new layer too.
  for (const Attachment& attachment : m_attachments)
    if (attachment.node) attachment.node->setLayerOfAll(CullLayerDefine::World2Layer(world));
}

// --- The display

uint32_t EmptyDisplayObject::AttachDisplayObject(int32_t displayId, Vec3 offset, Vec3 direction, float size) {
  // A display that is already due for destruction doesn't block a new one. The removal below then
  // clears it before m_display is overwritten.
  if (const auto display = m_display.lock(); display && !display->bWillDestroy()) {
    LDebug::Error("EmptyDisplayObject only can attach an displayobject---");
    return 0;
  }
  RemoveAttachedDisplayObject();
  DisplayObjectInfo* request = DisplayObjectInfo::Take();
  request->_displayID = displayId;
  request->_fSize = size;
  request->_world = m_world;
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  const uint32_t handle =
      objects.CreateDisplayObject(request, 0, {}, bind<&EmptyDisplayObject::OnInitedDisplayObject>(this), {}, {});
  // With no object under the handle there is nothing to place or to hold weakly, so the bare
  // number is kept for RemoveAttachedDisplayObject.
  if (DisplayObjectVx* display = objects.GetDisplayObject(handle)) {
    m_display = display->weak_from_this();
    display->motion().SetDirectionXYZ(direction);
    display->motion().SetPosXYZ(offset.x, offset.y, offset.z);
  } else {
    m_nAttachDisplay = handle;
  }
  return handle;
}

// Its place, turn and size count from the anchor now.
void EmptyDisplayObject::OnInitedDisplayObject(DisplayObjectVx& display, int32_t, const Value&) {
  if (m_emtpy && display.node()) display._GetInnerObject()->SetParent(m_emtpy.get());
}

void EmptyDisplayObject::RemoveAttachedDisplayObject() {
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  if (const uint32_t none = std::exchange(m_nAttachDisplay, 0); !objects.GetDisplayObject(none))
    objects.DeleteDisplayObject(none);
  const auto display = std::exchange(m_display, {}).lock();
  if (!display) return;
  // Withdrawn before the display is let go, or one still on its way could be hung on this anchor
  // afterwards.
  display->RemoveCreatedCallBack(bind<&EmptyDisplayObject::OnInitedDisplayObject>(this));
  if (display->node()) display->_GetInnerObject()->SetParent(nullptr);
  // A display already due for destruction is still unparented above; just the second delete is
  // skipped.
  if (!display->bWillDestroy()) objects.DeleteDisplayObject(display->GetDisplayHandle());
}

// --- The features

void EmptyDisplayObject::AttachObject(const std::string& name, Vec3 offset, Vec3 rotation, float size) {
  const int32_t id = FeatureCsv::Table()->GetFeatureIdByName(name);
  if (id == 0) return LDebug::Error("EmptyDisplayObject Attach res is not exist---", name);
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const ResourcePtr res = resources.HasResource(id)
                              ? resources.LoadResourceByID(id, bind<&EmptyDisplayObject::OnAttResLoaded>(this), 2)
                              : nullptr;
  if (!res) return LDebug::Warning("EmptyDisplayObject Attach res is not exist, skip play---", name);
  // The entry must be in the list before OnAttResLoaded runs, because that method finds its work
  // by comparing resources in the list. The direct call after it serves a resource that was loaded
  // already.
  m_attachments.push_back({name, {offset, Vec3(size), rotation}, res});
  if (res->IsLoaded()) OnAttResLoaded(res);
}

void EmptyDisplayObject::OnAttResLoaded(const ResourcePtr& res) {
  for (Attachment& attachment : m_attachments) {
    // Several entries may share one resource, and one call fills them all. The everSet test makes
    // repeated calls harmless: a node that was made once is not made again, even if it has been
    // destroyed since.
    if (attachment.res != res || attachment.node.everSet() || !m_emtpy) continue;
    try {
      attachment.node =
          InstanceAs<SceneObject>(res->InstantiateGameObjectAndCombine(CullLayerDefine::World2Layer(m_world)));
    } catch (const std::exception& e) {
      logError("EmptyDisplayObject.OnAttResLoaded resid = " + toText(res->ResID()) + "\n" + e.what());
    }
    if (!attachment.node) continue;
    Transform& transform = attachment.node->transform();
    transform.setParent(&m_emtpy->transform(), Transform::Keep::Local);
    transform.setLocalPosition(attachment.place.position);
    transform.setLocalEuler(attachment.place.rotation);
    transform.setLocalScale(attachment.place.scale);
  }
}

void EmptyDisplayObject::SetFirstAttachTransform(Vec3 offset, Vec3 rotation, float size) {
  // Changes the stored place, which is read when the node is made. A node that exists already
  // doesn't move.
  if (!m_attachments.empty()) m_attachments.front().place = {offset, Vec3(size), rotation};
}

void EmptyDisplayObject::release(Attachment& attachment) {
  if (attachment.node) attachment.node->transform().setParent(nullptr, Transform::Keep::Local);
  // Tests everSet and not the node itself, so an instance is handed back to its resource even if
  // its node has gone in the meantime.
  if (attachment.node.everSet()) attachment.res->DestroyGameObject(attachment.node);
  ResourceSingleton::Inst()->UnLoadResource(attachment.res, bind<&EmptyDisplayObject::OnAttResLoaded>(this));
}

void EmptyDisplayObject::DetachObject(const std::string& name) {
  for (Attachment& attachment : m_attachments)
    if (attachment.name == name) release(attachment);
  // Erased after the loop, since release still needs each entry's node and resource.
  std::erase_if(m_attachments, [&](const Attachment& attachment) { return attachment.name == name; });
}

void EmptyDisplayObject::Destroy() {
  RemoveAttachedDisplayObject();
  // The member is emptied before the first release, so a load callback during the loop finds no
  // entry to fill.
  for (Attachment& attachment : std::exchange(m_attachments, {})) release(attachment);
  destroy(m_emtpy);
}

}  // namespace client
