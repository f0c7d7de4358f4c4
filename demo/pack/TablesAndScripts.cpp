#include "demo/pack/TablesAndScripts.h"

#include <lua.hpp>
#include <memory>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/Sources.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "tools/tables/CsvHelper.h"

namespace client {

Bytes PackTables(const std::vector<std::string>& files) {
  for (const std::string& file : files) SourceTable{file};
  KerrowStream pack;
  CsvHelper::ChangeAllCsvToLess(pack, files);
  return UtilCompress::CompressInZlib(pack.GetBuffer());
}

void CheckScript(const std::string& file) {
  const std::string text = readText(file), name = "@" + file;
  int line = 0;
  for (const std::string_view one : splitViews(text, "\n"))
    if (++line; !isUtf8(one)) throw SourceError(file, line, "the text isn't UTF-8; save the script in this encoding");
  const std::unique_ptr<lua_State, void (*)(lua_State*)> lua(luaL_newstate(), lua_close);
  if (luaL_loadbuffer(lua.get(), text.data(), text.size(), name.c_str()) == 0) return;
  throw Error(lua_tostring(lua.get(), -1));  // begins with file and line
}

}  // namespace client
