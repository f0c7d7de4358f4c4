// Small components and lists for those who make scenes, models and effects.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/object/component.h"
#include "render/post/PostEffectType.h"

namespace client {

// Base of components that exist for the editor.
class EditorBehaviour : public Component {
 public:
  static void describe(ClassOf<EditorBehaviour>& c);
};

// Lets the animators of its object begin their states anew, each time that it is enabled.
class AnimatorRestart final : public EditorBehaviour {
 public:
  bool resetChild = true;  // those below it too
  void ResetAnimator(SceneObject* obj);

  void onEnabled() override { ResetAnimator(&object()); }
  static void describe(ClassOf<AnimatorRestart>& c);
};

// Keeps the objects of a 2D scene below a root that is called like the scene, in a container for each sorting layer.
struct SceneLevelManager {
  // Makes root and containers where they are missing. Nothing moves for a number that is no layer.
  static void Bind(SceneObject& target, eSortingLayer layer);
};

// The layer of a model in a 2D scene; setting it moves the model into that layer's container.
class SceneModelData final : public Component {
 public:
  eSortingLayer Layer() const { return m_layer; }
  void setLayer(eSortingLayer layer);
  static void describe(ClassOf<SceneModelData>& c);

 private:
  void BindToLayer() { setLayer(m_layer); }
  eSortingLayer m_layer = eSortingLayer::eDefault;
};

// A way of the legions from one city to another, through the places of its points.
class LegionPoint final : public Component {
 public:
  std::string ToString() const;  // its local x and z: "1.5_2;"
  static void describe(ClassOf<LegionPoint>& c);
};

class LegionPath final : public Component {
 public:
  int32_t fromId = 0, toId = 0;
  std::vector<Ref<LegionPoint>> points;

  // A city, and the points from the last to the first: "5:3_4.25;1.5_2|".
  std::string GetPathsString() const { return text(toId); }
  std::string GetInversePathsString() const { return text(fromId); }

  void onLate() override;  // draws it
  static void describe(ClassOf<LegionPath>& c);

 private:
  std::string text(int32_t id) const;
};

// A city of the legions, as a row of their table has it.
struct JunTuanCity {
  int32_t id = 0, type = 0, area = 0, seasonId = 0, stepId = 0, x = 0, y = 0;
  std::string mName, res, dropname;
  std::vector<int32_t> connects;
  // Eleven cells; throws BadData for fewer, and for a number that is none.
  void Parse(std::span<const std::string> cells);
};

// The post effects that can be edited, in order, with the classes that have their fields.
struct PostEffectEditorConfig {
  static std::vector<std::pair<ePostEffectType, const ClassInfo*>> Types();
};

struct EditorUtils {
  // Fills the tables of animation events from a file, if it is there.
  static void LoadAnimationBytes(const std::string& path);
};

}  // namespace client
