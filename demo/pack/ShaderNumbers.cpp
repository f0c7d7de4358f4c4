/*
 * Numbers the shaders of the manifest once and makes both the text table and the property data
 * from that one numbering; install() then hands the two to the managers, so that they agree.
 */
#include "demo/pack/ShaderNumbers.h"

#include "core/streams/KerrowStream.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/material/shader_tables.h"
#include "platform/io/file.h"

namespace client {

ShaderNumbers::ShaderNumbers() {
  ShaderManifest shaders = readShaderManifest(readText("assets/shaders/shaders.tsv"));
  numberShaders(shaders);
  table = shaderTable(shaders);
  properties = propertyFile(shaders);
}

void ShaderNumbers::install(CsvWrapperManager& tables, ShaderManager& shaders) const {
  tables.AddCSVCreate(eAllCSV::eShaderIndex, "shaderindex", ShaderindexCsv::CreateCSV);
  const auto index = tables.GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex);
  index->LoadByString(table);
  shaders.InitSingleton();
  shaders.PreLoadShader();
  // The table must have been loaded by now, as its rows tell which shaders to add; a row whose
  // path finds none is passed over.
  for (const auto& [id, row] : index->GetAllCSV())
    if (Shader* shader = Shader::find(row->strPath)) shaders.AddNewShader(shader);
  KerrowStream stream = KerrowStream::Over(properties);
  shaders.ReadPropertyData(stream);
}

}  // namespace client
