/*
 * Opens, hides, shows again and closes views, and works out the depths at which their panels lie.
 * Each view has one record, made by its first OpenView and shared by m_findDic, the list of its
 * layer and the masks; it stays until DestoryComp, so a closed view can be opened again. OpenView
 * stacks the layer and then lets the view come in. Opening, hiding and closing go to panelTween
 * first; the mask and the figures then follow the state that the record has. The root must be
 * there before a view can open.
 */
#include "ui/views/UIShowFacade.h"

#include <algorithm>

#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "ui/events/UIEventListener.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UISprite.h"
#include "ui/views/UIPanelTweenExpand.h"
#include "ui/views/UIResFacade.h"

namespace client {

// It stays the last of its layer and keeps its depths.
static bool isCurrencyBar(const UIToSceneComponent& view) {
  return view.obj && view.obj->name() == "ui_comm_currency_bar";
}

UIShowFacade& UIShowFacade::inst() {
  static auto* facade = new UIShowFacade;
  return *facade;
}

// Opening and closing

void UIShowFacade::OpenView(int32_t uid, int32_t findId, const ViewSettings& settings, int32_t eventLayerCallId,
                            bool isExistGuide) {
  const auto refuse = [findId](const std::string& why) {
    logError("The view " + toText(findId) + " can't be opened: " + why);
  };
  if (!uirootComponent) return refuse("there is no root yet");
  Transform* layer = GetLayer(settings.layerType);
  const int32_t* baseDepth = LayerDepth().find(settings.layerType);
  if (!layer || !baseDepth) return refuse("the layer " + toText(settings.layerType) + " takes no views");
  SceneObject* object = UIResFacade::GetObjByFindId(findId);
  if (!object) return refuse("it doesn't exist");

  View record = m_findDic.get(findId);
  if (record) {
    // On another layer it must leave the old list, or it would be stacked on both. The record
    // keeps its object and uId.
    if (record->layerType != settings.layerType) unstack(record);
    static_cast<ViewSettings&>(*record) = settings;
  } else {
    record = std::make_shared<UIToSceneComponent>(
        *object, *layer, GetLayerDirectionTran(settings.layerType, settings.aniDir), uid, findId, *baseDepth, settings);
    m_findDic.set(findId, record);
  }
  // Before comeIn, because the mask that comeIn places takes its depth from the record.
  SortDepth(record, isExistGuide);
  comeIn(record);
  if (eventLayerCallId > 0 && m_aleryClicklistener) {
    m_eventLayerCallId = eventLayerCallId;
    m_aleryClicklistener->object().setActive(true);
    m_aleryClicklistener->RegistonClick(bind<&UIShowFacade::OnClickEventLayer>(this));
    m_aleryClicklistener->RegistOnPress(bind<&UIShowFacade::OnPressEventLayer>(this));
  }
}

void UIShowFacade::comeIn(const View& record) {
  // Another instance of the same view is closed without a word: the scripts would destroy this one.
  for (const auto& [findId, other] : m_findDic)
    if (record->fades() && other != record && other->uId == record->uId && other->state() == ViewState::Leaving)
      other->StopLeaving();
  panelTween->DealAnim(record, true, false, false);
  panelTween->StartAdjust(record);
  DealMaskOrDefaultLayerVisible(record);
}

void UIShowFacade::HideView(int32_t findId) {
  const View record = m_findDic.get(findId);
  if (!record || !record->obj) return;
  panelTween->DealAnim(record, false, true, false);
  // A masked view that fades is the one kind left to its tween; others are closed at once.
  if (!record->isShowMask || !record->fades()) record->CloseView();
  DealMaskOrDefaultLayerVisible(record);
}

void UIShowFacade::ReShowView(int32_t findId) {
  const View record = m_findDic.get(findId);
  if (!record || !record->obj) return;
  comeIn(record);
  keepApart(*record);  // others may have taken its depths meanwhile
}

void UIShowFacade::CloseView(int32_t findId, bool isHideClose, bool isKilledClose) {
  const View record = m_findDic.get(findId);
  if (!record) return logError("The view " + toText(findId) + " can't be closed: it isn't open");
  if (record->obj) panelTween->DealAnim(record, false, isHideClose, isKilledClose);
  std::vector<View>& views = m_showList[record->layerType];
  // Takes out one entry, the lowest, as a view opened twice is listed twice. The record stays in
  // m_findDic for ReShowView or a new OpenView.
  if (const auto first = std::ranges::find(views, record); first != views.end()) views.erase(first);
  DealMaskOrDefaultLayerVisible(record);
}

void UIShowFacade::DestoryComp(int32_t findId) {
  // This copy keeps the record alive once it has left m_findDic; the mask is still to be settled
  // for it below.
  const View record = m_findDic.get(findId);
  if (!m_findDic.erase(findId)) return;
  unstack(record);
  record->Destory();
  panelTween->Forget(record);
  DealMaskOrDefaultLayerVisible(record);
}

int32_t UIShowFacade::GetUIParentIdByObj(const SceneObject& obj, bool containself) const {
  // Goes up from the object, or from its parent, so of nested views the innermost is found.
  for (const Transform* at = containself ? &obj.transform() : obj.transform().parent(); at; at = at->parent())
    for (const auto& [findId, record] : m_findDic)
      if (record->obj.get() == at->owner()) return findId;
  return -1;
}

// Depths

void UIShowFacade::unstack(const View& record) {
  for (auto& [layer, views] : m_showList) std::erase(views, record);
}

static int32_t stackOn(int32_t depth, UIToSceneComponent& view) {
  // placeMask puts the mask one below the view's depth, so a masked view is given one more: the
  // first in MainUI gets 6000 + 1 + 1 = 6002, an unmasked one 6001.
  view.DepthOffest(view.isShowMask ? depth + 1 : depth);
  return view.maxDepth();
}

int32_t UIShowFacade::stackOpenViews(int32_t layerType, const View& opening) {
  int32_t top = LayerDepth().get(layerType) + 1;
  // Hidden and closed views keep their old depths. The one about to open isn't open yet, so it has
  // to be named. With nothing to stack, the result is the layer's start plus one.
  for (const View& view : m_showList[layerType])
    if ((view->isOpen() || view == opening) && !isCurrencyBar(*view)) top = stackOn(top, *view);
  return top;
}

// One that is opened again is listed again, and lies where it is listed last.
void UIShowFacade::SortDepth(const View& record, bool isExistGuide) {
  const int32_t top = stackOpenViews(record->layerType, record);
  record->isExistGuide = isExistGuide;
  stackOn(top, *record);
  std::vector<View>& views = m_showList[record->layerType];
  // The bar has to stay at the back of the list, since this line and GetLayerMaxDepth look for it
  // there.
  views.insert(!views.empty() && isCurrencyBar(*views.back()) ? views.end() - 1 : views.end(), record);
  placeMask();
}

void UIShowFacade::SetPanelToTopDepth(int32_t findId) {
  const View record = m_findDic.get(findId);
  if (!record || !record->obj) return;
  unstack(record);
  SortDepth(record, false);
}

void UIShowFacade::keepApart(const UIToSceneComponent& view) {
  // The ends belong to the range: 6002 to 6010 and 6010 to 6015 overlap. Stacking anew keeps the
  // order of the list, so the view doesn't move to the top.
  const auto overlaps = [&](const View& other) {
    return other.get() != &view && other->isOpen() && !isCurrencyBar(*other) && other->depth() <= view.maxDepth() &&
           view.depth() <= other->maxDepth();
  };
  if (view.isOpen() && std::ranges::any_of(m_showList[view.layerType], overlaps)) stackOpenViews(view.layerType);
  placeMask();
}

void UIShowFacade::PutOnTop(UIToSceneComponent& view, SceneObject& child) {
  view.SetChildDepth(child);
  if (view.holds(child)) keepApart(view);
}

int32_t UIShowFacade::GetLayerMaxDepth(int32_t layerType) const {
  // A copy, so that the bar can be dropped from it. Hidden views count too: a last one that
  // reaches 6010 gives 6011.
  std::vector<View> views = m_showList.get(layerType);
  if (!views.empty() && isCurrencyBar(*views.back())) views.pop_back();
  return views.empty() ? LayerDepth().get(layerType) : views.back()->maxDepth() + 1;
}

std::string UIShowFacade::GetAllMaxDepth(int32_t layerType) const {
  std::string lines;
  for (const View& view : m_showList.get(layerType))
    if (view->isOpen())
      lines +=
          "\n" + view->obj->name() + ",maxDepth:" + toText(view->maxDepth()) + ",minDepth:" + toText(view->depth());
  return lines;
}

// The mask, and the figures behind it

void UIShowFacade::DealMaskOrDefaultLayerVisible(const View& record) {
  const bool masks = record->isOpen() && record->isShowMask;
  if (m_maskComp.contains(record->findId) != masks) DealMask(record, masks);
  placeMask();
  DealDefaultLayerVisible(*record);
}

void UIShowFacade::DealMask(const View& record, bool isShow) {
  const bool before = GetCurMaskState();
  isShow ? void(m_maskComp.set(record->findId, record)) : void(m_maskComp.erase(record->findId));
  const bool shown = GetCurMaskState();
  // True when the first masked view comes or the last one goes. A second one on top of the first
  // leaves the mask shown, so it gives false.
  m_isChangeMaskState = shown != before;
  SetLayerVisible(Head, !shown, true, false);
  if (m_maskSpt) m_maskSpt->object().setActive(shown);
}

// Just below the topmost masked view, and as dark as that wants it.
void UIShowFacade::placeMask() {
  const UIToSceneComponent* top = nullptr;
  bool isBelowAll = false;  // one of them leaves a part of the furniture in its place
  for (const auto& [findId, view] : m_maskComp) {
    if (!top || view->depth() > top->depth()) top = view.get();
    isBelowAll |= view->noTweenDirIndex >= 0;
  }
  // With masked views at 6002 and 8002 the mask lies at 8001. The -1 is below the start of every
  // layer, the lowest being 0.
  if (m_maskPanel) m_maskPanel->setDepth(isBelowAll ? -1 : top ? top->depth() - 1 : 0);
  if (m_maskSpt && top) m_maskSpt->SetAlpha(top->maskAlpha);
}

void UIShowFacade::DealDefaultLayerVisible(const UIToSceneComponent& record) {
  const bool hides = record.isOpen() && record.isShowMask && record.isCloseCamera && record.layerType == MainUI;
  // Erased first and added again below, so an id is listed once. A view that goes on hiding the
  // figures thus calls nothing, and they return when the last such view has gone.
  const bool hid = std::erase(m_closingCamera, record.findId) > 0;
  if (hides) m_closingCamera.push_back(record.findId);
  if (hides && !hid) {
    EngineBridge::DisableMonsterRendering();
  } else if (hid && m_closingCamera.empty()) {
    EngineBridge::EnableMonsterRendering();
    CsCallLuaMgr::RoleReShow();
  }
}

// A click anywhere

void UIShowFacade::OnClickEventLayer(SceneObject*, int32_t) {
  if (m_eventLayerCallId > 0) CallBackManager::CallEventCallback(m_eventLayerCallId);
  CancelAlertClick();
}

void UIShowFacade::OnPressEventLayer(SceneObject* object, bool pressed, int32_t userId) {
  // Letting go counts as a click too. Whichever event comes first reports and removes both
  // handlers, so the id is reported once.
  if (!pressed) OnClickEventLayer(object, userId);
}

void UIShowFacade::CancelAlertClick() {
  m_eventLayerCallId = 0;
  if (!m_aleryClicklistener) return;
  m_aleryClicklistener->RemoveonClick(bind<&UIShowFacade::OnClickEventLayer>(this));
  m_aleryClicklistener->RemoveOnPress(bind<&UIShowFacade::OnPressEventLayer>(this));
  m_aleryClicklistener->object().setActive(false);
}

}  // namespace client
