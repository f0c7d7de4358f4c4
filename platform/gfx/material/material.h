// Material: a shader with values for its properties, keywords, pass switches and a place in the drawing order.
#pragma once

#include <string>
#include <vector>

#include "platform/gfx/material/property_set.h"
#include "platform/gfx/material/shader.h"
#include "platform/object/object.h"

namespace platform {

class Material final : public Object {
 public:
  explicit Material(Shader* shader);            // none: the error shader, with a log line
  explicit Material(const Material& original);  // everything, queue and name included

  Shader& shader() const;
  // Keeps properties and keywords; the queue too, unless old and new shader lie on different sides of 2500.
  void setShader(Shader* shader);

  // Every setter and getter takes a name or a propertyId(). Setting what the shader does not declare is harmless.
  bool hasProperty(int id) const;  // declared by the shader
  bool hasProperty(std::string_view name) const { return hasProperty(propertyId(name)); }
  void setFloat(int id, float v) { values.setFloat(id, v); }
  void setInt(int id, int v) { values.setInt(id, v); }
  void setVector(int id, Vec4 v) { values.setVector(id, v); }
  void setColor(int id, const Color& v) { values.setColor(id, v); }
  void setMatrix(int id, const Mat4& v) { values.setMatrix(id, v); }
  void setTexture(int id, Texture* v) { values.setTexture(id, v); }
  void setTextureScale(int id, Vec2 v) { values.setTextureScale(id, v); }
  void setTextureOffset(int id, Vec2 v) { values.setTextureOffset(id, v); }
  void setFloat(std::string_view n, float v) { setFloat(propertyId(n), v); }
  void setInt(std::string_view n, int v) { setInt(propertyId(n), v); }
  void setVector(std::string_view n, Vec4 v) { setVector(propertyId(n), v); }
  void setColor(std::string_view n, const Color& v) { setColor(propertyId(n), v); }
  void setMatrix(std::string_view n, const Mat4& v) { setMatrix(propertyId(n), v); }
  void setTexture(std::string_view n, Texture* v) { setTexture(propertyId(n), v); }
  void setTextureScale(std::string_view n, Vec2 v) { setTextureScale(propertyId(n), v); }
  void setTextureOffset(std::string_view n, Vec2 v) { setTextureOffset(propertyId(n), v); }

  // What was set, else the shader's default, else zero or none.
  float getFloat(int id) const;
  int getInt(int id) const;
  Vec4 getVector(int id) const;
  Color getColor(int id) const;
  Mat4 getMatrix(int id) const;
  Texture* getTexture(int id) const;
  Vec2 getTextureScale(int id) const;
  Vec2 getTextureOffset(int id) const;
  float getFloat(std::string_view n) const { return getFloat(propertyId(n)); }
  Vec4 getVector(std::string_view n) const { return getVector(propertyId(n)); }
  Color getColor(std::string_view n) const { return getColor(propertyId(n)); }
  Texture* getTexture(std::string_view n) const { return getTexture(propertyId(n)); }

  // "_MainTex" and "_Color".
  Texture* mainTexture() const;
  void setMainTexture(Texture* texture);
  Color color() const;
  void setColor(const Color& color);

  // Property values only, no shader, queue or keywords.
  void copyPropertiesFrom(const Material& other) { values.copyFrom(other.values); }

  int renderQueue() const { return queue_; }
  void setRenderQueue(int queue) { queue_ = queue; }

  void enableKeyword(std::string_view keyword);
  void disableKeyword(std::string_view keyword);
  bool keywordEnabled(std::string_view keyword) const;
  const std::vector<std::string>& keywords() const { return keywords_; }

  // Passes go by name or light mode. What is switched stays switched through a change of the shader.
  int findPass(std::string_view nameOrLightMode) const;
  void setPassEnabled(std::string_view nameOrLightMode, bool enabled);
  bool passEnabled(std::string_view nameOrLightMode) const;
  uint32_t disabledPasses() const;  // a bit a pass of the shader

  PropertySet values;  // arrays are set here

  static void describe(ClassOf<Material>& c);

 protected:
  Object* makeCopy() const override;

 private:
  friend class DrawList;
  // What the renderer needs of keywords and passes, worked out again after they or the shader changed.
  struct Switches {
    uint32_t shaderRevision = 0, disabledPasses = 0;
    uint64_t keywords = 0;
  };
  const Switches& switches() const;

  Ref<Shader> shader_;
  int queue_ = 2000;
  std::vector<std::string> keywords_;  // sorted
  std::vector<std::string> passesOff_;
  mutable Switches switches_;
  // Where the current draw list holds the values, so that several objects share them.
  mutable struct {
    uint64_t list = 0, version = 0;
    const void* layout = nullptr;
    uint32_t values = 0, arrays = 0;
  } packed_;
};

}  // namespace platform
