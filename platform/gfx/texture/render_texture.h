// RenderTexture: a target that can be drawn into and sampled. Same origin as every texture; nothing is ever flipped.
#pragma once

#include "platform/gfx/texture/texture.h"

namespace platform {

class RenderTexture final : public Texture {
 public:
  // depthBits 0: none; 1, 16 or 24: with depth, which is a texture of its own.
  RenderTexture(int width, int height, int depthBits = 0, TargetFormat format = TargetFormat::Default);

  TargetFormat format() const { return format_; }
  int depthBits() const { return depthBits_; }
  void setDepthBits(int bits);         // until first use
  void resize(int width, int height);  // only while released
  bool created() const { return framebuffer_ != 0; }
  bool make();       // made at first use otherwise; false when the driver refuses
  void release();    // frees graphics memory; the next use makes it again
  void discard() {}  // its content is no longer needed

  unsigned glName() override;
  unsigned glDepthName();    // 0 without depth
  unsigned glFramebuffer();  // makes it when needed

  static void describe(ClassOf<RenderTexture>& c);

 protected:
  ~RenderTexture() override;
  void onDestroy() override;

 private:
  TargetFormat format_;
  int depthBits_;
  unsigned color_ = 0, depth_ = 0, framebuffer_ = 0;
};

// Its colours, once everything drawn so far is in it. Throws Error for a target without.
Picture readTarget(RenderTexture& target);

// Short-lived targets from a pool, by exact description. May be held for long; free ones go after 60 unused frames.
RenderTexture* takeTemporary(int width, int height, int depthBits = 0, TargetFormat format = TargetFormat::Default);
void giveBackTemporary(RenderTexture* target);
// Several levels at once; each gives its target back at the end of its scope.
class TemporaryTarget {
 public:
  TemporaryTarget(int width, int height, int depthBits = 0, TargetFormat format = TargetFormat::Default)
      : target_(takeTemporary(width, height, depthBits, format)) {}
  ~TemporaryTarget() { giveBackTemporary(target_); }
  TemporaryTarget(const TemporaryTarget&) = delete;
  RenderTexture* get() const { return target_; }
  RenderTexture* operator->() const { return target_; }

 private:
  RenderTexture* target_;
};

}  // namespace platform
