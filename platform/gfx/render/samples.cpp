/*
 * Lends out multisampled framebuffers and copies their mean into a render texture. takeSamples()
 * looks for a free one of the same size and colour depth or makes it, resolveSamples() copies, and
 * giveBackSamples() frees it for the next taker. The list outlives the frame, so that cameras
 * don't allocate anew at each rendering.
 */
#include "platform/gfx/render/samples.h"

#include <algorithm>
#include <vector>

#include "platform/app/time.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/texture/gl_formats.h"
#include "platform/gfx/texture/render_texture.h"

namespace platform {

namespace {

constexpr int kSamples = 4;  // every driver has as many
constexpr int64_t kUnusedFrames = 60;

bool allowed = true;

// Kept from frame to frame.
struct Sampled {
  int width, height;
  bool half;
  unsigned framebuffer = 0, color = 0, depth = 0;
  bool taken = false;
  int64_t since = 0;  // the frame in which it was given back

  // A sample takes 4 bytes of depth and stencil, plus 4 of colour or 8 in half floats. 1920 by
  // 1080 at 8 bytes makes 66,355,200. The cast comes first so that the product is counted in 64
  // bits.
  int64_t bytes() const { return int64_t(width) * height * kSamples * (half ? 12 : 8); }
};
std::vector<Sampled>& all() {
  static std::vector<Sampled> list;
  return list;
}

// The memory is counted before the status is known, so a failed attempt has to go through end()
// too. The new framebuffer stays bound.
bool make(Sampled& s) {
  const auto attach = [&](unsigned attachment, unsigned& buffer, unsigned format) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, format, s.width, s.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
  };
  glGenFramebuffers(1, &s.framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, s.framebuffer);
  attach(GL_COLOR_ATTACHMENT0, s.color, s.half ? GL_RGBA16F : GL_RGBA8);
  attach(GL_DEPTH_STENCIL_ATTACHMENT, s.depth, GL_DEPTH24_STENCIL8);
  countGraphicsMemory(s.bytes());
  return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

void end(const Sampled& s) {
  glDeleteFramebuffers(1, &s.framebuffer);
  glDeleteRenderbuffers(1, &s.color);
  glDeleteRenderbuffers(1, &s.depth);
  countGraphicsMemory(-s.bytes());
}

}  // namespace

void allowSamples(bool value) { allowed = value; }

unsigned takeSamples(RenderTexture& target) {
  if (!allowed) return 0;
  const Sampled wanted{target.width(), target.height(), isHalfFloat(target.format())};
  std::erase_if(all(), [&](const Sampled& s) {
    // Given back in frame 100, a buffer stays through frame 160 and goes at the first call from
    // 161 on.
    const bool old = !s.taken && frameCount() - s.since > kUnusedFrames;
    if (old) end(s);
    return old;
  });
  auto found = std::ranges::find_if(all(), [&](const Sampled& s) {
    return !s.taken && s.width == wanted.width && s.height == wanted.height && s.half == wanted.half;
  });
  if (found == all().end()) {
    Sampled made = wanted;
    if (!make(made)) {
      end(made);
      return 0;
    }
    found = all().insert(all().end(), made);
  }
  found->taken = true;
  // The caller gets the GL name, not a pointer, since the list may move its elements as it grows.
  return found->framebuffer;
}

void resolveSamples(unsigned samples, RenderTexture& target, unsigned bits) {
  const int width = target.width(), height = target.height();
  // A scissor would cut the copy, and it stays off afterwards. GL demands GL_NEAREST once depth is
  // among the bits.
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.glFramebuffer());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, samples);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, bits, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, samples);
}

// Takes a name from takeSamples(), not its 0: the search result is used unchecked. Entries in use
// are not erased, so a lent one is found.
void giveBackSamples(unsigned samples) {
  const auto found = std::ranges::find(all(), samples, &Sampled::framebuffer);
  found->taken = false;
  found->since = frameCount();
}

}  // namespace platform
