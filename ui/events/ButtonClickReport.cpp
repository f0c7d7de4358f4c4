/*
 * Notes the click position and forwards a button's place to the script callback, if one is set.
 */
#include "ui/events/ButtonClickReport.h"

#include "app/Global.h"
#include "engine/lua/CallBackManager.h"
#include "ui/events/UIPointers.h"

namespace client {

void ButtonClickReport::NoteClickPosition() { Global::lastClickPosition = Vec3(UIPointers::lastClickPosition(), 0); }

void ButtonClickReport::CallButtonClickFun(float x, float y) {
  // Comes first, so the position is kept even where no script listens.
  NoteClickPosition();
  if (buttonClickCallId == 0) return;
  static const auto luaButtonClickVo = std::make_shared<Float2DelegateVo>();
  *luaButtonClickVo = {buttonClickCallId, x, y};
  CallBackManager::CallFloat2Delegate(buttonClickCallId, luaButtonClickVo);
}

}  // namespace client
