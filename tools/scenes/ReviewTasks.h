// Components for looking at many effects, one after the other and round and round. The space key logs which one it is.
// Templates are the trees in a folder of the built-in resources.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/object/scene_object.h"

namespace client {

class ReviewTask : public Component {
 public:
  float m_ShowTime = 1;  // seconds for each

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<ReviewTask>& c);

 protected:
  virtual size_t collect() = 0;  // at the start; how many there are
  virtual void show(size_t index) = 0;
  virtual void hide() = 0;
  virtual const SceneObject* named() const = 0;

  size_t m_iShowIndex = 0;  // the next one

 private:
  void UpdateShow();
  size_t m_count = 0;
};

// The templates of a folder.
class TskOrderLoad final : public ReviewTask {
 public:
  std::string m_ObjPath = "Resources/skill";
  static void describe(ClassOf<TskOrderLoad>& c);

 private:
  size_t collect() override;
  void show(size_t index) override;
  void hide() override;
  const SceneObject* named() const override { return m_ShowObj.get(); }

  std::vector<std::string> m_PathList;
  Ref<SceneObject> m_ShowObj;
};

// Those of two folders side by side, the first at the right.
class TskCompare final : public ReviewTask {
 public:
  std::string m_ObjPath1 = "Resources/skill", m_ObjPath2 = "Resources/skill1";
  static void describe(ClassOf<TskCompare>& c);

 private:
  size_t collect() override;
  void show(size_t index) override;
  void hide() override;
  const SceneObject* named() const override { return m_ShowObj1.get(); }

  std::vector<std::string> m_PathList1, m_PathList2;
  Ref<SceneObject> m_ShowObj1, m_ShowObj2;
};

// The children of its object. The space key tells the one that comes next.
class TskShow final : public ReviewTask {
 public:
  static void describe(ClassOf<TskShow>& c);

 private:
  size_t collect() override;
  void show(size_t index) override;
  void hide() override;
  const SceneObject* named() const override;

  std::vector<Ref<SceneObject>> m_ObjList;
};

}  // namespace client
