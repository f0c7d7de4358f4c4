// The touch stage with an atlas, for controls.
#pragma once

#include <gtest/gtest.h>

#include "engine/Classes.h"
#include "tests/ui/events/touch_stage.h"
#include "ui/base/EventDelegate.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {

// Fixtures derive from this and call sprite() in their member initialisers. That works because a
// base is constructed first, so the atlas is already filled by then.
struct ControlStage : TouchStage {
  UIAtlas& atlas = PlumeTools::AddChild_Plume<UIAtlas>(&root);  // of "up", "over", "down" and "off"
  std::string told;

  ControlStage() {
    registerEngineClasses();
    for (const char* name : {"up", "over", "down", "off"}) {
      auto picture = std::make_shared<UISpriteData>();
      picture->name = name;
      // All four names share one rectangle, so the tests tell the looks apart by sprite name and
      // not by pixels.
      picture->SetRect(0, 0, 16, 16);
      atlas.spriteList().push_back(picture);
    }
    Material* material = create<Material>(Shader::find("Unlit/Transparent Colored"));
    material->setMainTexture(create<Texture2D>(16, 16));
    atlas.setSpriteMaterial(material);
  }

  UISprite& sprite(SceneObject& parent, Vec2 size = {100, 100}, Vec2 at = {}) {
    UISprite& added = PlumeTools::AddSprite(&parent, &atlas, "up");
    added.SetDimensions(int32_t(size.x), int32_t(size.y));
    added.transform().setLocalPosition(Vec3(at, 0));
    return added;
  }
  static UILabel& label(SceneObject& parent) {
    UILabel& added = PlumeTools::AddWidget<UILabel>(&parent);
    added.setTrueTypeFont(&Font::builtIn());
    return added;
  }
  // Each run of the list adds what `text` gives to the news.
  void listen(EventDelegateList& list, std::function<std::string()> text) {
    // The text is made when the event runs, so it can read the control that is current at that
    // moment.
    EventDelegate::AddCallShot(list, [this, text](int32_t) { told += (told.empty() ? "" : " ") + text(); });
  }
  // Reading also empties the record, so each check covers just what came after the previous one.
  std::string news() { return std::exchange(told, ""); }
};

}  // namespace client
