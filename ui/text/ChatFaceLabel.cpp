/*
 * Shows faces in a label by leaving blanks in its text and laying sprites over them. SetTxt has
 * replaceFace measure where each code stands and put a gap there, gives the text to the label, has
 * findPlaces look up where the gaps really came out, and lets DrawFace place a sprite on each.
 * Sprites move between faces and facePool and are reused from message to message. Their instances
 * live until Destory, which frees them by the ids in _faceIds. The label must be set before a text
 * is.
 */
#include "ui/text/ChatFaceLabel.h"

#include <algorithm>
#include <cmath>

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "core/text/StringProxy.h"
#include "platform/base/text.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UISpriteAnimation.h"
#include "ui/text/UILabel.h"
#include "ui/text/printer/PlumeText.h"
#include "ui/text/printer/TextPositions.h"
#include "ui/text/printer/TextReader.h"
#include "ui/text/printer/TextWrap.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {
namespace {

// Indexed by face from 0; its length is also the limit for codes in faceAt and for frames in
// GetFaceEnd.
constexpr int32_t FACE_LENGTH_CONST[] = {8,  2, 12, 2, 4, 5,  2, 2,  4, 2, 4, 2, 8, 4, 13, 3, 10,
                                         10, 8, 6,  9, 4, 10, 4, 11, 6, 5, 8, 2, 9, 1, 1,  1, 1};  // frames
constexpr std::string_view kGap = "      ";
constexpr float kLeftOfGap = 5, kFirstLine = 22, kLineStep = 24;
constexpr float kBelowGap = 2;  // where lines aren't at their usual places

// The last faces are icons. Those of places and voices have no code that a player could type.
constexpr int32_t kPosition = 30, kVoice = 31;
// The order counts: the marker at index i becomes face 30 + i, which must fit the last four
// entries of the lengths.
constexpr std::string_view kIconMarkers[] = {ChatFaceLabel::M_USE_POS, ChatFaceLabel::M_USE_VOC,
                                             ChatFaceLabel::M_RESPACKET_ACTIVITE,
                                             ChatFaceLabel::M_RESPACKET_NOACTIVITE};

std::optional<int32_t> faceAt(std::string_view text) {
  if (text.size() < ChatFaceLabel::FACE_NAME_LENGTH) return {};
  for (int32_t icon = 0; icon < std::ssize(kIconMarkers); ++icon)
    if (text.starts_with(kIconMarkers[icon])) return kPosition + icon;
  if (!text.starts_with("#f")) return {};
  // "#f03" gives 2 and "#f33" gives 32. "#f00" gives -1 and is refused, as are "#f31" and "#f32",
  // whose icons only markers may call.
  const int32_t face = StringProxy::String2Int(text.substr(2, 2)) - 1;
  if (face < 0 || face >= std::ssize(FACE_LENGTH_CONST) || face == kPosition || face == kVoice) return {};
  return face;
}

// The two characters behind a "#f" at this index, which counts characters.
std::optional<std::string> GetFaceIndex(const std::string& text, int32_t index) {
  const std::u16string all = toUtf16(text);
  // An index behind the end is cut to the size, as compare would throw there; the empty rest then
  // simply differs.
  if (index < 0 || all.compare(std::min(size_t(index), all.size()), 2, u"#f") != 0) return {};
  if (all.size() - size_t(index) < size_t(ChatFaceLabel::FACE_NAME_LENGTH)) return {};
  return toUtf8(all.substr(size_t(index) + 2, 2));
}

}  // namespace

void ChatFaceLabel::SetTxt(const std::string& text) {
  // Before anything is measured, the old faces go back to the pool, from which DrawFace takes them
  // again.
  putFacesAway();
  label->setSpacingY(FACE_SPACE_Y);
  // Characters are measured one by one; only where whole words wrapped does a gap then lie elsewhere.
  for (const bool byWords : {false, true}) {
    std::vector<Gap> gaps;
    label->setText(replaceFace(text, gaps, byWords));
    // The first pass ends the loop if each gap lies where it was measured. Otherwise the text is
    // built again with words wrapped, and the places found then are used even if they differ too.
    if (gaps.empty() || findPlaces(gaps)) break;
  }
  for (const FacePostion& at : posList) DrawFace(at);
}

bool ChatFaceLabel::findPlaces(const std::vector<Gap>& gaps) {
  posList.clear();
  bool asMeasured = true;
  const CharacterPositions shown = label->characterPositions(true);
  const float lineHeight = label->UpdatePlumeText().finalLineHeight();
  for (const Gap& gap : gaps) {
    // Both sides count UTF-16 units, so the indices can be compared.
    const auto at = std::ranges::find(shown.indices, gap.index);
    if (at == shown.indices.end()) {  // there was no room for it, or a line ends in its stead
      asMeasured = false;
      continue;
    }
    Vec2 corner = shown.points[size_t(at - shown.indices.begin()) * 2];
    // Other labels than those that begin at their upper left corner have it elsewhere.
    if (std::abs(corner.x - gap.x) <= kLeftOfGap && roundHalfEven(-corner.y / lineHeight) == gap.line)
      corner = {gap.x, kBelowGap - kFirstLine - kLineStep * float(gap.line - 1)};
    else
      asMeasured = false;
    posList.push_back({gap.face, corner - Vec2(kLeftOfGap, kBelowGap)});
  }
  return asMeasured;
}

