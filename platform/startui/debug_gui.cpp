/*
 * Builds an immediate interface with Dear ImGui and hands its triangles to the engine's overlay.
 * The first call of a frame passes through begin(), which starts the library's frame, opens one
 * window over the whole screen and registers draw() and noteTouches(). Items then draw themselves
 * at the cursor, and buttons answer at once whether they were clicked. draw() closes what is still
 * open, passes the picture on and readies the shared state for the next frame. That state holds
 * the open levels, the item numbers, the edited text, the touch areas and the font.
 */
#include "platform/startui/debug_gui.h"

#include <imgui.h>

#include <algorithm>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "platform/app/input.h"
#include "platform/app/loop.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/base/text.h"
#include "platform/gfx/services.h"
#include "platform/gfx/text/overlay.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"

namespace platform::gui {

namespace {

constexpr float fontSize = 16, padding = 5;
constexpr const char* fontFile = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";
constexpr int simplifiedChinese = 2;  // its face in that collection

// Rows and columns are groups of the library, a scroll view is a child window, so close() ends
// them differently. Levels form a stack, and an end call closes the innermost one whatever its
// kind.
struct Level {
  enum { Row, Column, Scroll } kind;
  int items = 0;                 // in it so far
  int idsOutside = 0;            // goes on behind a scroll view, whatever that holds
  std::optional<ImVec2> backTo;  // behind one that has its own place
};

struct State {
  bool begun = false;  // in this frame
  int ids = 0;         // items are told apart by their order
  std::vector<Level> levels;
  Color tint = Color::white();
  ImGuiID editing = 0;  // the text field that takes what is typed
  bool editingShown = false;
  bool held = false;  // a button or a scroll view, in this frame; the screen beside them is the game's
  // The first list fills while items are called; draw() swaps it into the second, so touches are
  // tested against a finished picture and not a half-built one.
  std::vector<Rect> controls, shown;  // these, in this frame and in the last picture, from the top left
  unsigned fingers = 0;               // a bit for each that came down on one
  bool touched = false;
  std::u16string draft;
  Bytes font;
  std::set<char32_t> known;  // characters in the texture
  bool more = true;          // there are others now
  Ref<Texture2D> texture;
} state;

ImU32 packed(const Color& c) {
  const Color32 b = toBytes(c);
  return IM_COL32(b.r, b.g, b.b, b.a);
}

// The texture holds the characters that were written so far: a whole Chinese font would take seconds.
void buildFont() {
  // begin() calls this before NewFrame(), because the library locks the atlas while a frame is
  // open.
  ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
  atlas.Clear();
  // The file is read once and its bytes are kept for later rebuilds. Without the file the font
  // stays empty and the library's own is used below.
  if (state.font.empty() && fileExists(fontFile)) state.font = readFile(fontFile);
  ImFontGlyphRangesBuilder characters;
  // Codes 32 to 126 are put in here, which is why know() skips them.
  for (char32_t c = ' '; c < 127; ++c) characters.AddChar(ImWchar(c));
  for (char32_t c : state.known) characters.AddChar(ImWchar(c));
  // The atlas keeps only a pointer to these ranges, so they must live until GetTexDataAsRGBA32()
  // has built it.
  ImVector<ImWchar> ranges;
  characters.BuildRanges(&ranges);
  ImFontConfig config;
  // The bytes belong to state.font. If the atlas owned them, Clear() would free them under it at
  // the next rebuild.
  config.FontDataOwnedByAtlas = false;
  config.FontNo = simplifiedChinese;
  if (state.font.empty())
    atlas.AddFontDefault();
  else
    atlas.AddFontFromMemoryTTF(state.font.data(), int(state.font.size()), fontSize, &config, ranges.Data);
  unsigned char* pixels;
  int width, height;
  atlas.GetTexDataAsRGBA32(&pixels, &width, &height);
  destroyNow(state.texture);
  // Four bytes a pixel: a picture of 512 by 64 takes 131,072.
  state.texture = Texture2D::fromPicture({width, height, Bytes(pixels, pixels + size_t(width * height) * 4)}, "gui");
  keepLoaded(*state.texture);
  // Draw commands carry this pointer, and draw() gets it back from them as the texture of their
  // triangles.
  atlas.SetTexID(state.texture.get());
  state.more = false;
}

// What was called last is for fingers.
void addControl() {
  const ImVec2 from = ImGui::GetItemRectMin(), size = ImGui::GetItemRectSize();
  state.controls.push_back({from.x, from.y, size.x, size.y});
}

void noteTouches() {
  // A finger lifted in this call still counts through the old bits, so isTouched() holds once more
  // for its release.
  const unsigned before = state.fingers;
  for (int i = 0; i < input::touchCount(); ++i) {
    const Touch& touch = input::touch(i);
    if (touch.phase == TouchPhase::Moved || touch.phase == TouchPhase::Stationary) continue;
    // Touches count from the bottom and the rectangles from the top: at a height of 720, y 700
    // becomes 20.
    const Vec2 at{touch.position.x, float(screenHeight()) - touch.position.y};
    const bool isOurs = std::ranges::any_of(state.shown, [at](const Rect& control) { return control.contains(at); });
    const unsigned finger = 1u << touch.finger;
    // Only a touch that begins on a control sets its bit again. A finger that came down beside one
    // and slides onto it does not count.
    state.fingers &= ~finger;
    if (touch.phase == TouchPhase::Began && isOurs) state.fingers |= finger;
  }
  state.touched = before | state.fingers;
}

void close() {
  // An end call too many, or one before anything was begun in this frame, does nothing.
  if (!state.begun || state.levels.empty()) return;
  const Level level = state.levels.back();
  state.levels.pop_back();
  if (level.kind != Level::Scroll) return ImGui::EndGroup();
  // Dragging a scroll bar counts as holding too. This must be asked before EndChild(), while the
  // view is still the current window.
  state.held |= ImGui::IsAnyItemActive() && ImGui::IsWindowFocused();
  ImGui::EndChild();
  // After EndChild() the last item is the view itself, so its whole area takes touches.
  addControl();
  ImGui::PopID();
  // The outer numbers go on where they stopped, so a list that grows inside the view does not
  // renumber the items behind it.
  state.ids = level.idsOutside;
  if (level.backTo) ImGui::SetCursorPos(*level.backTo);
}

void draw() {
  // A text field that was not called in this frame, or has just finished, loses the edit here.
  if (!std::exchange(state.editingShown, false)) state.editing = 0;
  while (state.begun && !state.levels.empty()) close();  // a callback that failed leaves them open
  // This comes after the closing, which can still add scroll views. It also runs in frames without
  // an interface, so buttons that are gone stop taking touches.
  state.shown.swap(state.controls);
  state.controls.clear();
  if (!state.begun) return input::setGuiInUse(false);
  state.begun = false;
  ImGui::End();
  ImGui::Render();
  const float height = float(screenHeight());
  const ImDrawData& data = *ImGui::GetDrawData();
  for (int n = 0; n < data.CmdListsCount; ++n) {
    const ImDrawList* list = data.CmdLists[n];
    for (const ImDrawCmd& command : list->CmdBuffer) {
      const ImVec4& clip = command.ClipRect;
      // The library counts from the top, the overlay from the bottom: at a height of 720, a clip
      // from y 10 to 110 starts at 610 and is 100 high.
      overlay::pushClip({clip.x, height - clip.w, clip.z - clip.x, clip.w - clip.y});
      const auto corner = [&](unsigned i) -> overlay::Corner {
        // Indices are relative to the command's own first corner, as begin() promised with
        // RendererHasVtxOffset.
        const ImDrawVert& v = list->VtxBuffer[int(command.VtxOffset + list->IdxBuffer[int(command.IdxOffset + i)])];
        return {{v.pos.x, height - v.pos.y},
                {v.uv.x, v.uv.y},
                {uint8_t(v.col >> IM_COL32_R_SHIFT), uint8_t(v.col >> IM_COL32_G_SHIFT),
                 uint8_t(v.col >> IM_COL32_B_SHIFT), uint8_t(v.col >> IM_COL32_A_SHIFT)}};
      };
      for (unsigned i = 0; i + 2 < command.ElemCount; i += 3) {
        const overlay::Corner last = corner(i + 2);
        // The overlay takes four corners, so a triangle repeats its last one and the second half
        // has no area.
        overlay::quad({corner(i), corner(i + 1), last, last}, static_cast<Texture*>(command.GetTexID()));
      }
      overlay::popClip();
    }
  }
  // The exchange stands first so that held is reset even while a text is being edited.
  input::setGuiInUse(std::exchange(state.held, false) || state.editing);
}

// Before the first call of a frame.
void begin() {
  if (state.begun) return;
  if (!ImGui::GetCurrentContext()) {
    ImGui::CreateContext();
    // Otherwise the library would write its window settings to a file in the working directory.
    ImGui::GetIO().IniFilename = nullptr;
    ImGui::GetIO().BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;  // or 65,536 corners are the most
    ImGui::GetStyle().ItemSpacing = {4, 4};
    ImGui::GetStyle().WindowPadding = {0, 0};
    ImGui::GetStyle().WindowBorderSize = 0;
  }
  if (state.more || !state.texture) buildFont();
  ImGuiIO& io = ImGui::GetIO();
  io.DisplaySize = {float(screenWidth()), float(screenHeight())};
  // The library insists on a time step above zero.
  io.DeltaTime = std::max(unscaledDeltaTime(), 0.001f);
  io.MousePos = {input::mousePosition().x, io.DisplaySize.y - input::mousePosition().y};
  io.MouseDown[0] = input::held(Key::Mouse0);
  io.MouseWheel = input::axis("Mouse ScrollWheel") * 10;
  ImGui::NewFrame();
  // With its corner at 0, 0 and no padding, the window's cursor positions are screen pixels, so a
  // Rect can be used as it is.
  ImGui::SetNextWindowPos({0, 0});
  ImGui::SetNextWindowSize(io.DisplaySize);
  ImGui::Begin("screen", nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoMove |
                   ImGuiWindowFlags_NoSavedSettings | ImGuiWindowFlags_NoNav | ImGuiWindowFlags_NoScrollWithMouse);
  state.begun = true;
  state.ids = 0;
  state.tint = Color::white();
  // Over everything: start screens and cameras may have joined the drawing since.
  frameSlots().draw.remove(bind<&draw>());
  frameSlots().draw.add(bind<&draw>());
  frameSlots().news.addOnce(bind<&noteTouches>());
  overlay::joinFrame();
}

void know(std::string_view text) {
  // Only a character not met before asks for a rebuild, so a text repeated in every frame costs
  // none. It enters the texture when the next frame begins. Codes from 0x10000 up are left out, as
  // ImWchar has 16 bits by default.
  for (size_t at = 0; at < text.size();)
    if (const char32_t c = nextCodePoint(text, at); c > 126 && c < 0x10000 && state.known.insert(c).second)
      state.more = true;
}

// Moves to the next place in the open row.
void takePlace() {
  // The library goes to a new line after each item, so only rows need SameLine(). The first item
  // of a row goes without it, or it would join whatever came before the row.
  if (!state.levels.empty() && state.levels.back().items++ > 0 && state.levels.back().kind == Level::Row)
    ImGui::SameLine();
}

// One call of the library makes fewer than 65,536 corners: a long text goes by lines, and an endless line is cut.
void addText(std::string_view text, ImVec2 at, float size, float wrap, const Color& color) {
  // A letter takes four corners, so 16,000 bytes make 64,000 at most.
  constexpr size_t kMostBytes = 16'000;
  const ImFont& font = *ImGui::GetFont();
  while (!text.empty()) {
    // Once the rest is short enough it goes in one call, line breaks included.
    const std::string_view line = text.size() > kMostBytes ? text.substr(0, text.find('\n')) : text;
    const char *first = line.data(), *shownEnd = first + std::min(line.size(), kMostBytes);
    ImGui::GetWindowDrawList()->AddText(&font, size, at, packed(color), first, shownEnd, wrap);
    // The line break goes too; the last line has none, hence the limit.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (!text.empty()) at.y += font.CalcTextSizeA(size, 1e9f, wrap, first, first + line.size()).y;
  }
}

// A label has neither padding nor back, a box has both, and only the other two take clicks.
enum class Look { Label, Box, Button, Chosen };

// Draws an item at the cursor and takes its room.
bool item(std::string_view text, const Style& style, Size size, Look look) {
  know(text);
  const float scale = style.size / fontSize, edge = look == Look::Label ? 0 : padding;
  // A width of 100 leaves 90 for the letters of a button. A width of 8 would give -2, which the
  // library takes as no wrapping at all, so 1 is the least.
  const float wrap = size.width > 0 ? std::max(size.width - 2 * edge, 1.0f) : 0;
  ImFont& font = *ImGui::GetFont();
  // An empty view may hold a null pointer.
  const char *first = text.empty() ? "" : text.data(), *end = first + text.size();
  const ImVec2 letters = font.CalcTextSizeA(fontSize * scale, 1e9f, wrap, first, end);
  // Without a given height, one line of size 16 has a line height of 20, and a button around it is
  // 30 high.
  const ImVec2 room{size.width > 0 ? size.width : letters.x + 2 * edge,
                    size.height > 0 ? size.height : std::max(letters.y, lineHeight(style)) + 2 * edge};
  const ImVec2 at = ImGui::GetCursorScreenPos();
  bool clicked = false;
  // A click spans several frames, so a button must keep its number between press and release;
  // items that come or go before it change that number.
  ImGui::PushID(state.ids++);
  if (look == Look::Button || look == Look::Chosen) {
    // The library does not accept a button without width or height.
    clicked = ImGui::InvisibleButton("", {std::max(room.x, 1.0f), std::max(room.y, 1.0f)});
    // Inside a scroll view the area of the view already covers the button.
    if (std::ranges::find(state.levels, Level::Scroll, &Level::kind) == state.levels.end()) addControl();
  } else {
    ImGui::Dummy(room);
  }
  ImGui::PopID();
  state.held |= ImGui::IsItemActive();

  ImDrawList& list = *ImGui::GetWindowDrawList();
  if (look != Look::Label) {
    Color back = look == Look::Chosen ? Color{0.25f, 0.45f, 0.6f, 0.95f} : Color{0.12f, 0.14f, 0.18f, 0.8f};
    // A pressed button is usually hovered as well, so the pressed colour is chosen last.
    if (look != Look::Box && ImGui::IsItemHovered()) back = {0.3f, 0.36f, 0.44f, 0.95f};
    if (look != Look::Box && ImGui::IsItemActive()) back = {0.45f, 0.52f, 0.6f, 1};
    const Color& t = state.tint;
    const ImVec2 far{at.x + room.x, at.y + room.y};
    // The tint multiplies back and frame; the letters keep the colour of their style.
    list.AddRectFilled(at, far, packed({back.r * t.r, back.g * t.g, back.b * t.b, back.a * t.a}), 3);
    list.AddRect(at, far, packed({0.6f * t.r, 0.65f * t.g, 0.7f * t.b, 0.5f * t.a}), 3);
  }
  const auto aligned = [&](int align, float free) { return align < 0 ? 0 : align == 0 ? free / 2 : free; };
  // In a button 100 wide, letters of 40 leave 50 free; centred, they start 5 + 25 = 30 from its
  // left. Whole pixels keep them sharp.
  const ImVec2 start{std::floor(at.x + edge + aligned(style.alignX, room.x - 2 * edge - letters.x)),
                     std::floor(at.y + edge + aligned(-style.alignY, room.y - 2 * edge - letters.y))};
  addText(text, start, fontSize * scale, wrap, style.color);
  return clicked;
}

bool itemAt(const Rect& at, std::string_view text, const Style& style, Look look) {
  begin();
  // The cursor is put back afterwards, so an item with its own place does not shift those that
  // flow.
  const ImVec2 before = ImGui::GetCursorPos();
  ImGui::SetCursorPos({at.x, at.y});
  const bool clicked = item(text, style, {at.width, at.height}, look);
  ImGui::SetCursorPos(before);
  return clicked;
}

bool nextItem(std::string_view text, const Style& style, Size size, Look look) {
  begin();
  takePlace();
  return item(text, style, size, look);
}

void open(const Level& level) {
  begin();
  // The place is taken before the level is pushed, so the whole group counts as one item of the
  // level around it.
  takePlace();
  ImGui::BeginGroup();
  state.levels.push_back(level);
}

}  // namespace

float lineHeight(const Style& style) { return std::round(style.size * 1.25f); }

void label(const Rect& at, std::string_view text, const Style& style) { itemAt(at, text, style, Look::Label); }
void box(const Rect& at, std::string_view text, const Style& style) { itemAt(at, text, style, Look::Box); }
bool button(const Rect& at, std::string_view text) {
  return itemAt(at, text, {.alignX = 0, .alignY = 0}, Look::Button);
}

void beginRow() { open({Level::Row}); }
void endRow() { close(); }
void beginColumn() { open({Level::Column}); }
void endColumn() { close(); }
void space(float pixels) {
  begin();
  takePlace();
  // In a row, space(10) parts two neighbours by 18, since the item spacing of 4 comes on both
  // sides.
  const bool inRow = !state.levels.empty() && state.levels.back().kind == Level::Row;
  ImGui::Dummy(inRow ? ImVec2(pixels, 0) : ImVec2(0, pixels));
}

void label(std::string_view text, const Style& style, Size size) { nextItem(text, style, size, Look::Label); }
void box(std::string_view text, const Style& style, Size size) { nextItem(text, style, size, Look::Box); }
bool button(std::string_view text, const Style& style, Size size) { return nextItem(text, style, size, Look::Button); }

bool toggle(bool on, std::string_view text) {
  // Nothing is remembered here: the caller keeps the answer and passes it in again.
  return nextItem((on ? "[x] " : "[  ] ") + std::string(text), {.alignX = 0, .alignY = 0}, {}, Look::Button) ? !on : on;
}

// True when Return was typed.
static bool typeInto(std::u16string& text) {
  for (const char16_t c : input::typedText()) {
    // What was typed behind Return in the same frame is not added.
    if (c == '\n') return true;
    if (c != '\b') text += c;
    // A last unit from 0xDC00 to 0xDFFF gives 0x37 and is the second half of a pair, so both
    // halves go: after D83D DE00 one backspace removes two units.
    if (c == '\b' && !text.empty()) text.resize(text.size() - (text.size() > 1 && text.back() >> 10 == 0x37 ? 2 : 1));
  }
  return false;
}

bool textField(std::string& text, float width) {
  begin();
  // begin() must have run, as it resets the numbers. The ID also depends on the open scroll views,
  // so equal numbers inside and outside one do not clash.
  const ImGuiID id = ImGui::GetID(std::to_string(state.ids).c_str());
  if (state.editing != id) {
    if (nextItem(text, {}, {width}, Look::Button)) {
      state.editing = id;
      // Without this, draw() would end the edit in the frame of the click.
      state.editingShown = true;
      // The caller's text stays untouched until the edit is done.
      state.draft = toUtf16(text);
    }
    return false;
  }
  const bool entered = typeInto(state.draft);
  nextItem(toUtf8(state.draft) + "|", {}, {width}, Look::Chosen);
  // The hover test concerns the item drawn last, so it must follow nextItem().
  const bool done = entered || (ImGui::IsMouseClicked(0) && !ImGui::IsItemHovered());
  // Escape lets draw() drop the edit while the answer is false and the text unchanged. If Return
  // comes in the same frame, it wins.
  state.editingShown = !done && !input::pressed(Key::Escape);
  if (done) text = toUtf8(state.draft);
  return done;
}

int toolbar(int chosen, std::span<const std::string> texts, float height, float minWidth) {
  beginRow();
  // For three texts and a minWidth of 300 each gets 100, but one whose letters take 90 needs 110
  // and gets that.
  const float each = texts.empty() ? 0 : minWidth / float(texts.size());
  int now = chosen;
  for (int i = 0; i < int(texts.size()); ++i) {
    const std::string& text = texts[size_t(i)];
    know(text);
    const float needed = ImGui::CalcTextSize(text.data(), text.data() + text.size()).x + 4 * padding;
    // A chosen index outside the list marks no button and is returned as it is until one is
    // clicked.
    if (nextItem(text, {.alignX = 0, .alignY = 0}, {std::max(each, needed), height},
                 i == chosen ? Look::Chosen : Look::Button))
      now = i;
  }
  endRow();
  return now;
}

void beginScroll(Size size) {
  begin();
  takePlace();
  // Every view has the same name, so its number must tell it apart.
  ImGui::PushID(state.ids++);
  ImGui::BeginChild("scroll", {size.width, size.height}, true,
                    ImGuiWindowFlags_AlwaysVerticalScrollbar | ImGuiWindowFlags_AlwaysHorizontalScrollbar);
  // Numbers start again from 0 inside, and the outer count waits in the level for close().
  state.levels.push_back({Level::Scroll, 0, std::exchange(state.ids, 0)});
}
void beginScrollAt(const Rect& at) {
  begin();
  const ImVec2 before = ImGui::GetCursorPos();
  ImGui::SetCursorPos({at.x, at.y});
  beginScroll({at.width, at.height});
  // The view stays open after this call, so the old cursor is left in the level for close() to
  // restore.
  state.levels.back().backTo = before;
}
void endScroll() { close(); }

void setTint(const Color& tint) {
  // begin() sets the tint to white, so it must run before the new one is stored.
  begin();
  state.tint = tint;
}

bool isTouched() { return state.touched; }

}  // namespace platform::gui
