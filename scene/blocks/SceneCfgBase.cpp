/*
 * Reads a scene file and turns an Error on the way into a log line and a failed file.
 */
#include "scene/blocks/SceneCfgBase.h"

#include "platform/base/log.h"

namespace client {

bool SceneCfgBase::Initialize(KerrowStream& stream) {
  try {
    if (DataBlockFile::Initialize(stream)) CheckBlocks();
  } catch (const Error& e) {
    logException("reading the file " + m_strName, e);
    m_bGood = false;
  }
  return m_loadError = !m_bGood;
}

}  // namespace client
