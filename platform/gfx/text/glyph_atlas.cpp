/*
 * Packs glyphs into a square texture on shelves that run across its full width. place() only
 * reserves pixels, from left to right, and space comes back a whole shelf at a time through
 * dropAllBut(). Every change keeps the shelves adjoining from 0 up to side_, so their heights add
 * up to the side.
 */
#include "platform/gfx/text/glyph_atlas.h"

#include <algorithm>

#include "platform/registry/registry.h"

namespace platform {

GlyphAtlas::GlyphAtlas() {
  constexpr int whiteSide = 4;
  texture_ = create<Texture2D>(whiteSide, whiteSide, TextureFormat::R8);
  texture_->setName("glyphs");
  texture_->setWrapMode(TextureWrap::Clamp);
  texture_->sampleAsAlpha();
  keepLoaded(*texture_);
  // Loaded while the texture is no more than this spot, and enlarged afterwards, so that the white
  // lies around kWhite.
  texture_->loadRaw(std::vector<uint8_t>(whiteSide * whiteSide, 255));
  texture_->enlarge(side_, side_);
  texture_->apply();
  // Size -1 is neither a glyph's nor free, so the white shelf is not filled and not dropped.
  shelves_ = {{0, whiteSide, -1, side_}, {whiteSide, side_ - whiteSide, 0, 0}};
}

GlyphAtlas::~GlyphAtlas() { destroyNow(texture_); }

bool GlyphAtlas::isHalfFull() const {
  int used = 0;
  for (const Shelf& s : shelves_) used += s.pixelSize == 0 ? 0 : s.height;
  return 2 * used > side_;
}

// At size 40 the step is 10: a glyph 33 high wants 40 and takes a shelf of up to 60 before a new
// one is begun.
bool GlyphAtlas::place(int width, int height, int pixelSize, int& x, int& y) {
  // Few different heights a size, so that shelves fill up.
  const int step = std::max(4, pixelSize / 4), wanted = (height + step - 1) / step * step;
  if (width > side_ || height > side_) return false;
  // A shelf of nearly its height, then a new one, then any that is high enough.
  Shelf* room = lowestShelf(width, wanted, wanted + 2 * step, pixelSize);
  if (!room) room = newShelf(wanted, pixelSize);
  if (!room) room = lowestShelf(width, wanted, side_, pixelSize);
  if (!room) return false;
  x = room->used;
  y = room->y;
  room->used += width;
  return true;
}

GlyphAtlas::Shelf* GlyphAtlas::lowestShelf(int width, int from, int to, int pixelSize) {
  Shelf* lowest = nullptr;
  for (Shelf& s : shelves_)
    if (s.pixelSize == pixelSize && s.height >= from && s.height <= to && s.used + width <= side_ &&
        (!lowest || s.height < lowest->height))
      lowest = &s;
  return lowest;
}

GlyphAtlas::Shelf* GlyphAtlas::newShelf(int height, int pixelSize) {
  const auto free =
      std::ranges::find_if(shelves_, [height](const Shelf& s) { return s.pixelSize == 0 && s.height >= height; });
  if (free == shelves_.end()) return nullptr;
  const Shelf rest{free->y + height, free->height - height, 0, 0};
  *free = {free->y, height, pixelSize, 0};
  // insert() may move the whole list, so the taken shelf is found again from the inserted one.
  return rest.height > 0 ? &*std::prev(shelves_.insert(std::next(free), rest)) : &*free;
}

bool GlyphAtlas::grow() {
  if (side_ >= kLastSide) return false;
  const int before = side_;
  side_ *= 2;
  texture_->enlarge(side_, side_);
  if (shelves_.back().pixelSize != 0) shelves_.push_back({before, 0, 0, 0});
  shelves_.back().height += side_ - before;
  return true;
}

void GlyphAtlas::dropAllBut(int pixelSize) {
  std::vector<Shelf> left;
  for (Shelf s : shelves_) {
    if (s.pixelSize > 0 && s.pixelSize != pixelSize) s.pixelSize = s.used = 0;
    // Free neighbours become one, else a high glyph would find only low pieces.
    if (s.pixelSize == 0 && !left.empty() && left.back().pixelSize == 0)
      left.back().height += s.height;
    else
      left.push_back(s);
  }
  shelves_ = std::move(left);
}

}  // namespace platform
