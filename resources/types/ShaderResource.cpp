/*
 * Brings shaders to ShaderManager in one of two ways. With s_bDelayLoadShader the whole bundle is
 * handed over, which already counts as loaded; otherwise SetGameObject adds the shaders singly.
 */
#include "resources/types/ShaderResource.h"

#include "core/config/GlobalConfig.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/material/shader.h"
#include "platform/registry/registry.h"

namespace client {

bool ShaderResource::IsLoaded() const {
  return (GlobalConfig::s_bDelayLoadShader && m_bIsReadyAB) || m_nNumsMaterial > 0;
}

void ShaderResource::LoadNativeAsset(Bundle& assetBundle) {
  if (!GlobalConfig::s_bDelayLoadShader) return Resource::LoadNativeAsset(assetBundle);
  ShaderManager::Inst()->SetShaderAB(&assetBundle);
  m_bIsReadyAB = true;
}

void ShaderResource::SetGameObject(Object* obj) {
  if (auto* shader = as<Shader>(obj)) ShaderManager::Inst()->AddNewShader(shader);
}

bool ShaderResource::_LoadByCustom() {
  // This is the manager's total, and while it is 0 the resource doesn't count as loaded, unless
  // the bundle was handed over.
  m_nNumsMaterial = ShaderManager::Inst()->GetLoadedShaderNums();
  return true;
}

}  // namespace client
