/*
 * Carries the looks of labels between live labels, a binary stream and JSON. A style is collected
 * from a node and can be compared with another or applied to a node with the same kind of label.
 * Reading, saving, comparing and describing all run over one list of fields, so they can't drift
 * apart, and the order of that list is the stream's layout. A second list pairs the effects of
 * extended labels with their look and serves both directions. The records of a language are kept
 * by hash.
 */
#include "ui/language/UILabelStyleData.h"

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/object/transform.h"
#include "platform/registry/json_map.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/text/UILabel.h"
#include "ui/text/UILabelExt.h"

namespace client {
namespace {

using Style = UILabelStylePropData;
constexpr int32_t kAnySize = 100000;       // of a side that the text decides
constexpr uint32_t kSmallestRecord = 290;  // bytes

// Calls f(name, member) for all fields, in the order of the stream.
template <class F>
void eachField(F f) {
#define IS(field) f(#field, &Style::field)
  // Moving, adding or removing a field here shifts everything behind it in the stream, so existing
  // streams would be read wrongly.
  IS(eType), IS(mPos), IS(mRot), IS(mTrueFont), IS(mFontName), IS(fontSize), IS(alignment);
  IS(effectStyle), IS(effectColor), IS(effectDistance), IS(overflowMethod);
  IS(applyGradient), IS(gradientTop), IS(gradientBottom);
  IS(spacingX), IS(spacingY), IS(useFloatSpacing), IS(floatSpacingX), IS(floatSpacingY);
  IS(overflowEllipsis), IS(overflowWidth), IS(color), IS(grayState), IS(pivot), IS(width), IS(height), IS(depth);
  IS(autoResizeBoxCollider), IS(aspectRatio);
  IS(EffectShadow), IS(EffectShaodwColor), IS(EffectShadowDensityX), IS(EffectShadowDensityY);
  IS(EffectShadowDistance), IS(EffectShadowSize);
  IS(EffectOutline), IS(EffectOutlineColor), IS(EffectOutlineDensityX), IS(EffectOutlineDensityY),
      IS(EffectOutlineSize);
  IS(EffectGradient), IS(EffectGradientColorUp), IS(EffectCenter), IS(EffectGradientColorCenter), IS(EffectCenterPos);
  IS(EffectGradientColorDown);
#undef IS
}

// Calls f(field of the style, field of the look) for what an extended label has of its own.
template <class S, class Look, class F>
void eachEffect(S& style, Look& look, F f) {
// The style and the look are both template parameters so that either can be the const one:
// ApplyExt writes to the look, Collect to the style. The shadow colour is paired by hand because
// its two names differ in spelling.
#define BOTH(field) f(style.field, look.m##field)
  BOTH(EffectShadow), BOTH(EffectShadowDensityX), BOTH(EffectShadowDensityY), BOTH(EffectShadowDistance);
  BOTH(EffectShadowSize), f(style.EffectShaodwColor, look.mEffectShadowColor);
  BOTH(EffectOutline), BOTH(EffectOutlineColor), BOTH(EffectOutlineDensityX), BOTH(EffectOutlineDensityY);
  BOTH(EffectOutlineSize), BOTH(EffectGradient), BOTH(EffectCenter), BOTH(EffectCenterPos);
  BOTH(EffectGradientColorUp), BOTH(EffectGradientColorCenter), BOTH(EffectGradientColorDown);
#undef BOTH
}

// After reading a stream EffectCenter keeps the value it had before; ApplyExt makes up for that.
// JSON does hold it, as describe takes in all fields.
bool inStream(std::string_view field) { return field != "EffectCenter"; }

// One pair of overloads for each type of field, from which the generic lambdas below choose by the
// member's type. A field of a new type needs its line here.
#define FORM(Type, Name)                                                \
  void read(KerrowStream& in, Type& value) { value = in.Read##Name(); } \
  void write(KerrowStream& out, const Type& value) { out.Write##Name(value); }
FORM(bool, Bool)
FORM(int32_t, Int)
FORM(float, Float)
FORM(std::string, String)
FORM(Vec2, Vector2)
FORM(Vec3, Vector3)
FORM(Quat, Quaternion)
FORM(Color, CorvaColor)
#undef FORM
template <class E>
  requires std::is_enum_v<E>
void read(KerrowStream& in, E& value) {
  // Enums stand in the stream as plain ints.
  value = UIEnum::IntToType<E>(in.ReadInt());
}

}  // namespace

// --- One style

void Style::Apply(const Transform& node) const {
  // Looks just for the kind of label that the style was taken from. If the node has none of that
  // kind, nothing is changed.
  const bool extended = eType == eUILabelStylePropType::eLabelEx;
  auto* label = static_cast<TextWidget*>(node.object().get(extended ? classOf<UILabelExt>() : classOf<UILabel>()));
  if (!label) return;
  label->transform().setLocalPosition(mPos);
  label->transform().setLocalRotation(mRot);
  // The position and rotation are set by now; when the font is refused the rest of the label stays
  // as it was.
  if (!applyFont(*label)) return;
  applyFormat(*label);
  if (extended)
    ApplyExt(static_cast<UILabelExt&>(*label));
  else
    ApplyNor(static_cast<UILabel&>(*label));
  applyWidget(*label);
}

// False only for a bitmap font on an extended label, which ends Apply. A plain label keeps its
// font in that case and takes the rest of the style. A TrueType font that isn't found is logged
// and the old one stays, while an empty name takes both fonts away.
bool Style::applyFont(TextWidget& label) const {
  const std::string notFound = "刷入UILabel样式信息失败，找不到对应的字体资源文件！！" + mFontName;
  if (mFontName.empty()) {
    label.setBitmapFont(nullptr);
    label.setTrueTypeFont(nullptr);
  } else if (!mTrueFont) {
    const bool extended = eType == eUILabelStylePropType::eLabelEx;
    logError(extended ? notFound : "不支持修改BMFont！！" + mFontName);
    return !extended;
  } else if (Font* font =
                 LanguageSingleton::Inst() ? LanguageSingleton::Inst()->GetNewFontByOrgName(mFontName) : nullptr) {
    label.setTrueTypeFont(font);
  } else {
    logError(notFound);
  }
  return true;
}

void Style::applyFormat(TextWidget& label) const {
  label.setFontSize(fontSize);
  label.setAlignment(alignment);
  label.setOverflowMethod(overflowMethod);
  label.setOverflowEllipsis(overflowEllipsis);
  label.setSpacingX(spacingX);
  label.setSpacingY(spacingY);
  label.setUseFloatSpacing(useFloatSpacing);
  label.setFloatSpacingX(floatSpacingX);
  label.setFloatSpacingY(floatSpacingY);
}

void Style::ApplyNor(UILabel& label) const {
  label.setEffectStyle(effectStyle);
  label.setEffectColor(effectColor);
  label.setEffectDistance(effectDistance);
  label.setApplyGradient(applyGradient);
  label.setGradientTop(gradientTop);
  label.setGradientBottom(gradientBottom);
  label.setOverflowWidth(overflowWidth);
}

void Style::ApplyExt(UILabelExt& label) const {
  // Starts from the present look, so that whatever eachEffect doesn't name is kept.
  LabelExtLook look = label.look();
  eachEffect(*this, look, [](const auto& own, auto& its) { its = own; });
  // Joined with "or": a style can switch the centre on but not off.
  look.mEffectCenter |= label.mEffectCenter;  // which streams don't hold
  label.setLook(look);
}

void Style::applyWidget(TextWidget& label) const {
  label.setColor(color);
  label.setGrayState(grayState);
  label.setRawPivot(pivot);  // the position is that of this pivot
  label.setDepth(depth);
  label.autoResizeBoxCollider = autoResizeBoxCollider;
  // The text decides the size here, and the style may hold kAnySize for both sides, which must not
  // reach the label.
  if (overflowMethod == eOverflow::eResizeFreely) return;
  // The size in its view is none to set: anchors may give it another one.
  const bool wider = width != label.width();
  // Both sides are compared before either is set, so a width that moves the height can't change
  // the outcome. Under eResizeHeight the stored height may be kAnySize and is passed over.
  const bool higher = overflowMethod != eOverflow::eResizeHeight && height != label.height();
  if (wider) label.setWidth(width);
  if (higher) label.setHeight(height);
  label.aspectRatio = aspectRatio;
}

// A node with both kinds of label counts as a plain one; with neither the style stays as it was.
void Style::Collect(const Transform& node) {
  const TextWidget* label = node.object().get<UILabel>();
  if (const UILabel* plain = node.object().get<UILabel>()) {
    eType = eUILabelStylePropType::eLable;
    effectStyle = plain->effectStyle(), effectColor = plain->effectColor(), effectDistance = plain->effectDistance();
    applyGradient = plain->applyGradient();
    gradientTop = plain->gradientTop(), gradientBottom = plain->gradientBottom();
    overflowWidth = plain->overflowWidth();
  } else if (const UILabelExt* extended = node.object().get<UILabelExt>()) {
    label = extended;
    eType = eUILabelStylePropType::eLabelEx;
    eachEffect(*this, extended->look(), [](auto& own, const auto& its) { own = its; });
  } else {
    return;
  }
  mPos = node.localPosition(), mRot = node.localRotation();
  const Object* font = label->trueTypeFont() ? label->trueTypeFont() : label->ambigiousFont();
  // Without a font mTrueFont keeps its former value. That does no harm, since applyFont tests for
  // the empty name first.
  if (font) mTrueFont = label->trueTypeFont() != nullptr;
  mFontName = font ? font->name() : "";

  fontSize = label->fontSize(), alignment = label->alignment();
  overflowMethod = label->overflowMethod(), overflowEllipsis = label->overflowEllipsis();
  spacingX = label->spacingX(), spacingY = label->spacingY(), useFloatSpacing = label->useFloatSpacing();
  floatSpacingX = label->floatSpacingX(), floatSpacingY = label->floatSpacingY();
  color = label->color(), grayState = label->grayState(), pivot = label->pivot(), depth = label->depth();
  autoResizeBoxCollider = label->autoResizeBoxCollider;
  const bool freely = overflowMethod == eOverflow::eResizeFreely;
  // Sides that follow from the text get a fixed number, so that differences() doesn't report two
  // styles as unlike just because their texts are. A label 200 wide under eResizeHeight gives 200
  // and 100000; under eResizeFreely both are 100000 and the ratio is 1.
  width = freely ? kAnySize : label->width();
  height = freely || overflowMethod == eOverflow::eResizeHeight ? kAnySize : label->height();
  aspectRatio = freely ? 1 : label->aspectRatio;
}

// With no other style to compare, the names of all fields are returned.
std::vector<std::string> Style::differences(const Style* other) const {
  std::vector<std::string> names;
  eachField([&](const char* name, auto field) {
    if (!other || this->*field != other->*field) names.push_back(name);
  });
  return names;
}

void Style::ReadFromStreamData(KerrowStream& stream) {
  eachField([&](const char* name, auto field) {
    if (inStream(name)) read(stream, this->*field);
  });
}

void Style::SaveToStreamData(KerrowStream& stream) const {
  eachField([&](const char* name, auto field) {
    if (inStream(name)) write(stream, this->*field);
  });
}

void Style::describe(ClassOf<Style>& c) {
  c.name("UILabelStylePropData");
  eachField([&](const char* name, auto field) { c.open(name, field); });
  FOR_SCRIPTS(Apply, Collect);
}

void UILabelStyleMainData::describe(ClassOf<UILabelStyleMainData>& c) {
  using M = UILabelStyleMainData;
  // The stream form has the version, the hash and the style; m_objPath is held by the JSON form
  // alone.
  c.name("UILabelStyleMainData").open("m_version", &M::m_version).open("m_hashID", &M::m_hashID);
  c.open("m_styleInfo", &M::m_styleInfo).open("m_objPath", &M::m_objPath);
}

// --- Those of a language

UILabelStyleSysData UILabelStyleSysData::ReadFromStreamData(KerrowStream& stream) {
  UILabelStyleSysData data;
  for (int32_t left = stream.ReadCount(kSmallestRecord); left > 0; --left) {
    // Braces evaluate their initializers from left to right, so the version is read before the
    // hash, as SaveToStreamData writes them.
    UILabelStyleMainData record{.m_version = stream.ReadInt(), .m_hashID = stream.ReadInt()};
    record.m_styleInfo.ReadFromStreamData(stream);
    // Of two records with the same hash the later one stays, as in ReadFromJson.
    data.m_allLabelDatas.set(record.m_hashID, record);
  }
  if (stream.Overrun()) throw BadData("the label styles end too early");
  return data;
}

void UILabelStyleSysData::SaveToStreamData(KerrowStream& stream) const {
  stream.WriteInt(int32_t(m_allLabelDatas.size()));
  for (const auto& [hash, record] : m_allLabelDatas) {
    stream.WriteInt(record.m_version);
    stream.WriteInt(record.m_hashID);
    record.m_styleInfo.SaveToStreamData(stream);
  }
}

UILabelStyleSysData UILabelStyleSysData::ReadFromJson(std::string_view text) {
  UILabelStyleSysData data;
  const Json file = parseJson(text);
  for (const Json& item : file["m_allLabelListDatas"].items()) {
    UILabelStyleMainData record;
    fromJson(item, record);
    // The file has a plain list; the key is taken from each record's own m_hashID.
    data.m_allLabelDatas.set(record.m_hashID, record);
  }
  return data;
}

std::string UILabelStyleSysData::ToJson() const {
  Json::Array records;
  for (const auto& [hash, record] : m_allLabelDatas) records.push_back(toJson(record));
  // m_allFontDatas is written as an empty object, and ReadFromJson doesn't ask for it.
  return writeJson(Json().set("m_allLabelListDatas", records).set("m_allFontDatas", Json::Object()),
                   JsonStyle::Indented);
}

}  // namespace client
