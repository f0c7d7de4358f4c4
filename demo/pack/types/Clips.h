// The clips of figures. Each animation of a figure's glTF file is called like a row of tables/animation.csv, and
// becomes a resource "FIGURE_ANIMATION" of the type anim; the table "objectanimationresid" tells the client which one
// is which.
#pragma once

#include "demo/pack/PackJob.h"

namespace client {

struct Action {
  int32_t number;
  std::string name;
  bool loops;
};

// The rows of tables/animation.csv.
struct Actions {
  explicit Actions(const Sources& content);
  const Action& named(const std::string& name) const;  // throws when there is none
  const std::string file;
  std::vector<Action> all;
};

// NAME.gltf or NAME.glb of a model's folder; "" when there is neither.
std::string GltfOf(const std::string& folder, const std::string& name);

// {"height": 1.8, "clips": [["walk", 800], ...]}: the animations of a figure's file with their milliseconds; 0 and none
// when it is no figure. The whole file is read for them.
Json FigureFacts(const std::string& gltf);
// The rows that its clips get, by these and by tables/animation.csv.
std::vector<SourceRow> ClipsOfFigure(const SourceRow& model, const std::string& gltf, const Json& facts,
                                     const Sources& content);

// The table, with a row for each model that has clips.
PackYield ClipTable(const Sources& content, const std::vector<SourceRow>& all);

}  // namespace client
