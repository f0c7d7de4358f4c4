// How scripts play effect combines.
#include <array>

#include "effects/combines/ElementCombine.h"
#include "effects/combines/ElementCombineLocation.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "luabridge/world/ElementUseInfoBridge.h"
#include "platform/base/number.h"
#include "platform/lua/bind.h"

namespace client {

namespace {

// A script's handle is the combine's own and a thousand times how often that was given, so that an old one deletes no
// later combine. Callbacks tell the combine's own.
constexpr uint32_t kPerGeneration = 1000, TOTAL_COUNT = 512;
// Slots are indexed by the engine's own handle, so one slot serves, one after another, the
// combines that get that handle. The pointer is weak because it only identifies the last combine a
// script made there and mustn't keep it alive.
struct Generation {
  // Raised before it is given out, so a script's first handle for a slot carries 1 and 0 means
  // that no script has had it yet.
  uint32_t number = 0;
  std::weak_ptr<ElementCombine> combine;  // others, like cutscenes, may have its handle by now
};
std::array<Generation, TOTAL_COUNT> generations;

void ElementAEventEndCallback(const Value&, int32_t callbackId) { CallBackManager::CallOnAEventEnd(callbackId); }

void ElementPlayEndCallback(ElementCombineLocation& request) {
  // The callback id travels in the request, so the bound function needs no state of its own.
  CallBackManager::CallOnPlayCombineCom(request._useCallIDCombineEnd, {request._uElementCombineID, request._uHandleID});
}

// Both hit callbacks build their report here; they differ only in the callback id they send it to.
OnElementBeAttackedVo hitReport(uint32_t handle, const ElementCombineLocation& request, int32_t index, int32_t type) {
  // The record comes from a pool, so it is assigned as a whole rather than trusted to be empty.
  const CommonRecyclePool::Record combine = CommonRecyclePool::Inst().GetElementVoInRecyclePool();
  *combine = {request._uElementCombineID, request._uHandleID};
  return {.value0 = handle, .value1 = combine, .value2 = index, .value3 = type};
}

bool ElementBeAttackedCallback(uint32_t handle, ElementCombineLocation& request, int32_t index, eElementType type) {
  CallBackManager::CallOnElementBeAttacked(request._useCallIDHitTarget, hitReport(handle, request, index, type));
  return true;
}

bool ElementConfigTimeHitTargetCallback(uint32_t handle, ElementCombineLocation& request, int32_t index,
                                        eElementType type) {
  CallBackManager::CallOnElementConfigTime(request._useCallIDConfigTimeHitTarget,
                                           hitReport(handle, request, index, type));
  return true;
}

using Text = std::optional<std::string_view>;

// The four callback ids may be 0. Answers 0 when it is refused.
uint32_t CreateElementCombine(int32_t elementId, uint32_t usrc, uint32_t udst, float srcPosX, float srcPosY,
                              float srcPosZ, float dscPosX, float dscPosY, float dscPosZ, float srcRotate,
                              float dscRotate, bool importElement, int32_t animEventEnd, int32_t combineEnd,
                              int32_t beAttacked, float srcAnimationrate, float desAnimationrate, float elementrate,
                              bool offsetStage, int32_t offsetWorldType, Text bindPosResID, Text u3DFlyResID,
                              Text u2DFlyResID, Text splineFlyResID, bool preload, Text weaponRotResID,
                              float dropItemPosX, float dropItemPosY, float dropItemPosZ, uint32_t dropItemHandleID,
                              int32_t configTime, bool bAutoDestroy, float multiScale, float multiScaleX,
                              float multiScaleZ, float fReduceBlankTime, Text trackLifeTimeOutter) {
  // The request is this function's to give back until the engine accepts it.
  ElementCombineLocation& request = *ElementCombineLocation::New();
  request._uElementCombineID = elementId;
  request._WorldType = WorldType::IntToType(offsetWorldType);
  request._uHandleSrc = usrc;
  request._uHandleDest = udst;
  request._vSrcPos = {srcPosX, srcPosY, srcPosZ};
  request._vDestPos = {dscPosX, dscPosY, dscPosZ};
  request._fYSrcPosRotate = srcRotate;
  request._fYDestPosRotate = dscRotate;
  request._vDropItemPos = {dropItemPosX, dropItemPosY, dropItemPosZ};
  request._uDropItemHandleID = dropItemHandleID;

  request._ImportElementCombine = importElement;
  request._bPreload = preload;
  request._fMultiScale = multiScale;
  request._fMultiScaleX = multiScaleX;
  request._fMultiScaleZ = multiScaleZ;
  // A text the script leaves out is stored as an empty one, here and for the four names below.
  request._sBindPosResName = bindPosResID.value_or("");
  request._s3DFlyResName = u3DFlyResID.value_or("");
  request._s2DFlyResName = u2DFlyResID.value_or("");
  request._sSplineFlyResName = splineFlyResID.value_or("");
  request._sWeaponRotResName = weaponRotResID.value_or("");

  request._fSrcUpdateScaleFactor = srcAnimationrate;
  request._fDestUpdateScaleFactor = desAnimationrate;
  request._fElementUpdateScaleFactor = elementrate;
  request._fReduceBlankTime = fReduceBlankTime;
  request.ParseTrackLifeTime(trackLifeTimeOutter.value_or(""));

  // These four conditions assign on purpose: the id is stored, then tested. With animEventEnd 0
  // and combineEnd 41, the first callback stays unbound, while ElementPlayEndCallback is bound and
  // later reads 41 back from the request.
  if ((request._useCallIDSkillAnimEvent = animEventEnd))
    request._SrcSkillAnimEventEnd = bind<&ElementAEventEndCallback>();
  if ((request._useCallIDCombineEnd = combineEnd)) request._ElementCombineEnd = bind<&ElementPlayEndCallback>();
  if ((request._useCallIDHitTarget = beAttacked)) request._ElementHitTarget = bind<&ElementBeAttackedCallback>();
  if ((request._useCallIDConfigTimeHitTarget = configTime))
    request._ElementConfigTimeHitTarget = bind<&ElementConfigTimeHitTargetCallback>();

  // The engine gets the request itself, so its fields and callbacks have to be set before this
  // call.
  const uint32_t handle = EngineBridge::CreateElementCombine(&request, bAutoDestroy);
  if (handle == 0) {
    // Only a refused request is given back here; after a success this function no longer touches
    // it.
    PoolManager::Inst()->Delete(&request);
    return 0;
  }
  // Replaces whatever combine the slot knew before, so DeleteElementCombine compares against the
  // newest one. The index relies on the engine's handles staying below TOTAL_COUNT.
  generations[handle].combine = ElementCombineSingleton::Inst()->Share(handle);
  // If the engine gives handle 7 twice, the script gets 1007 and then 2007.
  return handle + kPerGeneration * ++generations[handle].number;
}

void DeleteElementCombine(uint32_t handleId, bool toTargetState) {
  // Undoes the sum made on creation: 2007 gives handle 7 and number 2. This works only while
  // TOTAL_COUNT is no larger than kPerGeneration. A remainder from 512 to 999, as in 1600, names
  // no slot and throws.
  const uint32_t handle = handleId % kPerGeneration;
  if (handle >= TOTAL_COUNT) throw OutOfRange(toText(handleId) + " is no handle of an effect combine");
  const auto& [number, combine] = generations[handle];
  // The number turns away a script's older handle: 1007 does nothing once 2007 has been given. The
  // pointers turn away a current number whose engine handle has passed to a combine that no script
  // made. Either mismatch is ignored without an error.
  if (number == handleId / kPerGeneration && ElementCombineSingleton::Inst()->Share(handle) == combine.lock())
    EngineBridge::DeleteElementCombine(handle, toTargetState);
}

struct ElementBridgeManager {};

void describe(LuaClass<ElementBridgeManager>& c) {
  c.name("luaBridge.manager.ElementBridgeManager");
  c.fn("CreateElementCombine", &CreateElementCombine);
  c.fn("DeleteElementCombine", &DeleteElementCombine);
  c.fn("GetElementName", [](int32_t elementID) { return ElementCombineSingleton::Inst()->GetElementName(elementID); });
  c.fn("PrintElementDetail", [] { return std::string(); });
  // Lets a script report an animation's end by the same way the engine does; its first argument is
  // skipped and an empty value takes its place.
  c.fn("ElementAEventEndCallback", [](Skip, int32_t callbackId) { ElementAEventEndCallback({}, callbackId); });
}

}  // namespace

void bindElementBridges(LuaState& lua) { bindLua<ElementBridgeManager>(lua); }

// Walks the groups and, for each, all items again to pick out its members, so the work grows with
// groups times items.
std::string ElementUseInfoBridge::GetStringInfo() {
  ELEMENT_PLAY_INFO info;
  if (!EngineBridge::GetElementPlayInfo(info, false)) throw Error("effect combines have no table of limits");
  std::string line = "元素打印:{ 当前地图元素总数 <color=#00ff00>" + toText(info.creatTotalCount) + "</color>: ";
  for (const auto& [number, group] : *info.groupInfo) {
    // The limit and the shown count are the group's own figures, not sums over the items listed
    // after them.
    line += "[第" + toText(number) + "组元素上限" + toText(group->_limitNum) + "，已显示个数 <color=#00ff00>" +
            toText(group->_hasCreatNum) + "</color>(元素id：";
    for (const auto& [id, item] : *info.itemInfo) {
      if (item->_group != number) continue;
      // Items that aren't shown leave just their comma. Without the colour tags, item 11 shown
      // once, 12 not at all and 13 three times read "11,,13_3,".
      if (const int32_t shown = item->_hasCreatNum; shown > 0)
        line += "<color=#ff0000>" + toText(id) + (shown > 1 ? "_" + toText(shown) : "") + "</color>";
      line += ",";
    }
    line += ")...];";
  }
  return line + " }";
}

}  // namespace client
