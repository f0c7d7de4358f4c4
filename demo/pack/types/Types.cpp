/*
 * Pairs each type of resource with the function that packs it and, for some, with one that finds
 * further rows in the same source; FindPackType looks them up. It also keeps what jobs share: the
 * managers, made at the first NeedPackManagers, and the glTF file opened last. Both last until
 * EndPackManagers, though another path replaces the file sooner. CheckBundle turns the first fault
 * of a bundle into an error at its file and line.
 */
#include "demo/pack/types/Types.h"

#include <algorithm>
#include <regex>

#include "core/pools/PoolManager.h"
#include "core/tables/CsvWrapperManager.h"
#include "demo/pack/GltfFile.h"
#include "demo/pack/ShaderNumbers.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "graphics/TextureManager.h"
#include "platform/assets/bundle.h"
#include "platform/base/number.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/io/file.h"

namespace client {

// Each tells in its file what its source is.
Bytes PackAnimationEvents(PackJob& job);
Bytes PackAtlas(PackJob& job);
// Packs fonts, textures and videos, and PackSound falls back on it for a sound that isn't a
// folder.
Bytes PackBundle(PackJob& job);
Bytes PackCompanions(PackJob& job);
Bytes PackCustom(PackJob& job);
std::vector<SourceRow> LanguageRows(const SourceRow& one, const Sources& content);
Bytes PackView(PackJob& job);

Bytes PackCut(PackJob& job);
std::vector<SourceRow> FlightsOfCut(const SourceRow& cut, const Sources& content);
Bytes PackEffects(PackJob& job);
Bytes PackFloatStrings(PackJob& job);
Bytes PackEnvironment(PackJob& job);
Bytes PackMovie(PackJob& job);
Bytes PackSound(PackJob& job);
Bytes PackSoundConfig(PackJob& job);

Bytes PackClip(PackJob& job);
Bytes PackMap(PackJob& job);
std::vector<SourceRow> GroundOfMap(const SourceRow& one, const Sources& content);
Bytes PackMaterial(PackJob& job);
Bytes PackSpriteAnimation(PackJob& job);
std::vector<SourceRow> SpritesOfFigure(const SourceRow& model, const Sources& content);
// Models, effects and 2D skeletons share this one; only models also yield rows, through
// SpritesOfFigure.
Bytes PackTemplate(PackJob& job);
Bytes PackTerrainElements(PackJob& job);

namespace {

Bytes PackShaders(PackJob& job) { return ShaderPack::writeArchive(ShaderPack::readFolder(job.source)); }

// clang-format off
constexpr PackType types[] = {
    {eResType::eAnim, PackClip},
    {eResType::eAnimEvent, PackAnimationEvents},
    {eResType::eConcomitant, PackCompanions},
    {eResType::eCustom, PackCustom, LanguageRows},
    {eResType::eCutScene, PackCut, FlightsOfCut},
    {eResType::eEffect, PackTemplate},
    {eResType::eElement, PackEffects},
    {eResType::eEnvironment, PackEnvironment},
    {eResType::eFloatString, PackFloatStrings},
    {eResType::eFont, PackBundle},
    {eResType::eMaterial, PackMaterial},
    {eResType::eModel, PackTemplate, SpritesOfFigure},
    {eResType::eOriginMovie, PackMovie},
    {eResType::ePlumeResource, PackView},
    {eResType::eSceneCfg, PackMap, GroundOfMap},
    {eResType::eShader, PackShaders},
    {eResType::eSkeletonModel2D, PackTemplate},
    {eResType::eSound, PackSound},
    {eResType::eSoundConfig, PackSoundConfig},
    {eResType::eSprite, PackSpriteAnimation},
    {eResType::eTerrainElement, PackTerrainElements},
    {eResType::eTex, PackBundle},
    {eResType::eUIAtlas, PackAtlas},
    {eResType::eUIFont, PackView},
    {eResType::eUITex, PackBundle},
    {eResType::eVideo, PackBundle},
};
// clang-format on

struct Managers {
  // Built in this order and destroyed in reverse. The constructor's body runs when all four exist,
  // as it fills the tables and shaders.
  PoolManager pools;
  CsvWrapperManager tables;
  TextureManager textures;
  ShaderManager shaders;

  Managers() {
    ShaderNumbers().install(tables, shaders);
    PrimitiveFactory::InitPrimitiveMesh();
  }
};
std::unique_ptr<Managers> managers;
// The path and its file; an empty path while none is open.
std::pair<std::string, std::shared_ptr<GltfFile>> opened;

}  // namespace

// The result points into the constant table, so it stays valid and nobody has to free it.
const PackType* FindPackType(eResType type) {
  const auto found = std::ranges::find(types, type, &PackType::type);
  return found == std::end(types) ? nullptr : found;
}

void NeedPackManagers() {
  if (!managers) managers = std::make_unique<Managers>();
}
void EndPackManagers() {
  // The file is let go first, while the managers still exist for whatever is released with it.
  opened = {};
  managers = nullptr;
}

std::shared_ptr<GltfFile> OpenGltf(const std::string& path) {
  // Whoever still holds the former file keeps it alive through the shared pointer. The new one is
  // read before the assignment, so if that throws, the former stays.
  if (opened.first != path) opened = {path, std::make_shared<GltfFile>(path)};
  return opened.second;
}

// A fault reads "panel.tree.json: JSON: parse error at line 3, column 5: ...".
void CheckBundle(Bundle& bundle, const std::string& source) {
  const std::vector<std::string> faults = bundle.check();
  if (faults.empty()) return;
  // The groups are the file, the line and the message: the fault above gives "panel.tree.json",
  // "3" and the text after "column 5: ". The parts about JSON and the line may be missing, and the
  // message may span several lines.
  static const std::regex form(R"(([^:]*): (?:JSON: .* at )?(?:line (\d+)(?:, column \d+)?: )?([^]*))");
  std::smatch parts;
  std::regex_match(faults.front(), parts, form);
  // In a folder the named file is blamed, otherwise the source itself. A fault without a line gets
  // 0. The matches point into the list of faults, which therefore has to live until here.
  throw SourceError(folderExists(source) ? joinPath(source, parts[1].str()) : source,
                    parseInt32(parts[2].str()).value_or(0), parts[3]);
}

}  // namespace client
