// How many engine objects of each class there have been, for whoever looks for a leak. Main thread only.
//
//   census()["Mesh"].alive
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace platform {

struct ClassCount {
  int64_t made = 0;  // since the program began
  int64_t alive = 0;
};

// By the class's name; components count too. It walks over all living objects.
std::map<std::string, ClassCount> census();

}  // namespace platform
