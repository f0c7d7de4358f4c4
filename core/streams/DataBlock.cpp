/*
 * Reads a block's stored type, version and length, then picks the reader for that version.
 * BlockInitialization has to come first, because readers are registered under the block's own
 * number, while ReadBlockHeader replaces the type with the stored one. ReadBlockData relies on the
 * version from that header and falls back to _ReadBlockOldVersion when no reader matches.
 */
#include "core/streams/DataBlock.h"

#include "core/LDebug.h"
#include "platform/base/log.h"

namespace client {

bool BlockVersion::Read(KerrowStream& stream) {
  // The two ints take 8 bytes: with 20 left before them, a Length of 12 passes and 13 doesn't.
  const bool whole = stream.GetRest() >= 8;  // Overrun() may still tell of the block before
  ReadVersion = stream.ReadInt();
  Length = stream.ReadInt();
  Begin = stream.GetOffset();
  return whole && Length >= 0 && uint32_t(Length) <= stream.GetRest();
}

void DataBlock::BlockInitialization() {
  _VersionInitialization();
  _DataInitialization();
}
void DataBlock::_VersionInitialization() { logError("子类没有实现_VersionInitialization()方法 必须写入版本读取器"); }
void DataBlock::_DataInitialization() { logError("子类没有实现_DataInitialization()方法 必须写入版本读取器"); }

void DataBlock::_AssginReader(int32_t version, DataBlockReader reader) {
  m_reader.Assign(version, m_type.Identity, std::move(reader));
}

void DataBlock::Destroy() {
  m_type = {};
  m_version = {};
  m_reader = {};
  LeakTracker::Destroy();
}

bool DataBlock::ReadBlockHeader(KerrowStream& stream) {
  const int32_t id = stream.ReadInt();
  m_type = {id, stream.ReadString()};
  if (stream.GetRest() <= 4) return false;
  return m_version.Read(stream) && m_type.Legit();
}

bool DataBlock::ReadBlockData(KerrowStream& stream) {
  // The default of -1 lets version 0 and later through; a limit of 2 refuses 0, 1 and 2.
  if (m_abandantLowerVersion >= m_version.ReadVersion) {
    LDebug::Error("当前场景的px数据块版本太旧 请重新导px出场景");
    return false;
  }
  if (const auto* reader = m_reader.GetReadFunction(m_version.ReadVersion, m_type.Identity)) return (*reader)(stream);
  logWarning("没有找到 类型为:" + m_type.Name + " 版本号为:" + std::to_string(m_version.ReadVersion) +
             "的读取方法 使用默认方法读取");
  return _ReadBlockOldVersion(stream);
}

bool DataBlock::WriteBlockHeader(KerrowStream& stream) {
  stream.WriteInt(m_type.Identity);
  stream.WriteString(m_type.Name);
  m_version.Save(stream);
  return true;
}

}  // namespace client
