// HeldResource: a texture or material that a scene uses. Its owner looks whether it has come, so nothing calls back
// into a scene that was left meanwhile. It is given back with its holder.
//
//   m_sky = HeldResource(id);
//   ...each frame:
//   if (m_sky.over()) use(m_sky.material());   // none when it failed
#pragma once

#include <cstdint>
#include <memory>

#include "core/Platform.h"

namespace platform {
class Material;
class Texture2D;
}  // namespace platform

namespace client {

class HeldResource {
 public:
  HeldResource() = default;
  explicit HeldResource(int32_t id);

  // It has loaded or failed, or nothing was asked for.
  bool over() const;
  // It was asked for and isn't there: it may still come.
  bool awaited() const;
  // Its texture shows something else until its file can be had.
  bool standsIn() const;
  // None until it has loaded, and when it is something else.
  Texture2D* texture();
  Material* material();

 private:
  struct Held;
  std::shared_ptr<Held> m_held;
};

}  // namespace client
