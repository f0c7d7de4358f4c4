// StaticMeshMerger: makes few objects of many that never move. Those with the same shader, lightmap and texture become
// one mesh in the world's space, ten at most; its material has in arrays what theirs differed in.
//
//   StaticMeshMerger::Objects merged, leftWhole;
//   StaticMeshMerger::MergeStaticObject(roots, merged, leftWhole);
//   ...hide the roots that aren't in leftWhole
//
// The given objects stay as they are. Main thread only, and all within the call.
#pragma once

#include <span>
#include <vector>

#include "core/Platform.h"
#include "platform/object/scene_object.h"

namespace client {

struct StaticMeshMerger {
  using Objects = std::vector<Ref<SceneObject>>;
  static constexpr size_t m_nMaxMergeNum = 10;

  // Appends to the lists:
  //   listOutObject       the merged objects, which are the caller's
  //   listFilteredPref    roots of which nothing is merged: they are animated, have a shader that can't be merged, or
  //                       have nothing in common with others
  //   listFilteredObject  nodes without a mesh renderer, and all nodes of roots with such a shader
  static void MergeStaticObject(std::span<const Ref<SceneObject>> listInObject, Objects& listOutObject,
                                Objects& listFilteredPref, Objects* listFilteredObject = nullptr);
  // Ends a merged object with its mesh and material.
  static void DestroyMerged(SceneObject& merged);
};

}  // namespace client
