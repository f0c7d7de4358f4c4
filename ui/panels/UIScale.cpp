/*
 * Chooses the font settings for a given size from a list of entries, blending two neighbours where
 * the lower one is linear. The list is searched in the order of adding and is not sorted here, so
 * entries must be added by rising fAbsSize.
 */
#include "ui/panels/UIScale.h"

#include <algorithm>

#include "core/Classes.h"

namespace client {

void VrnAttachFontInfo::Lerp(const VrnAttachFontInfo& prev, const VrnAttachFontInfo& next, VrnAttachFontInfo& rslt,
                             float fSize) {
  // Sizes 10 and 20 with 15 asked give t = 0.5, so fonts of 24 and 32 blend to 28. The two sizes
  // must differ, or this divides by zero.
  const float t = (fSize - prev.fAbsSize) / (next.fAbsSize - prev.fAbsSize);
  rslt.fAbsSize = fSize;
  rslt.fFontSize = prev.fFontSize + t * (next.fFontSize - prev.fFontSize);
  rslt.fDis = prev.fDis + t * (next.fDis - prev.fDis);
  rslt.bShow = prev.bShow;
  rslt.iFontSize = prev.iFontSize;
}

void VrnAttachFontInfo::describe(ClassOf<VrnAttachFontInfo>& c) {
  c.name("VrnAttachFontInfo").fn("new", +[] { return std::make_shared<VrnAttachFontInfo>(); });
  FOR_SCRIPTS(fAbsSize, fFontSize, iFontSize, fDis, bLinear, bShow, Lerp);
}

void UIScale::AddFontInfo(std::shared_ptr<VrnAttachFontInfo> info) {
  // Null is dropped here because UpdateAbsSize dereferences the entries unchecked.
  if (info) m_vFontInfo.push_back(std::move(info));
}

bool UIScale::RemoveFontInfo(const std::shared_ptr<VrnAttachFontInfo>& info) {
  // Compares pointers, so an equal copy is not found; of an entry added twice, one stays.
  const auto at = std::ranges::find(m_vFontInfo, info);
  if (at == m_vFontInfo.end()) return false;
  m_vFontInfo.erase(at);
  return true;
}

// A blended result lives in m_tempInfo and is overwritten by the next call that blends.
const VrnAttachFontInfo* UIScale::UpdateAbsSize(float fAbsSize) {
  if (m_vFontInfo.empty()) return nullptr;
  if (fAbsSize >= m_vFontInfo.back()->fAbsSize) return m_vFontInfo.back().get();
  if (fAbsSize <= m_vFontInfo.front()->fAbsSize) return m_vFontInfo.front().get();
  for (size_t i = 0; i + 1 < m_vFontInfo.size(); ++i) {
    const VrnAttachFontInfo &prev = *m_vFontInfo[i], &next = *m_vFontInfo[i + 1];
    // Past this line prev lies strictly below the size, so Lerp's divisor is not zero.
    if (!(fAbsSize <= next.fAbsSize)) continue;
    if (!prev.bLinear) return &prev;
    VrnAttachFontInfo::Lerp(prev, next, m_tempInfo, fAbsSize);
    return &m_tempInfo;
  }
  // Reached by a NaN size, which fails all the comparisons above.
  return nullptr;
}

}  // namespace client
