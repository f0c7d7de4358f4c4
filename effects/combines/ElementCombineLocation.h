// ElementCombineLocation: the request to play an effect combine: which one, between whom and where, and who is told.
//
//   ElementCombineLocation* request = ElementCombineLocation::New();
//   request->_uElementCombineID = kBolt;
//   request->_uHandleSrc = hero;
//   request->_uHandleDest = bandit;
//   request->_ElementHitTarget = bind<&Fight::onHit>(this);
//   if (!ElementCombineSingleton::Inst()->_CreateElementCombine(request, true)) PoolManager::Inst()->Delete(request);
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/pools/PoolManager.h"
#include "effects/records/ELEMENTSTREAMDATA.h"
#include "effects/records/ElementEnums.h"
#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "platform/base/value.h"

namespace client {

class ElementCombineLocation;
struct ELEMENTGROUPDATA;
struct ELEMENTITEMLIMITDATA;

// An index is the element's _nSelfIndex. A hit that is answered with false stops the elements that wait for this one.
// Any of them may delete combines, also its own.
using OnPlayCombineCom = Delegate<void(ElementCombineLocation&)>;
using OnElementItemTrackEnd = Delegate<void(int32_t index, ElementCombineLocation&, eElementType)>;
using OnElementHitTarget = Delegate<bool(uint32_t handle, ElementCombineLocation&, int32_t index, eElementType)>;
using OnElementConfigTime = OnElementHitTarget;

// A caller's notes on the elements of a play, by their indices.
struct ElementConsoleBaseItem {
  virtual ~ElementConsoleBaseItem() = default;
  eElementType _type = eElementType::eNone;
};
struct ElementConsoleFlew : ElementConsoleBaseItem {
  float _flewDis = 0;
};
struct ElementCombineConsole {
  std::map<int32_t, std::shared_ptr<ElementConsoleBaseItem>> items;
  void PushItem(int32_t index, std::shared_ptr<ElementConsoleBaseItem> item) { items[index] = std::move(item); }
  void Clear() { items.clear(); }
};

// What a caller may ask for.
struct ElementPlayWishes {
  static constexpr int32_t kNoSortingOrder = -32768;

  int32_t _uElementCombineID = 0;
  eWorldType _WorldType = eWorldType::eTrueWorld;

  // --- Source and destination: displays, positions, headings in degrees

  uint32_t _uHandleSrc = 0, _uHandleDest = 0;
  Vec3 _vSrcPos, _vDestPos;
  float _fYSrcPosRotate = 0, _fYDestPosRotate = 0;
  std::vector<uint32_t> _uOthers;  // more displays, for a flight through them all
  // Straight flights go this way, not to their target.
  bool _UseCustomFlightDir = false;
  Vec3 _FlightDir;
  Vec3 _vLine3DTargetPosOffet;
  // The display that is dropped, and where to; the one that flies to whoever picks it up.
  uint32_t _uDropItemHandleID = 0, _uItemFlyHandleID = 0;
  Vec3 _vDropItemPos;

  // --- How it looks

  bool _bInnerScale = true;  // as large as the display
  float _fMultiScale = 1, _fMultiScaleX = 1, _fMultiScaleZ = 1, _fAddScale = 0;
  int32_t _sortingOrder = kNoSortingOrder;
  uint32_t _uROVMask = 0;  // see RenderObjectVisiableMask
  // Names of the feature table, to be shown in place of the resources of these kinds of elements.
  std::string _sBindBoneResName, _sBindPosResName, _s2DFlyResName, _s3DFlyResName, _sSplineFlyResName,
      _sSpecialFlyResName, _sLinkResName, _sLightingBoltResName, _sWeaponRotResName;
  bool _ImportElementCombine = false;  // no limit holds it
  bool _bForcePlaySound = false;       // although the player's own figure takes no part
  bool _bPreload = false;              // tracks prepare at once, not when they begin

  // --- Its time

  float _fOutterLifeTime = ELEMENT_GLOBAL_DATA::s_EngineElementLimitTime;  // it ends then at the latest
  // How fast the tracks' clocks run, and the animations of both displays.
  float _fElementUpdateScaleFactor = 1, _fSrcUpdateScaleFactor = 1, _fDestUpdateScaleFactor = 1;
  float _fReduceBlankTime = 0;  // all tracks are that much earlier
  bool _bUnitizationTime = false;
  std::map<int32_t, float> _dicTrackLifeTimeOutter;  // see ParseTrackLifeTime

  // --- Who is told, and the numbers by which they know what for

  OnPlayCombineCom _ElementCombineEnd;
  OnElementItemTrackEnd _ElementItemTrackEnd;
  OnElementHitTarget _ElementHitTarget;
  OnElementConfigTime _ElementConfigTimeHitTarget;
  Delegate<void(const Value& endParam, int32_t useId)> _SrcSkillAnimEventEnd, _SrcSkillAnimEventInterrupt;
  int32_t _useCallIDCombineEnd = 0, _useCallIDItemTrackEnd = 0, _useCallIDHitTarget = 0,
          _useCallIDConfigTimeHitTarget = 0, _useCallIDSkillAnimEvent = 0;

  // --- The caller's own; only carried along

  Value _userData, _oExr1;
  std::shared_ptr<ElementCombineConsole> _oConsoles;
  std::vector<Vec3> _uOthersPos;
  std::vector<float> _uOthersPosYRotate;
};

class ElementCombineLocation final : public PoolObject, public ElementPlayWishes {
 public:
  static constexpr int32_t kPoolSize = 512;

  ElementCombineLocation() : PoolObject(ePoolObjectType::eElementLocation) {}
  // From its pool.
  static ElementCombineLocation* New();

  // Shorter lives for elements at positions: pairs of a place in the list of elements and milliseconds, as in
  // "0,500,2,1000". A text of another form sets none.
  void ParseTrackLifeTime(std::string_view text);
  // In ball games its effects at positions go there.
  void SetPosition(Vec3 position) { _SetPostition(position); }
  Event<void(Vec3)> _SetPostition;

  // Set when it is played.
  uint32_t _uHandleID = 0;
  bool _bIsLimitState = false;                            // there are too many: it shows nothing, but reports its hits
  std::shared_ptr<ELEMENTITEMLIMITDATA> _oAddToItemData;  // where it is counted
  std::shared_ptr<ELEMENTGROUPDATA> _oAddToGroupData;

  void Initialize() override;
  LeakTracker* NewEmpty() const override { return New(); }
  // Copies the wishes.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
};

struct ElementCombineUtil {
  // The resource that the feature table has under this name, or 0.
  static int32_t GetResId(std::string_view name);
};

}  // namespace client
