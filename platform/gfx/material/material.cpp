/*
 * Answers what a material holds by looking at its own values first and then, for numbers and
 * vectors, at the defaults its shader declares. Keywords and switched-off passes are kept as text,
 * so they outlast a change of shader; switches() turns them into bit masks for the current shader
 * when asked. Whatever changes that text or the shader resets the cached masks, and a new revision
 * of the same shader makes them stale too.
 */
#include "platform/gfx/material/material.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// Queues up to and including this one count as opaque when setShader() compares two shaders.
constexpr int kLastOpaqueQueue = 2500;

const int mainTex = propertyId("_MainTex"), mainColor = propertyId("_Color");

bool contains(const std::vector<std::string>& list, std::string_view word) {
  return std::find(list.begin(), list.end(), word) != list.end();
}

}  // namespace

Material::Material(Shader* shader) {
  if (!shader) logError("a material without shader");
  shader_ = shader ? shader : &Shader::error();
  queue_ = shader_->renderQueue();
}

// The cached masks and the place in the draw list are not copied; the new material starts without
// them and works out its own.
Material::Material(const Material& o)
    : values(o.values), shader_(o.shader_), queue_(o.queue_), keywords_(o.keywords_), passesOff_(o.passesOff_) {
  setName(o.name());
}

Object* Material::makeCopy() const { return create<Material>(*this); }

Shader& Material::shader() const { return shader_ ? *shader_ : Shader::error(); }

void Material::setShader(Shader* shader) {
  Shader& next = shader ? *shader : Shader::error();
  if (shader_ == &next) return;
  // The shaders' own queues are compared, not the material's. Going from 2000 to 2450 keeps a
  // queue set by hand, going from 2000 to 3000 replaces it with 3000.
  if ((this->shader().renderQueue() <= kLastOpaqueQueue) != (next.renderQueue() <= kLastOpaqueQueue))
    queue_ = next.renderQueue();
  shader_ = &next;
  // Revision 0 belongs to shaders no pack has filled, as ShaderPack counts from 1, so the next
  // switches() works the masks out again.
  switches_ = {};
}

bool Material::hasProperty(int id) const { return shader().property(id); }

float Material::getFloat(int id) const { return getVector(id).x; }

int Material::getInt(int id) const { return truncate(getFloat(id)); }

Vec4 Material::getVector(int id) const {
  Vec4 v(0.0f);
  // A failed get() leaves v at zero, which is then the answer for undeclared properties and for
  // arrays, as those have no single default.
  if (values.get(id, v)) return v;
  const ShaderProperty* declared = shader().property(id);
  return declared && !declared->count ? declared->value : v;
}

Color Material::getColor(int id) const {
  const Vec4 v = getVector(id);
  return {v.x, v.y, v.z, v.w};
}

Mat4 Material::getMatrix(int id) const {
  Mat4 m(0.0f);
  values.get(id, m);
  return m;
}

// Null when nothing was set: the name of the shader's default texture is not resolved here.
Texture* Material::getTexture(int id) const {
  Ref<Texture> texture;
  values.get(id, texture);
  return texture.get();
}

Vec2 Material::getTextureScale(int id) const {
  Vec4 both(1, 1, 0, 0);
  values.get(scaleOffsetId(id), both);
  return {both.x, both.y};
}

Vec2 Material::getTextureOffset(int id) const {
  Vec4 both(1, 1, 0, 0);
  values.get(scaleOffsetId(id), both);
  return {both.z, both.w};
}

Texture* Material::mainTexture() const { return getTexture(mainTex); }
void Material::setMainTexture(Texture* texture) { setTexture(mainTex, texture); }
Color Material::color() const { return getColor(mainColor); }
void Material::setColor(const Color& color) { setColor(mainColor, color); }

void Material::enableKeyword(std::string_view keyword) {
  // Inserting at this place keeps the list sorted, which the search relies on, and a keyword that
  // is already there costs no reset.
  const auto at = std::lower_bound(keywords_.begin(), keywords_.end(), keyword);
  if (at != keywords_.end() && *at == keyword) return;
  keywords_.emplace(at, keyword);
  switches_ = {};
}

void Material::disableKeyword(std::string_view keyword) {
  if (std::erase(keywords_, keyword)) switches_ = {};
}

bool Material::keywordEnabled(std::string_view keyword) const { return contains(keywords_, keyword); }

int Material::findPass(std::string_view nameOrLightMode) const { return shader().findPass(nameOrLightMode); }

void Material::setPassEnabled(std::string_view nameOrLightMode, bool enabled) {
  // One pass answers to two names, and callers switch it off by one and on by the other.
  std::vector<std::string> names{std::string(nameOrLightMode)};
  // A name the current shader lacks is stored as given and takes effect once a shader with such a
  // pass is set.
  if (const int pass = findPass(nameOrLightMode); pass >= 0) {
    const ShaderPass& found = shader().passes()[size_t(pass)];
    names = {found.name, found.lightMode};
  }
  for (const std::string& name : names) {
    std::erase(passesOff_, name);
    // An empty name must stay out of the list, or switches() would find it in every pass that
    // lacks a name or a light mode.
    if (!enabled && !name.empty()) passesOff_.push_back(name);
  }
  switches_ = {};
}

bool Material::passEnabled(std::string_view nameOrLightMode) const { return !contains(passesOff_, nameOrLightMode); }

uint32_t Material::disabledPasses() const { return switches().disabledPasses; }

const Material::Switches& Material::switches() const {
  const Shader& s = shader();
  if (switches_.shaderRevision == s.revision()) return switches_;
  // Bit i stands for entry i of the shader's list: with passes "" and "SHADOW" and SHADOW switched
  // off, disabledPasses is 2. Keywords the shader does not declare get no bit.
  switches_ = {.shaderRevision = s.revision(), .disabledPasses = 0, .keywords = 0};
  for (size_t i = 0; i < s.passes().size() && !passesOff_.empty(); ++i)
    if (contains(passesOff_, s.passes()[i].name) || contains(passesOff_, s.passes()[i].lightMode))
      switches_.disabledPasses |= 1u << i;
  for (size_t i = 0; i < s.keywords().size() && !keywords_.empty(); ++i)
    if (keywordEnabled(s.keywords()[i])) switches_.keywords |= uint64_t(1) << i;
  return switches_;
}

void Material::describe(ClassOf<Material>& c) {
  c.name("Material").base<Object>();
  // The cast picks the setColor() that takes just a colour from its overloads.
  c.open("color", &Material::color, static_cast<void (Material::*)(const Color&)>(&Material::setColor));
  c.open("mainTexture", &Material::mainTexture, &Material::setMainTexture);
  c.open("renderQueue", &Material::renderQueue, &Material::setRenderQueue);
}

}  // namespace platform
