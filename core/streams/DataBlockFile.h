// DataBlockFile: a file made of independent, versioned blocks, at most one of each type. Scene files are such.
//
// A kind of file has a library of its block types, made once, in the order that gives them their numbers. To read a
// file:
//
//   MySceneFile file(library);                       // a DataBlockFile whose CheckType accepts its kind
//   library.Binding(&file);
//   library.AddBlock(std::make_shared<SceneLight>());
//   if (file.Initialize(stream)) use(file.GetDataBlock(SceneDBType3D::s_SceneLight));
//
// What the file holds beyond the registered blocks is passed over.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/streams/DataBlock.h"

namespace client {

class DataBlockFile;

// The block types of one kind of file.
class DataBlockFactory {
 public:
  DataBlockFactory() { AddType("error"); }
  virtual ~DataBlockFactory() = default;

  DBType AddType(const std::string& name);
  // The type that no block has.
  const DBType& Error() const { return m_types[0]; }
  int32_t Size() const { return int32_t(m_types.size()); }

  // The file that AddBlock fills from now on.
  void Binding(DataBlockFile* file) { m_file = file; }
  // Prepares the block and gives it to the file.
  virtual void AddBlock(const std::shared_ptr<DataBlock>& block);

 private:
  std::vector<DBType> m_types;
  DataBlockFile* m_file = nullptr;
};

class DataBlockFile : public LeakTracker {
 public:
  // A file with an empty name accepts any stored name.
  DataBlockFile(std::string name, int32_t kind, const DataBlockFactory& library);

  // Reads the whole file into the blocks. What is damaged is logged, and false; the blocks keep what they read.
  virtual bool Initialize(KerrowStream& stream);
  bool IsGood() const { return m_bGood; }
  const std::string& GetName() const { return m_strName; }
  int32_t GetDFType() const { return m_DFType; }

  // None when the file has no block of that type.
  std::shared_ptr<DataBlock> GetDataBlock(const DBType& type) const;
  template <class T>
  std::shared_ptr<T> GetDataBlock(const DBType& type) const {
    return std::dynamic_pointer_cast<T>(GetDataBlock(type));
  }
  // Into the place of its type. None is ignored; a type that the library doesn't have throws OutOfRanceError.
  void SetDataBlock(const std::shared_ptr<DataBlock>& block);
  void CreateDataBlockByDataBlock(const std::shared_ptr<DataBlock>& block) { SetDataBlock(block); }
  void DeleteDataBlock(int32_t typeId);

  // Whether this class reads files of that kind.
  virtual bool CheckType(int32_t kind) const { return false; }
  virtual bool WriteFile(const std::string& name) { return true; }
  // False when a block couldn't be written: the stream then holds no good file.
  virtual bool WriteFileForKerrowStream(KerrowStream& stream);

  virtual int32_t HeadSize() const { return KerrowStream::StringInFileSize(m_strName) + 16; }
  virtual int32_t Lenght() const;
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  void Destroy() override;

 protected:
  virtual bool ReadFileHeader(KerrowStream& stream);
  virtual bool ReadDataBlocks(KerrowStream& stream);
  virtual bool WriteFileHeader(KerrowStream& stream);
  virtual bool WriteDataBlocks(KerrowStream& stream);

  int32_t m_DFType;
  int32_t m_uFlags = 0;
  int32_t m_nMaxIndex = 0;  // the entries that the file has
  int32_t m_iFileVersion = 2;
  std::string m_strName;
  bool m_bGood = false;
  std::vector<std::shared_ptr<DataBlock>> m_BlocksData;  // by the number of their type

 private:
  bool readEntry(KerrowStream& stream, int32_t index);
};

}  // namespace client
