/*
 * Filters a camera's picture through one material. That material is made when first asked for and
 * destroyed when the component is disabled, so callers should go through material() each time
 * instead of keeping the reference.
 */
#include "components/fx/Spread.h"

#include "core/Classes.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"

namespace client {

Material& Spread::material() {
  if (!_material) _material = create<Material>(shader.get());
  return *_material;
}

void Spread::onStarted() {
  // The capability comes as text, hence the comparison with "True". The null check has to precede
  // supported().
  if (graphicsCapability("supportsImageEffects") != "True" || !shader || !shader->supported()) setEnabled(false);
}

void Spread::onDisabled() { destroyNow(_material); }

void Spread::onFilterImage(RenderTexture& source, RenderTexture* destination) {
  Material& m = material();
  // The values are sent again for each picture, so a changed field shows in the next one.
  m.setVector("_Intensity", m_intensity);
  m.setTexture("_GrabTexture", &source);
  m.setFloat("_R", V_R);
  m.setFloat("_Delta", V_Delta);
  m.setFloat("_rCoeff", redCoeff);
  m.setFloat("_gCoeff", greenCoeff);
  m.setFloat("_bCoeff", blueCoeff);
  // Turns per cent into a factor: 0 gives 1, 50 gives 1.5 and -100 gives 0.
  m.setFloat("_brightness", (brightness + 100) * 0.01f);
  m.setFloat("_contrast", (contrast + 100) * 0.01f);
  m.setFloat("_gamma", gamma);
  blit(&source, destination, &m);
}

void Spread::describe(ClassOf<Spread>& c) {
  using C = Spread;
  c.name("FX.Effect.Spread").base<Component>().open("shader", &C::shader).open("m_intensity", &C::m_intensity);
  c.open("V_R", &C::V_R).open("V_Delta", &C::V_Delta);
  c.open("redCoeff", &C::redCoeff).open("greenCoeff", &C::greenCoeff).open("blueCoeff", &C::blueCoeff);
  c.open("brightness", &C::brightness).open("contrast", &C::contrast).open("gamma", &C::gamma);
  FOR_SCRIPTS(material);
}

}  // namespace client
