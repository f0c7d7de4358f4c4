/*
 * Loads the pictures of a stage when they are put to use, and shows the active one on a quad that
 * hangs under the camera's node. Setters store their value and leave the rest to Refresh, which
 * does nothing without a camera; so they may be called before or after ShowTo. A picture that
 * arrives late reaches Refresh through BackgroundLoaded. Release drops quad and textures but keeps
 * the chosen index, rectangle and order for the next ShowTo.
 */
#include "objects/photo/PhotoBackground.h"

#include "core/LDebug.h"
#include "graphics/ScreenQuads.h"
#include "graphics/ShaderManager.h"
#include "platform/base/number.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

constexpr int32_t m_zOffShaderID = 12021;
constexpr float BACK_Z = 9;

static void warn(const std::string& text) { LDebug::Warning("拍照背景 ", text); }

void PhotoBackground::ShowTo(SceneObject& camera, int32_t layer) {
  m_camera = &camera;
  m_layer = layer;
  Refresh();
}

// The camera goes first, so no Refresh builds a new quad until the next ShowTo. Only MakeQuad
// applies camera and layer, so a change of either needs this call before it.
void PhotoBackground::Release() {
  m_camera = nullptr;
  if (m_backgroundNode) destroyNow(&m_backgroundNode->object());
  if (m_quad) std::exchange(m_quad, nullptr)->Destroy();
  for (HeldTexture& texture : m_textures) texture.Release();
}

void PhotoBackground::Use(int32_t index) {
  if (index < -1 || index >= std::ssize(m_textures)) return;
  m_uActiveBackground = index;
  UseActive();
}

void PhotoBackground::UseActive() {
  const int32_t index = m_uActiveBackground;
  if (index < 0) warn("m_tBackTex 为空,这次背px景放弃设置");
  // As size_t, -1 is a huge number, so this returns before Refresh and the material keeps its last
  // picture.
  if (size_t(index) >= m_textures.size()) return;
  if (HeldTexture& texture = m_textures[size_t(index)]; !texture.GetResource()) {
    const PhotoStageRow::Background& wanted = m_row.backgrounds[size_t(index)];
    // A callback from within Load is ignored by BackgroundLoaded, as the Refresh at the end covers
    // it.
    m_bAsking = true;
    const bool found = texture.Load(wanted.resId, [this, index](Texture*) { BackgroundLoaded(index); });
    m_bAsking = false;
    if (!found) warn("没有找到纹px理资源,可能会在加载回px调中实例" + wanted.name + "(" + toText(wanted.resId) + ")");
  }
  Refresh();
}

// Another picture may have been chosen meanwhile: if 0 arrives while 2 is active, a differing id
// is logged, and Refresh still takes texture 2.
void PhotoBackground::BackgroundLoaded(int32_t index) {
  if (m_bAsking || m_uActiveBackground < 0) return;
  const Resource& res = *m_textures[size_t(index)].GetResource();
  const PhotoStageRow::Background& wanted = m_row.backgrounds[size_t(m_uActiveBackground)];
  if (res.ResID() == wanted.resId)
    warn("资源下载回px调成功,开始设置背px景 " + res.GetOrgName());
  else
    warn("资源下载回调px因资源回调id和期待id不同而放弃" + wanted.name + "(" + toText(wanted.resId) + ")resId回调id为" +
         toText(res.ResID()) + " name = " + res.GetOrgName());
  Refresh();
}

void PhotoBackground::SetScreenRectangle(Vec4 rectangle) {
  m_screenRectangle = rectangle;
  Refresh();
}

void PhotoBackground::SetSortingOrder(int32_t order) {
  m_sortingOrder = order;
  Refresh();
}

bool PhotoBackground::MakeQuad() {
  Shader* shader = ShaderManager::Inst()->GetShader(m_zOffShaderID);
  if (!shader) {
    warn("shader 为空,这次px背景放弃设置 " + toText(m_zOffShaderID));
    return false;
  }
  // The shader places it. It goes with the camera, so that it is always in view.
  SceneObject* node = SceneObject::make("StageBackground" + toText(m_row.m_uPhotoStageID));
  node->setLayer(m_layer);
  node->transform().setParent(&m_camera->transform(), Transform::Keep::Local);
  node->transform().setLocalPosition({0, 0, BACK_Z});
  m_quad = MeshEx::Make<ScreenQuad>();
  node->add<MeshFilter>().setSharedMesh(m_quad->Mesh());
  m_backgroundNode = &node->add<MeshRenderer>();
  m_backgroundNode->setMaterial(Material(shader));
  return true;
}

void PhotoBackground::Refresh() {
  if (!m_camera) return;
  const size_t index = size_t(m_uActiveBackground);
  Texture* texture = index < m_textures.size() ? m_textures[index].GetTexture() : nullptr;
  // The quad waits for the first texture. If MakeQuad finds no shader, the next Refresh with a
  // texture tries again.
  if (!m_backgroundNode && !(texture && MakeQuad())) return;
  Material& material = *m_backgroundNode->sharedMaterial();
  if (texture) {
    material.setMainTexture(texture);
    material.setVector("_posoffset", m_row.backgrounds[index].rectangle);
  }
  if (m_screenRectangle) material.setVector("_PosOffset", *m_screenRectangle);
  m_backgroundNode->sortingOrder = m_sortingOrder;
}

}  // namespace client
