/*
 * Answers questions about a shader from the lists ShaderPack fills in, and passes lookups by name
 * on to the pack. It also holds the one set of global property values.
 */
#include "platform/gfx/material/shader.h"

#include <algorithm>

#include "platform/gfx/material/shader_program.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

PropertySet& globals() {
  static PropertySet all;
  return all;
}

}  // namespace

Shader::Shader() : programs_(std::make_unique<Programs>()) {}
Shader::~Shader() = default;

// A shader without passes is answered first, so no program is asked for.
bool Shader::supported() const { return !passes_.empty() && programs_->get(0, 0); }

std::string_view Shader::tag(std::string_view key) const {
  for (const auto& [name, value] : tags_)
    if (name == key) return value;
  return {};
}

int Shader::findPass(std::string_view name) const {
  // An empty name finds nothing; otherwise it would match the first pass that lacks a name or a
  // light mode.
  for (size_t i = 0; i < passes_.size(); ++i)
    if (!name.empty() && (passes_[i].name == name || passes_[i].lightMode == name)) return int(i);
  return -1;
}

const ShaderProperty* Shader::property(int id) const {
  // Relies on the order by id that readProperties() keeps.
  const auto at = std::lower_bound(properties_.begin(), properties_.end(), id,
                                   [](const ShaderProperty& p, int wanted) { return p.id < wanted; });
  return at != properties_.end() && at->id == id ? &*at : nullptr;
}

Shader* Shader::find(std::string_view name) { return ShaderPack::find(name); }

Shader& Shader::error() {
  // Looked up at each call, so a pack that brings this shader later is used from then on.
  if (Shader* found = find("Hidden/error")) return *found;
  // Without any pack there is nothing to draw with, but materials can still be made.
  static Ref<Shader> none;
  if (!none) {
    none = create<Shader>();
    none->setName("Hidden/error");
  }
  return *none;
}

void Shader::describe(ClassOf<Shader>& c) { c.name("Shader").base<Object>(); }

void setGlobalTexture(int property, Texture* texture) { globals().setTexture(property, texture); }
const PropertySet& globalProperties() { return globals(); }

}  // namespace platform
