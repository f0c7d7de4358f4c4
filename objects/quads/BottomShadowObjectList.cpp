/*
 * Draws the shadow squares of a slot pool with one mesh and one material. The first
 * CreateNewObject starts loading the texture, and Update builds the renderer through Fresh once
 * that is loaded and there is a map or the display editor. Quads made earlier are kept in the pool
 * meanwhile. From then on each Update sends the slots to the shader and sets the common height.
 */
#include "objects/quads/BottomShadowObjectList.h"

#include "components/picking/PhysicsWorld.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/ShaderIds.h"
#include "graphics/ScreenQuads.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

// Lying squares; the shader finds a square's entry by its y.
class BottomShadowQuad final : public MeshEx {
  void InitData() override {
    // Integer division gives the four vertices of a square the same y: vertices 4 to 7 get 1, the
    // index of their entry in the array that Update sends.
    FillWithQuads(*this, BottomShadowObjectList::S_MAX_COUNT_PER_OBJECT,
                  [](Vec2 at, int32_t vertex) { return Vec3(at.x - 0.5f, vertex / 4, 0.5f - at.y); });
    std::vector<int32_t> triangles;
    for (int32_t first = 0; first < 4 * BottomShadowObjectList::S_MAX_COUNT_PER_OBJECT; first += 4)
      for (const int32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
    SetTriangles(triangles);
  }
};

}  // namespace

BottomShadowObjectList::~BottomShadowObjectList() {
  // m_texture is only set together with m_Shadow, so this must be noted before the reset. The
  // renderer goes first because its material uses the texture, and the resource is unloaded last.
  const bool hasTexture = m_Shadow.has_value();
  m_Shadow.reset();
  if (!m_res || m_res->IsDestroyed() || !ResourceSingleton::Inst()) return;
  if (hasTexture) m_res->DestroyGameObject(m_texture);
  ResourceSingleton::Inst()->UnLoadResource(m_res);
}

int32_t BottomShadowObjectList::CreateNewObject(Vec4 vertex) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  // While m_res is empty, each new quad tries again. The quad gets its id either way.
  if (!m_res && resources.GetResInfo(DataConfig::s_FootShadowID))
    m_res = resources.LoadResourceByID(DataConfig::s_FootShadowID, {}, 2);
  return CombinePlaneObjectListBase::CreateNewObject(vertex);
}

void BottomShadowObjectList::Fresh() {
  m_texture = m_res->InstantiateGameObjectAndCombine(0);
  m_Shadow.emplace("BottomShadowObject", MeshEx::Make<BottomShadowQuad>(), ShaderIds::SHADE_BOTTOM_SHADOW);
  m_Shadow->material().setMainTexture(InstanceAs<Texture>(m_texture));
}

void BottomShadowObjectList::Update() {
  static const int posOffset = propertyId(ScreenQuad::s_POSOFFSET);
  const bool onMap = PhysicsWorld::IsCurActiveSceneLoaded();
  if (!m_Shadow && m_res && m_res->IsLoaded() && (onMap || GlobalConfig::s_IsDisplayEditor)) Fresh();
  if (!m_Shadow) return;
  m_Shadow->SetVisible(m_visible && m_data.GetRenderCount() > 0);
  Vec4 vertices[S_MAX_COUNT_PER_OBJECT];
  // Slots in use needn't be adjacent, as a removal can leave a gap, so all are sent. A free one
  // has size 0 and shows nothing.
  for (int32_t slot = 0; slot < S_MAX_COUNT_PER_OBJECT; ++slot) vertices[slot] = m_data.InSlot(slot).vertex;
  m_Shadow->SetArray(posOffset, vertices);
  const float height =
      onMap ? PhysicsWorld::TryGetHeight(eWorldType::eTrueWorld, 0, 0) : GlobalConfig::s_DefaultShadowHeight;
  m_Shadow->object().transform().setLocalPosition({0, height, 0});
}

}  // namespace client
