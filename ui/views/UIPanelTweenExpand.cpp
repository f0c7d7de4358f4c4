/*
 * Decides which of the 15 direction nodes are out of the screen and plays their tweens, along with
 * the slide and fade of single views. DealAnim enters an opening view in animationPanel and pushes
 * the nodes out; leave() takes it off again and brings back what nothing else holds. Scripts hold
 * nodes out through singleAnimationDir, and isKeptOut() joins both sources. Both lists must be
 * changed before isKeptOut() is asked, as its answer is worked out from them each time.
 */
#include "ui/views/UIPanelTweenExpand.h"

#include <algorithm>
#include <bitset>
#include <numeric>

#include "core/Records.h"
#include "engine/lua/EventMgr.h"
#include "platform/base/log.h"
#include "platform/registry/registry.h"
#include "ui/base/Spaces.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/tweens/UIPlayOnEvent.h"
#include "ui/views/UIShowFacade.h"

namespace client {

namespace {

using Layer = UIShowFacade;
// The row's place is its number: row 0 is direction 1, row 14 is direction 15. Moving a row would
// change what the numbers of scripts and views mean. The same names occur in several layers, so
// the layer is part of the key.
constexpr struct {
  int32_t layer;
  const char *node, *aniDir;
} kDirections[UIPanelTweenExpand::tweenCount] = {
    {Layer::DefaultUI, "leftTran", "Left"},
    {Layer::DefaultUI, "rightTran", "Right"},
    {Layer::DefaultUI, "rightTran2", "Right2"},
    {Layer::DefaultUI, "rightTran3", "Right3"},
    {Layer::DefaultUI, "upTran", "Up"},
    {Layer::DefaultUI, "downTran", "Down"},
    {Layer::DefaultUI, "downTran2", "Down2"},
    {Layer::DefaultUI, "downTran3", "Down3"},
    {Layer::MainUI, "leftTran", "Left"},
    {Layer::MainUI, "rightTran", "Right"},
    {Layer::MainUI, "upTran", "Up"},
    {Layer::MainUI, "downTran", "Down"},
    {Layer::MainUI, "downTran2", "Down2"},
    {Layer::NpcTalkUI, "rightTran", "Right"},
    {Layer::DefaultUI, "expbarTran", "Expbar"},
};

constexpr float kSlideSeconds = 0.2666667f, kFadeSeconds = 0.1f;
constexpr int32_t kFirstOwnGroup = 1002;

// A view's own way in or out.
void slideAndFade(const UIToSceneComponent& record, bool isOpen) {
  // Each call takes a new group, 1002, then 1003 and so on, so that the UIPlayTween plays just the
  // two tweens prepared here and no others on the object.
  static int32_t animId = 0;
  SceneObject& object = *record.obj;
  const int32_t group = kFirstOwnGroup + animId++;
  const auto prepare = [group](auto& tween, auto from, auto to, float seconds) {
    tween.tweenGroup = group;
    tween.from = from;
    tween.to = to;
    tween.duration = seconds;
    tween.useFixedUpdate = true;
  };
  auto& slide = object.findOrAdd<TweenPosition>();
  // Both tweens are described as the way in, from 200 below the layer's zero height up to the
  // layout position; closing plays the same two backwards.
  prepare(slide, Vec3(record.layoutPos.x, -200, 0), record.layoutPos, kSlideSeconds);
  prepare(object.findOrAdd<TweenAlpha>(), 0.002f, 1.f, kFadeSeconds);
  UIPlayTween& both = object.findOrAdd<UIPlayTween>();
  both.tweenGroup = group;
  both.ifDisabledOnPlay = eEnableCondition::eEnableThenPlay;
  both.resetOnPlay = both.resetIfDisabled = true;
  both.Play(isOpen);
  // When it has slid out it stays there until its time to leave is over.
  comesBack(object.transform(), record.layoutPos, [slide = Ref(&slide)] {
    // The Ref lets this be asked after the tween is gone; the answer is then false.
    return slide && (slide->enabled() || slide->transform().localPosition() == slide->from);
  });
}

// The record is taken by value: the shared_ptr keeps it alive across the wait, where a reference
// could dangle.
Routine adjustNextFrame(Component&, UIPanelTweenExpand::View record) {
  co_await nextFrame();
  if (!record->isOpen()) co_return;  // it was closed or destroyed meanwhile
  // Placing is left out only for a view with the direction "Default" that is closed by
  // deactivating and isn't far away.
  if (record->aniDir != "Default" || !record->isSetActiveClose || record->isFarAway()) record->AdjustPos();
  record->Show();
  if (record->fades() && record->obj->active()) slideAndFade(*record, true);
}

}  // namespace

UIPanelTweenExpand::UIPanelTweenExpand(Component& uiroot, const OrderedMap<int32_t, Ref<Transform>>& layers)
    : uiroot(&uiroot) {
  for (size_t i = 0; i < m_directions.size(); ++i) {
    Direction& direction = m_directions[i];
    const Ref<Transform> layer = layers.get(kDirections[i].layer);
    direction.node = layer ? layer->find(kDirections[i].node) : nullptr;
    if (direction.node) comesBack(*direction.node);
    direction.tween = direction.node ? direction.node->object().get<UIPlayTween>() : nullptr;
    // The callback holds a reference into m_directions, so this object must stay where it is; its
    // deleted copy constructor sees to that. A layer that isn't there is passed over without a log
    // entry.
    if (direction.tween)
      EventDelegate::SetCallback(direction.tween->onFinished, [&direction](int32_t) { direction.running = false; });
    else if (layer)
      logError("The interface's root lacks a UIPlayTween on " + layer->name() + "/" + kDirections[i].node);
  }
}

// The tweens belong to the scene and can outlive this object, and their callbacks would then write
// to freed directions.
UIPanelTweenExpand::~UIPanelTweenExpand() {
  for (const Direction& direction : m_directions)
    if (direction.tween) direction.tween->onFinished.clear();
}

// Views

void UIPanelTweenExpand::DealAnim(const View& record, bool isOpen, bool isHideClose, bool isKilledClose) {
  // A killed view has no time to fade, so it takes the immediate way at the end.
  const bool fades = record->fades() && !isKilledClose;
  if (isOpen && (fades || record->state() == ViewState::Leaving)) record->StandReady();
  if (fades && !isOpen && record->isSeen()) slideAndFade(*record, false);
  if (isOpen) {
    record->Open();
    // Such a view holds no furniture out, so an entry from an earlier opening has to go.
    if (!record->isDefaultUITween) return Forget(record);  // it may have been one that does
    animationPanel.set(record->findId, record);
    // The view must already be in animationPanel, as the check that follows asks isKeptOut(). If
    // it was open leaving 1 alone and now leaves 5 alone, direction 5 is still out and is brought
    // back, unless something else holds it.
    PlayAnim(true, record->noTweenDirIndex);
    // It may have been open, and have left another one alone.
    if (const int32_t dir = record->noTweenDirIndex;
        isDirection(dir) && m_directions[size_t(dir - 1)].out && !isKeptOut(dir))
      play(dir, false);
    if (!record->isSelfTween) record->Show();
    return;
  }
  if (fades) record->Leave(!isHideClose);
  // Views with a mask or of the main layer come here even if they aren't in animationPanel.
  // Erasing then changes nothing, but if no other view is open the furniture is still called back
  // and the event raised.
  if (record->isDefaultUITween || record->isShowMask || record->layerType == Layer::MainUI ||
      animationPanel.contains(record->findId))
    leave(record->findId);
  // A fading view isn't closed here; Leave has taken it over.
  if (fades) return;
  if (record->isDefaultUITween || !isHideClose)
    record->CloseView();
  else
    record->LetGo();
}

void UIPanelTweenExpand::leave(int32_t findId) {
  // One bit more than there are directions, so that the numbers 1 to 15 serve as indexes. The
  // state before is compared with the state after, so that only nodes that have just become free
  // move. Example: view A leaves 1 alone and B leaves 2 alone, so all are held out; when A goes,
  // only 2 comes back.
  std::bitset<tweenCount + 1> before;
  for (int32_t dir = 1; dir <= tweenCount; ++dir) before[size_t(dir)] = isKeptOut(dir);
  animationPanel.erase(findId);
  if (anyViewOpen()) {
    // The views that are left may leave some alone.
    for (int32_t dir = 1; dir <= tweenCount; ++dir)
      if (before[size_t(dir)] && !isKeptOut(dir)) play(dir, false);
    return;
  }
  // What is still in the map here are views whose objects were destroyed.
  animationPanel.clear();
  PlayAnim(false, -1);
}

void UIPanelTweenExpand::Forget(const View& record) {
  // Without this test, forgetting a view that held nothing out could play the furniture back and
  // raise the event.
  if (animationPanel.contains(record->findId)) leave(record->findId);
}

void UIPanelTweenExpand::StartAdjust(const View& record) { uiroot->start(adjustNextFrame(*uiroot, record)); }

Transform* UIPanelTweenExpand::GetLayerDirectionTran(int32_t lType, std::string_view aniDir) const {
  // The "Expbar" node hangs below the default layer, but callers may ask for it under the main
  // one. If it isn't found, the fallback is still the layer that was asked for.
  const int32_t layer = lType == Layer::MainUI && aniDir == "Expbar" ? Layer::DefaultUI : lType;
  for (size_t i = 0; i < m_directions.size(); ++i)
    if (kDirections[i].layer == layer && kDirections[i].aniDir == aniDir && m_directions[i].node)
      return m_directions[i].node.get();
  return Layer::inst().GetLayer(lType);
}

// The furniture

void UIPanelTweenExpand::play(int32_t dir, bool out) {
  Direction& direction = m_directions[size_t(dir - 1)];
  // Noted even without a tween, as DealAnim reads it to learn which nodes are out. dir must be
  // from 1 to 15; callers check that.
  direction.out = out;
  if (!direction.tween) return;
  const SceneObject& node = direction.tween->object();
  // Stays false for a hidden node, so IsPlayingTween() doesn't count it.
  direction.running = node.activeInHierarchy();
  if (direction.running) return direction.tween->Play(out);
  // What is hidden moves as soon as it is shown.
  for (UITweener* tween : node.getAll<UITweener>())
    if (tween->tweenGroup == direction.tween->tweenGroup) tween->Play(out);
}

// With isOpen and 3, fourteen directions go out and 3 isn't touched; a number outside 1 to 15,
// such as -1, spares none. The event comes last, so its listeners find every direction already
// set.
void UIPanelTweenExpand::PlayAnim(bool isOpen, int32_t noTweenDirIndex) {
  m_isOut = isOpen;
  for (int32_t dir = 1; dir <= tweenCount; ++dir)
    if (isOpen ? dir != noTweenDirIndex : !isSingle(dir)) play(dir, isOpen);
  if (EventMgr* events = EventMgr::Inst()) events->RaiseEventBool(eGlobalEvent::UITweenStateChanged, isOpen);
}

void UIPanelTweenExpand::PlaySingleDirectionAnim(int32_t dir, bool isHide) {
  if (!isDirection(dir)) return;
  // Each number is listed once at most; IsAllDefaultUIHide relies on this when it compares the
  // size with 15.
  if (!isSingle(dir)) singleAnimationDir.push_back(dir);
  play(dir, isHide);
}

void UIPanelTweenExpand::RemoveSingleDirectionAnim(int32_t dir) {
  // The number is erased first, as isKeptOut() would otherwise still find it. An open view may go
  // on holding the node out.
  if (std::erase(singleAnimationDir, dir)) play(dir, isKeptOut(dir));
}

void UIPanelTweenExpand::RemoveAllSingleDirectionAnim() {
  singleAnimationDir.clear();
  for (int32_t dir = 1; dir <= tweenCount; ++dir) play(dir, isKeptOut(dir));
}

void UIPanelTweenExpand::SetDirVisible(int32_t dir, bool visible) {
  if (!isDirection(dir)) return;
  if (const Ref<Transform>& node = m_directions[size_t(dir - 1)].node) node->object().setActive(visible);
}

bool UIPanelTweenExpand::IsPlayingTween() const {
  return std::ranges::any_of(m_directions, [](const Direction& direction) {
    // A node that was hidden in mid-slide may never report its end, so the flag alone isn't
    // enough.
    return direction.running && direction.node && direction.node->object().activeInHierarchy();
  });
}

std::vector<int32_t> UIPanelTweenExpand::GetAllHideUIDirection() const {
  // Scripts' own directions come in the order in which they were pushed. With a view open all 15
  // are given, even the one it leaves alone, just as IsSingleDirectionHide answers.
  if (!anyViewOpen()) return singleAnimationDir;
  std::vector<int32_t> all(tweenCount);
  std::iota(all.begin(), all.end(), 1);
  return all;
}

bool UIPanelTweenExpand::isSingle(int32_t dir) const { return std::ranges::count(singleAnimationDir, dir) > 0; }

bool UIPanelTweenExpand::anyViewOpen() const {
  // The map keeps the record alive, but not its object: a view whose object was destroyed no
  // longer counts.
  return std::ranges::any_of(animationPanel, [](const auto& view) { return bool(view.second->obj); });
}

bool UIPanelTweenExpand::isKeptOut(int32_t dir) const {
  // One view that doesn't spare this direction is enough. A noTweenDirIndex outside 1 to 15 spares
  // none, so that view holds all of them out.
  return isSingle(dir) || std::ranges::any_of(animationPanel, [dir](const auto& view) {
           return view.second->obj && view.second->noTweenDirIndex != dir;
         });
}

void UIPanelTweenExpand::describe(ClassOf<UIPanelTweenExpand>& c) {
  using E = UIPanelTweenExpand;
  c.name("CCore.UI.UIPanelTweenExpand").open("isOut", &E::isOut).open("isPlaying", &E::IsPlayingTween);
  FOR_SCRIPTS(IsPlayingTween, tweenCount, IsAllDefaultUIHide, IsAnyDefaultUIHide, IsSingleDirectionHide,
              GetAllHideUIDirection, PlaySingleDirectionAnim, RemoveSingleDirectionAnim, RemoveAllSingleDirectionAnim,
              SetDirVisible);
  c.msg("PlayAnim", &E::PlayAnim).msg("GetLayerDirectionTran", &E::GetLayerDirectionTran);
}

}  // namespace client
