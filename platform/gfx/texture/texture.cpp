/*
 * Keeps a texture's pixels in ordinary memory and carries them to OpenGL late: changes are only
 * noted, and glName() uploads them once apply() was called. Changed rows are gathered as one
 * range, so that a small edit of a plain picture sends few rows. setPixels32() first uploads an
 * applied change that still waits, so that later edits don't show before their own apply().
 * Sampling settings have a flag of their own, and forget() drops the driver's texture so that the
 * next use builds it again from the kept pixels.
 */
#include "platform/gfx/texture/texture.h"

#include <algorithm>
#include <cstring>

#include "platform/gfx/device/capabilities.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/texture/gl_formats.h"
#include "platform/registry/registry.h"

namespace platform {

void Texture::setFilterMode(FilterMode mode) {
  // `|=` keeps an earlier change pending when the same value is set again before the next draw.
  samplingChanged_ |= filter_ != mode;
  filter_ = mode;
}

void Texture::setWrapMode(TextureWrap mode) {
  samplingChanged_ |= wrap_ != mode;
  wrap_ = mode;
}

void Texture::setAnisoLevel(int level) {
  samplingChanged_ |= aniso_ != level;
  aniso_ = level;
}

// Works on whatever texture is bound and clears the flag, so this one has to be bound before the
// call.
void Texture::applySampling(bool hasLevels) {
  if (!samplingChanged_) return;
  samplingChanged_ = false;
  const bool point = filter_ == FilterMode::Point;
  const GLint wrap = wrap_ == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  // A filter that uses levels would make a texture without them incomplete, and OpenGL samples
  // such a texture as black. With levels, Bilinear takes the nearest one and Trilinear blends two.
  const GLint small = !hasLevels                         ? (point ? GL_NEAREST : GL_LINEAR)
                      : point                            ? GL_NEAREST_MIPMAP_NEAREST
                      : filter_ == FilterMode::Trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                         : GL_LINEAR_MIPMAP_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, point ? GL_NEAREST : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, small);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  // With a most of 16, a level of 0 becomes 1 and 32 becomes 16. A most of 1 or less sets nothing,
  // which also keeps the bounds of std::clamp in order.
  if (const int most = graphicsInfo().maxAniso; most > 1)
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, std::clamp(aniso_, 1, most));
}

void Texture::describe(ClassOf<Texture>& c) {
  c.name("Texture").base<Object>();
  c.open("width", &Texture::width);
  c.open("height", &Texture::height);
  c.open("filterMode", &Texture::filterMode, &Texture::setFilterMode);
  c.open("wrapMode", &Texture::wrapMode, &Texture::setWrapMode);
  c.open("anisoLevel", &Texture::anisoLevel, &Texture::setAnisoLevel);
}

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipmaps) : format_(format), mipmaps_(mipmaps) {
  resize(width, height, format);
}

Texture2D::~Texture2D() = default;

void Texture2D::onDestroy() {
  // With the width at 0 afterwards, glName() answers 0 instead of making the texture again.
  forget();
  pixels_ = {};
  width_ = height_ = 0;
}

void Texture2D::forget() {
  if (name_) glDeleteTextures(1, &name_);
  name_ = 0;
  countGraphicsMemory(-int64_t(stored_));
  stored_ = 0;
  // A new driver texture starts with the driver's own sampling, so the settings must be sent once
  // more.
  samplingChanged_ = true;
}

void Texture2D::resize(int width, int height, TextureFormat format) {
  // Both checks come before forget(), so a refused size or format leaves the texture as it was. An
  // old range of changed rows may stay: the next upload is a fresh one, which sends everything and
  // clears it.
  if (!levelBytes(format, width, height))
    throw OutOfRange("No texture can have " + std::to_string(width) + " x " + std::to_string(height) +
                     " pixels of format " + std::to_string(int(format)));
  if (!supports(format))
    throw Error("The graphics driver cannot read textures of format " + std::to_string(int(format)));
  forget();
  width_ = width;
  height_ = height;
  format_ = format;
  pixels_.clear();
  applied_ = false;
}

void Texture2D::enlarge(int width, int height) {
  // The whole picture always lies inside itself; this call is there to refuse compressed formats.
  checkBlock(0, 0, width_, height_);
  if (width < width_ || height < height_) throw OutOfRange("A texture doesn't get smaller when it is enlarged");
  fill();
  const std::vector<uint8_t> old = std::move(pixels_);
  // Worked out now, because resize() overwrites width_ and height_.
  const size_t bytes = size_t(glFormat(format_)->blockBytes), oldRow = size_t(width_) * bytes;
  const int oldHeight = height_;
  resize(width, height, format_);
  pixels_.resize(levelBytes(format_, width_, height_));
  // Rows move apart as the texture gets wider. From 2 x 2 to 4 x 4 pixels of 4 bytes, row 1 goes
  // from byte 8 to byte 16. Only the first level is carried over.
  for (int row = 0; row < oldHeight; ++row)
    std::memcpy(pixels_.data() + size_t(row) * size_t(width_) * bytes, old.data() + size_t(row) * oldRow, oldRow);
  touchRows(0, height_);
}

