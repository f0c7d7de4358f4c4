#include "resources/tables/ResinfoWriter.h"

#include <unordered_map>

#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"

namespace client {

Bytes WriteResinfoFile(const std::vector<std::pair<std::string, CsvWrapper*>>& tables,
                       const std::vector<std::pair<std::string, Bytes>>& others) {
  // The game reads tables in this form only.
  struct Form {
    const bool before = std::exchange(GlobalConfig::s_bOpenFastCsvRead, true);
    ~Form() {
      GlobalConfig::s_bOpenFastCsvRead = before;
      CsvEx::ClearStringPool();
    }
  } form;
  std::unordered_map<std::string, int32_t> places;
  CsvEx::Texts texts;
  for (const auto& [name, table] : tables) {
    table->_Save(true);
    table->CollectStrPool(places, texts);
  }
  CsvEx::SetStringDic(std::move(places));

  KerrowStream file;
  file.WriteInt(int32_t(texts.size()));
  for (const std::string& text : texts) file.WriteString(text);
  file.WriteInt(int32_t(tables.size() + others.size()));
  const auto add = [&](const std::string& name, ByteView body) {
    file.WriteString(name);
    file.WriteInt(int32_t(body.size()));
    file.Write(body);
  };
  for (const auto& [name, table] : tables) {
    KerrowStream body;
    table->setIsCombinStr(true);
    table->Csv().SaveStreamBytes(body, table->mapSkipStrPool());
    add(name, body.GetBuffer());
  }
  for (const auto& [name, body] : others) add(name, body);
  return UtilCompress::CompressInZlib(file.GetBuffer());
}

}  // namespace client
