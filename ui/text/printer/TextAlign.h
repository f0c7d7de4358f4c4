// Moving a finished line to where its alignment wants it.
#pragma once

#include <span>

#include "ui/text/printer/TextSettings.h"

namespace client {

// `line` are its vertices, and `starts` tells at which of them each character begins.
void Align(const TextSettings& settings, std::span<Vec3> line, float printedWidth, std::span<const size_t> starts);
// The same where all characters have the same number of vertices.
void Align(const TextSettings& settings, std::span<Vec3> line, float printedWidth, size_t verticesPerCharacter);

}  // namespace client
