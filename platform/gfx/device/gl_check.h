// What helps to find faults in drawing, in debug builds only: the driver's errors, whose question stops its pipeline,
// and names for what it is told.
#pragma once

#include <string>

namespace platform {

#ifdef NDEBUG
inline bool checkGraphics(const char*) { return true; }
struct GraphicsGroup {
  template <class Name>
  explicit GraphicsGroup(Name&&) {}
};
#else
// Logs every error since the last call together with `where`; true when there was none.
bool checkGraphics(const char* where);

// While it lives, what is drawn stands under this name in tools that record frames. `name` is called for the text.
class GraphicsGroup {
 public:
  template <class Name>
  explicit GraphicsGroup(Name&& name) {
    if (known()) begin(name());
  }
  ~GraphicsGroup();
  GraphicsGroup(const GraphicsGroup&) = delete;

 private:
  static bool known();
  static void begin(const std::string& name);
};
#endif

}  // namespace platform
