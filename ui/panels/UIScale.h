// UIScale: how large a name or sign above a figure is shown, by how large the world is on the screen.
//
//   label.AddFontInfo(std::make_shared<VrnAttachFontInfo>(VrnAttachFontInfo{.fAbsSize = 1, .fFontSize = 20}));
//   label.UpdateAbsSize(cameraSize);
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/Platform.h"
#include "platform/object/object.h"

namespace client {

// The look at one absolute size.
struct VrnAttachFontInfo {
  float fAbsSize = 0;
  float fFontSize = 0;
  int32_t iFontSize = -1;
  float fDis = 0;       // above what it is attached to
  bool bLinear = true;  // blends into the next record
  bool bShow = true;

  // The look at a size between those of two records.
  static void Lerp(const VrnAttachFontInfo& prev, const VrnAttachFontInfo& next, VrnAttachFontInfo& rslt, float fSize);
  static void describe(ClassOf<VrnAttachFontInfo>& c);
};

class UIScale {
 public:
  // In ascending absolute size.
  void AddFontInfo(std::shared_ptr<VrnAttachFontInfo> info);
  bool RemoveFontInfo(const std::shared_ptr<VrnAttachFontInfo>& info);
  void ClearFontInfo() { m_vFontInfo.clear(); }
  // The look at that size, valid until the next call; none without records.
  const VrnAttachFontInfo* UpdateAbsSize(float fAbsSize);

  // --- What its widget was told by SetTransformInfo, and remembers

  float m_fUIRootScale = 0, m_fUICameraSize = 0, m_fTrueCameraSize = 0;
  float m_fRadius = 2;       // added to the height
  float m_fLastAbsSize = 0;  // the size that came before the widget had started

 private:
  std::vector<std::shared_ptr<VrnAttachFontInfo>> m_vFontInfo;
  VrnAttachFontInfo m_tempInfo;
};

}  // namespace client
