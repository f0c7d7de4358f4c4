// What the phone's services, the log and the engine ask of the shell, the interface and the developers' tools. Each is
// filled by its owner at start; an empty one does nothing.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/log.h"

namespace client {

struct ShellHooks {
  // The notch has changed: the interface's anchors move in a following frame.
  Delegate<void()> needMoveAnchor;
  // The display has another size: the interface is fitted to it anew, and its anchors move.
  Delegate<void()> refitInterface;
  // Whether the interface's anchors can be moved now; moving them after a change of the display; bringing those of open
  // views up to date after the program was away.
  Delegate<bool()> canOpAnchors;
  Delegate<void()> moveAnchors, updateAnchors;
  // Shows a text in the start-up's dialog; false when its screen is gone.
  Delegate<bool(const std::string& text)> startAlert;
  // Tells the operator of one of the run's first errors, counted from 1.
  Delegate<void(const std::string& report, int32_t errorNum)> reportError;
  // A line for the log that developers see in the game.
  Delegate<void(const std::string& text, const std::string& stack, LogKind kind)> gameLog;
  // The developers' overlays.
  Delegate<void()> toggleOverdraw, togglePerformance, printDisplayInfo;
  Delegate<void(const std::string& info)> toggleDebugInfo;
};
inline ShellHooks& shellHooks() {
  static ShellHooks all;
  return all;
}

}  // namespace client
