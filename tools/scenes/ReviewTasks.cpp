#include "tools/scenes/ReviewTasks.h"

#include "platform/app/input.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/object/transform.h"

namespace client {
namespace {

// "Resources/skill" is the folder "skill" of the built-in resources, with those below it.
std::vector<std::string> templatesIn(std::string_view folder) {
  constexpr std::string_view builtInFolder = "Resources/";
  if (folder.starts_with(builtInFolder)) folder.remove_prefix(builtInFolder.size());
  std::vector<std::string> names = builtIn().names();
  std::erase_if(names, [&](const std::string& name) {
    return !name.starts_with(std::string(folder) + "/") || !name.ends_with(".tree.json");
  });
  return names;
}

// None beyond the list, and for a damaged one.
SceneObject* instantiate(const std::vector<std::string>& templates, size_t index) {
  SceneObject* original = index < templates.size() ? builtIn().load<SceneObject>(templates[index]) : nullptr;
  if (!original) return nullptr;
  SceneObject* copy = clone(*original);
  copy->setName(original->name());
  return copy;
}

}  // namespace

void ReviewTask::onStarted() {
  if (!(m_ShowTime > 0)) m_ShowTime = 0.1f;
  m_count = collect();
  invokeRepeating(*this, "UpdateShow", 1, m_ShowTime);
}

void ReviewTask::UpdateShow() {
  if (m_count == 0 || !enabled()) return;
  hide();
  if (m_iShowIndex < m_count) return show(m_iShowIndex++);
  m_iShowIndex = 0;
  logInfo("轮流显示完成!!!");
}

void ReviewTask::onUpdate() {
  if (input::pressed(Key::Space) && named()) logInfo(named()->name());
}

void ReviewTask::describe(ClassOf<ReviewTask>& c) {
  c.name("ReviewTask").base<Component>();
  c.open("m_ShowTime", &ReviewTask::m_ShowTime).msg("UpdateShow", &ReviewTask::UpdateShow);
}

size_t TskOrderLoad::collect() { return (m_PathList = templatesIn(m_ObjPath)).size(); }
void TskOrderLoad::show(size_t index) { m_ShowObj = instantiate(m_PathList, index); }
void TskOrderLoad::hide() { destroy(m_ShowObj); }

void TskOrderLoad::describe(ClassOf<TskOrderLoad>& c) {
  c.name("TskOrderLoad").base<ReviewTask>().open("m_ObjPath", &TskOrderLoad::m_ObjPath);
}

size_t TskCompare::collect() {
  m_PathList2 = templatesIn(m_ObjPath2);
  return (m_PathList1 = templatesIn(m_ObjPath1)).size();
}

void TskCompare::show(size_t index) {
  if ((m_ShowObj1 = instantiate(m_PathList1, index))) m_ShowObj1->transform().setLocalPosition({2, 0, 0});
  if ((m_ShowObj2 = instantiate(m_PathList2, index))) m_ShowObj2->transform().setLocalPosition({-2, 0, 0});
}

void TskCompare::hide() {
  destroy(m_ShowObj1);
  destroy(m_ShowObj2);
}

void TskCompare::describe(ClassOf<TskCompare>& c) {
  c.name("TskCompare").base<ReviewTask>();
  c.open("m_ObjPath1", &TskCompare::m_ObjPath1).open("m_ObjPath2", &TskCompare::m_ObjPath2);
}

size_t TskShow::collect() {
  for (const Transform* child : transform().children()) m_ObjList.push_back(&child->object());
  hide();
  return m_ObjList.size();
}

void TskShow::show(size_t index) {
  if (m_ObjList[index]) m_ObjList[index]->setActive(true);
}

void TskShow::hide() {
  for (const Ref<SceneObject>& child : m_ObjList)
    if (child) child->setActive(false);
}

const SceneObject* TskShow::named() const {
  return m_iShowIndex < m_ObjList.size() ? m_ObjList[m_iShowIndex].get() : nullptr;
}

void TskShow::describe(ClassOf<TskShow>& c) { c.name("TskShow").base<ReviewTask>(); }

}  // namespace client