void Texture2D::fill() {
  if (!pixels_.empty()) return;
  // upload() has the driver make the smaller levels of an uncompressed picture, so its first level
  // is enough. Compressed levels must all be supplied.
  const bool wholeChain = mipmaps_ && isCompressed(format_);
  pixels_.assign(wholeChain ? chainBytes(format_, width_, height_) : levelBytes(format_, width_, height_), 128);
  // Every fourth byte is alpha; left at 128, the grey would be half transparent.
  if (format_ == TextureFormat::RGBA32)
    for (size_t i = 3; i < pixels_.size(); i += 4) pixels_[i] = 255;
  touchRows(0, height_);
}

// The range is half open, and empty when from >= to. Rows 2 to 4 and then 10 to 12 become 2 to 12,
// so the rows between are sent again too.
void Texture2D::touchRows(int from, int to) {
  const bool none = changedFrom_ >= changedTo_;
  changedFrom_ = none ? from : std::min(changedFrom_, from);
  changedTo_ = none ? to : std::max(changedTo_, to);
}

void Texture2D::beforeChange() {
  if (applied_) upload();
  fill();
}

void Texture2D::loadRaw(std::span<const uint8_t> levels) {
  // Levels lie one behind the other, the largest first, as upload() walks them. With levels, 4 x 4
  // pixels of RGBA32 take 64 + 16 + 4 = 84 bytes.
  const uint64_t wanted = mipmaps_ ? chainBytes(format_, width_, height_) : levelBytes(format_, width_, height_);
  if (!wanted || levels.size() != wanted)
    throw BadData("A texture of " + std::to_string(width_) + " x " + std::to_string(height_) + " pixels of format " +
                  std::to_string(int(format_)) + " needs " + std::to_string(wanted) + " bytes, not " +
                  std::to_string(levels.size()));
  pixels_.assign(levels.begin(), levels.end());
  touchRows(0, height_);
  apply();
}

void Texture2D::checkBlock(int x, int y, int width, int height) const {
  if (isCompressed(format_)) throw Error("The pixels of the compressed texture \"" + name() + "\" cannot be reached");
  // Compares with what is left beside x and y, because x + width could overflow. In a texture 8
  // wide, a block of 4 at x = 5 is refused, as 4 > 3.
  if (x < 0 || y < 0 || width < 0 || height < 0 || width > width_ - x || height > height_ - y)
    throw OutOfRange("The block " + std::to_string(x) + ", " + std::to_string(y) + ", " + std::to_string(width) +
                     " x " + std::to_string(height) + " lies outside a texture of " + std::to_string(width_) + " x " +
                     std::to_string(height_));
}

void Texture2D::setPixels32(int x, int y, int width, int height, std::span<const Color32> pixels) {
  checkBlock(x, y, width, height);
  if (pixels.size() < size_t(width) * size_t(height))
    throw OutOfRange("Too few pixels for a block of " + std::to_string(width) + " x " + std::to_string(height));
  beforeChange();
  const size_t bytes = size_t(glFormat(format_)->blockBytes);
  // Levels of a loaded chain no longer fit; they are made anew.
  pixels_.resize(levelBytes(format_, width_, height_));
  const Color32* from = pixels.data();
  for (int row = y; row < y + height; ++row) {
    uint8_t* to = pixels_.data() + (size_t(row) * size_t(width_) + size_t(x)) * bytes;
    // Copies as many leading bytes of the colour as the format stores. With one byte per pixel
    // only the first component lands.
    for (int i = 0; i < width; ++i, ++from, to += bytes) std::memcpy(to, from, bytes);
  }
  touchRows(y, y + height);
}

void Texture2D::setPixels32(std::span<const Color32> pixels) { setPixels32(0, 0, width_, height_, pixels); }

void Texture2D::setPixels(std::span<const Color> pixels) {
  std::vector<Color32> bytes(pixels.size());
  std::transform(pixels.begin(), pixels.end(), bytes.begin(), toBytes);
  setPixels32(bytes);
}

std::vector<Color32> Texture2D::getPixels32(int x, int y, int width, int height) const {
  checkBlock(x, y, width, height);
  // A texture that was never written is filled here, so that reading gives the same grey that
  // would be drawn.
  const_cast<Texture2D*>(this)->fill();
  const size_t bytes = size_t(glFormat(format_)->blockBytes);
  // Components that the format doesn't store keep these values: 0 for colour, 255 for alpha.
  std::vector<Color32> result(size_t(width) * size_t(height), Color32{0, 0, 0, 255});
  Color32* to = result.data();
  for (int row = y; row < y + height; ++row) {
    const uint8_t* from = pixels_.data() + (size_t(row) * size_t(width_) + size_t(x)) * bytes;
    for (int i = 0; i < width; ++i, ++to, from += bytes) std::memcpy(to, from, bytes);
  }
  return result;
}

std::vector<Color32> Texture2D::getPixels32() const { return getPixels32(0, 0, width_, height_); }

// Only a flag, so several calls in a row cost one upload.
void Texture2D::apply() { applied_ = true; }

