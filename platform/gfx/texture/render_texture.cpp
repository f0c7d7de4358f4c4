/*
 * Manages targets that can be drawn into and then sampled, and a pool of temporary ones. A target
 * is at first only a size and a format: make() creates the driver's objects, and the functions
 * that return their names call it themselves. release() gives these objects back but keeps the
 * size, so the next use makes them again, empty. Temporary targets go from takeTemporary() through
 * giveBackTemporary() back to the pool, and trimTemporaries() destroys those that lie unused.
 */
#include "platform/gfx/texture/render_texture.h"

#include <algorithm>

#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/texture/gl_formats.h"
#include "platform/gfx/texture/temp_pool.h"
#include "platform/registry/registry.h"

namespace platform {
namespace {

// Leaves the new texture bound, which make() relies on when it sets the depth's filters. The bytes
// counted here must be taken off again with the same size and pixelBytes.
unsigned makeTexture(GLenum stored, GLenum layout, GLenum type, int width, int height, int pixelBytes) {
  unsigned name = 0;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  glTexImage2D(GL_TEXTURE_2D, 0, GLint(stored), width, height, 0, layout, type, nullptr);
  countGraphicsMemory(int64_t(width) * height * pixelBytes);
  return name;
}

// Empties the bound target, as graphics memory may hold somebody's old picture. Whoever is in the middle of drawing
// goes on as it was.
void clearNew(bool color, bool depth) {
  // Clearing obeys the scissor and the write masks, so they are opened for it and put back
  // afterwards.
  const bool scissor = glIsEnabled(GL_SCISSOR_TEST);
  GLboolean colorMask[4], depthMask;
  GLint stencilMask;
  glGetBooleanv(GL_COLOR_WRITEMASK, colorMask);
  glGetBooleanv(GL_DEPTH_WRITEMASK, &depthMask);
  glGetIntegerv(GL_STENCIL_WRITEMASK, &stencilMask);
  glDisable(GL_SCISSOR_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
  glStencilMask(~0u);
  constexpr float none[4] = {};
  // These calls take their values directly, so the clear values that others have set stay
  // untouched.
  if (color) glClearBufferfv(GL_COLOR, 0, none);
  if (depth) glClearBufferfi(GL_DEPTH_STENCIL, 0, 0, 0);
  if (scissor) glEnable(GL_SCISSOR_TEST);
  glColorMask(colorMask[0], colorMask[1], colorMask[2], colorMask[3]);
  glDepthMask(depthMask);
  glStencilMask(GLuint(stencilMask));
}

void forgetTexture(unsigned& name, int width, int height, int pixelBytes) {
  if (!name) return;
  glDeleteTextures(1, &name);
  name = 0;
  countGraphicsMemory(-int64_t(width) * height * pixelBytes);
}

}  // namespace

bool isHalfFloat(TargetFormat format) {
  return format == TargetFormat::HalfFloat4 || (format == TargetFormat::DefaultHDR && supports(format));
}

RenderTexture::RenderTexture(int width, int height, int depthBits, TargetFormat format)
    : format_(format), depthBits_(depthBits) {
  wrap_ = TextureWrap::Clamp;
  resize(width, height);
}

RenderTexture::~RenderTexture() = default;

void RenderTexture::onDestroy() {
  // Must come before the size is set to 0, as release() takes the counted memory from it. With a
  // width of 0, make() refuses from then on.
  release();
  width_ = height_ = 0;
}

void RenderTexture::setDepthBits(int bits) {
  if (created()) throw Error("The depth of the target \"" + name() + "\" is fixed by its first use");
  depthBits_ = bits;
}

void RenderTexture::resize(int width, int height) {
  if (created()) throw Error("The target \"" + name() + "\" must be released before it changes its size");
  // Checked before anything is stored, so a refused size leaves the old one in place.
  if (width < 1 || height < 1 || width > kMaxTextureSide || height > kMaxTextureSide)
    throw OutOfRange("No target can have " + std::to_string(width) + " x " + std::to_string(height) + " pixels");
  width_ = width;
  height_ = height;
}

bool RenderTexture::make() {
  if (created()) return true;
  if (!width_) return false;
  openGraphics();
  // A target may be made in the middle of drawing into another, whose framebuffer is bound again
  // below.
  GLint before = 0;
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
  glGenFramebuffers(1, &framebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  if (format_ != TargetFormat::Depth) {
    const bool half = isHalfFloat(format_);
    color_ = makeTexture(half ? GL_RGBA16F : GL_RGBA8, GL_RGBA, half ? GL_HALF_FLOAT : GL_UNSIGNED_BYTE, width_,
                         height_, half ? 8 : 4);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color_, 0);
  }
  // The number of bits only decides whether there is depth at all; 16 and 24 get the same format.
  if (format_ == TargetFormat::Depth || depthBits_ > 0) {
    // One format for all, so that depth can be copied from any target to any other.
    depth_ = makeTexture(GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, width_, height_, 4);
    // Set once for good, since glName() applies the sampling settings to the colour only. Depth of
    // this format can't be filtered in OpenGL ES, so it is read pixel by pixel.
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depth_, 0);
  }
  const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
  if (complete) clearNew(color_, depth_);
  glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
  // The new texture has the driver's own filter and wrap until glName() applies ours.
  samplingChanged_ = true;
  checkGraphics("making a target");
  if (!complete) {
    // Takes back the parts made so far, so that a refused target holds no memory.
    release();
    logError("The graphics driver refuses the target \"" + name() + "\" of format " + std::to_string(int(format_)));
  }
  return complete;
}

// Does nothing for parts that were not made, so it may be called at any time. The sizes must still
// be those of make(), or the memory count drifts.
void RenderTexture::release() {
  if (framebuffer_) glDeleteFramebuffers(1, &framebuffer_);
  framebuffer_ = 0;
  forgetTexture(color_, width_, height_, isHalfFloat(format_) ? 8 : 4);
  forgetTexture(depth_, width_, height_, 4);
}

unsigned RenderTexture::glName() {
  if (!make()) return 0;
  // A target of depth alone is sampled by its depth.
  if (!color_) return depth_;
  if (samplingChanged_) {
    glBindTexture(GL_TEXTURE_2D, color_);
    applySampling(false);
  }
  return color_;
}

// Also 0 for a target that was made without depth.
unsigned RenderTexture::glDepthName() { return make() ? depth_ : 0; }

unsigned RenderTexture::glFramebuffer() { return make() ? framebuffer_ : 0; }

void RenderTexture::describe(ClassOf<RenderTexture>& c) {
  c.name("RenderTexture").base<Texture>();
  c.open("depth", &RenderTexture::depthBits, &RenderTexture::setDepthBits);
}

Picture readTarget(RenderTexture& target) {
  Picture picture{target.width(), target.height(), {}};
  if (target.format() == TargetFormat::Depth || !target.make())
    throw Error("The target \"" + target.name() + "\" cannot be read");
  picture.pixels.resize(size_t(picture.width) * size_t(picture.height) * 4);
  GLint before = 0;
  // Only the binding for reading changes, so drawing goes on into its own target.
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target.glFramebuffer());
  if (isHalfFloat(target.format())) {
    // Half floats are read as floats and turned into bytes here, so callers get the same kind of
    // picture from every target.
    std::vector<Color> floats(size_t(picture.width) * size_t(picture.height));
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_FLOAT, floats.data());
    for (size_t i = 0; i < floats.size(); ++i) {
      const Color32 c = toBytes(floats[i]);
      // Relies on the four parts of Color32 lying next to each other, from r on.
      std::copy_n(&c.r, 4, &picture.pixels[i * 4]);
    }
  } else {
    // The driver delivers the bottom row first, and the picture keeps that order.
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
  checkGraphics("reading a target");
  return picture;
}

