/*
 * Applies tint, UV rect and UV offset to a sprite, either through its material (SpriteMesh_n) or
 * by rewriting its mesh (SpriteMesh_o and SpriteMesh_s). F_InitSprite finds the target; after
 * that, most setters store a value and call the matching Update operation, which writes it. The
 * mesh variants compute each result from kept source points, so repeated changes do not pile up.
 * For SpriteMesh_o these sources are captured by F_InitMesh and may be moved to a pool by
 * F_LinkMeshRender, while SpriteMesh_s reads them from its source mesh when first needed.
 */
#include "components/fx/SpriteMeshes.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "components/fx/EffectCommon.h"
#include "components/fx/SpriteMeshRender.h"
#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/clone.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

Vec2 inRect(Vec2 uv, Vec4 rect) { return Vec2(rect.x, rect.y) + uv * Vec2(rect.z, rect.w); }

void writeUvs(Mesh& mesh, std::vector<Vec2> uvs, Vec4 rect, Vec4 offset) {
  // The rect places the UV first, then scale and offset apply to the result. UV (1, 1) in rect
  // (0.25, 0.5, 0.25, 0.25) becomes (0.5, 0.75); scale 2 and offset 0.1 on both axes make it (1.1,
  // 1.6).
  for (Vec2& uv : uvs) uv = Vec2(offset.z, offset.w) + Vec2(offset.x, offset.y) * inRect(uv, rect);
  // A mesh without source UVs keeps what it has in channel 0.
  if (!uvs.empty()) mesh.setUVs(0, std::move(uvs));
}

// Without colours of their own, vertices are white.
void writeColors(Mesh& mesh, const std::vector<Vec4>& source, Color tint) {
  // With an empty source the fill is already the result, since white times the tint is the tint.
  std::vector<Color> colors(source.empty() ? size_t(mesh.vertexCount()) : source.size(), tint);
  for (size_t i = 0; i < source.size(); ++i) {
    const Vec4 c = source[i] * Vec4(tint);
    colors[i] = {c.x, c.y, c.z, c.w};
  }
  mesh.setColors(std::move(colors));
}

std::vector<Vec4> colorsOf(const Mesh& mesh) {
  std::vector<Vec4> colors;
  for (const Color& color : mesh.colors()) colors.push_back(Vec4(color));
  // Gives one colour per vertex even if the mesh has none, so the list is empty only for a mesh
  // without vertices. F_LinkMeshRender refuses empty lists and depends on this.
  colors.resize(size_t(mesh.vertexCount()), Vec4(1));
  return colors;
}

// Whether it differs from what was last applied, which it is from now on.
template <class T>
bool takeChange(const T& value, T& old) {
  // The value is noted here whether or not the caller goes on to write it, so the place of this
  // call within a condition matters.
  return std::exchange(old, value) != value;
}

}  // namespace

Vec4 UvRectOf(Vec4 pixels, int32_t texWidth, int32_t texHeight) {
  // A texture size of 0 or less counts as 1, which avoids a division by zero. Pixels (128, 0, 128,
  // 256) of a 512x512 texture give (0.25, 0, 0.25, 0.5).
  const Vec2 size(std::max(1, texWidth), std::max(1, texHeight));
  return pixels / Vec4(size, size);
}

Vec4 WithUvScale(Vec4 offset) {
  // Each axis is judged alone, so (0, 2) becomes (1, 2). A scale of 0 would draw all UVs together
  // at the offset.
  return {offset.x == 0 ? 1 : offset.x, offset.y == 0 ? 1 : offset.y, offset.z, offset.w};
}

// --- SpriteMesh_n

void SpriteMesh_n::setV_Color(Color color) {
  m_Color = color;
  UpdateColor();
}
void SpriteMesh_n::setV_UvScale(Vec2 scale) {
  m_UvScale = scale;
  UpdateUvScale();
}
void SpriteMesh_n::setV_UvOffset(Vec2 offset) {
  m_UvOffset = offset;
  UpdateUvOffset();
}
void SpriteMesh_n::setV_UvRect(Vec4 rect) {
  m_UvRect = rect;
  UpdateUvRect();
}

void SpriteMesh_n::F_InitSprite() {
  // An earlier material is kept if the object yields none. While there is no material at all, the
  // Update operations return before noting anything, so the values stay pending.
  if (Material* own = EffectCommon::OwnMaterial(object())) m_Mat = own;
  if (!m_Mat) logError("物体：" + EffectCommon::F_GetPath(object()) + "找不到材质");
}

