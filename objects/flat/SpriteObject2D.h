// SpriteObject2D: a figure of the 2D game, drawn frame by frame as it looks in one of eight directions. Five are
// painted, from "0" (its back) by its left to "180"; the others are their mirror images.
//
// Its model has a sprite renderer and a node "foot"; each animation is a SpriteResource whose controller has a state
// for each direction. Followers play and turn with it, and those that are sprites lie anchor on anchor.
#pragma once

#include <array>
#include <optional>

#include "objects/flat/AnimationObject2D.h"
#include "objects/flat/SpriteResource.h"

namespace platform {
class Animator;
class SpriteRenderer;
}  // namespace platform

namespace client {

class SpriteObject2D final : public AnimationObject2D {
 public:
  static constexpr std::array<const char*, 8> s_DirNames{"0", "45", "90", "135", "180", "225", "270", "315"};
  static constexpr const char* s_footNodeName = "foot";
  static constexpr int32_t kDrawnDirections = 5;
  // The nearest of the eight.
  static int32_t DirOfAngle(float angle);

  using AnimationObject2D::AnimationObject2D;

  // None until it has its model, or when that has no such node.
  Transform* GetFootTransform() const { return m_footTransform.get(); }
  // By animation and drawn direction; they move that node.
  using FootPoints = std::vector<std::vector<SPRITEFOOTINFO>>;
  void SetFootInfo(std::shared_ptr<const FootPoints> vvData) { m_vvFootData = std::move(vvData); }
  void SetSortingOrders(const std::vector<int32_t>* orders) override;
  bool IsPlaying() const override { return m_isPlaying; }

  // It turns at once, whatever the time.
  void RotateTo(float yaw, float time) override;
  void SetRot(float yaw) override;

  // Animations begin at their start, without a fade.
  void PlayAnimationFade(int32_t id, float fade, bool force, float offset) override;
  void SetAnimTime(float) override {}
  float GetAnimationLifeByAnimID(int32_t) override { return 1; }
  bool HasAnimation(int32_t id) override { return controllerOf(id); }
  int32_t HasAnimationByID(int32_t id) override;
  void AddSkeletonAnimation(int32_t id, int32_t resId, int32_t dependency) override;
  bool QuestAnimationByAnimID(int32_t id) override { return _QuestAnimationByAnimID(id); }

  bool Update(float fTime, float fDTime) override;
  void Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify) override;

 private:
  bool _CheckAnimation() override { return m_animator && m_sRenderer; }
  void _GetAnimation() override;
  bool IsAnimationResource(const Resource& res) const override;
  bool CreateAnimationClip(int32_t id) override;
  void DestroyResource() override;
  void InnerSetAnimationRate(float rate) override;
  void __PlayAnim(int32_t id, float fade, float offset) override;
  void __InnerSetRot() override;
  void __InnerSetEuler() override;
  void onManagerChanged() override;
  void _SetColor() override;
  void showOutlineColor();
  void ChangeOutlineShaderWithoutBouns(SceneObject& node, bool on, const Color& color1, const Color& color2,
                                       float width) override;

  AnimatorOverride* controllerOf(int32_t id) const;
  void ___PlayDirAnim(bool bRestart);
  bool mirrored() const { return m_nDir >= kDrawnDirections; }
  size_t drawnDir() const { return size_t(mirrored() ? 8 - m_nDir : m_nDir); }
  Vec2 anchor(int32_t id, size_t drawn);
  void align();
  void applySortingOrder();

  int32_t m_nDir = 0;
  bool m_isPlaying = false;
  std::optional<Color> m_outlineColor;        // in place of its own
  std::vector<Ref<AnimatorOverride>> m_vrac;  // by animation
  std::shared_ptr<const FootPoints> m_vvFootData;
  std::vector<int32_t> m_vSortingOrder;
  Ref<Animator> m_animator;
  Ref<SpriteRenderer> m_sRenderer;
  Ref<Transform> m_footTransform;
  // As its model has them.
  Vec3 m_footAtRest;
  int32_t m_plainOrder = 0;
  Ref<Shader> m_plainShader;
};

}  // namespace client
