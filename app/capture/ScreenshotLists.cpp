/*
 * Turns the parallel lists that scripts send into the targets and watermarks that the capture
 * managers take, then passes the request on. Entries with the same index belong together, and
 * nothing is kept between calls.
 */
#include "app/capture/ScreenshotLists.h"

#include <algorithm>

#include "app/capture/Screenshots.h"
#include "platform/base/log.h"

namespace client::screenshots {

// The shorter list sets the count: {3, 4} and {9} give the single target {3, 9}. ScreenCaptureMgr
// then refuses it, as it wants two.
static CaptureTargets targetsOf(const Ints& fatherIds, const Ints& comIds) {
  CaptureTargets targets;
  for (size_t i = 0; i < std::min(fatherIds.size(), comIds.size()); ++i) targets.push_back({fatherIds[i], comIds[i]});
  return targets;
}

// The lists stand in the order of a watermark's fields.
template <class... List>
static std::vector<Watermark> marksOf(const Ints& rgbIds, const List&... others) {
  const size_t whole = std::min({rgbIds.size(), others.size()...});
  if (whole < rgbIds.size()) logError("A watermark is left out: one of its lists is too short");
  std::vector<Watermark> marks;
  // All fields are numbers, so two lists in the wrong order would compile and only show in the
  // picture.
  for (size_t i = 0; i < whole; ++i) marks.push_back({rgbIds[i], others[i]...});
  return marks;
}

void ExecuteCapture(const Ints& fatherIds, const Ints& comIds, int32_t callBackID, const Ints& rgbIds,
                    const Ints& alphaIds, const Ints& widths, const Ints& heights, const Ints& xs, const Ints& ys,
                    const Ints& anchors) {
  ScreenCaptureMgr::ExecuteCapture(targetsOf(fatherIds, comIds), callBackID,
                                   marksOf(rgbIds, alphaIds, widths, heights, xs, ys, anchors));
}

void ExecuteScreenCache(int32_t callBackID, const Ints& rgbIds, const Ints& alphaIds, const Ints& widths,
                        const Ints& heights, const Ints& xs, const Ints& ys, const Ints& anchors, int32_t texId) {
  // Without any rgbIds the marks are empty, which the manager takes as no watermark.
  ScreenCacheMgr::ExecuteScreenCache(callBackID, marksOf(rgbIds, alphaIds, widths, heights, xs, ys, anchors), texId);
}

void ExecuteSetScreenCacheTex(const Ints& fatherIds, const Ints& comIds, int32_t texId) {
  ScreenCacheMgr::ExecuteSetScreenCacheTex(targetsOf(fatherIds, comIds), texId);
}

}  // namespace client::screenshots
