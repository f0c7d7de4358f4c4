// Simple shapes, one shared mesh each, and scene objects that show them.
#pragma once

#include "platform/gfx/mesh/mesh.h"
#include "platform/object/scene_object.h"

namespace platform {

enum class Shape { Quad, Cube };  // of size 1 around the origin; the quad faces -z

Mesh& sharedMesh(Shape shape);
// A new root with a filter and a renderer, plain white until it gets a material.
SceneObject* makePrimitive(Shape shape, const std::string& name);

}  // namespace platform
