// Skinning on the processor: where a mesh's vertices are in a pose. Shaders do the same for what they draw.
#pragma once

#include <span>

#include "platform/base/math.h"

namespace platform {

class Mesh;
class SkinnedMeshRenderer;

// Writes positions and normals of the posed mesh; `normals` is empty for a mesh without any. `pose` holds a matrix for
// each bone that the mesh names, from where its vertices were bound to where they are wanted, and behind them one for
// vertices that no bone holds.
void skin(const Mesh& mesh, std::span<const Mat4> pose, std::span<Vec3> positions, std::span<Vec3> normals);

// Makes `into` a plain mesh that shows the renderer's current pose when it is drawn at the renderer's place and turn
// with scale 1. May be called again and again with the same mesh.
void bake(const SkinnedMeshRenderer& renderer, Mesh& into);

}  // namespace platform
