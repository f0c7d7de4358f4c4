/*
 * Loads shaders from a bundle and files them under the number that the shader index gives to their
 * name. PreLoadShader has to come first: it keeps the table rows, where LoadShaderFromAB finds the
 * paths, and the names by which AddNewShader recognises a shader. Once SetShaderAB has set a
 * bundle, SingletonUpdate walks through the index, while GetShader loads a missing number at once.
 * Both fill m_mats through AddNewShader, which also links a shader to its transparent twin.
 */
#include "graphics/ShaderManager.h"

#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "platform/assets/bundle.h"
#include "platform/base/log.h"
#include "platform/gfx/material/property_id.h"
#include "platform/gfx/material/shader.h"

namespace client {

void ShaderManager::InitSingleton() {
  RenderConfig::s_nArrTexId = {propertyId(s_MainTexName), propertyId(s_NameTexTwo), propertyId(s_NameTexThree),
                               propertyId(s_NameTexFour)};
  RenderConfig::s_nColorId = propertyId(GlobalConfig::s_COLOR);
  RenderConfig::s_nEffectSymbol = propertyId(GlobalConfig::s_EffectSymbol);
}

void ShaderManager::UnInitSingleton() {
  m_dicShaderName2ID.clear();
  m_dicTransparentSet.clear();
  m_mats.clear();
}

void ShaderManager::PreLoadShader() {
  const auto csv = CsvWrapperManager::Inst()->GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex);
  m_dShaderInfos = csv->GetAllCSV();
  for (const auto& [id, info] : m_dShaderInfos) {
    // Comes before AddNewShader, which looks the name up here and ignores a shader that it can't
    // find.
    m_dicCsvShaderName2ID.set(info->sMatname, id);
    if (!GlobalConfig::UseDevelop())
      m_dicShaderName2ID.set(info->sMatname, id);
    else if (Shader* shader = Shader::find(info->sMatname))
      AddNewShader(shader);
  }
}

void ShaderManager::SetShaderAB(Bundle* ab) {
  m_shaderAB = ab;
  if (!ab) return;
  m_vShaderIDs = CsvWrapperManager::Inst()->GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex)->GetShaderIDs();
  m_nLoadIndex = 0;
}

void ShaderManager::SingletonUpdate(float, float) {
  if (!m_shaderAB || m_nLoadIndex >= m_vShaderIDs.size()) return;
  // The index moves on even if the load fails, so a bad entry isn't tried again here; GetShader
  // tries again at each request.
  const int32_t id = m_vShaderIDs[m_nLoadIndex++];
  if (!m_mats.contains(id)) LoadShaderFromAB(id, true);
}

void ShaderManager::LoadShaderFromAB(int32_t uID, bool bLoadTransShader) {
  const auto info = row(uID);
  if (!m_shaderAB || !info) return;
  if (!info->strPath.empty())
    if (Shader* shader = m_shaderAB->load<Shader>(info->strPath)) AddNewShader(shader);
  // The twin is loaded with false, so the recursion ends after one step even if two rows name each
  // other.
  if (bLoadTransShader && info->strTransId > 0) LoadShaderFromAB(info->strTransId, false);
}

void ShaderManager::AddNewShader(Shader* shader) {
  const int32_t* id = m_dicCsvShaderName2ID.find(shader->name());
  if (!id) return;
  // Filed under the number of its own name, not the one asked for: GetShader finds it only if the
  // asset's name equals sMatname in that row.
  m_mats.set(*id, shader);
  m_dicShaderName2ID.add(shader->name(), *id);
  if (const int32_t twin = row(*id)->strTransId) m_dicTransparentSet.add(shader->instanceId(), twin);
}

Shader* ShaderManager::GetShader(int32_t uID) {
  if (!m_mats.contains(uID)) LoadShaderFromAB(uID, true);
  return m_mats.get(uID).get();
}

Shader* ShaderManager::GetTransparentShader(const Shader* shader) const {
  const int32_t* twin = shader ? m_dicTransparentSet.find(shader->instanceId()) : nullptr;
  return twin ? m_mats.get(*twin).get() : nullptr;
}

Shader* ShaderManager::GetRtReplaceShader(Shader* shader) const {
  if (!shader) return nullptr;
  if (const Ref<Shader>* replacement = m_dRtRelpaceShader.find(shader->name())) return replacement->get();
  logWarning("没有找到替换的RenderTarget shader --" + shader->name());
  return shader;
}

bool ShaderManager::ReadPropertyData(KerrowStream& stream) {
  const int32_t count = stream.ReadCount(6, KerrowStream::kIsNone);
  for (int32_t i = 0; i < count; ++i) {
    const std::string name = stream.ReadASCIIString();
    const int32_t id = stream.ReadInt();
    m_dicProName2EngineID.set(name, id);
    // If a file pairs "_MainTex" with 12, then 12 leads to propertyId("_MainTex") from here on.
    m_dicProEngineID2CorvaID.set(id, propertyId(name));
  }
  return true;
}

}  // namespace client
