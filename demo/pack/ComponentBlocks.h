// The blocks that some components have in template files, and scripts with their fields.
#pragma once

#include <optional>

#include "demo/pack/AssetFiles.h"
#include "platform/object/component.h"

namespace client {

struct ComponentBlock {
  int32_t token;
  bool special;  // a script and a block
  KerrowStream data;
};
// None for components without a block. `meshes` gives the places of the template's own meshes.
std::optional<ComponentBlock> WriteBlock(Component& component, const NumberOf& resources, const NumberOf& meshes);

// The one of eMeshType that the mesh is; eNormalMesh for a mesh of the template's own.
int32_t ShapeOf(const Mesh* mesh);

// Class, name and stored fields; those that aren't plain values are left out.
void WriteScript(KerrowStream& out, const Component& script);

}  // namespace client
