// The first layout of a view.
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace platform {
class Transform;
}

namespace client {

// For who places others by their size and has just started, before these have taken theirs: called once, before the
// next picture, when they have. It waits for all others who ask and stand at or below what it measures; none: itself.
void LayOutLater(Transform& who, Delegate<void()> how, Transform* measured = nullptr);
// The panels' shared update does it.
void LayOutWhatIsDue();

}  // namespace client
