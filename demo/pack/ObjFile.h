// Meshes from .obj files, the text form that every modelling program writes. Such files have the other hand: x points
// the other way.
#pragma once

#include <string>
#include <string_view>

#include "core/Platform.h"

namespace platform {
class Mesh;
}

namespace client {

// Vertices, texture positions, normals and faces of any number of corners; everything else in the file is passed.
// A line "copies 100" repeats the mesh in place, with each copy's number in x of the second texture positions.
// Normals that are missing are computed. Throws BadData with the line.
Mesh* ReadObj(std::string_view text, const std::string& name);

// From then on bundles that are opened for packing may hold such files.
void AddObjImporter();

}  // namespace client
