// Image3DFloatStringEffect: one floating number: a row of sprites around a point of the world, which a clip moves,
// scales and tints. It stays where it began, whatever its figure does.
#pragma once

#include <array>
#include <string_view>

#include "objects/floating/Image3D.h"

namespace client {

struct AnimationClipData;

class Image3DFloatStringEffect {
 public:
  static constexpr float s_maxPlayTime = 5;
  // What a clip's curves may change: the position in units of the world, the scale, the colour.
  static constexpr std::array<std::string_view, 10> s_PropNames = {
      "m_LocalPosition.x", "m_LocalPosition.y", "m_LocalPosition.z", "m_LocalScale.x",    "m_LocalScale.y",
      "m_LocalScale.z",    "material._Color.r", "material._Color.g", "material._Color.b", "material._Color.a"};

  // Begins anew, without sprites. Its time runs from its first Update.
  void Play(std::shared_ptr<const AnimationClipData> clip, Vec3 anchor,
            eImage3DAlign align = eImage3DAlign::eAlign_Center);
  void AddImage(const AtlasInfo& sprite) { mContainer.AddToRow(sprite); }
  // With the time at which the frame began, in full precision: the game may run for weeks.
  void Update(double fTime);
  bool IsFinished() const { return m_isFinished; }

  Vec3 WorldPosition() const { return m_TargetPos + Vec3(m_values[0], m_values[1], m_values[2]); }
  // Adds its row, if it is before the camera; it shakes with the camera.
  void CollectAllData(Image3DBatches& batches) const;

 protected:
  double m_startTime = -1;

 private:
  std::shared_ptr<const AnimationClipData> m_ClipData;
  std::vector<size_t> m_propIndexList;  // for each curve, its place in s_PropNames
  Image3DContainer mContainer;
  std::array<float, s_PropNames.size()> m_values{};
  Vec3 m_TargetPos{};
  bool m_isFinished = true;
};

// The same with a row that begins at the point. It takes a clip that outlasts s_maxPlayTime for an error.
class Image3DEffect : private Image3DFloatStringEffect {
  using Base = Image3DFloatStringEffect;

 public:
  void Play(std::shared_ptr<const AnimationClipData> clip, Vec3 anchor) {
    Base::Play(std::move(clip), anchor, eImage3DAlign::eAlign_Left);
  }
  void Update(double fTime);
  using Base::AddImage, Base::CollectAllData, Base::IsFinished, Base::WorldPosition;
};

}  // namespace client
