#include "platform/gfx/text/glyph_atlas.h"

#include <algorithm>

#include "platform/registry/registry.h"

namespace platform {
namespace {

constexpr int kWhiteSide = 4;

void paintBase(Texture2D& texture) {
  const size_t side = size_t(texture.width());
  std::vector<Color32> row(side * kWhiteSide);
  for (size_t i = 0; i < row.size(); ++i) row[i].r = i % side < kWhiteSide ? 255 : 0;
  texture.setPixels32(0, 0, int(side), kWhiteSide, row);
}

}  // namespace

GlyphAtlas::GlyphAtlas() {
  texture_ = create<Texture2D>(side_, side_, TextureFormat::R8);
  texture_->setName("glyphs");
  texture_->setWrapMode(TextureWrap::Clamp);
  texture_->sampleAsAlpha();
  keepLoaded(*texture_);
  texture_->setPixels32(std::vector<Color32>(size_t(side_) * size_t(side_)));
  paintBase(*texture_);
  texture_->apply();
  shelves_ = {{0, kWhiteSide, -1, side_}, {kWhiteSide, side_ - kWhiteSide, 0, 0}};
}

GlyphAtlas::~GlyphAtlas() { destroyNow(texture_); }

bool GlyphAtlas::place(int width, int height, int pixelSize, int& x, int& y) {
  // Few different heights a size, so that shelves fill up.
  const int step = std::max(4, pixelSize / 4);
  const int wanted = (height + step - 1) / step * step;
  if (width > side_ || height > side_) return false;
  Shelf* room = nullptr;
  for (Shelf& s : shelves_)
    if (s.pixelSize == pixelSize && s.height == wanted && s.used + width <= side_) room = &s;
  if (!room) {
    for (size_t i = 0; i < shelves_.size() && !room; ++i) {
      Shelf s = shelves_[i];
      if (s.pixelSize != 0 || s.height < wanted) continue;
      shelves_[i] = {s.y, wanted, pixelSize, 0};
      if (s.height > wanted)
        shelves_.insert(shelves_.begin() + ptrdiff_t(i) + 1, {s.y + wanted, s.height - wanted, 0, 0});
      room = &shelves_[i];
    }
  }
  if (!room) return false;
  x = room->used;
  y = room->y;
  room->used += width;
  return true;
}

bool GlyphAtlas::grow() {
  if (side_ >= kLastSide) return false;
  const std::vector<Color32> old = texture_->getPixels32();
  const int before = side_;
  side_ *= 2;
  texture_->resize(side_, side_, TextureFormat::R8);
  texture_->setPixels32(std::vector<Color32>(size_t(side_) * size_t(side_)));
  texture_->setPixels32(0, 0, before, before, old);
  texture_->apply();
  shelves_.push_back({before, side_ - before, 0, 0});
  drop(0);
  return true;
}

void GlyphAtlas::drop(int pixelSize) {
  std::vector<Shelf> left;
  for (Shelf s : shelves_) {
    if (s.pixelSize == pixelSize) s.pixelSize = s.used = 0;
    if (s.pixelSize == 0 && !left.empty() && left.back().pixelSize == 0)
      left.back().height += s.height;
    else
      left.push_back(s);
  }
  shelves_ = std::move(left);
}

}  // namespace platform
