/*
 * Keeps property values in one vector sorted by id and place, so that lookups are binary searches
 * and one name can hold a number, a matrix, a texture and an array side by side. Setters end in
 * entry(), which finds or inserts the slot and gives the set a new version; those for numbers and
 * textures first check whether anything would change. Getters go through find().
 */
#include "platform/gfx/material/property_set.h"

#include <algorithm>

#include "platform/gfx/texture/texture.h"

namespace platform {

namespace {

using Kind = PropertySet::Entry::Kind;
using Place = PropertySet::Place;

constexpr auto placeOf = PropertySet::placeOf;

// There are four places, so id 5 owns the keys 20 to 23 and its texture has 22. The 64 bits keep
// large ids from overflowing.
constexpr int64_t keyOf(int id, Place place) { return int64_t(id) * 4 + int(place); }

bool before(const PropertySet::Entry& e, int64_t key) { return keyOf(e.id, placeOf(e.kind)) < key; }

}  // namespace

void PropertySet::changed() {
  // One counter serves all sets, so two sets share a version above 0 only when one was copied
  // whole from the other.
  static uint64_t last = 0;
  version_ = ++last;
}

const PropertySet::Entry* PropertySet::find(int id, Place place) const {
  const int64_t key = keyOf(id, place);
  const auto at = std::lower_bound(entries_.begin(), entries_.end(), key, before);
  return at != entries_.end() && keyOf(at->id, placeOf(at->kind)) == key ? &*at : nullptr;
}

// The reference holds until the next insertion. An entry that was there keeps its old kind, so
// callers whose place takes several kinds set it themselves.
PropertySet::Entry& PropertySet::entry(int id, Entry::Kind kind) {
  if (id < 0) throw OutOfRange("there is no shader property " + std::to_string(id));
  const int64_t key = keyOf(id, placeOf(kind));
  auto at = std::lower_bound(entries_.begin(), entries_.end(), key, before);
  if (at == entries_.end() || keyOf(at->id, placeOf(at->kind)) != key)
    at = entries_.insert(at, Entry{.kind = kind, .id = id, .value = {}, .texture = {}, .array = {}});
  changed();
  return *at;
}

// Callers write the same values again and again; those cost no new packing.
void PropertySet::setNumber(int id, Kind kind, Vec4 value) {
  const Entry* old = find(id, Place::Number);
  // The kind counts too: the number 1 and the vector (1, 1, 1, 1) are different content.
  if (old && old->kind == kind && old->value == value) return;
  Entry& e = entry(id, kind);
  e.kind = kind;
  e.value = value;
}

void PropertySet::setFloat(int id, float v) { setNumber(id, Kind::Float, Vec4(v)); }

void PropertySet::setVector(int id, Vec4 v) { setNumber(id, Kind::Vector, v); }

void PropertySet::setMatrix(int id, const Mat4& v) { entry(id, Kind::Matrix).array = {v[0], v[1], v[2], v[3]}; }

void PropertySet::setTexture(int id, Texture* v) {
  const Entry* old = find(id, Place::Texture);
  // Setting none where nothing was set adds no entry. Where a texture was set, the entry stays and
  // holds none.
  if (old ? old->texture == v : !v) return;
  entry(id, Kind::Texture).texture = v;
}

void PropertySet::setTextureScale(int id, Vec2 scale) {
  // Keeps the half that is not being set: scale (2, 2) over (1, 1, 0.5, 0) gives (2, 2, 0.5, 0).
  Vec4 both(1, 1, 0, 0);
  get(scaleOffsetId(id), both);
  setVector(scaleOffsetId(id), Vec4(scale.x, scale.y, both.z, both.w));
}

void PropertySet::setTextureOffset(int id, Vec2 offset) {
  Vec4 both(1, 1, 0, 0);
  get(scaleOffsetId(id), both);
  setVector(scaleOffsetId(id), Vec4(both.x, both.y, offset.x, offset.y));
}

void PropertySet::setArray(int id, Kind kind, std::span<const Vec4> v) {
  Entry& e = entry(id, kind);
  e.kind = kind;
  // An empty first upload fixes no length; the next one still can.
  if (e.array.empty()) {
    e.array.assign(v.begin(), v.end());
    return;
  }
  const size_t n = std::min(e.array.size(), v.size());
  std::copy_n(v.begin(), n, e.array.begin());
  std::fill(e.array.begin() + ptrdiff_t(n), e.array.end(), Vec4(0.0f));
}

void PropertySet::setFloatArray(int id, std::span<const float> v) {
  std::vector<Vec4> wide(v.size());
  for (size_t i = 0; i < v.size(); ++i) wide[i].x = v[i];
  setArray(id, Kind::FloatArray, wide);
}

void PropertySet::setVectorArray(int id, std::span<const Vec4> v) { setArray(id, Kind::VectorArray, v); }

void PropertySet::setMatrixArray(int id, std::span<const Mat4> v) {
  std::vector<Vec4> columns(v.size() * 4);
  // Entry 6 is column 2 of matrix 1.
  for (size_t i = 0; i < columns.size(); ++i) columns[i] = v[i / 4][glm::length_t(i % 4)];
  setArray(id, Kind::MatrixArray, columns);
}

bool PropertySet::get(int id, float& out) const {
  const Entry* e = find(id, Place::Number);
  if (e) out = e->value.x;
  return e;
}

bool PropertySet::get(int id, Vec4& out) const {
  const Entry* e = find(id, Place::Number);
  if (e) out = e->value;
  return e;
}

bool PropertySet::get(int id, Mat4& out) const {
  const Entry* e = find(id, Place::Matrix);
  // The four columns are there because setMatrix() is what fills entries of this place, and copies
  // take them whole.
  if (e) out = Mat4(e->array[0], e->array[1], e->array[2], e->array[3]);
  return e;
}

bool PropertySet::get(int id, Ref<Texture>& out) const {
  const Entry* e = find(id, Place::Texture);
  if (e) out = e->texture;
  return e;
}

bool PropertySet::getArray(int id, std::vector<Vec4>& out) const {
  const Entry* e = find(id, Place::Array);
  if (e) out = e->array;
  return e;
}

bool PropertySet::has(int id) const {
  // Number is the lowest place, so the search stops at the first entry of this id, whatever its
  // place.
  const auto at = std::lower_bound(entries_.begin(), entries_.end(), keyOf(id, Place::Number), before);
  return at != entries_.end() && at->id == id;
}

void PropertySet::copyFrom(const PropertySet& other) {
  if (&other == this || other.empty()) return;
  // Taking the whole set takes its version along, so equal content stays recognisable as equal.
  if (empty()) {
    *this = other;
    return;
  }
  for (const Entry& e : other.entries_) {
    const Kind kind = e.kind;
    // Replaces the kind and, for arrays, the length as well.
    entry(e.id, kind) = e;
  }
}

void PropertySet::clear() {
  if (empty()) return;
  entries_.clear();
  changed();
}

}  // namespace platform
