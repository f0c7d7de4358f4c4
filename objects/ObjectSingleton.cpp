// The frame, the news for all, and the end. Displays are made and deleted in manager/ObjectSingletonDisplays.cpp.
#include "objects/ObjectSingleton.h"

#include "core/Describing.h"
#include "core/LDebug.h"
#include "core/Records.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "objects/UIObjectFactory.h"
#include "objects/UIObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/drops/DropItemHandler.h"
#include "objects/engine/CreationRecords.h"
#include "objects/engine/DynamicObject.h"
#include "objects/equipment/EquipData.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/PhysicsFeature.h"
#include "objects/features/ShadowFeature.h"
#include "objects/manager/DisplayReport.h"
#include "objects/manager/MovingCounts.h"
#include "objects/manager/Registrations.h"
#include "platform/base/log.h"
#include "platform/registry/registry.h"

namespace client {

// Runs the frame for displays and engine objects and ends them all together. SingletonUpdate asks
// for each display whether its category is hidden and keeps the answer in m_maskedOut; LateUpdate
// and PrepareRender of that frame go by these bits, so it has to run before PrepareRender. Deleted
// displays wait in m_destroyQueue and end a few at a time in UpdateForDestroy and OnRestTime.
// Changes of shadow, scale or quality are passed on to those that are alive. Through describe,
// scripts reach the manager, with picking and shielding shown as if they were its own members.
ObjectSingleton::ObjectSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eObjectsSingleton, eSingletonDeclare::eObjectsSingleton) {}
// Stands here and not in the header, where EquipData is only declared: unique_ptr needs the whole
// type to delete it.
ObjectSingleton::~ObjectSingleton() = default;

// Handed to openOfPart as template arguments, these two lead from the manager to the part that
// owns the member.
static constexpr auto itsPicking = [](ObjectSingleton& objects) -> ObjectPicking& { return objects.picking(); };
static constexpr auto itsShield = [](ObjectSingleton& objects) -> ShieldPolicy& { return objects.shield(); };

void ObjectSingleton::describe(ClassOf<ObjectSingleton>& c) {
  using Self = ObjectSingleton;
  c.name("ObjectSingleton").open("Inst", &Inst).fn("DebugPrintDisplay", &DebugPrintDisplay);
  c.var("s_bUseShieldStrategy", &s_bUseShieldStrategy).var("s_bAutoUnshield", &s_bAutoUnshield);
  c.var("sForceShowShadowWhenShield", &sForceShowShadowWhenShield);
  // These counts read 0 while there is no instance, so a script may ask at any time.
  c.open("UIObjectNums", +[] { return UIObjectSingleton::Inst() ? UIObjectSingleton::Inst()->GetUIObjectNums() : 0; });
  c.open("ObjectNums", +[] { return Inst() ? Inst()->GetObjectsNum() : 0; });
  c.open("DisplayObjectVxNums", +[] { return Inst() ? Inst()->DisplayObjectVxNums() : 0; });
  c.open("EmptyDisplayNums", +[] { return Inst() ? Inst()->EmptyDisplayNums() : 0; });
  c.open("ObjectCacheNums", &Self::ObjectCacheNums).open("ShieldCount", &Self::ShieldCount);
  c.open(
      "EnableLookAndPick", +[](Self& objects) { return objects.picking().EnableLookAndPick(); },
      +[](Self& objects, bool enable) { objects.picking().setEnableLookAndPick(enable); });
  static MovingCounts from;  // scripts may set them, and go on from there
// A script's value is kept as a distance from the running count. Set to 3 while the count is 10,
// `from` becomes -7; when the count reaches 12, the script reads 5. The real count is never
// changed.
#define COUNT(name)                                                \
  c.open(                                                          \
      #name, +[] { return MovingCounts::now().name + from.name; }, \
      +[](int32_t count) { from.name = count - MovingCounts::now().name; });
  EACH(COUNT, AnimObjectNums, BoneNums, BoneObjectNums, EmiterNums, ParticleNums, ParticleObjectNums)
  FOR_SCRIPTS(DeleteDisplayObject, IsNeedCleanup, LookUpObjectWithDisplayId, AddCopyForCutScene, DeleteCopyForCutScene,
              CreateEmptyDisplayObject, DeleteEmptyDisplayObject, DisplayObjectPosDirty, OnMapScaleChange,
              ApplyShadowSetting, m_bgameExit, GetStaticObjectsNums, GetDynamicObjectsNums, GetObjectsNum,
              GetAllDisplayObject, GetDisplayObject, GetEmptyDisplayObject);
  c.msg(
      "_GetObject", +[](const Self& objects, uint32_t handle, bool isStatic) {
        return kept::target(objects._GetObject(handle, isStatic));
      });
  c.msg(
      "GetObjectMap", +[](const Self& objects, bool isStatic) { return kept::value(objects._GetObjectMap(isStatic)); });
  c.fn("CheckResType", &CheckResType).fn("TransResTypeToObjectType", &TransResTypeToObjectType);

#define PICKING(name) openOfPart<itsPicking, &ObjectPicking::name>(c, #name);
  EACH(PICKING, GetMVPObject, SetMVPObject, SetMVPObjectByEngineObjectHandle, SetCameraFollow, SetCameraLookAt,
       RayCastPick, ForceRepick, GetRayObjectResult, GetRayDisplayObjectVxHandle, GetMousePos, SetMousePos);

  c.msg(
      "GetPickResultCollection",
      +[](Self& objects) { return kept::value(objects.picking().GetPickResultCollection()); });

#define SHIELD(name) openOfPart<itsShield, &ShieldPolicy::name>(c, #name);
  EACH(SHIELD, AutoUnShieldDisplay, CheckShield, CheckUnShield, ClearAllShield, ForceUnShield)
  c.fn("CheckMaskDisplay", &ShieldPolicy::CheckMaskDisplay);
  c.var("cUnShieldTime", &ShieldPolicy::cUnShieldTime);
  c.open("s_ShieldStrategyCount", +[] { return Inst() ? Inst()->m_shield.ShieldStrategyCount() : 0; });
}

