// TextWidget: what UILabel and UILabelExt share: a text that is wrapped into the widget, or to which the widget grows.
// They differ in how they print it.
//
// Its concerns stand apart: LabelFormat (the stored rules and their getters), LabelLayout (wrapping and shrinking),
// TextEffects, TextLinks, and printer/ beneath them all. Positions in the text count UTF-16 units.
#pragma once

#include <optional>

#include "platform/app/key.h"
#include "ui/panels/UIWidget.h"
#include "ui/text/LabelLayout.h"
#include "ui/text/printer/TextPrint.h"

namespace client {

class TextEffects;
struct CharacterPositions;

class TextWidget : public UIWidget, public LabelFormat {
 public:
  // --- The text

  // With its markup (printer/Markup.h).
  const std::string& text() const { return mText; }
  virtual void setText(const std::string& text);
  uint32_t timesSet() const { return mTimesSet; }  // also to the text that it had
  // What is laid out; a label may change it on the way.
  virtual std::string printedText() const { return mText; }
  // As much of that as there is room for, in its lines; and the room that it takes.
  std::string processedText();
  Vec2 printedSize();
  int32_t finalFontSize() const { return roundHalfEven(float(layout_.fontSize) * layout_.scale); }

  // For the change callbacks of a bar or a popup list: they show its value, as "0.50", as "50%", as the item.
  void SetCurrentProgress();
  void SetCurrentPercent();
  void SetCurrentSelection(int32_t useID);

  // --- Its format; the getters are LabelFormat's

  void setBitmapFont(UIFont* font);
  void setTrueTypeFont(Font* font);
  void setAmbigiousFont(Object* font);
  void setFontSize(int32_t size) { changeNow(mFontSize, std::clamp(size, 0, 256)); }
  void setFontStyle(FontStyle style) { changeNow(mFontStyle, style); }
  void setAlignment(eAlignment alignment) { changeNow(mAlignment, alignment); }
  void setSupportEncoding(bool on) { change(mEncoding, on); }
  void setSymbolStyle(eSymbolStyle style) { change(mSymbols, style); }
  void setSpacingX(int32_t pixels) { change(mSpacingX, pixels); }
  void setSpacingY(int32_t pixels) { change(mSpacingY, pixels); }
  void setUseFloatSpacing(bool on) { change(mUseFloatSpacing, on); }
  void setFloatSpacingX(float pixels) { change(mFloatSpacingX, pixels); }
  void setFloatSpacingY(float pixels) { change(mFloatSpacingY, pixels); }
  void setOverflowMethod(eOverflow method) { change(mOverflow, method); }
  void setOverflowEllipsis(bool on) { change(mOverflowEllipsis, on); }
  void setMultiLine(bool on);
  // 0: no limit.
  void setMaxLineCount(int32_t count);

  // Makes the widget as large as its text is without wrapping.
  void AssumeNaturalSize();
  int32_t GetFontSize(const std::string& fieldName) const { return fieldName == "mTrueTypeFont" ? mFontSize : -1; }

  // --- Questions about the printed text (TextWidgetQueries.cpp); a Vec3 is a world point, a Vec2 a local one

  // In the widget's space; for the points of both kinds see printer/TextPositions.h. None without a font.
  CharacterPositions characterPositions(bool precise);
  // Precise: the character under the point, or -1. Else the nearest place for a caret. 0 without a text.
  int32_t GetCharacterIndexAtPosition(Vec3 world, bool precise);
  int32_t GetCharacterIndexAtPosition(Vec2 local, bool precise);
  // Where a caret goes by Up, Down, Home or End.
  int32_t GetCharacterIndex(int32_t current, Key key);
  std::optional<std::string> GetUrlAtCharacterIndex(int32_t index) const;
  template <class Point>
  std::optional<std::string> GetUrlAtPosition(Point point) {
    return GetUrlAtCharacterIndex(GetCharacterIndexAtPosition(point, true));
  }
  // Fills the geometries with a caret at `end` and, if one is given for it, with the selection from `start`.
  void PrintOverlay(int32_t start, int32_t end, UIGeometry& caret, UIGeometry* highlight, Color caretColor,
                    Color highlightColor);

  // --- Other texts in this label's format

  // The label's settings, for the jobs of printer/.
  TextSettings UpdatePlumeText();
  // The same at full size, whatever its own text is shrunk to.
  TextSettings fullSizeSettings();
  // From which character on the text fits into one line. A UILabel with markup doesn't count tags.
  virtual int32_t CalculateOffsetToFit(std::u16string_view text);
  WrappedText Wrap(std::u16string_view text, int32_t height = TextSettings::kUnlimited);

  // --- As a widget

  bool GetIsAnchoredHorizontally() const override;
  bool GetIsAnchoredVertically() const override;
  Corners GetLocalCorners() override;
  Corners GetWorldCorners() override;
  Sides GetSides(const Transform* relativeTo) override;
  Vec2 GetLocalSize() override;
  Vec4 GetDrawingDimensions() override;
  Material* GetMaterial() override;
  void MarkAsChanged() override;
  void MakePixelPerfect() override;
  void UpgradeLegacyData() override;
  void onDisabled() override;
  void onPause(bool paused) override;
  static void describe(ClassOf<TextWidget>& c);

 protected:
  void OnInit() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnAnchor() override;
  void OnFill(UIGeometry& geometry) final;

  // --- For the kinds of label

  // Their gradient and whatever else they know better than the format.
  virtual void adjust(TextSettings& settings) const = 0;
  virtual void print(TextSettings settings, const std::u16string& text, TextVertices out) = 0;
  // Answers the vertex that onPostFill is told.
  virtual size_t addEffects(TextEffects& effects) = 0;
  virtual WrapOptions::Breaks lineBreaks() const { return WrapOptions::AtSpace; }
  // How much larger than they are shown the glyphs of a dynamic font are drawn.
  virtual float oversampling() const { return 1; }
  // Where a label that resizes freely wraps.
  virtual int32_t widthLimit() const { return TextSettings::kUnlimited; }
  // The widget has taken the size of its text.
  virtual void onResized() {}

  // Stores a value that differs; the text is laid out again when it is next needed, or at once.
  template <class V>
  bool change(V& field, const V& value) {
    if (field == value) return false;
    field = value;
    MarkAsChanged();
    return true;
  }
  template <class V>
  void changeNow(V& field, const V& value) {
    if (change(field, value)) ProcessText();
  }
  // A colour with the widget's final alpha in it, as the font's shader wants it.
  Color ink(Color color) const;
  bool premultipliedFont() const;

  std::string mText;
  uint32_t mTimesSet = 0;
  bool mPremultiply = false;  // the material's shader wants premultiplied colours

 private:
  friend class FontUsers;

  void ProcessText(bool legacyMode = false);
  void processIfAsked();
  const LabelLayout& layout();
  TextSettings settingsFor(const LabelLayout& layout, const LabelRoom& room) const;
  LabelRoom roomOf(int32_t width, int32_t height) const;
  float density();
  void growToText();
  // Moves points from the printer's space into the widget's.
  void ApplyOffset(std::vector<Vec3>& points, size_t start);
  void SetActiveFont(Font* font);

  LabelLayout layout_;
  bool mShouldBeProcessed = true;
  int32_t mLastWidth = 0, mLastHeight = 0;  // for which it was laid out
  int32_t mActiveTTF = 0;                   // the id of the font among whose users it stands
  bool busy_ = false;                       // it is laying out or printing
};

}  // namespace client
