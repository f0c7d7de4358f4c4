/*
 * Draws a map as textured quads, placed on the screen relative to the focus. The whole map's
 * object draws nothing: it leaves its picture and size in the static SceneObjectMaskBridge, and a
 * piece cuts its own part out of that until its picture arrives. New pictures go through show(),
 * moves through OnFoucsChange(), which hands the quad's place to the material. A piece that finds
 * no loaded whole stays empty and tries again at the next change of focus.
 */
#include "scene/streaming/ScreenSceneObject.h"

#include "components/GameObjectOption.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/config/ShaderIds.h"
#include "graphics/ScreenQuads.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"
#include "scene/SceneSingleton.h"
#include "scene/maps/Map.h"

namespace client {

// A piece

ObjectPtr SceneObjectFactory::CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) {
  const auto piece = std::make_shared<ScreenSceneObject>(handle, notify, info);
  piece->initMask();
  return piece;
}

Vec2 ScreenSceneObject::size() const {
  // 0x02000100 is 512 wide and 256 high. Unsigned, so that a width from 32768 up isn't shifted as
  // a negative number.
  const auto packed = uint32_t(m_ObjectInfo->m_uUserData1);
  return {packed >> 16, packed & 0xFFFF};
}

void ScreenSceneObject::initMask() {
  const ResourcePtr whole = SceneObjectMaskBridge::m_terrainRes.lock();
  const Vec2 total = SceneObjectMaskBridge::m_terrainSize;
  if (m_Object || IsDestroyed() || !whole || !whole->IsLoaded()) return;
  // In a whole of 2048 by 1024, a piece of 512 by 256 at (1024, 512) gets the scale (0.25, 0.25)
  // and the offset (0.5, 0.5).
  show(whole, size() / total, Vec2(GetPos().x, GetPos().z) / total);
  place();
}

void ScreenSceneObject::place() {
  const Vec3 focus = SceneSingleton::Inst()->GetFocus();
  OnFoucsChange(focus.x, focus.z);
}

void ScreenSceneObject::show(const ResourcePtr& picture, Vec2 scale, Vec2 offset) {
  if (!m_Object) {
    m_mesh = MeshEx::Make<ScreenQuad>();
    m_mesh->SetVertex(-1, -1, 2, 2);
    m_material = create<Material>(ShaderManager::Inst()->GetShader(ShaderIds::SHADER_MAP_TEXUTRE_TRANSPARENT));
    m_Object = SceneObject::make("sceneobject");
    m_Object->add<MeshFilter>().setSharedMesh(m_mesh->Mesh());
    m_Object->add<MeshRenderer>().setSharedMaterial(m_material.get());
    m_goo = &m_Object->add<GameObjectOption>();
    m_goo->CatchComponent(m_Object->transform(), true);
    m_goo->Optimize();
    ++GlobalConfig::s_RenderObjectNums;
  }
  // The old texture goes back to the picture it came from, so this must run before m_picture
  // changes.
  dropPicture();
  m_picture = picture;
  m_texture = picture->InstantiateGameObjectAndCombine(eCullLayerDefine::eCL_SceneModel);
  m_material->setMainTexture(InstanceAs<Texture>(m_texture));
  m_material->setTextureScale("_MainTex", scale);
  m_material->setTextureOffset("_MainTex", offset);
}

void ScreenSceneObject::dropPicture() {
  if (m_picture) std::exchange(m_picture, nullptr)->DestroyGameObject(std::exchange(m_texture, {}));
}

bool ScreenSceneObject::_GetGameObjectByRes(const ResourcePtr& res) {
  show(res, {1, 1}, {0, 0});
  return true;
}

void ScreenSceneObject::_UpdateObjectInfo(const ResourcePtr& res) {
  StaticObject::_UpdateObjectInfo(res);
  place();
}

void ScreenSceneObject::_ReSetResInfo(const ResourcePtr& res) {
  if (m_Object) m_Object->setActive(true);
  StaticObject::_ReSetResInfo(res);
  place();
}

void ScreenSceneObject::OnHalfWHChange() {
  if (m_mesh) m_mesh->SetOffsetScale(size().x / Map::s_fHalfW, size().y / Map::s_fHalfH);
}

void ScreenSceneObject::OnFoucsChange(float x, float z) {
  // initMask() comes back here through place(), but only once show() has made m_Object, so the two
  // can't call each other endlessly.
  if (!m_Object) return initMask();
  // At x 1536, with the focus at 1024 and s_fHalfW 1024, the offset is 0.5. The sign of z is
  // turned round.
  m_mesh->SetOffset((GetPos().x - x) / Map::s_fHalfW, -(GetPos().z - z) / Map::s_fHalfH);
  OnHalfWHChange();
  const CusVec& place = m_mesh->GetQuadOffset();
  m_material->setVector(ScreenQuad::s_POSOFFSET, {place.x(), place.y(), place.z(), place.w()});
}

void ScreenSceneObject::_SetSleep() {
  if (m_Object) m_Object->setActive(false);
}

void ScreenSceneObject::_DestroyInnerObject() {
  dropPicture();
  // show() sets up the mesh, the object, the material and the count together, so m_mesh tells
  // whether there is anything to undo; a second call leaves the count alone.
  if (m_mesh) {
    destroyNow(m_Object);
    destroyNow(m_material);
    std::exchange(m_mesh, nullptr)->Destroy();
    --GlobalConfig::s_RenderObjectNums;
  }
  m_Object = nullptr;
  StaticObject::_DestroyInnerObject();
}

// The whole

bool TerrainObject::_GetGameObjectByRes(const ResourcePtr& res) {
  SceneObjectMaskBridge::m_terrainRes = res;
  SceneObjectMaskBridge::m_terrainSize = size();
  m_half = {Map::s_fHalfW, Map::s_fHalfH};
  return true;
}

void TerrainObject::_ReSetResInfo(const ResourcePtr& res) {
  _GetGameObjectByRes(res);
  _UpdateObjectInfo(res);
}

void TerrainObject::OnFoucsChange(float x, float z) {
  if (!IsInited()) return;
  // On a map 4096 wide with a half width of 1024, a focus at x 500 gives 0 and one at 4000 gives
  // 2048: the view stops at the edges.
  m_Rect = {std::min(size().x - 2 * m_half.x, std::max(0.f, x - m_half.x)),
            std::min(size().y, std::max(0.f, m_half.y + z)), 2 * m_half.x, -2 * m_half.y};
}

bool TerrainObject::MouseToWorldPos(float x, float y, Vec3& worldPos, Rect& rect) const {
  const auto width = float(RenderConfig::Width), height = float(RenderConfig::Height);
  if (x < 0 || x > width || y < 0 || y > height) return false;
  // Pixels count downwards, so y is turned round: at the bottom of the screen nothing is added to
  // yMax(), at the top the whole height.
  worldPos = {m_Rect.x + m_Rect.width * x / width, 0, m_Rect.yMax() + std::abs(m_Rect.height) * (height - y) / height};
  rect = m_Rect;
  return true;
}

}  // namespace client
