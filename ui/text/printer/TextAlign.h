// Moving a finished line to where its alignment wants it.
#pragma once

#include <span>

#include "ui/text/printer/TextSettings.h"

namespace client {

// What keeps its shape in a justified line: a character. A line under or through one grows instead, and so has no gaps.
struct TextPart {
  size_t start;  // its first vertex
  bool grows = false;
};

// `line` are its vertices.
void Align(const TextSettings& settings, std::span<Vec3> line, float printedWidth, std::span<const TextPart> parts);
// The same where all characters have the same number of vertices.
void Align(const TextSettings& settings, std::span<Vec3> line, float printedWidth, size_t verticesPerCharacter);

}  // namespace client
