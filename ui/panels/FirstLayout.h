// The first layout of a view.
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

// For who places others by their size and has just started, before these have taken theirs: called once, before the
// next picture, when they have. Who asks last comes first, so the inner ones do.
void LayOutLater(Delegate<void()> how);

}  // namespace client
