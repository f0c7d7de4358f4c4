// DrawList: the draw calls of one pass. Values are recorded when an object is added, so its material may change for the
// next one; everything goes to the driver at once in draw(). Objects that follow each other and differ only in their
// place are one call.
#pragma once

#include <optional>

#include "platform/base/spare.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader_program.h"
#include "platform/gfx/material/uniform_blocks.h"
#include "platform/gfx/mesh/mesh.h"

namespace platform {

class DrawList {
 public:
  explicit DrawList(const CameraBlock& camera);

  // What is the object's own and not its material's.
  struct Look {
    Mat4 matrix{1.0f};
    const PropertySet* block = nullptr;  // wins over the material
    Shader* replacement = nullptr;       // draws instead of the material's shader
    Texture* lightmap = nullptr;         // what _LightMap reads unless material or block set it
    Vec4 lightmapScaleOffset{1, 1, 0, 0};
    float grey = 0;
    float lights = 0;            // from LightTable; only shaders with `lit` read it
    std::span<const Mat4> pose;  // skins the mesh, which has weights; kMostBones at most
    int pass = -1;               // only this one
    bool flat = false;           // no depth test and no culling, whatever the shader says
  };
  void add(Mesh& mesh, const Material& material, const Look& look);
  // Ends the solid objects. Blended passes of theirs, shadows for one, wait until here: they lie on what may come
  // later. So do objects that shine through others: first all that is hidden of them, then all that is seen, so that
  // the parts of a figure don't shine through one another. But if there is one that is drawn before the usual queue,
  // they shine only through what lies in the queues before it.
  void endSolid();

  // Into the bound target, once.
  void draw();

 private:
  struct Command {
    const Program* program;
    PassState state;
    uint8_t source, destination;  // blend factors that the material sets; 255: those of the state
    bool mirrored;
    uint32_t values, valuesSize, arrays, arraysSize;  // bytes in data_
    uint32_t bones;                                   // the same; 0 for none
    uint32_t textures;                                // first in textures_
    unsigned vertexArray, indexType;
    int indexCount;
    Vec4 look;  // x: decoding of the lightmap, y: 1 or -1 with the matrix's winding, z: grey, w: lights
    ObjectPlace place;
    uint32_t places, count;  // once joined: bytes in data_, and how many objects it draws
  };
  struct Sources;
  void addValues(Command& c, const Shader::Programs& programs, const Material& material, const Sources& from);
  bool addTextures(Command& c, const Sources& from, Texture* lightmap);
  uint32_t pack(const BlockLayout& layout, const Sources& from);
  uint32_t packPose(std::span<const Mat4> pose);
  bool alike(const Command& a, const Command& b) const;
  void joinCommands();
  uint32_t reserve(size_t bytes);

  uint64_t id_;
  Spare<Command> commands_, hidden_, shining_, waiting_;
  int queue_ = 0;                 // of the latest object
  size_t queueBegin_ = 0;         // its first command
  std::optional<size_t> covers_;  // so many commands draw what hidden_ shines through; else all
  Spare<unsigned> textures_;
  Spare<Vec4> data_;  // everything for the uniform blocks, each part aligned
};

// A triangle that covers the whole target.
Mesh& fullTargetMesh();

}  // namespace platform
