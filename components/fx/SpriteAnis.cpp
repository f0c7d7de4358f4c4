/*
 * Joins sprites with the frame counters they inherit. Starting calls rewind, and each update
 * passes advance the frame time multiplied by m_fSpeedZoom. Both may return nothing, and then the
 * rectangle shown before stays. Three of the classes hand a new frame to their sprite base, while
 * the skin variant has no mesh of its own and writes into a material.
 */
#include "components/fx/SpriteAnis.h"

#include "components/fx/EffectCommon.h"
#include "components/fx/SpriteAreas.h"
#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// Registers the inherited grid fields on the component class itself, so the classes built on
// SpriteGrid share the same field names.
template <class C>
void describeGrid(ClassOf<C>& c) {
  c.open("m_TexWidth", &C::m_TexWidth).open("m_TexHeight", &C::m_TexHeight);
  c.open("m_iRowStart", &C::m_iRowStart).open("m_iRowLen", &C::m_iRowLen).open("m_iRowNum", &C::m_iRowNum);
  c.open("m_iColStart", &C::m_iColStart).open("m_iColLen", &C::m_iColLen).open("m_iColNum", &C::m_iColNum);
  c.open("m_CycleTime", &C::m_CycleTime).open("m_bLoop", &C::m_bLoop).msg("F_Stop", &C::F_Stop);
  FOR_SCRIPTS(F_GetAniRect);
}

template <class C>
void describeList(ClassOf<C>& c) {
  c.open("v_TexWidth", &C::v_TexWidth).open("v_TexHeight", &C::v_TexHeight).save("m_SpriteRect", &C::m_SpriteRect);
  c.open("v_CycleTime", &C::v_CycleTime).open("v_bLoop", &C::v_bLoop);
  c.open("m_from", &C::m_from).open("m_to", &C::m_to).open("m_reverse", &C::m_reverse);
  c.msg("F_Init", &C::F_Init).msg("F_Stop", &C::F_Stop).msg("F_Split", &C::F_Split);
  FOR_SCRIPTS(m_SpriteRect, F_GetAniRect);
}

}  // namespace

// --- SpriteAni_n

void SpriteAni_n::F_Start() {
  F_InitSprite();
  if (const auto frame = rewind()) setV_UvRect(*frame);
}

void SpriteAni_n::onLate() {
  if (stopped()) return;
  if (const auto frame = advance(deltaTime() * m_fSpeedZoom)) setV_UvRect(*frame);
  UpdateColor();
}

void SpriteAni_n::describe(ClassOf<SpriteAni_n>& c) {
  describeGrid(c.name("FX.EffectMake.SpriteAni_n").base<SpriteMesh_n>().msg("F_Start", &SpriteAni_n::F_Start));
}

// --- SpriteAni_s

void SpriteAni_s::F_Init() {
  if (const auto frame = rewind()) setV_UvRect(*frame);
  F_InitSprite();
  // Runs a whole update at once, so the sprite is rendered on creation without waiting for the
  // first onLate. The clock thereby already moves by the current frame time.
  F_UpdateAni();
}

void SpriteAni_s::F_UpdateAni() {
  if (const auto frame = advance(deltaTime() * m_fSpeedZoom)) setV_UvRect(*frame);
  // Stands outside the condition, since the render state is refreshed even when the frame hasn't
  // changed.
  F_UpdateRender();
}

void SpriteAni_s::describe(ClassOf<SpriteAni_s>& c) {
  describeGrid(c.name("FX.EffectMake.SpriteAni_s").base<SpriteMesh_s>().msg("F_Init", &SpriteAni_s::F_Init));
  FOR_SCRIPTS(F_UpdateAni);
}

// --- SpriteAni_o

void SpriteAni_o::F_Init() {
  const auto frame = rewind();
  // Without a first frame the sprite isn't set up at all.
  if (!frame) return;
  setV_UvRect(*frame);
  F_InitSprite();
}

void SpriteAni_o::onUpdate() {
  // The clock rests while there is no mesh, so no frames pass unseen.
  if (!hasMesh()) return;
  if (const auto frame = advance(deltaTime() * m_fSpeedZoom)) setV_UvRect(*frame);
}

void SpriteAni_o::describe(ClassOf<SpriteAni_o>& c) {
  describeList(c.name("FX.EffectMake.SpriteAni_o").base<SpriteMesh_o>());
}

// --- SpriteSkinAni_o

void SpriteSkinAni_o::F_Init() {
  // The lookup is repeated at each F_Init, so a replay picks up a changed material. A line's
  // material is taken only if the first lookup finds none. If both fail, m_Mat is null and
  // onUpdate stays idle until F_Init is called again.
  m_Mat = EffectCommon::OwnMaterial(object());
  if (auto* line = object().get<LineRenderer>(); line && !m_Mat) m_Mat = line->material();
  if (!m_Mat) return logError("SpriteAni: the material not find!");
  if (const auto frame = rewind()) ShowUvRect(*m_Mat, v_TexName, *frame);
}

void SpriteSkinAni_o::onUpdate() {
  if (!m_Mat) return;
  if (const auto frame = advance(deltaTime() * m_fSpeedZoom)) ShowUvRect(*m_Mat, v_TexName, *frame);
}

void SpriteSkinAni_o::describe(ClassOf<SpriteSkinAni_o>& c) {
  describeList(c.name("FX.EffectMake.SpriteSkinAni_o").base<BaseEffect>());
  c.open("v_TexName", &SpriteSkinAni_o::v_TexName);
}

}  // namespace client
