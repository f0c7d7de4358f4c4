// Writes scene objects, as a program builds them, as the object templates that the client loads: models and effects.
//
//   Bytes model = WriteTemplate(hero, TemplateForm::Combined, resources);
//
// The node "bip001" is the root of the skeleton: what is below it are bones, which have no components. Renderers,
// animations, particles, cameras, 2D skeletons, effects and scripts with plain fields are written; other components are
// left out, with a warning.
#pragma once

#include "demo/pack/AssetFiles.h"
#include "platform/base/bytes.h"
#include "platform/object/scene_object.h"

namespace client {

enum class TemplateForm {
  Combined,  // textures, materials and animations lie in the file; for rows with the extra number 1
  Split,     // they are resources, and so may be objects below, which come with each instance then
};

// `resources` gives the numbers of what the file refers to: textures of particles and materials of effects in both
// forms.
Bytes WriteTemplate(const SceneObject& root, TemplateForm form, const NumberOf& resources);

}  // namespace client
