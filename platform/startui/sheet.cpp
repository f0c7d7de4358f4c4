// Drawing and touching of all sheets.
#include <algorithm>
#include <optional>

#include "platform/app/input.h"
#include "platform/app/loop.h"
#include "platform/base/log.h"
#include "platform/gfx/services.h"
#include "platform/gfx/text/overlay.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "platform/startui/debug_gui.h"
#include "platform/startui/widgets.h"

namespace platform::startui {

namespace {

constexpr float dragStart = 10;  // pixels a finger may move on a button before it scrolls instead

std::vector<Ref<Sheet>> sheets;  // enabled ones, the newest last

// One for each finger that came down on a graphic. The button is null when there was none to
// press, or once the finger scrolls.
struct Press {
  int finger;
  Ref<Button> button;
  Ref<ScrollRectangle> scrolled;
  Vec2 begin, last;
  bool scrolls;
};
std::vector<Press> presses;
bool touched = false;
Ref<Button> pointedAt;  // by a mouse that presses nothing

struct Item {
  Graphic* graphic;
  std::optional<Rect> clip;
};

// Outer 0, 0, 100, 100 and inner 80, 50, 60, 20 give 80, 50, 20, 20. Rectangles that don't meet
// give a width or height of 0, never a negative one.
std::optional<Rect> common(const std::optional<Rect>& outer, const Rect& inner) {
  if (!outer) return inner;
  const float x = std::max(outer->x, inner.x), y = std::max(outer->y, inner.y);
  return Rect{x, y, std::max(std::min(outer->xMax(), inner.xMax()) - x, 0.0f),
              std::max(std::min(outer->yMax(), inner.yMax()) - y, 0.0f)};
}

// Depth first, an object's own graphics before its children's, so what lies deeper covers it. The
// clip is passed by value: a window narrows it for its own branch and not for its siblings.
void collect(const SceneObject& node, std::optional<Rect> clip, std::vector<Item>& out) {
  if (!node.active()) return;
  for (Component* component : node.components()) {
    if (!component->enabled()) continue;
    if (auto* graphic = as<Graphic>(component)) out.push_back({graphic, clip});
    // Narrows the clip for this object's later components and its children; graphics listed before
    // the window keep the outer clip.
    if (component->is<ScrollRectangle>())
      if (const auto* window = node.get<Rectangle>()) clip = common(clip, window->box());
  }
  // An enabled sheet has its own entry in the list and would be drawn twice; a disabled one counts
  // as a plain object.
  for (const Transform* child : node.transform().children())
    if (const auto* own = child->object().get<Sheet>(); !own || !own->enabled()) collect(child->object(), clip, out);
}

// Everything that is seen, the lowest first.
std::vector<Item> items() {
  std::vector<Item> out;
  for (const Ref<Sheet>& sheet : sheets)
    if (sheet) collect(sheet->object(), std::nullopt, out);
  return out;
}

// Goes from the top down, so the topmost touchable graphic wins. A place that a window hides is no
// hit, even inside the graphic's own box.
Graphic* graphicAt(Vec2 place) {
  const std::vector<Item> all = items();
  for (auto item = all.rbegin(); item != all.rend(); ++item)
    if (item->graphic->touchable && (!item->clip || item->clip->contains(place)) &&
        item->graphic->rectangle().box().contains(place))
      return item->graphic;
  return nullptr;
}

Button* buttonAt(Vec2 place) {
  const Graphic* graphic = graphicAt(place);
  return graphic ? graphic->object().getInParent<Button>() : nullptr;
}

void click(Button& button) {
  const std::string path = button.transform().path();  // it may be destroyed
  try {
    button.clicked();
  } catch (const std::exception& e) {
    logException("The button " + path, e);
  }
}

void begin(const Touch& touch) {
  const Graphic* graphic = graphicAt(touch.position);
  if (!graphic) return;
  Button* button = graphic->object().getInParent<Button>();
  // The press is kept without its button: it gives no click, but the finger still counts as on a
  // sheet and may scroll.
  if (button && !button->enabled()) button = nullptr;
  presses.push_back(
      {touch.finger, button, graphic->object().getInParent<ScrollRectangle>(), touch.position, touch.position, false});
}

void move(Press& press, Vec2 place) {
  // Begun at 0 and moved to 6 and then 12, the finger scrolls from the second step on, by 12 - 6 =
  // 6. The button is let go for good, so lifting the finger clicks nothing.
  if (press.scrolled && !press.scrolls && glm::length(place - press.begin) > dragStart) {
    press.scrolls = true;
    press.button = nullptr;
  }
  if (press.scrolls && press.scrolled) press.scrolled->scrollBy(place - press.last);
  press.last = place;
}

void handleTouches() {
  // Counts the presses left from the last call too, so the frame in which the last finger leaves
  // still reports a touch.
  touched = !presses.empty();
  for (int i = 0; i < input::touchCount(); ++i) {
    const Touch touch = input::touch(i);
    const auto press =
        std::find_if(presses.begin(), presses.end(), [&](const Press& p) { return p.finger == touch.finger; });
    if (touch.phase == TouchPhase::Began) {
      if (press != presses.end()) presses.erase(press);
      begin(touch);
    } else if (press != presses.end()) {
      move(*press, touch.position);
      if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled) continue;
      // Copied because the erase ends the press. For a click the button must still be alive,
      // active and topmost under the finger.
      const Ref<Button> button = press->button;
      presses.erase(press);
      if (touch.phase == TouchPhase::Ended && button && button->activeAndEnabled() &&
          buttonAt(touch.position) == button.get())
        click(*button);
    }
  }
  touched |= !presses.empty();
  pointedAt = input::touchCount() == 0 && !sheets.empty() ? buttonAt(input::mousePosition()) : nullptr;
}

void drawSheets() {
  // All places must be up to date before items() reads the windows' boxes for the clips.
  for (const Ref<Sheet>& sheet : sheets)
    if (sheet)
      if (auto* rectangle = sheet->object().get<Rectangle>()) rectangle->layOut();
  for (const Item& item : items()) {
    const Color& own = item.graphic->color;
    // Only a button on the graphic's own object tints it, by product: red 0.5 under a tint of 0.78
    // gives 0.39.
    const auto* button = item.graphic->object().get<Button>();
    const Color tint = button ? button->tint() : Color::white();
    if (item.clip) overlay::pushClip(*item.clip);
    item.graphic->draw({own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a});
    if (item.clip) overlay::popClip();
  }
}

}  // namespace

void Sheet::onEnabled() {
  if (sheets.empty()) {
    frameSlots().news.addOnce(bind<&handleTouches>());
    frameSlots().draw.addOnce(bind<&drawSheets>());
    overlay::joinFrame();
  }
  // Sorted by instance id, not by the time of enabling: 5 goes between 3 and 8, so an older sheet
  // that is enabled again returns below the newer ones.
  const auto place =
      std::find_if(sheets.begin(), sheets.end(), [&](const Ref<Sheet>& s) { return s.instanceId() > instanceId(); });
  sheets.insert(place, Ref<Sheet>(this));
}

void Sheet::onDisabled() {
  std::erase_if(sheets, [&](const Ref<Sheet>& s) { return s.instanceId() == instanceId(); });
  if (sheets.empty()) frameSlots().draw.remove(bind<&drawSheets>());  // a finger may still be down
}

bool isTouched() { return touched || gui::isTouched(); }

const Color& Button::tint() const {
  // Disabled wins over pressed, and pressed over pointed at.
  if (!enabled()) return disabled;
  if (std::any_of(presses.begin(), presses.end(), [&](const Press& p) { return p.button == this; })) return pressed;
  return pointedAt == this ? highlighted : normal;
}

}  // namespace platform::startui
