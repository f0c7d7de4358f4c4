// Rig: the bones, pictures and animations of a 2D figure, as read from its text. Lengths are pixels, turns degrees
// against the clock, and what is left out is 0, or 1 for a scale.
//
//   {"bones": [{"name": "body"}, {"name": "arm", "parent": "body", "at": [20, 8], "turn": 30, "scale": [1, 1]}],
//    "slots": [{"name": "sleeve", "bone": "arm", "picture": "arm", "color": [1, 1, 1, 1]}],      back to front
//    "skins": {"default": {"arm": {"region": "arm_blue", "at": [12, 0], "cells": 1}},            middle, on its bone
//              "red": {"arm": {"region": "arm_red", "at": [12, 0]}}},                            the rest as default
//    "animations": {"wave": {"bones": {"arm": {"turn": [[0, 0], [0.5, 40], [1, 0]], "move": [[0, 0, 2]],
//                                              "scale": [[0, 1, 1]]}},                           on top of the bone's own
//                            "slots": {"sleeve": [[0.5, "fist"], [0.9, ""]]}}}}                  pictures, in steps
//
// Parents stand before their children, and keys in the order of their seconds. A picture that is to be warped needs
// several cells a side. The atlas is a text of its own, with rectangles from the bottom left:
//
//   {"size": [256, 128], "regions": {"arm_blue": [0, 0, 48, 16]}}
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/geometry.h"
#include "platform/base/ordered_map.h"

namespace platform {

// Within its parent.
struct Placement {
  Vec2 at;
  float turn = 0;
  Vec2 scale{1, 1};
  Mat3 matrix() const;
  static Placement of(const Mat3& matrix);  // a mirror image has a negative scale.y
};

struct Rig {
  // Throws BadData, which names the fault.
  static Rig read(std::string_view skeleton, std::string_view atlas);

  struct Bone {
    std::string name;
    int parent = -1;
    Placement rest;
  };
  struct Slot {
    std::string name;
    int bone = 0;
    int picture = -1;  // among pictureNames; -1: none
    Color color = Color::white();
  };
  struct Picture {
    Placement place;
    Vec2 size;
    Rect uv;
    int cells = 0;  // 0: the skin doesn't have it
  };
  using Skin = std::vector<Picture>;  // like pictureNames

  template <class T>
  struct Key {
    float time;
    T value;
  };
  struct BoneKeys {
    int bone;
    std::vector<Key<Vec2>> move, scale;
    std::vector<Key<float>> turn;
  };
  struct SlotKeys {
    int slot;
    std::vector<Key<int>> pictures;
  };
  struct Clip {
    float length = 0;
    std::vector<BoneKeys> bones;
    std::vector<SlotKeys> slots;
  };

  std::vector<Bone> bones;
  std::vector<Slot> slots;
  std::vector<std::string> pictureNames;
  OrderedMap<std::string, Skin> skins;
  OrderedMap<std::string, Clip> clips;

  // -1 when there is none.
  int findBone(std::string_view name) const;

  struct Pose {
    std::vector<Placement> bones;
    std::vector<int> pictures;  // by slot
  };
  // As the clip has it after these seconds; without one, at rest.
  void sample(const Clip* clip, float time, Pose& pose) const;
};

}  // namespace platform
