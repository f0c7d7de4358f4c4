/*
 * Runs the numbers that pop up and the panels, and collects both into two sprite batches that are
 * filled anew for each frame. Play puts a number behind the live ones in m_listEffect, and
 * UpdateNumbers moves those that go on to the front, so that ended ones leave their slots for
 * reuse. Panels are shared with whoever created them and leave the list after they are destroyed.
 * The atlas has to be set before Play, which looks up its sprites there.
 */
#include "objects/FloatStringEffectManager.h"

#include <set>

#include "core/Classes.h"
#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "objects/floating/FloatStringResource.h"
#include "objects/floating/Image3DText.h"
#include "platform/base/log.h"
#include "platform/gfx/text/font.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

FloatStringEffectManager::FloatStringEffectManager()
    : SingletonOf(true, eSingletonInitDeclare::eFloatStringEffectManager, eSingletonDeclare::eFloatStringEffectManager),
      mImage3DTextManager(std::make_unique<Image3DTextManager>()) {}
// The atlas is reached through a static function and is no member, so it has to be emptied
// explicitly.
FloatStringEffectManager::~FloatStringEffectManager() { Atlas::GetInst() = {}; }

void FloatStringEffectManager::describe(ClassOf<FloatStringEffectManager>& c) {
  c.name("FloatStringEffectManager").open("Inst", &Inst);
  c.msg("GetFloatStringCount", &FloatStringEffectManager::GetFloatStringCount);
  c.msg("Get3DUICount", &FloatStringEffectManager::Get3DUICount);
  FOR_SCRIPTS(SetFont, SetFontName, CreateImage3DPanel, CreateImage3DText, CreateImage3DSprite,
              CreateImage3D9GridsSprite, CreateImage3DProgress, CreateImage3DFrameEffect);
}

void FloatStringEffectManager::InitSingleton() {
  if (GlobalConfig::s_EngineMode == 0)
    CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::eFloatString, "floatstring", FloatStringCsv::CreateCSV);
}

void FloatStringEffectManager::UnInitSingleton() {
  // The tables' manager may be gone by now, so its pointer is tested first.
  if (CsvWrapperManager* tables = CsvWrapperManager::Inst()) tables->RemoveCSV(int32_t(eAllCSV::eFloatString));
  m_listEffect.clear();
  // Has to go to 0 along with the list, or Play would take a slot beyond its end.
  m_live = 0;
  mListPanel.clear();
  // A new manager takes the old one's place rather than null, since PrepareRender and the font
  // setters use the pointer without a test.
  mImage3DTextManager = std::make_unique<Image3DTextManager>();
  m_batches.trans.SetMaterial(nullptr);
  m_batches.unTrans.SetMaterial(nullptr);
}

void FloatStringEffectManager::SetUIAtlas(std::span<const AtlasInfo> infos, Material* mater, eCombineType eType) {
  Atlas::GetInst().SetAtlas(infos, eType);
  if (UICombineSpriteList* batch = m_batches.of(eType))
    batch->SetMaterial(mater);
  else
    LDebug::Error("暂时没得支持");
}

// Panels lie below numbers.
void FloatStringEffectManager::PrepareRender() {
  // The batches are cleared before anything is collected and updated after everything is, as
  // panels and numbers both add to them in between.
  m_batches.trans.Clear();
  m_batches.unTrans.Clear();
  std::erase_if(mListPanel, [](const auto& panel) { return panel->IsDestroyed(); });
  for (const auto& panel : mListPanel) {
    panel->Update(GlobalConfig::DTime());
    panel->CollectAllData(m_batches);
  }
  UpdateNumbers();
  mImage3DTextManager->Update();
  m_batches.trans.Update();
  m_batches.unTrans.Update();
}

// --- Numbers

// Looked up each time, as an update may bring another table and other clips.
static std::shared_ptr<const AnimationClipData> clipOf(const std::string& effectName) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const ResourcePtr resource = resources.GetResource(DataConfig::s_FloatString);
  if (!resource) return nullptr;
  const auto* clips = dynamic_cast<const FloatStringResource*>(resource.get());
  const auto table = FloatStringCsv::Table();
  const FLOATSTRING_STRUCT* row = table->m_MapCsv.find(effectName);
  static std::set<std::string> told;  // once for each: a fight may show many
  if (!row && told.insert(effectName).second)
    logWarning("tables/floatstring.csv has no effect \"" + effectName + "\"");
  auto clip = clips && row ? clips->FindClip(row->strResName) : nullptr;
  // The clip has been looked up by now, and its shared pointer goes on holding it after the
  // resource is given back.
  resources.UnLoadResource(resource);
  return clip;
}

void FloatStringEffectManager::SetFlowEffect(std::span<const int32_t> flow, const std::string& effectName,
                                             const DisplayObjectVx* target, eBoneName posName, Vec3 PosOffset) {
  Play(flow, clipOf(effectName), Image3DPlace(target, posName) + PosOffset);
}

void FloatStringEffectManager::Play(std::span<const int32_t> flow, std::shared_ptr<const AnimationClipData> clip,
                                    Vec3 anchor) {
  // The count is tested before the new number joins, so with a limit of 30 a call at 30 still adds
  // one, and a call at 31 does nothing.
  if (!clip || GetFloatStringCount() > GlobalConfig::s_FloatStringMaxRenderCount) return;
  // The list grows only when every slot is live. With 5 slots and 3 live, slot 3 is used again and
  // m_live becomes 4. Growing may move the effects, so no reference to one may be kept across
  // calls.
  if (m_live == m_listEffect.size()) m_listEffect.emplace_back();
  Image3DFloatStringEffect& effect = m_listEffect[m_live++];
  effect.Play(std::move(clip), anchor);
  for (const int32_t key : flow)
    if (const AtlasInfo* sprite = Atlas::GetInst().Require(key, eCombineType::eCT_ImageTrans)) effect.AddImage(*sprite);
}

void FloatStringEffectManager::UpdateNumbers() {
  // Swaps rather than erases, which keeps the order of the live ones and the ended ones' slots. If
  // B of A, B, C has ended, C changes places with it: the list is A, C, B and kept is 2.
  size_t kept = 0;
  for (size_t i = 0; i < m_live; ++i) {
    Image3DFloatStringEffect& effect = m_listEffect[i];
    if (effect.IsFinished()) continue;
    effect.Update(GF::FrameBegin());
    // One that ends in this very update is not drawn but still counts as live until the next
    // frame. Collecting comes before the swap, after which the reference stands for another
    // effect.
    if (!effect.IsFinished()) effect.CollectAllData(m_batches);
    if (kept != i) std::swap(m_listEffect[kept], effect);
    ++kept;
  }
  m_live = kept;
}

// --- Panels

void FloatStringEffectManager::SetFont(Font* font) { mImage3DTextManager->SetFont(font); }
void FloatStringEffectManager::SetFontName(const std::string& sFontName) {
  mImage3DTextManager->SetFontName(sFontName);
}
std::shared_ptr<Image3DText> FloatStringEffectManager::CreateImage3DText() {
  return mImage3DTextManager->CreateImage3DText();
}

// A destroyed panel stays in the list until the next PrepareRender, so the size of the list could
// be too high.
int32_t FloatStringEffectManager::Get3DUICount() const {
  return int32_t(std::ranges::count_if(mListPanel, [](const auto& panel) { return !panel->IsDestroyed(); }));
}

}  // namespace client
