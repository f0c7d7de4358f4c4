// LightmapInfo: which baked light texture a renderer uses, and which part of it, as object files hold it.
#pragma once

#include "core/LeakTracker.h"
#include "core/streams/KerrowStream.h"

namespace client {

struct LightmapInfo : LeakTracker {
  int32_t m_idx = -1;  // -1: none
  Vec4 m_scaleoffset;

  LightmapInfo() : LeakTracker("lightmapinfo") {}
  static int32_t Length() { return 20; }  // bytes in a file
  void Save(KerrowStream& ls) const {
    ls.WriteInt(m_idx);
    ls.WriteVector4(m_scaleoffset);
  }
  void Read(KerrowStream& ls) {
    m_idx = ls.ReadInt();
    m_scaleoffset = ls.ReadVector4();
  }
};

}  // namespace client
