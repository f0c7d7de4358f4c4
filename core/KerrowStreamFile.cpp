/*
 * Saves a stream's content to a file; a std::exception on the way, a closed stream's included,
 * ends in the log and a false result.
 */
#include "core/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/io/file.h"

namespace client {

bool KerrowStream::SaveTo(const std::string& strFile, bool bAssetsBundle) const {
  if (bAssetsBundle) return true;
  try {
    if (!m_open) throw IoError(strFile + ": the stream is closed");
    replaceFile(strFile, m_content);
    return true;
  } catch (const std::exception& e) {
    logError("KerrowStream write file error @ SaveTo()");
    logError(e.what());
    return false;
  }
}

}  // namespace client
