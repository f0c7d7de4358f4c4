// UIPopupList: a drop-down. A click on its object opens a list of texts below or above it; pressing one chooses it.
//
//   "UIPopupList": {"atlas": "@common", "backgroundSprite": "popup", "highlightSprite": "bar", "trueTypeFont": "@text",
//                   "items": ["Low", "High"], "keepValue": true, "mSelectedItem": "High", "textLabel": "#choice"}
//
// One list is open in the whole interface. It is made anew each time: see UIPopupListOpening.cpp.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/app/key.h"
#include "platform/base/math.h"
#include "platform/base/value.h"
#include "platform/object/routine.h"
#include "ui/base/EventDelegate.h"
#include "ui/base/UIEnum.h"
#include "ui/lists/UIWidgetContainer.h"

namespace platform {
class Font;
class Sprite;
}  // namespace platform

namespace client {

class UIAtlas;
class UIBasicSprite;
class UIFont;
class UILabel;
class UIPanel;
class UIWidget;

class UIPopupList : public UIWidgetContainer {
 public:
  using LegacyEvent = Delegate<void(const std::string& item)>;
  static constexpr float animSpeed = 0.15f;  // seconds of opening and closing

  // --- Items

  std::vector<std::string> items;
  std::vector<Value> itemData;  // may be shorter
  bool isLocalized = false;     // the items are keys of UILocalization

  void Clear();
  void AddItem(std::string text) { AddItemData(std::move(text), {}); }
  void AddItemData(std::string text, Value data);
  // The first that fits.
  void RemoveItem(const std::string& text);
  void RemoveItemByData(const Value& data);

  // --- The choice

  bool keepValue = false;  // otherwise it is forgotten as soon as the callbacks have run
  EventDelegateList onChange;
  LegacyEvent onSelectionChange;
  // Where there are no callbacks: a message with the item.
  Ref<SceneObject> evenReceiver;
  std::string functionName = "OnSelectionChange";
  Ref<UILabel> textLabel;  // from the start on it shows the choice

  std::optional<std::string> value() const { return m_chosen; }
  void setValue(std::optional<std::string> value) { Set(std::move(value), true); }
  // It needn't be one of the items. Taking the choice away tells nobody.
  void Set(std::optional<std::string> value, bool notify);
  Value data() const;

  // --- The list's look

  // The sprites of the atlas, or in their place the engine's.
  Ref<UIAtlas> atlas;
  std::string backgroundSprite, highlightSprite;
  Ref<Sprite> background2DSprite, highlight2DSprite;
  Color textColor = Color::white(), backgroundColor = Color::white();
  Color highlightColor{225 / 255.f, 200 / 255.f, 150 / 255.f, 1};

  Ref<UIFont> bitmapFont;
  Ref<Font> trueTypeFont;
  int32_t fontSize = 16;
  FontStyle fontStyle{};
  eAlignment alignment = eAlignment::eA_Left;

  ePositionType position = ePositionType::eAuto;
  Vec2 padding{4, 4};
  int32_t overlap = 0;  // with the control
  bool isAnimated = true;
  bool separatePanel = true;  // above everything, instead of in the control's panel

  bool isValid() const { return bitmapFont || trueTypeFont; }
  // Either kind of font.
  Object* ambigiousFont() const;
  void setAmbigiousFont(Object* font);
  int32_t activeFontSize() const;
  float activeFontScale() const;

  // --- Opening and closing

  eOpenOn openOn = eOpenOn::eClickOrTap;
  // Of the last opening: what was hovered or else the control, and where in the world the list began.
  Ref<SceneObject> source;
  Vec3 startingPosition;
  static inline Ref<UIPopupList> current;  // whose list is open, or whose callbacks run

  static bool isOpen();
  static void Close();
  // Without a font or items, and while a list is open, it closes instead.
  virtual void Show();
  virtual void CloseSelf();
  virtual void Highlight(UILabel& lbl, bool instant);
  void Select(UILabel& lbl, bool instant) { Highlight(lbl, instant); }

  bool isColliderEnabled() const;
  virtual void OnClick();  // while the list is open it chooses the highlighted item
  virtual void OnDoubleClick();
  virtual void OnSelect(bool isSelected);
  virtual void OnNavigate(Key key);
  virtual void OnKey(Key key);
  virtual void OnLocalize();

  void onCreated() override;
  void onEnabled() override;
  // May be called ahead of its time; it runs once.
  void onStarted() override;
  void onDisabled() override { CloseSelf(); }
  static void describe(ClassOf<UIPopupList>& c);

 private:
  void TriggerCallbacks();
  void translateLabel();
  void removeAt(size_t index);
  void OnItemHover(SceneObject* go, bool isOver, int32_t userId);
  void OnItemPress(SceneObject* go, bool isPressed, int32_t userId);
  Vec3 GetHighlightPosition() const;
  static Routine UpdateTweenPosition(UIPopupList& self);
  static Routine CloseIfUnselected(UIPopupList& self);

  // The steps of Show.
  bool opensAtPointer() const { return openOn == eOpenOn::eManual && mSelection != owner(); }
  Bounds openingArea() const;
  UIBasicSprite* addPicture(Sprite* sprite2D, const std::string& name, Color color, int32_t depth) const;
  UILabel& addLabel(size_t index, Vec2 at);
  bool opensAbove() const;
  float addItems();
  void updateItems();
  void followControl();
  void animateOpening(float bottom);
  void place();
  float labelHeight() const { return float(activeFontSize()) * activeFontScale(); }
  float pixelSize() const;

  std::optional<std::string> m_chosen;
  std::string mSelectedItem;  // as its view stores the choice, until it is created
  bool mStarted = false, mExecuting = false;
  Ref<UILabel> m_label;         // the textLabel that was
  std::string m_told, m_shown;  // the item that it was last told, and how it then read

  // The open list.
  static inline Ref<SceneObject> mChild;
  static inline double mFadeOutComplete = 0;
  Ref<UIPanel> mPanel;
  Ref<UIBasicSprite> mBackground, mHighlight;
  Ref<UILabel> mHighlightedLabel;
  std::vector<Ref<UILabel>> mLabelList;
  std::vector<std::string> mListed;  // the items that they show
  Bounds mControl;                   // in the panel's space
  bool mAbove = false;
  Ref<SceneObject> mSelection;  // it closes when something else is selected
  int64_t mOpenFrame = -1;
  RoutineHandle mWatcher, mFollower;

  // Of old views.
  Ref<UIFont> font;
  float textScale = 0;
};

}  // namespace client
