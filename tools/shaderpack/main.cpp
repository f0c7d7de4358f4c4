// Packs assets/shaders for the client:
//   tools_shaderpack SOURCE_FOLDER OUTPUT_FOLDER
// writes allshaderes.assetbundle (sources and manifest), shaderindex.csv (the table of their numbers) and
// shaderpropertyinfo.bytes (the numbers of their properties in material files).
#include <cstdio>

#include "platform/gfx/material/shader_tables.h"
#include "platform/io/file.h"

using namespace platform;

int main(int count, char** arguments) {
  if (count != 3) {
    std::fprintf(stderr, "usage: tools_shaderpack SOURCE_FOLDER OUTPUT_FOLDER\n");
    return 2;
  }
  try {
    const std::string to = arguments[2];
    const ShaderPack::Files files = ShaderPack::readFolder(arguments[1]);
    const auto text = files.find("shaders.tsv");
    if (text == files.end()) throw BadData(std::string(arguments[1]) + " holds no shaders.tsv");
    ShaderManifest manifest = readShaderManifest(text->second);
    for (const std::string& fault : manifest.faults) std::fprintf(stderr, "%s\n", fault.c_str());
    if (!manifest.faults.empty()) return 1;
    numberShaders(manifest);

    makeFolders(to);
    replaceFile(joinPath(to, "allshaderes.assetbundle"), ShaderPack::writeArchive(files));
    replaceFile(joinPath(to, "shaderindex.csv"), shaderTable(manifest));
    replaceFile(joinPath(to, "shaderpropertyinfo.bytes"), propertyFile(manifest));
    std::printf("%zu shaders\n", manifest.rows.size());
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
