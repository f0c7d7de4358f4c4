// A widget's size, pivot and corners, and how anchors place it.
#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

Vec2 lowCorner(Vec4 rect) { return {rect.x, rect.y}; }
Vec2 highCorner(Vec4 rect) { return {rect.z, rect.w}; }

// Derives one length from the other.
void keepRatio(eAspectRatioSource source, float ratio, int32_t& width, int32_t& height) {
  // A ratio of 0 would be divided by below, so both lengths stay as they are. With ratio 2, a
  // width of 200 gives height 100 when based on width, and a height of 50 gives width 100 when
  // based on height.
  if (source == eAspectRatioSource::eFree || ratio == 0) return;
  if (source == eAspectRatioSource::eBasedOnHeight)
    width = roundHalfEven(ratio * float(height));
  else
    height = roundHalfEven(float(width) / ratio);
}

}  // namespace

// --- Size

void UIWidget::shapeChanged() {
  if (autoResizeBoxCollider) ResizeCollider();
  MarkAsChanged();
}

void UIWidget::SetDimensions(int32_t w, int32_t h) {
  if (w == mWidth && h == mHeight) return;
  // While the ratio is free it follows the size, so locking it later keeps the current shape.
  // Height 0 leaves the old ratio.
  if (keepAspectRatio == eAspectRatioSource::eFree && h != 0) aspectRatio = float(w) / float(h);
  // With a locked ratio one of the two arguments gives way: 240 by 72 at ratio 2, based on width,
  // becomes 240 by 120.
  keepRatio(keepAspectRatio, aspectRatio, w, h);
  mWidth = w;
  mHeight = h;
  mMoved = true;
  shapeChanged();
}

void UIWidget::setLength(int axis, int32_t length) {
  // The rest is for anchored widgets before their start, whose anchors haven't settled yet.
  if (mStarted || !isAnchored()) return resize(axis, length);
  if (!mSizedEarly[0] && !mSizedEarly[1]) {  // it still lies where its view was written, or where a script has put it
    const Vec3 place = transform().localPosition();
    const std::optional<Vec3> written = mEarlyPlace;
    // The anchors are first worked out from the place the view was written with; taking them from
    // a place set by a script would give other distances. The script's place is put back
    // afterwards.
    if (written) transform().setLocalPosition(*written);
    onUpdate();
    if (written && place != written) transform().setLocalPosition(place);
  }
  // Has OnAnchor set this length again once the widget has started.
  mSizedEarly[axis] = true;
  resize(axis, length);
  mEarlyPlace = transform().localPosition();
}

void UIWidget::resize(int axis, int32_t length) {
  const bool across = axis == 0;
  // The minimum applies before the growth is taken: width 100 set to 0 becomes 2, a growth of -98.
  length = std::max(length, across ? GetMinWidth() : GetMinHeight());
  const int32_t growth = length - (across ? mWidth : mHeight);
  const auto derived = across ? eAspectRatioSource::eBasedOnHeight : eAspectRatioSource::eBasedOnWidth;
  // A length that follows from the other one can't be set by itself; with a ratio based on height,
  // setWidth does nothing.
  if (growth == 0 || keepAspectRatio == derived) return;
  if (!(across ? GetIsAnchoredHorizontally() : GetIsAnchoredVertically()))
    return SetDimensions(across ? length : mWidth, across ? mHeight : length);

  // What stays where it is, from 0 for the low edge to 1 for the high one: the one anchored edge, else the pivot.
  const bool lowHeld = hasTarget(across ? leftAnchor : bottomAnchor);
  const bool highHeld = hasTarget(across ? rightAnchor : topAnchor);
  // With both edges held and a centred pivot, a growth of 10 moves the edges by -5 and +5. With
  // just the low edge held, the high one moves by 10.
  const float fixed = lowHeld && highHeld ? pivotOffset()[axis] : lowHeld ? 0 : 1;
  // Around the centre the growth is made even, so that both edges move by whole pixels: 5 becomes
  // 4 and -5 becomes -6. A growth of 1 becomes 0 and is dropped.
  const float by = float(fixed == 0.5f ? growth & ~1 : growth);
  if (by == 0) return;
  Vec4 moves(0.0f);
  moves[axis] = -by * fixed;
  moves[axis + 2] = by * (1 - fixed);
  PlumeMath::AdjustWidget(*this, moves.x, moves.y, moves.z, moves.w);
}

