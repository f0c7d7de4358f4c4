// ButtonClickReport: tells the scripts where a button was used, so that they can play an effect there.
#pragma once

#include <cstdint>

namespace client {

struct ButtonClickReport {
  static inline int32_t buttonClickCallId = 0;  // 0: they don't want to know

  // x and y are the button's in the world. Reports that wait for the same delivery all carry the last.
  static void CallButtonClickFun(float x, float y);
  // Only notes where the last press ended, in Global::lastClickPosition.
  static void NoteClickPosition();
};

}  // namespace client
