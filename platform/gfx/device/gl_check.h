// Errors of the graphics driver, asked for in debug builds only: the question stops the driver's pipeline.
#pragma once

namespace platform {

// Logs every error since the last call together with `where`; true when there was none.
#ifdef NDEBUG
inline bool checkGraphics(const char*) { return true; }
#else
bool checkGraphics(const char* where);
#endif

}  // namespace platform
