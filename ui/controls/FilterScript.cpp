/*
 * Keeps the clear hole of a full-screen picture over a target widget by changing the picture's UV
 * rectangle, never its size. Start, update and a new scale all run the same refresh, which
 * projects the widget to the screen, readies the picture and then sets alpha and UVs. While a
 * reference, the root or the camera is absent, a refresh leaves the mask as it was.
 */
#include "ui/controls/FilterScript.h"

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/texture.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UIRoot.h"
#include "ui/sprites/UITexture.h"

namespace client {

constexpr float kMaskAlpha = 0.7f;

void FilterScript::describe(ClassOf<FilterScript>& c) {
  using F = FilterScript;
  c.name("PlumeExtend.Guide.FilterScript").base<StreamDataBehaviour>();
  c.save("scaleVal", &F::scaleVal).open("m_Texutre", &F::m_Texutre).open("m_Filter", &F::m_Filter);
  c.open("texFilterW", &F::texFilterW).open("texFilterH", &F::texFilterH).open("texW", &F::texW).open("texH", &F::texH);
  c.open("ScaleVal", &F::ScaleVal, &F::setScaleVal);
  FOR_SCRIPTS(F_RefreshUVArea);
}

void FilterScript::setScaleVal(float value) {
  scaleVal = value;
  F_RefreshUVArea();
}

// The screen reaches far beyond the picture: its edge must go on there, and no large v may be taken for the grey mark.
void FilterScript::prepareMask() {
  Texture* picture = m_Texutre->GetMainTexture();
  // The id is remembered so that the set-up runs once for each new picture, although every refresh
  // comes through here.
  if (!picture || std::exchange(m_preparedTexture, picture->instanceId()) == picture->instanceId()) return;
  picture->setWrapMode(TextureWrap::Clamp);
  m_Texutre->SetMainTexture(picture);
  m_Texutre->SetShader(Shader::find("Unlit/Guide Mask"));
}

void FilterScript::F_RefreshUVArea() {
  if (!m_Texutre || !m_Filter || !m_Texutre->root()) return;
  const Camera* camera = m_Texutre->anchorCamera();
  if (!camera) return;
  Corners corners = m_Filter->GetWorldCorners();
  for (Vec3& corner : corners) corner = camera->worldToScreen(corner);
  const Bounds seen = boundsOf(corners);
  const Vec2 pixels = PlumeTools::GetScreenSize();
  const float height = float(m_Texutre->root()->activeHeight());
  const Vec2 hole = scaleVal * 2.f * Vec2(seen.extents) * height / pixels.y * Vec2(texW, texH);
  // A widget without size would bring a division by zero below; written this way round, the test
  // also stops NaN.
  if (!(hole.x > 0 && hole.y > 0)) return;
  prepareMask();
  m_Texutre->SetAlpha(kMaskAlpha);

  const Vec2 screen(std::ceil(height * pixels.x / pixels.y), height);
  // With a widget 120 units wide and a scale of 1.2 the hole must be 144 wide. On a screen of 1280
  // units that gives 115 * 1280 / (144 * 128), about 7.99 picture widths across the screen.
  const Vec2 size = Vec2(texFilterW, texFilterH) * screen / hole;
  // Puts UV 0.5, the middle of the hole, on the widget's centre.
  const Vec2 corner = 0.5f - size * Vec2(seen.center) / pixels;
  m_Texutre->setUvRect({corner.x, corner.y, size.x, size.y});
}

}  // namespace client
