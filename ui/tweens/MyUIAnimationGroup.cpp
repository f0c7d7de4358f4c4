/*
 * Reshapes the curves of animator states while the game runs, and plays the states with them. A
 * call goes down by name from the group to an animation, a state and an item, which keeps the new
 * data; the state then computes all its curves anew and fills a clip of its own with them. The
 * first refresh that finds the state's authored clip also puts an override on the animator, and
 * later ones refill the same clip. When the group is destroyed, each state releases what it made.
 */
#include "ui/tweens/MyUIAnimationGroup.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/base/curve.h"
#include "platform/gfx/anim/animator.h"
#include "platform/registry/registry.h"
#include "ui/tweens/CurveShaping.h"

namespace client {

namespace {

using enum eMyUIAnimType;
using Item = MyUIAnimationItemStruct;

template <class List, class Test>
auto* first(List& list, const Test& test) {
  const auto found = std::ranges::find_if(list, test);
  return found == list.end() ? nullptr : &*found;
}

const MyUIAnimation* named(const std::vector<std::shared_ptr<MyUIAnimation>>& animations, std::string_view name) {
  // Empty entries are passed over, and the first of several with the same name wins; the match is
  // exact, case included.
  const auto* found = first(animations, [name](const auto& a) { return a && a->animationName == name; });
  return found ? found->get() : nullptr;
}

MyUIAnimationStruct* playing(const std::vector<std::shared_ptr<MyUIAnimationStruct>>& states, std::string_view clip) {
  const auto* found = first(states, [clip](const auto& s) { return s && s->clipName == clip; });
  return found ? found->get() : nullptr;
}

// Authored data may name the class's library too: "Varnel.CommonSystem.UICommon.UI.UISprite,CorvaEngine".
const ClassInfo* classOf(const Item& item) {
  // Without a comma `find` gives npos, and substr then takes the whole name.
  return findClassAnyCase(item.typeName.substr(0, item.typeName.find(',')));
}

}  // namespace

void MyUIAnimationItemStruct::describe(ClassOf<MyUIAnimationItemStruct>& c) {
  c.name("PlumeExtend.Tween.MyUIAnimationItemStruct");
  c.open("path", &Item::path).open("typeName", &Item::typeName).open("propertyName", &Item::propertyName);
  c.open("curType", &Item::curType).open("scaleData", &Item::scaleData).open("partExtendData", &Item::partExtendData);
  c.open("curves", &Item::curves);
  c.open("isFix", +[](const Item& i) { return i.curType == eFix; });
  c.open("isAllScale", +[](const Item& i) { return i.curType == eAllScale; });
  c.open("isPartExtend", +[](const Item& i) { return i.curType == ePartExtend; });
  FOR_SCRIPTS(targetCurve, GetTargetCurve);
}

void MyUIAnimationStruct::describe(ClassOf<MyUIAnimationStruct>& c) {
  using S = MyUIAnimationStruct;
  c.name("PlumeExtend.Tween.MyUIAnimationStruct");
  c.open("animator", &S::animator).open("clipName", &S::clipName).open("items", &S::items);
  FOR_SCRIPTS(Play, SetItemScaleData, SetItemExtendData, RefreshAnimatorCurves);
}

void MyUIAnimation::describe(ClassOf<MyUIAnimation>& c) {
  c.name("PlumeExtend.Tween.MyUIAnimation");
  c.open("animationName", &MyUIAnimation::animationName).open("m_animator", &MyUIAnimation::m_animator);
  FOR_SCRIPTS(Play, SetItemScaleData, SetItemExtendData);
}

void MyUIAnimationGroup::describe(ClassOf<MyUIAnimationGroup>& c) {
  c.name("PlumeExtend.Tween.MyUIAnimationGroup").base<StreamDataBehaviour>();
  c.open("m_animations", &MyUIAnimationGroup::m_animations).msg("PlayUIAnim", &MyUIAnimationGroup::PlayUIAnim);
  FOR_SCRIPTS(SetUIAnimScaleData, SetUIAnimExtendData);
}

// --- One state

void MyUIAnimationStruct::Play() const {
  if (!animator) return;
  animator->setEnabled(true);
  animator->play(clipName, 0, 0);
}

void MyUIAnimationStruct::RefreshAnimatorCurves() {
  if (!animator || items.empty()) return;
  reshape();
  // Done only until it succeeds: a try that finds no clip leaves `overrideControl` null, so the
  // next refresh tries again.
  if (!overrideControl) takeOverState();
  if (!clip) return;
  // The clip is emptied and refilled rather than replaced, as the override already points to it.
  // The authored curves go in first, so that properties which no item lists keep moving; an item
  // with an unknown class or an empty target is skipped, which leaves the authored curve in place.
  clip->clearCurves();
  if (authoredClip)
    for (const BoundCurve& c : authoredClip->curves()) clip->bind(c.path, c.className, c.property, c.curve);
  for (const Item& item : items)
    if (const ClassInfo* type = classOf(item); type && !item.GetTargetCurve().empty())
      clip->bind(item.path, type->name(), item.propertyName, item.GetTargetCurve());
}

void MyUIAnimationStruct::reshape() {
  // The standard's curve must exist before the loop, since the other part-extended items take
  // their times from it. New sections for the standard therefore alter the others too, and every
  // item is reshaped each time. Without a standard, part-extended items get an empty target.
  const Item* standard =
      first(items, [](const Item& i) { return i.curType == ePartExtend && i.partExtendData.isStandard; });
  const Curve standardCurve = standard ? extendStandardCurve(standard->curves, standard->partExtendData) : Curve();
  for (Item& item : items) {
    if (item.curType == eAllScale)
      item.targetCurve = stretchCurve(item.curves, item.scaleData);
    else if (item.curType != ePartExtend || !standard)
      item.targetCurve = {};
    else if (item.partExtendData.isStandard)
      item.targetCurve = standardCurve;
    else
      item.targetCurve = extendCurveAlong(standardCurve, item.curves, item.partExtendData);
  }
}

// The controller is shared with every other copy of the view, so the state gets its clip from an override.
void MyUIAnimationStruct::takeOverState() {
  AnimatorController* controller = animator->controller();
  // The early returns come before anything is made, so the members stay as they were.
  if (!controller || controller->machine().layers.empty()) return;
  const AnimatorLayer& layer = controller->machine().layers.front();
  const int index = layer.find(clipName);
  if (index < 0 || !layer.states[size_t(index)].clip) return;
  const AnimatorState& state = layer.states[size_t(index)];

  authoredClip = controller->clipOf(state);
  // The new clip starts bare, so wrap mode and events are copied one by one. Its curves are still
  // absent when this method ends; RefreshAnimatorCurves binds them right after.
  clip = create<AnimationClip>();
  clip->setName(authoredClip->name() + " for " + clipName);
  clip->wrapMode = authoredClip->wrapMode;
  for (const ClipEvent& event : authoredClip->events()) clip->addEvent(event.time, event.method, event.value);
  overrideControl = create<AnimatorOverride>();
  overrideControl->base = controller;
  // The override is keyed by the name of the authored clip, not by that of the state, so
  // `clipName` wouldn't do here.
  overrideControl->setClip(authoredClip->name(), clip.get());
  animator->setOverride(overrideControl.get());
}

void MyUIAnimationStruct::Release() {
  // Only what takeOverState created is destroyed; `authoredClip` came from the controller and is
  // left alone. The override goes first, as it was given the clip.
  destroy(overrideControl);
  destroy(clip);
}

template <class Data>
void MyUIAnimationStruct::set(std::string_view path, std::string_view propertyName, Data Item::* field,
                              const Data& data) {
  // The type isn't compared, so of two items with the same path and property the first gets the
  // data.
  Item* item = first(items, [&](const Item& i) { return i.path == path && i.propertyName == propertyName; });
  if (!item) return;
  // `curType` stays as it is: data of a kind that the item's type doesn't use is kept, but changes
  // no curve.
  item->*field = data;
  RefreshAnimatorCurves();
}

void MyUIAnimationStruct::SetItemScaleData(std::string_view path, std::string_view propertyName,
                                           const MyUIAnimationItemScaleData& data) {
  set(path, propertyName, &Item::scaleData, data);
}

void MyUIAnimationStruct::SetItemExtendData(std::string_view path, std::string_view propertyName,
                                            const MyAnimationItemPartExtendData& data) {
  set(path, propertyName, &Item::partExtendData, data);
}

// --- One animation

void MyUIAnimation::Play() const {
  for (const auto& state : m_animator)
    if (state) state->Play();
}

void MyUIAnimation::SetItemScaleData(std::string_view clipName, std::string_view path, std::string_view propertyName,
                                     const MyUIAnimationItemScaleData& data) const {
  // This method can be const although the state changes, because the states are held by pointer
  // and constness ends there.
  if (auto* state = playing(m_animator, clipName)) state->SetItemScaleData(path, propertyName, data);
}

void MyUIAnimation::SetItemExtendData(std::string_view clipName, std::string_view path, std::string_view propertyName,
                                      const MyAnimationItemPartExtendData& data) const {
  if (auto* state = playing(m_animator, clipName)) state->SetItemExtendData(path, propertyName, data);
}

// --- The group

void MyUIAnimationGroup::PlayUIAnim(std::string_view animationName) const {
  if (const MyUIAnimation* animation = named(m_animations, animationName)) animation->Play();
}

void MyUIAnimationGroup::SetUIAnimScaleData(std::string_view animationName, std::string_view clipName,
                                            std::string_view path, std::string_view propertyName,
                                            const MyUIAnimationItemScaleData& data) {
  if (const MyUIAnimation* animation = named(m_animations, animationName))
    animation->SetItemScaleData(clipName, path, propertyName, data);
}

void MyUIAnimationGroup::SetUIAnimExtendData(std::string_view animationName, std::string_view clipName,
                                             std::string_view path, std::string_view propertyName,
                                             const MyAnimationItemPartExtendData& data) {
  if (const MyUIAnimation* animation = named(m_animations, animationName))
    animation->SetItemExtendData(clipName, path, propertyName, data);
}

void MyUIAnimationGroup::onDestroyed() {
  // Both lists may hold empty entries, which are passed over here as in the searches by name.
  for (const auto& animation : m_animations) {
    if (!animation) continue;
    for (const auto& state : animation->m_animator)
      if (state) state->Release();
  }
}

}  // namespace client
