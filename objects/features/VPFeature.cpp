/*
 * Puts free nodes in the place of some of a model's bones. Reset makes the nodes from the table's
 * row and records the bones they replace, LateUpdate moves them after the figure, and Release
 * gives the bones back and destroys the nodes. Release has to run while m_object is still the
 * object whose bones were taken.
 */
#include "objects/features/VPFeature.h"

#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/tables/DISPLAYCONFIG.h"
#include "objects/tables/VirtualPointCsv.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

bool VPFeature::HasPoints(int32_t displayId) {
  const auto row = VirtualPointCsv::Table()->GetVirtualPoint(displayId);
  return row && row->GetValidCount() > 0;
}

void VPFeature::Reset() {
  // Without this a second Reset would record the old nodes as the bones to give back.
  Release();
  const auto row = VirtualPointCsv::Table()->GetVirtualPoint(m_disyplayobject.GetDisplayID());
  if (!row || !m_object) return;
  _bShow = m_object->IsNeedShow();
  for (int32_t slot = 0; slot < VIRTUALPOINT::kSlots; ++slot) {
    const eBoneName bone = VIRTUALPOINT::Index2BoneName(slot);
    if (!row->IsValid(bone)) continue;
    const Vec3 offset = row->GetOriginPosition(bone);
    SceneObject* node = SceneObject::make(std::string(BoneName::GetBoneName(bone)));
    node->transform().setPosition(offset);
    node->transform().setEuler(row->GetOriginEuler(bone));
    m_points.push_back(
        {bone, node, m_object->GetBone(bone), offset, row->IsPositionEnabled(bone), row->IsRotationEnabled(bone)});
    m_object->SetBone(bone, node);
  }
}

void VPFeature::Release() {
  for (const Point& point : std::exchange(m_points, {})) {
    if (m_object) m_object->SetBone(point.bone, point.replaced.get());
    destroyNow(point.node);
  }
}

void VPFeature::LateUpdate() {
  if (!_bShow || !m_object) return;
  const Transform& figure = m_object->GetObject()->transform();
  const Vec3 position = figure.position();
  const Quat turn = m_object->GetMapTurn();
  // The offsets are those of a figure as large as its row says.
  const float size = m_display->_fSize != 0 ? m_display->_fSize : 1;
  // At scale 1, a logic size of 3 and a row size of 2 turn an offset of 1 into 1 * 3 / 2 = 1.5. A
  // row size of 0 counts as 1.
  const Vec3 growth = m_object->GetScale() * m_object->GetLogicSize() / size;
  for (const Point& point : m_points) {
    if (!point.node) continue;
    const Vec3 offset = point.offset * growth;
    // Either way the node moves along with the figure; the flag decides only whether its offset
    // swings round as the figure turns.
    point.node->transform().setPosition(position + (point.followsPosition ? turn * offset : offset));
    if (point.followsRotation) point.node->transform().setRotation(turn);
  }
}

bool VPFeature::ResetFeatureBegin(int32_t uDisplayID) {
  Release();
  return true;
}

void VPFeature::Destroy() {
  Release();
  Feature::Destroy();
}

}  // namespace client
