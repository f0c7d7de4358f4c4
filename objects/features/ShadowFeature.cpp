/*
 * Decides whether a display has a shadow and of which kind: its shape, switched on through
 * option(), or a blob from UIObjectFactory. Changes of the settings run _ReapplySetting, which
 * works out the state, takes off the present shadow and puts up the new one; before
 * OnDisplayBaseInited it does nothing. m_fakeShadowID holds the blob's id, 0 for none.
 */
#include "objects/features/ShadowFeature.h"

#include "components/GameObjectOption.h"
#include "core/config/EngineQualitySet.h"
#include "objects/ObjectSingleton.h"
#include "objects/UIObjectFactory.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/tables/DISPLAYCONFIG.h"

namespace client {

ShadowFeature::ShadowFeature(DisplayObjectVx& display) : Feature(display), m_fakeShadowSize(m_display->_fShadowSize) {}

void ShadowFeature::Enable(bool softShadow) {
  m_switchedOff = false;
  if (!m_display->_bNeedShadow) return;
  m_enable = true;
  m_softShadow = softShadow;
  _ReapplySetting();
}

void ShadowFeature::Disable() {
  removeShadow();
  m_enable = false;
  m_switchedOff = true;
}

void ShadowFeature::ForceSetShadowModel(int32_t state) {
  m_shadowModel = state;
  _ReapplySetting();
}

void ShadowFeature::SetShadowHeight(float height) {
  if (!m_enable || !m_softShadow) return;
  m_customHeight = true;
  m_heightWorld = m_disyplayobject.visibility().worldType();
  m_shadowHeight = height;
  _ReapplySetting();
}

Vec4 ShadowFeature::GetShadowDirectionAndHeight() const {
  const Vec4 direction = s_panelShadowDirection.val;
  return {Vec3(direction), m_customHeight ? m_shadowHeight : direction.w};
}

void ShadowFeature::_UpdateShadowState() {
  if (!m_display->_bNeedShadow) {
    m_enable = false;
    return;
  }
  const bool onMap = m_disyplayobject.visibility().worldType() == eWorldType::eTrueWorld;
  m_enable = !m_switchedOff && (!onMap || s_allowCreateTrueworldShadow);
  m_softShadow = !onMap || EngineQualitySet::QLevel() > 1;
  if (onMap && m_heightWorld != eWorldType::eTrueWorld) m_customHeight = false;  // it has left that floor
  // On the true world at quality level 1 the line above gives a blob; a forced kPanel (1) turns
  // that into the shape, kFake (2) keeps the blob, and 0 leaves the choice to the level. A
  // shielded display that leaves a blob counts as kFake, whatever was forced.
  const int32_t model = leavesBlob() ? kFake : m_shadowModel;
  if (model == kPanel || model == kFake) m_softShadow = model == kPanel;
}

void ShadowFeature::_ReapplySetting() {
  if (!m_inited || !option()) return;
  _UpdateShadowState();
  // Comes before the check of m_enable, so that a shadow which is no longer allowed goes as well,
  // and a change of kind doesn't leave both.
  removeShadow();
  if (!m_enable) return;
  if (m_softShadow) option()->SetOpenShadow(GetShadowDirectionAndHeight());
  PlaceBlob();
}

bool ShadowFeature::leavesBlob() const { return m_object->IsShield() && ObjectSingleton::sForceShowShadowWhenShield; }

// Holds x and z on the map, then the size twice. PlaceBlob reads the third value and takes 0 or
// less as nothing to show.
Vec4 ShadowFeature::blob() const {
  const bool shielded = m_object->IsShield() && !leavesBlob();
  if (!m_object->IsShow() || m_object->IsCarrierHidden() || m_object->IsCategoryHidden() || shielded) return {};
  if (!m_object->GetObject()->activeInHierarchy()) return {};  // its anchor may be hidden
  const Vec3 place = m_object->GetMapPos();
  return {place.x, place.z, m_fakeShadowSize, m_fakeShadowSize};
}

void ShadowFeature::PlaceBlob() {
  UIObjectFactory* blobs = UIObjectFactory::Inst();
  if (!blobs || !m_inited || !option() || !m_enable || m_softShadow) return;
  const Vec4 place = blob();
  // A shielded figure that has a blob asks for room for 0 more, one without asks for 1; figures
  // that aren't shielded don't ask.
  const bool givesWay = m_object->IsShield() && !blobs->HasRoomForShadows(m_fakeShadowID ? 0 : 1);
  if (place.z <= 0 || givesWay)
    removeBlob();
  else if (m_fakeShadowID)
    blobs->SetVertex(m_fakeShadowID, place);
  else
    m_fakeShadowID = blobs->CreateShadow(place);
}

void ShadowFeature::removeShadow() {
  if (option()) option()->SetCloseShadow();
  removeBlob();
}

void ShadowFeature::removeBlob() {
  if (m_fakeShadowID && UIObjectFactory::Inst()) UIObjectFactory::Inst()->RemoveObject(m_fakeShadowID);
  m_fakeShadowID = 0;
}

void ShadowFeature::OnDisplayBaseInited() {
  m_inited = true;
  if (option()) option()->_bCreateShadow = m_display->_bNeedShadow;
  _ReapplySetting();
}

bool ShadowFeature::ResetFeatureBegin(int32_t uDisplayID) {
  removeShadow();
  m_inited = false;
  return true;
}

void ShadowFeature::ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) {
  Feature::ResetFeatureEnd(object, row);
  m_fakeShadowSize = row->_fShadowSize;
}

void ShadowFeature::Destroy() {
  // Needs option() to close the shadow, so it runs before the base clears m_object.
  Disable();
  Feature::Destroy();
}

void ShadowFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  // The blob's id isn't copied, or both features would move and remove the same blob.
  if (auto* copy = dynamic_cast<ShadowFeature*>(other)) {
    copy->m_enable = m_enable;
    copy->m_fakeShadowSize = m_fakeShadowSize;
  }
}

}  // namespace client
