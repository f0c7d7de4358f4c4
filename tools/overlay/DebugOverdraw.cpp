/*
 * Draws the world or the UI with replacement shaders on black and without fog, and puts everything
 * back afterwards. The toggle makes an object with this component; onEnabled saves both cameras
 * and switches the first mode on, and onDisabled restores them. In between, onLate catches any
 * look that a map sets later, remembers it as the one to restore, and blackens the picture again.
 * OnClickViewType decides which camera gets the shader.
 */
#include "tools/overlay/DebugOverdraw.h"

#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "platform/startui/debug_gui.h"
#include "render/RenderSingleton.h"
#include "ui/panels/UIRoot.h"

namespace client {
namespace {

// By DebugViewType, from 1 on.
constexpr struct {
  const char *button, *shader;
} kModes[] = {
    {"OverDraw", "Hidden/varnel/other/overdraw"},
    {"OpaqueOnly", "Hidden/varnel/other/overdraw_opaque_only"},
    {"TranOnly", "Hidden/varnel/other/overdraw_transparent_only"},
    {"OverDrawUI", "Hidden/varnel/other/overdraw"},
};

Camera* worldCamera() {
  Camera* camera = RenderSingleton::Inst() ? RenderSingleton::Inst()->GetMainCamera() : nullptr;
  if (!camera) logError("no trueworld camera!!!");
  return camera;
}

Camera* uiCamera() {
  if (UIRoot::list().empty()) {
    logError("no ui camera!!!");
    return nullptr;
  }
  for (const Transform* child : UIRoot::list().front()->transform().children())
    if (child->name() == "Camera") return child->object().get<Camera>();
  return nullptr;
}

}  // namespace

void DebugOverdraw::CameraInfo::save(Camera* camera) {
  // Without a camera, what was saved before stays.
  if (camera) *this = {camera, camera->clearMode, camera->background};
}

void DebugOverdraw::CameraInfo::replace(Shader* shader) const {
  if (mCamera) mCamera->setReplacement(shader, shader ? "RenderType" : "");
}

void DebugOverdraw::CameraInfo::clearToBlack() const {
  // Goes through a temporary with the same camera, so that the saved settings are not overwritten.
  CameraInfo{mCamera, ClearMode::Color, Color::black()}.restoreClearing();
}

bool DebugOverdraw::CameraInfo::clearsToBlack() const {
  // No camera counts as black, so onLate has nothing to save or change.
  return !mCamera || (mCamera->clearMode == ClearMode::Color && mCamera->background == Color::black());
}

void DebugOverdraw::CameraInfo::restoreClearing() const {
  if (!mCamera) return;
  mCamera->clearMode = m_ClearFlagSetting;
  mCamera->background = m_BackGroundColor;
}

void DebugOverdraw::ChangeDebugOverDrawMode() {
  if (sOverDrawView) return Close();
  sOverDrawView = SceneObject::make("OverDrawView");
  sOverDrawView->add<DebugOverdraw>();
}

void DebugOverdraw::Close() {
  if (!sOverDrawView) return;
  sOverDrawView->setActive(false);  // at once, or a view that opens in this frame would save this one's settings
  destroy(std::exchange(sOverDrawView, nullptr));
}

void DebugOverdraw::onEnabled() {
  KeepWorld();
  mUI.save(uiCamera());
  if (RenderSingleton* render = RenderSingleton::Inst())
    render->mapSetsCamera.add(bind<&DebugOverdraw::KeepWorld>(this));
  // The mode is still eNone here, so this switches it on; a second call with the same type would
  // switch it off.
  OnClickViewType(DebugViewType::eTrueWorld);
}

void DebugOverdraw::KeepWorld() {
  mWorld.save(worldCamera());
  // Assigned, not merged as in onLate: the fog of the map before must not carry over.
  m_bSceneFogSettings = renderSettings().fog;
  onLate();
}

// A map's sky comes when it has loaded.
void DebugOverdraw::onLate() {
  // The view itself leaves the camera black, so another look has been set since and is the one to
  // give back.
  if (!mWorld.clearsToBlack()) {
    mWorld.save(mWorld.mCamera.get());
    mWorld.clearToBlack();
  }
  // Once fog was found on, it stays remembered, though later frames find it off because of this
  // very line.
  m_bSceneFogSettings |= std::exchange(renderSettings().fog, false);
}

void DebugOverdraw::onDisabled() {
  if (RenderSingleton* render = RenderSingleton::Inst())
    render->mapSetsCamera.remove(bind<&DebugOverdraw::KeepWorld>(this));
  renderSettings().fog = m_bSceneFogSettings;
  for (const CameraInfo* one : {&mWorld, &mUI}) {
    one->restoreClearing();
    one->replace(nullptr);
  }
  // Needed by onEnabled, whose click would otherwise count as a second one and switch the mode
  // off.
  mDebugViewType = DebugViewType::eNone;
}

void DebugOverdraw::OnClickViewType(DebugViewType viewType) {
  using enum DebugViewType;
  // Keeps the index into kModes between 0 and 3, as eNone has no entry there.
  if (viewType < eTrueWorld || viewType > eUI) return logError("ShouldNotHappen!");
  mDebugViewType = viewType == mDebugViewType ? eNone : viewType;
  Shader* const shader = mDebugViewType == eNone ? nullptr : Shader::find(kModes[viewType - 1].shader);
  // When a mode is switched off the shader is null, so both cameras lose their replacement,
  // whichever type was clicked.
  mWorld.replace(viewType == eUI ? nullptr : shader);
  mUI.replace(viewType == eUI ? shader : nullptr);
  // The UI's camera is black only in its own mode; the world's stays black as long as the view is
  // open.
  mDebugViewType == eUI ? mUI.clearToBlack() : mUI.restoreClearing();
}

void DebugOverdraw::onGui() {
  const auto button = [](int place, const char* text) {
    return gui::button({250 + 84 * float(place), 0, 82, 25}, text);
  };
  for (int i = 0; i < 4; ++i)
    if (button(i, kModes[i].button)) OnClickViewType(DebugViewType(i + 1));
  if (button(4, "关闭")) Close();
}

void DebugOverdraw::describe(ClassOf<DebugOverdraw>& c) {
  c.name("DebugOverdraw").base<Component>();
  FOR_SCRIPTS(ChangeDebugOverDrawMode, Close, OnClickViewType, sOverDrawView);
}

}  // namespace client
