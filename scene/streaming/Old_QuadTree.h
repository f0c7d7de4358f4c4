// Old_QuadTree: the tree of the first scene files, whose nodes part the ground evenly and hold the numbers of entities.
// The client reads it only to get past it; tools can still build one, look at it and save it.
//
//   const auto tree = Old_QuadTree::Generate(3, {0, 0, 256, 256}, "map");
//   tree->AddObject(7, {10, 10, 4, 4});
//   tree->Cull(seen);
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
class SceneObject;
}  // namespace platform

namespace client {

class KerrowStream;

class Old_QuadTree {
 public:
  static constexpr int32_t QuadTreeVersion = 1;
  static inline float s_Height = 0;  // of the ground

  Old_QuadTree() = default;
  Old_QuadTree(const Old_QuadTree&) = delete;
  ~Old_QuadTree();
  // Split so many times, at most 10. Its rectangle lies in x and z.
  static std::unique_ptr<Old_QuadTree> Generate(int32_t maxLevel, const Rect& ground, const std::string& name);

  // --- The file. What is damaged throws; a node whose parent doesn't come before it is lost.

  static std::unique_ptr<Old_QuadTree> LoadQuadTree(KerrowStream& stream);
  void Save(KerrowStream& stream);
  uint32_t Length();  // of what that writes

  // --- One node

  std::string m_name;
  int32_t m_nMaxLevel = 0, m_nCurrentLevel = 0;
  float m_maxDis = 5;
  Vec2 m_min, m_max;
  std::vector<int32_t> m_vIndices;
  std::vector<std::unique_ptr<Old_QuadTree>> m_vTrees;  // left top, right top, left bottom, right bottom
  Old_QuadTree* m_parent = nullptr;

  Bounds bounds() const;
  // From its middle, in its own diagonals.
  float GetDistance(Vec3 from) const;
  // They share a tenth of either's area.
  bool Contains(const Rect& box) const;

  // --- With all below it

  // Where a box belongs: the deepest node that holds it, unless it lies across several and isn't small. None outside.
  Old_QuadTree* GetCurrentQuadTree(const Rect& box);
  Old_QuadTree* AddObject(int32_t index, const Rect& box);
  // Parents before their children.
  std::vector<Old_QuadTree*> GetAllTrees();
  std::vector<int32_t> GetObjectList();
  void ClearObj();
  // Appends what the nodes hold that CameraFrustumCuller sees. From the level s_nCulloffLevel on their boxes are shown.
  void Cull(std::vector<int32_t>& seen) const;

  // --- For developers: a flat box for each node, level above level

  static inline float s_HeightScale = 25, s_DefaultHeight = 0;
  static inline int32_t s_nCulloffLevel = 0;
  void GenObject();
  void SetShow(bool shown, bool withChildren);
  void SetHeightBias(float height, bool withChildren);
  void RemoveObject();

 private:
  void Split();
  Old_QuadTree& adopt(std::unique_ptr<Old_QuadTree> child);
  struct Share {
    float m_treeRatio = 0, m_selfRatio = 0;  // tenths of the node and of the box
    bool enough() const { return m_treeRatio >= 1 || m_selfRatio >= 1; }
  };
  Share shareOf(const Rect& box) const;
  void removeBox();

  Ref<SceneObject> m_obj;
  Ref<Material> m_material;
};

}  // namespace client
