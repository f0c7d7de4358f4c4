/*
 * Does the seeking, text reading and saving of the older stream by working on the wrapped
 * m_stream, which holds the bytes and the position.
 */
#include "shelf/core/KerrowStream_Unuse.h"

#include "core/LDebug.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

void KerrowStream_Unuse::Seek(int32_t iOff) {
  // A refused seek is only logged: the position stays, and the caller gets no exception.
  if (m_stream.m_bCanRead)
    LDebug::Error("read stream can not seek!");
  else
    m_stream.Seek(iOff);
}

std::string KerrowStream_Unuse::ReadNumString(uint32_t size) { return validUtf8(m_stream.ReadView(size).text()); }

bool KerrowStream_Unuse::SaveTo(const std::string& strFile, bool bAssetsBundle) const {
  return m_stream.save(strFile, bAssetsBundle, "KerrowStream_Unuse write file error @ SaveTo()");
}

void KerrowStream_Unuse::SaveToCompressed(const std::string& strToPath) const {
  replaceFile(strToPath, deflate(GetBuffer(), Packing::Raw));
}

}  // namespace client
