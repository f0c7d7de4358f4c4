/*
 * Bends the image in two ways. Distortion and SceneDistortion share MapDistortion's single pass
 * and differ in where the map comes from: a second camera's texture, or one handed over.
 * DepthDistortionEffect also has a second camera, whose DepthDistortEffectCamera keeps its colours
 * and depths, and gives both to the shader along with the depths of the main picture. Both second
 * cameras come from addCameraBefore and must draw before the main one, since its Filter reads what
 * they left.
 */
#include "render/post/Distortions.h"

#include "core/Classes.h"
#include "core/config/Enumerations.h"
#include "core/config/ShaderIds.h"
#include "graphics/ShaderManager.h"
#include "platform/app/screen.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// A camera that goes with the one on that object, and draws one layer before it.
static Camera& addCameraBefore(SceneObject& main, const std::string& name, int layer, const Color& background) {
  const float depth = Ref<Camera>(main.get<Camera>())->depth;
  SceneObject* object = SceneObject::make(name);
  // Keeping the local values lets the new camera move and turn with the main one.
  object->transform().setParent(&main.transform(), Transform::Keep::Local);
  Camera& camera = object->add<Camera>();
  camera.clearMode = ClearMode::Color;
  camera.background = background;
  // The mask has one bit for each layer, so layer 8 gives 256 and nothing else is drawn.
  camera.cullingMask = 1u << layer;
  // Cameras of lower depth draw first: beside a main camera at 0 this one is at -1, and its
  // picture is ready in time.
  camera.depth = depth - 1;
  return camera;
}

// --- By one map

void MapDistortion::describe(ClassOf<MapDistortion>& c) {
  using D = MapDistortion;
  c.name("MapDistortion").base<PostEffectsBase>();
  c.open("Power", &D::Power).open("Offset", &D::Offset).open("distortionMap", &D::distortionMap);
}

void MapDistortion::Filter(RenderTexture& source, RenderTexture* destination) {
  Material& bend = material();
  // The shader gets a third of the field: the default of 0.0015 arrives as 0.0005.
  bend.setFloat("_Power", Power / 3);
  bend.setFloat("_Offset", Offset);
  bend.setTexture("_Texture1", &source);
  bend.setTexture("_Texture2", distortionMap.get());
  blit(&source, destination, &bend);
}

void Distortion::describe(ClassOf<Distortion>& c) { c.name("Distortion").base<MapDistortion>(); }

void Distortion::OnAttached() {
  // The background is the grey that bends nothing, so the image stays straight wherever the layer
  // is empty.
  m_mapCamera = &addCameraBefore(object(), "PostEffectCamera", eCullLayerDefine::eCL_Posteffect, {0.5f, 0.5f, 0.5f, 1});
  m_mapCamera->orthographic = true;
  distortionMap = m_mapCamera->object().add<CameraPerRender>().target.get();
}

// Keeps the map's camera in step with the effect. FitScreen comes before the look at
// distortionMap, so a texture made anew for another screen size is picked up in the same call;
// this counts on a Ref to a destroyed texture testing as empty.
void Distortion::onLate() {
  if (!m_mapCamera) return;
  m_mapCamera->setEnabled(CanShow());
  m_mapCamera->object().get<CameraPerRender>()->FitScreen();
  if (!distortionMap) distortionMap = m_mapCamera->target();  // it is made anew, also when the world was switched off
}

void Distortion::onDestroyed() {
  MapDistortion::onDestroyed();
  // Destroys the whole object, not just the camera, so that CameraPerRender goes with it.
  if (m_mapCamera) destroyNow(&m_mapCamera->object());
}

void CameraPerRender::describe(ClassOf<CameraPerRender>& c) {
  c.name("CameraPerRender").base<KerrowBehaviour>();
  FOR_SCRIPTS(target);
}

void CameraPerRender::FitScreen() {
  Camera* camera = object().get<Camera>();
  // Does nothing while the size fits, so it can be called in every frame.
  if (!camera || (target && target->width() == screenWidth() && target->height() == screenHeight())) return;
  destroyNow(target);
  target = create<RenderTexture>(screenWidth(), screenHeight(), 1);
  target->setName("renderTarget");
  // The camera still had the old texture as its target and must be given the new one.
  camera->setTarget(target.get());
}

void SceneDistortion::describe(ClassOf<SceneDistortion>& c) {
  c.name("SceneDistortion").base<MapDistortion>().open("Scale", &SceneDistortion::Scale);
}

Shader* SceneDistortion::FindShader(std::string_view name) {
  // The shader manager is asked first; without a manager, or when it has no such shader, the name
  // decides.
  Shader* shader = ShaderManager::Inst() ? ShaderManager::Inst()->GetShader(ShaderIds::SHADER_DISTORTION) : nullptr;
  return shader ? shader : Shader::find(name);
}

