/*
 * Writes progress, text and pictures into whatever parts the loading view's template has. The bar
 * moves through SetProgress: onUpdate passes on the progress of FirstMeet's single download, and
 * onFixed a pretended one while there is no such download. During the start-up BeginPiece and
 * BeginPart first set the span into which SetProgress maps its value, until EndPieces gives the
 * whole bar back. The loaded background texture belongs to the view until another replaces it or
 * UnLoad destroys it.
 */
#include "app/startscreens/FirstLoadingView.h"

#include <algorithm>

#include "app/config/SkinSingleton.h"
#include "app/phone/PhoneInterface.h"
#include "app/startscreens/FirstMeet.h"
#include "app/util/HttpUtils.h"
#include "core/Classes.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "platform/app/paths.h"
#include "platform/app/time.h"
#include "platform/assets/resources.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

using startui::Image;
using startui::RawImage;
using startui::Rectangle;
using startui::Text;

// A part of the template; templates may lack any.
template <class T>
T* part(const Component& of, const char* path) {
  // Null both when the path leads nowhere and when the object there has no T.
  const Transform* found = of.transform().find(path);
  return found ? found->object().get<T>() : nullptr;
}

// An area of this size in the middle of its parent.
template <class T>
T& addPart(Transform& parent, const char* name, Vec2 size) {
  SceneObject& object = *SceneObject::make(name);
  object.setLayer(parent.object().layer());
  object.transform().setParent(&parent, Transform::Keep::Local);
  object.add<Rectangle>().size = size;
  return object.add<T>();
}

constexpr const char *newBackground = "bg_new", *loadingEffect = "eff_loading";
constexpr const char* ofSkin = "OriginLoad/FirstLoading/tex_first_loading_default.jpg";

std::string installed() { return assetsFolder() + "/firstloading/tex_first_loading_default.jpg"; }

}  // namespace

void FirstLoadingView::onCreated() {
  img_bg = part<Image>(*this, "img_bg");
  bar_loading = part<Image>(*this, "bar_loading");
  lab_prog = part<Text>(*this, "lab_prog");
  lab_desc = part<Text>(*this, "lab_desc");
  bar_thumb = part<Rectangle>(*this, "bar_thumb");
  SetChild("bar_thumb", false);
  SetChild("bg0", false);
  SetDesc("");
  SetProgress(0);
}

void FirstLoadingView::BeginPiece(float end) {
  pieceEnd = end;
  BeginPart();
}

void FirstLoadingView::EndPieces() {
  // The piece must go first: while pieceEnd is above 0, SetProgress(1) would stop at the end of
  // the current part.
  pieceEnd = 0;
  StopFakeLoader();
  SetProgress(1);
}

// What is left of the piece is halved each time, so further parts fit without running past its
// end. With 0.32 shown and pieceEnd at 0.5, the first part ends at 0.41; once that is full, the
// next ends at 0.455, or at 0.5 if it is the last.
void FirstLoadingView::BeginPart(bool isLast) {
  partBegin = shown;
  partEnd = isLast ? pieceEnd : (shown + pieceEnd) / 2;
}

void FirstLoadingView::SetProgress(float value) {
  // Within a piece 1 means the end of the part, and a value that would move the bar back is
  // ignored. For a part from 0.32 to 0.41, 0.5 gives 0.365, shown as 36%.
  if (pieceEnd > 0) value = std::max(shown, partBegin + (partEnd - partBegin) * std::clamp(value, 0.0f, 1.0f));
  // Written this way round, the test also catches NaN; zero and less show as 1%.
  if (!(value > 0)) value = 0.01f;
  shown = value;
  if (lab_prog) lab_prog->text = toText(truncate(value * 100)) + "%";
  if (!bar_loading) return;
  bar_loading->fillAmount = value;
  if (!bar_thumb) return;
  const Vec3 from = bar_loading->transform().localPosition();
  bar_thumb->transform().setLocalPosition({value * bar_loading->rectangle().width() + from.x, from.y, from.z});
}

void FirstLoadingView::SetDesc(const std::string& text) {
  if (lab_desc) lab_desc->text = text;
}

void FirstLoadingView::StartFakeLoader(float seconds) {
  FakeLoaderTime = seconds;
  FakeLoaderEndTime = secondsSinceStart() + seconds;
}

void FirstLoadingView::StopFakeLoader() {
  FakeLoaderTime = 0;
  FakeLoaderEndTime = 0;
}

