/*
 * Reads the screen at the end of a frame and serves three uses: a photo for widgets and the
 * gallery, textures cached under a number, and a picture to share. Each manager puts a view on the
 * object tagged "Game", and the view keeps the result. Photos and shared pictures are encoded on
 * another thread, so their bytes are there only when the script's callback comes, later and on the
 * main thread. Cached textures skip that step and are ready in the same frame's callback.
 */
#include "app/capture/Screenshots.h"

#include <map>

#include "app/phone/PhoneInterface.h"
#include "app/phone/SafeAreaUtils.h"
#include "core/config/BuildConfig.h"
#include "core/math/MathEx.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/CallBackManager.h"
#include "platform/app/wall_clock.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/object/find.h"
#include "platform/object/routine.h"
#include "platform/phone/system.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UITexture.h"
#include "ui/views/PrefabBinder.h"

namespace client {

namespace {

// --- What the three uses share

template <class View>
View* existing() {
  // Looks for a view without making one, unlike capture below. A null answer means that nothing
  // has been captured yet or that the view is gone.
  const SceneObject* const game = findByTag("Game");
  return game ? game->get<View>() : nullptr;
}

// The step is taken by value so that it lives in the routine itself: capture has long returned
// when the frame ends.
template <class View, class Step>
Routine atEndOfFrame(View& view, Step step) {
  co_await endOfFrame();
  step(view, readScreen());
}

// Gives the view and this frame's picture to `step`, which holds the request's arguments.
template <class View, class Step>
void capture(Step step) {
  // Without an object tagged "Game" the request ends here, and its callback isn't called.
  if (SceneObject* game = findByTag("Game")) {
    View& view = game->findOrAdd<View>();
    view.start(atEndOfFrame(view, std::move(step)));
  }
}

// Making a file of a whole screen would hold the game up. One thread makes them all, in their order. The main thread
// then hears of it, whatever has become of the view.
template <class Work, class Done>
void doByWorker(Work work, Done done) {
  // Made at the first use and deliberately never deleted, so no destructor has to deal with a
  // thread still at work when the program ends.
  static ThreadPool& worker = *new ThreadPool("pictures", 0, 1);
  worker.run([work = std::move(work), done = std::move(done)]() mutable {
    try {
      work();
    } catch (const std::exception& e) {
      // An error stops here, so that `done` is still queued and the script gets its answer. The
      // result then simply stays empty.
      logException("A picture of the screen", e);
    }
    runOnMain(std::move(done));
  });
}

// The caller owns the texture and has to destroy it. Clamping keeps the colours of one edge from
// bleeding into the opposite one.
Texture2D* textureOf(const Picture& picture) {
  Texture2D* const texture = Texture2D::fromPicture(picture, "screenshot");
  texture->setWrapMode(TextureWrap::Clamp);
  return texture;
}

// The widget that shows it now; nullptr when there is none.
UITexture* show(Texture2D& picture, const CaptureTargets& targets) {
  // The first target is the widget for the picture, the second its frame. With a single target the
  // widget keeps its size.
  constexpr int32_t frameWidth = 16;
  auto* widget =
      targets.empty() ? nullptr : PrefabBinderGlobal::GetComponent<UITexture>(targets[0].fatherId, targets[0].comId);
  if (!widget) return nullptr;
  widget->SetMainTexture(&picture);
  if (targets.size() < 2) return widget;
  // The height stays and the width follows the picture's shape: 1920 x 1080 in a widget 360 high
  // gives 640, and the frame gets 656. Without the casts to float the division would be one of
  // whole numbers and give 1.
  widget->setWidth(MathEx::RoundToInt(float(picture.width()) / float(picture.height()) * float(widget->height())));
  if (auto* frame = PrefabBinderGlobal::GetComponent<UISprite>(targets[1].fatherId, targets[1].comId))
    frame->setWidth(widget->width() + frameWidth);
  return widget;
}

void handToSystem(const std::string& name, const Bytes& file) {
  const std::string folder = BuildConfig::GetWritePath() + "/";
  // The system hears of the picture only once the file has been written.
  if (FileUtils::CreateFile(folder, name, file)) PhoneInterface::CallStaticParm("SavePictureFile", folder + name);
}

// --- The photo

class ScreenCaptureView final : public Component {
 public:
  // The last finished photo as a file. It stays until the next one is encoded, so right after a
  // new request it may still be the older photo.
  Bytes curPhotoInfos;

