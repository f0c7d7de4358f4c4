/*
 * Keeps a list of components for each kind of frame callback and walks it when that phase runs. A
 * component joins the lists its class has hooks for under a fresh turn number, and by that number
 * it leaves them. Rows do not move during a walk: leaving blanks a place, and joining goes to a
 * side row that is merged when the walk ends. Fixed, update and late phases first call onStarted
 * on newcomers, whose list is emptied by its walk.
 */
#include "platform/object/phases.h"

#include <algorithm>
#include <bit>

#include "platform/object/internal.h"
#include "platform/object/newcomers.h"

namespace platform {

namespace {

// The components that have one kind of callback, in the order in which they are called.
class PhaseList {
 public:
  // While the list is walked, newcomers wait for the next walk.
  void join(Component& c, int order, uint64_t turn) {
    // Growing a row or inserting a group now could move the memory that each() points into.
    if (walking_) return joined_.push_back({&c, turn, order});
    // `size_` counts the gaps too: of 100 places, 25 gaps stay, while 26 are more than a quarter
    // and are closed.
    if (gaps_ > 16 && gaps_ * 4 > size_) close();
    group(order).places.push_back({&c, turn, order});
    ++size_;
  }

  // Leaves a gap, at once.
  void leave(int order, uint64_t turn) {
    // One that joined during this walk is still in the side row; blanked there, it is not taken
    // over by end().
    if (erase(joined_, turn)) return;
    for (Group& g : groups_)
      if (g.order == order && erase(g.places, turn)) ++gaps_;
  }

  // Calls those that were in the list when this was made, but for the ones that have left since.
  class Walk {
   public:
    // A list that is called only once is empty after it.
    explicit Walk(PhaseList& list, bool once = false) : list_(list), once_(once) {
      // Throws before the mark is set. The destructor does not run then, so the outer walk keeps
      // its own mark.
      if (list.walking_) throw Error("a frame phase was started from within itself");
      list.walking_ = true;
    }
    ~Walk() { list_.end(once_); }
    Walk(const Walk&) = delete;

    template <class Call>
    void each(const char* callback, Call call) {
      for (const Group& g : list_.groups_) {
        const Place* p = g.places.data();
        const Place* const end = p + g.places.size();
        // The try is entered once for a row and again after each failure, not for each component.
        // If the third of five throws, the catch steps over it and the fourth is next.
        while (p != end) {
          try {
            for (; p != end; ++p)
              if (p->component) call(*p->component);
          } catch (const std::exception& e) {
            // The component may have left during its own call, which blanks the place while it is
            // still needed for the name.
            logException((p->component ? p->component->classInfo().name() : "a destroyed component") + "." + callback,
                         e);
            ++p;
          }
        }
      }
    }

   private:
    PhaseList& list_;
    bool once_;
  };

  bool isWalked() const { return walking_; }

 private:
  struct Place {
    Component* component;  // none: a gap
    uint64_t turn;
    int order;
  };
  struct Group {
    int order;
    std::vector<Place> places;
  };

  // Turns only grow, so every row is sorted by them.
  static bool erase(std::vector<Place>& places, uint64_t turn) {
    auto at =
        std::lower_bound(places.begin(), places.end(), turn, [](const Place& p, uint64_t t) { return p.turn < t; });
    if (at == places.end() || at->turn != turn) return false;
    // The turn stays in the gap, so that the row remains sorted for the next search.
    at->component = nullptr;
    return true;
  }
  Group& group(int order) {
    auto at =
        std::lower_bound(groups_.begin(), groups_.end(), order, [](const Group& g, int o) { return g.order < o; });
    if (at == groups_.end() || at->order != order) at = groups_.insert(at, {order, {}});
    return *at;
  }
  void close() {
    for (Group& g : groups_) std::erase_if(g.places, [](const Place& p) { return !p.component; });
    size_ -= gaps_;
    gaps_ = 0;
  }
  void end(bool empty) {
    // Cleared first, or join() below would put the waiting ones back into the side row it is
    // reading from.
    walking_ = false;
    // Emptied before the side row is merged, so that those who joined during the walk are kept for
    // the next one.
    if (empty) {
      for (Group& g : groups_) g.places.clear();
      size_ = gaps_ = 0;
    }
    for (const Place& p : joined_)
      if (p.component) join(*p.component, p.order, p.turn);
    joined_.clear();
  }

  std::vector<Group> groups_;
  std::vector<Place> joined_;
  size_t size_ = 0, gaps_ = 0;
  bool walking_ = false;
};

// One for each bit of `hooks`.
PhaseList& listOf(uint32_t hook) {
  static auto* lists = new PhaseList[8];
  // The bit's position is the index: hook 4 gives list 2. With eight lists, a hook must be one of
  // the lowest eight bits.
  return lists[std::countr_zero(hook)];
}

template <class F>
void eachList(const Component& c, F f) {
  // Takes the lowest set bit and then clears it: binary 1100 gives 100, then 1000.
  for (uint32_t left = c.classInfo().hooks(); left; left &= left - 1) {
    const uint32_t hook = left & -left;
    // First calls follow the order of enabling alone.
    f(listOf(hook), hook, hook == hooks::Started ? 0 : c.classInfo().order());
  }
}

template <class Call>
void runPhase(uint32_t hook, const char* callback, bool startFirst, Call call) {
  // The walk begins before newcomers are started, so what an onStarted enables goes to the side
  // row and gets this callback in the next walk at the earliest.
  PhaseList::Walk phase(listOf(hook));
  if (startFirst) startNewcomers();
  phase.each(callback, call);
}

}  // namespace

void ObjectAccess::join(Component& c) {
  static uint64_t turns = 0;
  // A new turn at each joining puts a component that comes back behind the others of its order.
  c.turn_ = ++turns;
  eachList(c, [&](PhaseList& list, uint32_t hook, int order) {
    if (hook != hooks::Started || !(c.state_ & Started)) list.join(c, order, c.turn_);
  });
}

void ObjectAccess::leave(Component& c) {
  eachList(c, [&](PhaseList& list, uint32_t, int order) { list.leave(order, c.turn_); });
}

void ObjectAccess::startNow(Component& c) {
  // Set before the call, so that join() does not list it again when onStarted throws or switches
  // its component off and on.
  c.state_ |= Started;
  c.onStarted();
}

void startNewcomers() {
  PhaseList& newcomers = listOf(hooks::Started);
  // The temporary walk lasts to the end of the statement; its destructor then empties the list.
  if (!newcomers.isWalked()) PhaseList::Walk(newcomers, true).each("onStarted", &ObjectAccess::startNow);
}

void runFixedPhase() {
  runPhase(hooks::Fixed, "onFixed", true, [](Component& c) { c.onFixed(); });
}
void runUpdatePhase() {
  runPhase(hooks::Update, "onUpdate", true, [](Component& c) { c.onUpdate(); });
}
void runLatePhase() {
  runPhase(hooks::Late, "onLate", true, [](Component& c) { c.onLate(); });
}
void runGuiPhase() {
  // Newcomers are not started here, so a component enabled shortly before can get this call ahead
  // of its onStarted.
  runPhase(hooks::Gui, "onGui", false, [](Component& c) { c.onGui(); });
}
void tellFocus(bool focused) {
  runPhase(hooks::Focus, "onFocus", false, [=](Component& c) { c.onFocus(focused); });
}
void tellPause(bool paused) {
  runPhase(hooks::Pause, "onPause", false, [=](Component& c) { c.onPause(paused); });
}
void tellQuit() {
  runPhase(hooks::Quit, "onQuit", false, [](Component& c) { c.onQuit(); });
}

}  // namespace platform
