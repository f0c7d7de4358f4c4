/*
 * Changes the shader, colour, textures, mesh and animation speed of one node, and puts shader and
 * colour back from values noted earlier. RememberLook has to run once the renderer is set, because
 * the resets work from what it stores. A colour goes through SetProperty, which keeps the node's
 * own colour apart from the one a carrier lends and writes their product to the material. Wear
 * puts a carrier's shader and colour on or takes them off, and uses the same path for the colour.
 * Questions go to the shared material where possible, and changes to the renderer's own copy.
 */
#include "components/GAMEOBJECTOPTIONS.h"

#include "core/config/RenderConfig.h"
#include "graphics/ShaderManager.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

GAMEOBJECTOPTIONS::Ptr GAMEOBJECTOPTIONS::Take(const std::string& goname) {
  PoolManager* pools = PoolManager::Inst();  // none before the engine has started
  Ptr node(pools ? pools->New<GAMEOBJECTOPTIONS>(ePoolObjectType::eGameObjectOpS) : new GAMEOBJECTOPTIONS());
  node->_name = goname;
  return node;
}

void GAMEOBJECTOPTIONS::GiveBack::operator()(GAMEOBJECTOPTIONS* node) const {
  // Cleared before it goes back, so that a node waiting in the pool holds no references to parts
  // of an object.
  node->Destroy();
  if (PoolManager* pools = PoolManager::Inst())
    pools->Delete(node);
  else
    PoolBase::end(node);
}

void GAMEOBJECTOPTIONS::Destroy() {
  // Assigning a default NodeParts resets that whole base at once, so a field added there is
  // cleared without a change here. _name stays and is overwritten by Take.
  static_cast<NodeParts&>(*this) = {};
  _ROVMask = 0;
}

// Its material

Material* GAMEOBJECTOPTIONS::_mtrl() const { return _render ? _render->material() : nullptr; }
Material* GAMEOBJECTOPTIONS::_shareMtrl() const { return _render ? _render->sharedMaterial() : nullptr; }

void GAMEOBJECTOPTIONS::SetMaterial(const Material& material) {
  if (!_render) return;
  _render->setMaterial(material);
  RememberLook();
}

// Its look

void GAMEOBJECTOPTIONS::RememberLook() {
  // The shared material is enough for reading, so noting the look doesn't give the renderer a copy
  // of its own.
  const Material* material = _shareMtrl();
  if (!material) {
    if (_render) _originColor = Vec4(1);  // a sprite may get its material later, a white one
    return;
  }
  _lastshader = _originShader = &material->shader();
  _lastQueue = _originQueue = material->renderQueue();
  if (material->hasProperty(RenderConfig::s_nColorId)) _originColor = material->getVector(RenderConfig::s_nColorId);
}

void GAMEOBJECTOPTIONS::SetShader(Shader* sha) {
  if (!_render) return;
  Material* material = _mtrl();
  // A renderer without a material gets a new one made from the shader. SetMaterial then notes this
  // as the original look, so there is no earlier shader to go back to.
  if (!material) return SetMaterial(Material(sha));
  // Only one step is remembered. With A at first, then SetShader(B) and SetShader(C), _lastshader
  // is B: ReSetShader returns to B, ResetToOriginShader to A.
  _lastshader = &material->shader();
  _lastQueue = material->renderQueue();
  material->setShader(sha);
}

void GAMEOBJECTOPTIONS::ReSetShader() {
  const Material* shared = _shareMtrl();
  // Leaves early when no shader was noted or it is already in use, which also avoids asking for a
  // copy of the material.
  if (!_lastshader || !shared || _lastshader == &shared->shader()) return;
  _mtrl()->setShader(_lastshader.get());
  if (_lastQueue != 0) _mtrl()->setRenderQueue(_lastQueue);
}

void GAMEOBJECTOPTIONS::ResetToOriginShader() {
  // The original becomes the last look, so that ReSetShader can do the work.
  _lastshader = _originShader;
  _lastQueue = _originQueue;
  ReSetShader();
}

void GAMEOBJECTOPTIONS::ChangeToRTShader() {
  if (Material* material = _mtrl()) material->setShader(ShaderManager::Inst()->GetRtReplaceShader(&material->shader()));
}

// The alpha passed in is dropped: (1, 0, 0, 0.2) on a node whose original alpha is 0.5 becomes (1,
// 0, 0, 0.5).
void GAMEOBJECTOPTIONS::SetColor(Vec4 vec) { SetProperty(RenderConfig::s_nColorId, Vec4(Vec3(vec), _originColor.w)); }

