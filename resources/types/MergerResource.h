// MergerResource: a type of former times. Tables may still name one, which never loads.
#pragma once

#include "platform/base/log.h"
#include "resources/Resource.h"

namespace client {

class MergerResource final : public Resource {
 public:
  explicit MergerResource(ResInfoPtr resinfo) : Resource(std::move(resinfo)) { logError("逻辑错误已经被删除的资源"); }
  bool IsLoaded() const override { return false; }

 protected:
  bool _LoadByCustom() override { return false; }
  void _DestoryRes() override {}
};

}  // namespace client
