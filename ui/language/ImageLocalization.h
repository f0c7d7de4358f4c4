// Pictures with words on them, such as titles and buttons, are drawn without these; the dictionary tells which texts
// stand on which picture and how, and extended labels are laid over it.
#pragma once

#include <vector>

#include "platform/object/transform.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UILabelExt;
class UISprite;
class UITexture;
class UIWidget;

class ImageTextLabels : public Component {
 public:
  // Switches the objects of all its labels on or off.
  void ShowText(bool show);

 protected:
  std::vector<Ref<UILabelExt>> _lstLabel;
};

// Makes its labels itself. While a language is set every sprite and texture of a view gets one, and tells it of each
// new picture. The words keep to its size.
class ImageLocalizationEx : public ImageTextLabels {
 public:
  Ref<Transform> root;  // of the view

  void UpdateImg(UIWidget* widget);
  void OnImgChanged(UISprite& sprite);
  void OnTexChanged(UITexture& texture);
  void OnKeyChanged(const std::string& key);
  // Has at least that many labels, and exactly that many enabled.
  void ResetLabelExCount(size_t count);

  static void describe(ClassOf<ImageLocalizationEx>& c);

 private:
  void keepToSize();

  Ref<UIWidget> _uiWidget;
  Vec4 laidOver_;  // the size and pivot that the words are laid out for
};

// The older form: the view has the labels, as children "text0", "text1" ..., and somebody else must call it.
class ImageLocalization : public ImageTextLabels {
 public:
  // None: the one on its own object.
  void OnImgChanged(UISprite* sprite);
  void OnTexChanged(UITexture* texture);
  void OnKeyChanged(const std::string& key);

  void onStarted() override;
  static void describe(ClassOf<ImageLocalization>& c);
};

}  // namespace client
