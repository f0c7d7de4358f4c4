// UISpriteData: one picture of an atlas, in pixels of its texture, y from the top.
#pragma once

#include <string>

#include "platform/base/math.h"
#include "ui/base/IUIScriptDataStruct.h"

namespace client {

class UISpriteData : public IUIScriptDataStruct {
 public:
  std::string name = "Sprite";        // by which its atlas knows it
  std::string spriteName = "sprite";  // only stored
  int32_t x = 0, y = 0, width = 0, height = 0;
  // The edges that keep their size when it is sliced.
  int32_t borderLeft = 0, borderRight = 0, borderTop = 0, borderBottom = 0;
  // Transparent margins that were cut off when it was packed.
  int32_t paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0;

  bool hasBorder() const { return borderLeft || borderRight || borderTop || borderBottom; }
  bool hasPadding() const { return paddingLeft || paddingRight || paddingTop || paddingBottom; }
  // The whole picture, and what lies inside its borders.
  Rect outer() const;
  Rect inner() const;

  void SetRect(int32_t x, int32_t y, int32_t width, int32_t height);
  void SetPadding(int32_t left, int32_t bottom, int32_t right, int32_t top);
  void SetBorder(int32_t left, int32_t bottom, int32_t right, int32_t top);
  void CopyFrom(const UISpriteData* other);
  void CopyBorderFrom(const UISpriteData& other);

  bool UnSerializable(KerrowStream& stream) override;
  UISpriteData* NewEmpty() const override { return new UISpriteData(); }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<UISpriteData>& c);
};

}  // namespace client
