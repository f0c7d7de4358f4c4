/*
 * Shows a cut at a chosen moment, with buttons on the screen that move the time. Open only starts
 * the loading and makes an object that outlasts scene changes; onUpdate waits for the file, calls
 * begin once it is there, and from then on shows m_time in each frame. Seek and the buttons just
 * change m_time. begin notes the state of the game and the cameras before the preview changes
 * them, and onDestroyed puts it back.
 */
#include "cutscenes/preview/CutSceneViewer.h"

#include "core/LDebug.h"
#include "cutscenes/CutScenesResource.h"
#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/preview/ItemPreviews.h"
#include "objects/ObjectSingleton.h"
#include "platform/base/number.h"
#include "platform/registry/registry.h"
#include "platform/startui/debug_gui.h"
#include "render/CameraWorld.h"
#include "resources/ResourceSingleton.h"

namespace client {

bool CutSceneViewer::Open(const std::string& cutName) {
  // The old viewer is closed even if this call then fails. A result of true means that a viewer
  // exists, not that the cut has loaded.
  Close();
  if (CutScenesSingleton::Inst()->IsBusy()) return LDebug::Error("no preview while a cutscene plays: ", cutName), false;
  const int32_t id = CutSceneStore::IdOf(cutName);
  const ResourcePtr file = id != 0 ? ResourceSingleton::Inst()->LoadResourceByID(id, {}, 2) : nullptr;
  if (!file) return false;
  SceneObject& object = *SceneObject::make("CutSceneViewer");
  object.keepAcrossScenes();
  s_open = &object.add<CutSceneViewer>();
  s_open->m_file = file;
  return true;
}

void CutSceneViewer::Seek(float seconds) {
  if (s_open) s_open->m_time = seconds;
}

void CutSceneViewer::Close() {
  if (s_open) destroyNow(&s_open->object());
}

void CutSceneViewer::begin() {
  const auto* file = dynamic_cast<CutScenesResource*>(m_file.get());
  // A file of another class or without data ends the viewer; m_preview stays null, so onUpdate
  // goes no further.
  if (!file || !file->Data()) return destroy(&object());
  // Modify works on the clone, so that the loaded data keeps its values.
  const std::shared_ptr<CutSceneData> data = file->Data()->Clone();
  if (data->mbUseInnerCtrlData && data->mInnerCtrlData) data->Modify(*data->mInnerCtrlData);

  m_game.emplace();
  ObjectSingleton::Inst()->picking().Suspend(true);
  // The depths have to be noted before the preview takes the cameras over.
  for (Camera* camera : Camera::all()) m_cameras.emplace_back(camera, camera->depth);
  Camera* own = CutSceneStage::WorldOf(*data).GetCamera();
  if (!data->mbTrueWorld) m_game->KeepOwnCamera(*own);
  m_cameras.emplace_back(own, own->depth);

  m_preview = std::make_unique<CutScenePreview>(data);
  m_preview->InitCSPreview();
  m_preview->InitEntityForPreview();
  placeItems();
}

void CutSceneViewer::placeItems() const {
  using enum eCutSceneKeyType;
  // Two rounds, because looking at a role needs that role's place: the positions are set before
  // the turns.
  const auto& items = m_preview->ItemPreviews();
  for (const auto& item : items) {
    const auto* clip = item->itemData().First<CutSceneCamAnimClipKey>(eCamClip);
    if (item->InnerObj() && item->itemData().ContainKey(ePosition)) {
      item->InnerObj()->transform().setPosition(item->itemData().GetInitialPos());
    } else if (item->InnerObj() && clip) {
      item->InnerObj()->transform().setPosition(clip->mBeginPos);
      item->InnerObj()->transform().setEuler(clip->mBeginAngle);
    }
  }
  for (const auto& item : items) {
    const auto* turn = item->itemData().First<CutSceneRotateKey>(eRotation);
    if (!item->InnerObj() || !turn) continue;
    Transform& own = item->InnerObj()->transform();
    const auto* way = item->itemData().First<CutScenePositionKey>(ePosition);
    if (turn->mDirType == eCutSceneDirectionType::eEulerKey) {
      own.setEuler(turn->mEuler);
    } else if (turn->mDirType == eCutSceneDirectionType::eTargetObject) {
      if (const SceneObject* role = m_preview->mRoleManager.GetRoleGameObject(turn->mLookRoleID))
        own.lookAt(role->transform().position() + turn->mLookRoleOffset);
    } else if (way && way->_Next) {
      // For the other kinds of direction, the end of the way stands in for its tangent. A single
      // position key gives no direction, so nothing is turned then.
      own.lookAt(item->itemData().GetEntPos());
    }
  }
}

// In each frame, because figures, clips and views arrive in their own time.
void CutSceneViewer::onUpdate() {
  if (!m_preview && m_file->IsLoadEnd()) begin();
  if (!m_preview) return;
  // Seek and the buttons may go past either end: with a total of 12, a step of 1 from 11.5 gives
  // 12 here.
  m_time = std::max(0.f, std::min(m_time, m_preview->mData->mTotalTime));
  m_preview->setPreviewTime(m_time);
  m_preview->InitUI();
  if (m_preview->mData->mbHaveUIItem && CutSceneStage::IsUIRootAwaited()) return;
  for (const size_t i : m_preview->UpdateSort()) m_preview->ItemPreviews()[i]->UpDate(m_preview->PreviewTime());
}

void CutSceneViewer::onGui() {
  if (!m_preview) return;
  constexpr std::pair<const char*, float> steps[] = {{"-1 s", -1}, {"-0.1 s", -0.1f}, {"+0.1 s", 0.1f}, {"+1 s", 1}};
  Rect at{8, 8, 72, 32};
  for (const auto& [text, seconds] : steps) {
    if (gui::button(at, text)) m_time += seconds;
    at.x += at.width + 8;
  }
  if (gui::button(at, "Close")) destroy(&object());
  // 3.14 seconds become 31.4, round to 31 and are shown as 3.1.
  const auto tenths = [](float seconds) { return toText(std::round(seconds * 10) / 10); };
  gui::label({at.x + at.width + 16, at.y, 400, at.height},
             m_file->GetOrgName() + "   " + tenths(m_preview->PreviewTime()) + " of " +
                 tenths(m_preview->mData->mTotalTime) + " s",
             {.alignY = 0});
}

void CutSceneViewer::onDestroyed() {
  // The preview goes first, so that it is gone before the cameras get their old depths back.
  m_preview = nullptr;
  for (const auto& [camera, depth] : m_cameras) {
    // A camera may have been destroyed since it was noted.
    if (!camera) continue;
    camera->object().setActive(true);
    camera->depth = depth;
  }
  // Not set if the viewer closes before begin got that far.
  if (m_game) m_game->Restore();
  if (m_file) ResourceSingleton::Inst()->UnLoadResource(m_file);
}

void CutSceneViewer::describe(ClassOf<CutSceneViewer>& c) {
  c.name("CutSceneViewer").base<Component>();
  c.fn("Open", &Open).fn("Seek", &Seek).fn("Close", &Close);
}

}  // namespace client
