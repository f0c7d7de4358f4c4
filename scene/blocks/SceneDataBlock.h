// SceneDataBlock: base of the blocks of scene files, 3D and 2D. A block tells the versions that it reads, and its
// layout once, for reading and for writing.
//
//   class SceneLight final : public SceneDataBlock {
//    public:
//     SceneLight() : SceneDataBlock(SceneDBType3D::s_SceneLight, "场景区域光照设置数据", {.first = 1, .last = 2}) {}
//     bool m_enable = false, m_useTransformPosition = false;
//    protected:
//     void Layout(BlockIO& io, int32_t version) override {
//       io(m_enable);
//       if (version >= 2) io(m_useTransformPosition);
//     }
//   };
#pragma once

#include "core/streams/DataBlock.h"

namespace client {

class BlockIO;

class SceneDataBlock : public DataBlock {
 public:
  // What it holds, for people.
  const std::string m_blockName;

  // The file had it, in a form that could be read. Otherwise it holds its defaults.
  bool IsRead() const { return m_read; }
  // Resources that it needs beyond the file.
  virtual std::vector<std::string> GetExtendResources() const { return {}; }

  // Never reads beyond the block's own length; what is damaged throws.
  bool ReadBlockData(KerrowStream& stream) override;
  bool WriteBlockData(KerrowStream& stream) override;

 protected:
  struct Versions {
    int32_t first = 1, last = 1;  // those that Layout knows; the last one is written
    int32_t old = -1;             // what any other version, and the first container, is read as; -1: not at all
    int32_t abandoned = -1;       // up to this one they fail the file
  };
  SceneDataBlock(DBType type, std::string blockName, Versions versions);

  virtual void Layout(BlockIO& io, int32_t version) = 0;

  // Reads the stream as that version.
  bool ReadAs(KerrowStream& stream, int32_t version);
  void _VersionInitialization() override;
  void _DataInitialization() override {}
  bool _ReadBlockOldVersion(KerrowStream& stream) override;

 private:
  const Versions m_versions;
  bool m_read = false;
};

}  // namespace client
