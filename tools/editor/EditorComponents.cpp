/*
 * Holds small components for scene and animation work, a parser for a city's table row, and
 * helpers for post effects and animation events. These groups share no state with each other.
 * SceneModelData hands its object to SceneLevelManager, which sorts it into one of five containers
 * below a root. LegionPath joins the texts of its points into one route and draws the same points
 * as lines. JunTuanCity turns table cells into numbers and throws on a bad one.
 */
#include "tools/editor/EditorComponents.h"

#include "core/streams/KerrowStream.h"
#include "objects/animation/AnimationEventResouce.h"
#include "platform/assets/scenes.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/io/file.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/post/Blooms.h"
#include "render/post/Blurs.h"

namespace client {

void EditorBehaviour::describe(ClassOf<EditorBehaviour>& c) { c.name("EditorBehaviour").base<Component>(); }

void AnimatorRestart::ResetAnimator(SceneObject* obj) {
  if (!obj) return;
  if (Animator* animator = obj->get<Animator>()) {
    animator->advance(0);
    animator->restart();
  }
  // The list of children is copied first, so a change to it during the resets doesn't disturb the
  // loop. Each child comes back through this method, so the whole subtree is reached.
  if (resetChild)
    for (const Transform* child : std::vector(obj->transform().children())) ResetAnimator(&child->object());
}

void AnimatorRestart::describe(ClassOf<AnimatorRestart>& c) {
  c.name("AnimatorRestart").base<EditorBehaviour>().open("resetChild", &AnimatorRestart::resetChild);
  c.msg("ResetAnimator", &AnimatorRestart::ResetAnimator);
}

// --- Layers of 2D scenes

void SceneLevelManager::Bind(SceneObject& target, eSortingLayer layer) {
  // The index of a name is the number of its layer, so the order here must match eSortingLayer.
  static constexpr const char* names[] = {"FarEntitiesLayer", "TerrainLayer", "SceneEntitiesLayer", "DefaultLayer",
                                          "TopMostLayer"};
  static Ref<SceneObject> root, containers[std::size(names)];  // they may have been switched off since
  if (!root) root = findActive(activeScene());
  if (!root) root = SceneObject::make(activeScene());
  // All five containers are looked up or made on the way, not just the one asked for. One that was
  // found by name keeps its own parent and sorting group.
  for (int32_t i = 0; i < int32_t(std::size(names)); ++i) {
    Ref<SceneObject>& container = containers[i];
    if (!container) container = findActive(names[i]);
    if (!container) {
      container = SceneObject::make(names[i]);
      container->add<SortingGroup>().sortingLayer = i;  // the engine's layers have the same numbers
      container->transform().setParent(&root->transform(), Transform::Keep::World);
    }
    if (i == layer) target.transform().setParent(&container->transform(), Transform::Keep::World);
  }
}

void SceneModelData::setLayer(eSortingLayer layer) {
  m_layer = layer;
  SceneLevelManager::Bind(object(), layer);
}

void SceneModelData::describe(ClassOf<SceneModelData>& c) {
  // The stored layer is bound to the plain field, without the move that setLayer makes; the
  // BindToLayer message carries that out for it.
  c.name("SceneModelData").base<Component>().save("m_layer", &SceneModelData::m_layer);
  c.open("Layer", &SceneModelData::Layer, &SceneModelData::setLayer).msg("BindToLayer", &SceneModelData::BindToLayer);
}

// --- The legions' map

std::string LegionPoint::ToString() const {
  const Vec3 at = transform().localPosition();
  return toText(at.x) + "_" + toText(at.z) + ";";
}

void LegionPoint::describe(ClassOf<LegionPoint>& c) {
  c.name("LegionPoint").base<Component>().msg("ToString", &LegionPoint::ToString);
}

std::string LegionPath::text(int32_t id) const {
  std::string all = toText(id) + ":";
  for (auto point = points.rbegin(); point != points.rend(); ++point)
    if (*point) all += (*point)->ToString();
  // Without any point the text is just "5:", which ends in a colon and stays whole, so the result
  // is "5:|". The colon also means that back() never meets an empty string.
  if (all.back() == ';') all.pop_back();
  return all + "|";
}

void LegionPath::onLate() {
  // Counting from 1 pairs each point with the one before it and does nothing for an empty list. A
  // null point leaves out both lines that would touch it.
  for (size_t i = 1; i < points.size() && debug::drawing(); ++i)
    if (points[i - 1] && points[i])
      debug::line(points[i - 1]->transform().position(), points[i]->transform().position(), {0, 1, 1, 1});
}

void LegionPath::describe(ClassOf<LegionPath>& c) {
  c.name("LegionPath").base<Component>();
  c.open("fromId", &LegionPath::fromId).open("toId", &LegionPath::toId).open("points", &LegionPath::points);
  c.msg("GetPathsString", &LegionPath::GetPathsString).msg("GetInversePathsString", &LegionPath::GetInversePathsString);
}

void JunTuanCity::Parse(std::span<const std::string> cells) {
  // Cell 9 needs two characters because its first and last are cut off below: "[3,7]" gives "3,7",
  // then 3 and 7.
  if (cells.size() < 11 || cells[9].size() < 2) throw BadData("the row of a city is too short");
  const auto whole = [](std::string_view cell) {
    const std::optional<int32_t> number = parseInt32(cell);
    if (!number) throw BadData("\"" + std::string(cell) + "\" in the row of a city is no number");
    return *number;
  };
  // The row is read into a separate city, so a throw from any cell, or from the connections after
  // it, leaves the old values as they were.
  JunTuanCity city{.id = whole(cells[0]),
                   .type = whole(cells[5]),
                   .area = whole(cells[4]),
                   .seasonId = whole(cells[2]),
                   .stepId = whole(cells[3]),
                   .x = whole(cells[7]),
                   .y = whole(cells[8]),
                   .mName = cells[1],
                   .res = cells[6],
                   .dropname = cells[10]};
  for (const std::string& one : split(cells[9].substr(1, cells[9].size() - 2), ","))
    city.connects.push_back(whole(one));
  *this = std::move(city);
}

// --- Others

std::vector<std::pair<ePostEffectType, const ClassInfo*>> PostEffectEditorConfig::Types() {
  return {{ePostEffectType::eBloom, &classOf<Bloom>()}, {ePostEffectType::eDepthOfField, &classOf<DepthOfField>()}};
}

void EditorUtils::LoadAnimationBytes(const std::string& path) {
  if (!fileExists(path)) return;
  KerrowStream stream(readFile(path));
  AnimationEventResouce::LoadFromStream(stream);
}

}  // namespace client
