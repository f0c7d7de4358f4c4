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
  // A number and a vector of one name share a place: the last one set counts. A number reads as a vector of four equal
  // parts, a vector as its first part.
  void setFloat(int id, float v);
  void setInt(int id, int v) { setFloat(id, float(v)); }
  void setVector(int id, Vec4 v);
  void setColor(int id, const Color& v) { setVector(id, Vec4(v)); }
  void setMatrix(int id, const Mat4& v);
  void setTexture(int id, Texture* v);  // none: the shader's default
  void setTextureScale(int id, Vec2 scale);
  void setTextureOffset(int id, Vec2 offset);
  // The first upload fixes an array's length; shorter data fill the rest with zeros, longer data lose it.
  void setFloatArray(int id, std::span<const float> v);
  void setVectorArray(int id, std::span<const Vec4> v);
  void setMatrixArray(int id, std::span<const Mat4> v);

  // What was set; false leaves `out` alone.
  bool get(int id, float& out) const;
  bool get(int id, Vec4& out) const;
  bool get(int id, Mat4& out) const;
  bool get(int id, Ref<Texture>& out) const;
  bool getArray(int id, std::vector<Vec4>& out) const;  // numbers in x, matrices as four columns
  bool has(int id) const;

  void copyFrom(const PropertySet& other);  // adds and replaces
  void clear();
  bool empty() const { return entries_.empty(); }
  // Changes with every change, and is the same only for equal content: the renderer packs only what changed.
  uint64_t version() const { return version_; }

  struct Entry {
    enum class Kind : uint8_t { Float, Vector, Matrix, Texture, FloatArray, VectorArray, MatrixArray } kind;
    int id;
    Vec4 value;  // numbers (four times) and vectors; textures: scale and offset are under <name>_ST
    Ref<Texture> texture;
    std::vector<Vec4> array;  // matrices take four each
  };
  const std::vector<Entry>& entries() const { return entries_; }  // sorted by id, then kind

  // What one name may hold side by side.
  enum class Place : uint8_t { Number, Matrix, Texture, Array };
  static constexpr Place placeOf(Entry::Kind kind) {
    return kind <= Entry::Kind::Vector    ? Place::Number
           : kind == Entry::Kind::Matrix  ? Place::Matrix
           : kind == Entry::Kind::Texture ? Place::Texture
                                          : Place::Array;
  }
  const Entry* find(int id, Place place) const;

 private:
  Entry& entry(int id, Entry::Kind kind);
  void setNumber(int id, Entry::Kind kind, Vec4 value);
  void setArray(int id, Entry::Kind kind, std::span<const Vec4> v);
  void changed();
  std::vector<Entry> entries_;
  uint64_t version_ = 0;
};

}  // namespace platform
