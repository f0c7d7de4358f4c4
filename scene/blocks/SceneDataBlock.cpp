/*
 * Leads reading and writing through the one Layout of a block. Versions from first to last each
 * get a reader that calls ReadAs with its number; writing takes the last.
 */
#include "scene/blocks/SceneDataBlock.h"

#include "scene/blocks/BlockIO.h"

namespace client {

SceneDataBlock::SceneDataBlock(DBType type, std::string blockName, Versions versions)
    : DataBlock(versions.last, std::move(type)), m_blockName(std::move(blockName)), m_versions(versions) {
  m_abandantLowerVersion = versions.abandoned;
}

void SceneDataBlock::_VersionInitialization() {
  for (int32_t version = m_versions.first; version <= m_versions.last; ++version)
    _AssginReader(version, [this, version](KerrowStream& stream) { return ReadAs(stream, version); });
}

bool SceneDataBlock::ReadBlockData(KerrowStream& stream) {
  // With a stream of just its length, a block that reads too little or too much can't shift the
  // next one.
  KerrowStream body = KerrowStream::Over(stream.ReadView(uint32_t(GetVersion().Length)));
  return DataBlock::ReadBlockData(body);
}

bool SceneDataBlock::_ReadBlockOldVersion(KerrowStream& stream) {
  // Without an old form the block counts as passed over, not failed, and keeps its defaults.
  return m_versions.old < 0 || ReadAs(stream, m_versions.old);
}

bool SceneDataBlock::ReadAs(KerrowStream& stream, int32_t version) {
  try {
    BlockIO io = BlockIO::Reader(stream);
    Layout(io, version);
    BlockIO::Require(!stream.Overrun(), "a block ends too early");
  } catch (const Error& e) {
    throw BadData(GetBlockType().Name + ": " + e.what());
  }
  return m_read = true;
}

bool SceneDataBlock::WriteBlockData(KerrowStream& stream) {
  BlockIO io = BlockIO::Writer(stream);
  Layout(io, m_versions.last);
  return true;
}

}  // namespace client
