#include "ui/text/FontUsers.h"

#include <algorithm>
#include <map>

#include "ui/panels/UIPanel.h"
#include "ui/text/TextWidget.h"

namespace client {
namespace {

using Labels = std::map<int32_t, Ref<TextWidget>>;  // by instance id

std::map<int32_t, Labels>& mFontUsage() {
  static std::map<int32_t, Labels> usage;
  return usage;
}

}  // namespace

void FontUsers::add(int32_t font, TextWidget& label) {
  Font::textureRebuilt().addOnce(bind<&OnFontChanged>());
  mFontUsage()[font][label.instanceId()] = &label;
}

void FontUsers::remove(int32_t font, const TextWidget& label) {
  Labels& labels = mFontUsage()[font];
  labels.erase(label.instanceId());
  if (labels.empty()) mFontUsage().erase(font);
}

size_t FontUsers::count(int32_t font) {
  const auto found = mFontUsage().find(font);
  return found == mFontUsage().end() ? 0 : found->second.size();
}

void FontUsers::OnFontChanged(Font& font) {
  if (count(font.instanceId()) == 0) return;
  const Labels labels = mFontUsage()[font.instanceId()];  // printing may add and remove some
  std::vector<Ref<UIPanel>> panels;
  for (const auto& [id, label] : labels) {
    // A busy one has only asked for its glyphs so far.
    if (!label || label->busy_) continue;
    label->mChanged = true;
    if (!label->panel() || !label->drawCall()) continue;
    label->UpdateGeometry(UIRect::currentFrame());
    label->SetDirty();
    if (std::ranges::find(panels, Ref(label->panel())) == panels.end()) panels.push_back(label->panel());
  }
  // Their turn in this frame may be over.
  for (const Ref<UIPanel>& panel : panels)
    if (panel && !panel->batches.mRebuild) panel->batches.update();
}

}  // namespace client
