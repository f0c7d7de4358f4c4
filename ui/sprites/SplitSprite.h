// SplitSprite: one widget made of a grid of pictures of its atlas, each flipped as it needs it: a large symmetric
// ornament from one quarter.
//
//   "SplitSprite": {"gridX": 2, "gridY": 1, "allSpriteNames": ["wing", "wing"], "allFlipType": ["eNothing", "eHorizontally"]}
#pragma once

#include "ui/sprites/UISprite.h"

namespace client {

// MarkAsChanged makes a change of its fields seen.
class SplitSprite : public UISprite {
 public:
  int32_t gridX = 1, gridY = 2;
  // Row by row from the top. Nothing is drawn while names are lacking; an unknown one leaves its cell empty.
  std::vector<std::string> allSpriteNames;
  std::vector<eUISpriteFlip> allFlipType;
  // Seams stay a little inside their pictures; with these the outer edges do too.
  bool cutPixelLeft = false, cutPixelTop = false, cutPixelRight = false, cutPixelBottom = false;

  static void describe(ClassOf<SplitSprite>& c);

 protected:
  void OnFill(UIGeometry& geometry) override;
};

}  // namespace client
