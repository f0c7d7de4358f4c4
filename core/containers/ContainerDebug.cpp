#include "core/containers/ContainerDebug.h"

#include "platform/base/error.h"
#include "platform/base/log.h"

namespace client {

namespace {
std::unique_ptr<ContainerDebug> inst;
}

ContainerDebug& ContainerDebug::Inst() {
  if (!inst) inst = std::make_unique<ContainerDebug>();
  return *inst;
}

void ContainerDebug::Destroy() { inst.reset(); }

void ContainerDebug::RecordContainerInfo() {
  m_lists.record();
  m_dictionaries.record();
}

void ContainerDebug::Registry::add(std::weak_ptr<void> container, const std::string& name,
                                   int32_t (*size)(const void*)) {
  if (name.empty()) throw Error("Debug info can not be null");
  if (!counts.add(name, 0).second) return logError("Repeated keywords");
  entries.push_back({std::move(container), name, size});
}

void ContainerDebug::Registry::record() {
  std::erase_if(entries, [this](const Entry& entry) {
    const auto living = entry.container.lock();
    if (living)
      counts[entry.name] = entry.size(living.get());
    else
      counts.erase(entry.name);
    return !living;
  });
}

}  // namespace client
