/*
 * Draws a figure by driving an animator that sits beside its sprite renderer: the animation's id
 * picks the controller, the yaw picks one of its eight states. _GetAnimation has to find the
 * renderer and CreateAnimationClip has to fill m_vrac before __PlayAnim can show anything. Both a
 * new animation and a turn end in ___PlayDirAnim, which works from the shared m_animIdx and
 * m_nDir. Followers are told of either before the figure shows it itself, and Update keeps them in
 * time with their leader.
 */
#include "objects/flat/SpriteObject2D.h"

#include <cmath>
#include <utility>

#include "components/GAMEOBJECTOPTIONS.h"
#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "core/config/RenderConfig.h"
#include "core/config/ShaderIds.h"
#include "core/math/MathEx.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/registry/registry.h"

namespace client {

// What a list doesn't have is (0, 0).
template <class Point>
static Vec2 pointAt(const std::vector<Point>& points, size_t drawn) {
  return drawn < points.size() ? Vec2(points[drawn].x, points[drawn].y) : Vec2();
}

// --- Its model and its animations

// Files hold no animators: it gets one beside its renderer.
void SpriteObject2D::_GetAnimation() {
  if (!m_Object) return;
  m_footTransform = m_Object->transform().find(s_footNodeName);
  if (m_footTransform) m_footAtRest = m_footTransform->localPosition();
  m_sRenderer = m_Object->getInChildren<SpriteRenderer>(true);
  // Without a renderer _CheckAnimation fails, so nothing plays. That is reported only for a model
  // that has an AnimationPlayer.
  if (!m_sRenderer) {
    if (m_Object->getInChildren<AnimationPlayer>(true))
      LDebug::Error("Sprite System.Object can not find sprite renderer!");
    return;
  }
  m_animator = &m_sRenderer->object().findOrAdd<Animator>();
  // A rate set before the model came was only stored; here it reaches the animator.
  m_animator->speed = m_fAnimationRate;
  m_plainOrder = m_sRenderer->sortingOrder;
  m_bAnimInited = true;
}

AnimatorOverride* SpriteObject2D::controllerOf(int32_t id) const {
  // The cast turns a negative id into a huge number (-1 becomes 4294967295), so one comparison
  // refuses ids at both ends.
  return uint32_t(id) < m_vrac.size() ? m_vrac[size_t(id)].get() : nullptr;
}

int32_t SpriteObject2D::HasAnimationByID(int32_t id) {
  // 2 means that the controller is ready, 1 that only the resource is there, 0 that there is
  // neither.
  return controllerOf(id) ? 2 : clip(id) && clip(id)->resource ? 1 : 0;
}

void SpriteObject2D::AddSkeletonAnimation(int32_t id, int32_t resId, int32_t dependency) {
  if (controllerOf(id)) return LDebug::Error("不能反复添加px动画资源");
  AnimationObject2D::AddSkeletonAnimation(id, resId, dependency);
}

bool SpriteObject2D::IsAnimationResource(const Resource& res) const {
  return dynamic_cast<const SpriteResource*>(&res);
}

bool SpriteObject2D::CreateAnimationClip(int32_t id) {
  const Clip* one = clip(id);
  if (!controllerOf(id) && one && one->resource && one->resource->IsLoaded()) {
    // Ids are used as indices, so gaps stay null: a first id of 5 makes six places, of which 0 to
    // 4 are empty.
    if (size_t(id) >= m_vrac.size()) m_vrac.resize(size_t(id) + 1);
    m_vrac[size_t(id)] = InstanceAs<AnimatorOverride>(one->resource->InstantiateGameObjectAndCombine(0));
  }
  return controllerOf(id);
}

void SpriteObject2D::DestroyResource() {
  // Each controller goes back to the resource it came from. That resource is found through the
  // clip, so this runs before the base class cleans up.
  for (int32_t id = 0; size_t(id) < m_vrac.size(); ++id)
    if (controllerOf(id) && clip(id)) clip(id)->resource->DestroyGameObject(m_vrac[size_t(id)]);
  m_vrac.clear();
  AnimationObject::DestroyResource();
}

// --- Playing

void SpriteObject2D::PlayAnimationFade(int32_t id, float fade, bool force, float offset) {
  eachFollower([&](AnimationObject2D& follower) { follower.PlayAnimationFade(id, fade, force, offset); });
  AnimationObject::PlayAnimationFade(id, fade, force, offset);
}

void SpriteObject2D::__PlayAnim(int32_t id, float, float) {
  if (!_CheckAnimation() || !controllerOf(id)) return;
  // The id is set before ___PlayDirAnim because align() reads it, and the controller before it
  // because the states played are the controller's.
  m_animIdx = id;
  m_isPlaying = true;
  m_animator->setController(controllerOf(id));
  ___PlayDirAnim(true);
  // They were told first, when its own anchors may not have been known.
  eachFollower([](AnimationObject2D& follower) {
    if (auto* sprite = dynamic_cast<SpriteObject2D*>(&follower)) sprite->align();
  });
  __NotityAnimStart(id);
}

void SpriteObject2D::InnerSetAnimationRate(float rate) {
  m_fAnimationRate = rate;
  if (m_animator) m_animator->speed = rate;
}

bool SpriteObject2D::Update(float fTime, float fDTime) {
  const bool awake = AnimationObject2D::Update(fTime, fDTime);
  if (m_animIdx <= 0 || !_CheckAnimation() || !m_animator->object().activeInHierarchy()) return awake;
  // It begins anew, with its back, when its node comes back.
  if (m_animator->now().state != s_DirNames[size_t(m_nDir)]) ___PlayDirAnim(true);
  const auto* leader = dynamic_cast<const SpriteObject2D*>(GetManager());
  // A follower keeps its leader's time only while both play the same animation; otherwise it runs
  // at its own rate.
  const bool inStep = leader && leader->m_animator && leader->m_animIdx == m_animIdx;
  m_animator->speed = inStep ? leader->m_animator->speed : m_fAnimationRate;
  if (!inStep) return awake;
  const float at = leader->m_animator->now().at;
  // Small differences are left alone so that it doesn't seek in every frame: with the leader at
  // 0.50, a follower at 0.495 stays and one at 0.48 jumps to 0.50.
  if (std::abs(at - m_animator->now().at) > 0.01f) m_animator->play(s_DirNames[size_t(m_nDir)], -1, at);
  return awake;
}

// --- Directions

int32_t SpriteObject2D::DirOfAngle(float angle) {
  // The remainder is taken before the cast so that a huge angle still fits an integer; an infinite
  // one or NaN counts as 0.
  const auto degrees = std::isfinite(angle) ? int32_t(std::fmod(angle, 360.f)) : 0;
  // Adding 22 rounds to the nearest step of 45, and adding 360 keeps the sum positive, as the
  // remainder may be negative. 30 gives 412 / 45 = 9, which is direction 1 ("45"); -30 gives 352 /
  // 45 = 7 ("315").
  return (degrees + 360 + 22) / 45 % 8;
}

void SpriteObject2D::RotateTo(float yaw, float time) {
  if (MathConsts::NumberEqual(yaw, GetRotate())) return;
  // The base class is named on purpose: this class's SetRot calls RotateTo, and the two would call
  // each other without end.
  ObjectWrapper::SetRot(yaw);
}

void SpriteObject2D::SetRot(float yaw) { RotateTo(yaw, 0); }

void SpriteObject2D::__InnerSetRot() {
  if (!readyTransform()) return;
  m_nDir = DirOfAngle(nodeTurn().y);
  eachFollower([&](AnimationObject2D& follower) { follower.RotateTo(nodeTurn().y, 0); });
  // A running animation only changes its state. With none yet, and m_uLastQuestAnim at 0, the turn
  // starts the default animation.
  if (m_animIdx > 0)
    ___PlayDirAnim(false);
  else if (m_uLastQuestAnim == 0)
    PlayAnimationFade(m_DefaultAnim, 0, true, 0);
}

// A story may have turned its node.
void SpriteObject2D::__InnerSetEuler() {
  // The direction is shown by the choice of state, so the node itself has to stay unturned.
  if (Transform* node = readyTransform()) node->setLocalEuler({});
  __InnerSetRot();
}

void SpriteObject2D::___PlayDirAnim(bool bRestart) {
  if (!_CheckAnimation()) return;
  // Directions 5 to 7 flip the pictures of 3 to 1: for 6 ("270"), drawnDir() is 8 - 6 = 2 ("90").
  // Anchor and sorting order go by the direction too, and so are renewed below.
  m_sRenderer->flipX = mirrored();
  m_animator->play(s_DirNames[size_t(m_nDir)], -1, bRestart ? std::optional(0.f) : std::nullopt);
  align();
  applySortingOrder();
}

Vec2 SpriteObject2D::anchor(int32_t id, size_t drawn) {
  const Clip* one = clip(id);
  // The cast relies on IsAnimationResource, which accepts nothing but a SpriteResource.
  return one && one->resource ? pointAt(static_cast<SpriteResource&>(*one->resource).GetExInfo(), drawn) : Vec2();
}

// The anchors tell where it is on its leader, not on the map.
void SpriteObject2D::onManagerChanged() {
  if (!GetManager()) SetPos({});
  align();
}

void SpriteObject2D::align() {
  // Ids of 0 or less mean that nothing has been played, so there is no anchor to go by.
  if (m_animIdx <= 0) return;
  const Vec2 own = anchor(m_animIdx, drawnDir()), sign(mirrored() ? -1 : 1, 1);
  if (auto* leader = dynamic_cast<SpriteObject2D*>(GetManager())) {
    // Both anchors are those of this figure's animation and direction. With its own at (0.5, 1)
    // and the leader's at (0.25, 0.75) it is put at (0.25, 0.25), or at (-0.25, 0.25) when
    // mirrored.
    const Vec2 at = sign * (own - leader->anchor(m_animIdx, drawnDir()));
    SetPosXY(at.x, at.y);
  } else if (m_vvFootData && m_footTransform) {
    const auto id = size_t(m_animIdx);
    // An animation or direction without a foot point counts as (0, 0), which leaves the anchor
    // alone to place the node.
    const Vec2 foot = id < m_vvFootData->size() ? pointAt((*m_vvFootData)[id], drawnDir()) : Vec2();
    // Both are units already; foot points are made for this second division.
    m_footTransform->setLocalPosition({sign * (own - foot) / RenderConfig::WidthPixel, 0});
  }
}

void SpriteObject2D::SetSortingOrders(const std::vector<int32_t>* orders) {
  m_vSortingOrder = orders ? *orders : std::vector<int32_t>();
  applySortingOrder();
}

void SpriteObject2D::applySortingOrder() {
  if (!m_sRenderer) return;
  // The list comes first, if it reaches this direction; five entries cover all that are drawn.
  // Next comes the record's order, for a figure with a leader and only if it isn't 0, and last the
  // model's own.
  const int32_t told = GetManager() ? m_ObjectInfo->m_nSortingOrder : 0, own = told != 0 ? told : m_plainOrder;
  m_sRenderer->sortingOrder = drawnDir() < m_vSortingOrder.size() ? m_vSortingOrder[drawnDir()] : own;
}

// --- Its look

void SpriteObject2D::ChangeOutlineShaderWithoutBouns(SceneObject&, bool on, const Color& color1, const Color& color2,
                                                     float width) {
  if (!m_sRenderer || !m_sRenderer->sharedMaterial()) return;
  if (!on) {
    // The colour has to go before UpdateColor(), as _SetColor shows the outline's for as long as
    // there is one.
    m_outlineColor.reset();
    if (m_plainShader) m_sRenderer->material()->setShader(m_plainShader.get());
    return UpdateColor();  // which gave way to the outline's
  }
  ShaderManager& shaders = *ShaderManager::Inst();
  Shader& plain = m_sRenderer->sharedMaterial()->shader();
  const int32_t outlineId = ShaderIds::SpriteShader2OutlineShader(shaders.GetShaderIdByName(plain.name()));
  Shader* outline = outlineId != 0 ? shaders.GetShader(outlineId) : nullptr;
  // A shader without a counterpart for outlines leaves the figure as it was, with no outline
  // colour noted.
  if (!outline) return;
  m_plainShader = &plain;
  Material& material = *m_sRenderer->material();
  material.setShader(outline);
  m_outlineColor = color1;
  showOutlineColor();
  material.setVector("_OutLineColor", Vec4(color2));
  material.setFloat("_Thickness", width);
}

void SpriteObject2D::showOutlineColor() {
  // The outline fades with the figure: an alpha of 0.8 on a figure at 0.5 gives 0.4.
  // m_outlineColor must be set here, which both callers see to.
  const Vec4 color(Vec3(Vec4(*m_outlineColor)), m_outlineColor->a * m_ObjectInfo->m_fAlpha);
  m_goo->EachNode([&](GAMEOBJECTOPTIONS& node) {
    if (node._render == m_sRenderer) node.SetProperty(RenderConfig::s_nColorId, color);
  });
}

void SpriteObject2D::_SetColor() {
  // The base class colours first; the outline's colour then replaces that of the sprite's
  // renderer.
  AnimationObject2D::_SetColor();
  if (m_outlineColor) showOutlineColor();
}

void SpriteObject2D::Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) {
  AnimationObject2D::Revive(handle, info, std::move(notify));
  // The model's parts are kept for the next use, while what the last user set on them is taken
  // back.
  m_isPlaying = false;
  m_outlineColor.reset();
  m_vvFootData = nullptr;
  m_vSortingOrder.clear();
  // Update may have left the leader's speed on the animator; this puts back its own.
  InnerSetAnimationRate(m_fAnimationRate);
  if (m_footTransform) m_footTransform->setLocalPosition(m_footAtRest);
  if (m_sRenderer) m_sRenderer->sortingOrder = m_plainOrder;
}

}  // namespace client
