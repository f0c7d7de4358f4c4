// Components that have a block of their own in a template's file: animations, cameras, particles, figures with a 2D
// skeleton; and effects, which are a script with its fields and a block with the rest.
#pragma once

#include "core/streams/KerrowStream.h"
#include "resources/templates/EngineObjectConstructors.h"

namespace client {

// Another kind of component derives from this and stands in the table of OutterScriptHelper:
//
//   class LampConstructor final : public IOutterConstructor {
//     Component* Make(SceneObject& node, KerrowStream& data) override {
//       auto& lamp = node.add<Lamp>();
//       lamp.power = data.ReadFloat();
//       return &lamp;
//     }
//   };
class IOutterConstructor : public IEngineObjectConstructor {
 public:
  using GetMeshFunc = std::function<Mesh*(int32_t)>;

  // Gives access to the template's own meshes by their places.
  void Init(GetMeshFunc mesh) { m_fGetMesh = std::move(mesh); }
  // False when the block is no good; most only keep it until the component is made.
  virtual bool LoadData(KerrowStream data) {
    m_data = std::move(data);
    return true;
  }
  // The resources must be there until the component is made.
  bool LoadRelativeResource(const NeededResources& resources) override;
  // Throws BadData when the block is cut short.
  Component* Instantiate(SceneObject& node, InstantiatedObjects& master) final;

 protected:
  virtual Component* Make(SceneObject& node, KerrowStream& data) = 0;
  const NeededResources& Needed() const;
  bool HasNeeded() const { return m_dResourcesNeeded; }  // an interface's template gets them late
  // The material, or with an error one of this shader instead.
  Material* NeededMaterial(int32_t id, std::string_view substitute);

  GetMeshFunc m_fGetMesh;

 private:
  KerrowStream m_data;
  const NeededResources* m_dResourcesNeeded = nullptr;
};

class ISpecialScriptConstructor : public IOutterConstructor {
 public:
  ReflectionConstructor reflectData;  // the script

 protected:
  // The script on its node; none when it is of another class.
  template <class T>
  T* Script(SceneObject& node) {
    InstantiatedObjects none;
    return as<T>(reflectData.Instantiate(node, none));
  }
};

// Which constructor reads the block after a token; none for unknown ones.
struct OutterScriptHelper {
  static std::unique_ptr<IOutterConstructor> GetConstructor(int32_t token);
  static std::unique_ptr<ISpecialScriptConstructor> GetSpecialConstructor(int32_t token);
};

}  // namespace client
