// IUIScriptDataStruct: base of the records that the interface's components store: anchors, sprites of an atlas, glyphs,
// event delegates. A component holds one by shared_ptr, so that only its described fields travel with a clone.
//
// A record can also be restored from a stream, in two steps: UnSerializable reads it, with numbers for the objects that
// it refers to; once all these exist, BuildRef looks them up. False from either: it is not restored.
#pragma once

#include "core/LeakTracker.h"
#include "core/Platform.h"
#include "platform/base/ordered_map.h"
#include "platform/object/object.h"

namespace client {

class KerrowStream;

// The objects of a template by their numbers.
using UIObjectsById = OrderedMap<int32_t, Object*>;

class IUIScriptDataStruct : public LeakTracker {
 public:
  virtual bool UnSerializable(KerrowStream& stream) { return true; }
  virtual bool BuildRef(const UIObjectsById& objects) { return true; }

  static void describe(ClassOf<IUIScriptDataStruct>& c);
};

}  // namespace client
