// Meshes from .obj files, the text form that every modelling program writes. Such files have the other hand: x points
// the other way.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace platform {

class Mesh;

struct ObjFile {
  std::vector<Vec3> positions, normals;  // no normals when the file has none
  std::vector<Vec2> uvs, copyNumbers;
  std::vector<int32_t> triangles;

  // Vertices, texture positions, normals and faces of any number of corners; everything else in the file is passed.
  // A line "copies 100" repeats the mesh in place, with each copy's number in x of the second texture positions.
  // Any thread may call it. Throws BadData with the line.
  static ObjFile read(std::string_view text);

  // Normals that are missing are computed.
  Mesh* toMesh(const std::string& name) &&;
};

}  // namespace platform
