/*
 * Holds the focus, pause and restart flags, passing on only real changes of the first two, and
 * opens web addresses.
 */
#include "platform/app/lifecycle.h"

#include <SDL.h>

#include <algorithm>

#include "platform/app/loop.h"
#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/io/url.h"
#include "platform/object/phases.h"

namespace platform {

namespace {

struct State {
  bool focused = true, paused = false, restarting = false;
} state;

}  // namespace

void setFocused(bool focused) {
  if (focused == state.focused) return;
  state.focused = focused;
  tellFocus(focused);
  // Saved after the components have heard, so what they store in their callbacks is included.
  if (!focused) prefs::saveOrLog();
}
bool paused() { return state.paused; }
void setPaused(bool paused) {
  if (paused == state.paused) return;
  state.paused = paused;
  tellPause(paused);
}

Event<void()>& lowMemory() {
  static Event<void()> event;
  return event;
}

void restart() {
  // runLoop() reads this once everything has ended, and then starts the program again.
  state.restarting = true;
  quit();
}
bool restarting() { return state.restarting; }

bool openAddress(const std::string& url) {
  // Without the cast, bytes above 127 would be negative where char is signed, and count as control
  // characters.
  const bool isClean = std::none_of(url.begin(), url.end(), [](char c) { return uint8_t(c) <= ' ' || c == 127; });
  if (!isWebAddress(url) || !isClean) {
    logWarning("refused to open an address that is not http or https");
    return false;
  }
  const std::string shown = withoutQuery(url);
  if (!settingFlag("openLinks"))
    logInfo("not opened (setting openLinks): " + shown);
  else if (SDL_OpenURL(url.c_str()) != 0)
    logWarning("can't open " + shown + ": " + SDL_GetError());
  // True even if the setting or SDL kept it from opening.
  return true;
}

}  // namespace platform
