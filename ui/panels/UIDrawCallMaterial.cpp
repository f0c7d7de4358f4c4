// A draw call's working material, and how the clip regions of its panels get into it.
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UIMergerDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UIBasicSprite.h"

namespace client {

namespace {

// Looks the names up once, at the first call of ids(), since they are used before each draw.
struct PropertyIds {
  int mainTexture = propertyId("_MainTex"), alphaTexture = propertyId("_MainTex_Alpha");
  int panelAlpha = propertyId("_PanelAlphaMix"), clipTexture = propertyId("_ClipTex");
  std::array<int, 4> clipRange, clipArgs;

  PropertyIds() {
    for (size_t i = 0; i < 4; ++i) {
      clipRange[i] = propertyId(UIDrawCall::ClipRange[i]);
      clipArgs[i] = propertyId(UIDrawCall::ClipArgs[i]);
    }
  }
};
const PropertyIds& ids() {
  static const PropertyIds all;
  return all;
}

// From centre and half size to what brings the points of the region to -1..1.
Vec4 shaderRange(Vec4 range) { return {-range.x / range.z, -range.y / range.w, 1 / range.z, 1 / range.w}; }

}  // namespace

// The nearest panel with a texture mask, beginning with the panel itself; null if none has one.
const UIPanel* maskOver(const UIPanel& panel) {
  const UIPanel* at = &panel;
  while (at && at->clipping() != eClipping::eTextureMask) at = at->parentPanel();
  return at;
}

// Takes a variant's name back to its base, by which the caches are asked: "Hidden/Unlit/Text
// (SoftClip) 2" loses " 2", then "Hidden/", then " (SoftClip)" and leaves "Unlit/Text".
std::string UIDrawCall::NormalizeShaderName(std::string name) {
  name = replaceAll(name, "GUI/Text Shader", "Unlit/Text");
  if (name.size() > 2 && name[name.size() - 2] == ' ' && name.back() >= '1' && name.back() <= '9')
    name.resize(name.size() - 2);
  if (name.starts_with("Hidden/")) name.erase(0, 7);
  return replaceAll(replaceAll(name, " (SoftClip)", ""), " (TextureClip)", "");
}

// --- What it draws with

void UIDrawCall::setBaseMaterial(Material* material) {
  // Or-ed in, so that setting the same material again doesn't cancel a rebuild that is still due.
  mRebuildMat |= mMaterial != material;
  mMaterial = material;
}

void UIDrawCall::setShader(Shader* shader) {
  mRebuildMat |= mShader != shader;
  mShader = shader;
}

void UIDrawCall::setMainTexture(Texture* texture) {
  if (std::exchange(mTexture, texture) != texture) UpdatePropertyBlock();
}

void UIDrawCall::setAlphaTexture(Texture* texture) {
  if (std::exchange(mAlphaTexture, texture) != texture) UpdatePropertyBlock();
}

void UIDrawCall::SetFilterMode(FilterMode mode) {
  m_filterMode = mode;
  UpdatePropertyBlock();
}

void UIDrawCall::UpdatePropertyBlock() {
  mBlock.clear();
  if (!mTexture) return;
  mBlock.setTexture(ids().mainTexture, mTexture.get());
  mBlock.setTexture(ids().alphaTexture, mAlphaTexture.get());
  // The filter belongs to the texture, so it changes for whatever else draws with it.
  for (Texture* texture : {mTexture.get(), mAlphaTexture.get()})
    if (texture && m_filterMode) texture->setFilterMode(*m_filterMode);
}

// --- The working material

Material* UIDrawCall::CreateMaterial() {
  const Shader* asked = mShader ? mShader.get() : mMaterial ? &mMaterial->shader() : nullptr;
  shaderName = asked ? NormalizeShaderName(asked->name()) : "Unlit/Transparent Colored";
  // A texture mask wins over the clip count. CacheMaterial makes the same choice, and both must
  // change together.
  Material& material = mTextureClip     ? UIDrawCallMaterialCache::GetTextureClipMaterial(shaderName)
                       : mClipCount > 0 ? UIDrawCallMaterialCache::GeClipCountMaterial(shaderName, mClipCount)
                                        : UIDrawCallMaterialCache::GetDefaultMaterial(shaderName);
  if (mMaterial) {
    material.copyPropertiesFrom(*mMaterial);
    for (const std::string& keyword : mMaterial->keywords()) material.enableKeyword(keyword);
  }
  return &material;
}

// Files the material under the state it was made for, so mTextureClip, mClipCount and shaderName
// must still be unchanged. One that the cache refuses is destroyed.
void UIDrawCall::CacheMaterial(Material& material) {
  const bool kept = mTextureClip     ? UIDrawCallMaterialCache::PushTextureClipMaterial(material, shaderName)
                    : mClipCount > 0 ? UIDrawCallMaterialCache::PushClipCountMaterial(material, shaderName, mClipCount)
                                     : UIDrawCallMaterialCache::PushDeafultMaterial(material, shaderName);
  if (!kept) destroyNow(&material);
}

void UIDrawCall::releaseMaterial() {
  // The renderer lets go first: from the cache the material may go to another draw call.
  if (mRenderer) mRenderer->setSharedMaterial(nullptr);
  if (Material* material = std::exchange(mDynamicMat, nullptr).get()) CacheMaterial(*material);
}

void UIDrawCall::UpdateMaterials() {
  if (!mPanel) return;
  const int32_t clipCount = mPanel->clipCount();
  if (mRebuildMat || !mDynamicMat || mClipCount != clipCount || mTextureClip != bool(maskOver(*mPanel))) {
    // Before the new clip state is stored, since CacheMaterial goes by the old one.
    releaseMaterial();
    mClipCount = clipCount;
    mTextureClip = maskOver(*mPanel);
    mRebuildMat = false;
    mDynamicMat = CreateMaterial();
    mRenderer->setSharedMaterial(mDynamicMat.get());
    setRenderQueue(mRenderQueue);
  }
  // Null if a merger finds no shader; the next call then tries again. The alpha is set each time,
  // as the panel's can change without a rebuild.
  if (mDynamicMat)
    mDynamicMat->setVector(ids().panelAlpha, {mPanel->finalAlpha, UIBasicSprite::UIPanelCheckAddUVVal, 0, 0});
}

// --- Just before it is drawn

void UIDrawCall::onWillRender(Renderer& renderer, Camera&) {
  // The order counts: the callbacks get the up-to-date material, and the clipping is set after
  // them, so they can't overwrite it.
  UpdateMaterials();
  if (const PropertySet* set = renderer.propertyBlock(); !set || set->version() != mBlock.version())
    renderer.setPropertyBlock(&mBlock);
  if (Material* material = mDynamicMat ? mDynamicMat.get() : baseMaterial()) m_onRender(*material);
  if (mDynamicMat && mPanel && mClipCount != 0) SetClipping(*mDynamicMat);
}

void UIDrawCall::SetClipping(Material& material) const {
  const UIPanel& own = *mPanel;
  const auto set = [&](size_t level, const UIPanel& panel) {
    Vec4 range = panel.drawCallClipRange;
    const Vec2 softness = panel.clipSoftness();
    // Half size over softness: 100 and 20 give 5. A softness of 0 gets 1000, a hard edge, instead
    // of a division by zero.
    const Vec2 sharpness(softness.x > 0 ? range.z / softness.x : 1000, softness.y > 0 ? range.w / softness.y : 1000);
    float angle = 0;
    if (&panel != &own) {
      // The vertices lie in the own panel's space; the region is brought to its origin and units.
      const Transform &outer = panel.transform(), &inner = own.transform();
      const Vec2 units = Vec2(outer.worldScale()) / Vec2(inner.worldScale());
      // The centre is taken relative to the own panel, and all four numbers go into its units.
      // With centre x 100, half width 200 and the own panel at x 40 and half as large, units is 2:
      // centre 120, half width 400.
      range = (range - Vec4(Vec2(outer.toLocal(inner.position())), 0, 0)) * Vec4(units, units);
      const Vec3 turn = outer.euler() - inner.euler();
      if (std::abs(PlumeMath::WrapAngle(turn.x)) > 0.001f || std::abs(PlumeMath::WrapAngle(turn.y)) > 0.001f)
        logWarning("Panel can only be clipped properly if X and Y rotation is left at 0 " + own.name());
      angle = PlumeMath::WrapAngle(turn.z) * -kDegreesToRadians;
    }
    // With centre x 50 and half width 100 the shader gets offset -0.5 and scale 0.01, which bring
    // x = -50 to -1 and x = 150 to 1.
    material.setVector(ids().clipRange[level], shaderRange(range));
    material.setVector(ids().clipArgs[level], {sharpness, std::sin(angle), std::cos(angle)});
  };

  size_t level = 0;
  const UIPanel* mask = maskOver(own);
  if (mask) {
    material.setTexture(ids().clipTexture, clipTexture.get());
    set(level++, *mask);
    // Its shader reads two more regions; these cut nothing off.
    for (const size_t unused : {1, 2}) {
      // A scale of 0 brings each point to 0, the middle of -1..1; sine 0 and cosine 1 mean no
      // turn.
      material.setVector(ids().clipRange[unused], Vec4(0.0f));
      material.setVector(ids().clipArgs[unused], {1, 1, 0, 1});
    }
  }
  // The own panel comes first, then its parents outward, up to four levels in all. After a mask
  // this starts at level 1 and may replace the neutral values above.
  for (const UIPanel* panel = &own; panel && level < std::size(ClipRange); panel = panel->parentPanel())
    if (panel->hasClipping() && panel != mask) set(level++, *panel);
}

}  // namespace client