void GAMEOBJECTOPTIONS::SetColorV3(float x, float y, float z) {
  const Material* material = _mtrl();
  // The alpha comes from color(), not from the material, which may hold a product with the lent
  // alpha; that would otherwise be multiplied in twice.
  if (material && !material->hasProperty(RenderConfig::s_nEffectSymbol))
    SetProperty(RenderConfig::s_nColorId, Vec4(x, y, z, color(*material).w));
}

Vec4 GAMEOBJECTOPTIONS::color(const Material& material) const {
  // While white is lent, the material holds the node's own colour. Otherwise it holds the product,
  // and the own colour is the one SetProperty kept.
  return _lentColor == Vec4(1) ? material.getVector(RenderConfig::s_nColorId) : _ownColor;
}

void GAMEOBJECTOPTIONS::SetAlphaWithShader(float alpha) {
  Material* material = _mtrl();
  if (!material) return;
  if (Shader* twin = alpha < 1 ? ShaderManager::Inst()->GetTransparentShader(&material->shader()) : nullptr)
    material->setShader(twin);
  SetProperty(RenderConfig::s_nColorId, Vec4(Vec3(color(*material)), alpha));
}

void GAMEOBJECTOPTIONS::ResetAlpha() {
  const Material* material = _shareMtrl();
  // RememberLook doesn't read a colour from a shader that has none, so _originColor says nothing
  // about the alpha in that case.
  const bool isKnown = _originShader && _originShader->property(RenderConfig::s_nColorId);  // else it was solid
  if (material) SetProperty(RenderConfig::s_nColorId, Vec4(Vec3(color(*material)), isKnown ? _originColor.w : 1));
}

void GAMEOBJECTOPTIONS::Wear(const CarrierLook& look) {
  const Material* material = _shareMtrl();
  if (!material) return;
  // Noted only while no shader is lent; later the material's queue could be that of the lent one.
  if (!_ownShader) _ownQueue = material->renderQueue();
  // The choice starts from the node's own shader, not from the one shown, so repeated calls don't
  // build on an earlier loan. Say it owns S with the twin T: a look of alpha 0.5 shows T and keeps
  // S in _ownShader; a plain look then finds nothing to lend, shows S again and clears _ownShader.
  const Ref<Shader> own = _ownShader ? _ownShader : Ref(&material->shader());
  Shader* faded = look.color.w < 1 ? ShaderManager::Inst()->GetTransparentShader(own.get()) : nullptr;
  // The carrier's chooser is given the transparent twin if there is one. If it returns none, the
  // twin itself is used.
  Shader* lent = look.shader ? look.shader(faded ? *faded : *own) : nullptr;
  if (!lent) lent = faded;
  if (Shader* shown = lent ? lent : own.get(); shown != &material->shader()) {
    _mtrl()->setShader(shown);
    if (!lent) _mtrl()->setRenderQueue(_ownQueue);  // fading has moved it behind the solid ones
  }
  _ownShader = lent ? own : nullptr;

  if (look.color == _lentColor) return;
  // Must be read before _lentColor changes, since color() decides by it. With an own red of 0.8
  // and 0.5 lent, the material gets 0.4 while _ownColor keeps 0.8, which returns once white is
  // lent.
  const Vec4 before = color(*material);
  _lentColor = look.color;
  SetProperty(RenderConfig::s_nColorId, before);
}

// Merged parts share a material, which has some values once for each of them.
template <class Value, class SetOne, class SetAll>
static void setProperty(Material* material, int32_t id, Value value, SetOne one, SetAll all) {
  // A count above 0 marks an array, and each element gets the same value, so that all merged parts
  // change together.
  const ShaderProperty* property = material ? material->shader().property(id) : nullptr;
  if (property && property->count > 0)
    (material->values.*all)(id, std::vector(size_t(property->count), value));
  else if (property)
    (material->values.*one)(id, value);
}
void GAMEOBJECTOPTIONS::SetProperty(int32_t propertyID, float value) {
  setProperty(_mtrl(), propertyID, value, &PropertySet::setFloat, &PropertySet::setFloatArray);
}
void GAMEOBJECTOPTIONS::SetProperty(int32_t propertyID, Vec4 value) {
  // The unmultiplied colour is kept first, then the product goes on: (1, 0.5, 0.5, 1) under a lent
  // (0.5, 0.5, 0.5, 1) is written as (0.5, 0.25, 0.25, 1).
  if (propertyID == RenderConfig::s_nColorId) value = (_ownColor = value) * _lentColor;
  setProperty(_mtrl(), propertyID, value, &PropertySet::setVector, &PropertySet::setVectorArray);
}

