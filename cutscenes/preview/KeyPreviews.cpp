/*
 * Works out what a role does and wears at any time from its animation and equipment keys.
 * AnalyseKeyData() turns the keys into a list of complete states, and must run again when the keys
 * or the display change. MainpulateKey() then counts the keys that have come with FindKeyTimeLoc()
 * and shows the state that count leads to. As the states are complete, time may jump forwards or
 * backwards without replaying the keys between.
 */
#include "cutscenes/preview/KeyPreviews.h"

#include "cutscenes/keys/FigureKeys.h"
#include "cutscenes/preview/ItemPreviews.h"
#include "objects/animation/AnimationObject.h"
#include "objects/displays/DisplayObjectVx.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

namespace {

void freeze(DisplayObjectVx& display, int32_t anim, float seconds) {
  constexpr float kLead = 0.2f;  // a key's own time shows its animation under way, as it is after a fade
  AnimationObject* animated = display.GetAnimationObject();
  const float length = animated && anim > 0 ? animated->GetAnimationClipLifeByAnimID(anim) : 0;
  if (length <= 0) return;
  // With a clip of 2 seconds, 0.5 seconds after the key gives 0.7 / 2 = 0.35. After 2.5 seconds it
  // is 1.35: a loop shows 0.35 again, other clips stay at their end.
  const float share = (seconds + kLead) / length;
  display.animation().SetAnimPercentByAnimId(anim,
                                             AnimationCsv::IsLoop(anim) ? std::fmod(share, 1.f) : std::min(share, 1.f));
}

}  // namespace

// A key at exactly t counts as come: for times 1, 2, 4 and t = 2 the result is 2. The key in force
// is therefore at the result minus one, and 0 means that none has come.
size_t KeyPreview::FindKeyTimeLoc(std::span<const float> times, float t) {
  return size_t(std::ranges::upper_bound(times, t) - times.begin());
}

// Animations

AnimKeyPreview::AnimKeyPreview(BaseItemPreview& item)
    : KeyPreview(item, eCutScenePreviewKeyType::eAnimKeyPreview), m_mount(item.csData().WorldType()) {}

void AnimKeyPreview::AnalyseKeyData() {
  animKeyTime.clear();
  animKeyData.clear();
  isPlayingDefault = false;
  for (auto* key = m_item.itemData().First<CutSceneAnimKey>(eCutSceneKeyType::eAnim); key; key = NextOf(*key)) {
    // A copy, so that filling the gaps leaves the editor's record as it is. The key before is
    // already filled, so values carry on over several keys: mAnim 5, 0, 0 becomes 5, 5, 5. A key
    // with neither mHouseID nor mHouseAnim inherits neither.
    CutSceneAnimKey whole = *key;
    if (!animKeyData.empty()) {
      const CutSceneAnimKey& before = animKeyData.back();
      if (whole.mAnim <= 0) whole.mAnim = before.mAnim;
      if (whole.mHouseID == 0 && whole.mHouseAnim != 0) whole.mHouseID = before.mHouseID;
      if (whole.mHouseID != 0 && whole.mHouseAnim == 0) whole.mHouseAnim = before.mHouseAnim;
    }
    animKeyTime.push_back(key->mKeyTime);
    animKeyData.push_back(std::move(whole));
  }
}

void AnimKeyPreview::MainpulateKey(float currentTime) {
  DisplayObjectVx* display = m_item.DisplayObj();
  if (!display || !display->node()) return;
  const size_t passed = FindKeyTimeLoc(animKeyTime, currentTime);
  if (passed == 0) {
    // Before the first key, animation 0 runs freely instead of being held. It is started once, not
    // on each call; the flag is cleared when a key takes over or the keys are analysed again.
    if (!std::exchange(isPlayingDefault, true)) display->animation().RePlayAnim(0);
    return m_mount.UnRide();
  }
  isPlayingDefault = false;
  const CutSceneAnimKey& key = animKeyData[passed - 1];
  const float since = currentTime - key.mKeyTime;
  // With a key at 10 and an mPlayLength of 3, the role is off its mount from 13 on and keeps the
  // pose it had at 3 seconds into the key.
  const bool gotOff = key.mHouseID != 0 && key.mPlayLength > 0 && since >= key.mPlayLength;
  freeze(*display, key.mAnim, gotOff ? key.mPlayLength : since);
  gotOff ? m_mount.UnRide() : m_mount.CheckHouse(key);
  m_mount.Follow(*display);
  if (DisplayObjectVx* mount = m_mount.HouseDisplay()) freeze(*mount, m_mount.HouseAnim(), since);
}

