// Pictures of the screen, for three uses. Each is taken at the end of the frame in which it is asked for, and the
// scripts then hear of it under their callback id (once its file is made, where there is one). What a use keeps
// lives in a component on the object tagged "Game"; without that object nothing happens. Destroying it also drops the
// pictures that are asked for and not yet taken.
//
//   ScreenCaptureMgr::ExecuteCapture({{view, picture}, {view, frame}}, callbackId, marks);
//   ScreenCaptureMgr::SaveFile();      // when the player likes it
#pragma once

#include <vector>

#include "app/capture/Watermarks.h"
#include "platform/base/bytes.h"

namespace client {

// A part of a view. The first of a list is the UITexture that shows the picture. With a second one that takes the
// picture's proportions, and the second is a UISprite that frames it.
struct CaptureTarget {
  int32_t fatherId, comId;
};
using CaptureTargets = std::vector<CaptureTarget>;

// A photo that the player sees and may keep.
struct ScreenCaptureMgr {
  // Throws BadData without two targets.
  static void ExecuteCapture(CaptureTargets targets, int32_t callBackID, Watermarks marks);
  // The last photo into the phone's gallery, as JPEG. It never replaces another.
  static void SaveFile();
  // The same where an app hands its pictures to the system.
  static void SendIosSaveFile();
  // Logs whether the app may use the camera, and asks for that when it may not.
  static void JudgeIsCameraPermission();
  static void DestroyCaptureView();
};

// Pictures that are kept by number, to be shown later.
struct ScreenCacheMgr {
  // The one that had this number goes at once. Marks count only when the first has a picture.
  static void ExecuteScreenCache(int32_t callBackID, Watermarks marks, int32_t texId);
  // Throws NullReference before the first picture.
  static void ExecuteSetScreenCacheTex(const CaptureTargets& targets, int32_t texId);
  static void ExecuteDestoryScreenCacheById(int32_t texId);
  static void ExecuteDestoryScreenCache();
};

// A PNG file for the phone's share sheet: "PomexShareTemp.png" in the write path.
struct ShareScreenCacheMgr {
  static void ExecuteShareScreenCache(int32_t callBackID);
  // Pixels from the lower left. A rectangle that doesn't lie inside the screen is logged and leaves no file.
  static void ExecuteShareScreenCache2(int32_t callBackID, int32_t x, int32_t y, int32_t w, int32_t h);
  // The last one's bytes; empty when there is none.
  static Bytes GetShareBitmapData();
  static void SendIosSaveFile();
  static void ExecuteDestoryShareScreenCache();
};

}  // namespace client
