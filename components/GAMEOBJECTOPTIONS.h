// GAMEOBJECTOPTIONS: what one node of an object is made of and looked like at first, so that its look can be changed
// and put back. GameObjectOption keeps one for each node. It owns none of the parts: they end with the node.
//
//   GAMEOBJECTOPTIONS::Ptr node = GAMEOBJECTOPTIONS::Take("body");   // from a pool, and back to it at the end
//   node->_render = &renderer;
//   node->RememberLook();
//   ...
//   node->SetShader(xray);
//   node->ReSetShader();
//
// What a node doesn't have is left alone. Main thread only.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/pools/PoolManager.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh.h"

namespace platform {
class Animation;
class Animator;
class Collider2D;
class ParticleSystem;
class Renderer;
class SceneObject;
}  // namespace platform

namespace client {

class CustomAnimationController;
class ECCollider;

// The value of a shader's property; the first is none.
using ShaderConst = std::variant<std::monostate, float, Vec4, Mat4, std::vector<float>, std::vector<Vec4>>;

// What an object lends to those that hang on it, over their own look.
struct CarrierLook {
  Vec4 color{1};  // multiplies theirs
  bool gray = false;
  std::function<Shader*(const Shader&)> shader;  // what is drawn instead of one of theirs; none keeps it
  bool plain() const { return color == Vec4(1) && !gray && !shader; }
};

struct NodeParts {
  Ref<Renderer> _render;
  Ref<Mesh> _sharemesh;
  Ref<ParticleSystem> _particle;
  Ref<Animation> _ani;
  Ref<Animator> _ator;
  Ref<CustomAnimationController> _cusAtor;
  Ref<Collider2D> _collider2D;
  std::shared_ptr<ECCollider> _collider;
  // Shader and place in the drawing order before the last change, and at first; the colour at first.
  Ref<Shader> _lastshader, _originShader;
  int32_t _lastQueue = 0, _originQueue = 0;
  Vec4 _originColor;
  // The colour that a carrier lends, and meanwhile its own; and its own shader and queue, while another is lent.
  Vec4 _lentColor{1}, _ownColor;
  Ref<Shader> _ownShader;
  int32_t _ownQueue = 0;
  // Developers' boxes around it.
  Ref<SceneObject> _visibleBoundObject, _physicalBoundObject;
};

class GAMEOBJECTOPTIONS final : public PoolObject, public NodeParts {
 public:
  static constexpr int32_t kPoolSize = 4096;  // for whoever registers the pool

  GAMEOBJECTOPTIONS() : PoolObject(ePoolObjectType::eGameObjectOpS, "gop") {}
  struct GiveBack {
    void operator()(GAMEOBJECTOPTIONS* node) const;
  };
  using Ptr = std::unique_ptr<GAMEOBJECTOPTIONS, GiveBack>;
  static Ptr Take(const std::string& goname);

  std::string _name;
  uint32_t _ROVMask = 0;  // the category by which RenderObjectVisiableMask hides it

  // --- Its renderer's material; none when it has none

  Material* _mtrl() const;                     // for changing it: the renderer's own copy
  Material* _shareMtrl() const;                // for looking at it, or for changing it everywhere
  void SetMaterial(const Material& material);  // the renderer gets a copy, and looks so at first from now on

  // --- Its look

  // Notes shader, queue and colour as they are now.
  void RememberLook();
  void SetShader(Shader* sha);  // notes the one before
  void ReSetShader();
  void ResetToOriginShader();
  void ChangeToRTShader();  // to the one for drawing into a texture
  // The first keeps the original alpha; the second keeps the present one and leaves effects alone.
  void SetColor(Vec4 vec);
  void SetColorV3(float x, float y, float z);
  void ResetColor() { SetColor(_originColor); }
  // Below 1 it also changes to the transparent twin of its shader, for good.
  void SetAlphaWithShader(float alpha);
  void ResetAlpha();  // glass is as clear as at first
  // Colour and shader of what carries the object. A plain one gives it back its own.
  void Wear(const CarrierLook& look);
  void SetFlashLevel(float level) { SetProperty(propertyId("_FlashCol"), level); }
  // What the shader doesn't declare isn't set.
  void SetProperty(int32_t propertyID, float value);
  void SetProperty(int32_t propertyID, Vec4 value);
  // Numbers, vectors and matrices; SetConst also arrays of the first two. A value that isn't of that type isn't set.
  ShaderConst _GetConst(int32_t propertyID, eShaderDataType eDataType) const;
  void SetConst(int32_t propertyID, const ShaderConst& value, eShaderDataType eDataType);
  bool SetTexture(int32_t texId, Texture* tex);  // false without a material
  // Takes a texture off and returns it.
  Texture* RemoveTexture(int32_t texId);
  // The shadow that its shader draws on the floor: the direction, and the floor's height in w.
  void SetOpenShadow(Vec4 vDir);
  void SetCloseShadow();

  // --- What it does

  void SetMesh(Mesh* mesh);  // not for skinned ones
  // The box by which cameras decide whether to draw it. Others that show the same mesh get it too.
  void SetVisibleBoundMinMax(Vec3 vmin, Vec3 vmax);
  void UpdateSpeed(float scale);  // of its animations

  void Initialize() override { Destroy(); }
  void Destroy() override;

 private:
  Vec4 color(const Material& material) const;  // its own
};

}  // namespace client
