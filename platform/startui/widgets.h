// What start screens are made of: pictures, texts, buttons and scrolled areas. Each lives on a scene object with a
// Rectangle, below one with a Sheet.
#pragma once

#include <string>

#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/startui/rect.h"

namespace platform::startui {

// The root of a template. It is drawn with everything below it, over all older sheets, and takes the touches first.
class Sheet final : public Component {
 public:
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Sheet>& c);
};

// Base of everything that is drawn. It also stops touches from reaching what it covers.
class Graphic : public Component {
 public:
  Color color = Color::white();
  bool touchable = true;

  Rectangle& rectangle() const;  // added when there is none
  virtual void draw(const Color& tinted) const = 0;

  void onCreated() override { rectangle(); }
  static void describe(ClassOf<Graphic>& c);
};

// A sprite, or without one a plain area.
class Image final : public Graphic {
 public:
  Ref<Sprite> sprite;
  float fillAmount = 1;  // how much of it is shown, from the left

  // Takes the size of its sprite.
  void setNativeSize();

  void draw(const Color& tinted) const override;
  static void describe(ClassOf<Image>& c);
};

// A whole texture: a downloaded picture, a movie, what a camera sees. Nothing without one.
class RawImage final : public Graphic {
 public:
  Ref<Texture> texture;

  void draw(const Color& tinted) const override;
  static void describe(ClassOf<RawImage>& c);
};

// Lines break at "\n" and at the rectangle's side; <color=#rrggbb>...</color> colours a part.
class Text final : public Graphic {
 public:
  std::string text;
  float fontSize = 24;
  int32_t alignX = 0, alignY = 0;  // -1 left/bottom, 0 centre, 1 right/top

  void draw(const Color& tinted) const override;
  static void describe(ClassOf<Text>& c);
};

// Pressed by a finger that begins and ends on it or on a graphic below it. The graphic on its own object shows its
// state. A disabled one takes no touch, and neither does what it covers.
class Button final : public Component {
 public:
  Event<void()> clicked;
  Color normal = Color::white(), highlighted = Color::white(), pressed{0.78f, 0.78f, 0.78f, 1},
        disabled{0.78f, 0.78f, 0.78f, 0.5f};

  const Color& tint() const;

  static void describe(ClassOf<Button>& c);
};

// Shows a part of its content, which a finger can drag. What lies outside is neither seen nor touched.
class ScrollRectangle final : public Component {
 public:
  Ref<Rectangle> content;  // a child

  // Which part: 0, 0 the lower left end, 1, 1 the upper right one.
  void setNormalizedPosition(Vec2 position);
  // Moves the content, to its end at most.
  void scrollBy(Vec2 pixels);

  static void describe(ClassOf<ScrollRectangle>& c);

 private:
  struct Ways;
  Ways ways() const;
};

// Whether a finger came down on one of them, or on a developers' tool, and is there, or has just left: it isn't for what
// lies below, the game.
bool isTouched();

// Makes these classes known by name; called at start.
void registerStartUiClasses();

}  // namespace platform::startui
