// Screenshots as scripts ask for them: targets and watermarks come as parallel lists. An entry that one of them lacks
// is left out.
#pragma once

#include <vector>

#include "core/Platform.h"

namespace client::screenshots {

using Ints = std::vector<int32_t>;

void ExecuteCapture(const Ints& fatherIds, const Ints& comIds, int32_t callBackID, const Ints& rgbIds,
                    const Ints& alphaIds, const Ints& widths, const Ints& heights, const Ints& xs, const Ints& ys,
                    const Ints& anchors);
void ExecuteScreenCache(int32_t callBackID, const Ints& rgbIds, const Ints& alphaIds, const Ints& widths,
                        const Ints& heights, const Ints& xs, const Ints& ys, const Ints& anchors, int32_t texId);
void ExecuteSetScreenCacheTex(const Ints& fatherIds, const Ints& comIds, int32_t texId);

}  // namespace client::screenshots
