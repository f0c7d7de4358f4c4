// The clips of figures. Each animation of a figure's glTF file is called like a row of tables/animation.csv, and
// becomes a resource "FIGURE_ANIMATION" of the type anim; the table "objectanimationresid" tells the client which one
// is which.
#pragma once

#include "demo/pack/PackJob.h"

namespace client {

// NAME.gltf or NAME.glb of a model's folder; "" when there is neither.
std::string GltfOf(const std::string& folder, const std::string& name);

// The row of the figure that the job packs.
void AddClipsRow(PackJob& job, const std::vector<std::string>& clips);

}  // namespace client
