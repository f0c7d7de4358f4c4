// Labels on the tests' small interface.
#pragma once

#include "tests/picture_test.h"
#include "tests/ui/stage.h"
#include "tests/ui/text/block_font.h"
#include "ui/events/UICamera.h"
#include "ui/text/UILabel.h"
#include "ui/text/input/UIInput.h"

namespace client {

// A fixture for tests that draw or type text on a stage of 1000 by 720. Its helpers take places
// from the top left corner of the screen with y downwards, while the stage counts from its middle
// with y upwards, so the conversions are kept in here.
class TextStage : public PictureTest {
 protected:
  static constexpr int kWidth = 1000, kHeight = 720;

  void SetUp() override { stage.camera->background = {0.16f, 0.2f, 0.3f, 1}; }

  // By its top left corner, from that of the screen.
  template <class W>
  W& addWidget(Vec2 corner, int width, int height) {
    // For example, the corner {300, 300} becomes {300 - 500, 360 - 300} = {-200, 60}.
    W& widget = stage.widget<W>({corner.x - kWidth / 2, kHeight / 2 - corner.y}, {width, height});
    widget.setRawPivot(ePivot::eTopLeft);
    return widget;
  }
  template <class L = UILabel>
  L& addLabel(const std::string& text, Vec2 corner = {}, int width = 200, int height = 40, int size = 20) {
    L& label = addWidget<L>(corner, width, height);
    label.setTrueTypeFont(&Font::builtIn());
    label.setFontSize(size);
    label.setText(text);
    return label;
  }
  UILabel& addBlockLabel(const std::string& text, int width, int height) {
    UILabel& label = addLabel(text, {}, width, height);
    // Takes the place of the built-in TrueType font that addLabel has set.
    label.setBitmapFont(&addBlockFont(label.object()));
    return label;
  }
  // Asks for a name in grey.
  UIInput& addField(Vec2 corner, bool hideInput, int width) {
    UILabel& label = addLabel("Your name", corner, width, 40, 28);
    label.setColor({0.6f, 0.6f, 0.6f, 1});
    label.setOverflowMethod(eOverflow::eClampContent);
    label.setMultiLine(false);
    PlumeTools::AddWidgetCollider(&label.object());
    UIInput& field = label.object().add<UIInput>();
    field.label = &label;
    field.hideInput = hideInput;
    return field;
  }

  // From the top left.
  static void touch(TouchPhase phase, Vec2 at) {
    // Touches are fed with y counted from the bottom, so the top edge is 720. The frame after it
    // lets the interface handle the touch before the test goes on.
    input::feedTouch(1, phase, {at.x, kHeight - at.y});
    frames();
  }
  static void frames(int count = 1) {
    while (count-- > 0) runFrame();
  }
  // The next frame's picture.
  static Picture look() {
    const Picture picture = UIStage::draw();
    expectPixels(picture, {});
    return picture;
  }
  // How many pixels within a widget's rectangle have about this colour.
  static int countIn(const Picture& picture, UIWidget& widget, Color32 color) {
    // Only the widget's own local position is used, so it must hang directly below the root,
    // unscaled. Corner 0 has to be the bottom left one, since the loops run right and up from it.
    const Vec3 corner = widget.transform().localPosition() + widget.GetLocalCorners()[0];
    int count = 0;
    for (int y = 0; y < widget.height(); ++y)
      for (int x = 0; x < widget.width(); ++x) {
        const Color32 is = pixel(picture, int(corner.x) + kWidth / 2 + x, int(corner.y) + kHeight / 2 + y);
        // The differences of the three channels are summed: 19 off in each gives 57 and counts, 20
        // in each gives 60 and doesn't. Alpha plays no part.
        count += std::abs(is.r - color.r) + std::abs(is.g - color.g) + std::abs(is.b - color.b) < 60;
      }
    return count;
  }

  UIStage stage{kWidth, kHeight};
  // Must stay below stage, from which it is initialised.
  SceneObject* root = stage.root->owner();
};

}  // namespace client