ShaderConst GAMEOBJECTOPTIONS::_GetConst(int32_t propertyID, eShaderDataType eDataType) const {
  using Type = eShaderDataType;
  const Material* material = _shareMtrl();
  if (!material) return {};
  if (eDataType == Type::eFloat || eDataType == Type::eRange) return material->getFloat(propertyID);
  if (eDataType == Type::eFloat4) return material->getVector(propertyID);
  if (eDataType == Type::eFloat4x4) return material->getMatrix(propertyID);
  return {};
}

void GAMEOBJECTOPTIONS::SetConst(int32_t propertyID, const ShaderConst& value, eShaderDataType eDataType) {
  using Type = eShaderDataType;
  // Tested on the shared material, so that an unknown property doesn't cost a copy.
  if (!_shareMtrl() || !_shareMtrl()->hasProperty(propertyID)) return;
  PropertySet& values = _mtrl()->values;
  if (auto* number = std::get_if<float>(&value); number && (eDataType == Type::eFloat || eDataType == Type::eRange))
    values.setFloat(propertyID, *number);
  else if (auto* vector = std::get_if<Vec4>(&value); vector && eDataType == Type::eFloat4)
    values.setVector(propertyID, *vector);
  else if (auto* matrix = std::get_if<Mat4>(&value); matrix && eDataType == Type::eFloat4x4)
    values.setMatrix(propertyID, *matrix);
  else if (auto* numbers = std::get_if<std::vector<float>>(&value); numbers && eDataType == Type::eFloatArray)
    values.setFloatArray(propertyID, *numbers);
  else if (auto* vectors = std::get_if<std::vector<Vec4>>(&value); vectors && eDataType == Type::eVectorArray)
    values.setVectorArray(propertyID, *vectors);
}

// The result only tells whether there is a material: a negative texId sets nothing and still
// returns true.
bool GAMEOBJECTOPTIONS::SetTexture(int32_t texId, Texture* tex) {
  Material* material = _mtrl();
  if (material && texId >= 0) material->setTexture(texId, tex);
  return material;
}

Texture* GAMEOBJECTOPTIONS::RemoveTexture(int32_t texId) {
  Texture* texture = _shareMtrl() ? _shareMtrl()->getTexture(texId) : nullptr;
  if (texture) SetTexture(texId, nullptr);
  return texture;
}

static bool drawsShadow(const Material* material) { return material && material->findPass("SHADOW") >= 0; }

// The pass is drawn in the light mode "Vertex", by which it is switched.
void GAMEOBJECTOPTIONS::SetOpenShadow(Vec4 vDir) {
  if (!drawsShadow(_shareMtrl())) return;
  _mtrl()->setVector("_SDirection", vDir);
  _mtrl()->setPassEnabled("Vertex", true);
}
void GAMEOBJECTOPTIONS::SetCloseShadow() {
  if (drawsShadow(_shareMtrl())) _mtrl()->setPassEnabled("Vertex", false);
}

// What it does

void GAMEOBJECTOPTIONS::SetMesh(Mesh* mesh) {
  _sharemesh = mesh;
  if (!_render) return logWarning("renderer missing!");
  if (_render->is<SkinnedMeshRenderer>()) return logWarning("you should not set this mesh!");
  if (auto* filter = _render->object().get<MeshFilter>()) filter->setSharedMesh(mesh);
}

void GAMEOBJECTOPTIONS::SetVisibleBoundMinMax(Vec3 vmin, Vec3 vmax) {
  // Bounds takes centre and half size: corners (0, 0, 0) and (2, 4, 2) give centre (1, 2, 1) and
  // half size (1, 2, 1).
  if (_sharemesh) _sharemesh->setBounds({(vmin + vmax) * 0.5f, (vmax - vmin) * 0.5f});
}

void GAMEOBJECTOPTIONS::UpdateSpeed(float scale) {
  // An Animation keeps a speed for each of its states, an Animator a single one for the whole.
  if (_ani)
    for (const Animation::State& state : _ani->states()) state->speed = scale;
  if (_ator) _ator->speed = scale;
}

}  // namespace client