void ChatFaceLabel::SetCommonTxt(const std::string& text) {
  putFacesAway();
  label->setText(text);
}

static int32_t lineWidthOf(const UILabel* label) {
  // A label that resizes freely takes its width from its text, so that can't be the limit; its
  // overflow width is, if it has one.
  if (label->overflowMethod() != eOverflow::eResizeFreely) return label->width();
  return label->overflowWidth() > 0 ? label->overflowWidth() : TextSettings::kUnlimited;
}

std::string ChatFaceLabel::replaceFace(std::string_view text, std::vector<Gap>& gaps, bool byWords) const {
  std::string out;
  while (!text.empty()) {
    const std::optional<int32_t> face = faceAt(text);
    if (!face) {
      // Text is copied byte by byte. The codes are plain ASCII, so the bytes of a longer UTF-8
      // character never match one and pass through whole.
      out += text.front();
      text.remove_prefix(1);
      continue;
    }
    // What is measured includes the gaps left so far, so earlier faces push later ones along.
    Vec2 end = CalculateTxtSize(byWords && !out.empty() ? wrapped(out) : out, lineWidthOf(label.get()));
    // In lines of 200, a face at 180 would end at 212, so it starts the next line at 0. The line
    // break goes in before the index is taken, which must name the first blank.
    if (float(lineWidthOf(label.get())) < end.x + faceWH) {
      out += '\n';
      end = {0, end.y + 1};
    }
    gaps.push_back({*face, int32_t(toUtf16(out).size()), end.x, int32_t(end.y)});
    out += kGap;
    text.remove_prefix(FACE_NAME_LENGTH);
  }
  return out;
}

std::string ChatFaceLabel::wrapped(const std::string& text) const {
  // Only the width limits the text here; the height and the number of lines are freed so that
  // nothing is cut off before the measured end.
  TextSettings settings = label->fullSizeSettings();
  settings.regionWidth = lineWidthOf(label.get());
  settings.regionHeight = TextSettings::kUnlimited;
  settings.maxLines = 0;
  return toUtf8(WrapText(settings, toUtf16(text), {WrapOptions::AtSpace}).text);
}

UISprite* ChatFaceLabel::GetSprite() {
  // Sprites destroyed from outside leave null entries, which must not be handed out.
  std::erase(facePool, nullptr);
  if (!facePool.empty()) {
    UISprite* sprite = facePool.front().get();
    facePool.erase(facePool.begin());
    return sprite;
  }
  const int32_t findId = UIResFacade::GetNewFindId("ui_chat_face");
  SceneObject* instance = UIResFacade::GetObjByFindId(findId);
  if (!instance) return nullptr;
  // Noted before the components are looked at, so Destory also frees an instance that turns out to
  // have no sprite.
  _faceIds.push_back(findId);
  if (auto* collider = instance->get<BoxCollider2DQuick>()) collider->setEnabled(false);
  if (auto* animation = instance->get<UISpriteAnimation>()) animation->setFramesPerSecond(FACE_FRAME);
  UISprite* sprite = instance->get<UISprite>();
  // Places are lower left corners, so the pivot must be there too.
  if (sprite) sprite->setPivot(ePivot::eBottomLeft);
  return sprite;
}

void ChatFaceLabel::DrawFace(const FacePostion& at) {
  UISprite* sprite = GetSprite();
  if (!sprite) return;
  // Listed at once, so that putFacesAway finds it whatever follows.
  faces.push_back(sprite);
  UIUtilsFacade::SetGameObjectParent(sprite->object(), label->object(), true);
  sprite->object().setActive(true);

  // Face 2 starts at frame 201 and ends at 212, as it has 12 frames.
  const int32_t first = at.face * 100 + 1;
  if (auto* animation = sprite->object().get<UISpriteAnimation>()) {
    // With pixel snap the animation would resize the sprite at each step and undo the dimensions
    // set below.
    animation->setPixelSnap(false);
    animation->useClientData = true;
    animation->clientSpritePrefix = "f";
    animation->clientLoopStartIndex = first;
    animation->clientLoopEndIndex = GetFaceEnd(first);
    animation->clientLoopIndexDigit = 4;
    animation->RebuildSpriteList();
  }
  // Rebuilding the list shows nothing, and icons of a single frame never step, so the first
  // picture is set here. Adding 10000 and dropping the first digit pads the number: 201 becomes
  // "f0201".
  sprite->setSpriteName("f" + std::to_string(10000 + first).substr(1));

  // Faces and red packets are 32 by 32 without a shift. The voice and position icons replace this,
  // the latter by the label's font size.
  struct {
    int32_t width = faceWH, height = faceWH;
    Vec2 offset;
  } look;
  if (at.face == kVoice) look = {23, 30, {3, 0}};
  if (at.face == kPosition && label->fontSize() == 20) look = {22, 30, {5, -2}};
  if (at.face == kPosition && label->fontSize() != 20) look = {20, 26, {5, 2}};
  sprite->SetDimensions(look.width, look.height);
  sprite->transform().setLocalPosition(Vec3(at.position + look.offset, 0));
}

