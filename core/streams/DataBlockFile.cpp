/*
 * Holds blocks in a table indexed by type number, and reads or writes them as a file header
 * followed by one entry for each place: a flag, then the block if there is one. Blocks must be
 * added before Initialize, which fills those it finds in the table and passes over data without a
 * block. Container version 1 tolerates bad entries, while version 2 stops at the first one.
 */
#include "core/streams/DataBlockFile.h"

#include "platform/base/log.h"

namespace client {

DBType DataBlockFactory::AddType(const std::string& name) {
  // Size() is taken before the push, so the number equals the index: "error" gets 0 and the next
  // type 1.
  m_types.push_back({Size(), name});
  return m_types.back();
}

void DataBlockFactory::AddBlock(const std::shared_ptr<DataBlock>& block) {
  // Readers must be registered before the file can read into the block. The block is used here
  // already, so it must not be null.
  block->BlockInitialization();
  if (m_file) m_file->SetDataBlock(block);
}

// The table gets its size once, here; a type added to the library later has no place in this file.
DataBlockFile::DataBlockFile(std::string name, int32_t kind, const DataBlockFactory& library)
    : m_DFType(kind), m_strName(std::move(name)), m_BlocksData(size_t(library.Size())) {}

std::shared_ptr<DataBlock> DataBlockFile::GetDataBlock(const DBType& type) const {
  return uint32_t(type.Identity) < m_BlocksData.size() ? m_BlocksData[size_t(type.Identity)] : nullptr;
}

void DataBlockFile::SetDataBlock(const std::shared_ptr<DataBlock>& block) {
  if (!block) return;
  const int32_t id = block->GetBlockType().Identity;
  // As unsigned, a negative number becomes a huge one, so this one comparison covers both ends of
  // the range.
  if (uint32_t(id) >= m_BlocksData.size()) throw OutOfRanceError();
  m_BlocksData[size_t(id)] = block;
}

void DataBlockFile::DeleteDataBlock(int32_t typeId) {
  if (uint32_t(typeId) >= m_BlocksData.size()) return;
  if (const auto block = std::exchange(m_BlocksData[size_t(typeId)], nullptr)) block->Destroy();
}

int32_t DataBlockFile::Lenght() const {
  int32_t length = HeadSize();
  for (const auto& block : m_BlocksData)
    if (block) length += block->HeaderSize() + block->CalDataLenght();
  return length;
}

void DataBlockFile::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  LeakTracker::CloneTo(other, false);
  auto* file = dynamic_cast<DataBlockFile*>(other);
  if (!file) return;
  file->m_DFType = m_DFType;
  file->m_strName = m_strName;
  file->m_uFlags = m_uFlags;
  file->m_iFileVersion = m_iFileVersion;
  for (const auto& block : m_BlocksData)
    if (block) block->CloneTo(file->GetDataBlock(block->GetBlockType()).get(), false);
}

void DataBlockFile::Destroy() {
  LeakTracker::Destroy();
  // The table is empty before the blocks are destroyed, and stays without places: SetDataBlock
  // throws from then on.
  for (const auto& block : std::exchange(m_BlocksData, {}))
    if (block) block->Destroy();
}

// Reading

bool DataBlockFile::Initialize(KerrowStream& stream) {
  m_bGood = false;
  try {
    if (!ReadFileHeader(stream)) return false;
    // Set before the blocks are read, because an exception skips the next assignment: a version 1
    // file then stays good, a version 2 file doesn't.
    m_bGood = m_iFileVersion == 1;  // whatever its blocks are like
    m_bGood = ReadDataBlocks(stream);
  } catch (const std::exception& e) {
    logException("reading the file " + m_strName, e);
  }
  return m_bGood;
}

bool DataBlockFile::ReadFileHeader(KerrowStream& stream) {
  if (!CheckType(stream.ReadInt())) return false;
  const std::string name = stream.ReadString();
  m_iFileVersion = stream.ReadInt();
  m_nMaxIndex = stream.ReadInt();
  m_uFlags = stream.ReadInt();
  return !stream.Overrun() && (m_strName.empty() || m_strName == name);
}

bool DataBlockFile::ReadDataBlocks(KerrowStream& stream) {
  if (m_iFileVersion != 1 && m_iFileVersion != 2) {
    logError("datablockfile版本号错误: 版本号 - " + std::to_string(m_iFileVersion));
    return false;
  }
  const bool isAlwaysGood = m_iFileVersion == 1;
  for (int32_t i = 0; i < m_nMaxIndex; ++i) {
    if (stream.GetRest() == 0) {
      if (isAlwaysGood) return true;
      logError("the file ends before its entry " + std::to_string(i));
      return false;
    }
    if (stream.ReadBool() && !readEntry(stream, i) && !isAlwaysGood) return false;
  }
  return true;
}

bool DataBlockFile::readEntry(KerrowStream& stream, int32_t index) {
  const auto known = size_t(index) < m_BlocksData.size() ? m_BlocksData[size_t(index)] : nullptr;
  // Stands in for a block that the table lacks, so that its header can still be read and its
  // length is known for the skip.
  DataBlock unknown(0, {});
  DataBlock& block = known ? *known : unknown;
  if (!known)
    logWarning("所存储的Block具有数据 但当前工厂没有对应的Block 请检查是否出现问题 id:" + std::to_string(index));
  const bool hasHeader = block.ReadBlockHeader(stream);
  // The first version of the container never looked at results or lengths.
  if (known && m_iFileVersion == 1) {
    block.ReadBlockOldVersion(stream);
    return true;
  }
  if (!hasHeader) {
    logError("读取Block Header出现数据异常 Block名:" + block.GetBlockType().Name);
    return false;
  }
  if (known && !block.ReadBlockData(stream)) {
    logError("读取Block出现数据异常 Block名:" + block.GetBlockType().Name);
    return false;
  }
  // Puts the stream at the next entry whatever the reader consumed: with Begin 40 and Length 12
  // that is 52, even if the reader stopped at 48. For an unknown block this jumps over all its
  // data.
  if (block.GetVersion().IsError(stream)) block.GetVersion().SkipNext(stream);
  return true;
}

// Writing

bool DataBlockFile::WriteFileForKerrowStream(KerrowStream& stream) {
  return WriteFileHeader(stream) && WriteDataBlocks(stream);
}

bool DataBlockFile::WriteFileHeader(KerrowStream& stream) {
  stream.WriteInt(m_DFType);
  stream.WriteString(m_strName);
  stream.WriteInt(m_iFileVersion);
  // Counts empty places too, since WriteDataBlocks writes a flag for each and ReadDataBlocks
  // expects as many.
  stream.WriteInt(int32_t(m_BlocksData.size()));
  stream.WriteInt(m_uFlags);
  return true;
}

bool DataBlockFile::WriteDataBlocks(KerrowStream& stream) {
  bool good = true;
  for (const auto& block : m_BlocksData) {
    stream.WriteBool(bool(block));
    if (!block) continue;
    KerrowStream data;
    // After the first failure && skips the remaining blocks' writers, though the loop still runs
    // to its end.
    good = good && block->WriteBlockHeader(stream) && block->WriteBlockData(data);
    stream.WriteBytes(data);
  }
  return good;
}

}  // namespace client
