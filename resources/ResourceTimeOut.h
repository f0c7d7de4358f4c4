// ResourceTimeOut: parses one resource in slices, a few milliseconds of each frame.
#pragma once

#include <string>

#include "resources/Resource.h"

namespace client {

class ResourceTimeOut {
 public:
  ResourceTimeOut(int32_t fps, std::string strName) : s_TimeOut(1.f / float(fps)), m_strDebugName(std::move(strName)) {}
  const std::string& DebugName() const { return m_strDebugName; }

  bool IsFree() const { return !m_res; }
  void StartResourceLoad(ResourcePtr res) { m_res = std::move(res); }
  // Parses a little; afterwards IsLoaded() tells whether that was all.
  void OnInterval();
  bool IsLoaded() const { return m_res && m_bEnd; }
  // Takes the resource out.
  ResourcePtr PopRes();

 private:
  const float s_TimeOut;  // the length of a frame
  const std::string m_strDebugName;
  ResourcePtr m_res;
  bool m_bEnd = false;
};

}  // namespace client
