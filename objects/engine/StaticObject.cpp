#include "objects/engine/StaticObject.h"

#include "resources/Resource.h"

namespace client {

void StaticObject::requestResource() {
  m_onResourceLoaded = bind<&StaticObject::onLoaded>(this);
  ObjectWrapper::requestResource();
  if (m_res && m_res->IsLoaded()) onLoaded(m_res);
}

void StaticObject::onLoaded(const ResourcePtr& res) {
  const auto self = shared_from_this();  // its owner may delete it when he hears of it
  ResourceLoaded(ResourcePtr(res));
}

}  // namespace client
