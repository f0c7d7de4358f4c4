/*
 * Carries an opened view through its life: the constructor hangs the object under its layer with
 * alpha 0, StandReady and Show place and reveal it, and Leave or CloseView take it away. State
 * changes go through enter, which keeps at most one timer, so a new state cancels what the former
 * one had planned. The depth methods move panels and track their range in m_minDepth and
 * m_maxDepth, on which later calls build. Destory drops the object, after which methods that use
 * obj untested must not be called.
 */
#include "ui/views/UIToSceneComponent.h"

#include <algorithm>
#include <ranges>

#include "core/frame/IntervalTimer.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/panels/UIPanel.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

namespace {

const Vec3 HidePos(10000, 10000, 0);
constexpr int32_t kFadeMilliseconds = 270, kParkedMilliseconds = 180000, kGuideDepth = 50;
constexpr int32_t kLayers = 1000;  // depths of templates lie below those of layers

// Gives each panel at and below the object another depth.
template <class F>
void restack(const SceneObject& object, F newDepth) {
  for (UIPanel* panel : object.getAllInChildren<UIPanel>(true)) panel->setDepth(newDepth(*panel));
}

// It waits for its first picture, or lies far away.
bool isClear(const SceneObject& view) {
  // A view without a panel of its own never counts as clear.
  const UIPanel* own = view.get<UIPanel>();
  return own && own->GetAlpha() == 0;
}

void stopSliding(const SceneObject& view) {
  if (auto* slide = view.get<TweenPosition>()) slide->setEnabled(false);
  if (auto* fade = view.get<TweenAlpha>()) fade->setEnabled(false);
}

}  // namespace

UIToSceneComponent::UIToSceneComponent(SceneObject& object, Transform& layer, Transform& direction, int32_t uid,
                                       int32_t findId, int32_t baseDepth, const ViewSettings& settings)
    : ViewSettings(settings),
      findId(findId),
      uId(uid),
      obj(&object),
      parentTran(&direction),
      m_minDepth(INT32_MAX),
      m_maxDepth(INT32_MIN) {
  UIPanel* own = object.get<UIPanel>();
  // Read before the panels move, since SetChildDepth needs the root panel's depth as its template
  // had it.
  if (own) m_initDepth = own->depth();
  // With a baseDepth of 1000, panels at 3 and 5 go to 1003 and 1005, and these become the range.
  restack(object, [&](const UIPanel& panel) {
    const int32_t depth = panel.depth() + baseDepth;
    m_minDepth = std::min(m_minDepth, depth);
    m_maxDepth = std::max(m_maxDepth, depth);
    return depth;
  });
  // Without panels the range is still upside down, so both ends fall back to baseDepth.
  if (m_minDepth > m_maxDepth) m_minDepth = m_maxDepth = baseDepth;

  UIUtilsFacade::SetTransformParent(object.transform(), layer, true);
  // The parent must be set first: that resets the local position to 0, which the layout keeps on
  // an axis that its rule leaves alone. This call only computes; placeUnder does the moving.
  layoutPos = UIUtilsFacade::UIPanelLayout(object.transform(), positionType, posX, posY, isLocalPos, false);
  placeUnder(layer);
  if (own) {
    m_initAlpah = own->GetAlpha();
    own->SetAlpha(0);
  }
  object.setActive(true);
}

// Depths

void UIToSceneComponent::DepthOffest(int32_t baseDepth) {
  const int32_t start = baseDepth + (isExistGuide ? 51 : 11), before = std::exchange(m_minDepth, start);
  m_maxDepth = start;
  // All panels shift by the same amount, so their order stays. For baseDepth 100 without a guide,
  // 1003 and 1005 become 111 and 113.
  restack(*obj, [&](const UIPanel& panel) {
    const int32_t depth = start + panel.depth() - before;
    m_maxDepth = std::max(m_maxDepth, depth);
    return depth;
  });
}

void UIToSceneComponent::SetChildDepth(SceneObject& child) {
  const auto panels = child.getAllInChildren<UIPanel>(true);
  if (panels.empty()) return;
  const auto [lowest, highest] = std::ranges::minmax(panels | std::views::transform(&UIPanel::depth));
  const auto raise = [&, highest = highest](int32_t by) {
    restack(child, [by](const UIPanel& panel) { return panel.depth() + by; });
    m_maxDepth = std::max(m_maxDepth, highest + by);
  };
  // With m_maxDepth 1005 and m_initDepth 3, a child at 3 and 4 rises by 1003 to 1006 and 1007,
  // just above the view.
  if (lowest < std::min(kLayers, m_minDepth)) return raise(m_maxDepth - m_initDepth + 1);  // its template's
  std::vector<UIPanel*> others = obj->getAllInChildren<UIPanel>(true);
  // What remains are the view's other panels at or above the child's lowest.
  std::erase_if(others, [&](const UIPanel* panel) {
    return panel->depth() < lowest || panel->transform().isChildOf(child.transform());
  });
  if (others.empty() && highest == m_maxDepth) return;  // it is on top already
  // They come down into the room that it leaves, or children that take turns would climb for ever.
  const int32_t room = highest - lowest + 1;
  const auto isAbove = [highest](const UIPanel* panel) { return panel->depth() > highest; };
  // Say the child has 1006 and 1007, the others 1008 and 1009. The others drop by 2, the child
  // rises by 2, and m_maxDepth is 1009 as before. If the others lie between the child's panels,
  // they stay and the maximum grows.
  if (holds(child) && !others.empty() && std::ranges::all_of(others, isAbove)) {
    for (UIPanel* panel : others) panel->setDepth(panel->depth() - room);
    m_maxDepth -= room;
  }
  raise(m_maxDepth + 1 - lowest);
}