void UIWidget::SetRect(float x, float y, float width, float height) {
  const Vec2 pivot = pivotOffset();
  // With the pivot in the middle the length is made even, 101 becoming 100, so that half of it is
  // a whole number and the edges stay on whole pixels.
  const auto whole = [](float length, float at) { return roundHalfUp(length) & (at == 0.5f ? ~1 : ~0); };
  const auto place = [&] {
    transform().setLocalPosition(
        Vec3(roundHalfUp(x + width * pivot.x), roundHalfUp(y + height * pivot.y), transform().localPosition().z));
  };
  // The object sits at the pivot, not at the corner: x 10 and width 100 with a centred pivot put
  // it at 60. Its z is kept.
  place();
  setWidth(whole(width, pivot.x));
  setHeight(whole(height, pivot.y));
  if (!isAnchored()) return;
  place();  // an anchored widget moves when its size is set
  MoveAnchorsTo(x, y, width, height);
}

void UIWidget::MakePixelPerfect() {
  Transform& t = transform();
  t.setLocalPosition(PlumeTools::Round(t.localPosition()));
  // Keeps mirroring: a scale of -3 becomes -1, while 0 and above become 1.
  t.setLocalScale({t.localScale().x < 0 ? -1 : 1, t.localScale().y < 0 ? -1 : 1, 1});
}

void UIWidget::UpgradeLegacyData() {
  // Written straight to the fields, past minimum and aspect ratio: a scale of -240 by 72 gives 240
  // by 72. The scale itself isn't reset here.
  mWidth = roundHalfEven(std::abs(transform().localScale().x));
  mHeight = roundHalfEven(std::abs(transform().localScale().y));
  PlumeTools::UpdateWidgetColliderConsider(owner(), true);
}

// --- The pivot and the draw region

void UIWidget::setPivot(ePivot pivot) {
  if (pivot == mPivot) return;
  // The low left corner is measured in the world before and after the change, and the object is
  // moved by the difference. For a width of 100, going from centre to left shifts the corner by
  // +50, so the object moves by -50.
  const Vec3 before = GetWorldCorners()[0];
  mPivot = pivot;
  mChanged = true;
  const Vec3 after = GetWorldCorners()[0];

  Transform& t = transform();
  const Vec3 place = t.localPosition();
  t.setPosition(t.position() + Vec3(Vec2(before - after), 0));
  // Rounding can shift the rectangle by up to half a pixel; z is restored, as the move in world
  // space may have altered it.
  t.setLocalPosition(Vec3(Vec2(PlumeTools::Round(t.localPosition())), place.z));
  // The noted place moves along, or OnInit would take this shift for a move by a script and skip
  // the anchors.
  if (mEarlyPlace) *mEarlyPlace += t.localPosition() - place;
  if (autoResizeBoxCollider) ResizeCollider();
  onChange();  // nothing has moved on the screen, but children have
}

void UIWidget::setRawPivot(ePivot pivot) {
  if (std::exchange(mPivot, pivot) != pivot) shapeChanged();
}

void UIWidget::setDrawRegion(Vec4 region) {
  if (std::exchange(mDrawRegion, region) != region) shapeChanged();
}

// --- Corners

Corners UIWidget::GetLocalCorners() { return cornersBetween(lowCorner(localRect()), highCorner(localRect())); }

// Names this class's version on purpose of the call, so an override of GetLocalCorners doesn't
// affect the world corners. GetLocalSize, localCenter and CalculateBounds do follow an override.
Corners UIWidget::GetWorldCorners() { return toWorld(&transform(), UIWidget::GetLocalCorners()); }

Sides UIWidget::GetSides(const Transform* relativeTo) {
  const Sides own = sidesBetween(lowCorner(localRect()), highCorner(localRect()));
  return moved(between(&transform(), relativeTo), own);
}