void SceneDistortion::Filter(RenderTexture& source, RenderTexture* destination) {
  // A Scale of 2 gives a tiling of 0.5 and an offset of 0.25, so the middle half of the map, 0.25
  // to 0.75, fills the screen. Outside the range nothing is set and the material keeps its last
  // values; this also keeps 0 out of the division.
  if (Scale >= 0.1f && Scale <= 5) {
    material().setTextureScale("_Texture2", Vec2(1 / Scale));
    material().setTextureOffset("_Texture2", Vec2((1 - 1 / Scale) / 2));
  }
  MapDistortion::Filter(source, destination);
}

// --- By what is in front

void DepthDistortEffectCamera::describe(ClassOf<DepthDistortEffectCamera>& c) {
  c.name("DepthDistortEffectCamera").base<PostEffectsBase>();
}

// Copies the view before each picture, as the followed camera may zoom or change its planes at any
// time. Both pictures must have the same view for their pixels and depths to match.
void DepthDistortEffectCamera::onBeforeCull(Camera& camera) {
  PostEffectsBase::onBeforeCull(camera);
  if (!follows) return;
  camera.orthographic = follows->orthographic;
  camera.orthographicSize = follows->orthographicSize;
  camera.fieldOfView = follows->fieldOfView;
  camera.nearPlane = follows->nearPlane;
  camera.farPlane = follows->farPlane;
  camera.setAspect(follows->aspect());
}

// Ignores the destination and keeps both results in the members. emplace drops the target of the
// last picture before it takes a new one, so they last until this camera draws again or is
// disabled.
void DepthDistortEffectCamera::Filter(RenderTexture& source, RenderTexture*) {
  blit(&source, depthTexMain.emplace(source.width(), source.height()).get(), &material());
  blit(&source, texMain.emplace(source.width(), source.height()).get());
}

void DepthDistortEffectCamera::onDisabled() {
  PostEffectsBase::onDisabled();
  texMain.reset();
  depthTexMain.reset();
}

void DepthDistortionEffect::describe(ClassOf<DepthDistortionEffect>& c) {
  using D = DepthDistortionEffect;
  c.name("DepthDistortionEffect").base<PostEffectsBase>();
  c.open("strength", &D::strength).open("offset", &D::offset).open("distortionMap", &D::distortionMap);
  c.open("m_distortMask", &D::m_distortMask);
}

void DepthDistortionEffect::SetOrCheckNewCam() {
  // Later calls only switch the object on again.
  if (newObj) return newObj->setActive(true);
  const std::string name(WorldType::TypeToString(eWorldType::ePreCameraWorld));
  newObj = &addCameraBefore(object(), name, eCullLayerDefine::eCL_PreCameraWorld, {0, 0, 0, 0}).object();
  depthDistortEffectCamera = &newObj->add<DepthDistortEffectCamera>();
  depthDistortEffectCamera->follows = object().get<Camera>();
}

void DepthDistortionEffect::onEnabled() {
  PostEffectsBase::onEnabled();
  // Where the effect is not supported, no second camera is made.
  if (isSupported) SetOrCheckNewCam();
}

void DepthDistortionEffect::onDisabled() {
  PostEffectsBase::onDisabled();
  // Takes the second camera and its DepthDistortEffectCamera along; the next onEnabled makes them
  // anew.
  destroyNow(newObj);
}

void DepthDistortionEffect::Filter(RenderTexture& source, RenderTexture* destination) {
  // The second camera draws only the layer of the pre-camera world, so whatever is moved to this
  // one stays out of its picture. Objects that have been destroyed meanwhile are skipped.
  for (const Ref<SceneObject>& masked : m_distortMask)
    if (masked) masked->setLayer(eCullLayerDefine::eCL_Posteffect);
  const DepthDistortEffectCamera* casters = depthDistortEffectCamera.get();
  // Until the second camera has drawn once there is nothing to bend by, and the image passes
  // unchanged.
  if (!casters || !casters->texMain) return blit(&source, destination);
  Material &cut = material(0), &depth = material(1);
  const TemporaryTarget depthTexAll(source.width(), source.height());
  // The same shader as in DepthDistortEffectCamera writes these depths, so the two can be compared
  // pixel by pixel.
  blit(&source, depthTexAll.get(), &depth);
  cut.setTexture("_TexMainDepth", casters->depthTexMain->get());
  cut.setTexture("_TexAllDepth", depthTexAll.get());
  cut.setTexture("_TexAll", &source);
  cut.setTexture("_DistortionMap", casters->texMain->get());
  cut.setFloat("_DistortStrength", strength);
  cut.setFloat("_DistortOffset", offset);
  blit(&source, destination, &cut);
}

}  // namespace client
