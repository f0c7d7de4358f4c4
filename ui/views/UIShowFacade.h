// UIShowFacade: the root of the interface, its layers, and the views on them. A view is an instance of UIResFacade that
// was opened; those of a layer lie above one another in the order in which they were.
//
//   CCore.UI.UIShowFacade.InitRoot(callbackId)        -- before anything else is loaded; is told {callbackId}, or {-1}
//   CCore.UI.UIShowFacade.OpenView(uid, findId, UIShowFacade.MainUI, ...)
//
// The root is the template "uiroot". It and the screen stand in UIShowFacadeRoot.cpp, what scripts see of the class in
// UIShowFacadeScripts.cpp.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/ordered_map.h"
#include "platform/base/value.h"
#include "ui/views/UIToSceneComponent.h"

namespace client {

class UIEventListener;
class UIPanelTweenExpand;
class UIRoot;
class UISprite;

class UIShowFacade {
 public:
  // The layers, from the top down. The last two take no views.
  static constexpr int32_t UpAlert = -1, Effect = 0, Msg = 1, Tip = 2, Alert = 3, Story = 4, MainUI = 5, Photograph = 6,
                           NpcTalkUI = 7, DefaultUI = 8, Head = 9, ZephonUIEffect = 10, PhotoHide = 11, DragDrop = 12,
                           HidePool = 14;
  // The render layer that no camera draws.
  static constexpr int32_t kUnseenLayer = 21;

  static UIShowFacade& inst();
  static UIShowFacade* Inst() { return &inst(); }  // as the class registry knows managers

  // --- The root and the screen

  static void InitRoot(int32_t callId);
  Ref<UIRoot> uirootComponent;
  std::shared_ptr<UIPanelTweenExpand> panelTween;
  Ref<SceneObject> screenTween, globalCollider;    // a fade and a blocker of all input, over the whole screen
  Ref<SceneObject> leftAdaptNode, rightAdaptNode;  // at the screen's edges, beside the notch: to anchor to

  // Fits the root to the screen's width or height.
  void ResetScreenInitInfo();
  // Moves the two nodes, sets UIUtilBridge's measures of the screen and tells the scripts.
  void MoveAnchors();
  void ResetAdaptNode();
  // Both of the above, when there is a root.
  static void SetUseNotchView();
  // Nothing slides and no story is told.
  bool CanOpAnchors() const;
  // After a look at another program: all views are anchored anew, but those that the scripts' GetShieldUIDs names.
  void UpdateAnchorsWhenFocus();

  // --- Views. What names no view that was opened does nothing

  // With an eventLayerCallId above 0, the next click anywhere is reported under it.
  void OpenView(int32_t uid, int32_t findId, const ViewSettings& settings, int32_t eventLayerCallId = 0,
                bool isExistGuide = false);
  // It keeps its place among the views of its layer.
  void HideView(int32_t findId);
  void ReShowView(int32_t findId);
  // Killed: without its own tween.
  void CloseView(int32_t findId, bool isHideClose, bool isKilledClose);
  // Its instance is destroyed.
  void DestoryComp(int32_t findId);
  // One that was closed by moving it away stays switched on; false for others.
  bool RemoveFakeCloseUI(int32_t findId) { return GetView(findId) && GetView(findId)->RemoveFakeClose(); }
  void SetPanelToTopDepth(int32_t findId);
  void CancelAlertClick();
  // nullptr when it never was opened.
  UIToSceneComponent* GetView(int32_t findId) const { return m_findDic.get(findId).get(); }
  // The find id of the view that the object lies in, or -1.
  int32_t GetUIParentIdByObj(const SceneObject& obj, bool containself) const;

  // The mask is shown; the last masked view that opened or closed has changed that.
  bool GetCurMaskState() const { return !m_maskComp.empty(); }
  bool GetMaskChangeState() const { return m_isChangeMaskState; }

  // --- Layers

  Transform* GetLayer(int32_t layerType) const { return m_layerDic.get(layerType).get(); }
  int32_t GetLayerByTf(const Transform* node) const;  // -1 for others
  // Its node of that direction, or else the layer itself. Throws for an unknown layer.
  Transform& GetLayerDirectionTran(int32_t layerType, std::string_view aniDir) const;
  // The depths at which those with views begin.
  static const OrderedMap<int32_t, int32_t>& LayerDepth();
  // One above its topmost view.
  int32_t GetLayerMaxDepth(int32_t layerType) const;
  // Its views with their depths, a line each.
  std::string GetAllMaxDepth(int32_t layerType) const;
  // By moving it far away, by its panel's alpha, or else by switching it off.
  void SetLayerVisible(int32_t layer, bool visible, bool isMovePos, bool isChangeAlpha);
  // By the render layer; the other layers are shown in any case.
  void LayerIsShowInCamera(int32_t layer, bool visible, const std::vector<int32_t>& showLayers);
  void GameObjectIsShowInCamera(int32_t findId, bool visible);
  // Puts it on top within the view, but not among the panels of those above that.
  void PutOnTop(UIToSceneComponent& view, SceneObject& child);

  static void describe(ClassOf<UIShowFacade>& c);

 private:
  using View = std::shared_ptr<UIToSceneComponent>;

  void UIRootLoadOver(const Value& loaded, int32_t useId, const Value& userData);
  void takeRoot(SceneObject& root);
  void forgetRoot();
  Vec2 screenInUnits() const;

  void SortDepth(const View& record, bool isExistGuide);
  void unstack(const View& record);
  // In their order, with one that is about to open; gives the depth of the topmost.
  int32_t stackOpenViews(int32_t layerType, const View& opening = nullptr);
  // Stacks its layer anew if another one's panels lie among its own.
  void keepApart(const UIToSceneComponent& view);
  void comeIn(const View& record);
  // The mask, and the figures behind it, follow the view's state.
  void DealMaskOrDefaultLayerVisible(const View& record);
  void DealMask(const View& record, bool isShow);
  void placeMask();
  void DealDefaultLayerVisible(const UIToSceneComponent& record);
  void OnClickEventLayer(SceneObject*, int32_t);
  void OnPressEventLayer(SceneObject*, bool pressed, int32_t);

  int32_t m_rootCallId = 0;
  OrderedMap<int32_t, Ref<Transform>> m_layerDic;
  Ref<SceneObject> m_rocker;

  OrderedMap<int32_t, View> m_findDic;
  OrderedMap<int32_t, std::vector<View>> m_showList;  // by layer, from the bottom up
  std::vector<int32_t> m_closingCamera;               // the open views that keep figures from being drawn

  Ref<UIPanel> m_maskPanel;
  Ref<UISprite> m_maskSpt;
  OrderedMap<int32_t, View> m_maskComp;  // the open masked views
  bool m_isChangeMaskState = false;

  Ref<UIEventListener> m_aleryClicklistener;
  int32_t m_eventLayerCallId = 0;
};

}  // namespace client
