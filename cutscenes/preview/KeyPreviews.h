// What the keys of one type show at any time of a preview. Those of places, turns and sizes show nothing: the editor
// moves the objects itself.
#pragma once

#include <array>
#include <span>

#include "cutscenes/keys/CutSceneMount.h"

namespace client {

class BaseItemPreview;

CLIENT_ENUM(eCutScenePreviewKeyType, ePosKeyPreview = 1, eRotKeyPreview, eScaKeyPreview, eAnimKeyPreview = 5,
            eEquKeyPreview);

class KeyPreview {
 public:
  KeyPreview(BaseItemPreview& item, eCutScenePreviewKeyType type) : PreviewKeyType(type), m_item(item) {}
  virtual ~KeyPreview() = default;

  const eCutScenePreviewKeyType PreviewKeyType;
  // After its keys or its display have changed.
  virtual void AnalyseKeyData() {}
  virtual void MainpulateKey(float currentTime) {}
  virtual void DestroyData() {}

  // How many of these ascending times have come.
  static size_t FindKeyTimeLoc(std::span<const float> times, float t);

 protected:
  BaseItemPreview& m_item;
};

// Holds the role, and its mount, in the pose of that time.
class AnimKeyPreview final : public KeyPreview {
 public:
  explicit AnimKeyPreview(BaseItemPreview& item);
  void AnalyseKeyData() override;
  void MainpulateKey(float currentTime) override;
  void DestroyData() override { m_mount.UnRide(); }
  void SetHorseActive(bool isActive) const;

 private:
  std::vector<float> animKeyTime;
  std::vector<CutSceneAnimKey> animKeyData;  // each with what goes on from those before it
  CutSceneMount m_mount;
  bool isPlayingDefault = false;
};

// Knows all that the role wears between any two keys, and changes what differs.
class EquipKeyPreview final : public KeyPreview {
 public:
  explicit EquipKeyPreview(BaseItemPreview& item) : KeyPreview(item, eCutScenePreviewKeyType::eEquKeyPreview) {}
  void AnalyseKeyData() override;
  void MainpulateKey(float currentTime) override;
  void DestroyData() override;

 private:
  struct Section {
    std::vector<int32_t> changePartID;              // from ePart_body on
    std::vector<int32_t> attachDisID;               // by bone
    std::vector<std::vector<int32_t>> attachResID;  // by bone
    void apply(const CutSceneEquipKeyData& entry);
  };
  void show(DisplayObjectVx& display, size_t section);

  std::vector<float> subSection;    // the keys' times
  std::vector<Section> m_sections;  // the first is what the display begins with
  size_t preTimePos = 0;            // the one that is shown
};

}  // namespace client
