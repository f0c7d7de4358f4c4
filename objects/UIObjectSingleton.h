// UIObjectSingleton: templates, effects and pictures of the interface by their names in the table "uiinfo". It loads
// each resource once and keeps it until it is told to unload it.
//
//   SceneObject* view = UIObjectSingleton::Inst()->CreateUIByName("bag", 0, {}, bind<&Bag::onLoaded>(this), 0);
//   ...
//   UIObjectSingleton::Inst()->DestroyUIByName("bag", view, true);
//
// What was asked for before and is there is returned, and nobody calls back. Else the callback gets it, each caller an
// instance of its own; or none, when the load fails or has just failed, but never before the next frame. Scripts go
// through UIResFacade.
#pragma once

#include "core/frame/Singleton.h"
#include "platform/object/scene_object.h"
#include "resources/Resource.h"

namespace platform {
class Texture;
}

namespace client {

class UIInfoCsv;

using OnUIResourceLoaded = Delegate<void(const Value& loaded, int32_t useId, const Value& userData)>;

class UIObjectSingleton : public SingletonOf<UIObjectSingleton> {
 public:
  UIObjectSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eUIResourceSingleton, eSingletonDeclare::eUIResourceSingleton) {}

  // The last three are those of ResourceSingleton::LoadResourceByID. The callback may be left out for a name that was
  // asked for before. What can't be asked for is logged, and nobody calls back.
  SceneObject* CreateUIByName(const std::string& name, int32_t useId, const Value& userData,
                              const OnUIResourceLoaded& callback, int32_t weight, int32_t replaceExr = 0,
                              const Value& objExr = {});
  // With a blank widget and a sorting group, so that it has a depth among the widgets.
  SceneObject* CreateUIEffectByName(const std::string& name, int32_t useId, const Value& userData,
                                    const OnUIResourceLoaded& callback, int32_t weight, int32_t replaceExr = 0,
                                    const Value& objExr = {});
  Texture* CreateUITextureByName(const std::string& name, int32_t useId, const Value& userData,
                                 const OnUIResourceLoaded& callback, int32_t weight, int32_t replaceExr = 0,
                                 const Value& objExr = {});
  // Makes no instance: true when it is there, else the callback gets the ResourcePtr.
  bool PreLoadUIResByName(const std::string& name, const OnUIResourceLoaded& callback, int32_t weight,
                          int32_t replaceExr = 0, const Value& objExr = {});
  bool PreloadUITextureByName(const std::string& name, const OnUIResourceLoaded& callback, int32_t weight,
                              int32_t replaceExr = 0, const Value& objExr = {}) {
    return PreLoadUIResByName(name, callback, weight, replaceExr, objExr);
  }
  // Takes the template of that row under this name, without the table and without fetching a file.
  bool CheckByData(const std::string& name, int32_t resId);
  // Gives an instance back, which may be none. Whoever still waits for that name isn't called.
  void DestroyUIByName(const std::string& name, Object* instance, bool unload);

  int32_t GetUIResourceId(const std::string& name) const;  // 0 when the table lacks it
  bool UIResourceIsExit(const std::string& name, bool logErr) const;
  ResourcePtr GetUIResourece(const std::string& name) const;  // none unless it was asked for
  // Somebody will be called back for this name.
  bool IsAwaited(const std::string& name) const;
  // 0 to 1; -1 when nobody asked for it.
  float GetUIProcessByName(const std::string& name) const;
  // Scene objects that were handed out and not given back.
  int32_t GetUIObjectNums() const { return m_nUIObjectNums; }

  // At exit, before the resources are let go.
  Event<void()> ending;

  void InitSingleton() override;
  void UnInitSingleton() override;
  void OnEngineInitedAndProLoadResLoaded() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  static void describe(ClassOf<UIObjectSingleton>& c);

 private:
  enum class Wants { Template, Effect, Picture, Resource };
  struct Caller {
    Wants wants;
    OnUIResourceLoaded callback;
    int32_t useId = 0;
    Value userData;
  };
  struct Named {
    ResourcePtr resource;
    std::vector<Caller> waiting;
  };
  struct Fetch {
    int32_t weight, replaceExr;
    const Value& objExr;
  };

  Value ask(const std::string& name, Caller caller, Fetch fetch);
  bool mayAsk(const std::string& name, const Caller& caller) const;
  Value instance(const ResourcePtr& resource, Wants wants);
  void tell(const std::string& name, const Caller& caller, const ResourcePtr& resource);
  void serveRefused();
  void serveEnded();
  static void onResourceLoaded(const ResourcePtr&) {
    if (Inst()) Inst()->serveEnded();
  }

  std::shared_ptr<UIInfoCsv> m_uiCsv;
  OrderedMap<std::string, Named> m_dicAllCreatedUI;
  std::vector<std::string> m_loading;                     // names
  std::vector<std::pair<std::string, Caller>> m_refused;  // by names whose resource can't be had for now
  int32_t m_nUIObjectNums = 0;
};

}  // namespace client
