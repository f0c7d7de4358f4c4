// ShaderManager: every shader, by its number or name. They lie in one bundle; one is taken out each frame, and any of
// them at once when somebody asks for it.
//
//   if (Shader* shader = ShaderManager::Inst()->GetShader(ShaderIds::SHADER_OPAQUE_TEXTURE)) ...
//
// Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/frame/Singleton.h"
#include "platform/base/ordered_map.h"
#include "platform/object/ref.h"

namespace platform {
class Bundle;
class Shader;
}  // namespace platform

namespace client {

class KerrowStream;
struct SHADERIND;

class ShaderManager : public SingletonOf<ShaderManager> {
 public:
  static constexpr std::string_view s_MainTexName = "_MainTex", s_NameTexTwo = "_Texture2",
                                    s_NameTexThree = "_Texture3", s_NameTexFour = "_Texture4";

  ShaderManager() : SingletonOf(true, eSingletonInitDeclare::eShaderManager, eSingletonDeclare::eShaderManager) {}

  // The shader of that number; none until the bundle has come, and when it isn't there.
  Shader* GetShader(int32_t uID);
  // -1 for a name that the shader index doesn't have.
  int32_t GetShaderIdByName(std::string_view sname) const { return m_dicShaderName2ID.get(sname, -1); }
  // The transparent twin of a shader; none when it has none, or the twin hasn't loaded yet.
  Shader* GetTransparentShader(const Shader* shader) const;
  // What takes its place when drawing into a texture, else the shader itself, with a warning.
  Shader* GetRtReplaceShader(Shader* shader) const;

  // Reads the names from the table "shaderindex", which must be loaded.
  void PreLoadShader();
  // Takes the bundle that shaders are loaded from; none: no more are.
  void SetShaderAB(Bundle* ab);
  // Takes a shader that somebody else has loaded. One that isn't in the shader index is ignored.
  void AddNewShader(Shader* shader);
  int32_t GetLoadedShaderNums() const { return int32_t(m_mats.size()); }

  // Reads the numbers that material files use for shader properties. Always true; damaged data throws.
  bool ReadPropertyData(KerrowStream& stream);
  // From these numbers to propertyId().
  OrderedMap<int32_t, int32_t> m_dicProEngineID2CorvaID;
  OrderedMap<std::string, int32_t> m_dicProName2EngineID;

  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;

 private:
  std::shared_ptr<SHADERIND> row(int32_t uID) const { return m_dShaderInfos.get(uID); }
  void LoadShaderFromAB(int32_t uID, bool bLoadTransShader);

  OrderedMap<int32_t, std::shared_ptr<SHADERIND>> m_dShaderInfos;
  OrderedMap<std::string, int32_t> m_dicCsvShaderName2ID;  // of the whole index
  OrderedMap<std::string, int32_t> m_dicShaderName2ID;     // development mode: only of those that there are
  OrderedMap<int32_t, Ref<Shader>> m_mats;                 // the loaded ones
  OrderedMap<int32_t, int32_t> m_dicTransparentSet;        // from a loaded one's instance to its twin's number
  OrderedMap<std::string, Ref<Shader>> m_dRtRelpaceShader;
  Ref<Bundle> m_shaderAB;
  std::vector<int32_t> m_vShaderIDs;  // in the order of the table
  size_t m_nLoadIndex = 0;            // the next of them to load
};

}  // namespace client
