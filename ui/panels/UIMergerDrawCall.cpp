/*
 * Lets widgets with different textures, and with different shaders of one group, share a draw
 * call: each texture gets a slot, and a merged shader draws them all. Create looks the merged
 * shader up in a table; where there is none, shader_ stays null and the work falls to the base
 * class. Otherwise canMerge decides on a widget, AddMergerNode gives it its slot, and
 * UpdateBuffers shifts its texture coordinates by that slot. shader_, mergerList and the vertex
 * count belong together, so onDisabled resets all three.
 */
#include "ui/panels/UIMergerDrawCall.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/number.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"
#include "ui/sprites/UITexture.h"

namespace client {

namespace {

// That of dynamic fonts: only the alpha of its texture counts.
constexpr std::string_view kTextShader = "GUI/Text Shader";
// A slot whose widgets have this shader is marked as shining, and the merged shader learns it from
// a bit of _Lights. The T2 table has no row for it, so no slot shines there.
constexpr std::string_view kLightShader = "Unlit/Transparent Colored Add";

// A draw call with different shaders of a group takes the merged form of the group's first.
constexpr MergedShader kShaders[] = {
    {"Unlit/Transparent Colored", "Hidden/Merger/Transparent Colored", 1},
    {kTextShader, "Hidden/Merger/Transparent Colored", 1},
    {kLightShader, "Hidden/Merger/Transparent Colored Add", 1},
    {"Unlit/Premultiplied Colored", "Hidden/Merger/Premultiplied Colored"},
    {"Unlit/Transparent Packed", "Hidden/Merger/Transparent Packed"},
};
constexpr MergedShader kShadersT2[] = {
    {"Unlit/T2/Transparent Colored_T2", "Hidden/Merger/Transparent ColoredT2", 1},
    {kTextShader, "Hidden/Merger/Transparent ColoredT2", 1},
    {"Unlit/T2/Transparent Colored Add_T2", "Hidden/Merger/Transparent Colored AddT2"},
    {"Unlit/T2/Premultiplied Colored_T2", "Hidden/Merger/Premultiplied ColoredT2"},
    {"Unlit/T2/Transparent Packed_T2", "Hidden/Merger/Transparent PackedT2"},
};

std::string_view GetShaderName(const Material* material, const Shader* shader) {
  if (!shader) shader = material ? &material->shader() : PlumeHelper::DefaultShader();
  return shader ? std::string_view(shader->name()) : "";
}

}  // namespace

std::span<const MergedShader> UIMergerDrawCall::shaders() const { return kShaders; }

std::span<const MergedShader> UIMergerDrawCallT2::shaders() const { return kShadersT2; }

UIDrawCall* UIMergerDrawCall::Create(UIPanel& panel, UIWidget& widget, const UIDrawLook& look) {
  // Checked before anything leaves the pool. The caller must expect null.
  if (widget.GetVertsNum() >= s_MaxVertsNum) {
    LDebug::Error("UI超过顶点设置上限(" + toText(s_MaxVertsNum) + "):" + widget.name() + " 所需占用" +
                  toText(widget.GetVertsNum()) + "顶点");
    return nullptr;
  }
  const ClassInfo& type = GlobalConfig::s_bUseAstc ? classOf<UIMergerDrawCall>() : classOf<UIMergerDrawCallT2>();
  auto& dc = static_cast<UIMergerDrawCall&>(CreateName(type, "mer_", panel));
  // shader_ must stand before open, which calls the virtual UpdatePropertyBlock, and the slot must
  // be given before UpdateBuffers, which reads it. Under a texture mask nothing is merged.
  if (!maskOver(panel)) dc.shader_ = dc.mergedShaderOf(widget, look);
  dc.open(panel, widget, look);
  if (dc.shader_)
    dc.AddMergerNode(widget, look);
  else
    dc.setName("un_support_mer_");
  dc.UpdateBuffers(widget);
  return &dc;
}

// --- Which widgets it takes

const MergedShader* UIMergerDrawCall::mergedShaderOf(const UIWidget& widget, const UIDrawLook& look) const {
  if (!look.texture || widget.is<UITexture>()) return nullptr;
  const auto all = shaders();
  const auto found = std::ranges::find(all, GetShaderName(look.material, look.shader), &MergedShader::source);
  return found != all.end() ? &*found : nullptr;
}

size_t UIMergerDrawCall::slotOf(const Texture* texture) const {
  const auto holdsIt = [texture](const UIMergerDrawNode& node) { return node.texture == texture; };
  return size_t(std::ranges::find_if(mergerList, holdsIt) - mergerList.begin());
}

// Needs shader_, so callers test it first. Shaders mix only within a group other than 0. A new
// texture needs a free slot; a known one must agree on shining, since there is a single bit for
// the slot.
bool UIMergerDrawCall::canMerge(const UIWidget& widget, const UIDrawLook& look) const {
  const MergedShader* other = mergedShaderOf(widget, look);
  const size_t slot = slotOf(look.texture);
  return other && (other == shader_ || (other->group != 0 && other->group == shader_->group)) &&
         widget.isRectRender == isRectRender && widget.GetVertsNum() + m_hasMergerVertsCount < s_MaxVertsNum &&
         (slot == mergerList.size() ? slot < m_supportMergerTexNum
                                    : mergerList[slot].shines == (other->source == kLightShader));
}

void UIMergerDrawCall::AddMergerNode(UIWidget& widget, const UIDrawLook& look) {
  const size_t slot = slotOf(look.texture);
  if (slot == mergerList.size()) {
    const MergedShader* own = mergedShaderOf(widget, look);
    mergerList.push_back({look.texture, look.alphaTexture, own->source == kLightShader});
    if (own != shader_) {
      const MergedShader* first = &*std::ranges::find(shaders(), shader_->group, &MergedShader::group);
      // The merged form may change here: one begun with the Add shader that takes a plain
      // "Unlit/Transparent Colored" widget moves to the group's first row and needs another
      // material. A text joining plain widgets has the same merged form and needs none.
      mRebuildMat |= std::exchange(shader_, first)->merged != first->merged;
    }
    UpdatePropertyBlock();
  }
  // Counted here and not from the buffers, which are empty between refills.
  m_hasMergerVertsCount += widget.GetVertsNum();
  widget.mMergerIndex = int32_t(slot);
}

bool UIMergerDrawCall::TryInsert(UIWidget& widget, const UIDrawLook& look) {
  if (!shader_) return UIDrawCall::TryInsert(widget, look);
  if (!canMerge(widget, look)) return false;
  AddMergerNode(widget, look);
  UpdateBuffers(widget);
  return true;
}

bool UIMergerDrawCall::CanAddToDrawCall(UIWidget& widget) {
  return shader_ ? canMerge(widget, UIDrawLook::of(widget)) : UIDrawCall::CanAddToDrawCall(widget);
}

void UIMergerDrawCall::AddWidget(UIWidget& widget) {
  if (shader_) AddMergerNode(widget, UIDrawLook::of(widget));
}

void UIMergerDrawCall::UpdateBuffers(UIWidget& widget) {
  if (!shader_) return UIDrawCall::UpdateBuffers(widget);
  // The cast turns a negative index into a huge one, so a widget without a slot is skipped as
  // well.
  if (size_t(widget.mMergerIndex) >= mergerList.size()) return;
  const bool isText = GetShaderName(nullptr, widget.GetShader()) == kTextShader;
  // A text in slot 1 is shifted by (2, 2): (0.25, 0.5) becomes (2.25, 2.5). While coordinates stay
  // within 0..1, slots and text can't be confused.
  widget.geometry.WriteToMergerBuffers(buffers, Vec2(2 * widget.mMergerIndex, isText ? 2 : 0));
}

// --- Its material

void UIMergerDrawCall::UpdatePropertyBlock() {
  if (!shader_) return UIDrawCall::UpdatePropertyBlock();
  mBlock.clear();
  int lights = 0;  // a bit for each slot
  for (size_t slot = 0; slot < mergerList.size(); ++slot) {
    const std::string number = toText(int32_t(slot + 1));
    const auto& [texture, alphaTexture, shines] = mergerList[slot];
    // If slots 0 and 2 shine, this ends as 1 + 4 = 5.
    lights |= int(shines) << slot;
    // Names count from one, and the first has no number: slot 0 is _MainTex, slot 1 is _Texture2.
    mBlock.setTexture(propertyId(slot == 0 ? "_MainTex" : "_Texture" + number), texture.get());
    mBlock.setTexture(propertyId(slot == 0 ? "_MainTex_Alpha" : "_TextureAlpha" + number), alphaTexture.get());
  }
  mBlock.setInt(propertyId("_Lights"), lights);
}

Material* UIMergerDrawCall::CreateMaterial() {
  if (!shader_) return UIDrawCall::CreateMaterial();
  const std::string merged(shader_->merged);
  if (Material* held = UIDrawCallCache::GetCacheMaterials(merged)) return held;
  if (Shader* shader = PlumeHelper::GetShaderByName(merged)) return create<Material>(shader);
  LDebug::Error("Unknow UI Merger Shader:" + std::string(shader_->source) + "   " + merged);
  return nullptr;
}

void UIMergerDrawCall::CacheMaterial(Material& material) {
  if (!shader_) return UIDrawCall::CacheMaterial(material);
  if (!UIDrawCallCache::PushMaterialsToCache(material)) destroyNow(&material);
}

void UIMergerDrawCall::onDisabled() {
  // The base comes first: it gives the material back through CacheMaterial, which goes by shader_.
  // With shader_ already null, a merged material would land in the caches for plain ones.
  UIDrawCall::onDisabled();
  shader_ = nullptr;
  mergerList.clear();
  m_hasMergerVertsCount = 0;
}

void UIMergerDrawCall::describe(ClassOf<UIMergerDrawCall>& c) {
  c.name("Varnel.CommonSystem.UICommon.Merger.UIMergerDrawCall").base<UIDrawCall>();
}

void UIMergerDrawCallT2::describe(ClassOf<UIMergerDrawCallT2>& c) {
  c.name("Varnel.CommonSystem.UICommon.Merger.UIMergerDrawCallT2").base<UIMergerDrawCall>();
}

}  // namespace client
