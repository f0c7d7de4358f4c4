/*
 * Turns the source of one resource into the bytes that the client loads, by the type of its row.
 * Pictures, fonts and the like become zip bundles; models, effects and materials are loaded from
 * their folder and written out again by tokenFile(), which also collects the numbers of the
 * resources they refer to. Both ways open the bundle and check it, so a fault surfaces here with
 * file and line. Tables and scripts have functions of their own at the end.
 */
#include "demo/pack/ResourceFiles.h"

#include <algorithm>
#include <lua.hpp>
#include <regex>

#include "core/pools/PoolManager.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "core/tables/CsvWrapperManager.h"
#include "demo/pack/ObjFile.h"
#include "demo/pack/ShaderNumbers.h"
#include "demo/pack/Sources.h"
#include "demo/pack/TemplateFile.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "graphics/TextureManager.h"
#include "platform/assets/bundle.h"
#include "platform/assets/importer.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/io/file.h"
#include "tools/tables/CsvHelper.h"

namespace client {

// Opens everything as the client will. A fault reads "panel.tree.json: JSON: parse error at line 3, column 5: ...".
static void check(Bundle& bundle, const std::string& source) {
  const std::vector<std::string> faults = bundle.check();
  if (faults.empty()) return;
  // Three parts: the file, the line if there is one, and the message. The fault above gives
  // "panel.tree.json", 3 and what follows the column; without a line the number is 0.
  static const std::regex form(R"(([^:]*): (?:JSON: .* at )?(?:line (\d+)(?:, column \d+)?: )?([^]*))");
  std::smatch parts;
  std::regex_match(faults.front(), parts, form);
  throw SourceError(folderExists(source) ? joinPath(source, parts[1].str()) : source,
                    parseInt32(parts[2].str()).value_or(0), parts[3]);
}

static Bytes bundle(const ResInfo& row, const std::string& source) {
  ZipWriter zip;
  if (folderExists(source)) {
    for (const std::string& file : listFiles(source, "*", true))
      zip.add(file.substr(joinPath(source, "").size()), readFile(file));
  } else {
    const std::string name = fileName(source);
    const size_t point = name.find('.');
    if (point == name.npos) throw SourceError(source, 0, "the file needs an extension");
    const bool picture = row.m_Type == eResType::eTex || row.m_Type == eResType::eUITex;
    if (const Importer* importer = findImporter(name);
        picture && (!importer || importer->makes != &classOf<Texture2D>()))
      throw SourceError(source, 0, "a picture is a .png or .jpg file");
    // The file takes the resource's name and keeps everything from its first point on:
    // "sky.clamped.png" for the resource "night" becomes "night.clamped.png".
    zip.add(row.m_OrgName + name.substr(point), readFile(source), 1);
  }
  Bytes archive = zip.finish();
  Ref<Bundle> opened = Bundle::open(archive, row.m_OrgName);
  if (!opened) throw SourceError(source, 0, "the bundle can't be opened");
  check(*opened, source);
  opened->unload(true);
  return archive;
}

// --- Object templates and materials

// What writers of such files ask.
struct ResourcePacker::Managers {
  PoolManager pools;
  CsvWrapperManager tables;
  TextureManager textures;
  ShaderManager shaders;

  Managers() {
    ShaderNumbers().install(tables, shaders);
    PrimitiveFactory::InitPrimitiveMesh();
    AddObjImporter();
  }
};

ResourcePacker::ResourcePacker(ResourceNumbers numbers) : numbers_(std::move(numbers)) {}
// Stands here because Managers is a complete type only in this file, and destroying `managers_`
// needs that.
ResourcePacker::~ResourcePacker() = default;

namespace {

// Finds the resources by which a file refers to other files.
class Needs {
 public:
  Needs(std::string source, const ResourceNumbers& numbers) : source_(std::move(source)), numbers_(numbers) {}

  int32_t numberOf(const Object& object) {
    const bool texture = object.is<Texture>();
    int32_t id = 0;
    // A texture is looked for as eTex first and as eUITex only if that gives 0, which stands for
    // no resource.
    for (const eResType type :
         texture ? std::vector{eResType::eTex, eResType::eUITex} : std::vector{eResType::eMaterial})
      if (id == 0) id = numbers_(type, object.name());
    if (id == 0)
      throw SourceError(source_, 0,
                        "it needs a resource \"" + object.name() + "\" of the type " + (texture ? "tex" : "material"));
    // Each number is listed once, in the order of first use, however often the file refers to it.
    if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    return id;
  }

