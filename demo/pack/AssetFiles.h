// Writes engine objects as the asset files that the client loads: each ends with its end token, and such files may
// follow one another within a template. Materials take the numbers of shaders and properties from the ShaderManager.
#pragma once

#include <functional>

#include "core/streams/KerrowStream.h"
#include "platform/gfx/anim/clip.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/transform.h"
#include "resources/types/FontData.h"

namespace client {

// The number by which a file refers to an object; -1 for one that it can't refer to.
using NumberOf = std::function<int32_t(const Object& object)>;

// With the two strongest bones of each vertex. Throws for more than 65536 vertices.
void WriteMesh(KerrowStream& out, const Mesh& mesh);
void WriteTexture(KerrowStream& out, const Texture2D& texture);
// `textures` gives resources, or the places of a template's own textures.
void WriteMaterial(KerrowStream& out, const Material& material, const NumberOf& textures);
void WriteSkeleton(KerrowStream& out, const std::vector<const Transform*>& bones);
void WriteClip(KerrowStream& out, const AnimationClip& clip);
// Bitmap fonts that share a texture.
void WriteFonts(KerrowStream& out, const std::vector<FontData>& fonts, const Texture2D& texture);

}  // namespace client
