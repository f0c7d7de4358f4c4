// The compiled side of a shader: programs by pass and keywords, and where its properties lie in the uniform blocks.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/gfx/material/shader.h"
#include "platform/gfx/material/shader_pack.h"

namespace platform {

// Compiles and links both stages; 0 when that fails, with the driver's complaints in `log`.
unsigned linkProgram(const std::string& vertex, const std::string& fragment, std::string& log);

constexpr int kMostTextures = 16;  // that one program reads: what every driver offers

// A texture that a program reads.
struct ProgramSampler {
  int property;
  int unit;
  Texture* fallback;  // what is read while nothing is set
};

struct Program {
  unsigned name = 0;  // 0 when it did not compile
  int look = -1;      // place of `objectLook`
  bool usesValues = false, usesArrays = false;
  std::vector<ProgramSampler> samplers;
};

// Properties in the blocks `Material` and `Arrays`, by the rules of std140.
struct BlockLayout {
  struct Slot {
    int property;
    PropertyKind kind;
    int count;     // of an array, else 0
    size_t place;  // in floats
    Vec4 value;
  };
  std::vector<Slot> slots;  // sorted by property
  size_t floats = 0;
};

struct Shader::Programs {
  std::string shaderName, family, declarations;
  std::shared_ptr<const std::string> common, source;  // shared with the others of its pack
  std::vector<std::string> switches, keywords;
  std::vector<ShaderPass> passes;
  std::vector<PassState> states;
  std::vector<std::pair<int, std::string>> textures;  // property and default of each declared one
  BlockLayout values, arrays;
  bool setsState = false;     // materials may override blending and culling
  bool solid = true;          // the plain pass covers what is behind it
  bool lit = false;           // switch LIT: lights shine on it
  bool placesItself = false;  // tagged nocull: vertices aren't where the mesh says

  // Compiles at the first call; the shader's log is written when that fails, and nullptr returned from then on.
  // With 2 or 4 bones a vertex it skins the mesh first.
  const Program* get(int pass, uint64_t keywords, int bonesAVertex = 0);
  size_t compiledCount() const { return compiled_.size(); }

  ~Programs();

 private:
  std::unordered_map<uint64_t, Program> compiled_;
};

// Told of every program that has compiled, with the arguments of Programs::get.
inline void (*programCompiled)(const Shader::Programs&, int pass, uint64_t keywords, int bonesAVertex) = nullptr;

}  // namespace platform
