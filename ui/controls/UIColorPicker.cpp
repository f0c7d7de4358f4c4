/*
 * Turns presses, drags and pans on a picture into a colour, and a given colour back into a point.
 * onStarted paints the picture by calling the static Sample for each pixel, and the same function
 * answers the colour of a picked point, so the picture and the choice agree. Both forms of Select
 * end in picked, which stores the result, moves the marker and runs onChange. Until onStarted has
 * found a UITexture, presses and drags pick nothing.
 */
#include "ui/controls/UIColorPicker.h"

#include "core/Classes.h"
#include "platform/base/curve.h"
#include "platform/base/geometry.h"
#include "platform/base/math.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/sprites/UITexture.h"

namespace client {

namespace {

constexpr int32_t kLargestPicture = 2048;

// Spaces the keys evenly from 0 to 1: eight values stand at 0, 1/7, 2/7 and so on. It needs at
// least two values, as it divides by one less than their count.
Curve through(std::initializer_list<float> values) {
  std::vector<CurveKey> keys;
  for (const float value : values) keys.push_back({float(keys.size()) / float(values.size() - 1), value});
  return Curve(std::move(keys));
}

const Camera* cameraOf(const Component& picker) {
  const UICamera* camera = UICamera::FindCameraForLayer(picker.object().layer());
  return camera ? camera->cachedCamera() : nullptr;
}

}  // namespace

void UIColorPicker::describe(ClassOf<UIColorPicker>& c) {
  using P = UIColorPicker;
  c.name("Varnel.CommonSystem.UICommon.UI.UIColorPicker").base<StreamDataBehaviour>();
  c.open("value", &P::value).open("selectionWidget", &P::selectionWidget).open("onChange", &P::onChange);
  c.msg("OnPress", &P::OnPress).msg("OnDrag", &P::OnDrag).msg("OnPan", &P::OnPan);
  // Sample and Select are overloaded, so the casts name the form that is registered.
  c.fn("Sample", static_cast<Color (*)(float, float)>(&UIColorPicker::Sample));
  c.msg("Select", static_cast<void (UIColorPicker::*)(Vec2)>(&UIColorPicker::Select));
  FOR_SCRIPTS(current);
}

Color UIColorPicker::Sample(float x, float y) {
  // Read the lists column by column: red at x = 0, yellow at 1/7, green at 2/7, then cyan, blue,
  // magenta, red again at 6/7 and mid grey at 1.
  static const Curve mRed = through({1, 1, 0, 0, 0, 1, 1, 0.5f}), mGreen = through({0, 1, 1, 1, 0, 0, 0, 0.5f}),
                     mBlue = through({0, 0, 0, 1, 1, 1, 0, 0.5f});
  const Vec3 hue(mRed.evaluate(x), mGreen.evaluate(x), mBlue.evaluate(x));
  // y = 0.25 halves the hue, 0.5 leaves it pure and 0.75 is halfway to white.
  const Vec3 c = y < 0.5f ? hue * (2 * y) : lerp(hue, Vec3(1), 2 * y - 1);
  return {c.x, c.y, c.z, 1};
}

Vec2 UIColorPicker::pointOfPixel(int32_t index) const {
  return Vec2(index % mWidth - 1, index / mWidth - 1) / Vec2(mWidth, mHeight);
}

void UIColorPicker::onStarted() {
  mUITex = object().get<UITexture>();
  if (!mUITex) return;
  // At least 1, since pointOfPixel divides by both sizes. The upper bound limits what is painted
  // here and searched in Select.
  mWidth = std::clamp(mUITex->width(), 1, kLargestPicture);
  mHeight = std::clamp(mUITex->height(), 1, kLargestPicture);
  std::vector<Color> pixels;
  for (int32_t i = 0; i < mWidth * mHeight; ++i) pixels.push_back(Sample(pointOfPixel(i).x, pointOfPixel(i).y));
  mTex = create<Texture2D>(mWidth, mHeight, TextureFormat::RGB24, false);
  mTex->setPixels(pixels);
  mTex->setFilterMode(FilterMode::Trilinear);
  mTex->setWrapMode(TextureWrap::Clamp);
  mTex->apply();
  mUITex->SetMainTexture(mTex.get());
  // Marks the initial colour, and so runs onChange once at the start.
  Select(value);
}

void UIColorPicker::onDestroyed() { destroy(mTex.get()); }

Vec2 UIColorPicker::Select(Color color) {
  // Without a picture to search, the colour is kept but no callback runs.
  if (!mUITex) {
    value = color;
    return mPos;
  }
  Vec2 nearest;
  float least = INFINITY;
  // Tries each pixel, 24000 of them for 200 by 120. Of equally near points the first stays; alpha
  // doesn't count.
  for (int32_t i = 0; i < mWidth * mHeight; ++i) {
    const Vec2 point = pointOfPixel(i);
    const Color there = Sample(point.x, point.y);
    const float distance = lengthSquared(Vec3(there.r - color.r, there.g - color.g, there.b - color.b));
    if (distance < least) least = distance, nearest = point;
  }
  // value becomes the colour asked for, even if the picture has only a similar one.
  picked(nearest, color);
  return mPos;
}

void UIColorPicker::Select(Vec2 point) {
  point = glm::clamp(point, 0.f, 1.f);
  picked(point, Sample(point.x, point.y));
}

void UIColorPicker::Sample() {
  const Camera* camera = cameraOf(*this);
  if (!mUITex || !camera) return;
  const Vec3 pointer = transform().toLocal(camera->screenToWorld(Vec3(UICamera::lastEventPosition(), 0)));
  const Corners c = mUITex->GetLocalCorners();
  // c[0] and c[2] are opposite corners: between x = -100 and 100 a pointer at 50 gives 0.75.
  // Select clamps what lies outside.
  Select(Vec2(pointer - c[0]) / Vec2(c[2] - c[0]));
}

void UIColorPicker::picked(Vec2 point, Color color) {
  mPos = point;
  value = color;
  if (const Camera* camera = cameraOf(*this); camera && selectionWidget && mUITex) {
    const Corners c = mUITex->GetLocalCorners();
    const Vec3 local(lerp(c[0].x, c[2].x, point.x), lerp(c[0].y, c[2].y, point.y), 0);
    PlumeMath::OverlayPositionWorldCam(selectionWidget->transform(), transform().toWorld(local), *camera);
  }
  const AsCurrent<UIColorPicker> sender(current, this);
  EventDelegate::Execute(onChange);
}

void UIColorPicker::OnPress(bool pressed) {
  if (enabled() && pressed && UICamera::currentScheme() != eControlScheme::eController) Sample();
}

void UIColorPicker::OnDrag() {
  if (enabled()) Sample();
}

void UIColorPicker::OnPan(Vec2 delta) {
  // delta is a share of the picture: 0.1 in x moves by a tenth of its width, and Select stops it
  // at the edge.
  if (enabled()) Select(mPos + delta);
}

}  // namespace client
