/*
 * Builds a material from a stream: name, shader, a pass switch, the render queue, then a counted
 * list of properties. The base class reads this common layout and calls LoadSingleTexture wherever
 * a texture is due; the subclasses take it from needed resources or from the template's list. They
 * read from the same stream, so they must consume exactly what the file holds there. A texture
 * that isn't found becomes the pink one and reading goes on.
 */
#include "resources/loaders/MaterialLoader.h"

#include "core/config/GlobalConfig.h"
#include "graphics/ShaderManager.h"
#include "graphics/ShaderPropertyType.h"
#include "platform/registry/registry.h"
#include "resources/types/ErrorTex.h"

namespace client {

namespace {

Texture* pink() { return ErrorTex::GetErrorTex(GlobalConfig::s_PINKERROR).get(); }

// The shortest property is an id, a type and a float: 4 + 4 + 4 bytes.
constexpr uint32_t kSmallestProperty = 12;

}  // namespace

Steps MaterialLoaderBase::_Parse(int32_t token) {
  if (token != FLAG_MATERIAL_DATA_TOKEN) UnknownToken(token);
  const std::string name = m_stream->ReadASCIIString();
  const int32_t shaderId = m_stream->ReadInt();
  Shader* shader = ShaderManager::Inst()->GetShader(shaderId);
  if (!shader) Fail("错误的shaderid " + toText(shaderId) + " 资源" + m_sResourceName);
  // A second data block replaces the material of the first, which this loader owns.
  destroyNow(m_resultMaterial);
  m_resultMaterial = create<Material>(shader);
  Material& material = *m_resultMaterial;
  material.setName(name);
  // The shadow is switched on when somebody wants to see it.
  if (m_version >= 2 ? m_stream->ReadBool() : shader->findPass("SHADOW") >= 0) material.setPassEnabled("Vertex", false);
  material.setRenderQueue(m_stream->ReadInt());

  const int32_t count = m_stream->ReadCount(kSmallestProperty);
  for (int32_t i = 0; i < count; ++i) {
    // Properties that the table lacks are read and dropped.
    const int32_t* id = ShaderManager::Inst()->m_dicProEngineID2CorvaID.find(m_stream->ReadInt());
    switch (VarnelShaderPropertyType::Int2Type(m_stream->ReadInt())) {
      case eVarnelShaderPropertyType::eTexEnv: {
        const Vec2 scale = m_stream->ReadVector2(), offset = m_stream->ReadVector2();
        Texture* texture = LoadSingleTexture();
        // Checked after scale, offset and texture are read, so that the stream stands at the next
        // property.
        if (!id) break;
        material.setTexture(*id, texture);
        material.setTextureScale(*id, scale);
        material.setTextureOffset(*id, offset);
        break;
      }
      case eVarnelShaderPropertyType::eFloat: {
        const float value = m_stream->ReadFloat();
        if (id) material.setFloat(*id, value);
        break;
      }
      case eVarnelShaderPropertyType::eVector: {
        const Vec4 value = m_stream->ReadVector4();
        if (id) material.setVector(*id, value);
        break;
      }
      default:
        // The type decides how long the value is, so what follows an unknown one can't be found.
        Fail("无法识别的材质属性" + toText(id ? *id : 0) + " 资源" + m_sResourceName);
    }
    co_await Pause(count > 1);
  }
}

Texture* SplitMaterialLoader::LoadSingleTexture() {
  const int32_t id = m_stream->ReadInt();
  if (id == -1) return pink();
  const ResourcePtr resource = m_dResourcesNeeded.Get(id);
  if (!resource) {
    LDebug::Error("material has " + toText(id) + " resource but missing in resourcerelationship  resource ->(" +
                  m_sResourceName + ")");
    return pink();
  }
  const eResType type = resource->GetResInfo()->m_Type;
  if (type != eResType::eTex && type != eResType::eUITex) return pink();
  return m_dResourcesNeeded.Share<Texture>(id);
}

Texture* CombineMaterialLoader::LoadSingleTexture() {
  if (m_version >= 3) {
    const int32_t index = m_stream->ReadInt();
    if (index == -1) return pink();
    if (index >= 0 && size_t(index) < m_vAllTextures.size()) return m_vAllTextures[size_t(index)].get();
    LDebug::Error("resource load error，combine resource " + m_sResourceName + "的纹理" + toText(index) + "找不到");
    return pink();
  }
  if (!m_stream->ReadBool()) return pink();
  // Before version 3 the texture itself follows in the same stream. Its loader is kept, as the
  // returned pointer comes from it.
  m_vTextureLoaders.push_back(std::make_unique<TextureLoader>(m_sResourceName, m_stream, TextureLoader::NextHandle()));
  TextureLoader& texture = *m_vTextureLoaders.back();
  // This one call must read the whole texture, as the result is used right after.
  texture.ProceedParsing(0, 0);
  if (!texture.IsVaild()) throw Failed("its texture");
  return texture.GetResult();
}

}  // namespace client
