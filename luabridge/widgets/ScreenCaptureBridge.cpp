// Screenshots. Scripts give targets and watermarks as parallel arrays; an entry that one of them lacks is left out.
#include <algorithm>

#include "app/capture/Screenshots.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/log.h"
#include "platform/lua/bind.h"

namespace client {

namespace {

using Ints = std::vector<int32_t>;
using MaybeInts = std::optional<Ints>;

CaptureTargets targetsOf(const Ints& fatherIds, const Ints& comIds) {
  CaptureTargets targets;
  for (size_t i = 0; i < std::min(fatherIds.size(), comIds.size()); ++i) targets.push_back({fatherIds[i], comIds[i]});
  return targets;
}

// The lists stand in the order of a watermark's fields.
template <class... List>
std::vector<Watermark> marksOf(const Ints& rgbIds, const List&... others) {
  const size_t whole = std::min({rgbIds.size(), others.size()...});
  if (whole < rgbIds.size()) logError("A watermark is left out: one of its lists is too short");
  std::vector<Watermark> marks;
  for (size_t i = 0; i < whole; ++i) marks.push_back({rgbIds[i], others[i]...});
  return marks;
}

void ExecuteCapture(Ints fatherIds, Ints comIds, int32_t callBackID, Ints rgbIds, Ints alphaIds, Ints widths,
                    Ints heights, Ints xs, Ints ys, Ints anchors) {
  ScreenCaptureMgr::ExecuteCapture(targetsOf(fatherIds, comIds), callBackID,
                                   marksOf(rgbIds, alphaIds, widths, heights, xs, ys, anchors));
}

void ExecuteScreenCache(int32_t callBackID, MaybeInts rgbIds, MaybeInts alphaIds, MaybeInts widths, MaybeInts heights,
                        MaybeInts xs, MaybeInts ys, MaybeInts anchors, int32_t texId) {
  Watermarks marks;
  if (rgbIds && alphaIds && widths && heights && xs && ys && anchors)
    marks = marksOf(*rgbIds, *alphaIds, *widths, *heights, *xs, *ys, *anchors);
  ScreenCacheMgr::ExecuteScreenCache(callBackID, std::move(marks), texId);
}

struct ScreenCaptureBridge {};

void describe(LuaClass<ScreenCaptureBridge>& c) {
  c.name("luaBridge.UIBridge.ScreenCaptureBridge");
  c.fn("ExecuteCapture", &ExecuteCapture).fn("SaveFile", &ScreenCaptureMgr::SaveFile);
  c.fn("DestroyCaptureView", &ScreenCaptureMgr::DestroyCaptureView);

  c.fn("ExecuteScreenCache", &ExecuteScreenCache);
  c.fn("ExecuteSetScreenCacheTex", [](Ints fatherIds, Ints comIds, int32_t id) {
    ScreenCacheMgr::ExecuteSetScreenCacheTex(targetsOf(fatherIds, comIds), id);
  });
  c.fn("ExecuteDestoryScreenCacheById", &ScreenCacheMgr::ExecuteDestoryScreenCacheById);
  c.fn("ExecuteDestoryScreenCache", &ScreenCacheMgr::ExecuteDestoryScreenCache);

  c.fn("ExecuteShareScreenCache", &ShareScreenCacheMgr::ExecuteShareScreenCache);
  c.fn("ExecuteShareScreenCache2", &ShareScreenCacheMgr::ExecuteShareScreenCache2);
  c.fn("ExecuteDestoryShareScreenCache", &ShareScreenCacheMgr::ExecuteDestoryShareScreenCache);
}

}  // namespace

void bindScreenCaptureBridge(LuaState& lua) { bindLua<ScreenCaptureBridge>(lua); }

}  // namespace client
