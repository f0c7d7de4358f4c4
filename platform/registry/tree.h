// Trees: scene objects with their components as JSON, for templates and scenes that people write by hand.
//
//   {"name": "dialog", "layer": 5, "pos": [0, 10, 0], "euler": [0, 0, 90], "scale": [1, 1, 1], "active": true,
//    "components": [{"id": 7, "type": "startui.Image", "enabled": true,
//                    "fields": {"sprite": "@panel", "color": [1, 1, 1, 0.5]}}],
//    "children": [...]}
//
// Everything but the name may be left out. A field that refers to something says "#7" for the object or component with
// this id in the same file, and "@panel" or "@common:panel" for an asset. Where a component is wanted, the name of its
// object will do.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/json.h"
#include "platform/object/scene_object.h"

namespace platform {

struct TreeLinks {
  // The asset called "panel" or "common:panel"; nullptr when there is none.
  std::function<Object*(const std::string& name, const ClassInfo& wanted)> asset;
  // The name of an asset that a written tree refers to; "" leaves it out.
  std::function<std::string(const Object& asset)> nameOf;
  // Hears of every fault with its place, and the tree is built without it. Without this the first one throws BadData.
  std::function<void(const std::string& place, const std::string& what)> fault;
};

// A template: it sleeps outside the world until it is cloned, and so do the objects below it.
SceneObject* readTree(const Json& tree, const TreeLinks& links = {});
// Several at once, which may refer to each other.
std::vector<SceneObject*> readTrees(const Json& trees, const TreeLinks& links = {});
// Puts a sleeping tree itself into the world, as a root; its components wake.
void awaken(SceneObject& root);

// Only what differs from a new object and new components.
Json writeTree(const SceneObject& root, const TreeLinks& links = {});

}  // namespace platform
