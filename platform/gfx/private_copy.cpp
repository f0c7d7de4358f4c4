/*
 * Ends an asset at once when nothing else holds it, and otherwise parks it in a list that is
 * looked through again at the end of a frame.
 */
#include "platform/gfx/private_copy.h"

#include <vector>

#include "platform/app/loop.h"

namespace platform {

static std::vector<Ref<Object>>& waiting() {
  static auto& assets = *new std::vector<Ref<Object>>;
  return assets;
}

static void lookAgain() {
  static auto& assets = *new std::vector<Ref<Object>>;  // lasts, because its memory serves again
  // endWhenUnused() may append to waiting() during the loop, so the loop walks a list swapped out
  // beforehand.
  assets.swap(waiting());
  for (Ref<Object>& asset : assets) endWhenUnused(std::move(asset));
  assets.clear();
}

void endWhenUnused(Ref<Object> asset) {
  if (!asset) return;
  constexpr uint32_t itselfAndThis = 2;
  if (asset.block()->uses <= itselfAndThis) return destroyNow(asset);
  frameSlots().endOfFrame.addOnce(bind<&lookAgain>());
  waiting().push_back(std::move(asset));
}

}  // namespace platform
