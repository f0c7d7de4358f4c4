// Visibility, colours, shaders and outlines.
#include <algorithm>
#include <utility>

#include "components/GameObjectOption.h"
#include "core/config/GlobalConfig.h"
#include "core/config/ShaderIds.h"
#include "core/math/MathEx.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "graphics/ShaderManager.h"
#include "objects/engine/ObjectWrapper.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"

namespace client {

// --- Whether it is seen

void ObjectWrapper::setShown(bool& flag, bool value) {
  // The flag is a field of the record or of the object itself. An unchanged value ends here, so
  // the category isn't asked again for nothing.
  if (std::exchange(flag, value) == value) return;
  // One that comes is asked at once, or it would be seen for a picture though it is one too many.
  if (m_goo && !m_goo->visible() && !m_bAdmitted && !m_bCategoryHidden) m_bCategoryHidden = AskCategory();
  _Show();
}

void ObjectWrapper::_Show() {
  if (!m_goo) return;
  // Its node goes by the category, too, and is shown again only by who knows that it was hidden. One that is about to
  // be revived still has that of its last owner.
  m_bCategoryHidden |= IsInited() && RenderObjectVisiableMask::IsHidden(ROVMask());
  m_goo->setVisible(IsShow() && !IsShield() && !m_bCarrierHidden && !m_bCategoryHidden);
}

bool ObjectWrapper::IsShowing() const { return m_goo && m_goo->op()._render && m_goo->op()._render->enabled(); }

uint32_t ObjectWrapper::ROVMask() const { return m_goo ? m_goo->op()._ROVMask : 0; }

void ObjectWrapper::setROVMask(uint32_t mask) {
  m_ObjectInfo->m_uROV = mask;
  if (m_goo) m_goo->SetROV(mask);
}

bool ObjectWrapper::AskCategory() {
  // An object that isn't ready counts as having no category, and a category other than 0 proves
  // that m_goo is there for IsRoot.
  const uint32_t category = IsInited() ? ROVMask() : 0;
  const bool counts = category != 0 && m_goo->IsRoot() && IsShow() && !IsShield() && !m_bCarrierHidden;
  // Admit is reached only by an object that counts, so that the others take no place under the
  // limit. Those get the category's plain answer from IsHidden.
  m_bAdmitted = counts && RenderObjectVisiableMask::Admit(category);
  return counts ? !m_bAdmitted : RenderObjectVisiableMask::IsHidden(category);
}

void ObjectWrapper::SetSortingOrder(int32_t order) {
  m_ObjectInfo->m_nSortingOrder = order;
  if (!m_goo) return;
  // Collected before the first change only. A renderer with order 3 that is set to 10 and then to
  // 20 stays noted with 3, which restoreLook gives back.
  if (m_vOrigSortingOrder.empty())
    m_goo->EachNode([&](const GAMEOBJECTOPTIONS& node) {
      if (node._render) m_vOrigSortingOrder.emplace_back(node._render, node._render->sortingOrder);
    });
  m_goo->SetSortingOrder(order);
}

// --- Colour

void ObjectWrapper::SetVecColor(float r, float g, float b) {
  Vec4& color = m_ObjectInfo->m_vColor;
  if (Vec3(color) == Vec3(r, g, b)) return;
  // The fourth part belongs to the alpha, which _SetAlpha writes there.
  color = {r, g, b, color.w};
  colorChanged();
}

void ObjectWrapper::SetVecColorScale(float r, float g, float b, float a) {
  if (Vec3(m_ObjectInfo->m_vColorScale) == Vec3(r, g, b)) return;
  m_ObjectInfo->m_vColorScale = {r, g, b, a};
  colorChanged();
}

void ObjectWrapper::UseDefaultColorScale() {
  m_ObjectInfo->m_vColorScale = {1, 1, 1, 1};
  colorChanged();
}

void ObjectWrapper::ResetColor() {
  m_ObjectInfo->m_vColor = {1, 1, 1, 1};
  colorChanged();
}

void ObjectWrapper::colorChanged() {
  // Before the object is ready only the record changes, and applyRecord colours the node later.
  if (IsInited()) UpdateColor();
}

void ObjectWrapper::_SetColor() {
  if (!m_goo) return;
  // A colour of (1, 0.5, 0) with a scale whose red is 0.5 becomes (0.5, 0.25, 0); the scale's
  // other parts aren't used here.
  m_ObjectInfo->m_vScaledColor = m_ObjectInfo->m_vColor * m_ObjectInfo->m_vColorScale.x;
  if (m_ObjectInfo->IsTinted()) {
    m_goo->SetAllColor(m_ObjectInfo->m_vScaledColor);
    m_bColored = true;
  } else {  // white would cover the model's own colour
    m_goo->ReSetAllColor();
  }
  if (m_ObjectInfo->m_fAlpha != 1) _SetAlpha();  // the colour brought the first one back
}

void ObjectWrapper::UpdateColor() { _SetColor(); }

// Going from 0.5 to 1 puts the first shaders back, then the record's own, which that reset took
// away, writes the alpha and at last resets it on each node. Going to 0.3 only writes it.
void ObjectWrapper::ForceSetAlpha(float alpha) {
  if (MathConsts::NumberEqual(alpha, m_ObjectInfo->m_fAlpha)) return;
  m_ObjectInfo->m_fAlpha = alpha;
  if (alpha >= 1 && m_goo) {  // the shaders that it faded with lack what shines on the solid ones
    m_goo->ResetToOriginShaders();
    _SetShader();
  }
  _SetAlpha();
  if (alpha >= 1 && m_goo) m_goo->EachNode([](GAMEOBJECTOPTIONS& node) { node.ResetAlpha(); });
}

void ObjectWrapper::_SetAlpha() {
  // Until the object is ready the value waits in the record; applyRecord calls this if it isn't 1.
  if (!IsInited() || !m_goo) return;
  m_ObjectInfo->m_vColor.w = m_ObjectInfo->m_fAlpha;
  m_goo->SetAlphaWithShader(m_ObjectInfo->m_fAlpha);
  m_bColored = true;
}

void ObjectWrapper::SetFlashLevel(float level) {
  if (IsInited() && m_goo) m_goo->SetFlashLevel(level);
}

bool ObjectWrapper::GetCastGray() const { return m_goo && m_goo->_bGray; }
void ObjectWrapper::SetCastGray(bool gray) {
  if (m_goo) m_goo->SetGray(gray);
}

bool ObjectWrapper::GetCastDistortion() const { return m_goo && m_goo->_bDistortion; }
void ObjectWrapper::SetCastDistortion(bool distortion) {
  if (m_goo) m_goo->_bDistortion = distortion;
}

// --- Shaders and materials

void ObjectWrapper::_SetShader() {
  if (m_ObjectInfo->m_uShaderID == 0 || !m_goo) return;
  // An id that ShaderManager has no shader for leaves the node as it is.
  if (Shader* shader = ShaderManager::Inst()->GetShader(m_ObjectInfo->m_uShaderID)) m_goo->SetAllShader(shader);
}

bool ObjectWrapper::SetMaterialProperty(std::string_view node, std::string_view property, float x, float y, float z,
                                        float w) {
  if (m_goo) m_goo->SetMatPropertyVec(node, property, {x, y, z, w});
  // True says only that there is a node, not that the property was found.
  return bool(m_goo);
}

int32_t ObjectWrapper::GetVertexNum() const { return m_goo ? m_goo->GetVertexNum() : 0; }
int32_t ObjectWrapper::GetFaceNum() const { return m_goo ? m_goo->GetTriangleNum() : 0; }

// --- The outline

void ObjectWrapper::SetCastOutline(bool on, const Color& color1, const Color& color2, float width) {
  // While an outline is on, other colours or another width change nothing; it has to be switched
  // off first.
  if (!m_goo || on == m_goo->_bOutline) return;
  m_goo->ChangeOwnLook([&] {
    // An equipped figure is outlined on its MergerEquip node alone if it has one; otherwise the
    // tree is walked from the top.
    if (const Transform* merged = m_ObjectInfo->m_bEquiped ? m_Object->transform().find("MergerEquip") : nullptr)
      setOutline(merged->object(), on, color1, color2, width);
    else
      ChangeOutlineShaderWithoutBouns(*m_Object, on, color1, color2, width);
  });
  m_goo->_bOutline = on;
  if (m_ObjectInfo->m_fAlpha != 1) _SetAlpha();  // the shader from before may be a solid one
}

void ObjectWrapper::ChangeOutlineShaderWithoutBouns(SceneObject& node, bool on, const Color& color1,
                                                    const Color& color2, float width) {
  // What hangs on a bone isn't the figure. Its own mesh may be named like one.
  const bool bone = std::ranges::any_of(m_arrBone, [&](const Ref<SceneObject>& one) { return one == &node; });
  // A bone without a renderer is left out with all that is below it. One with a renderer gets the
  // outline itself, but the walk stops there too.
  if (bone && !node.get<Renderer>()) return;
  setOutline(node, on, color1, color2, width);
  if (bone) return;
  for (const Transform* child : node.transform().children())
    ChangeOutlineShaderWithoutBouns(child->object(), on, color1, color2, width);
}

void ObjectWrapper::setOutline(SceneObject& node, bool on, const Color& color1, const Color& color2, float width) {
  Renderer* renderer = node.get<Renderer>();
  if (!renderer || !renderer->sharedMaterial()) return;
  const auto before = std::ranges::find_if(m_vObjectShaderId, [&](const auto& one) { return one.first == renderer; });
  if (!on) {
    // A renderer that never got an outline has no entry, and keeps its shader.
    if (before == m_vObjectShaderId.end()) return;
    // The old shader may have ended meanwhile; the entry goes in either case.
    if (before->second) renderer->material()->setShader(before->second.get());
    m_vObjectShaderId.erase(before);
    return;
  }
  ShaderManager& shaders = *ShaderManager::Inst();
  Shader& plain = renderer->sharedMaterial()->shader();
  const int32_t id = shaders.GetShaderIdByName(plain.name());
  // An unknown name gives -1, and 0 stands for no outline shader; both leave the renderer
  // untouched and without an entry.
  const int32_t outlineId = id == -1 ? 0 : ShaderIds::DisplayShader2OutlineShader(id);
  Shader* outline = outlineId == 0 ? nullptr : shaders.GetShader(outlineId);
  if (!outline) return;
  // An entry that is there is kept, since the shader read above may by now be the outline's own.
  if (before == m_vObjectShaderId.end()) m_vObjectShaderId.emplace_back(renderer, &plain);
  Material& material = *renderer->material();
  material.setShader(outline);
  material.setVector("_OutLineColor1", Vec4(color1));
  material.setVector("_OutLineColor2", Vec4(color2));
  material.setFloat("_OutLineWidth", width);
}

// --- For the next owner

void ObjectWrapper::restoreLook() {
  m_bCarrierHidden = m_bCategoryHidden = m_bAdmitted = false;
  if (!m_goo) return;
  // Comes before the list is cleared, because it takes the old shaders from there.
  SetCastOutline(false, {}, {}, 0);
  m_vObjectShaderId.clear();
  m_goo->ResetToOriginShaders();
  if (std::exchange(m_bColored, false)) m_goo->ReSetAllColor();
  if (m_goo->_bGray) m_goo->SetGray(false);
  m_goo->_bDistortion = false;
  // The 0 goes to the node's option first and each renderer's own order is written after it; the
  // other way round the 0 would undo them.
  if (!m_vOrigSortingOrder.empty()) m_goo->SetSortingOrder(0);
  for (const auto& [renderer, order] : m_vOrigSortingOrder)
    if (renderer) renderer->sortingOrder = order;
  m_vOrigSortingOrder.clear();
}

// A node that still shows the shared material was never changed, and needs no copy of it now.
void ObjectWrapper::SetReviveMatProperty() {
  if (!m_goo) return;
  static const int color = propertyId(GlobalConfig::s_COLOR), flash = propertyId(GlobalConfig::s_FlashLevel);
  m_goo->EachNode([](GAMEOBJECTOPTIONS& node) {
    const Material* material = node._shareMtrl();
    if (!material) return;
    // A material that lacks the property is passed over before its value is read.
    if (material->hasProperty(color) && material->getVector(color) != node._originColor) node.ResetColor();
    if (material->hasProperty(flash) && material->getFloat(flash) != 0) node.SetFlashLevel(0);
  });
}

}  // namespace client
