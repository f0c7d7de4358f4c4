/*
 * Gives scripts access to material properties, two ways to set a main colour's alpha, a fade for a
 * named renderer and a sine motion for models. UIMaterial's property setters and getters all go
 * through mMaterial(), which looks the renderer up at each call, so one that was exchanged is
 * picked up. The two alpha setters work from the shared material instead. ModelSinMotion keeps its
 * own clock and writes the local height in each update.
 */
#include "ui/views/UIMaterial.h"

#include <cmath>

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/math.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

Color withAlpha(Color color, float alpha) { return {color.r, color.g, color.b, alpha}; }

}  // namespace

// --- UIMaterial

Material& UIMaterial::mMaterial() const {
  Renderer* renderer = object().get<Renderer>();
  // The shared material is tested first, so that material() is asked for a copy only when there is
  // something to copy.
  if (!renderer || !renderer->sharedMaterial()) throw NullReference(name() + " has no renderer with a material");
  return *renderer->material();
}

void UIMaterial::SetTextureOffset(std::string_view texName, float x, float y) {
  mMaterial().setTextureOffset(texName, {x, y});
}
Vec2 UIMaterial::GetTextureOffset(std::string_view name) const {
  return mMaterial().getTextureOffset(propertyId(name));
}
void UIMaterial::SetColor(std::string_view name, const Color& value) { mMaterial().setColor(name, value); }
Color UIMaterial::GetColor(std::string_view name) const { return mMaterial().getColor(name); }
void UIMaterial::SetInt(std::string_view name, int32_t value) { mMaterial().setInt(name, value); }
int32_t UIMaterial::GetInt(std::string_view name) const { return mMaterial().getInt(propertyId(name)); }
void UIMaterial::SetFloat(std::string_view name, float value) { mMaterial().setFloat(name, value); }
float UIMaterial::GetFloat(std::string_view name) const { return mMaterial().getFloat(name); }
void UIMaterial::SetVector(std::string_view name, Vec4 value) { mMaterial().setVector(name, value); }
Vec4 UIMaterial::GetVector(std::string_view name) const { return mMaterial().getVector(name); }

void UIMaterial::SetMainTexAlpha(float a) {
  const Ref<Renderer> renderer = object().get<Renderer>();
  // Writes to the shared material itself, so the new alpha stays there for later users too. Red,
  // green and blue are kept.
  if (Material* shared = renderer->sharedMaterial()) shared->setColor(withAlpha(shared->color(), a));
}

void UIMaterial::SetAlphaPropertyBlock(float a) {
  Renderer* renderer = object().get<Renderer>();
  if (!renderer || !renderer->sharedMaterial()) return;
  // Starts from the block already set, as setting a new one would lose its other values.
  PropertySet block = renderer->propertyBlock() ? *renderer->propertyBlock() : PropertySet();
  // Red, green and blue come from the shared material, not from an earlier block: with a shared
  // colour of (1, 0.5, 0, 1) and a = 0.25, the block gets (1, 0.5, 0, 0.25). The material stays as
  // it was.
  block.setColor(propertyId("_Color"), withAlpha(renderer->sharedMaterial()->color(), a));
  renderer->setPropertyBlock(&block);
}

void UIMaterial::describe(ClassOf<UIMaterial>& c) {
  c.name("CCore.UI.UIMaterial").base<Component>();
  c.open("mMaterial", +[](UIMaterial& m) { return &m.mMaterial(); });
  // The Ref makes a missing renderer throw here, while mRenderer below hands it out as null.
  c.open("mSharedMaterial", +[](UIMaterial& m) { return Ref(m.object().get<Renderer>())->sharedMaterial(); });
  c.open("mRenderer", +[](UIMaterial& m) { return m.object().get<Renderer>(); });
  c.msg("SetMainTexAlpha", &UIMaterial::SetMainTexAlpha)
      .msg("SetAlphaPropertyBlock", &UIMaterial::SetAlphaPropertyBlock);
  FOR_SCRIPTS(SetTextureOffset, GetTextureOffset, SetMainTexOffset, GetMainTexOffset, SetTex2Offset, GetTex2Offset,
              SetColor, GetColor, SetInt, GetInt, SetFloat, GetFloat, SetVector, GetVector);
}

// --- MyRenderItem

void MyRenderItem::SetAlpha(float alpha) {
  if (!render->sharedMaterial()) return;
  Material& material = *render->material();
  // A shader may have one of the two colours, both or neither; each that exists keeps its own red,
  // green and blue.
  for (const char* property : {"_Color", COLOR})
    if (material.hasProperty(property)) material.setColor(property, withAlpha(material.getColor(property), alpha));
}

void MyRenderItem::describe(ClassOf<MyRenderItem>& c) {
  c.name("luaBridge.RenderItem.MyRenderItem").base<Component>();
  c.open("render", &MyRenderItem::render).msg("SetAlpha", &MyRenderItem::SetAlpha);
  FOR_SCRIPTS(COLOR);
}

// --- ModelSinMotion

void ModelSinMotion::onStarted() { initVec = transform().localPosition(); }

void ModelSinMotion::onUpdate() {
  time += deltaTime();
  Vec3 position = transform().localPosition();
  // With amplitude 10, period 2 and a starting height of 5, the height is 15 after 0.5 seconds, 5
  // after 1 and -5 after 1.5. The test for 0 avoids a division by zero. x and z are read anew in
  // each update, so other code may move the object sideways, but a height set elsewhere is
  // overwritten.
  position.y = period != 0 ? amplitude * std::sin(time * 6.2831855f / period) + initVec.y : 0;
  transform().setLocalPosition(position);
}

void ModelSinMotion::describe(ClassOf<ModelSinMotion>& c) {
  c.name("luaBridge.ModelMotion.ModelSinMotion").base<Component>();
  c.open("amplitude", &ModelSinMotion::amplitude).open("period", &ModelSinMotion::period);
  c.msg("SetEnabled", &ModelSinMotion::SetEnabled).msg("SetDiabled", &ModelSinMotion::SetDiabled);
}

}  // namespace client