Vec2 UIWidget::GetLocalSize() {
  const Corners corners = GetLocalCorners();
  return corners[2] - corners[0];
}

Vec3 UIWidget::localCenter() {
  const Corners corners = GetLocalCorners();
  return (corners[0] + corners[2]) * 0.5f;
}

Bounds UIWidget::CalculateBounds(const Transform* relativeParent) {
  const Corners own = GetLocalCorners();
  return boundsOf(relativeParent ? moved(between(&transform(), relativeParent), own) : own);
}

Vec4 UIWidget::GetDrawingDimensions() {
  const Vec4 r = localRect(), d = mDrawRegion;
  // The shares run from edge to edge: a region of 0, 0, 0.5, 1 on a centred rectangle 100 wide
  // draws x from -50 to 0.
  return {lerp(r.x, r.z, d.x), lerp(r.y, r.w, d.y), lerp(r.x, r.z, d.z), lerp(r.y, r.w, d.w)};
}

// --- Anchors

void UIWidget::OnAnchor() {
  Transform& t = transform();
  const Vec3 position = t.localPosition();
  // The rectangle goes in shifted by the local position, without scale or rotation, and the edges
  // that come back are used as local positions as well.
  auto [edges, behindCamera] = anchoredEdges(localRect() + Vec4(position.x, position.y, position.x, position.y));
  // Being behind the camera hides only a widget that has hideIfOffScreen; any other stays in
  // front.
  mIsInFront = !behindCamera || !hideIfOffScreen;

  const bool lowHeld[] = {hasTarget(leftAnchor), hasTarget(bottomAnchor)};
  const bool highHeld[] = {hasTarget(rightAnchor), hasTarget(topAnchor)};
  // The size before the anchors act, kept because mWidth and mHeight are overwritten before the
  // last loop needs it.
  const int32_t told[] = {mWidth, mHeight};
  int32_t size[] = {mWidth, mHeight};
  for (const int axis : {0, 1}) {
    const float length = edges[axis + 2] - edges[axis];
    // A free edge was rounded with the place, and would wander off if that counted as growth.
    const bool isRounding = lowHeld[axis] != highHeld[axis] && std::abs(length - float(size[axis])) <= 0.5f;
    if (!isRounding) size[axis] = roundHalfUp(length);
  }
  auto& [w, h] = size;
  keepRatio(keepAspectRatio, aspectRatio, w, h);
  // The minimum comes after the ratio and wins over it, so a very small widget may lose its shape.
  w = std::max(w, GetMinWidth());
  h = std::max(h, GetMinHeight());

  const Vec2 pivot = pivotOffset();
  Vec3 placed = position;
  for (const int axis : {0, 1}) {
    float &low = edges[axis], &high = edges[axis + 2];
    // Where the length doesn't come from the edges, the held one stays and the other gives way.
    if (const auto length = float(size[axis]); std::abs(high - low - length) > 0.5f) {
      if (lowHeld[axis] && !highHeld[axis]) high = low + length;
      if (highHeld[axis] && !lowHeld[axis]) low = high - length;
    }
    // The place is where the pivot falls between the edges, in whole pixels: edges at 10 and 50
    // with a centred pivot give 30.
    placed[axis] = std::nearbyint(lerp(low, high, pivot[axis]));
  }
  // Tiny differences are ignored, which spares the transform a new version and the widget a refill
  // in frames where nothing has moved.
  if (lengthSquared(placed - position) > 0.001f) {
    t.setLocalPosition(placed);
    mChanged |= mIsInFront;
  }
  if (w != mWidth || h != mHeight) {
    mWidth = w;
    mHeight = h;
    mMoved = true;
    mChanged |= mIsInFront;
    if (autoResizeBoxCollider) ResizeCollider();
  }
  // Before the start the place given by the anchors becomes the noted one, so that it isn't
  // mistaken for a script's move.
  if (!mStarted) mEarlyPlace = t.localPosition();
  // Scripts have sized it before its start; what it is tied to may have another size now.
  for (const int axis : {0, 1})
    if (mStarted && mSizedEarly[axis]) resize(axis, told[axis]);
}

}  // namespace client
