/*
 * Keeps a short queue of text lines and a flag for the input state, and draws both as labels in a
 * corner of the screen. Logging and switching the flag on make the drawing component on demand, so
 * callers need no setup. The static calls change the shared lines and the flag; onGui only reads
 * them.
 */
#include "ui/base/PlumeDebug.h"

#include "core/Classes.h"
#include "platform/base/math.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/startui/debug_gui.h"
#include "ui/base/Corners.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UICamera.h"

namespace client {

namespace {

constexpr size_t kMostLines = 21;

bool mRayDebug = false;
std::deque<std::string> mLines;

}  // namespace

bool PlumeDebug::debugRaycast() { return mRayDebug; }

void PlumeDebug::setDebugRaycast(bool on) {
  mRayDebug = on;
  // Switching off leaves the component alive, since it also draws the logged lines.
  if (on) CreateInstance();
}

void PlumeDebug::CreateInstance() {
  static Ref<PlumeDebug> mInstance;
  if (mInstance) return;
  SceneObject* go = SceneObject::make("_Plume Debug");
  go->keepAcrossScenes();
  mInstance = &go->add<PlumeDebug>();
}

void PlumeDebug::LogString(std::string text) {
  // Drops the oldest line first: with 21 held, the 22nd pushes out the first, so the queue stays
  // within the limit.
  if (mLines.size() >= kMostLines) mLines.pop_front();
  mLines.push_back(std::move(text));
  CreateInstance();
}

void PlumeDebug::Log(std::string_view text) {
  // An empty text adds no line and makes no component.
  if (text.empty()) return;
  for (std::string& line : split(text, "\n")) LogString(std::move(line));
}

void PlumeDebug::Clear() { mLines.clear(); }

const std::deque<std::string>& PlumeDebug::lines() { return mLines; }

void PlumeDebug::DrawBounds(const Bounds& b) {
  // The box is flattened to a rectangle at the depth of its centre.
  const Corners corners = cornersBetween(b.min(), b.max(), b.center.z);
  for (size_t i = 0; i < 4; ++i) debug::line(corners[i], corners[(i + 1) % 4], {1, 0, 0, 1}, layerByName("UI"));
}

void PlumeDebug::onGui() {
  Rect at{5, 5, 1000, 22};
  const auto show = [&](std::string_view line) {
    // The black copy goes first, so that the line drawn one pixel up and left covers it and keeps
    // a shadow.
    gui::label(at, line, {.color = Color::black()});
    gui::label({at.x - 1, at.y - 1, at.width, at.height}, line);
    at.y += 17;
  };
  if (mRayDebug) {
    const auto pathOf = [](const SceneObject* go) { return replaceAll(PlumeTools::GetHierarchy(go), "\"", ""); };
    show("Scheme: " + std::string(enumOf<eControlScheme>().text(UICamera::currentScheme())));
    show("Hover: " + pathOf(UICamera::hoveredObject()));
    show("Selection: " + pathOf(UICamera::selectedObject()));
    show("Controller: " + pathOf(UICamera::controllerNavigationObject()));
    show("Active events: " + toText(UICamera::CountInputSources()) +
         (UICamera::disableController() ? ", disabled controller" : "") +
         (UICamera::ignoreControllerInput ? ", ignore controller" : "") +
         (UICamera::inputHasFocus() ? ", input focus" : ""));
  }
  // The log continues below the state: five state lines start at 5 and step by 17, so the first
  // logged line is at 90.
  for (const std::string& line : mLines) show(line);
}

void PlumeDebug::describe(ClassOf<PlumeDebug>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.PlumeDebug").base<StreamDataBehaviour>();
  c.open("debugRaycast", &PlumeDebug::debugRaycast, &PlumeDebug::setDebugRaycast);
  c.fn("LogString", &PlumeDebug::LogString).fn("Clear", &PlumeDebug::Clear);
  // The cast picks the overload for a whole text; the name alone would be ambiguous beside the
  // template.
  c.fn("Log", static_cast<void (*)(std::string_view)>(&PlumeDebug::Log));
  FOR_SCRIPTS(DrawBounds, CreateInstance);
}

}  // namespace client
