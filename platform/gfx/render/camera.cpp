/*
 * Derives a camera's matrices, rectangles and rays from its settings, and keeps the list of
 * enabled cameras. The optional fields override what is otherwise worked out on each call: the
 * aspect from the pixel rectangle, that rectangle from the size of the image drawn into, the
 * projection from the lens fields. These results are not cached, so a changed setting, target or
 * transform shows at the next call. Enabling a camera puts it on the list and drawCameras() into
 * the frame's draw slot; the drawing itself is CameraPass's work.
 */
#include "platform/gfx/render/camera.h"

#include <algorithm>

#include "platform/app/loop.h"
#include "platform/base/geometry.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/render/camera_pass.h"
#include "platform/gfx/render/frame.h"
#include "platform/gfx/text/overlay.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

std::vector<Camera*>& cameras() {
  static std::vector<Camera*> on;
  return on;
}

// View space has x and y of the world's hand but looks along -z.
const Mat4 kTurnedBack = scaling({1, 1, -1});

}  // namespace

// With a depth buffer but no colour buffer, the screen gives the size, as the colour goes there.
const RenderTexture& Camera::image() const {
  if (target_) return *target_;
  return colorBuffer_ ? *colorBuffer_ : screenTarget();
}

float Camera::aspect() const {
  if (aspect_) return *aspect_;
  // The left half of a 1920 by 1080 target gives 960 / 1080, about 0.89. An empty rectangle gives
  // 1, which keeps a zero or a division by zero out of the projection.
  const Rect r = pixelRect();
  return r.width > 0 && r.height > 0 ? r.width / r.height : 1;
}
void Camera::setAspect(float aspect) {
  // Zero, negative and NaN values are ignored and leave the earlier aspect in force.
  if (aspect > 0) aspect_ = aspect;
}

Rect Camera::viewport() const {
  if (!pixels_) return viewport_;
  const float w = float(image().width()), h = float(image().height());
  // A box 480 pixels wide on a target of 1920 is a share of 0.25. It is worked out anew on each
  // call, so the share changes with the target's size while the pixels stay.
  return {pixels_->x / w, pixels_->y / h, pixels_->width / w, pixels_->height / h};
}
void Camera::setViewport(const Rect& share) {
  viewport_ = share;
  // Pixels take precedence over the share while they are set, so they have to go for the new share
  // to count.
  pixels_.reset();
}
Rect Camera::pixelRect() const {
  if (pixels_) return *pixels_;
  const float w = float(image().width()), h = float(image().height());
  return {viewport_.x * w, viewport_.y * h, viewport_.width * w, viewport_.height * h};
}
void Camera::setPixelRect(const Rect& pixels) { pixels_ = pixels; }

void Camera::setTarget(RenderTexture* target) {
  target_ = target;
  // This setter and setTargetBuffers() each clear what the other sets; a leftover buffer would
  // make CameraPass treat the camera as split.
  colorBuffer_ = depthBuffer_ = nullptr;
}
void Camera::setTargetBuffers(RenderTexture* color, RenderTexture* depth) {
  target_ = nullptr;
  colorBuffer_ = color;
  depthBuffer_ = depth;
}

Mat4 Camera::cameraToWorld() const {
  const Transform& t = transform();  // its size has no meaning for a camera
  // The mirror applies first: the view point (0, 0, -5) becomes (0, 0, 5), five units along the
  // forward axis, and is then rotated and moved. The unit scale keeps view distances in world
  // units.
  return transformMatrix(t.position(), t.rotation(), Vec3(1.0f)) * kTurnedBack;
}
Mat4 Camera::worldToCamera() const { return inverse(cameraToWorld()); }

Mat4 Camera::projection() const {
  if (projection_) return *projection_;
  if (!orthographic) return perspective(fieldOfView, aspect(), nearPlane, farPlane);
  // Both are half sizes: 5 with an aspect of 1.5 shows 15 by 10 units.
  const float height = orthographicSize, width = height * aspect();
  return ortho(-width, width, -height, height, nearPlane, farPlane);
}
void Camera::setProjection(const Mat4& matrix) { projection_ = matrix; }
void Camera::resetProjection() { projection_.reset(); }

// Points keep a meaning behind the camera too: there z is negative and x and y are mirrored.
Vec3 Camera::worldToViewport(Vec3 world) const {
  const Vec4 inView = worldToCamera() * Vec4(world, 1);
  const Vec4 clip = projection() * inView;
  // Under a perspective projection w is 0 in the plane through the camera; the tiny value avoids
  // dividing by it.
  const float w = clip.w != 0 ? clip.w : 1e-6f;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, -inView.z};
}