void ChatFaceLabel::Clear() {
  putFacesAway();
  if (label) label->setText("");
}

void ChatFaceLabel::putFacesAway() {
  posList.clear();
  // faces is emptied first; sprites that still exist go to the pool switched off, and destroyed
  // ones are dropped.
  for (const Ref<UISprite>& face : std::exchange(faces, {}))
    if (face) facePool.emplace_back(face)->object().setActive(false);
}

void ChatFaceLabel::Destory() {
  label = nullptr;
  posList.clear();
  faces.clear();
  facePool.clear();
  // The ids are taken out before the instances go, so a second call, as from onDestroyed after a
  // script's, destroys nothing twice.
  for (const int32_t findId : std::exchange(_faceIds, {})) UIResFacade::DestroyObject(findId);
}

Vec2 ChatFaceLabel::GetSize() const { return Vec2(label->width(), label->height()); }

int32_t ChatFaceLabel::lineNum() const {
  const int32_t line = label->spacingY() + label->fontSize();
  // Whole lines only: a height of 80 with font size 20 and spacing 5 gives 3. A line height of
  // zero or less gives 0 instead of a division by zero.
  return line > 0 ? label->height() / line : 0;
}

Vec2 ChatFaceLabel::CalculateTxtSize(const std::string& text, int32_t maxWidth) const {
  if (text.empty()) return {0, 1};
  TextSettings settings = label->PreGetCharInfo();
  settings.encoding = true;
  settings.regionWidth = maxWidth;
  const std::u16string units = toUtf16(text);
  const TextReader reader(settings, units);
  float x = 0, lines = 1;
  char32_t previous = 0;
  for (TextUnit unit; reader.next(unit);) {
    const float width = reader.width(unit, previous);
    // A unit that doesn't fit starts the next line and is then placed there, so x ends as the
    // width of the last line alone.
    if (unit.kind == TextUnit::LineFeed || (width != 0 && reader.overflows(x, unit, width))) x = 0, ++lines;
    // Units without width move neither x nor the previous character.
    if (width == 0) continue;
    previous = unit.character;
    x = reader.behind(x, unit, width);
  }
  return {x, lines};
}

float ChatFaceLabel::CalculateSingleLineX(const std::string& text, int32_t fontSize) {
  const auto share = [](char16_t c) {
    if (c >= 'A' && c <= 'Z') return 0.7f;
    if (c >= '0' && c <= '9') return 0.57f;
    if (c == '(' || c == ')') return 0.34f;
    if (c == '%') return 0.9f;
    return c < ' ' ? 0 : c < 128 ? 0.5f : 1;
  };
  float width = 0;
  // Symbols are stripped first. "AB1%" at size 20 gives 20 * (0.7 + 0.7 + 0.57 + 0.9) = 57.4.
  // Characters from 128 up count in full, control characters not at all.
  for (const char16_t c : PlumeText::StripSymbols(toUtf16(text))) width += float(fontSize) * share(c);
  return width;
}

int32_t ChatFaceLabel::GetFaceEnd(int32_t frame) {
  // Frame 205 belongs to face 2, so the result is 212. A frame from 3400 up has no face and
  // throws.
  const int32_t face = frame / 100;
  if (face < 0 || face >= std::ssize(FACE_LENGTH_CONST)) throw OutOfRange("no face has this frame");
  return face * 100 + FACE_LENGTH_CONST[face];
}

void ChatFaceLabel::describe(ClassOf<ChatFaceLabel>& c) {
  c.name("PlumeExtend.Label.ChatFaceLabel").base<StreamDataBehaviour>();
  c.open("label", &ChatFaceLabel::label).open("isFaceXReturn", &ChatFaceLabel::isFaceXReturn);
  FOR_SCRIPTS(SetTxt, SetCommonTxt, Clear, Destory, GetSize, lineNum, CalculateTxtSize, CalculateSingleLineX,
              GetFaceEnd, FACE_NAME_LENGTH, FACE_SPACE_Y, FACE_FRAME, faceWH, M_USE_POS, M_USE_VOC,
              M_RESPACKET_ACTIVITE, M_RESPACKET_NOACTIVITE);
  c.open("FACE_LENGTH_CONST", +[] { return std::vector(std::begin(FACE_LENGTH_CONST), std::end(FACE_LENGTH_CONST)); });
  // Looks for "#f" alone: it is true for codes that stay text, such as "#f31", and false for the
  // scripts' markers.
  c.fn("ContainsFace", +[](const std::string& text) { return text.find("#f") != text.npos; });
  c.fn("GetFaceIndex", &GetFaceIndex);
  copiesKnow(c, &ChatFaceLabel::faces, &ChatFaceLabel::facePool);
  c.fn("StripSymbols", static_cast<std::string (*)(std::string_view)>(&PlumeText::StripSymbols));
}

}  // namespace client
