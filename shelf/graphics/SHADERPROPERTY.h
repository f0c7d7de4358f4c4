// SHADERPROPERTY: a shader property as a file declares it: type, flags and default value.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "core/LeakTracker.h"
#include "platform/base/math.h"

namespace client {

class KerrowStream;

class SHADERPROPERTY : public LeakTracker {
 public:
  std::string _strType;  // "2D", "float2", "Color" ...
  std::vector<int32_t> _vFlags;
  // A texture's name, up to four numbers, or a matrix.
  std::variant<std::monostate, std::string, Vec4, Mat4> _defaultValue;
  bool _IsTex = false;

  bool IsTexture() const { return _IsTex; }
  void Load(KerrowStream& stream);
  void Destroy() override { _defaultValue = {}; }
};

}  // namespace client
