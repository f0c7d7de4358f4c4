/*
 * Gives the safe area's size in whole pixels, grays sprites and labels, and finds the layer above
 * a node by its name.
 */
#include "ui/views/UIUtilBridge.h"

#include "app/phone/SafeAreaUtils.h"
#include "platform/base/rounding.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {

int32_t UIUtilBridge::GetScreenWidth() { return truncate(SafeAreaUtils::Get().width); }
int32_t UIUtilBridge::GetScreenHeight() { return truncate(SafeAreaUtils::Get().height); }

void UIUtilBridge::makeGoGrayByGO(SceneObject* go, bool isGray, bool includeChild, bool includeLabel) {
  if (!go) return;
  // Labels below are reached even when includeChild is false.
  if (includeLabel)
    for (UILabel* label : go->getAllInChildren<UILabel>(true)) label->SetGray(isGray);
  for (UISprite* sprite : includeChild ? go->getAllInChildren<UISprite>(true) : go->getAll<UISprite>())
    sprite->setGrayState(isGray);
}

Transform* UIUtilBridge::GetLayerParent(const Transform& node) {
  constexpr int kMostAncestors = 51;
  // The search starts at the parent, so a node that is itself a layer gets one further up or
  // nullptr. It gives up after 51 ancestors.
  Transform* at = node.parent();
  for (int looked = 0; at && looked < kMostAncestors; at = at->parent(), ++looked)
    if (at->name().ends_with(layerName)) return at;
  return nullptr;
}

}  // namespace client
