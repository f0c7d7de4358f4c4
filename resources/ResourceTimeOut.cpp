/*
 * Gives the held resource one slice of parsing per OnInterval, until PopRes empties the slot for
 * the next one.
 */
#include "resources/ResourceTimeOut.h"

#include <utility>

#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"

namespace client {

void ResourceTimeOut::OnInterval() {
  if (!m_res) return LDebug::Error("ResourceTimeOut OnInterval m_res is null");
  m_bEnd = true;  // also when that throws
  // At 30 fps and level 2 a slice is 1/30 / 10 * 2, about 6.7 ms.
  m_bEnd = m_res->LoadCustomByTimeOut(GF::Timer(), s_TimeOut / 10 * GlobalConfig::s_TimeOutLevel);
}

ResourcePtr ResourceTimeOut::PopRes() {
  if (m_res && !m_bEnd) LDebug::Warning("资源没有px加载完就被弹出了");
  m_bEnd = false;
  return std::exchange(m_res, nullptr);
}

}  // namespace client