  void take(Picture photo, const CaptureTargets& targets, int32_t callBackID) {
    Texture2D& texture = *textureOf(photo);
    m_shown.push_back({&texture, show(texture, targets)});
    // The new photo is in its widget by now. An older one that was shown there no longer matches
    // and is destroyed; the new one goes too if it found no widget. A destroyed photo's Ref tests
    // as false, which removes the entry.
    std::erase_if(m_shown, [](const Shown& one) {
      if (!one.widget || one.widget->GetMainTexture() != one.photo.get()) destroyNow(one.photo);
      return !one.photo;
    });
    // Shared by both steps but never used by both at once: the worker fills it, and the main
    // thread's step is queued only after that.
    const auto file = std::make_shared<Bytes>();
    doByWorker([file, photo = std::move(photo)] { *file = encodeJpeg(photo, 75); },
               [me = Ref(this), file, callBackID] {
                 // The view may be gone by now. Then the bytes are dropped, but the script is
                 // still answered.
                 if (me) me->curPhotoInfos = std::move(*file);
                 CallBackManager::CallOnFinished(callBackID);
               });
  }

  // Destroying the view doesn't take the textures along by itself, so it is done here.
  void onDestroyed() override {
    for (const Shown& one : m_shown) destroyNow(one.photo);
  }
  static void describe(ClassOf<ScreenCaptureView>& c) { c.name("ScreenCaptureView").base<Component>(); }

 private:
  // An earlier photo lives as long as its widget shows it.
  struct Shown {
    Ref<Texture2D> photo;
    Ref<UITexture> widget;
  };
  std::vector<Shown> m_shown;
};

// Without its leading zeros a stamp may stand for several moments.
std::string freePhotoName(const std::string& folder) {
  const WallTime now = std::chrono::system_clock::now();
  std::string stem = "GameScreenshot_";
  // Turning each part into a number drops its zeros, so month 1 with day 11 and month 11 with day
  // 1 both give "111". The loop below then adds _1, _2 and so on until the name is free.
  for (const char* part : {"yyyy", "MM", "dd", "HH", "mm", "ss"}) stem += toText(*parseInt32(formatTime(now, part)));
  std::string name = stem + ".png";
  for (int32_t n = 1; fileExists(joinPath(folder, name)); ++n) name = stem + "_" + toText(n) + ".png";
  return name;
}

bool tellCameraPermission() {
  const bool granted = PhoneInterface::IsHasSomePermission(PhoneInterface::androidCameraPermission);
  logInfo("是否有相机权限：" + toText(granted));
  return granted;
}

// Points into the view's own bytes, so use it at once: the next photo or the view's end makes it
// invalid.
const Bytes* lastPhoto() {
  const auto* view = existing<ScreenCaptureView>();
  return view && !view->curPhotoInfos.empty() ? &view->curPhotoInfos : nullptr;
}

// --- The cache

class ScreenCacheTextureView final : public Component {
 public:
  std::map<int32_t, Ref<Texture2D>> texCahceDic;

  void onDestroyed() override {
    for (const auto& [texId, texture] : texCahceDic) destroyNow(texture);
  }
  static void describe(ClassOf<ScreenCacheTextureView>& c) { c.name("ScreenCacheTextureView").base<Component>(); }
};

// --- The picture to share

constexpr const char* kShareFile = "PomexShareTemp.png";

class ShareScreenCacheView final : public Component {
 public:
  Bytes curPhotoInfos;