Vec3 Camera::viewportToWorld(Vec3 viewport) const {
  // Finds the view-space points under this position on the near and far planes, then goes along
  // the line between them to the wanted distance. With planes at 1 and 11 and a distance of 6,
  // near.z is -1 and depth is -10, so the factor is (-6 + 1) / -10 = 0.5. Distances outside the
  // planes extend the same line, and an orthographic projection needs no case of its own.
  const Mat4 back = inverse(projection());
  const Vec2 clip(viewport.x * 2 - 1, viewport.y * 2 - 1);
  const Vec3 near = transformPoint(back, Vec3(clip, -1)), far = transformPoint(back, Vec3(clip, 1));
  const float depth = far.z - near.z;
  const Vec3 inView = depth != 0 ? near + (far - near) * ((-viewport.z - near.z) / depth) : near;
  return transformPoint(cameraToWorld(), inView);
}

Vec3 Camera::worldToScreen(Vec3 world) const {
  const Rect r = pixelRect();
  const Vec3 v = worldToViewport(world);
  return {r.x + v.x * r.width, r.y + v.y * r.height, v.z};
}

Vec3 Camera::screenToWorld(Vec3 screen) const {
  const Rect r = pixelRect();
  // The lower bound keeps an empty rectangle from dividing by zero.
  return viewportToWorld(
      {(screen.x - r.x) / std::max(r.width, 1e-6f), (screen.y - r.y) / std::max(r.height, 1e-6f), screen.z});
}

Ray Camera::rayThrough(Vec2 screen) const {
  // The ray starts on the near plane, not at the camera's position, so orthographic cameras get
  // parallel rays from the right places.
  const Vec3 near = screenToWorld({screen.x, screen.y, nearPlane});
  const Vec3 far = screenToWorld({screen.x, screen.y, farPlane});
  return {near, normalized(far - near)};
}

void Camera::setReplacement(Shader* shader, const std::string& tag) {
  replacement_ = shader;
  replacementTag_ = tag;
}

void Camera::render() { CameraPass::run(*this); }

void Camera::copyFrom(const Camera& other) {
  // Works from the fields registered in describe(), so a new setting is copied only once it is
  // listed there.
  const auto& fields = classOf<Camera>().fields();
  // The base's come first: whether it is switched on is no setting.
  for (size_t i = classOf<Component>().fields().size(); i < fields.size(); ++i)
    fields[i]->type->assign(fields[i]->in(this), fields[i]->in(&other));
}

Camera* Camera::main() {
  Camera* first = nullptr;
  // Among several tagged cameras the lowest instance id wins, whatever the order in which they
  // were enabled.
  for (Camera* c : cameras())
    if (c->object().tag() == "MainCamera" && (!first || c->instanceId() < first->instanceId())) first = c;
  return first;
}

std::vector<Camera*> Camera::all() {
  // Sorts a copy, so cameras may be switched on or off while a caller walks the result. Equal
  // depths fall back to the instance id, which keeps their order from changing between frames.
  std::vector<Camera*> out = cameras();
  std::sort(out.begin(), out.end(), [](const Camera* a, const Camera* b) {
    return a->depth != b->depth ? a->depth < b->depth : a->instanceId() < b->instanceId();
  });
  return out;
}

void Camera::setBackdrop(Texture* picture, bool inFront) {
  backdrop_ = picture;
  backdropInFront_ = inFront;
}

void Camera::onEnabled() {
  cameras().push_back(this);
  frameSlots().draw.addOnce(bind<&drawCameras>());
  overlay::joinFrame();  // after them, in this frame too
}
// The list holds plain pointers, so a camera has to leave it before it is destroyed.
void Camera::onDisabled() { std::erase(cameras(), this); }

void Camera::describe(ClassOf<Camera>& c) {
  // The base has to come first: copyFrom() skips as many leading fields as Component has.
  c.name("Camera").base<Component>();
  c.open("depth", &Camera::depth).open("cullingMask", &Camera::cullingMask).open("clearFlags", &Camera::clearMode);
  c.open("backgroundColor", &Camera::background).open("orthographic", &Camera::orthographic);
  c.open("orthographicSize", &Camera::orthographicSize).open("fieldOfView", &Camera::fieldOfView);
  c.open("nearClipPlane", &Camera::nearPlane).open("farClipPlane", &Camera::farPlane);
  c.save("orthographicSort", &Camera::orthographicSort).save("depthTextureMode", &Camera::depthTextureMode);
  c.save("layerCullDistances", &Camera::layerCullDistances);
  c.save("hdr", &Camera::hdr).save("msaa", &Camera::msaa).save("occlusionCulling", &Camera::occlusionCulling);
  c.save("renderingPath", &Camera::renderingPath).save("cameraType", &Camera::cameraType);
  c.save("targetDisplay", &Camera::targetDisplay).save("eventMask", &Camera::eventMask);
  c.save("aspect", &Camera::aspect_).save("pixelRect", &Camera::pixels_).save("projection", &Camera::projection_);
  c.save("viewport", &Camera::viewport_);
  c.save("target", &Camera::target_)
      .save("colorBuffer", &Camera::colorBuffer_)
      .save("depthBuffer", &Camera::depthBuffer_);
  c.save("replacement", &Camera::replacement_).save("replacementTag", &Camera::replacementTag_);
  c.save("backdrop", &Camera::backdrop_).save("backdropInFront", &Camera::backdropInFront_);
}

}  // namespace platform
