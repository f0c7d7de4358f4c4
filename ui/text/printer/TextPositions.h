// Where the characters of a wrapped text stand when it is printed: for fingers, carets and selections.
#pragma once

#include <string_view>
#include <vector>

#include "ui/text/printer/TextSettings.h"

namespace client {

struct CharacterPositions {
  std::vector<Vec3> points;
  std::vector<int> indices;  // into the text
};

// A point for each place where a caret can stand, in the middle of its line. There is always one.
CharacterPositions PrintApproximateCharacterPositions(const TextSettings& settings, std::u16string_view text);
// The index of the nearest of these places: on the nearest line, and the later one of two.
int GetApproximateCharacterIndex(const CharacterPositions& stops, Vec2 position);

// Two points for each visible character: its lower left and its upper right corner.
CharacterPositions PrintExactCharacterPositions(const TextSettings& settings, std::u16string_view text);
// The index of the first of these boxes that holds the position, or -1.
int GetExactCharacterIndex(const CharacterPositions& boxes, Vec2 position);

// Appends a quad for the caret at `end` and one for each line between `start` and `end`, to the lists that are given.
void PrintCaretAndSelection(const TextSettings& settings, std::u16string_view text, int start, int end,
                            std::vector<Vec3>* caret, std::vector<Vec3>* highlight);

}  // namespace client
