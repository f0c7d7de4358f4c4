// HeldTexture: a texture resource for as long as this lives, and a call when the texture is there.
//
//   if (!m_picture.Load(id, [this](Texture* texture) { show(texture); })) ...  // at once, or when it has loaded
#pragma once

#include <functional>

#include "resources/Resource.h"

namespace platform {
class Texture;
}

namespace client {

class HeldTexture {
 public:
  HeldTexture() = default;
  HeldTexture(const HeldTexture&) = delete;
  ~HeldTexture() { Release(); }

  // In place of the one it holds; false when there is no such resource. One that is no texture gives none. Weight 0 is
  // fetched first, 5 last.
  bool Load(int32_t resId, std::function<void(Texture*)> use, int32_t uLoadWeigth = 1);
  void Release();
  // Also while it loads.
  const ResourcePtr& GetResource() const { return m_resource; }
  Texture* GetTexture() const;

 private:
  void OnLoaded(const ResourcePtr& res);

  ResourcePtr m_resource;
  Value m_instance;
  std::function<void(Texture*)> m_use;
};

}  // namespace client
