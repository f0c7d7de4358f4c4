// Login scenes: each folder of installation/scenes becomes a bundle that holds all that it needs. Its first asset is
// the folder's NAME.scene.json or NAME.tree.json; other files come along when they are referred to:
//
//   "@sky"                         a file of the same folder
//   "@grounds:paving"              one of that folder of the content
//   "@models/hero:stand"           or an animation of the glTF file there
//   "@varnel/filter/spread"        a shader of the client
//   {"model": "hero", ...}         in a tree: the model's objects, with this node's members, components and children.
//                                  A prop moves by itself, unless one of these is an Animation or an Animator
//   {"on": "v_weapon_r", ...}      a child of such a node that hangs on the model's object of this name
//   {"use": "@models/hero:cast"}   in a clip's .asset.json: that animation's curves too, and the events that tell
//                                  scripts of its start and its end
#pragma once

#include "demo/pack/PackJob.h"

namespace client {

inline const std::string kSceneFolder = "installation/scenes";

// By the names of their files, "terrace.assetbundle", checked as the client will load them. `yield` is told what they
// are made of. Throws SourceError.
std::map<std::string, Bytes> PackLoginScenes(const Sources& content, PackYield& yield);

}  // namespace client
