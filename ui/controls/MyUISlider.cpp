/*
 * Shows a value against a maximum as a bar, at once or with growth, along with a label, a cursor
 * and an effect that follow its end. F_SetValue computes the target width, and change picks the
 * movement from the direction setting and from how value and maximum differ from the last ones.
 * Unlike the bar, the current values and the label take the new state before the growth, and the
 * later steps of a growth read their target from there. Sprites of the filled kind grow by fill
 * amount, the others by width.
 */
#include "ui/controls/MyUISlider.h"

#include "app/util/CommonUtil.h"
#include "core/Classes.h"
#include "core/GF.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {

namespace {

Vec2 sizeOf(const UISprite& sprite) { return {sprite.width(), sprite.height()}; }

// Fractions are cut off, not rounded.
void resize(UISprite& sprite, Vec2 size) {
  sprite.setWidth(platform::truncate(size.x));
  sprite.setHeight(platform::truncate(size.y));
}

}  // namespace

void MyUISlider::describe(ClassOf<MyUISlider>& c) {
  using S = MyUISlider;
  c.name("PlumeExtend.List.MyUISlider").base<StreamDataBehaviour>();
  c.open("m_FG", &S::m_FG).open("m_BG", &S::m_BG).open("m_Dir", &S::m_Dir).open("m_GrowTime", &S::m_GrowTime);
  c.open("m_lblText", &S::m_lblText).open("progressType", &S::progressType).open("decimalDigits", &S::decimalDigits);
  c.open("cursor", &S::cursor).open("cursor_offset", &S::cursor_offset).open("effectTrans", &S::effectTrans);
  c.open("isAutoClear", &S::isAutoClear).save("m_ImgBaseWidth", &S::m_ImgBaseWidth);
  c.open("V_ImgBaseWidth", &MyUISlider::V_ImgBaseWidth, &MyUISlider::setV_ImgBaseWidth);
  openMember<&S::progressType>(c, "ProgressType");
  openMember<&S::decimalDigits>(c, "DecimalDigits");
  openMember<&S::m_MaxVal>(c, "MaxVal");
  openMember<&S::m_GrowTime>(c, "v_GrowTime");
  FOR_SCRIPTS(m_CurVal, m_MaxVal, m_W1, F_SetValueEx, F_SetValue, F_SetFullVal, F_ClearInfo, ClearData, GetFillVal,
              GetFgSize, SetFgSize, GetBgSize, SetBgSize);
  copiesKnow(c, &S::effectTransStartX);
}

// --- Sizes

bool MyUISlider::isFilled() const { return m_FG && BarGrowth::isFilled(*m_FG); }
float MyUISlider::GetFillVal() const { return isFilled() ? m_FG->fillAmount() : 1; }

int32_t MyUISlider::V_ImgBaseWidth() {
  // The width is read afresh each time and not stored, so m_ImgBaseWidth stays 0 for such a bar
  // unless it is set.
  if (isFilled() && m_ImgBaseWidth == 0) return m_FG->width();  // which its anchors may still change
  return BarGrowth::fullWidthOf(m_FG.get(), m_ImgBaseWidth);
}

void MyUISlider::setV_ImgBaseWidth(int32_t width) {
  m_ImgBaseWidth = width;
  F_SetValueEx(m_CurVal, m_MaxVal);
  // F_SetValueEx redraws the bar but leaves m_W1 alone; this call computes it for the new width.
  F_SetValue(m_CurVal, m_MaxVal);  // for m_W1
}

// The four size methods need their sprite to be assigned.
Vec2 MyUISlider::GetFgSize() const { return sizeOf(*m_FG); }
void MyUISlider::SetFgSize(Vec2 size) { resize(*m_FG, size); }
Vec2 MyUISlider::GetBgSize() const { return sizeOf(*m_BG); }
void MyUISlider::SetBgSize(Vec2 size) { resize(*m_BG, size); }

// --- Values

void MyUISlider::F_SetValueEx(double val, double maxVal) {
  if (!m_FG) return;
  m_growth.stop();
  BarGrowth::show(*m_FG, BarGrowth::shareOf(val, maxVal), V_ImgBaseWidth());
  commit(val, maxVal);
  followWithMarkers();
}

void MyUISlider::F_SetValue(double val, double maxVal) {
  if (!m_FG) return;
  const int32_t now = GF::MTimer();
  // A call within m_GrowTime of the last one first jumps to the end of the earlier growth, as its
  // target is already committed. The new growth starts there.
  if (m_GrowTime * 1000 > float(now - std::exchange(tweenBeginTime, now))) F_SetValueEx(m_CurVal, m_MaxVal);
  // With a full width of 200, 30 of 120 gives 50. Without a positive maximum, any positive value
  // counts as full. A value above the maximum gives more than the full width, so the growths cap
  // it.
  m_W1 = platform::truncate(maxVal > 0 ? V_ImgBaseWidth() * val / maxVal : val > 0 ? V_ImgBaseWidth() : 0);
  // Repeating the same values starts nothing new. A maximum of 0 is left out of this test, so the
  // first values are always shown.
  if (m_MaxVal != 0 && maxVal == m_MaxVal && val == m_CurVal) return;
  m_growth.stop();
  change(val, maxVal);
  followWithMarkers();
}

