/*
 * Numbers the shaders and their properties and writes both lists out, one as a text table and one
 * as a binary file. numberShaders must run before shaderTable, which prints the numbers as they
 * stand. Property numbers follow the sorted names, so adding a property moves the numbers of those
 * that sort after it.
 */
#include "platform/gfx/material/shader_tables.h"

#include <algorithm>
#include <bit>
#include <set>

#include "platform/base/error.h"

namespace platform {

namespace {

constexpr int kFirstOwnNumber = 60000;

// Display requests carry these two numbers without meaning them. Were they to name a shader, every figure would be
// drawn with it.
constexpr int kForbidden[] = {6, 8};

template <class T>
void append(Bytes& to, T number) {
  // The bytes are copied as they lie in memory, and the file is little-endian.
  static_assert(std::endian::native == std::endian::little);
  const auto* bytes = reinterpret_cast<const uint8_t*>(&number);
  to.insert(to.end(), bytes, bytes + sizeof number);
}

}  // namespace

void numberShaders(ShaderManifest& manifest) {
  std::set<int> taken;
  // All numbers given in the manifest are collected first, so that the ones handed out below can't
  // collide with a later row.
  for (const ShaderRow& row : manifest.rows) {
    if (!row.id) continue;
    if (std::find(std::begin(kForbidden), std::end(kForbidden), row.id) != std::end(kForbidden))
      throw BadData(row.name + ": no shader may have the number " + std::to_string(row.id));
    if (!taken.insert(row.id).second) throw BadData(row.name + ": the number " + std::to_string(row.id) + " is taken");
  }
  int next = kFirstOwnNumber;
  for (ShaderRow& row : manifest.rows) {
    if (row.twin && !taken.contains(row.twin)) throw BadData(row.name + ": its twin is missing");
    // Tries numbers until one is free: if the manifest already uses 60000, the first row without a
    // number gets 60001.
    while (!row.id) {
      if (taken.insert(next).second) row.id = next;
      ++next;
    }
  }
}

std::string shaderTable(const ShaderManifest& numbered) {
  std::string out =
      "shaders\n"
      "控制列,名字,id,transparent,path\n"
      ",matname,matid,transid,path\n"
      ",string,int,int,string\n"
      "\n";
  for (const ShaderRow& row : numbered.rows)
    out += "," + row.name + "," + std::to_string(row.id) + "," + std::to_string(row.twin) + "," + row.name + "\n";
  return out;
}

std::map<std::string, int32_t> materialFileIds(const ShaderManifest& manifest) {
  // The map drops properties that several shaders share and sorts the names; numbers can be given
  // only after it is complete.
  std::map<std::string, int32_t> ids;
  for (const ShaderRow& row : manifest.rows)
    for (const ShaderProperty& p : row.properties) ids[propertyName(p.id)];
  int32_t number = 0;
  for (auto& [name, id] : ids) id = ++number;
  return ids;
}

Bytes propertyFile(const ShaderManifest& manifest) {
  const auto ids = materialFileIds(manifest);
  Bytes out;
  append(out, int32_t(ids.size()));
  for (const auto& [name, id] : ids) {
    // The length counts bytes, and no closing zero follows the name.
    append(out, int16_t(name.size()));
    out.insert(out.end(), name.begin(), name.end());
    append(out, id);
  }
  return out;
}

}  // namespace platform