void FirstLoadingView::onFixed() {
  // A finished download still counts here until FirstMeet lets go of it. Several at once don't, as
  // webRequest() is null for them. The end time isn't moved by the pause.
  if (FakeLoaderTime == 0 || (FirstMeet::HasInstance() && FirstMeet::Instance().webRequest())) return;
  const double left = FakeLoaderEndTime - secondsSinceStart();
  if (left > 0) {
    SetProgress(1 - float(left) / FakeLoaderTime);
  } else {
    SetProgress(0.98f);
    // With an end time of 0 the next calls come here again and hold the bar at 98% until
    // StopFakeLoader.
    FakeLoaderEndTime = 0;
  }
}

void FirstLoadingView::onUpdate() {
  if (FirstMeet::HasInstance())
    if (const auto* request = FirstMeet::Instance().webRequest())
      SetProgress(request->IsDone() ? 1 : request->downloadProgress());
  if (Transform* effect = transform().find(loadingEffect); effect && effect->object().active())
    effect->rotate({0, 0, 180 * deltaTime()});
}

void FirstLoadingView::SetChild(const char* path, bool show) {
  if (const Transform* child = transform().find(path)) child->object().setActive(show);
}

void FirstLoadingView::ShowBar(bool show) {
  // With IsKaoShiDefault neither the bar nor the turning picture is shown. Otherwise the picture
  // is made at its first use and found by its name from then on.
  const bool effect = !show && !StartConfig::IsKaoShiDefault();
  if (effect && !transform().find(loadingEffect))
    if (auto* sprite = builtIn().load<Sprite>("eff_loading/tex_eff_loading_01_02"))
      addPart<Image>(transform(), loadingEffect, {100, 100}).sprite = sprite;
  SetChild(loadingEffect, effect);
  for (const char* name : {"bg2", "bg3", "bg4", "lab_prog", "bar_loading", "bar_thumb"}) SetChild(name, show);
}

void FirstLoadingView::ShowBg(bool show) {
  if (!img_bg) return;
  // Only the components are switched off, not their objects, so the picture that ShowPicture adds
  // below img_bg can still be seen.
  img_bg->setEnabled(show);
  if (auto* more = part<Image>(*img_bg, "bg")) more->setEnabled(show);
}

std::string FirstLoadingView::StoredImgBg() {
  const std::string skin = SkinSingleton::Instance().GetResSkinPathLocalOrUrl(ofSkin);
  return fileExists(skin) ? skin : installed();
}

void FirstLoadingView::ShowPicture(Image& in, Texture2D* texture) {
  auto* image = part<RawImage>(in, newBackground);
  if (!image) image = &addPart<RawImage>(in.transform(), newBackground, {1440, 720});
  image->texture = texture;
  image->setEnabled(true);
}

void FirstLoadingView::LoadDefaultImgBg() {
  const auto loaded = bind<&FirstLoadingView::OnBgLoaded>(this);
  if (BuildConfig::IsAndroid()) {
    auto& skins = SkinSingleton::Instance();
    skins.init(PhoneInterface::GetGid());
    if (!skins.GetSkinName().empty() && skins.LoadTexture(ofSkin, loaded)) return ShowBg(false);
  }
  HttpUtils::Inst().GetTextureStr(installed(), loaded);
  ShowBg(false);
}

void FirstLoadingView::OnBgLoaded(const std::string& url, Texture2D* texture) {
  if (!img_bg) return;
  // Comes before the test, so that after a failed load the template's background, hidden by
  // LoadDefaultImgBg, is back.
  ShowBg(true);
  if (!texture) {
    CLog::Error("load FirstMeetBg error " + url);
    return;
  }
  ShowPicture(*img_bg, texture);
  // The old texture goes only after the image has the new one, so the image isn't left with a
  // destroyed one.
  destroyNow(background);
  background = texture;
}

void FirstLoadingView::UnLoad() {
  if (!img_bg) return;
  if (auto* image = part<RawImage>(*img_bg, newBackground)) {
    image->setEnabled(false);
    image->texture = nullptr;
  }
  destroyNow(background);
}

void FirstLoadingView::describe(ClassOf<FirstLoadingView>& c) {
  c.name("FirstLoadingView").base<Component>();
  FOR_SCRIPTS(img_bg, bar_loading, lab_prog, lab_desc, bar_thumb, FakeLoaderTime, FakeLoaderEndTime, SetProgress,
              SetDesc, StopFakeLoader, StartFakeLoader, ShowLoadingBar, ShowLoadingEffect, LoadDefaultImgBg, UnLoad);
}

}  // namespace client
