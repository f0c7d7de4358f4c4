// PropertySet: values of shader properties by id. Materials and property blocks are made of it.
// A single value and an array of the same name are separate: the program's declaration decides which it reads.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "platform/gfx/material/property_id.h"
#include "platform/object/ref.h"

namespace platform {

class Texture;

class PropertySet {
 public:
  void setFloat(int id, float v);
  void setInt(int id, int v) { setFloat(id, float(v)); }
  void setVector(int id, Vec4 v);
  void setColor(int id, const Color& v) { setVector(id, Vec4(v)); }
  void setMatrix(int id, const Mat4& v);
  void setTexture(int id, Texture* v);
  void setTextureScale(int id, Vec2 scale);
  void setTextureOffset(int id, Vec2 offset);
  // The first upload fixes an array's length; shorter data fill the rest with zeros.
  void setFloatArray(int id, std::span<const float> v);
  void setVectorArray(int id, std::span<const Vec4> v);
  void setMatrixArray(int id, std::span<const Mat4> v);

  // What was set; false leaves `out` alone.
  bool get(int id, float& out) const;
  bool get(int id, Vec4& out) const;
  bool get(int id, Mat4& out) const;
  bool get(int id, Ref<Texture>& out) const;
  bool getArray(int id, std::vector<Vec4>& out) const;
  bool has(int id) const;

  void copyFrom(const PropertySet& other);  // adds and replaces
  void clear();
  bool empty() const { return entries_.empty(); }
  // Grows with every change: the renderer uploads only what changed.
  uint32_t version() const { return version_; }

  struct Entry {
    enum class Kind : uint8_t { Float, Vector, Matrix, Texture, FloatArray, VectorArray, MatrixArray } kind;
    int id;
    Vec4 value;                // numbers and vectors; textures: scale and offset are under <name>_ST
    Ref<Texture> texture;
    std::vector<Vec4> array;   // matrices take four each
  };
  const std::vector<Entry>& entries() const { return entries_; }  // sorted by id, then kind

 private:
  Entry& entry(int id, Entry::Kind kind);
  const Entry* find(int id, Entry::Kind kind) const;
  std::vector<Entry> entries_;
  uint32_t version_ = 1;
};

}  // namespace platform
