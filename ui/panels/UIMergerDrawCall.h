// Merged draw calls: widgets with up to eight different textures in one mesh. Each texture has a slot, whose number the
// widgets carry in their texture coordinates. GlobalConfig::s_bMergerUIDrawCall has all panels use them.
//
// One that was opened by a texture widget, under a mask, or for a shader that has no merged form is a plain draw call.
#pragma once

#include <span>
#include <string_view>

#include "ui/panels/UIDrawCall.h"

namespace client {

// A shader that has a merged form. Those of one group may share a draw call; 0 is no group.
struct MergedShader {
  std::string_view source, merged;
  int group = 0;
};

// The nearest panel at or above this one that shapes what lies in it by a texture, or none.
const UIPanel* maskOver(const UIPanel& panel);

class UIMergerDrawCall : public UIDrawCall {
 public:
  static constexpr size_t m_supportMergerTexNum = 8;

  // Of the class that GlobalConfig::s_bUseAstc asks for. None, with an error, for a widget that has too many vertices.
  static UIDrawCall* Create(UIPanel& panel, UIWidget& widget, const UIDrawLook& look);

  bool TryInsert(UIWidget& widget, const UIDrawLook& look) override;
  bool CanAddToDrawCall(UIWidget& widget) override;
  void AddWidget(UIWidget& widget) override;
  void UpdateBuffers(UIWidget& widget) override;
  bool SupportMergerState() const override { return shader_ != nullptr; }

  void onDisabled() override;
  static void describe(ClassOf<UIMergerDrawCall>& c);

 protected:
  virtual std::span<const MergedShader> shaders() const;
  Material* CreateMaterial() override;
  void CacheMaterial(Material& material) override;
  void UpdatePropertyBlock() override;

 private:
  // A slot. It stays until the draw call ends.
  struct UIMergerDrawNode {
    Ref<Texture> texture, alphaTexture;
    bool shines;  // it is added to what lies below
  };

  // None for a widget that can't be merged.
  const MergedShader* mergedShaderOf(const UIWidget& widget, const UIDrawLook& look) const;
  bool canMerge(const UIWidget& widget, const UIDrawLook& look) const;
  size_t slotOf(const Texture* texture) const;  // the next free one when it has none
  void AddMergerNode(UIWidget& widget, const UIDrawLook& look);

  const MergedShader* shader_ = nullptr;
  std::vector<UIMergerDrawNode> mergerList;
  int32_t m_hasMergerVertsCount = 0;
};

// For the shaders that read their alpha from a second texture.
class UIMergerDrawCallT2 : public UIMergerDrawCall {
 public:
  static void describe(ClassOf<UIMergerDrawCallT2>& c);

 protected:
  std::span<const MergedShader> shaders() const override;
};

}  // namespace client
