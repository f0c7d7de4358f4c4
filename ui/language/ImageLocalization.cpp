/*
 * Lays localized texts over pictures. The name of a sprite or texture becomes a key, Localization
 * returns the texts and styles for it, and these are written into UILabelExt labels that sit on
 * the picture. ImageLocalizationEx makes as many child labels as the key needs and lays them out
 * again when the picture changes shape. ImageLocalization fills the labels the view already has,
 * and shows them only if their number fits the key. Both place and style their labels through
 * layOver.
 */
#include "ui/language/ImageLocalization.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelMark.h"
#include "ui/panels/UIWidget.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabelExt.h"

namespace client {
namespace {

// Atlas Common and sprite btn_ok give Common-btn_ok. The atlas is dereferenced, so callers check
// it first.
std::string keyOf(const UISprite& sprite) { return sprite.atlas()->name() + "-" + sprite.spriteName(); }
// Nothing stands before the dash, as there is no atlas, and _rgb is cut wherever it occurs:
// title_rgb gives -title.
std::string keyOf(const Texture& texture) { return "-" + replaceAll(texture.name(), "_rgb", ""); }

// A disabled picture has shape zero, so that switching it on or off shows up as a change, just
// like a new size or pivot.
Vec4 shapeOf(UIWidget& picture) {
  return picture.enabled() ? Vec4(picture.GetLocalSize(), picture.pivotOffset()) : Vec4(0);
}

// Everything but font and glow.
void layOver(UIWidget& picture, UILabelExt& label, const ImageTextStyle& style) {
  const Vec2 size = picture.GetLocalSize();
  label.transform().setLocalRotation(quatFromEuler(style.localRot));
  // localPos counts from the middle of the picture, the label's position from its pivot. For a
  // picture of 200 by 100 with pivotOffset (0, 1) the subtraction adds (100, -50), the way from
  // the top left corner to the middle.
  label.transform().setLocalPosition(style.localPos - Vec3((picture.pivotOffset() - 0.5f) * size, 0));
  label.setOverflowMethod(UIEnum::IntToType<eOverflow>(style.overflow));  // the last text may have set the size
  label.SetDimensions(truncate(size.x), truncate(size.y));
  label.setColor(toFloats(style.color));
  label.setAlignment(UIEnum::IntToType<eAlignment>(style.alignment));
  label.setSpacingX(truncate(style.space.x));
  label.setSpacingY(truncate(style.space.y));

  // Changes a copy and sets it back whole, so the glow fields, which are not touched here, keep
  // their values.
  LabelExtLook look = label.look();
  look.mEffectShadow = style.bShadow;
  look.mEffectShadowColor = toFloats(style.shadowColor);
  look.mEffectShadowSize = style.shadowSize;
  look.mEffectShadowDistance = style.shadowDis;
  look.mEffectShadowDensityX = truncate(style.shadowDensity.x);
  look.mEffectShadowDensityY = truncate(style.shadowDensity.y);
  look.mEffectOutline = style.bOutLine;
  look.mEffectOutlineColor = toFloats(style.outLineColor);
  look.mEffectOutlineSize = style.outlineSize;
  look.mEffectOutlineDensityX = truncate(style.outlineDensity.x);
  look.mEffectOutlineDensityY = truncate(style.outlineDensity.y);
  look.mEffectGradient = style.bGradient;
  look.mEffectCenter = style.bCenter;
  look.mEffectCenterPos = style.centerPos;
  look.mEffectGradientColorUp = toFloats(style.upColor);
  look.mEffectGradientColorCenter = toFloats(style.centerColor);
  look.mEffectGradientColorDown = toFloats(style.downColor);
  label.setLook(look);
}

}  // namespace

void ImageTextLabels::ShowText(bool show) {
  for (const Ref<UILabelExt>& label : _lstLabel)
    if (label) label->object().setActive(show);
}

// --- With labels of its own

void ImageLocalizationEx::UpdateImg(UIWidget* widget) {
  // Kept first, because OnKeyChanged works on _uiWidget and only hides the labels when there is
  // none.
  _uiWidget = widget;
  if (UISprite* sprite = as<UISprite>(widget)) return OnImgChanged(*sprite);
  if (UITexture* texture = as<UITexture>(widget)) return OnTexChanged(*texture);
  ShowText(false);
}

void ImageLocalizationEx::OnImgChanged(UISprite& sprite) {
  if (!sprite.atlas() || sprite.spriteName().empty()) return ShowText(false);
  OnKeyChanged(keyOf(sprite));
}

void ImageLocalizationEx::OnTexChanged(UITexture& texture) {
  if (!texture.GetMainTexture()) return ShowText(false);
  OnKeyChanged(keyOf(*texture.GetMainTexture()));
}

void ImageLocalizationEx::OnKeyChanged(const std::string& key) {
  if (!_uiWidget) return ShowText(false);
  if (!LanguageSingleton::Inst()) {
    LDebug::Warning("请先启动引擎，才可使用图集字替换功能！");
    return ShowText(false);
  }
  const std::vector<ImageText> texts = Localization::Inst().GetImageText(key);
  ResetLabelExCount(texts.size());
  ShowText(_uiWidget->enabled());
  if (!texts.empty()) _uiWidget->onChange.addOnce(bind<&ImageLocalizationEx::keepToSize>(this));
  // keepToSize compares with this, so a change of the picture that leaves its shape alone does not
  // lay the texts out again.
  laidOver_ = shapeOf(*_uiWidget);
  for (size_t i = 0; i < texts.size(); ++i) {
    if (!_lstLabel[i]) continue;
    UILabelExt& label = *_lstLabel[i];
    label.setDepth(_uiWidget->depth() + 1);
    label.setText(Localization::unescape(texts[i].text));
    if (!texts[i].style) return;

    const ImageTextStyle& style = *texts[i].style;
    // When the font is not found the label keeps the one it has, and the rest of the style is
    // still applied.
    if (Font* font = LanguageSingleton::Inst()->GetNewFontByOrgName(style.fontName))
      label.setTrueTypeFont(font);
    else
      LDebug::Warning("图集字替换功能，获取字体异常！", style.fontName);
    label.setFontSize(style.fontSize);
    layOver(*_uiWidget, label, style);
    // Read only after layOver, which has set a look of its own; an earlier copy would undo the
    // shadow, outline and gradient.
    LabelExtLook look = label.look();
    look.mEffectOutlight = style.bOutLight;
    look.mEffectOutlightColor = toFloats(style.outLightColor);
    look.mEffectOutlightStrength = style.outLightStrength;
    label.setLook(look);
    if (UILabelMark* mark = label.object().get<UILabelMark>()) mark->Apply();
  }
}

void ImageLocalizationEx::keepToSize() {
  if (_uiWidget && shapeOf(*_uiWidget) != laidOver_) UpdateImg(_uiWidget.get());
}

void ImageLocalizationEx::ResetLabelExCount(size_t count) {
  // Surplus labels are disabled and kept for a later key. ShowText switches the objects instead,
  // so it can't bring them back: with three labels and one text, the second and third stay hidden.
  for (size_t i = 0; i < _lstLabel.size(); ++i)
    if (_lstLabel[i]) _lstLabel[i]->setEnabled(i < count);
  while (_lstLabel.size() < count) {
    SceneObject& child = *SceneObject::make("textex" + std::to_string(_lstLabel.size()));
    // The child stays inactive until its layer, parent and prefab_root are set, so that the label
    // does not become active half built.
    child.setActive(false);
    child.setLayer(object().layer());
    child.transform().setParent(&transform(), Transform::Keep::Local);
    _lstLabel.emplace_back(&child.add<UILabelExt>())->prefab_root = root;
    child.setActive(true);
  }
}

void ImageLocalizationEx::describe(ClassOf<ImageLocalizationEx>& c) {
  c.name("ImageLocalizationEx").base<Component>();
  // The labels travel with a copy, which would else make a second set.
  c.open("root", &ImageLocalizationEx::root).save("_lstLabel", &ImageLocalizationEx::_lstLabel);
  FOR_SCRIPTS(UpdateImg, OnImgChanged, OnTexChanged, OnKeyChanged, ShowText, ResetLabelExCount);
}

// --- With the view's labels

void ImageLocalization::onStarted() {
  // Stops at the first missing number: text0, text1 and text3 give two labels. A child without a
  // UILabelExt still takes its place in the list, as an empty entry, so that index and number go
  // on matching.
  while (const Transform* child = transform().find("text" + std::to_string(_lstLabel.size())))
    _lstLabel.emplace_back(child->object().get<UILabelExt>());
}

void ImageLocalization::OnImgChanged(UISprite* sprite) {
  if (!sprite) sprite = object().get<UISprite>();
  if (!sprite || !sprite->atlas()) return ShowText(false);
  OnKeyChanged(keyOf(*sprite));
}

void ImageLocalization::OnTexChanged(UITexture* texture) {
  if (!texture) texture = object().get<UITexture>();
  if (!texture) return;
  if (!texture->GetMainTexture()) return ShowText(false);
  OnKeyChanged(keyOf(*texture->GetMainTexture()));
}

void ImageLocalization::OnKeyChanged(const std::string& key) {
  UIWidget* picture = object().get<UISprite>();
  if (!picture) picture = object().get<UITexture>();
  const std::vector<ImageText> texts = Localization::Inst().GetImageText(key);
  // Texts go to labels by index, and no labels are made here. With two labels and three texts, all
  // labels are hidden rather than two of them filled.
  const bool matches = texts.size() == _lstLabel.size();
  if (picture && !matches) logError("图片文本更新，更改的图片与原图片字符串种类不一致！");
  ShowText(picture && matches);
  if (!picture || !matches) return;
  for (size_t i = 0; i < texts.size(); ++i) {
    if (!_lstLabel[i]) continue;
    _lstLabel[i]->setText(texts[i].text);
    if (!texts[i].style) return;
    layOver(*picture, *_lstLabel[i], *texts[i].style);
  }
}

void ImageLocalization::describe(ClassOf<ImageLocalization>& c) {
  c.name("ImageLocalization").base<Component>();
  c.msg("OnImgChanged", &ImageLocalization::OnImgChanged).msg("OnTexChanged", &ImageLocalization::OnTexChanged);
  FOR_SCRIPTS(OnKeyChanged, ShowText);
}

}  // namespace client