void AnimKeyPreview::SetHorseActive(bool isActive) const {
  if (DisplayObjectVx* mount = m_mount.HouseDisplay()) mount->visibility().SetShow(isActive);
}

// Equipment

void EquipKeyPreview::Section::apply(const CutSceneEquipKeyData& entry) {
  using enum eCutSceneEquipType;
  // For a bone below ePart_body the subtraction wraps round to a huge number that matches no part.
  // ePart_end stands for all parts at once, and an empty name sets a part to 0.
  const auto bone = size_t(entry.mBoneName), part = bone - eBoneName::ePart_body;
  if (entry.mType == eChangePart)
    for (size_t i = 0; i < changePartID.size(); ++i)
      if (i == part || bone == eBoneName::ePart_end) changePartID[i] = entry.mName.empty() ? 0 : entry.mID;
  if (bone >= attachResID.size() || entry.mID == 0) return;
  // Attaching also removes the id first, so a bone never lists it twice through these entries. A
  // display is different: the first one stays until it is detached, so attaching 7 and then 8
  // leaves 7.
  if (entry.mType == eAttachRes || entry.mType == eDetachRes) std::erase(attachResID[bone], entry.mID);
  if (entry.mType == eAttachRes) attachResID[bone].push_back(entry.mID);
  if (entry.mType == eAttachDisplay && attachDisID[bone] == 0) attachDisID[bone] = entry.mID;
  if (entry.mType == eDetachDisplay) attachDisID[bone] = 0;
}

void EquipKeyPreview::AnalyseKeyData() {
  DisplayObjectVx* display = m_item.DisplayObj();
  if (!display) return;
  // Puts the display back into its first state while the old sections still tell how. What is read
  // below is then its initial equipment, which matches preTimePos being 0 again.
  if (!m_sections.empty()) show(*display, 0);
  DestroyData();
  Section worn;
  worn.attachResID.resize(eBoneName::ePart_end);
  display->equipment().GetInitialEquip(&worn.changePartID, &worn.attachResID, &worn.attachDisID);
  // The state before any key comes first, so there is one section more than there are key times,
  // and the count from FindKeyTimeLoc() serves directly as index.
  m_sections.push_back(worn);
  for (auto* key = m_item.itemData().First<CutSceneEquipKey>(eCutSceneKeyType::eEquip); key; key = NextOf(*key)) {
    for (const CutSceneEquipKeyData& entry : key->mEquipKeyDatas) worn.apply(entry);
    subSection.push_back(key->mKeyTime);
    m_sections.push_back(worn);
  }
}

void EquipKeyPreview::MainpulateKey(float currentTime) {
  DisplayObjectVx* display = m_item.DisplayObj();
  if (display && !m_sections.empty()) show(*display, FindKeyTimeLoc(subSection, currentTime));
}

void EquipKeyPreview::show(DisplayObjectVx& display, size_t section) {
  if (section == preTimePos) return;
  // Only the differences between the shown section and the wanted one are applied, which works in
  // both directions. The sections are copies grown from the first one, so their lists agree in
  // length.
  const Section &from = m_sections[std::exchange(preTimePos, section)], &to = m_sections[section];
  const eWorldType world = m_item.csData().WorldType();
  for (size_t i = 0; i < to.attachResID.size(); ++i) {
    const auto bone = eBoneName(i);
    for (const int32_t id : from.attachResID[i])
      if (!std::ranges::count(to.attachResID[i], id)) display.attachments().DetachObject_Engine(bone, id, false);
    for (const int32_t id : to.attachResID[i])
      if (!std::ranges::count(from.attachResID[i], id)) EquipKeyCallBack::Attach(display, bone, id, false, world);
    if (from.attachDisID[i] == to.attachDisID[i]) continue;
    if (from.attachDisID[i] != 0) display.attachments().DetachObject_Engine(bone, from.attachDisID[i], true);
    if (to.attachDisID[i] != 0) EquipKeyCallBack::Attach(display, bone, to.attachDisID[i], true, world);
  }
  for (size_t i = 0; i < to.changePartID.size(); ++i)
    if (from.changePartID[i] != to.changePartID[i])
      display.equipment().ChangeEquipment_Engine(to.changePartID[i], eBoneName(eBoneName::ePart_body + i), false);
}

void EquipKeyPreview::DestroyData() {
  // Only forgets the sections and takes nothing off the display; AnalyseKeyData() therefore calls
  // show() for section 0 beforehand.
  subSection.clear();
  m_sections.clear();
  preTimePos = 0;
}

}  // namespace client
