// MyUIAnimationGroup: the named animations of a view. Each plays states of animators, and lists the properties whose
// curves the scripts may reshape first (CurveShaping.h).
//
//   group.SetUIAnimScaleData("gain", "grow", "bar", "m_LocalScale.x", {.valFrom = 0.2f, .valTo = 0.9f, .isFixTime = true});
//   group.PlayUIAnim("gain");
//
// A name that nothing has ends an operation quietly.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Enum.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/tweens/CurveShaping.h"

namespace platform {
class AnimationClip;
class Animator;
class AnimatorOverride;
}  // namespace platform

namespace client {

// As authored; extended by sections; stretched as a whole.
CLIENT_ENUM(eMyUIAnimType, eFix, ePartExtend, eAllScale);

// One animated property.
struct MyUIAnimationItemStruct {
  std::string path, typeName, propertyName;  // as a clip names it
  eMyUIAnimType curType = eMyUIAnimType::eFix;
  MyUIAnimationItemScaleData scaleData;
  MyAnimationItemPartExtendData partExtendData;
  Curve curves;       // as authored
  Curve targetCurve;  // as last reshaped

  const Curve& GetTargetCurve() const { return curType == eMyUIAnimType::eFix ? curves : targetCurve; }
  static void describe(ClassOf<MyUIAnimationItemStruct>& c);
};

// One state of one animator.
class MyUIAnimationStruct {
 public:
  Ref<Animator> animator;
  std::string clipName;  // of the state
  std::vector<MyUIAnimationItemStruct> items;

  void Play() const;
  // Keeps the data for the item's curve, and reshapes.
  void SetItemScaleData(std::string_view path, std::string_view propertyName, const MyUIAnimationItemScaleData& data);
  void SetItemExtendData(std::string_view path, std::string_view propertyName,
                         const MyAnimationItemPartExtendData& data);
  // Reshapes the items' curves. From then on this animator plays the state with them in place of its clip's own.
  void RefreshAnimatorCurves();
  void Release();  // ends what that has made
  static void describe(ClassOf<MyUIAnimationStruct>& c);

 private:
  template <class Data>
  void set(std::string_view path, std::string_view propertyName, Data MyUIAnimationItemStruct::* field,
           const Data& data);
  void reshape();
  void takeOverState();
  Ref<AnimatorOverride> overrideControl;
  Ref<AnimationClip> authoredClip, clip;
};

struct MyUIAnimation {
  std::string animationName;
  std::vector<std::shared_ptr<MyUIAnimationStruct>> m_animator;

  void Play() const;
  void SetItemScaleData(std::string_view clipName, std::string_view path, std::string_view propertyName,
                        const MyUIAnimationItemScaleData& data) const;
  void SetItemExtendData(std::string_view clipName, std::string_view path, std::string_view propertyName,
                         const MyAnimationItemPartExtendData& data) const;
  static void describe(ClassOf<MyUIAnimation>& c);
};

class MyUIAnimationGroup : public StreamDataBehaviour {
 public:
  std::vector<std::shared_ptr<MyUIAnimation>> m_animations;

  void PlayUIAnim(std::string_view animationName) const;
  void SetUIAnimScaleData(std::string_view animationName, std::string_view clipName, std::string_view path,
                          std::string_view propertyName, const MyUIAnimationItemScaleData& data);
  void SetUIAnimExtendData(std::string_view animationName, std::string_view clipName, std::string_view path,
                           std::string_view propertyName, const MyAnimationItemPartExtendData& data);

  void onDestroyed() override;
  static void describe(ClassOf<MyUIAnimationGroup>& c);
};

}  // namespace client
