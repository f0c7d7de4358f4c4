// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "render/CameraWorld.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectGroup.h"
#include "render/post/PostEffectType.h"

namespace client {

RECORD_FOR_SCRIPTS(PostEffectType, StringToType, GetPostEffectByUint, s_AllTypes)

DESCRIBE_RECORD(CameraWorld, LeakTracker) {
  // GetDepth, at the end of this description, is the world's number turned into a float: world 3
  // answers 3.0. The camera isn't asked, so a depth that was set on it doesn't show here.
  c.name("CameraWorld");
  FOR_SCRIPTS(Active, GetCamera, GetFar, GetRenderTexture, GetRoot, GetTarget, IsInCameraShake, PauseShake, SetFar,
              SetShakeTime, SetTarget, StartShake, StartShakeDuration, StopShake, World)
  c.msg("GetDepth", +[](const CameraWorld& world) { return float(world.World()); });
}

RECORD_FOR_SCRIPTS(POSTEFFECTSTRUCT, data, id, name, needSetTexture, shaderList, CollectPropertyType)

RECORD_FOR_SCRIPTS(POSTEFFECTINFO, uPassId, uTargetH, uTargetW, vTexInfo)

RECORD_FOR_SCRIPTS_OF(PostEffectCsv, CsvWrapper, idx_Id, idx_Name, idx_ShaderList, idx_Data, idx_Max, CreateCSV, GetCsv,
                      GetPosteffectProperty, SetCsvByString, SetCsvParameters)

void registerRenderRecords() {
  // The same five types that are described above; a type that gets a description here belongs in
  // this list as well.
  registerRecords<PostEffectType, CameraWorld, POSTEFFECTSTRUCT, POSTEFFECTINFO, PostEffectCsv>();
}

}  // namespace client
