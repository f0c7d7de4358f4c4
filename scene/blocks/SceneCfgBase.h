// SceneCfgBase: base of the scene files, 3D and 2D: all that a map holds, in blocks.
#pragma once

#include "core/streams/DataBlockFile.h"

namespace client {

class SceneCfgBase : public DataBlockFile {
 public:
  using DataBlockFile::DataBlockFile;

  // Answers m_loadError, unlike its base: true, with a line in the log, when the file is damaged.
  bool Initialize(KerrowStream& stream) override;
  bool m_loadError = false;

 protected:
  // Once all blocks are read: throws when one names what another doesn't have.
  virtual void CheckBlocks() const {}

  // A new block in its slot.
  template <class T, class... A>
  std::shared_ptr<T> AddBlock(A&&... arguments) {
    const auto block = std::make_shared<T>(std::forward<A>(arguments)...);
    block->BlockInitialization();
    SetDataBlock(block);
    return block;
  }
};

}  // namespace client
