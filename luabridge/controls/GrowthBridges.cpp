// The scripts' growing bars and named animations.
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "ui/controls/MyUIIrregularSlider.h"
#include "ui/tweens/MyUIAnimationGroup.h"

namespace client {
namespace {

struct MyUISliderBridge {};
void describe(LuaClass<MyUISliderBridge>& c) {
  using S = MyUISlider;
  c.name("luaBridge.UIBridge.MyUISliderBridge");
  Widgets<S> w(c);
  // Script names put Do before F_ here, while the irregular slider below binds F_SetValue and
  // F_SetValueEx without it.
  w.fn("DoF_SetValueEx", &S::F_SetValueEx).fn("DoF_SetValue", &S::F_SetValue).fn("ClearData", &S::ClearData);
  w.fn("DoF_SetFullVal", &S::F_SetFullVal).fn("DoF_ClearInfo", &S::F_ClearInfo).fn("GetFillVal", &S::GetFillVal);
  w.rw("GetMaxVal", "SetMaxVal", &S::m_MaxVal).rw("GetW1", "SetW1", &S::m_W1);
  w.rw("GetDir", "SetDir", &S::m_Dir).rw("GetGrowTime", "SetGrowTime", &S::m_GrowTime);
  w.rw("GetIsAutoClear", "SetIsAutoClear", &S::isAutoClear).rw("GetProgressType", "SetProgressType", &S::progressType);
  w.rw("GetDecimalDigits", "SetDecimalDigits", &S::decimalDigits);

  w.fn("GetImgBaseWidth", &S::V_ImgBaseWidth).fn("GetFgSize", &S::GetFgSize).fn("GetBgSize", &S::GetBgSize);
  // Hands back the width it was given, not what the slider made of it: passing 200 returns 200.
  c.fn("SetImgBaseWidth", [](Ui<S> slider, int32_t width) {
    slider->setV_ImgBaseWidth(width);
    return width;
  });
  c.fn("SetFgSize", [](Ui<S> slider, float x, float y) { slider->SetFgSize({x, y}); });
  c.fn("SetBgSize", [](Ui<S> slider, float x, float y) { slider->SetBgSize({x, y}); });
}

struct MyUIIrregularSliderBridge {};
void describe(LuaClass<MyUIIrregularSliderBridge>& c) {
  using S = MyUIIrregularSlider;
  c.name("luaBridge.UIBridge.MyUIIrregularSliderBridge");
  Widgets<S> w(c);
  w.fn("SetStageNum", &S::SetStageNum).fn("F_SetValueEx", &S::F_SetValueEx).fn("F_SetValue", &S::F_SetValue);
  // Written by hand because rw would bind a setter as well; this bridge offers the field for
  // reading.
  c.fn("GetCurValue", [](Ui<S> slider) { return slider->m_CurVal; });
}

// Takes twelve values from the script: the two numbers that name the group, four strings, four
// numbers and two flags. With Guard::Both the call returns quietly when the interface is gone or
// the part is missing or of another class, so the body runs with a group.
void setScaleData(Ui<MyUIAnimationGroup, Guard::Both> group, std::string_view animationName, std::string_view clipName,
                  std::string_view path, std::string_view propertyName, float valFrom, float valTo, float timeScale,
                  float speedScale, bool isFixTime, bool isFixSpeed) {
  MyUIAnimationItemScaleData data;
  // The script gives both scales before both flags, the data pairs each flag with its scale: 0, 1,
  // 2, 0.5, true, false sets valFrom 0, valTo 1, isFixTime true with timeScale 2, and isFixSpeed
  // false with speedScale 0.5.
  data.valFrom = valFrom, data.valTo = valTo;
  data.isFixTime = isFixTime, data.timeScale = timeScale;
  data.isFixSpeed = isFixSpeed, data.speedScale = speedScale;
  group->SetUIAnimScaleData(animationName, clipName, path, propertyName, data);
}

struct MyUIAnimationGroupBridge {};
void describe(LuaClass<MyUIAnimationGroupBridge>& c) {
  c.name("luaBridge.UIBridge.MyUIAnimationGroupBridge").fn("SetUIAnimScaleData", &setScaleData);
  // The same guard as in setScaleData, so a script can prepare and play an animation of a view
  // that is gone without an error.
  Widgets<MyUIAnimationGroup>(c).fn("PlayUIAnim", &MyUIAnimationGroup::PlayUIAnim, Guard::Both);
}

}  // namespace

void bindGrowthBridges(LuaState& lua) {
  bindLua<MyUISliderBridge>(lua);
  bindLua<MyUIIrregularSliderBridge>(lua);
  bindLua<MyUIAnimationGroupBridge>(lua);
}

}  // namespace client
