/*
 * Builds, reads, writes and searches a tree of rectangles on the ground, whose nodes hold the
 * numbers of entities. A tree comes from Generate, which splits a rectangle evenly, or from
 * LoadQuadTree, and both hang nodes in through adopt. Work on a whole tree mostly goes through
 * GetAllTrees, on whose order the file relies too, while Cull and GetCurrentQuadTree descend by
 * themselves and can stop early. Parents own their children; the developers' boxes share one
 * material, kept by the node on which GenObject was called.
 */
#include "scene/streaming/Old_QuadTree.h"

#include <algorithm>
#include <map>

#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/CameraFrustumCuller.h"
#include "scene/blocks/BlockIO.h"

namespace client {

Old_QuadTree::~Old_QuadTree() { removeBox(); }

// The child takes over the limits of its parent, so the file needs them just once, in its header.
// The node itself doesn't move when m_vTrees grows, which keeps the returned reference good.
Old_QuadTree& Old_QuadTree::adopt(std::unique_ptr<Old_QuadTree> child) {
  child->m_parent = this;
  child->m_nMaxLevel = m_nMaxLevel;
  child->m_maxDis = m_maxDis;
  return *m_vTrees.emplace_back(std::move(child));
}

std::unique_ptr<Old_QuadTree> Old_QuadTree::Generate(int32_t maxLevel, const Rect& ground, const std::string& name) {
  auto root = std::make_unique<Old_QuadTree>();
  root->m_name = name;
  root->m_nMaxLevel = std::min(maxLevel, 10);
  root->m_min = {ground.x, ground.y};
  root->m_max = {ground.xMax(), ground.yMax()};
  root->Split();
  return root;
}

// The recursion ends at m_nMaxLevel, so a child needs its level and corners before it is split in
// turn. A limit of 3 gives 1 + 4 + 16 + 64 = 85 nodes, a limit of 0 the root alone.
void Old_QuadTree::Split() {
  constexpr const char* kSuffixes[] = {"-lt", "-rt", "-lb", "-rb"};
  const Vec2 middle = (m_min + m_max) * 0.5f;
  for (int i = 0; i < 4 && m_nCurrentLevel < m_nMaxLevel; ++i) {
    Old_QuadTree& child = adopt(std::make_unique<Old_QuadTree>());
    // Top is the greater z: on a ground from 0 to 256, "-lt" gets x from 0 to 128 and z from 128
    // to 256.
    const bool right = i % 2, top = i < 2;
    child.m_name = m_name + kSuffixes[i];
    child.m_nCurrentLevel = m_nCurrentLevel + 1;
    child.m_min = {right ? middle.x : m_min.x, top ? middle.y : m_min.y};
    child.m_max = {right ? m_max.x : middle.x, top ? m_max.y : middle.y};
    child.Split();
  }
}

// The file

static constexpr char kNoParent[] = "none";

// The number of nodes follows from the file, or is told.
static size_t layoutHeader(BlockIO& io, Old_QuadTree& root, size_t nodes) {
  int32_t version = Old_QuadTree::QuadTreeVersion;
  io(version, root.m_nMaxLevel, root.m_maxDis);
  return io.count(nodes, 28);
}

// Gives its parent's name.
static std::string layoutNode(BlockIO& io, Old_QuadTree& node) {
  // One layout serves both ways: a writer stores this name, a reader overwrites it with the one in
  // the file.
  std::string parent = node.m_parent ? node.m_parent->m_name : kNoParent;
  io(node.m_name, parent, node.m_nCurrentLevel, node.m_min.x, node.m_max.x, node.m_min.y, node.m_max.y);
  io.list(node.m_vIndices);
  return parent;
}

std::unique_ptr<Old_QuadTree> Old_QuadTree::LoadQuadTree(KerrowStream& stream) {
  constexpr int32_t kMaxDepth = 64;
  BlockIO io = BlockIO::Reader(stream);
  auto root = std::make_unique<Old_QuadTree>();
  size_t left = layoutHeader(io, *root, 0);
  if (left == 0) return root;
  layoutNode(io, *root);

  std::map<std::string, std::pair<Old_QuadTree*, int32_t>> known{{root->m_name, {root.get(), 0}}};  // with its depth
  while (--left > 0) {
    auto node = std::make_unique<Old_QuadTree>();
    const std::string parentName = layoutNode(io, *node);
    // The node has been read whole before it is dropped, so the stream stands at the next one.
    if (parentName == kNoParent || !known.contains(parentName)) continue;
    const auto [parent, depth] = known[parentName];
    // Depth is counted along the links, not taken from the level in the file. It bounds the
    // recursion of Cull and of the destructor: a node may hang 64 steps below the root, but none
    // deeper.
    BlockIO::Require(depth < kMaxDepth, "the tree is too deep");
    Old_QuadTree& child = parent->adopt(std::move(node));
    known[child.m_name] = {&child, depth + 1};
  }
  return root;
}

void Old_QuadTree::Save(KerrowStream& stream) {
  BlockIO io = BlockIO::Writer(stream);
  // The list has parents before children, as LoadQuadTree needs them.
  const std::vector<Old_QuadTree*> nodes = GetAllTrees();
  layoutHeader(io, *this, nodes.size());
  for (Old_QuadTree* node : nodes) layoutNode(io, *node);
}

uint32_t Old_QuadTree::Length() {
  KerrowStream out;
  Save(out);
  return out.Length();
}

// Places

Bounds Old_QuadTree::bounds() const {
  const Vec2 middle = (m_min + m_max) * 0.5f, half = m_max - middle;
  // Up and down the box reaches a quarter of the diagonal, but at least 10: a node of 30 by 40 has
  // a diagonal of 50 and gets 12.5.
  return {{middle.x, s_Height, middle.y}, {half.x, std::max(10.f, glm::distance(m_min, m_max) / 4), half.y}};
}

float Old_QuadTree::GetDistance(Vec3 from) const {
  return glm::distance(from, bounds().center) / glm::distance(m_min, m_max);
}

Old_QuadTree::Share Old_QuadTree::shareOf(const Rect& box) const {
  Vec2 overlap = glm::min(m_max, Vec2(box.xMax(), box.yMax())) - glm::max(m_min, Vec2(box.x, box.y));
  for (const int axis : {0, 1})
    if (overlap[axis] == 0) overlap[axis] = 1;  // so that points and lines lie somewhere
  if (overlap.x < 0 || overlap.y < 0) return {};
  // For a 4 by 4 box inside a 128 by 128 node this is 160: 10 tenths of the box, but only about
  // 0.01 of the node. A box without area gets an infinite share of itself, which is enough.
  const float tenfold = overlap.x * overlap.y * 10;
  return {tenfold / ((m_max.x - m_min.x) * (m_max.y - m_min.y)), tenfold / (box.width * box.height)};
}

bool Old_QuadTree::Contains(const Rect& box) const { return shareOf(box).enough(); }

Old_QuadTree* Old_QuadTree::GetCurrentQuadTree(const Rect& box) {
  if (!Contains(box)) return nullptr;
  Old_QuadTree* best = nullptr;
  int32_t holders = 0;
  for (const auto& child : m_vTrees) {
    if (!child->Contains(box)) continue;
    if (++holders == 1 || child->shareOf(box).m_selfRatio > best->shareOf(box).m_selfRatio) best = child.get();
  }
  // Across several children, a box goes down only if it covers less than a fortieth of this node,
  // and then to the child with most of it, the first among equals. On the centre of a 256 by 256
  // node, a 4 by 4 box goes down, while one of 64 by 64 (0.625 tenths) stays.
  return holders == 1 || (holders > 1 && shareOf(box).m_treeRatio < 0.25f) ? best->GetCurrentQuadTree(box) : this;
}

// What it holds

Old_QuadTree* Old_QuadTree::AddObject(int32_t index, const Rect& box) {
  Old_QuadTree* node = GetCurrentQuadTree(box);
  if (node) node->m_vIndices.push_back(index);
  return node;
}

std::vector<Old_QuadTree*> Old_QuadTree::GetAllTrees() {
  std::vector<Old_QuadTree*> all, waiting{this};
  while (!waiting.empty()) {
    const Old_QuadTree& node = *all.emplace_back(waiting.back());
    waiting.pop_back();
    // Pushed in reverse, the children leave the stack in the order of m_vTrees.
    for (auto child = node.m_vTrees.rbegin(); child != node.m_vTrees.rend(); ++child) waiting.push_back(child->get());
  }
  return all;
}

std::vector<int32_t> Old_QuadTree::GetObjectList() {
  std::vector<int32_t> all;
  for (const Old_QuadTree* node : GetAllTrees())
    all.insert(all.end(), node->m_vIndices.begin(), node->m_vIndices.end());
  return all;
}

void Old_QuadTree::ClearObj() {
  for (Old_QuadTree* node : GetAllTrees()) node->m_vIndices.clear();
}

void Old_QuadTree::Cull(std::vector<int32_t>& seen) const {
  // A node out of view hides its whole branch, whatever its children hold.
  if (const Bounds box = bounds(); !CameraFrustumCuller::IsInFrustumAABB(box.center, box.extents)) return;
  seen.insert(seen.end(), m_vIndices.begin(), m_vIndices.end());
  // Boxes are only switched on here; SetShow is what switches them off.
  if (m_obj && m_nCurrentLevel >= s_nCulloffLevel) m_obj->setActive(true);
  for (const auto& child : m_vTrees) child->Cull(seen);
}

// For developers

void Old_QuadTree::GenObject() {
  constexpr int32_t kColorWithAlpha = 30004;
  RemoveObject();
  m_material = create<Material>(ShaderManager::Inst()->GetShader(kColorWithAlpha));
  m_material->setColor("_Color", {1, 1, 1, 0.25f});
  for (Old_QuadTree* node : GetAllTrees()) {
    const Vec2 size = node->m_max - node->m_min;
    node->m_obj = SceneObject::make(node->m_name);
    node->m_obj->transform().setLocalScale({size.x, 1, size.y});
    node->m_obj->add<MeshFilter>().setSharedMesh(PrimitiveFactory::GetPrimitive(eMeshType::ePrimitiveCube));
    node->m_obj->add<MeshRenderer>().setSharedMaterial(m_material.get());
  }
  // The boxes have no place until this call.
  SetHeightBias(0, true);
}

void Old_QuadTree::SetShow(bool shown, bool withChildren) {
  for (const Old_QuadTree* node : withChildren ? GetAllTrees() : std::vector{this})
    if (node->m_obj) node->m_obj->setActive(shown);
}

void Old_QuadTree::SetHeightBias(float height, bool withChildren) {
  for (const Old_QuadTree* node : withChildren ? GetAllTrees() : std::vector{this}) {
    Vec3 place = node->bounds().center;
    // Height follows the level, not the ground: with a scale of 25, level 2 floats 50 above the
    // root.
    place.y = s_HeightScale * float(node->m_nCurrentLevel) + s_DefaultHeight + height;
    if (node->m_obj) node->m_obj->transform().setPosition(place);
  }
}

void Old_QuadTree::RemoveObject() {
  for (Old_QuadTree* node : GetAllTrees()) node->removeBox();
}

void Old_QuadTree::removeBox() {
  destroy(std::exchange(m_obj, nullptr));
  destroy(std::exchange(m_material, nullptr));
}

}  // namespace client