// Expects m_W1 to be computed for the new values already.
void MyUISlider::change(double val, double maxVal) {
  using enum eUISlideGrowDir;
  if (m_MaxVal == 0 || m_Dir == None) return F_SetValueEx(val, maxVal);
  const double share = std::min(BarGrowth::shareOf(val, maxVal), 1.0);
  // These comparisons need the old values and must stand before commit, which replaces them.
  const bool gains = val > m_CurVal, levelsUp = m_Dir == Forward && maxVal > m_MaxVal;
  const bool shortens = isFilled() ? float(share) < m_FG->fillAmount() : m_W1 < m_FG->width();
  commit(val, maxVal);
  // The order decides. In Forward a raised maximum wins over everything: 90 of 100 to 20 of 150
  // fills the bar, then starts over from empty. A bar that would get shorter jumps in Forward, and
  // in Both only if the value rose, as from 50 of 100 to 60 of 200; a fallen value in Both shrinks
  // with growth.
  if (levelsUp)
    levelUp();
  else if (m_Dir == Negative && share < 0)
    m_FG->object().setActive(false);
  else if (m_Dir == Forward && (isFilled() ? share <= 0 : m_W1 <= 0))
    BarGrowth::show(*m_FG, 0, 0);
  else if (shortens && (m_Dir == Forward || (m_Dir == Both && gains)))
    BarGrowth::show(*m_FG, share, V_ImgBaseWidth());
  else
    grow(share);
}

void MyUISlider::grow(double share) {
  m_FG->object().setActive(true);
  if (isFilled())
    m_growth.growFill(*m_FG, float(share), float(share), m_GrowTime, bind<&MyUISlider::placeMarkers>(this));
  else
    m_growth.growWidth(*m_FG, std::min(m_W1, V_ImgBaseWidth()), m_GrowTime, bind<&MyUISlider::AnimEnd>(this));
}

// Takes half the time and leaves the other half to refill, so both together last m_GrowTime.
void MyUISlider::levelUp() {
  m_FG->object().setActive(true);
  if (isFilled())
    m_growth.growFill(*m_FG, 1, 1 - m_FG->fillAmount(), m_GrowTime / 2, bind<&MyUISlider::refill>(this));
  else
    m_growth.growWidth(*m_FG, V_ImgBaseWidth(), m_GrowTime / 2, bind<&MyUISlider::refill>(this));
}

void MyUISlider::refill() {
  const float share = float(BarGrowth::shareOf(m_CurVal, m_MaxVal));
  if (share <= 0) return BarGrowth::show(*m_FG, 0, 0);
  if (isFilled()) {
    // The new level starts from empty, not from the full bar that levelUp left.
    m_FG->setFillAmount(0);
    m_growth.growFill(*m_FG, share, share, m_GrowTime / 2, bind<&MyUISlider::placeMarkers>(this));
  } else {
    m_FG->setWidth(0);
    m_growth.growWidth(*m_FG, std::min(m_W1, V_ImgBaseWidth()), m_GrowTime / 2, bind<&MyUISlider::AnimEnd>(this));
  }
}

void MyUISlider::AnimEnd() {
  // Only growth by width ends here, so isAutoClear has no effect on a filled bar.
  const bool isCleared = isAutoClear && m_FG->width() == m_ImgBaseWidth;
  if (isCleared || BarGrowth::shareOf(m_CurVal, m_MaxVal) <= 0)
    BarGrowth::show(*m_FG, 0, 0);  // no widget is narrower than 2
  placeMarkers();
}

// Changes the look alone: the current values, the label and the markers stay as they were.
void MyUISlider::F_SetFullVal() {
  if (!m_FG) return;
  m_growth.stop();
  m_FG->setWidth(V_ImgBaseWidth());
  m_FG->object().setActive(true);
}

void MyUISlider::F_ClearInfo() {
  // Without a maximum the next F_SetValue shows its values at once instead of growing from the old
  // ones.
  m_MaxVal = 0;
  if (m_FG) m_FG->object().setActive(false);
}

void MyUISlider::ClearData() {
  if (isFilled()) m_growth.stop();
  m_markerSteps.stop();
}

// --- Label, cursor and effect

void MyUISlider::commit(double val, double maxVal) {
  m_CurVal = val;
  m_MaxVal = maxVal;
  const auto shortForm = [](double number) { return CommonUtil::GetRuleDecimalVal(number, 1, true); };
  if (m_lblText && progressType == eUISlideShowType::Data) m_lblText->setText(shortForm(val) + "/" + shortForm(maxVal));
  if (m_lblText && progressType == eUISlideShowType::Percentage)
    m_lblText->setText(BarGrowth::percentText(val, maxVal, decimalDigits));
}

void MyUISlider::placeMarkers() {
  if (!m_FG) return;
  if (cursor)
    cursor->transform().setLocalPosition(m_FG->transform().localPosition() + Vec3(m_FG->width() + cursor_offset, 0, 0));
  if (!effectTrans) return;
  Vec3 place = effectTrans->localPosition();
  // The first x is kept as the base, or each call would add the length to the place reached
  // before. From 10, a fill of 0.25 of 200 puts the effect at 60.
  if (!effectTransStartX) effectTransStartX = place.x;
  place.x = *effectTransStartX + (isFilled() ? m_FG->fillAmount() * float(V_ImgBaseWidth()) : float(m_FG->width()));
  effectTrans->setLocalPosition(place);
}

void MyUISlider::followWithMarkers() {
  placeMarkers();
  // The markers are placed again until the growth is over and m_GrowTime has passed. Both are
  // required, so a growth that takes longer is still followed to its end.
  if (effectTrans || cursor)
    m_markerSteps.start([this, end = unscaledTime() + m_GrowTime] {
      placeMarkers();
      if (!m_growth.isUnderWay() && unscaledTime() > end) m_markerSteps.stop();
    });
}

}  // namespace client
