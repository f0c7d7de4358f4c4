// ElementTrackFactory: the record and the track of each type of element, as effects/records/ElementTypes.inc pairs
// them.
#pragma once

#include <memory>

#include "effects/records/ELEMENTDATA.h"

namespace client {

class ElementCombine;
class ElementTrack;
class FrameKeyElementData;

struct ElementTrackFactory {
  // With its type and its usual values. None for a number that is no type.
  static std::shared_ptr<ELEMENTDATA> CreateElementData(int32_t type);
  static int32_t GetElementDataType(const ELEMENTDATA& element) { return element._eType; }
  // None for a record that isn't of its type's class. The keys may be none.
  static std::unique_ptr<ElementTrack> CreateElementTrack(const ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                                                          ElementCombine& elCombine);
};

}  // namespace client
