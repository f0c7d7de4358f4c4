// Beams between two points: jagged bolts and smoother links, up to ten at once. Whoever shows one moves its two ends.
//
// The mesh stays the same, a strip a beam; the shader places it by the direction and the numbers that change now and
// then. Settings are lists with an entry a beam; missing entries count as 0.
#pragma once

#include <array>
#include <vector>

#include "components/behaviours/EffectMaterilBehaviour.h"
#include "core/config/Enumerations.h"

namespace client {

class LinkStrips : public EffectMaterilBehaviour {
 public:
  static constexpr int32_t S_MAX_LINK_NUM = 10;

  Vec3 srcPos, destPos;  // in the world

  std::vector<int32_t> segementNum;  // its length is the number of beams
  std::vector<float> uvSpeed;
  // From and to: chosen anew every randomInterval seconds.
  std::vector<Vec2> randomCenterPos, randomWidth;
  std::vector<Vec2> randomRotate;  // degrees about the beam
  float randomInterval = 0.03f;

  void onEnabled() override;
  void onUpdate() override;
  void onDisabled() override;
  void onDestroyed() override;
  static void describe(ClassOf<LinkStrips>& c);

 protected:
  virtual int32_t mostSegments() const = 0;
  virtual bool needsNormals() const { return false; }
  // Chooses the numbers of each beam and gives them to the material.
  virtual void randomize(Material& m) = 0;

  int32_t linkNum() const;
  template <class T>
  static T at(const std::vector<T>& list, int32_t i) {
    return size_t(i) < list.size() ? list[size_t(i)] : T(0);
  }
  static float chosen(const std::vector<Vec2>& ranges, int32_t i);
  // Segments, speed, and two numbers that differ.
  Vec4 lineInfo(int32_t i, float third, float fourth) const {
    return {at(segementNum, i), at(uvSpeed, i), third, fourth};
  }
  static void give(Material& m, const char* property, const std::vector<Vec4>& values);

 private:
  void InitMeshStream();
  void UpdateDirection();
  void GetRandomValue(double now);
  void Roll();

  std::array<float, S_MAX_LINK_NUM> m_rolls{};  // degrees about the way between the ends
  Ref<Material> m_meshMateril;
  Vec3 m_preSrcPos, m_preDestPos, m_directVec;
  double m_preUpdateTime = 0, m_preRandomHeightTime = 0;
};

class LightingBoltBehaviour final : public LinkStrips {
 public:
  std::vector<float> height, randomY, randomXZ;  // of the arch, and how far its points jump

  int32_t GetTrueType() const override { return eOutterBehaviour::eLightingBoltBehaviour; }
  static void describe(ClassOf<LightingBoltBehaviour>& c);

 protected:
  int32_t mostSegments() const override { return 20; }
  bool needsNormals() const override { return true; }
  void randomize(Material& m) override;
};

class LinkTargetBehaviour final : public LinkStrips {
 public:
  std::vector<Vec2> randomHeight;

  int32_t GetTrueType() const override { return eOutterBehaviour::eLinkTargetBehaviour; }
  static void describe(ClassOf<LinkTargetBehaviour>& c);

 protected:
  int32_t mostSegments() const override { return 30; }
  void randomize(Material& m) override;
};

}  // namespace client
