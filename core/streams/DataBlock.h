// DataBlock: one part of a file that is made of independent blocks (DataBlockFile). Each has its own version, and a
// reader for every version that it still reads.
//
//   class SceneLight : public DataBlock {
//    public:
//     SceneLight() : DataBlock(2, SceneDBType3D::s_SceneLight) {}     // writes version 2
//     bool WriteBlockData(KerrowStream& stream) override { ... }
//    protected:
//     void _VersionInitialization() override {
//       _AssginReader(1, &SceneLight::Read1);
//       _AssginReader(2, &SceneLight::Read2);
//     }
//     void _DataInitialization() override {}
//   };
#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>

#include "core/LeakTracker.h"
#include "core/streams/KerrowStream.h"

namespace client {

// A kind of block: its place in the library of a kind of file, and its name. Number 0 is the error.
struct DBType {
  int32_t Identity = 0;
  std::string Name = "error";
  bool Legit() const { return Identity != 0; }
};

// The version of a block, and where its data lies in the stream it was read from.
struct BlockVersion {
  int32_t ReadVersion = 0;
  int32_t WriteVersion = 0;
  int32_t Length = 0;
  int32_t Begin = 0;

  void Save(KerrowStream& stream) const { stream.WriteInt(WriteVersion); }
  // False when the data would reach beyond the stream.
  bool Read(KerrowStream& stream);
  // The stream isn't where the data ends.
  bool IsError(const KerrowStream& stream) const { return stream.GetOffset() != Begin + Length; }
  void SkipNext(KerrowStream& stream) const { stream.Seek(Begin + Length); }
};

// Tells whether the data was read well.
using DataBlockReader = std::function<bool(KerrowStream&)>;

// The readers of a block.
class DataBlockVersionReader {
 public:
  // The later one counts.
  void Assign(int32_t version, int32_t type, DataBlockReader reader) { m_reader[{version, type}] = std::move(reader); }
  // None when there is none.
  const DataBlockReader* GetReadFunction(int32_t version, int32_t type) const {
    const auto found = m_reader.find({version, type});
    return found == m_reader.end() ? nullptr : &found->second;
  }

 private:
  std::map<std::pair<int32_t, int32_t>, DataBlockReader> m_reader;
};

class DataBlock : public LeakTracker {
 public:
  DataBlock(int32_t writeVersion, DBType type) : m_type(std::move(type)) { m_version.WriteVersion = writeVersion; }
  DataBlock(const DataBlock&) = delete;
  DataBlock& operator=(const DataBlock&) = delete;

  const DBType& GetBlockType() const { return m_type; }
  BlockVersion& GetVersion() { return m_version; }
  void SetVersionReader(DataBlockVersionReader reader) { m_reader = std::move(reader); }

  // Registers the readers and prepares the data; the library calls it once.
  void BlockInitialization();

  // The stored type, version and length. False when there is no such block.
  bool ReadBlockHeader(KerrowStream& stream);
  // With the reader of the stored version, or else _ReadBlockOldVersion.
  virtual bool ReadBlockData(KerrowStream& stream);
  bool ReadBlockOldVersion(KerrowStream& stream) { return _ReadBlockOldVersion(stream); }
  virtual bool WriteBlockHeader(KerrowStream& stream);
  virtual bool WriteBlockData(KerrowStream& stream) { return true; }

  virtual int32_t HeaderSize() const { return KerrowStream::StringInFileSize(m_type.Name) + 8; }
  virtual int32_t CalDataLenght() const { return m_version.Length; }
  void Destroy() override;

 protected:
  // Versions up to this one are refused.
  int32_t m_abandantLowerVersion = -1;

  // For the block's class.
  virtual void _VersionInitialization();
  virtual void _DataInitialization();
  virtual bool _ReadBlockOldVersion(KerrowStream& stream) { return true; }

  // The later one counts.
  void _AssginReader(int32_t version, DataBlockReader reader);
  template <class T>
  void _AssginReader(int32_t version, bool (T::*reader)(KerrowStream&)) {
    _AssginReader(version, [this, reader](KerrowStream& stream) { return (static_cast<T*>(this)->*reader)(stream); });
  }

 private:
  DBType m_type;
  BlockVersion m_version;
  DataBlockVersionReader m_reader;
};

}  // namespace client
