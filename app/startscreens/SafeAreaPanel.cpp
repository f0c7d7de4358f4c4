/*
 * Fits a rectangle to the screen's safe area by its anchors and lets the background cover the
 * whole screen all the same; onLate does so again only when the screen's size or the target's
 * scale has changed.
 */
#include "app/startscreens/SafeAreaPanel.h"

#include <algorithm>

#include "app/phone/SafeAreaUtils.h"
#include "core/config/BuildConfig.h"
#include "platform/app/screen.h"
#include "platform/assets/resources.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void SafeAreaPanel::onCreated() {
  if (!target) target = object().get<startui::Rectangle>();
}

void SafeAreaPanel::onLate() {
  const Vec2 screen(screenWidth(), screenHeight());
  if (!target) return;
  const float scale = target->transform().worldScale().y;
  if (screen == fitted && scale == fittedScale) return;
  fitted = screen;
  fittedScale = scale;
  Rect area = SafeAreaUtils::Get();
  if (!(area.width > 0)) area = {0, 0, screen.x, screen.y};  // not measured yet
  target->anchorMin = Vec2(area.x, area.y) / screen;
  target->anchorMax = Vec2(area.x + area.width, area.y + area.height) / screen;
  if (!bg) return;
  // Covers the screen and undoes the target's own scale: at 2400 by 1080 the larger ratio is 2400
  // / 1440 = 1.67, and a target scale of 2 makes it 0.83.
  bg->transform().setLocalScale(Vec3(std::max({1.0f, screen.x / 1440, screen.y / 720}) / scale));
  if (BuildConfig::IsIos() && !BuildConfig::IsMainPackage())
    if (auto* sprite = builtIn().load<Sprite>("split_pack/loadingbg-" + BuildConfig::splitePackKey))
      bg->sprite = sprite;
}

void SafeAreaPanel::describe(ClassOf<SafeAreaPanel>& c) {
  c.name("SafeAreaPanel").base<Component>().open("target", &SafeAreaPanel::target).open("bg", &SafeAreaPanel::bg);
}

}  // namespace client