bool UIToSceneComponent::holds(const SceneObject& child) const {
  return obj && child.transform().isChildOf(obj->transform());
}

void UIToSceneComponent::SetChildDepthByOffset(SceneObject& child, int32_t depthOffset) {
  const UIPanel* own = obj->get<UIPanel>();
  const int32_t depth = (own ? own->depth() : m_minDepth) + depthOffset;
  // The panels all get one and the same depth, so their former order among themselves is lost.
  restack(child, [&](const UIPanel&) {
    m_maxDepth = std::max(m_maxDepth, depth);
    return depth;
  });
}

void UIToSceneComponent::ChangeDepthValue(UIPanel* panel, int32_t value) {
  if (!panel) return;
  restack(panel->object(), [&](const UIPanel& one) {
    const std::string& name = one.name();
    // Guides don't count towards m_maxDepth. With a value of 10, a guide at 1005 goes to 1065 and
    // another panel there to 1015.
    if (name.find("guide") != name.npos || name.find("Guide") != name.npos) return one.depth() + value + kGuideDepth;
    m_maxDepth = std::max(m_maxDepth, one.depth() + value);
    return one.depth() + value;
  });
}

// Showing

void UIToSceneComponent::placeUnder(Transform& parent) {
  Transform& place = obj->transform();
  UIUtilsFacade::SetTransformParent(place, parent, true);
  // layoutPos is local or of the world, as isLocalPos says. A world position is then cut to whole
  // local units.
  if (isLocalPos) return place.setLocalPosition(layoutPos);
  place.setPosition(layoutPos);
  place.setLocalPosition(glm::trunc(place.localPosition()));
}

void UIToSceneComponent::AdjustPos() {
  if (!parentTran) return;
  // Compared now, because placeUnder changes the parent.
  const bool isNew = obj->transform().parent() != parentTran.get();
  placeUnder(*parentTran);
  if (isNew) PlumeTools::MarkParentAsChanged(*obj);
}

bool UIToSceneComponent::isFarAway() const { return obj->transform().localPosition() == HidePos; }

bool UIToSceneComponent::isSeen() const { return isOpen() && obj->active() && !isClear(*obj); }

void UIToSceneComponent::StandReady() {
  // The tweens stop first, or they could overwrite the alpha and position set next.
  stopSliding(*obj);
  if (auto* own = obj->get<UIPanel>()) own->SetAlpha(0);
  AdjustPos();
  obj->setActive(true);
}

void UIToSceneComponent::Show() {
  const auto* fade = obj->get<TweenAlpha>();
  // A fade that is running forward brings the alpha up itself; setting it here would make the view
  // jump to full strength.
  const bool fadesIn = fade && fade->enabled() && fade->direction() == eDirection::eForward;
  if (auto* own = obj->get<UIPanel>(); own && !fadesIn) own->SetAlpha(m_initAlpah);
  obj->setActive(isInitActive);
}

// Its state

void UIToSceneComponent::enter(ViewState next, int32_t milliseconds, const std::function<void()>& then) {
  // The old timer goes before the new state is set. The callbacks capture this, and the destructor
  // comes through here too, so none is left pending when the object dies.
  IntervalTimer::Inst()->ClearInterval(std::exchange(m_timer, -1));
  m_state = next;
  if (then) m_timer = IntervalTimer::Inst()->SetInterval(then, milliseconds, 1);
}

void UIToSceneComponent::Leave(bool isEnd) {
  enter(ViewState::Leaving, kFadeMilliseconds, [this, isEnd] {
    // The view is closed before the scripts hear of it.
    StopLeaving();
    if (isEnd) CsCallLuaMgr::UIShowMgrCallControlDestroyById(uId);
  });
}

void UIToSceneComponent::StopLeaving() {
  // The state must be Off before CloseView, which would otherwise take the view for one still
  // leaving and neither park it nor end its state.
  LetGo();
  CloseView();
}

void UIToSceneComponent::CloseView() {
  if (!obj) return;
  if (fades()) stopSliding(*obj);
  // What has yet to be laid out can't be so far away.
  if (isSetActiveClose || (isClear(*obj) && !isFarAway())) {
    obj->setActive(false);
    if (fades()) obj->transform().setLocalPosition(layoutPos);  // it has slid out, and may come back without sliding
  } else {
    Transform& place = obj->transform();
    // The place to return to is taken before the move. One that is far away already is skipped, or
    // HidePos itself would be recorded as that place.
    if (!isFarAway())
      comesBack(place, fades() ? layoutPos : place.localPosition(),
                [&place] { return place.localPosition() == HidePos; });
    place.setLocalPosition(HidePos);
    // What follows the screen comes back alone: it must be neither seen nor touched. Show gives the alpha back.
    if (UIPanel* own = obj->get<UIPanel>()) own->SetAlpha(0);
  }
  // The timer of Leave still runs and will call this again, so the state is left to it.
  if (m_state == ViewState::Leaving) return;
  if (isSetActiveClose) return LetGo();
  // This also holds for a view that was just switched off because it was clear: it counts as
  // Parked until the time is up.
  enter(ViewState::Parked, kParkedMilliseconds, [this] {
    LetGo();
    if (obj) obj->setActive(false);
  });
}

bool UIToSceneComponent::RemoveFakeClose() {
  // Asked before LetGo, which overwrites the state.
  const bool isParked = m_state == ViewState::Parked;
  if (isParked) LetGo();
  return isParked;
}

void UIToSceneComponent::Destory() {
  // Ends the timer first; otherwise a pending Leave could still tell the scripts to destroy the
  // view.
  LetGo();
  obj = nullptr;
  parentTran = nullptr;
}

}  // namespace client