void ObjectSingleton::InitSingleton() {
  // The flag is static and outlives the manager, so after an UnInitSingleton it would stay true if
  // a new start didn't clear it.
  m_bgameExit = false;
  registerObjectSystem(*this);
  LDebug::Log("init concomitantmanager...");
}

void ObjectSingleton::OnEngineInitedAndProLoadResLoaded() {
  if (GlobalConfig::s_EngineMode == 0) HasDisplayTable();
}

void ObjectSingleton::AddObjectFactory(std::unique_ptr<ObjectFactory> ef) {
  // The type is read before the move: as arguments of one call, the pointer could be emptied
  // before it is asked. The factory must not be null.
  const eObjectType type = ef->GetFactoryType();
  m_objects.AddFactory(type, std::move(ef));
}

// Made on first use. DeleteAllObject releases its resources but keeps the object, so it can be
// used again.
EquipData& ObjectSingleton::EquipCache() {
  if (!m_equipCache) m_equipCache = std::make_unique<EquipData>();
  return *m_equipCache;
}

// --- The frame

// One that throws doesn't keep the others from their turn.
static void eachDisplay(const ObjectSingleton::Displays& displays, auto call) {
  // Only std::exception is caught; anything else leaves the loop and the frame.
  displays.Each([&](DisplayObjectVx& display) {
    try {
      call(display);
    } catch (const std::exception& e) {
      logException("a display's update", e);
    }
  });
}

void ObjectSingleton::SingletonUpdate(float fTime, float fDTime) {
  DropItemHandler::Update();
  RenderObjectVisiableMask::ClearROVCurCount();
  // Handles are given out again, so the bits of the last frame must go. From here on a display
  // counts as shown until its check says otherwise, also when that check throws.
  m_maskedOut.reset();
  eachDisplay(m_displays, [&](DisplayObjectVx& display) {
    const bool seen = ShieldPolicy::CheckMaskDisplay(display);
    m_maskedOut[display.GetDisplayHandle()] = !seen;
    // Whoever mounts a hidden horse vanishes with it.
    const auto* attach = seen ? nullptr : display.findFeature<AttachFeature>();
    // Such a hidden one gets its Update and no more: its bit stays set, so LateUpdate and
    // PrepareRender pass it by.
    if (seen || (attach && attach->ExpectsRider())) display.Update(fTime, fDTime);
  });
  // Engine objects follow the displays in both rounds, and no LateUpdate starts before every
  // Update is through.
  m_objects.Update(fTime, fDTime);
  eachDisplay(m_displays, [&](DisplayObjectVx& display) {
    if (!m_maskedOut[display.GetDisplayHandle()]) display.LateUpdate(fTime, fDTime);
  });
  m_objects.LateUpdate(fTime, fDTime);
}

