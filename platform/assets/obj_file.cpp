/*
 * Reads the text of an .obj file line by line and makes a mesh of it. Places, UVs and normals are
 * gathered in lists; a face turns its corners into vertices, shared where all three indices agree,
 * and cut() splits it into triangles. A line "copies" repeats the finished mesh and numbers the
 * copies in a second set of UVs. Faces can refer only to what stands above them.
 */
#include "platform/assets/obj_file.h"

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>
#include <map>

#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/registry/registry.h"

namespace platform {

// Into triangles, which go the other way round. One corner after the other comes off, as a face may have notches.
static void cut(std::vector<int32_t> face, const std::vector<Vec3>& positions, std::vector<int32_t>& triangles) {
  const auto turn = [&](int32_t a, int32_t b, int32_t c) {
    return glm::cross(positions[size_t(b)] - positions[size_t(a)], positions[size_t(c)] - positions[size_t(b)]);
  };
  // The sum over a fan from the first corner gives the direction of the whole face even with
  // notches, because triangles that lie outside it count negative. Left and right below are
  // measured against it.
  Vec3 normal(0);
  for (size_t i = 2; i < face.size(); ++i) normal += turn(face[0], face[i - 1], face[i]);
  const auto isLeft = [&](int32_t a, int32_t b, int32_t c) { return glm::dot(turn(a, b, c), normal) > 0; };
  const auto corner = [&](size_t i) { return face[i % face.size()]; };
  const auto isNotch = [&](size_t i) { return isLeft(corner(i + 1), corner(i), corner(i - 1)); };

  std::vector<int32_t> notches;  // no other corner can lie within what comes off
  // Runs from 1 to face.size(), which wraps to the first corner; at 0 the i - 1 in isNotch() would
  // wrap below zero.
  for (size_t i = 1; i <= face.size(); ++i)
    if (isNotch(i)) notches.push_back(corner(i));
  // Corner b can go when it is no notch itself and no notch lies within the triangle a, b, c or on
  // its side from a to c. The strict comparisons keep a, b and c from blocking themselves.
  const auto comesOff = [&](size_t i) {
    const int32_t a = corner(i - 1), b = corner(i), c = corner(i + 1);
    return !isNotch(i) && std::ranges::none_of(notches, [&](int32_t p) {
      return isLeft(a, b, p) && isLeft(b, c, p) && !isLeft(a, c, p);
    });
  };
  while (face.size() > 2) {
    size_t i = 1;
    while (i < face.size() && !comesOff(i)) ++i;  // the first one comes off last, and from crooked faces
    // A square 0 1 2 3 gives 0 2 1 and then 0 3 2. Each round takes one corner away, so the loop
    // ends; faces with fewer than three corners give nothing.
    triangles.insert(triangles.end(), {corner(i - 1), corner(i + 1), corner(i)});
    face.erase(face.begin() + ptrdiff_t(i % face.size()));
  }
}

ObjFile ObjFile::read(std::string_view text) {
  std::vector<Vec3> places, normals;
  std::vector<Vec2> uvs;
  // A vertex for each different corner.
  std::map<std::array<int32_t, 3>, int32_t> corners;
  ObjFile file;
  auto& [positions, vertexNormals, vertexUvs, copyNumbers, triangles] = file;

  int line = 0, copies = 0;
  const auto wrong = [&](const std::string& what) { return BadData("line " + std::to_string(line) + ": " + what); };
  for (const std::string_view one : splitViews(text, "\n")) {
    ++line;
    const std::vector<std::string_view> words = splitViews(one, " \t\r", Empty::Drop);
    if (words.empty()) continue;
    const auto number = [&](size_t i) {
      const auto value = i < words.size() ? parseDouble(words[i]) : std::nullopt;
      if (!value) throw wrong("a number is missing");
      return float(*value);
    };
    // Negating x mirrors the shape, which also turns its faces round; cut() makes up for that by
    // swapping two corners of each triangle.
    if (words[0] == "v") places.push_back({-number(1), number(2), number(3)});
    if (words[0] == "vn") normals.push_back({-number(1), number(2), number(3)});
    if (words[0] == "vt") uvs.push_back({number(1), number(2)});
    if (words[0] == "copies") {
      // The test is negated so that NaN fails as well. A fraction is cut off: 2.5 makes 2 copies.
      if (!(number(1) >= 1 && number(1) <= 100)) throw wrong("there are 1 to 100 copies");
      copies = int(number(1));
    }
    // Lines with other words are passed over without an error.
    if (words[0] != "f") continue;

    std::vector<int32_t> face;
    for (size_t i = 1; i < words.size(); ++i) {
      const std::vector<std::string_view> parts = splitViews(words[i], "/");
      // Numbers begin at 1, or at -1 from the end.
      const auto index = [&](size_t part, size_t size) -> int32_t {
        // In "7//2" the middle part is empty, so the corner has no UV and gets -1.
        if (part >= parts.size() || parts[part].empty()) return -1;
        const int32_t value = parseInt32(parts[part]).value_or(0);
        // With 8 places, both 8 and -1 give 7. The sum is done in 64 bits so that it can't
        // overflow. Text that is no whole number has become 0, which is refused below.
        const int64_t place = value > 0 ? int64_t(value) - 1 : int64_t(size) + value;
        if (value == 0 || place < 0 || place >= int64_t(size)) throw wrong("there is no " + std::string(parts[part]));
        return int32_t(place);
      };
      const std::array corner{index(0, places.size()), index(1, uvs.size()), index(2, normals.size())};
      if (corner[0] < 0) throw wrong("a corner has no place");
      // A place used with another UV or normal becomes a vertex of its own. For a known corner
      // emplace() adds nothing and returns the vertex it already has.
      const auto [vertex, isNew] = corners.emplace(corner, int32_t(positions.size()));
      if (isNew) {
        positions.push_back(places[size_t(corner[0])]);
        vertexUvs.push_back(corner[1] < 0 ? Vec2() : uvs[size_t(corner[1])]);
        vertexNormals.push_back(corner[2] < 0 ? Vec3() : normals[size_t(corner[2])]);
      }
      face.push_back(vertex->second);
    }
    cut(std::move(face), positions, triangles);
  }
  if (triangles.empty()) throw BadData("there are no faces");

  const size_t vertices = positions.size(), indices = triangles.size();
  // Checked before anything is repeated, so a small file can't grow without bound.
  if (copies && indices * size_t(copies) > 3'000'000) throw BadData("the copies have more than a million triangles");
  // The vertices so far are copy 0. Even "copies 1" gives the mesh its second set of UVs.
  if (copies) copyNumbers.resize(vertices);
  for (int copy = 1; copy < copies; ++copy) {
    for (size_t i = 0; i < vertices; ++i) {
      positions.push_back(positions[i]);
      vertexUvs.push_back(vertexUvs[i]);
      vertexNormals.push_back(vertexNormals[i]);
      copyNumbers.emplace_back(copy, 0);
    }
    // With 24 vertices, index 5 becomes 53 in copy 2.
    for (size_t i = 0; i < indices; ++i) triangles.push_back(triangles[i] + copy * int32_t(vertices));
  }
  // An empty list tells toMesh() to compute the normals. If the file has even one, nothing is
  // computed for corners without.
  if (normals.empty()) vertexNormals.clear();
  return file;
}

Mesh* ObjFile::toMesh(const std::string& name) && {
  auto* mesh = create<Mesh>();
  mesh->setName(name);
  mesh->setPositions(std::move(positions));
  mesh->setUVs(0, std::move(uvs));
  if (!copyNumbers.empty()) mesh->setUVs(1, std::move(copyNumbers));
  mesh->setTriangles(std::move(triangles));
  // Must come after the positions and triangles are set, as normals are computed from them.
  if (normals.empty())
    mesh->recalculateNormals();
  else
    mesh->setNormals(std::move(normals));
  return mesh;
}

}  // namespace platform
