/*
 * Draws pictures and texts through the overlay, keeps scrolled content within its window and names
 * the widget classes for the registry. Both kinds of picture end in drawPicture, which cuts a quad
 * out of the rectangle's corners. All scrolling ends in scrollBy, which works out its limits anew
 * with ways() at each call, so a changed size of window or content counts at once.
 */
#include "platform/startui/widgets.h"

#include <algorithm>
#include <cmath>

#include "platform/gfx/services.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform::startui {

namespace {

// The share of the rectangle from its left, with the same share of the picture.
void drawPicture(const Rectangle& rectangle, const Color& tint, Texture* texture, const Rect& uv, float share) {
  const auto [at] = rectangle.corners();
  const Color32 color = toBytes(tint);
  // The cut runs along the rectangle's own lower and upper edges, so it also fits a turned one.
  // With a share of 0.25, a picture 200 wide is drawn 50 wide, and uv from 0.5 with width 0.2 ends
  // at 0.55.
  const float right = uv.x + uv.width * share;
  overlay::quad({{at[0], {uv.x, uv.y}, color},
                 {at[0] + (at[1] - at[0]) * share, {right, uv.y}, color},
                 {at[3] + (at[2] - at[3]) * share, {right, uv.yMax()}, color},
                 {at[3], {uv.x, uv.yMax()}, color}},
                texture);
}

}  // namespace

Rectangle& Graphic::rectangle() const { return object().findOrAdd<Rectangle>(); }

void Image::setNativeSize() {
  if (!sprite) return;
  Rectangle& r = rectangle();
  // The size is only what exceeds the room between the anchors, so the difference is added. With a
  // room of 300 and a size of -20 the extent is 280; a sprite 100 wide makes the size -200 and the
  // extent 100.
  r.size += Vec2(sprite->rect.width, sprite->rect.height) - r.extent();
}

void Image::draw(const Color& tinted) const {
  const float share = std::clamp(fillAmount, 0.0f, 1.0f);
  if (!sprite.everSet()) return drawPicture(rectangle(), tinted, nullptr, {}, share);
  // Without its picture an image is gone, not a plain area.
  Texture* texture = sprite ? sprite->texture.get() : nullptr;
  if (!texture) return;
  const float w = float(texture->width()), h = float(texture->height());
  // From pixels to shares of the texture: x 64 and width 128 in a texture 256 wide become 0.25 and
  // 0.5.
  const Rect& part = sprite->textureRect;
  drawPicture(rectangle(), tinted, texture, {part.x / w, part.y / h, part.width / w, part.height / h}, share);
}

void RawImage::draw(const Color& tinted) const {
  if (texture) drawPicture(rectangle(), tinted, texture.get(), {0, 0, 1, 1}, 1);
}

void Text::draw(const Color& tinted) const {
  // Letters follow the height's scale, and a mirrored object still gets a positive size: 24 at
  // -0.5 is 12.
  const float scale = transform().worldScale().y;
  overlay::text(rectangle().box(), text,
                {.size = fontSize * std::abs(scale), .color = tinted, .alignX = alignX, .alignY = alignY});
}

// --- ScrollRectangle

// Along each axis: where the content's lower end is now, and between which places it may be.
struct ScrollRectangle::Ways {
  Vec2 now, last, first;
};

ScrollRectangle::Ways ScrollRectangle::ways() const {
  const auto& window = object().findOrAdd<Rectangle>();
  // All in the window's local space, whose origin is its pivot. A window 200 wide with pivot 0.5
  // begins at -100; content 500 wide hides 300, so its lower end may lie from -400 to -100.
  // Callers must have checked the content.
  const Vec2 low = -window.pivot * window.extent();
  const Vec3 scale = content->transform().localScale(), at = content->transform().localPosition();
  const Vec2 extent = content->extent() * Vec2(scale.x, scale.y);
  const Vec2 hidden = glm::max(extent - window.extent(), Vec2(0.0f));
  return {Vec2(at.x, at.y) - content->pivot * extent, low - hidden, low};
}

void ScrollRectangle::setNormalizedPosition(Vec2 position) {
  if (!content) return;
  const Ways w = ways();
  // In that example 0.5 aims at -250, which from -100 is a scroll by -150. Shares outside 0 to 1
  // stop at the ends.
  scrollBy(w.first + (w.last - w.first) * position - w.now);
}

void ScrollRectangle::scrollBy(Vec2 pixels) {
  if (!content) return;
  const Ways w = ways();
  Vec3 at = content->transform().localPosition();
  // An axis on which nothing is hidden stays as it is. On the others the lower end is clamped, not
  // the step: at -100 a drag by 50 moves nothing, and content that lies outside its range is
  // brought back.
  for (int axis : {0, 1})
    if (w.first[axis] > w.last[axis])
      at[axis] += std::clamp(w.now[axis] + pixels[axis], w.last[axis], w.first[axis]) - w.now[axis];
  content->transform().setLocalPosition(at);
}

// --- Names

void Sheet::describe(ClassOf<Sheet>& c) { c.name("startui.Sheet").base<Component>(); }

void Graphic::describe(ClassOf<Graphic>& c) {
  c.name("startui.Graphic").base<Component>();
  c.open("color", &Graphic::color);
  c.open("touchable", &Graphic::touchable);
}

void Image::describe(ClassOf<Image>& c) {
  c.name("startui.Image").base<Graphic>();
  c.open("sprite", &Image::sprite);
  c.open("fillAmount", &Image::fillAmount);
}

void RawImage::describe(ClassOf<RawImage>& c) {
  c.name("startui.RawImage").base<Graphic>();
  c.open("texture", &RawImage::texture);
}

void Text::describe(ClassOf<Text>& c) {
  c.name("startui.Text").base<Graphic>();
  c.open("text", &Text::text);
  c.open("fontSize", &Text::fontSize);
  c.open("alignX", &Text::alignX);
  c.open("alignY", &Text::alignY);
}

void Button::describe(ClassOf<Button>& c) {
  c.name("startui.Button").base<Component>();
  c.open("normal", &Button::normal);
  c.open("highlighted", &Button::highlighted);
  c.open("pressed", &Button::pressed);
  c.open("disabled", &Button::disabled);
}

void ScrollRectangle::describe(ClassOf<ScrollRectangle>& c) {
  c.name("startui.ScrollRectangle").base<Component>();
  c.open("content", &ScrollRectangle::content);
}

// Image, RawImage and Text name Graphic as their base, and it is registered ahead of them.
void registerStartUiClasses() {
  registerClass<Rectangle>();
  registerClass<Sheet>();
  registerClass<Graphic>();
  registerClass<Image>();
  registerClass<RawImage>();
  registerClass<Text>();
  registerClass<Button>();
  registerClass<ScrollRectangle>();
}

}  // namespace platform::startui
