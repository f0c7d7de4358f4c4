/*
 * Holds where a picture lies in its atlas, with its borders and padding. The table kNumbers pairs
 * each number's name with its field, and reading, copying and registering all run through it. Its
 * order is therefore the order of the stream: moving or adding an entry changes what
 * UnSerializable reads into every field behind it.
 */
#include "ui/sprites/UISpriteData.h"

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/math.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

using D = UISpriteData;
// In the order of streams.
constexpr std::pair<const char*, int32_t D::*> kNumbers[] = {
    {"x", &D::x},
    {"y", &D::y},
    {"width", &D::width},
    {"height", &D::height},
    {"borderLeft", &D::borderLeft},
    {"borderRight", &D::borderRight},
    {"borderTop", &D::borderTop},
    {"borderBottom", &D::borderBottom},
    {"paddingLeft", &D::paddingLeft},
    {"paddingRight", &D::paddingRight},
    {"paddingTop", &D::paddingTop},
    {"paddingBottom", &D::paddingBottom},
};

}  // namespace

Rect UISpriteData::outer() const { return {float(x), float(y), float(width), float(height)}; }

// A picture at (10, 20) of 100 by 60 with borders of 8 left, 12 right and 5 above and below gives
// (18, 25), 80 by 50. Borders wider than the picture give a negative size.
Rect UISpriteData::inner() const {
  return {float(x + borderLeft), float(y + borderTop), float(width - borderLeft - borderRight),
          float(height - borderBottom - borderTop)};
}

void UISpriteData::SetRect(int32_t left, int32_t top, int32_t w, int32_t h) {
  std::tie(x, y, width, height) = std::tie(left, top, w, h);
}

// The sides come as left, bottom, right, top, unlike the order of the fields; SetBorder takes them
// in the same way.
void UISpriteData::SetPadding(int32_t left, int32_t bottom, int32_t right, int32_t top) {
  std::tie(paddingLeft, paddingBottom, paddingRight, paddingTop) = std::tie(left, bottom, right, top);
}

void UISpriteData::SetBorder(int32_t left, int32_t bottom, int32_t right, int32_t top) {
  std::tie(borderLeft, borderBottom, borderRight, borderTop) = std::tie(left, bottom, right, top);
}

// Null leaves this picture as it was.
void UISpriteData::CopyFrom(const UISpriteData* other) {
  if (!other) return;
  name = other->name;
  spriteName = other->spriteName;
  for (const auto& [_, number] : kNumbers) this->*number = other->*number;
}

void UISpriteData::CopyBorderFrom(const UISpriteData& other) {
  SetBorder(other.borderLeft, other.borderBottom, other.borderRight, other.borderTop);
}

// Two strings, then the twelve numbers. The fields are already overwritten when the overrun is
// noticed, so after false their values must not be used.
bool UISpriteData::UnSerializable(KerrowStream& stream) {
  name = stream.ReadString();
  spriteName = stream.ReadString();
  for (const auto& [_, number] : kNumbers) this->*number = stream.ReadInt();
  return !stream.Overrun();
}

void UISpriteData::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  // Null or an object of another class fails the cast and stays untouched; the base's part is
  // copied only after this one.
  auto* copy = dynamic_cast<UISpriteData*>(other);
  if (!copy) return;
  copy->CopyFrom(this);
  IUIScriptDataStruct::CloneTo(other, bShallowCopy);
}

void UISpriteData::describe(ClassOf<UISpriteData>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UISpriteData").base<IUIScriptDataStruct>();
  c.open("name", &D::name).open("spriteName", &D::spriteName);
  for (const auto& [fieldName, number] : kNumbers) c.open(fieldName, number);
  FOR_SCRIPTS(hasBorder, hasPadding, outer, inner, SetRect, SetPadding, SetBorder, CopyFrom, CopyBorderFrom);
}

}  // namespace client
