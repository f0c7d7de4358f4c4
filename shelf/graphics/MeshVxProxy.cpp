/*
 * Turns vectors, colours and indices into flat numbers and back by copying their memory. The
 * getters go through spread. The setters go through gather, which takes the item count from what
 * the mesh holds now, so they can change values but not sizes.
 */
#include "shelf/graphics/MeshVxProxy.h"

#include <algorithm>

#include "core/Errors.h"

namespace client {

// T is some numbers of type N and nothing else.
template <class N, class T>
static std::vector<N> spread(std::span<const T> items) {
  // Works because the items lie side by side without padding: 3 Vec3 are 36 bytes, so 9 floats.
  const auto* first = reinterpret_cast<const N*>(items.data());
  return {first, first + items.size_bytes() / sizeof(N)};
}

template <class T, class N>
static std::vector<T> gather(std::span<const N> numbers, size_t count) {
  // Counted in numbers, not items: 4 Vec3 need 4 * 12 / 4 = 12 floats. Fewer throw before anything
  // is copied, and further ones are ignored.
  const size_t needed = count * sizeof(T) / sizeof(N);
  if (numbers.size() < needed) throw OutOfRanceError();
  std::vector<T> items(count);
  std::copy_n(numbers.begin(), needed, reinterpret_cast<N*>(items.data()));
  return items;
}

std::vector<float> MeshVxProxy::GetVertices(const Mesh& mesh) { return spread<float, Vec3>(mesh.positions()); }
void MeshVxProxy::SetVertices(Mesh& mesh, std::span<const float> numbers) {
  mesh.setPositions(gather<Vec3>(numbers, mesh.positions().size()));
}

std::vector<float> MeshVxProxy::GetUV(const Mesh& mesh) { return spread<float, Vec2>(mesh.uvs(0)); }
void MeshVxProxy::SetUV(Mesh& mesh, std::span<const float> numbers) {
  mesh.setUVs(0, gather<Vec2>(numbers, mesh.uvs4(0).size()));
}

std::vector<float> MeshVxProxy::GetColors(const Mesh& mesh) { return spread<float, Color>(mesh.colors()); }
void MeshVxProxy::SetColors(Mesh& mesh, std::span<const float> numbers) {
  mesh.setColors(gather<Color>(numbers, mesh.colors32().size()));
}

std::vector<uint32_t> MeshVxProxy::GetTriangles(const Mesh& mesh) {
  return spread<uint32_t, int32_t>(mesh.triangles());
}
void MeshVxProxy::SetTriangles(Mesh& mesh, std::span<const uint32_t> indices) {
  mesh.setTriangles(gather<int32_t>(indices, mesh.triangles().size()));
}

Vec4 MaterialProxy::ConvertInputVectorData(std::span<const float> numbers) { return gather<Vec4>(numbers, 1)[0]; }
std::vector<Vec4> MaterialProxy::ConvertInputVectorDataArray(std::span<const float> numbers) {
  // The division rounds down, so 10 numbers give 2 vectors and the last 2 are left out.
  return gather<Vec4>(numbers, numbers.size() / 4);
}
std::vector<float> MaterialProxy::ConvertOutputVectorDataArray(std::span<const Vec4> vectors) {
  return spread<float>(vectors);
}

}  // namespace client