static void checkPicture(const Picture& picture) {
  const uint64_t wanted = levelBytes(TextureFormat::RGBA32, picture.width, picture.height);
  if (!wanted || picture.pixels.size() != wanted) throw BadData("A picture whose pixels do not fit its size");
}

std::vector<uint8_t> Texture2D::setPicture(Picture picture) {
  checkPicture(picture);
  if (picture.width != width_ || picture.height != height_ || format_ != TextureFormat::RGBA32)
    resize(picture.width, picture.height, TextureFormat::RGBA32);
  // The buffers change places without copying. When the size or format was different, resize() has
  // emptied the old one and the caller gets an empty vector.
  pixels_.swap(picture.pixels);
  touchRows(0, height_);
  apply();
  return std::move(picture.pixels);
}

void Texture2D::showLike(const Texture2D& other) {
  resize(other.width_, other.height_, other.format_);
  mipmaps_ = other.mipmaps_;
  asAlpha_ = other.asAlpha_;
  pixels_ = other.pixels_;
  // The setters aren't needed here: resize() went through forget(), which has already marked the
  // sampling as changed.
  filter_ = other.filter_;
  wrap_ = other.wrap_;
  aniso_ = other.aniso_;
  touchRows(0, height_);
  apply();
}

void Texture2D::sampleAsAlpha() {
  asAlpha_ = true;
  // upload() sets the swizzle only on a fresh texture, so the present one has to go.
  forget();
}

void Texture2D::upload() {
  openGraphics();
  fill();
  const GlFormat& f = *glFormat(format_);
  const uint64_t first = levelBytes(format_, width_, height_);
  const bool fresh = !name_;
  if (fresh) {
    glGenTextures(1, &name_);
    // Includes the levels that the driver makes itself; forget() takes the same number off again.
    stored_ = mipmaps_ ? chainBytes(format_, width_, height_) : first;
    countGraphicsMemory(int64_t(stored_));
  }
  glBindTexture(GL_TEXTURE_2D, name_);
  // Red is read as alpha and the colours as 1: a stored 128 is sampled as white, half opaque.
  if (fresh && asAlpha_)
    for (GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
      glTexParameteri(GL_TEXTURE_2D, part, part == GL_TEXTURE_SWIZZLE_A ? GL_RED : GL_ONE);
  // Only existing storage can be patched by rows, and only from a single uncompressed level. All
  // else is sent whole.
  if (!fresh && f.layout && pixels_.size() == first) {
    const size_t row = size_t(width_) * size_t(f.blockBytes);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, changedFrom_, width_, changedTo_ - changedFrom_, f.layout, f.type,
                    pixels_.data() + size_t(changedFrom_) * row);
  } else {
    size_t at = 0;
    // Each side halves but stays at least 1: 8 x 2 is followed by 4 x 1, 2 x 1 and 1 x 1.
    for (int level = 0, w = width_, h = height_; at < pixels_.size(); ++level) {
      const uint64_t bytes = levelBytes(format_, w, h);
      if (f.layout)
        glTexImage2D(GL_TEXTURE_2D, level, GLint(f.stored), w, h, 0, f.layout, f.type, pixels_.data() + at);
      else
        glCompressedTexImage2D(GL_TEXTURE_2D, level, f.stored, w, h, 0, GLsizei(bytes), pixels_.data() + at);
      at += bytes;
      w = std::max(w / 2, 1);
      h = std::max(h / 2, 1);
    }
  }
  // Needs the first level in place. A loaded chain is longer than `first` and keeps its own
  // levels.
  if (mipmaps_ && f.layout && pixels_.size() == first) glGenerateMipmap(GL_TEXTURE_2D);
  changedFrom_ = changedTo_ = 0;
  applied_ = false;
  checkGraphics("a texture's upload");
}

unsigned Texture2D::glName() {
  if (!width_) return 0;
  // Without a driver texture the pixels go up even if apply() was never called; with one, changes
  // wait for it.
  if (!name_ || applied_) upload();
  if (samplingChanged_) {
    glBindTexture(GL_TEXTURE_2D, name_);
    applySampling(mipmaps_);
  }
  return name_;
}

Texture2D* Texture2D::fromPicture(Picture picture, const std::string& name, bool mipmaps) {
  // Checked before the object is created, so a bad picture leaves none behind. setPicture() then
  // finds size and format equal and doesn't resize.
  checkPicture(picture);
  Texture2D* texture = create<Texture2D>(picture.width, picture.height, TextureFormat::RGBA32, mipmaps);
  texture->setName(name);
  texture->setPicture(std::move(picture));
  return texture;
}

Texture2D& Texture2D::white() {
  static Ref<Texture2D> texture;
  if (!texture) {
    texture = fromPicture({2, 2, std::vector<uint8_t>(16, 255)}, "white");
    keepLoaded(*texture);
  }
  return *texture;
}

void Texture2D::describe(ClassOf<Texture2D>& c) {
  c.name("Texture2D").base<Texture>();
  c.open("format", &Texture2D::format);
}

}  // namespace platform
