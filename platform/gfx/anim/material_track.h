#pragma once

namespace platform {

// Lets clips drive material properties of renderers: "material._Color.a" is a part of a colour or vector,
// "material._Range" a number. The renderer gets a material of its own for it.
void addMaterialTracks();

}  // namespace platform
