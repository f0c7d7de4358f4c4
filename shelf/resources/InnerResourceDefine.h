// InnerResourceDefine: the rows of the engine's own files. The resource table must hold them too.
#pragma once

#include <vector>

#include "resources/tables/ResInfo.h"

namespace client {

struct InnerResourceDefine {
  // Without bForce only in development mode, else none.
  static std::vector<ResInfoPtr> GetAllInnerResourceInfo(bool bForce);
};

}  // namespace client
