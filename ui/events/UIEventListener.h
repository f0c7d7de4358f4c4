// UIEventListener: runs handlers when the player taps, presses or drags its object. It is how code that is no component
// of that object, and the scripts, hear of input.
//
//   UIEventListener::Get(button).RegistonClick(bind<&Shop::buy>(this));   // void buy(SceneObject*, int32_t userId)
//   UIEventListener::Get(thumb).RegistOnDrag(bind<&Bar::dragged>(this));  // void dragged(SceneObject*, Vec2, int32_t)
//
// Events count only while the object's collider is enabled; a drag that has begun goes on without.
#pragma once

#include <memory>
#include <string>

#include "ui/events/UIHandlers.h"

namespace client {

struct VoidDelegateVo;

// Its name in Regist..., Remove... and Call...; where the user ids stand; the type of its value, if it has one.
#define CLIENT_UI_EVENTS(EVENT)            \
  EVENT(onSubmit, s_DicSubmitID)           \
  EVENT(onBeforeClick, s_DicBeforeClickID) \
  EVENT(onAfterClick, s_DicAfterClickID)   \
  EVENT(onDoubleClick, s_DicDoubleClickID) \
  EVENT(OnPress, s_DicPressID, bool)       \
  EVENT(onHover, s_DicHover, bool)         \
  EVENT(onSelect, s_DicSelect, bool)       \
  EVENT(onTooltip, s_DicTooltipID, bool)   \
  EVENT(onScroll, s_DicScroll, float)      \
  EVENT(onKey, s_DicKey, Key)              \
  EVENT(onDragStart, s_DicDragStart)       \
  EVENT(OnDrag, s_DicDragID, Vec2)         \
  EVENT(onDragOver, s_DicDragOver)         \
  EVENT(onDragOut, s_DicDragOut)           \
  EVENT(onDragEnd, s_DicDragEnd)           \
  EVENT(onDrop, s_DicDrop, SceneObject*)

class UIEventListener : public StreamDataBehaviour {
 public:
  // The object's listener; one is added when it has none.
  static UIEventListener& Get(SceneObject& object);

  std::string parameter;  // the scripts' to use
  // What is being clicked. Who hears of it first may disable it, like a pager its button at the last page.
  static inline const SceneObject* clicked = nullptr;

  // For each event: a handler is added once; removing none removes all; Call... runs them for any object, whatever the
  // collider says. What a handler changes counts from the next event, and what it throws ends this one.
#define EVENT(name, ids, ...)                                                                          \
  void Regist##name(const UI::Handler<__VA_ARGS__>& handler) { registHandler(m_lists.name, handler); } \
  void Remove##name(const UI::Handler<__VA_ARGS__>& handler) { removeHandler(m_lists.name, handler); } \
  void Call##name(SceneObject* go __VA_OPT__(, __VA_ARGS__ value)) {                                   \
    if (!m_lists.name.empty()) m_lists.name(go __VA_OPT__(, value), raiseUserId(ids, go));             \
  }
  CLIENT_UI_EVENTS(EVENT)
#undef EVENT
  void RegistonClick(const UI::VoidDelegate& handler) { registHandler(m_lists.onClick, handler); }
  void RemoveonClick(const UI::VoidDelegate& handler) { removeHandler(m_lists.onClick, handler); }
  void CallonClick(SceneObject* go);  // and reports it to the scripts

  // Each click is reported to the scripts under this callback id, with the two others; 0 ends that.
  void SetLuaClick(int32_t fatherId, int32_t componentId, int32_t callbackId);
  // Drops all handlers; the scripts' click stays.
  void Clear() { m_lists = {}; }

  // The messages of UICamera. Calling one is as good as the player's doing.
  void OnSubmit();
  void OnClick();  // the handlers before the click, of the click, after the click
  void OnDoubleClick();
  void OnHover(bool isOver);
  void OnPress(bool isPressed);
  void OnSelect(bool selected);
  void OnScroll(float delta);
  void OnDragStart();
  void OnDrag(Vec2 delta);
  void OnDragOver();
  void OnDragOut();
  void OnDragEnd();
  void OnDrop(SceneObject* go);
  void OnKey(Key key);
  void OnTooltip(bool show);
  bool isColliderEnabled() const;

  static void describe(ClassOf<UIEventListener>& c);

 private:
  struct Lists {
    UI::Handlers<> onClick;
#define EVENT(name, ids, ...) UI::Handlers<__VA_ARGS__> name;
    CLIENT_UI_EVENTS(EVENT)
#undef EVENT
  } m_lists;
  std::shared_ptr<VoidDelegateVo> _luaClickVo;
};

}  // namespace client