void SpriteMesh_n::writeScale() {
  // This and writeOffset fold the rect into the two numbers a material takes, with the same result
  // as writeUvs: rect (0.25, 0.5, 0.25, 0.25), scale 2 and offset 0.1 give scale (0.5, 0.5) and
  // offset (0.6, 1.1). Both need m_Mat, which their callers check.
  m_Mat->setTextureScale(m_MainTexName, m_RectEnable ? m_UvScale * Vec2(m_UvRect.z, m_UvRect.w) : m_UvScale);
}

void SpriteMesh_n::writeOffset() {
  m_Mat->setTextureOffset(m_MainTexName, m_RectEnable ? m_UvScale * Vec2(m_UvRect) + m_UvOffset : m_UvOffset);
}

void SpriteMesh_n::UpdateColor() {
  // Both colours start white, so a sprite that stays white leaves the material's own colour alone.
  if (m_Mat && takeChange(m_Color, m_OldColor)) m_Mat->setColor(m_ColorName, m_Color);
}

void SpriteMesh_n::UpdateUvRect() {
  if (!m_Mat || !takeChange(m_UvRect, m_OldUvRect) || !m_RectEnable) return;
  // The rect enters both numbers: its size the scale, its corner the offset.
  writeScale();
  writeOffset();
}

void SpriteMesh_n::UpdateUvScale() {
  if (m_Mat && takeChange(m_UvScale, m_OldUvScale)) writeScale();
}

void SpriteMesh_n::UpdateUvOffset() {
  if (m_Mat && takeChange(m_UvOffset, m_OldUvOffset)) writeOffset();
}

void SpriteMesh_n::describe(ClassOf<SpriteMesh_n>& c) {
  using C = SpriteMesh_n;
  c.name("FX.EffectMake.SpriteMesh_n").base<BaseEffect>();
  c.open("m_RectEnable", &C::m_RectEnable).open("m_Color", &C::m_Color).open("m_UvRect", &C::m_UvRect);
  c.open("m_UvScale", &C::m_UvScale).open("m_UvOffset", &C::m_UvOffset);
  c.open("m_MainTexName", &C::m_MainTexName).open("m_ColorName", &C::m_ColorName);
  c.open("V_Color", &C::V_Color, &C::setV_Color).open("V_UvRect", &C::V_UvRect, &C::setV_UvRect);
  c.open("V_UvScale", &C::V_UvScale, &C::setV_UvScale).open("V_UvOffset", &C::V_UvOffset, &C::setV_UvOffset);
  FOR_SCRIPTS(F_InitSprite, UpdateColor, UpdateUvRect, F_GetType, UpdateUvScale, UpdateUvOffset);
}

// --- SpriteMesh_o

void SpriteMesh_o::setV_Size(Vec3 size) {
  v_Size = size;
  UpdateSize();
}
void SpriteMesh_o::setV_Color(Color color) {
  v_Color = color;
  UpdateColor();
}
void SpriteMesh_o::setV_UvOffset(Vec4 offset) {
  v_UvOffset = offset;
  UpdateUv();
}

std::vector<Vec3> SpriteMesh_o::sourceVertices() const {
  // Returns a copy from either place, so UpdateSize can scale it without touching the originals.
  return pooled() ? v_MeshRender->vertices(v_bDataIndex) : m_vVertex;
}
std::vector<Vec2> SpriteMesh_o::sourceUvs() const { return pooled() ? v_MeshRender->uvs(v_bDataIndex) : m_vUv; }
std::vector<Vec4> SpriteMesh_o::sourceColors() const {
  return pooled() ? v_MeshRender->colors(v_bDataIndex) : m_vColor;
}

void SpriteMesh_o::F_InitSprite() {
  // The mesh must be found before the updates run: they note a value as applied even when there is
  // no mesh, and would not write it later.
  if (auto* filter = object().get<MeshFilter>()) m_Mesh = filter->mesh();
  UpdateSize();
  UpdateUv();
  UpdateColor();
}

void SpriteMesh_o::UpdateSize() {
  // The flag is tested first, so a size set while it is off stays pending until an update with it
  // on.
  if (!v_SizeEnable || !takeChange(v_Size, v_OldSize) || !m_Mesh) return;
  std::vector<Vec3> vertices = sourceVertices();
  // Scales the original points, so size 2 followed by size 3 gives 3 times the original, not 6.
  for (Vec3& vertex : vertices) vertex *= v_Size;
  if (!vertices.empty()) m_Mesh->setPositions(std::move(vertices));
}