  void take(Picture picture, int32_t callBackID) {
    struct Job {
      Picture picture;
      // Read on the main thread when the job is made, so the worker needn't ask for it.
      const std::string folder = BuildConfig::GetWritePath();
      Bytes file;
      bool saved = false;

      void run() {
        // An empty picture leaves the file empty, counts as not saved and so also removes the
        // older file.
        if (!picture.empty()) file = encodePng(picture);
        saved = !file.empty() && FileUtils::CreateFile(folder + "/", kShareFile, file);
        // An older picture must not be shared in place of one that fails, as on a full disk.
        if (!saved) deleteFile(joinPath(folder, kShareFile));
      }
    };
    // The error is only logged. The job must still run, to remove the older file and to answer the
    // script.
    if (picture.empty()) logError("The rectangle to share doesn't lie inside the screen");
    const auto job = std::make_shared<Job>(std::move(picture));
    doByWorker([job] { job->run(); },
               [me = Ref(this), job, callBackID] {
                 if (me) me->curPhotoInfos = std::move(job->file);
                 // Asks for `saved`, not for the bytes, which have just been moved away.
                 if (job->saved) scanMedia(job->folder);
                 CallBackManager::CallOnFinished(callBackID);
               });
  }
  static void describe(ClassOf<ShareScreenCacheView>& c) { c.name("ShareScreenCacheView").base<Component>(); }
};

}  // namespace

void ScreenCaptureMgr::ExecuteCapture(CaptureTargets targets, int32_t callBackID, Watermarks marks) {
  // Checked before the capture starts, so the error reaches the caller and not a routine at the
  // end of the frame.
  if (targets.size() < 2) throw BadData("a photo needs two targets: its picture and its frame");
  // Copies the targets and watermarks, as this runs after the caller has returned.
  capture<ScreenCaptureView>([=](ScreenCaptureView& view, Picture screen) {
    view.take(Watermarked(std::move(screen), SafeAreaUtils::Get(), marks), targets, callBackID);
  });
}

void ScreenCaptureMgr::SaveFile() {
  const Bytes* const photo = lastPhoto();
  if (!photo) return;
  // Only logs the answer; saving goes on either way.
  tellCameraPermission();
  const std::string own = BuildConfig::GetWritePath();
  // The shared storage is what stands before "Android" in the app's own path:
  // "/storage/emulated/0/Android/data/app/files" leads to "/storage/emulated/0/DCIM/Camera".
  const size_t cut = own.find("Android");
  if (cut == own.npos) return logWarning("There is no gallery above " + own);
  const std::string gallery = joinPath(own.substr(0, cut), "DCIM/Camera");
  if (FileUtils::CreateFile(gallery + "/", freePhotoName(gallery), *photo)) scanMedia(gallery);
}

void ScreenCaptureMgr::SendIosSaveFile() {
  if (const Bytes* photo = lastPhoto()) handToSystem(freePhotoName(BuildConfig::GetWritePath()), *photo);
}

void ScreenCaptureMgr::JudgeIsCameraPermission() {
  if (!tellCameraPermission()) PhoneInterface::RequestCameraPermission();
}

// The last photo's bytes go with the view, so nothing is left to save afterwards.
void ScreenCaptureMgr::DestroyCaptureView() { destroyNow(existing<ScreenCaptureView>()); }

void ScreenCacheMgr::ExecuteScreenCache(int32_t callBackID, Watermarks marks, int32_t texId) {
  // A first watermark without a positive rgbId switches all of them off, later ones included.
  if (marks && (marks->empty() || marks->front().rgbId <= 0)) marks.reset();
  ExecuteDestoryScreenCacheById(texId);
  capture<ScreenCacheTextureView>([=](ScreenCacheTextureView& view, Picture screen) {
    Texture2D* const picture = textureOf(Watermarked(std::move(screen), SafeAreaUtils::Get(), marks));
    // The number may be taken again by now: of two requests for it in one frame, the second finds
    // the first one's texture here and destroys it.
    destroyNow(std::exchange(view.texCahceDic[texId], picture));
    CallBackManager::CallIntArrComplete(callBackID, IntArrVo{.value0 = {texId}});
  });
}

void ScreenCacheMgr::ExecuteSetScreenCacheTex(const CaptureTargets& targets, int32_t texId) {
  const Ref view = existing<ScreenCacheTextureView>();
  // Asks with contains first, because the brackets would add an empty entry for an unknown number.
  if (view->texCahceDic.contains(texId)) show(*view->texCahceDic[texId], targets);
}

void ScreenCacheMgr::ExecuteDestoryScreenCacheById(int32_t texId) {
  if (auto* view = existing<ScreenCacheTextureView>())
    if (const auto entry = view->texCahceDic.extract(texId)) destroyNow(entry.mapped());
}

void ScreenCacheMgr::ExecuteDestoryScreenCache() { destroyNow(existing<ScreenCacheTextureView>()); }

void ShareScreenCacheMgr::ExecuteShareScreenCache(int32_t callBackID) {
  capture<ShareScreenCacheView>(
      [=](ShareScreenCacheView& view, Picture screen) { view.take(std::move(screen), callBackID); });
}

// A rectangle outside the screen isn't refused here: `take` logs it, removes the older file and
// still answers the script.
void ShareScreenCacheMgr::ExecuteShareScreenCache2(int32_t callBackID, int32_t x, int32_t y, int32_t w, int32_t h) {
  capture<ShareScreenCacheView>(
      [=](ShareScreenCacheView& view, Picture screen) { view.take(CutPicture(screen, x, y, w, h), callBackID); });
}

// Returns a copy, empty while there is no view or no finished picture.
Bytes ShareScreenCacheMgr::GetShareBitmapData() {
  const auto* view = existing<ShareScreenCacheView>();
  return view ? view->curPhotoInfos : Bytes();
}

void ShareScreenCacheMgr::SendIosSaveFile() {
  if (const Bytes file = GetShareBitmapData(); !file.empty()) handToSystem(kShareFile, file);
}

// Drops the bytes in memory; the file on disk stays. A job still running finds its view gone and
// only answers the script.
void ShareScreenCacheMgr::ExecuteDestoryShareScreenCache() { destroyNow(existing<ShareScreenCacheView>()); }

}  // namespace client
