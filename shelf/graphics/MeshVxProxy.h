// Meshes and shader values as plain rows of numbers, and back. Setters keep the mesh's counts, and throw OutOfRange
// when they are given too few numbers.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "core/Platform.h"
#include "platform/gfx/mesh/mesh.h"

namespace client {

struct MeshVxProxy {
  static std::vector<float> GetVertices(const Mesh& mesh);  // x, y, z
  static void SetVertices(Mesh& mesh, std::span<const float> numbers);
  static std::vector<float> GetUV(const Mesh& mesh);  // u, v of the first set
  static void SetUV(Mesh& mesh, std::span<const float> numbers);
  static std::vector<float> GetColors(const Mesh& mesh);  // r, g, b, a
  static void SetColors(Mesh& mesh, std::span<const float> numbers);
  static std::vector<uint32_t> GetTriangles(const Mesh& mesh);
  static void SetTriangles(Mesh& mesh, std::span<const uint32_t> indices);
};

struct MaterialProxy {
  static Vec4 ConvertInputVectorData(std::span<const float> numbers);
  // What is left over is dropped.
  static std::vector<Vec4> ConvertInputVectorDataArray(std::span<const float> numbers);
  // Always the same array.
  static const std::array<float, 4>& ConvertOutputVectorData(Vec4 v) { return s_Temp = {v.x, v.y, v.z, v.w}; }
  static std::vector<float> ConvertOutputVectorDataArray(std::span<const Vec4> vectors);

 private:
  static inline std::array<float, 4> s_Temp{};
};

}  // namespace client
