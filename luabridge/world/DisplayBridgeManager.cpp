// How scripts make figures and tell them what to do. They know a display by its handle.
#include "core/LDebug.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "luabridge/world/PickResultBridge.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/features/AttachFeature.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/lua/bind.h"

namespace client {

// Lets scripts create displays and steer their picking, visibility, motion, animation, look,
// equipment and attachments. CreateDisplayObject answers a handle; later calls pass it back, and
// it is looked up afresh each time, so no pointer is kept here. Callbacks run the other way:
// scripts give an id, which travels with the request and returns through CallBackManager. The
// functions are registered in groups by topic, which describe gathers into a single class.
struct DisplayBridgeManager {};

namespace {

using Bridge = LuaClass<DisplayBridgeManager>;

DisplayObjectVx* find(uint32_t handle) { return ObjectSingleton::Inst()->GetDisplayObject(handle); }
// The strict form of find: what it returns is never null, so callers may use it without a test.
DisplayObjectVx* require(uint32_t handle) {
  if (DisplayObjectVx* display = find(handle)) return display;
  throw NullReference("there is no display " + toText(handle));
}

// A handle that names no display: the call does nothing and answers false or 0; it is an error in the script.
using Display = Handle<&find>;
using Required = Handle<&require>;

// Scripts can hold these, compare them with nil and give them back.
template <class T>
Value opaque(std::shared_ptr<T> object) {
  // A null pointer has to become an empty Value and not a Value that wraps null, or the comparison
  // with nil would fail.
  return object ? Value(std::move(object)) : Value();
}

// --- Making and ending

void DisplayObjectInitedCallback(DisplayObjectVx& display, int32_t callbackId, const Value&) {
  // Scripts are told the handle and not the object, the same number that CreateDisplayObject
  // answers.
  CallBackManager::CallOnInitedDisplayObject(callbackId, display.GetDisplayHandle());
}
void DisplayObjectMoveEndCallback(Vec3 position, int32_t, const Value& callbackId) {
  // The id has travelled inside a Value; if that holds no int32_t, nobody is told of the move's
  // end.
  if (const int32_t* id = callbackId.as<int32_t>()) CallBackManager::CallOnMoveEnd(*id, position);
}

// Fills a request, has the singleton make the display, then sets what is applied to the finished
// object. Returns a handle that names an existing display, or throws; a script never receives a
// handle that is already void.
uint32_t CreateDisplayObject(int32_t _displayID, float posX, float posY, float _fDir, float _fSize,
                             bool _ImportDisplayer, bool _bDefaultShow, int32_t okCallback, int32_t destoryCallback,
                             int32_t moveEndCallback, int32_t type, eWorldType world, bool needWaitAnime,
                             bool IsAttachEffectLOD) {
  DisplayObjectInfo* info = DisplayObjectInfo::Take();
  info->_displayID = _displayID;
  info->_vPos = {posX, posY};
  info->_fDir = _fDir;
  info->_fSize = _fSize;
  info->_ImportDisplayer = _ImportDisplayer;
  info->_world = world;
  info->_bDefaultShow = _bDefaultShow;
  info->_bNeedWaitAnim = needWaitAnime;
  // The two ids go along with the two bound functions above, which turn the events of the display
  // back into calls by id.
  const uint32_t handle = ObjectSingleton::Inst()->CreateDisplayObject(info, okCallback, moveEndCallback,
                                                                       bind<&DisplayObjectInitedCallback>(), {},
                                                                       bind<&DisplayObjectMoveEndCallback>());

  DisplayObjectVx* display = find(handle);
  // The log names the handle and the exception the display id, so both are needed to trace a
  // failure.
  if (!display) {
    LDebug::Error("GetDisplayObject 返回空 handler = ", handle);
    ObjectSingleton::Inst()->DeleteDisplayObject(handle);  // the script won't get to know it
    throw Error("the display " + toText(_displayID) + " can't be made");
  }
  display->IsAttachEffectLOD = IsAttachEffectLOD;
  // Lets a pick lead back to the script's type and handle. The cast is needed because braces
  // forbid narrowing; it keeps the bits, so handles up to 2147483647 stay the same number and
  // 4294967295 would read as -1.
  display->visibility().setPickResultObj(std::make_shared<PickResultBridge>(PickResultBridge{type, int32_t(handle)}));
  return handle;
}

void describeLife(Bridge& c) {
  c.fn("CreateDisplayObject", &CreateDisplayObject);
  // Passes the bare number on without looking it up, so even a handle that find can't resolve
  // reaches the singleton. The failure path of CreateDisplayObject does the same.
  c.fn("DeleteDisplayObject", [](uint32_t handle) { ObjectSingleton::Inst()->DeleteDisplayObject(handle); });
  // shared_from_this throws unless a shared_ptr already owns the display.
  c.fn("GetDisplayObject", [](Display d) { return opaque(d->shared_from_this()); });
  c.fn("GetDisplayHandle", [](Display d) { return d->GetDisplayHandle(); });
  // Must take the plain number: with Display, a missing object would make the call answer false,
  // the opposite of the truth.
  c.fn("isNullObj", [](uint32_t handle) { return !find(handle); });
  // Required, because a false for a missing display would look like one that is still loading.
  c.fn("IsInited", [](Required d) { return d->IsInited(); });

  c.fn("DisplayObjectInitedCallback", [](Value display, int32_t callbackId, Skip) {
    // Expects the kind of value that GetDisplayObject hands out; one of another type gives null
    // here and ends in the exception.
    const auto known = display.shared<DisplayObjectVx>();
    if (!known) throw NullReference("that is no display");
    DisplayObjectInitedCallback(*known, callbackId, {});
  });
  // Scripts give the position first and the id last, while the manager wants the id first.
  c.fn("DisplayObjectMoveEndCallback", [](Vec3 at, Skip, int32_t id) { CallBackManager::CallOnMoveEnd(id, at); });

  // Scripts still call these.
  c.fn("DisplayObjectDestroyCallback", [](Skip, Skip) {});
  c.fn("IsCanBindLuaObj", [](uint32_t) { return false; });
  c.fn("BindLua", [](uint32_t, Skip) {});
  c.fn("ShowGUI", [](uint32_t, Skip, float, float, float) {});
  c.fn("SetPickResult", [](int32_t, int32_t, float, float, float) {});
  c.fn("SetAttachDisplayColor", [](uint32_t, float, float, float) {});
}

// --- Picking

void describePicking(Bridge& c) {
  c.fn("GetPickResult", [](float x, float y, float z) { return opaque(PickResultBridge::GetPickResult({x, y, z})); });
  c.fn("GetPickResultVo", [](Value obj) { return opaque(PickResultBridge::GetPickResultVo(obj)); });
  // Each result is wrapped on its own, so the entries have the same form as the answer of
  // GetPickResult.
  c.fn("GetPickResultList", [] {
    std::vector<Value> list;
    for (const PickResultBridge::Ptr& result : PickResultBridge::GetPickResultList()) list.push_back(opaque(result));
    return list;
  });
  c.fn("SetCanPick", [](Display d, bool val) { d->visibility().SetCanPick(val); });
  c.fn("SetPickWeight", [](Display d, int32_t weight) { d->visibility().setPickWeight(weight); });
}

// --- Whether it is seen

void describeVisibility(Bridge& c) {
  c.fn("SetShow", [](Display d, bool bShow) { d->visibility().SetShow(bShow); });
  c.fn("SetVisible", [](Display d, bool bVisible) { d->visibility().SetVisible(bVisible); });
  c.fn("SetShield", [](Display d, bool shield) { d->visibility().SetShield(shield); });
  c.fn("SetLayer", [](Display d, int32_t layer) { d->visibility().SetLayer(CullLayerDefine::IntToType(layer)); });
  c.fn("IsShow", [](Display d) { return d->visibility().IsShow(); });
  c.fn("IsShowing", [](Display d) { return d->visibility().IsShowing(); });
  c.fn("IsVisibleAndShow", [](Display d) { return d->visibility().IsVisibleAndShow(); });
  c.fn("IsDisplayReallyShow", [](Display d, bool anyway) { return d->visibility().IsDisplayReallyShow(anyway); });
  c.fn("GetDisPlayVisible", [](Display d) { return d->visibility().GetDisPlayVisible(); });
  c.fn("GetShield", [](Display d) { return d->visibility().bShield(); });

  // Takes the number and not a Display so that a bad handle is logged here instead of being
  // skipped.
  c.fn("SetDisplayImportant", [](uint32_t handle, bool bImportant) {
    if (!find(handle)) return LDebug::Error("EngineBridge.SetDisplayImportant Invalid display handle = ", handle);
    find(handle)->visibility().setImportantDisplayObject(bImportant);
  });
  // Goes on after the log: the second lookup fails as well and makes the answer false. The logged
  // name differs from the script name, which matters when searching logs.
  c.fn("IsDisplayImportant", [](uint32_t handle) {
    if (!find(handle)) LDebug::Error("EngineBridge.IsImportantDisplay Invalid display handle = ", handle);
    return find(handle) && find(handle)->visibility().ImportantDisplayObject();
  });
  // A static switch, so it concerns all displays at once, and no function of this bridge turns it
  // on again.
  c.fn("DisableCSharpShieldStrategy", [] { ObjectSingleton::s_bUseShieldStrategy = false; });
}

// --- Where it is

// Who rides is where his mount is.
void SetPos(DisplayObjectVx& display, float x, float y) {
  // Climbs from carrier to carrier and moves only the last one: for a rider on a mount that is
  // itself carried, the mount's carrier moves. This ends only because carriers form no ring.
  // Without the feature, or without a carrier, the display itself is moved.
  const auto* attach = display.findFeature<AttachFeature>();
  const auto mount = attach ? attach->GetCarrier() : nullptr;
  mount ? SetPos(*mount, x, y) : display.SetPos(x, y);
}

void describeMotion(Bridge& c) {
  c.fn("SetPos", [](Display d, float x, float y) { SetPos(*d, x, y); });
  // Goes to the display's own motion and doesn't climb to a mount as SetPos does.
  c.fn("SetPosXYZ", [](Display d, float x, float y, float z) { d->motion().SetPosXYZ(x, y, z); });
  c.fn("SetHeightOffset", [](Display d, float offset) { d->motion().SetHeightOffset(offset); });
  // For a handle without a display the position comes back as it was given: 1, 2, 3 stays 1, 2, 3.
  // A Display parameter would answer 0 instead.
  c.fn("GetPosValue", [](uint32_t handle, float x, float y, float z) {
    Vec3 position(x, y, z);
    if (const DisplayObjectVx* display = find(handle)) display->motion().GetPosValue(position);
    return position;
  });
  // Writes into the script's own vector rather than returning a new one.
  c.fn("GetPosValueRef", [](Display d, InOut<Vec3>& v) { d->motion().GetPosValue(*v); });
  // The three numbers that scripts pass are ignored, and the tuple gives them three separate
  // results.
  c.fn("GetPosValueXYZ", [](Display d, Skip, Skip, Skip) {
    Vec3 at;
    d->motion().GetPosValue(at);
    return std::tuple(at.x, at.y, at.z);
  });
  c.fn("SetMoveSpeed", [](Required d, float fSpeed) { d->motion().SetMoveSpeed(fSpeed); });
  c.fn("StopMove", [](Display d) { d->motion().StopMove(); });
  // The path may be null and is tested first; a path whose Count is 0 means not pathing.
  c.fn("IsInPathing", [](Display d) { return d->motion().GetMovePath() && d->motion().GetMovePath()->Count > 0; });

  c.fn("SetDirection", [](Display d, float fAngle) { d->motion().SetDirection(fAngle); });
  c.fn("SetDirectionXYZ", [](Display d, float x, float y, float z) { d->motion().SetDirectionXYZ({x, y, z}); });
  c.fn("SetEuler", [](Display d, float x, float y, float z) { d->motion().SetEuler(x, y, z); });
  c.fn("GetDirection", [](Display d) { return d->motion().GetDirection(); });
  c.fn("GetDirectionXYZ", [](Display d) { return d->motion().GetDirectionXYZ(); });
  c.fn("RotateTo", [](Display d, float x, float y, float z, float time) { d->motion().RotateTo({x, y, z}, time); });
  c.fn("RotateByDir",
       [](Display d, float x, float y, float z, float time) { d->motion().RotateByDir({x, y, z}, time); });
  c.fn("StopRotate", [](Display d) { d->motion().StopRotate(); });

  c.fn("SetSize", [](Display d, float size) { d->motion().SetSize(size); });
  // Answers 2 for an unknown handle, which is why it takes the number; Display would give 0.
  c.fn("GetHeadNameHeight",
       [](uint32_t handle) { return find(handle) ? find(handle)->motion().GetHeadNameHeight() : 2; });
}

// --- What it plays

void reportEventEnd(const Value&, int32_t callbackId) { CallBackManager::CallOnAEventEnd(callbackId); }

// The script's id is stored in _exrn and comes back as the second argument of reportEventEnd.
// Designated initializers must follow the order in which UseEventData declares its fields.
UseEventData* requestFor(int32_t event, int32_t onAnimEnd, float fadeTime, float endTime) {
  return UseEventData::Take({._nEvent = event,
                             ._fFadeTime = fadeTime,
                             ._fEndTime = endTime,
                             ._onAnimEnd = bind<&reportEventEnd>(),
                             ._exrn = onAnimEnd});
}

void describeAnimation(Bridge& c) {
  c.fn("PlayAnim", [](Display d, int32_t animID, float fade, bool bImp) { d->PlayAnim(animID, fade, bImp, 0); });
  c.fn("SetAnimationRate", [](Display d, float fRate) { d->animation().SetAnimationRate(fRate); });
  // As with the head height, the fallback is chosen here: a missing display answers a rate of 1,
  // not 0.
  c.fn("GetAnimationRate",
       [](uint32_t handle) { return find(handle) ? find(handle)->animation().GetAnimationRate() : 1; });
  c.fn("SetAnimationPercent", [](Display d, int32_t id, float p) { d->animation().SetAnimPercentByAnimId(id, p); });
  c.fn("GetAnimLifeTime", [](Required d, int32_t animID) { return d->animation().GetAnimLifeTime(animID); });
  c.fn("SetAniCullingAlwaysType", [](Display d) { d->animation().SetAniCullingAlwaysType(); });
  c.fn("SetAniCullingBaseType", [](Display d) { d->animation().SetAniCullingBaseType(); });

  // Logs a bad handle, unlike the setters around it that take a Display.
  c.fn("SetUseAnimationEventTree", [](uint32_t handle, bool bUse, int32_t nID) {
    if (!find(handle)) return logError("DisplayObjectVx 为空,handleID：" + toText(handle));
    find(handle)->animation().SetUseAnimationEventTree(bUse, nID);
  });
  // Scripts don't hear of interruptions.
  c.fn("PassEvent", [](Required d, int32_t event, int32_t onAnimEnd, float fFadeTime, int32_t, float fEndTime) {
    d->animation().PassEvent(requestFor(event, onAnimEnd, fFadeTime, fEndTime));
  });
  // Scripts give no times for a bone, so fixed values fill both places; the last number they pass
  // is ignored.
  c.fn("PassEventToBone", [](Required d, eBoneName bone, int32_t event, int32_t onAnimEnd, int32_t) {
    d->animation().PassEventToBone(bone, requestFor(event, onAnimEnd, -1, 0));
  });
  c.fn("ReSetEvent", [](Display d, float fFadeTime) { d->animation().ReSetEvent(fFadeTime); });
  c.fn("SetRootAnimClip", [](Display d, int32_t clipId) { d->animation().SetRootAnimClip(clipId); });
  c.fn("GetAnimationProcess", [](Required d) { return d->animation().GetAnimationProcess(); });
  // Without a current leaf the answer is 0, so scripts can't tell that case from a node whose id
  // is 0.
  c.fn("GetCurAniEventLeaf", [](Required d) {
    const AnimationEventLeaf* leaf = d->animation().GetCurAniEventLeaf();
    return leaf ? leaf->m_nNodeID : 0;
  });
}

// --- How it looks

using Numbers = std::optional<std::vector<float>>;
// Nil and lists shorter than four throw before an element is read. Further numbers are ignored: 1,
// 0, 0, 1, 9 gives the colour 1, 0, 0, 1.
Color colorOf(const Numbers& numbers) {
  if (!numbers || numbers->size() < 4) throw OutOfRange("a colour has four numbers");
  return {(*numbers)[0], (*numbers)[1], (*numbers)[2], (*numbers)[3]};
}

void describeLook(Bridge& c) {
  c.fn("SetColor", [](Display d, uint32_t color) { d->look().SetColor(color); });
  c.fn("SetVecColor", [](Display d, float r, float g, float b) { d->look().SetVecColor(r, g, b); });
  c.fn("ResetColor", [](Display d) { d->look().ResetColor(); });
  c.fn("ForceSetAlpha", [](Display d, float fA) { d->look().ForceSetAlpha(fA); });
  // Both colours are converted before the call whatever value says, so switching the outline off
  // needs two full lists as well.
  c.fn("SetCastOutline", [](Display d, bool value, Numbers colArr1, Numbers colArr2, float size) {
    d->SetCastOutline(value, colorOf(colArr1), colorOf(colArr2), size);
  });
  c.fn("SetCastShadow", [](Display d, bool val) { d->look().setCastShadow(val); });
  c.fn("DisableShadow", [](Required d) { d->look().DisableShadow(); });
  c.fn("SetPhotoShadowHeight", [](Required d, float height) { d->look().SetPhotoShadowHeight(height); });
  // A target that names no display is passed on as null, not refused.
  c.fn("SetDisplayObject", [](int32_t stageId, uint32_t target, int32_t placeid) {
    EngineBridge::PhotoSetDisplayObject(stageId, find(target), placeid);
  });

  // The last argument of these three asks for the attachments too, and has no effect.
  c.fn("GetShaderPropertyID", [](std::string_view propertyName) { return propertyId(propertyName); });
  // The id is the one GetShaderPropertyID answers, so a script can look a name up once and reuse
  // the number. SetMaterialProperty takes names at each call.
  c.fn("SetPropertyValue", [](Display d, int32_t id, float val, bool) { d->look().SetPropertyValue(id, val); });
  c.fn("SetPropertyColor", [](Display d, int32_t id, float r, float g, float b, float a, bool) {
    d->look().SetPropertyColor(id, {r, g, b, a});
  });
  c.fn("SetPropertyVector4", [](Display d, int32_t id, float x, float y, float z, float w, bool) {
    d->look().SetPropertyVec(id, {x, y, z, w});
  });
  c.fn("SetMaterialProperty", [](Required d, std::string node, std::string property, float x, float y, float z,
                                 float w) { d->look().SetMaterialProperty(node, property, {x, y, z, w}); });
  // Scripts give the bone first, the display wants it last. The variant below fills that place
  // with ePart_end, as it has no bone to name.
  c.fn("ChangeDisplayMaterial", [](Display d, eBoneName e, std::string name) { d->ChangeDisplayMaterial(name, e); });
  c.fn("ChangeDisplayMaterialNoBone",
       [](Display d, std::string resName) { d->ChangeDisplayMaterial(resName, eBoneName::ePart_end); });
}

// --- What it wears

void describeEquipment(Bridge& c) {
  // The optional lets scripts pass nil for the suit, which goes on as an empty string.
  c.fn("ChangeEquipment", [](Required d, std::optional<std::string> strSuitName, eBoneName e, bool bNeedFlash) {
    return d->equipment().ChangeEquipment(strSuitName.value_or(""), e, bNeedFlash);
  });
  c.fn("RemoveEquipment", [](Display d, eBoneName key) { d->equipment().RemoveEquipment(key); });
}

// --- What hangs on it

bool AttachByInfo(uint32_t handle, eBoneName ebone, std::string uResID, bool bIsDisplay, float fScale,
                  bool _bDefaultShow, float posX, float posY, float posZ, bool bNeedFlash) {
  const int32_t id = bIsDisplay ? 0 : DisplayObjectVx::GetFeatureIDByName(uResID);  // for displays: AddRefObject
  // Reached both by a name without a feature and by bIsDisplay, which forces the 0. Either way the
  // script gets false and no exception.
  if (id == 0) {
    LDebug::Error("DisplayObjectVx.AttachByInfo ---- 请检查该资源是否存在：", uResID);
    return false;
  }
  // Looked up only now, so an unknown resource answers false even when the handle is bad too; the
  // exception comes only for a valid resource.
  DisplayObjectVx& display = *require(handle);
  DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(ebone, id, false, 0);
  // Moves the name away, so the lookup and the log above have to stay ahead of it.
  request->strResName = std::move(uResID);
  request->fScale = fScale;
  request->bDefaultShow = _bDefaultShow;
  request->vpos = {posX, posY, posZ};
  request->bNeedFlash = bNeedFlash;
  return display.attachments().AttachByInfo(request);
}

void describeAttachments(Bridge& c) {
  c.fn("AttachByInfo", &AttachByInfo);
  c.fn("DetachObject",
       [](Required d, eBoneName bone, std::string name) { return d->attachments().DetachObject(bone, name, false); });
  c.fn("SetAttachVisible", [](Display d, eBoneName bone, std::string name, bool boo) {
    d->attachments().SetAttachVisible(bone, name, boo);
  });
  c.fn("SetAttachObjectColor", [](Display d, eBoneName bone, std::string name, float r, float g, float b) {
    d->attachments().SetAttachObjectColor(bone, name, r, g, b);
  });
  c.fn("ResetAttachObjectColor",
       [](Display d, eBoneName bone, std::string name) { d->attachments().ResetAttachObjectColor(bone, name); });
  // Only the first default counts: for a and b the answer is a. A bone with no entry or an empty
  // list gives nil, and the test for empty must precede front().
  c.fn("GetDefaultEquipByBoneName", [](Display d, int32_t boneIdx) {
    const auto* names = d->DisplayConfig()._mapDefaultDisplayN.find(BoneName::IntToType(boneIdx));
    return names && !names->empty() ? std::optional(names->front()) : std::nullopt;
  });

  // Only the display that carries must exist. An addHandle that names none goes on as null, here
  // and in RemoveRefObject.
  c.fn("AddRefObject", [](Required d, uint32_t addHandle, eBoneName bone, bool bNeedFlash) {
    d->attachments().AddRefObject(find(addHandle), bone, bNeedFlash);
  });
  c.fn("RemoveRefObject", [](Required d, uint32_t addHandle) { d->attachments().RemoveRefObject(find(addHandle)); });
}

}  // namespace

// All groups add to the same class, so their function names share one space; a new function
// belongs in the group of its topic.
void describe(Bridge& c) {
  c.name("luaBridge.manager.DisplayBridgeManager");
  describeLife(c);
  describePicking(c);
  describeVisibility(c);
  describeMotion(c);
  describeAnimation(c);
  describeLook(c);
  describeEquipment(c);
  describeAttachments(c);

  // A floating number: the sprites of these keys.
  c.fn("SetFlowEffect", [](const std::vector<int32_t>& flow, const std::string& effectName, uint32_t target,
                           eBoneName posName, float x, float y, float z) {
    // The target is looked up leniently: an unknown handle arrives as null and raises no error
    // here.
    FloatStringEffectManager::Inst()->SetFlowEffect(flow, effectName, find(target), posName, {x, y, z});
  });

  // How many effect combines play at once.
  c.fn("SetElementGroupLimit", &EngineBridge::SetElementGroupLimit);
  c.fn("ClearElementGroupLimit", &EngineBridge::ClearElementGroupLimit);
  c.fn("SetElementItemLimit", &EngineBridge::SetElementItemLimit);
}

void bindDisplayBridge(LuaState& lua) { bindLua<DisplayBridgeManager>(lua); }

}  // namespace client
