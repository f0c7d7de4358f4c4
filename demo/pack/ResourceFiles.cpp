#include "demo/pack/ResourceFiles.h"

#include <lua.hpp>

#include "core/KerrowStream.h"
#include "core/UtilCompress.h"
#include "demo/pack/Sources.h"
#include "platform/assets/bundle.h"
#include "platform/base/pack.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/io/file.h"
#include "tools/tables/CsvHelper.h"

namespace client {

// Every file is opened as the client will open it.
static Bytes bundle(const ResInfo& row, const std::string& source) {
  ZipWriter zip;
  if (folderExists(source)) {
    for (const std::string& file : listFiles(source, "*", true))
      zip.add(file.substr(joinPath(source, "").size()), readFile(file));
  } else {
    const std::string name = fileName(source);
    const size_t point = name.find('.');
    if (point == name.npos) throw SourceError(source, 0, "the file needs an extension");
    zip.add(row.m_OrgName + name.substr(point), readFile(source), 1);
  }
  Bytes archive = zip.finish();
  Ref<Bundle> opened = Bundle::open(archive, row.m_OrgName);
  if (!opened) throw SourceError(source, 0, "the bundle can't be opened");
  const std::vector<std::string> faults = opened->check();
  opened->unload(true);
  if (!faults.empty()) throw SourceError(source, 0, faults.front());
  return archive;
}

Bytes PackResource(const ResInfo& row, const std::string& source) {
  switch (row.m_Type) {
    case eResType::eShader:
      return ShaderPack::writeArchive(ShaderPack::readFolder(source));
    case eResType::eTex:
    case eResType::eUITex:
    case eResType::ePlumeResource:
    case eResType::eUIAtlas:
    case eResType::eUIFont:
    case eResType::eFont:
    case eResType::eVideo:
      return bundle(row, source);
    case eResType::eCustom:
      return UtilCompress::CompressInZlib(readFile(source));
    default:
      throw SourceError(source, 0, "nothing packs resources of the type " + ResType::Type2String(row.m_Type) + " yet");
  }
}

Bytes PackTables(const std::vector<std::string>& files) {
  for (const std::string& file : files) SourceTable{file};
  KerrowStream pack;
  CsvHelper::ChangeAllCsvToLess(pack, files);
  return UtilCompress::CompressInZlib(pack.GetBuffer());
}

void CheckScript(const std::string& file) {
  const std::string text = readText(file), name = "@" + file;
  const std::unique_ptr<lua_State, void (*)(lua_State*)> lua(luaL_newstate(), lua_close);
  if (luaL_loadbuffer(lua.get(), text.data(), text.size(), name.c_str()) == 0) return;
  throw Error(lua_tostring(lua.get(), -1));  // begins with file and line
}

}  // namespace client
