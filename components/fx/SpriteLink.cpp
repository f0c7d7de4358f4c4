/*
 * Drives a sprite on another object from a place in an effect's tree. F_Init prepares the pair: it
 * finds or makes the sprite, captures its mesh points, and F_LinkMeshRender can then move those
 * into a shared pool. At run time onCreated hides the linked renderer, and each onLate copies
 * place, turn, size, tint and UV offset across before it decides what is seen. The renderer comes
 * on in the second onLate, once the sprite has been placed.
 */
#include "components/fx/SpriteLink.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "components/fx/SpriteAnis.h"
#include "components/fx/SpriteAreas.h"
#include "components/fx/SpriteMeshRender.h"
#include "core/Classes.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// Null both when nothing is linked and when the link is its own object, so callers handle the two
// alike and never switch off, move or destroy their own object through it.
Transform* SpriteLink_o::separate() const { return m_LinkObj.get() == &transform() ? nullptr : m_LinkObj.get(); }

void SpriteLink_o::showLinked(bool shown) {
  if (const Transform* linked = separate()) linked->object().setActive(shown);
}

bool SpriteLink_o::V_Visible() const {
  // An empty entry in the list counts as active.
  return object().active() &&
         std::ranges::all_of(m_ParentList, [](const Ref<Transform>& one) { return !one || one->object().active(); });
}

void SpriteLink_o::F_Init(const std::vector<Ref<Transform>>& ParentList, Transform& LinkObj) {
  m_ParentList = ParentList;
  m_LinkObj = &LinkObj;
  F_InitSprite();
  if (!m_SpriteArea && m_SpriteAni && m_SpriteAni->m_SpriteRect.size() == 1) {
    // The rectangle and texture size are copied to the new area before the animation that holds
    // them is destroyed.
    const Vec4 pixels = m_SpriteAni->m_SpriteRect[0].pixels();
    m_SpriteArea = &LinkObj.object().add<SpriteArea_o>();
    m_SpriteArea->F_SetUvRect(m_SpriteAni->v_TexWidth, m_SpriteAni->v_TexHeight, Vec2(pixels), {pixels.z, pixels.w});
    destroyNow(m_SpriteAni);
  }
  if (m_SpriteArea) {
    // The flags must be set before F_InitMesh, which reads only the kinds of points that are
    // switched on.
    m_SpriteArea->F_SetEnable(true, true, true, true);
    m_SpriteArea->F_InitMesh();
  }
  if (m_SpriteAni) {
    m_SpriteAni->F_SetEnable(true, true, true, false);
    m_SpriteAni->F_InitMesh();
  }
  if (separate()) m_LinkRender = LinkObj.object().get<MeshRenderer>();
}

void SpriteLink_o::F_InitSprite() {
  if (!m_LinkObj) return;
  m_SpriteArea = m_LinkObj->object().get<SpriteArea_o>();
  m_SpriteAni = m_LinkObj->object().get<SpriteAni_o>();
}

void SpriteLink_o::F_LinkMeshRender(SpriteMeshRender_o* mr) {
  if (m_SpriteArea) m_SpriteArea->F_LinkMeshRender(mr);
  if (m_SpriteAni) m_SpriteAni->F_LinkMeshRender(mr);
}

void SpriteLink_o::OnDestory() {
  if (const Transform* linked = separate()) destroy(&linked->object());
}

// The other object stays unseen until it has been put in its place.
void SpriteLink_o::onCreated() {
  v_UvOffset = WithUvScale(v_UvOffset);
  const Transform* linked = separate();
  if (!linked) return;
  if (!m_LinkRender) m_LinkRender = linked->object().get<MeshRenderer>();
  if (!m_LinkRender) return;
  // With the flag cleared, onLate knows that it still has to switch the renderer on; without a
  // renderer the flag stays true and that step is skipped.
  m_LinkRender->setEnabled(false);
  m_bEnableLinkRender = false;
}

// It may be drawn before the next update.
void SpriteLink_o::onEnabled() {
  showLinked(true);
  if (!m_bFirstRender) updateLinked();
}

void SpriteLink_o::updateLinked() {
  if (Transform* linked = separate()) {
    const Transform& own = transform();
    linked->setPosition(own.position());
    linked->setRotation(own.rotation());
    // The scales are multiplied into the sprite's size, not set on the linked transform: an own
    // scale of (2, 2, 1) under a parent of (3, 1, 1) gives (6, 2, 1).
    m_Size = own.localScale();
    for (const Ref<Transform>& parent : m_ParentList)
      if (parent) m_Size *= parent->localScale();
  }
  for (SpriteMesh_o* sprite : std::initializer_list<SpriteMesh_o*>{m_SpriteArea.get(), m_SpriteAni.get()}) {
    if (!sprite) continue;
    sprite->setV_Color(v_Color);
    sprite->setV_Size(m_Size);
    sprite->setV_UvOffset(v_UvOffset);
  }
}

void SpriteLink_o::onLate() {
  updateLinked();
  // setActive is called only when the alpha crosses the threshold, not every frame.
  if (const bool seen = v_Color.a >= kFaintestSprite; seen != m_bAlphaActive) showLinked(m_bAlphaActive = seen);
  if (std::exchange(m_bFirstRender, false)) return;
  if (std::exchange(m_bEnableLinkRender, true) || !m_LinkRender) return;
  m_LinkRender->setEnabled(true);
  GameObjectOption::ShowWithWhole(object(), *m_LinkRender);
}

void SpriteLink_o::describe(ClassOf<SpriteLink_o>& c) {
  using C = SpriteLink_o;
  c.name("FX.EffectMake.SpriteLink_o").base<Component>();
  c.open("v_Color", &C::v_Color).open("v_UvOffset", &C::v_UvOffset).open("m_LinkObj", &C::m_LinkObj);
  c.save("m_ParentList", &C::m_ParentList).save("m_LinkRender", &C::m_LinkRender);
  c.save("m_SpriteArea", &C::m_SpriteArea).save("m_SpriteAni", &C::m_SpriteAni);
  c.open("V_UvOffset", &C::V_UvOffset, &C::setV_UvOffset).open("V_Visible", &C::V_Visible);
  FOR_SCRIPTS(F_Init, F_InitSprite, F_LinkMeshRender);
}

}  // namespace client
