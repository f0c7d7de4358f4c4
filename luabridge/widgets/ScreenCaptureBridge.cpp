// Screenshots.
#include <optional>

#include "app/capture/ScreenshotLists.h"
#include "app/capture/Screenshots.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/lua/bind.h"

namespace client {

namespace {

struct ScreenCaptureBridge {};

void describe(LuaClass<ScreenCaptureBridge>& c) {
  c.name("luaBridge.UIBridge.ScreenCaptureBridge");
  c.fn("ExecuteCapture", &screenshots::ExecuteCapture).fn("SaveFile", &ScreenCaptureMgr::SaveFile);
  c.fn("DestroyCaptureView", &ScreenCaptureMgr::DestroyCaptureView);

  // Its lists may be left out.
  using Marks = std::optional<screenshots::Ints>;
  // The texture id stands behind the seven lists, so a script that leaves a list out still has to
  // hold its place.
  c.fn("ExecuteScreenCache", [](int32_t callBackID, Marks rgbIds, Marks alphaIds, Marks widths, Marks heights, Marks xs,
                                Marks ys, Marks anchors, int32_t texId) {
    // A list left out becomes an empty one, so the capture is always handed seven lists. Their
    // lengths are passed on as they come: with three widths and no heights it gets a list of three
    // and a list of none.
    const auto listed = [](const Marks& marks) { return marks.value_or(screenshots::Ints()); };
    screenshots::ExecuteScreenCache(callBackID, listed(rgbIds), listed(alphaIds), listed(widths), listed(heights),
                                    listed(xs), listed(ys), listed(anchors), texId);
  });
  c.fn("ExecuteSetScreenCacheTex", &screenshots::ExecuteSetScreenCacheTex);
  c.fn("ExecuteDestoryScreenCacheById", &ScreenCacheMgr::ExecuteDestoryScreenCacheById);
  c.fn("ExecuteDestoryScreenCache", &ScreenCacheMgr::ExecuteDestoryScreenCache);

  // These go to ShareScreenCacheMgr, apart from the calls to ScreenCacheMgr above, and have a
  // destroying call of their own.
  c.fn("ExecuteShareScreenCache", &ShareScreenCacheMgr::ExecuteShareScreenCache);
  c.fn("ExecuteShareScreenCache2", &ShareScreenCacheMgr::ExecuteShareScreenCache2);
  c.fn("ExecuteDestoryShareScreenCache", &ShareScreenCacheMgr::ExecuteDestoryShareScreenCache);
}

}  // namespace

void bindScreenCaptureBridge(LuaState& lua) { bindLua<ScreenCaptureBridge>(lua); }

}  // namespace client
