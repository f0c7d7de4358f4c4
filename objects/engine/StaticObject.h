// StaticObject: base of the engine objects of a map's entities. One is instantiated as soon as its resource is there,
// because the map itself limits how many come in a frame.
#pragma once

#include "objects/engine/ObjectWrapper.h"

namespace client {

class StaticObject : public ObjectWrapper {
 public:
  using ObjectWrapper::ObjectWrapper;

 protected:
  void requestResource() override;

 private:
  void onLoaded(const ResourcePtr& res);
};

}  // namespace client
