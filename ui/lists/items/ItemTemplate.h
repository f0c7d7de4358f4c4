// ItemTemplate: the template that a list control makes its items of. It is loaded by path, and held until release().
//
//   if (!m_template.isLoaded()) return m_template.load(bind<&List::LoadFinished>(this));
//   MyUIGridItem* item = m_template.make(transform());
//   ...
//   void List::LoadFinished(int32_t dynUid) { m_template.finishLoad(dynUid); ... }
#pragma once

#include <string>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "platform/base/value.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

// On every item of a list control.
class MyUIGridItem : public StreamDataBehaviour {
 public:
  int32_t findId = 0;
  int32_t sortIndex = 0;  // its place in the list

  // For items of other classes: Clear is called before one is used again, GetBounds gives its size in a table.
  virtual void SetData(const Value& data) {}
  virtual Bounds GetBounds(bool considerInactive);
  virtual void Clear() {}

  static MyUIGridItem& Of(const Transform& item);  // one is added when it has none
  static int32_t SortIndex(const Transform& a, const Transform& b);
  static void describe(ClassOf<MyUIGridItem>& c);
};

class ItemTemplate {
 public:
  using Loaded = Delegate<void(int32_t dynUid)>;

  // The count itself; throws when it is more than a control can have that makes an object for each item.
  static int32_t checkedCount(int32_t count);

  // The control's name is for messages.
  explicit ItemTemplate(const char* control) : m_control(control) {}

  const std::string& path() const { return m_path; }
  // Releases the one that it had.
  void setPath(std::string path);
  // Also after a load that has failed; make() says so.
  bool isLoaded() const { return m_state == State::Loaded; }
  // Nothing without a path, or while it is loading. May call back at once.
  void load(Loaded callback);
  void finishLoad(int32_t dynUid);
  // Ends a load too. The items stay.
  void release();

  // A new, active item at the origin of `parent`; nullptr, and an error in the log, when there is no such template.
  MyUIGridItem* make(Transform& parent);
  // All that it has made.
  void destroyItems();

 private:
  enum class State { Released, Loading, Loaded };

  const char* m_control;
  std::string m_path;
  State m_state = State::Released;
  Loaded m_callback;
  int32_t m_dynUid = 0;
  std::vector<int32_t> m_made;  // find ids
};

}  // namespace client
