// MasterCopy: a template's objects, made once and asleep. Instances are clones of them.
//
//   MasterCopy master(loader.GetResult());
//   ...each frame until true:
//   master.Build(frameTime, 0.01f);
//   ...
//   SceneObject* figure = master.Clone(layer);     // asleep, too
//
// Main thread only.
#pragma once

#include "resources/loaders/Steps.h"
#include "resources/templates/EngineObjectConstructors.h"

namespace client {

class GameObjectOption;

class MasterCopy {
 public:
  explicit MasterCopy(std::shared_ptr<PrefabDataBundle> data) : m_data(std::move(data)) {}
  ~MasterCopy();
  MasterCopy(const MasterCopy&) = delete;

  // Makes some of it: see ResourceLoaderBase::ProceedParsing. Throws when the template is no good.
  bool Build(double lastFrameTime, float timeOut);
  // Sets the references between its objects. Build does that; again when resources were given only afterwards.
  void Complete();
  // The root, once all is there.
  SceneObject* Root() const { return m_root.get(); }

  // A new instance with its GameObjectOption, on a culling layer. What hangs on it comes with it.
  SceneObject* Clone(int32_t layer) const;
  // At an instance's end: tells the resources of what hangs on it; destroys it, with the parts that found no bone.
  void ReleaseParts(const Value& whole) const;
  static void End(SceneObject& instance);

 private:
  Steps BuildAll();
  void MakePlan(const std::vector<Component*>& components);
  void HangUp(const std::vector<Transform*>& nodes, int32_t layer, GameObjectOption& option) const;

  const std::shared_ptr<PrefabDataBundle> m_data;
  Steps m_steps;
  int32_t m_nCheckTimeOutCount = 0;  // steps since Build was called
  Ref<SceneObject> m_holder, m_root;
  InstantiatedObjects m_objects;

  // What clones need. Master and clones have the same shape, so a node is known by its place in the tree, depth first.
  struct Part {
    size_t node, component;  // the component's place on the node
    eGOOComponent kind;
  };
  struct Hanging {
    std::optional<size_t> node;                       // none: it stands alone
    std::shared_ptr<IEngineGameObjectResource> what;  // none: there is no place for it
    std::string fault;                                // told with each instance
  };
  std::vector<Part> m_parts;  // what GameObjectOption lists
  std::vector<Hanging> m_hanging;
  size_t m_nodes = 0, m_firstBone = 0, m_lastBone = 0;  // the skeleton's; equal when there is none
  std::vector<std::string> m_lisBoneName;
  bool m_bHasAniamiton = false;
  mutable bool m_bHangs = false;
};

}  // namespace client
