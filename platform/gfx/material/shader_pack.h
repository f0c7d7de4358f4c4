// Where shaders come from: a manifest with a row a shader, and a source a family. assets/shaders/README.md explains
// both.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/gfx/material/shader.h"

namespace platform {

enum class Blend : uint8_t { Opaque, CutOut, Alpha, Add, Premultiplied, None };
constexpr bool blends(Blend b) { return b == Blend::Alpha || b == Blend::Add || b == Blend::Premultiplied; }
enum class Cull : uint8_t { None, Front, Back };

// How a pass treats the pixels that are already there.
struct PassState {
  Blend blend = Blend::Opaque;
  Cull cull = Cull::Back;
  bool depthTest = true, depthWrite = true;
  bool hidden = false;  // only where something is in front
  bool once = false;    // each pixel at most once an object
  bool lifted = false;  // nudged towards the camera: lies on surfaces
  bool unseen = false;  // writes depth only
  bool operator==(const PassState&) const = default;
};

// A row of the manifest, complete with what its family says.
struct ShaderRow {
  int id = 0, twin = 0;
  std::string name, family;
  std::vector<std::string> switches, keywords;
  int queue = 2000;
  std::vector<std::pair<std::string, std::string>> tags;
  std::vector<ShaderPass> passes;
  std::vector<PassState> states;           // one a pass
  std::vector<ShaderProperty> properties;  // sorted by id
};

struct ShaderManifest {
  std::vector<ShaderRow> rows;
  std::vector<std::string> faults;  // a line each; rows with one are left out
};
ShaderManifest readShaderManifest(std::string_view text);

class ShaderPack {
 public:
  // File name to text: "shaders.tsv", "common.glsl" and "<family>.glsl".
  using Files = std::map<std::string, std::string, std::less<>>;
  static Files readFolder(const std::string& folder);
  // The bundle "allshaderes": an archive of these files.
  static Bytes writeArchive(const Files& files);

  // Makes the pack's shaders findable and returns them in the manifest's order. A shader that is there already stays
  // the same object and gets the new content. Faulty rows are left out, and logged unless `faults` takes them.
  static std::vector<Shader*> load(const Files& files, std::vector<std::string>* faults = nullptr);

  // Among all packs; the one in assets/shaders is always there.
  static Shader* find(std::string_view name);
  // The files of the pack that was loaded last.
  static const Files& newest();

 private:
  static inline std::shared_ptr<const Files> newest_ = std::make_shared<const Files>();
  static void loadOwn();
  static std::vector<Shader*> add(const Files& files, std::vector<std::string>* faults = nullptr);
  static std::unique_ptr<Shader::Programs> programs(const ShaderRow& row, const std::shared_ptr<const Files>& files);
};

}  // namespace platform