// --- The pool

namespace {

constexpr int64_t kUnusedFrames = 60;

struct Pooled {
  Ref<RenderTexture> target;
  // As asked for in takeTemporary(), which compares with these and with the target's current size.
  int depthBits;
  TargetFormat format;
  bool taken;
  int64_t since;  // frame in which it was given back
};
std::vector<Pooled>& pool() {
  static std::vector<Pooled> all;
  return all;
}

}  // namespace

RenderTexture* takeTemporary(int width, int height, int depthBits, TargetFormat format) {
  for (Pooled& p : pool())
    if (!p.taken && p.target && p.depthBits == depthBits && p.format == format && p.target->width() == width &&
        p.target->height() == height) {
      // A reused target still shows its last picture; only a newly made one is empty.
      p.taken = true;
      return p.target.get();
    }
  RenderTexture* target = create<RenderTexture>(width, height, depthBits, format);
  target->setName("temporary");
  pool().push_back({target, depthBits, format, true, 0});
  return target;
}

void giveBackTemporary(RenderTexture* target) {
  if (!target) return;
  // A target that is not from the pool is left as it is.
  for (Pooled& p : pool())
    if (p.target == target) {
      p.taken = false;
      p.since = frameCount();
      // The next taker gets the same sampling as with a new target, whatever this one had set.
      target->setFilterMode(FilterMode::Bilinear);
      target->setWrapMode(TextureWrap::Clamp);
      return;
    }
}

void trimTemporaries() {
  auto& all = pool();
  // From the back, so that erasing an entry doesn't shift those still to be looked at.
  for (size_t i = all.size(); i-- > 0;) {
    // Entries whose target is already gone leave even when taken. One given back in frame 100
    // stays through frame 160 and goes in frame 161.
    if (!all[i].target.get() || (!all[i].taken && frameCount() - all[i].since > kUnusedFrames)) {
      // Copied first, because erasing destroys the entry that holds it.
      const Ref<RenderTexture> target = all[i].target;
      all.erase(all.begin() + ptrdiff_t(i));
      destroyNow(target);
    }
  }
}

}  // namespace platform
