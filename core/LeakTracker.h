// LeakTracker: base of the engine layer's program objects: a name, and an explicit way to copy and to end them.
//
// Destroy() lets go of everything that the object holds; the memory goes with its last owner.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "core/Errors.h"

namespace client {

class LeakTracker {
 public:
  int32_t hideFlags = 0;

  explicit LeakTracker(std::optional<std::string> strName = std::nullopt) : m_name(std::move(strName)) {}
  virtual ~LeakTracker() = default;

  // "none" for an object without a name.
  virtual std::string name() const { return m_name.value_or("none"); }
  virtual void setName(std::string name) { m_name = std::move(name); }
  // Filled by CloneTo from another one.
  bool bClone() const { return m_bClone; }

  // An empty object of the same class. The caller owns it.
  virtual LeakTracker* NewEmpty() const { throw AbstractMethodError(); }
  virtual void Destroy() {}
  // Copies into an object of the same class, which may be none. Subclasses call the base first, then copy their own
  // fields: deeply, or with bShallowCopy so that both share them.
  virtual void CloneTo(LeakTracker* other, bool bShallowCopy) const {
    if (!other) return;
    other->m_name = m_name;
    other->m_bClone = true;
  }
  // A new object filled by CloneTo. The caller owns it.
  virtual LeakTracker* Clone(bool bShallowCopy = false) const {
    std::unique_ptr<LeakTracker> copy(NewEmpty());
    CloneTo(copy.get(), bShallowCopy);
    return copy.release();
  }

 private:
  std::optional<std::string> m_name;
  bool m_bClone = false;
};

}  // namespace client
