// Texture: base of everything that can be sampled. Texture2D: a picture in graphics memory.
// v = 0 is the bottom row, and row 0 of every pixel array is the bottom row.
#pragma once

#include <span>
#include <vector>

#include "platform/base/math.h"
#include "platform/gfx/services.h"
#include "platform/gfx/texture/formats.h"
#include "platform/object/object.h"

namespace platform {

class Texture : public Object {
 public:
  int width() const { return width_; }
  int height() const { return height_; }
  FilterMode filterMode() const { return filter_; }
  void setFilterMode(FilterMode mode);
  TextureWrap wrapMode() const { return wrap_; }
  void setWrapMode(TextureWrap mode);
  int anisoLevel() const { return aniso_; }
  void setAnisoLevel(int level);

  // The driver's name of the texture, ready to be sampled; uploads what changed. 0 when there is nothing to sample. May
  // bind it to the active texture unit, so ask before binding textures.
  virtual unsigned glName() = 0;

  static void describe(ClassOf<Texture>& c);

 protected:
  void applySampling(bool hasLevels);  // tells the driver filter, wrap and aniso of the texture that is bound
  int width_ = 0, height_ = 0, aniso_ = 1;
  FilterMode filter_ = FilterMode::Bilinear;
  TextureWrap wrap_ = TextureWrap::Repeat;
  bool samplingChanged_ = true;
};

class Texture2D final : public Texture {
 public:
  // `create<Texture2D>(w, h, format, mipmaps)`; grey until pixels are set.
  Texture2D(int width, int height, TextureFormat format = TextureFormat::RGBA32, bool mipmaps = false);

  TextureFormat format() const { return format_; }
  bool hasMipmaps() const { return mipmaps_; }

  // The whole chain of levels as stored; throws BadData when the size is wrong.
  void loadRaw(std::span<const uint8_t> levels);
  // Uncompressed formats only. Nothing is seen before apply(). Blocks outside the picture throw OutOfRange.
  void setPixels(std::span<const Color> pixels);
  void setPixels32(std::span<const Color32> pixels);
  void setPixels32(int x, int y, int width, int height, std::span<const Color32> pixels);
  std::vector<Color32> getPixels32() const;
  std::vector<Color32> getPixels32(int x, int y, int width, int height) const;
  void apply();
  void resize(int width, int height, TextureFormat format);
  // The picture stays in the bottom left corner; what is added is 0. Uncompressed formats only.
  void enlarge(int width, int height);
  // Replaces the whole picture. Returns the memory of the one before, for a movie's next.
  std::vector<uint8_t> setPicture(Picture picture);
  // Takes size, picture and settings of another one, so that whoever shows this one sees that.
  void showLike(const Texture2D& other);
  // R8 only: sampled as white whose alpha is the stored value. Glyphs are stored like that.
  void sampleAsAlpha();

  unsigned glName() override;
  static Texture2D* fromPicture(Picture picture, const std::string& name = {}, bool mipmaps = false);
  // A white one of 2 x 2 pixels that always exists.
  static Texture2D& white();

  static void describe(ClassOf<Texture2D>& c);

 protected:
  ~Texture2D() override;
  void onDestroy() override;

 private:
  void forget();        // graphics memory
  void fill();          // grey, when there are no pixels yet
  void beforeChange();  // what was applied is uploaded before it changes again
  void upload();
  void checkBlock(int x, int y, int width, int height) const;
  void touchRows(int from, int to);

  TextureFormat format_;
  bool mipmaps_ = false, asAlpha_ = false;
  std::vector<uint8_t> pixels_;  // kept: callers read them back. The first level, or all of them after loadRaw()
  int changedFrom_ = 0, changedTo_ = 0;  // rows that differ from graphics memory
  bool applied_ = false;                 // and are to be seen
  unsigned name_ = 0;
  uint64_t stored_ = 0;  // bytes in graphics memory
};

}  // namespace platform
