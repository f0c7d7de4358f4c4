// ELEMENTCOMBINE_DATA: the definition of an effect combine: its elements with their keys, and how long it lives. All
// plays of the combine share it.
#pragma once

#include <memory>
#include <vector>

#include "effects/keys/FrameKeyElementData.h"
#include "effects/records/ELEMENTDATA.h"

namespace client {

// What a request must bring along. Scripts ask for it; nothing here does.
class ELEMENTCOMBINE_SUB_DATA : public ELEMENTSTREAMDATA {
 public:
  bool _bNeedSrcHandle = false, _bNeedDestHandle = false;
  bool _bNeedSrcPosition = false, _bNeedDestPosition = false;
  float _fMinBlankTime = ELEMENT_GLOBAL_DATA::s_EngineElementLimitTime;

  void fields(ElementFields& f) override;
};

class ELEMENTCOMBINE_DATA : public ELEMENTSTREAMDATA {
 public:
  int32_t _uID = 0;
  std::string _strDesc, _strClass;
  float _fLifeTime = 5;          // it ends then at the latest; the text form forgets this
  bool _bForeverAlive = false;   // plays until it is deleted
  bool _bRepeat = false;         // begins again when all its elements have ended
  bool _bHasDisplayAnim = true;  // what it needs depends on the displays
  int32_t _creatNumWeight = 0;   // above 0 it counts against the limits
  ELEMENTCOMBINE_SUB_DATA _subData;
  std::vector<std::shared_ptr<ELEMENTDATA>> _listElement;
  std::vector<FrameKeyElementData> _listKeys;  // of the element at the same place

  // None for an element beyond the list of keys.
  const FrameKeyElementData* keysOf(size_t element) const {
    return element < _listKeys.size() ? &_listKeys[element] : nullptr;
  }
  // With copies of its elements.
  std::shared_ptr<ELEMENTCOMBINE_DATA> Clone() const;
  void fields(ElementFields& f) override;
};

// The animation that a combine lets a display play.
struct ELEMENT_ANIMATION_INFO_DATA {
  float _fBegainTime = 5, _fAttackTime = -1;
  int32_t _uAnim = 1, _uAnimEvent = 10;

  // Takes it from the last animation element; false when there is none.
  bool GetAnimationInfo(const ELEMENTCOMBINE_DATA& combine);
  void Reset() { *this = {}; }
};

}  // namespace client
