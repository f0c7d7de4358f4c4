// The parts of a view that play something: flip-books, animations and sounds.
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animator.h"
#include "ui/sprites/UISpriteAnimation.h"
#include "ui/tweens/UIPlayOnEvent.h"
#include "ui/views/UIResFacade.h"

namespace client {

namespace {

struct UISpriteAnimationBridge {};
void describe(LuaClass<UISpriteAnimationBridge>& c) {
  using A = UISpriteAnimation;
  c.name("luaBridge.UIBridge.UISpriteAnimationBridge");
  Widgets<A> w(c);
  // Where a getter and a setter are given, scripts write through the setter. Binding the bare
  // field instead would pass by whatever the setter does on a change.
  w.rw("frameIndex", &A::frameIndex).rw("framesPerSecond", &A::framesPerSecond, &A::setFramesPerSecond);
  w.rw("namePrefix", &A::namePrefix, &A::setNamePrefix).rw("loop", &A::loop, &A::setLoop);
  w.fn("pixelSnapSet", &A::setPixelSnap).fn("frames", &A::frames).fn("RebuildSpriteList", &A::RebuildSpriteList);
  w.fn("isPlaying", &A::isPlaying).fn("Play", &A::Play).fn("Pause", &A::Pause);
  // These set, although they are named like getters.
#define SET(field) fn(#field, [](Ui<A> a, decltype(A::field) data) { a->field = data; })
  // The macro takes both the script name and the parameter type from the field. Renaming a field
  // therefore renames the function for scripts, and changing its type changes what they have to
  // pass.
  c.SET(useClientData).SET(clientSpritePrefix);
  c.SET(clientLoopStartIndex).SET(clientLoopEndIndex).SET(clientLoopIndexDigit);
#undef SET
  c.fn("StrCompAB", &A::StrCompAB);
  c.fn("ResetToBeginning", [](int32_t fatherId, int32_t componentId) {
    // The node is looked up by hand instead of through a Ui parameter, so that a missing node, or
    // one without this animation, just leaves nothing to reset.
    const SceneObject* node = UIResFacade::GetObjByFindIdAndComponentID(fatherId, componentId);
    if (A* animation = node ? node->get<A>() : nullptr) animation->ResetToBeginning();
  });
}

struct UIPlayAnimationBridge {};
void describe(LuaClass<UIPlayAnimationBridge>& c) {
  using P = UIPlayAnimation;
  c.name("luaBridge.UIBridge.UIPlayAnimationBridge");
  Widgets<P> w(c);
  w.rw("GetClipName", "SetClipName", &P::clipName).rw("GetClearSelection", "SetClearSelection", &P::clearSelection);
  w.fn("Play", &P::Play).fn("PlayForward", &P::PlayForward).fn("PlayReverse", &P::PlayReverse).fn("Sample", &P::Sample);
  w.events("AddEventHandler", "RemoveEventHandler", &P::onFinished);
  c.fn("SetLoopEnable", [](Ui<P> p, bool isEnable) { p->loopEnable = isEnable; });
  c.fn("GetResetOnPlay", [](Ui<P> p) { return p->resetOnPlay; });
  c.fn("SetResetOnPlay", [](int32_t FatherId, int32_t ComponentId, bool val) {
    // The interface is required before the lookup. A part that is missing or of another kind is
    // only logged afterwards, and no field is written.
    requireInterface(FatherId);
    // The part is kept apart from its cast because the log tells two cases from each other: no
    // part at all, and a part that isn't a UIPlayAnimation.
    Component* part = uiDirectory().component(FatherId, ComponentId);
    if (P* p = as<P>(part))
      p->resetOnPlay = val;
    else
      logError("FatherId：" + std::to_string(FatherId) + ";ComponentId：" + std::to_string(ComponentId) +
               (part ? "对应的物体为不为空，但是转为UIPlayAnimation失败" : "对应的物体为空"));
  });

  // Without an animator these fail.
  c.fn("StopAnim", [](Ui<P> p) { p->animator->speed = 0; });
  // The speed has to be given because StopAnim overwrites it with 0 and keeps no copy. An animator
  // that ran at 1.5 goes on at 1 if the script passes 1.
  c.fn("ResumeAnim", [](Ui<P> p, float speed) { p->animator->speed = speed; });
  c.fn("SetAnimProgress", [](Ui<P> p, std::string_view stateName, int32_t layer, float normalizedTime) {
    // The step of 0 lets the animator work out the chosen state at once without moving time on. It
    // is left out when play returns false.
    if (p->animator->play(stateName, layer, normalizedTime)) p->animator->advance(0);
  });
}

struct UIPlaySoundBridge {};
void describe(LuaClass<UIPlaySoundBridge>& c) {
  using P = UIPlaySound;
  c.name("luaBridge.UIBridge.UIPlaySoundBridge");
  Widgets<P> w(c);
  w.rw("volume", &P::volume).rw("pitch", &P::pitch);
  w.fn("OnHover", &P::OnHover).fn("OnPress", &P::OnPress).fn("OnSelect", &P::OnSelect);
  // Scripts may call both names without an error, but the bodies are empty, so no sound is started
  // by them.
  for (const char* silent : {"OnClick", "Play"}) c.fn(silent, [](Ui<P>) {});
}

}  // namespace

void bindPlayBridges(LuaState& lua) {
  bindLua<UISpriteAnimationBridge>(lua);
  bindLua<UIPlayAnimationBridge>(lua);
  bindLua<UIPlaySoundBridge>(lua);
}

}  // namespace client
