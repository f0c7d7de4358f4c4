// SpriteLink_o stands in an effect's tree for a SpriteArea_o or SpriteAni_o on another object. Every frame that object
// gets its place and turn, and the sprite its tint, its UV offset, and as size its scale times those of m_ParentList.
// The object is inactive while this is switched off or the tint is faint.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform {
class MeshRenderer;
}

namespace client {

class SpriteAni_o;
class SpriteArea_o;
class SpriteMeshRender_o;

class SpriteLink_o final : public Component {
 public:
  Color v_Color = Color::white();
  Vec4 v_UvOffset{1, 1, 0, 0};
  Ref<Transform> m_LinkObj;  // may be its own: then only tint and offset are handed on

  // The scale; setting it drops the offset.
  Vec2 V_UvOffset() const { return Vec2(v_UvOffset); }
  void setV_UvOffset(Vec2 scale) { v_UvOffset = {scale, 0, 0}; }
  // It and the objects of m_ParentList are active.
  bool V_Visible() const;

  // For who prepares a tree. An animation of one frame becomes an area.
  void F_Init(const std::vector<Ref<Transform>>& ParentList, Transform& LinkObj);
  // Looks for the sprites on the other object again.
  void F_InitSprite();
  void F_LinkMeshRender(SpriteMeshRender_o* mr);
  // Destroys the other object.
  void OnDestory();

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override { showLinked(false); }
  void onLate() override;
  static void describe(ClassOf<SpriteLink_o>& c);

 private:
  Transform* separate() const;
  void showLinked(bool shown);
  void updateLinked();

  std::vector<Ref<Transform>> m_ParentList;
  Ref<SpriteArea_o> m_SpriteArea;
  Ref<SpriteAni_o> m_SpriteAni;
  Ref<MeshRenderer> m_LinkRender;
  Vec3 m_Size{1, 1, 1};
  bool m_bAlphaActive = true, m_bEnableLinkRender = true, m_bFirstRender = true;
};

}  // namespace client