void SpriteMesh_o::UpdateColor() {
  if (v_ColorEnable && takeChange(v_Color, v_OldColor) && m_Mesh) writeColors(*m_Mesh, sourceColors(), v_Color);
}

void SpriteMesh_o::UpdateUv() {
  if (!v_UvRectEnable && !v_UvOffsetEnable) return;
  // Two separate calls, because joining them with || would skip the second after a change in the
  // first and cause a needless write next time.
  const bool newRect = takeChange(v_UvRect, v_OldUvRect), newOffset = takeChange(v_UvOffset, v_OldUvOffset);
  if ((newRect || newOffset) && m_Mesh) writeUvs(*m_Mesh, sourceUvs(), v_UvRect, v_UvOffset);
}

void SpriteMesh_o::F_SetEnable(bool bSizeEnable, bool bColorEnable, bool bUvRectEnable, bool bUvOffsetEnable) {
  v_SizeEnable = bSizeEnable;
  v_ColorEnable = bColorEnable;
  v_UvRectEnable = bUvRectEnable;
  v_UvOffsetEnable = bUvOffsetEnable;
}

void SpriteMesh_o::F_InitMesh() {
  const auto* filter = object().get<MeshFilter>();
  // Without a mesh, the points captured before stay as they are.
  if (!filter || !filter->sharedMesh()) return;
  m_Mesh = filter->sharedMesh();
  if (v_SizeEnable) m_vVertex = m_Mesh->positions();
  if (v_UvRectEnable || v_UvOffsetEnable) m_vUv = m_Mesh->uvs(0);
  if (v_ColorEnable) m_vColor = colorsOf(*m_Mesh);
}

void SpriteMesh_o::F_LinkMeshRender(SpriteMeshRender_o* mr) {
  // All three kinds of points are required, so a sprite prepared with size, colour or both UV
  // flags off keeps its own lists. A second call also ends here, since the first one emptied them,
  // and the index stays.
  if (!mr || m_vVertex.empty() || m_vUv.empty() || m_vColor.empty()) return;
  v_bDataIndex = mr->F_AddMeshData(std::exchange(m_vVertex, {}), std::exchange(m_vUv, {}), std::exchange(m_vColor, {}));
  v_MeshRender = mr;
}