  std::vector<int32_t> ids;

 private:
  const std::string source_;
  const ResourceNumbers& numbers_;
};

}  // namespace

PackedResource ResourcePacker::tokenFile(const ResInfo& row, const std::string& source) {
  if (!managers_) managers_ = std::make_unique<Managers>();
  const bool material = row.m_Type == eResType::eMaterial;
  // A material is opened together with the whole folder it lies in, so a fault in a neighbouring
  // file stops it too.
  const std::string folder = material ? parentFolder(source) : source;
  if (!folderExists(folder)) throw SourceError(source, 0, "a model is a folder");
  const Ref<Bundle> bundle = Bundle::openFolder(folder, row.m_OrgName);
  check(*bundle, folder);

  Needs needs(source, numbers_);
  const NumberOf numberOf = [&needs](const Object& object) { return needs.numberOf(object); };
  Bytes file;
  if (material) {
    const std::string name = fileName(source);
    // The asset's name ends at the first point: "cloth.material.json" is loaded as "cloth".
    const auto* found = bundle->load<Material>(name.substr(0, name.find('.')));
    if (!found) throw SourceError(source, 0, "a material is a .material.json file");
    KerrowStream out;
    WriteMaterial(out, *found, numberOf);
    file = out.PopBuffer();
  } else {
    const auto* root = bundle->load<SceneObject>(row.m_OrgName);
    if (!root) throw SourceError(source, 0, "there is no " + row.m_OrgName + ".tree.json");
    file = WriteTemplate(*root, TemplateForm::Combined, numberOf);
  }
  // Not before the file is written, since the material or tree belongs to the bundle. The numbers
  // are complete by then as well, as the writers ask for them through `numberOf`.
  bundle->unload(true);
  return {std::move(file), std::move(needs.ids)};
}

PackedResource ResourcePacker::pack(const ResInfo& row, const std::string& source) {
  switch (row.m_Type) {
    case eResType::eShader:
      // Here, as for bundles and eCustom, the list of needed resources stays empty; tokenFile()
      // alone fills it.
      return {ShaderPack::writeArchive(ShaderPack::readFolder(source))};
    case eResType::eTex:
    case eResType::eUITex:
    case eResType::ePlumeResource:
    case eResType::eUIAtlas:
    case eResType::eUIFont:
    case eResType::eFont:
    case eResType::eVideo:
      return {bundle(row, source)};
    case eResType::eModel:
    case eResType::eEffect:
    case eResType::eMaterial:
      return tokenFile(row, source);
    case eResType::eCustom:
      return {UtilCompress::CompressInZlib(readFile(source))};
    default:
      throw SourceError(source, 0, "nothing packs resources of the type " + ResType::Type2String(row.m_Type) + " yet");
  }
}

Bytes PackTables(const std::vector<std::string>& files) {
  // Each table is opened and dropped again before the pack is begun, so what its constructor
  // throws comes before any conversion.
  for (const std::string& file : files) SourceTable{file};
  KerrowStream pack;
  CsvHelper::ChangeAllCsvToLess(pack, files);
  return UtilCompress::CompressInZlib(pack.GetBuffer());
}

void CheckScript(const std::string& file) {
  // The "@" tells Lua that the chunk's name is a file, so that its messages start with the path
  // and the line.
  const std::string text = readText(file), name = "@" + file;
  int line = 0;
  // Tested line by line to learn the number. The cut can't split a character, as UTF-8 has no
  // newline byte inside a longer sequence.
  for (const std::string_view one : splitViews(text, "\n"))
    if (++line; !isUtf8(one)) throw SourceError(file, line, "the text isn't UTF-8; save the script in this encoding");
  const std::unique_ptr<lua_State, void (*)(lua_State*)> lua(luaL_newstate(), lua_close);
  // This compiles the script without running it, so it finds errors of syntax, and the state needs
  // no libraries. On failure the message lies on top of the stack and is read before the state is
  // closed.
  if (luaL_loadbuffer(lua.get(), text.data(), text.size(), name.c_str()) == 0) return;
  throw Error(lua_tostring(lua.get(), -1));  // begins with file and line
}

}  // namespace client