void ObjectSingleton::UpdateForDestroy(float fTime, float fDTime) {
  m_objects.DeleteWaiting();
  m_destroyQueue.UpdateDelayed(fTime, fDTime);
  // With a speed of 3 up to 4 displays end here, fewer when DestroyOne finds no more. With 0 it is
  // still one a frame, so the queue goes on shrinking.
  for (int32_t left = EngineQualitySet::s_DisplayDestroySpeed + 1; left > 0 && m_destroyQueue.DestroyOne();) --left;
  m_shield.Update();
}

void ObjectSingleton::OnRestTime(float fRestTime) {
  // With a speed of 3 up to 2 more end here, with 1 none. The time is asked anew before each:
  // given 8, it stops once 4 or less are left.
  for (int32_t left = EngineQualitySet::s_DisplayDestroySpeed - 1; left > 0; --left)
    if (GlobalConfig::OneFrameRestTime() <= fRestTime / 2 || !m_destroyQueue.DestroyOne()) return;
}

void ObjectSingleton::PrepareRender() {
  eachDisplay(m_displays, [&](DisplayObjectVx& display) {
    if (!m_maskedOut[display.GetDisplayHandle()]) display.PrepareRender();
  });
  m_picking._LookAndPick();
  ObjectWrapper::ResetInitNum();
}

// --- News for all

void ObjectSingleton::DisplayObjectPosDirty() {
  m_displays.Each([](DisplayObjectVx& display) {
    // A photo stage has heights of its own; whom a story shows elsewhere comes back.
    const DynamicObject* object = display._GetInnerObject();
    const bool led = object && object->LedPose();
    // Leaves out this display only; Each goes on with the next.
    if (!led && display.visibility().worldType() != eWorldType::eTrueWorld) return;
    if (auto* physics = display.findFeature<PhysicsFeature>()) physics->setPosDirty(true);
  });
}

void ObjectSingleton::OnMapScaleChange() {
  for (const bool bStatic : {true, false})
    for (const auto& [handle, object] : m_objects.Objects(bStatic)) object->PositionDirty();
}

void ObjectSingleton::ApplyShadowSetting(Vec4 dir, bool trueWorldShadow) {
  ShadowFeature::s_allowCreateTrueworldShadow = trueWorldShadow;
  ShadowFeature::s_panelShadowDirection.val = dir;
  // Called for its loop alone, which needs the two values above in place.
  FocusSingleton(true);
}

// Does the same whether the focus comes or goes.
void ObjectSingleton::FocusSingleton(bool) {
  m_displays.Each([](DisplayObjectVx& display) { display.look().ApplyShadowSetting(); });
}

void ObjectSingleton::OnEngineQualityLevelChange(int32_t uNewLevel) {
  m_displays.Each([&](DisplayObjectVx& display) {
    // Displays outside the main world keep the level they have.
    if (display.visibility().worldType() == eWorldType::eTrueWorld) display.look().SetQualityLevel(uNewLevel);
  });
  if (UIObjectFactory* quads = UIObjectFactory::Inst())
    uNewLevel == 2 ? quads->ReleaseUnusedShadows() : quads->AddShadows();  // the best quality has soft ones
}

// --- The end

void ObjectSingleton::UnInitSingleton() {
  m_objects.DeleteWaiting();
  // Set before the deleting starts, so what runs because of it already reads true.
  m_bgameExit = true;
  DropItemHandler::End();
  DeleteAllObject();
}

void ObjectSingleton::DeleteAllObject() {
  m_shield.ClearAllShield();
  m_emptyDisplays.Each([&](EmptyDisplayObject& anchor) { DeleteEmptyDisplayObject(anchor.GetHandle()); });
  // Those that hang on others go with these.
  for (const bool bound : {false, true}) {
    m_displays.Each([&](DisplayObjectVx& display) {
      if (display.m_bBindDisplay == bound) DeleteDisplayObject(display.GetDisplayHandle());
    });
    // Has to happen in each round: otherwise the second would meet bound displays whose carriers
    // are merely queued.
    m_destroyQueue.DestroyAll();
  }
  // After the displays, so that one being destroyed can still find its engine objects by handle.
  m_objects.DeleteAll();
  if (UIObjectFactory::Inst()) UIObjectFactory::Inst()->ReleaseUnusedShadows();
  if (m_equipCache) m_equipCache->ReleaseAllResource();
  // A new ObjectPicking puts back every setting it holds, not just what was picked.
  m_picking = {};
}

}  // namespace client
