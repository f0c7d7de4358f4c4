/*
 * Turns an element's type number into a record, and a record into the track that plays it. Both
 * switches expand the same ElementTypes.inc, so one ELEMENT entry there serves both steps. The
 * type stamped on a record when it is made later picks its track.
 */
#include "effects/tracks/ElementTrackFactory.h"

#include "effects/tracks/DropTracks.h"
#include "effects/tracks/FlightTracks.h"
#include "effects/tracks/LookTracks.h"
#include "effects/tracks/MotionTracks.h"
#include "effects/tracks/RandomFlyTracks.h"
#include "effects/tracks/ScreenTracks.h"
#include "effects/tracks/SoundElementTrack.h"

namespace client {

template <class Record, class Track>
static std::unique_ptr<ElementTrack> makeTrack(const ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                                               ElementCombine& combine) {
  // The type tag only chooses which cast to try; a record of another class gives null here, and so
  // no track.
  const auto* record = dynamic_cast<const Record*>(&data);
  return record ? std::make_unique<Track>(*record, vKeys, combine) : nullptr;
}

std::shared_ptr<ELEMENTDATA> ElementTrackFactory::CreateElementData(int32_t number) {
  std::shared_ptr<ELEMENTDATA> data;
  switch (number) {
#define ELEMENT(type, record, track, ...) \
  case eElementType::type:                \
    data = std::make_shared<record>();    \
    break;
#include "effects/records/ElementTypes.inc"
#undef ELEMENT
  }
  // A number without an entry leaves data empty, so there is nothing to stamp and null goes back.
  if (data) data->_eType = eElementType(number);
  return data;
}

std::unique_ptr<ElementTrack> ElementTrackFactory::CreateElementTrack(const ELEMENTDATA& data,
                                                                      const FrameKeyElementData* vKeys,
                                                                      ElementCombine& elCombine) {
  switch (data._eType) {
#define ELEMENT(type, record, track, ...) \
  case eElementType::type:                \
    return makeTrack<record, track>(data, vKeys, elCombine);
#include "effects/records/ElementTypes.inc"
#undef ELEMENT
    default:
      return nullptr;
  }
}

}  // namespace client
