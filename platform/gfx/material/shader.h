// Shader: a named program with its states, passes, declared properties and their defaults. All packed shaders are found
// by name; programs are compiled at first use. See assets/shaders/README.md for writing one.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "platform/gfx/material/property_set.h"
#include "platform/object/object.h"

namespace platform {

class Texture;

enum class PropertyKind : uint8_t { Float, Vector, Color, Matrix, Texture };

struct ShaderProperty {
  int id;
  PropertyKind kind;
  int count;            // 0 for a single value, else the array's length
  Vec4 value;           // default of numbers and vectors
  std::string texture;  // default of textures: "white", "black", "grey" or "clear"
};

struct ShaderPass {
  std::string name;       // "SHADOW", "OUTLINE" or ""
  std::string lightMode;  // "Vertex" or ""
  int needs = -1;         // left out while this property's xyz is zero; -1: never
};

class Shader final : public Object {
 public:
  Shader();  // an empty one; ShaderPack fills it
  ~Shader() override;
  bool supported() const;
  int renderQueue() const { return queue_; }
  std::string_view tag(std::string_view key) const;  // "" when it has none of this key
  const std::vector<ShaderPass>& passes() const { return passes_; }
  // By name or light mode; -1 when there is none.
  int findPass(std::string_view name) const;
  const ShaderProperty* property(int id) const;  // declared ones only
  const std::vector<ShaderProperty>& properties() const { return properties_; }
  const std::vector<std::string>& keywords() const { return keywords_; }

  // By exact name among all packed shaders, also those that no table names; nullptr when missing.
  static Shader* find(std::string_view name);
  // Drawn for materials whose shader is missing or broken: magenta.
  static Shader& error();

  static void describe(ClassOf<Shader>& c);

  struct Programs;  // compiled code by pass and keywords; see shader_program.h
  Programs& programs() const { return *programs_; }
  // Changes when the shader is loaded anew, which leaves the object the same.
  uint32_t revision() const { return revision_; }

 private:
  friend class ShaderPack;
  int queue_ = 2000;
  uint32_t revision_ = 0;
  std::vector<std::pair<std::string, std::string>> tags_;
  std::vector<ShaderPass> passes_;
  std::vector<ShaderProperty> properties_;  // sorted by id
  std::vector<std::string> keywords_;
  std::unique_ptr<Programs> programs_;
};

// A value for all shaders that declare the property and whose material does not set it.
void setGlobalTexture(int property, Texture* texture);
const PropertySet& globalProperties();

}  // namespace platform
