// Makes the file that ResinfoResource reads: the engine's tables in one, with their texts in common. For the packer.
//
//   AllResinfo_Csv resources;
//   resources.ReCreateCSVTitle();
//   resources.AddRes(row);
//   replaceFile(path, WriteResinfoFile({{"resinfo", &resources}}));
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/tables/CsvWrapper.h"

namespace client {

// The tables with their names in AllCSV, each with its titles and records; and entries that are no tables, as they are.
Bytes WriteResinfoFile(const std::vector<std::pair<std::string, CsvWrapper*>>& tables,
                       const std::vector<std::pair<std::string, Bytes>>& others = {});

}  // namespace client
