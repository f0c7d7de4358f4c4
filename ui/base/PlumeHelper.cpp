/*
 * Finds the interface's shaders, by number in the shader manager first and by name otherwise. The
 * default shaders are kept after the first successful lookup, while GetShaderByName searches on
 * each call. The material queries accept null and answer with false or none.
 */
#include "ui/base/PlumeHelper.h"

#include "core/config/GlobalConfig.h"
#include "graphics/ShaderManager.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader.h"

namespace client {

namespace {

// The interface may be drawn before the shaders' bundle has come: then by those that the program was installed with.
Shader* byIdOrName(int32_t id, std::string_view name) {
  ShaderManager* manager = ShaderManager::Inst();
  // -1 stands for no number and goes straight to the search by name, as does a missing manager.
  Shader* shader = manager && id != -1 ? manager->GetShader(id) : nullptr;
  return shader ? shader : Shader::find(name);
}

}  // namespace

Shader* PlumeHelper::DefaultShader() {
  static Ref<Shader> m_defShader;
  // An empty reference makes the next call search again; once filled, it stays, whatever the flag
  // says later.
  if (!m_defShader)
    m_defShader = GlobalConfig::s_bUIDrawCallUseT2 ? byIdOrName(s_DefaultShaderT2ID, "Unlit/T2/Transparent Colored_T2")
                                                   : byIdOrName(s_DefaultShaderID, "Unlit/Transparent Colored");
  return m_defShader.get();
}

Shader* PlumeHelper::DefaultPhotoShader() {
  static Ref<Shader> m_photoShader;
  if (!m_photoShader) m_photoShader = byIdOrName(s_DefaultPhotoShaderID, "varnel/ui/photo");
  return m_photoShader.get();
}

Shader* PlumeHelper::GetShaderByName(std::string_view name) {
  const ShaderManager* manager = ShaderManager::Inst();
  return byIdOrName(manager ? manager->GetShaderIdByName(name) : -1, name);
}

bool PlumeHelper::isPremultiplied(const Shader* shader) {
  // The shader's name alone decides, with this exact spelling, so renaming a shader can change the
  // answer.
  return shader && shader->name().find("Premultiplied") != std::string::npos;
}

bool PlumeHelper::isPremultiplied(const Material* material) { return material && isPremultiplied(&material->shader()); }

Texture* PlumeHelper::alphaTextureOf(const Material* material) {
  static const int ID_MainTex_Alpha = propertyId("_MainTex_Alpha");
  // The property is checked first, because not every shader declares it.
  return material && material->hasProperty(ID_MainTex_Alpha) ? material->getTexture(ID_MainTex_Alpha) : nullptr;
}

}  // namespace client
