#include "ui/panels/FirstLayout.h"

#include <utility>
#include <vector>

#include "platform/base/log.h"
#include "platform/object/transform.h"
#include "ui/panels/UIPanel.h"

namespace client {

namespace {

struct Layout {
  Ref<Transform> who, measured;
  Delegate<void()> how;
};
std::vector<Layout> due;

void layOut(std::vector<Layout>& all, size_t index) {
  const Layout own = std::exchange(all[index], {});
  if (!own.who || !own.measured) return;  // it had its turn, or is gone
  for (size_t i = 0; i < all.size(); ++i)
    if (all[i].who && all[i].who->isChildOf(*own.measured)) layOut(all, i);
  try {
    own.how();
  } catch (const std::exception& e) {
    logException("a first layout", e);
  }
}

}  // namespace

void LayOutLater(Transform& who, Delegate<void()> how, Transform* measured) {
  due.push_back({&who, measured ? measured : &who, std::move(how)});
}

void LayOutWhatIsDue() {
  if (due.empty()) return;
  // Regions follow their anchors only in an update, which those that a tap has opened haven't had.
  for (const Ref<UIPanel>& panel : std::vector(UIPanel::list()))
    if (panel) panel->onUpdate();
  std::vector<Layout> all = std::exchange(due, {});
  for (size_t i = all.size(); i-- > 0;) layOut(all, i);  // parents have asked before their children
}

}  // namespace client
