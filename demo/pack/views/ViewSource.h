// The source of a view, with the files that it uses worked in.
//
// A node that says "use": "parts/button" begins as the root of views/parts/button.view.json. Its own members replace
// that one's; of components, the single fields do. A child of the same name is changed in the same way, others follow.
#pragma once

#include "demo/pack/PackJob.h"
#include "demo/pack/WrittenJson.h"

namespace client {

inline constexpr std::string_view kViewExtension = ".view.json";

WrittenJson ReadViewSource(PackJob& job, const std::string& file);

}  // namespace client
