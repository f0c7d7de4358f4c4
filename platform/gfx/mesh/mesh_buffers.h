// A mesh in graphics memory.
#pragma once

#include "platform/gfx/mesh/mesh.h"

namespace platform {

struct Mesh::Buffers {
  unsigned vertexArray = 0;
  unsigned streams[9] = {};  // vertex buffers by Mesh::Stream, the last one holds the indices
  uint32_t present = 0;      // streams that the vertex array reads
  int bonesAVertex = 0;      // 2 or 4 where there are weights
  int indexCount = 0;
  unsigned indexType = 0;

  Buffers();
  ~Buffers();
  Buffers(const Buffers&) = delete;
};

// What absent streams read as. Belongs to the context, not to meshes; drawing begins with it.
void setAbsentStreams();

}  // namespace platform