Rect SpriteMesh_o::GetUvRect() const {
  // An unpooled sprite is given an empty list here, so it shares the error path with a pooled one
  // that has no UVs.
  const std::vector<Vec2> uvs = pooled() && v_MeshRender ? sourceUvs() : std::vector<Vec2>();
  if (uvs.empty()) {
    logError((pooled() ? "vUvPoint为空不能获得Uv大小:" : "优化之后才能获得Uv大小:") +
             EffectCommon::F_GetPath(object()));
    return {};
  }
  Vec2 low = inRect(uvs[0], v_UvRect), high = low;
  for (const Vec2& uv : uvs) {
    // Minimum and maximum over the placed points keep width and height from being negative, even
    // where the UVs or the rect are mirrored. Scale and offset of v_UvOffset are not included.
    low = glm::min(low, inRect(uv, v_UvRect));
    high = glm::max(high, inRect(uv, v_UvRect));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void SpriteMesh_o::describe(ClassOf<SpriteMesh_o>& c) {
  using C = SpriteMesh_o;
  c.name("FX.EffectMake.SpriteMesh_o").base<BaseEffect>();
  c.open("v_SizeEnable", &C::v_SizeEnable).open("v_Size", &C::v_Size);
  c.open("v_ColorEnable", &C::v_ColorEnable).open("v_Color", &C::v_Color);
  c.open("v_UvRectEnable", &C::v_UvRectEnable).open("v_UvRect", &C::v_UvRect);
  c.open("v_UvOffsetEnable", &C::v_UvOffsetEnable).open("v_UvOffset", &C::v_UvOffset);
  c.save("v_bDataIndex", &C::v_bDataIndex).save("v_MeshRender", &C::v_MeshRender);
  c.save("m_vVertex", &C::m_vVertex).save("m_vUv", &C::m_vUv).save("m_vColor", &C::m_vColor);
  c.open("V_Size", &C::V_Size, &C::setV_Size).open("V_Color", &C::V_Color, &C::setV_Color);
  c.open("V_UvRect", &C::V_UvRect, &C::setV_UvRect).open("V_UvOffset", &C::V_UvOffset, &C::setV_UvOffset);
  FOR_SCRIPTS(F_InitSprite, UpdateSize, UpdateColor, UpdateUv, F_SetEnable, F_InitMesh, F_LinkMeshRender, GetUvRect,
              F_GetPath);
}

// --- SpriteMesh_s

void SpriteMesh_s::setV_Color(Color color) {
  m_Color = color;
  UpdateColor();
}
void SpriteMesh_s::setV_UvOffset(Vec4 offset) {
  m_UvOffset = offset;
  UpdateUv();
}
void SpriteMesh_s::setV_UvRect(Vec4 rect) {
  m_UvRect = rect;
  UpdateUv();
}

void SpriteMesh_s::F_InitSprite() {
  m_UvOffset = WithUvScale(m_UvOffset);
  if (auto* filter = object().get<MeshFilter>()) m_Mesh = filter->mesh();
  if (m_MeshFilter) m_SharedMesh = m_MeshFilter->sharedMesh();
  m_MeshRender = object().get<MeshRenderer>();
  if (m_MeshRender) {
    m_MeshRender->setEnabled(false);
    // Matches the disabled renderer, so that F_UpdateRender sees a change and enables it once the
    // tint is strong enough. If there is no renderer, the flags are left alone.
    m_bActive = false;
    m_bFirstRender = true;
  }
  UpdateColor();
  UpdateUv();
}

void SpriteMesh_s::UpdateColor() {
  if (!m_Mesh || !m_SharedMesh) return;
  m_OldColor = m_Color;
  // An empty list means not read yet. If the source is the mesh being written, a fresh read would
  // tint twice: 0.5 applied two times would leave 0.25.
  if (m_vSharedColor.empty()) m_vSharedColor = colorsOf(*m_SharedMesh);
  writeColors(*m_Mesh, m_vSharedColor, m_Color);
}

void SpriteMesh_s::UpdateUv() {
  m_OldUvOffset = m_UvOffset;
  if (!m_Mesh || !m_SharedMesh) return;
  if (m_vSharedUv.empty()) m_vSharedUv = m_SharedMesh->uvs(0);
  // With the rect switched off, the unit rect leaves the UVs unchanged and only scale and offset
  // act.
  writeUvs(*m_Mesh, m_vSharedUv, m_RectEnable ? m_UvRect : Vec4(0, 0, 1, 1), m_UvOffset);
}

void SpriteMesh_s::F_UpdateRender() {
  // These comparisons catch a colour or offset that was changed without its setter. The rect has
  // no such check, so a change to it needs setV_UvRect or UpdateUv.
  if (m_Color != m_OldColor) UpdateColor();
  if (m_UvOffset != m_OldUvOffset) UpdateUv();
  if (std::exchange(m_bFirstRender, false)) return;
  // The first call has returned above, so the renderer is touched from the second on, and then
  // only when visibility flips. An alpha of exactly kFaintestSprite still counts as visible.
  if (!takeChange(m_Color.a >= kFaintestSprite, m_bActive) || !m_MeshRender) return;
  m_MeshRender->setEnabled(m_bActive);
  if (m_bActive) GameObjectOption::ShowWithWhole(object(), *m_MeshRender);
}

void SpriteMesh_s::describe(ClassOf<SpriteMesh_s>& c) {
  using C = SpriteMesh_s;
  c.name("FX.EffectMake.SpriteMesh_s").base<BaseEffect>();
  c.open("m_RectEnable", &C::m_RectEnable).open("m_MeshFilter", &C::m_MeshFilter).open("m_Color", &C::m_Color);
  c.open("m_UvRect", &C::m_UvRect).open("m_UvOffset", &C::m_UvOffset);
  c.open("V_Color", &C::V_Color, &C::setV_Color).open("V_UvRect", &C::V_UvRect, &C::setV_UvRect);
  c.open("V_UvOffset", &C::V_UvOffset, &C::setV_UvOffset);
  FOR_SCRIPTS(F_InitSprite, UpdateColor, UpdateUv, F_UpdateRender);
  copiesKnow(c, &C::m_vSharedUv, &C::m_vSharedColor);
}

}  // namespace client
