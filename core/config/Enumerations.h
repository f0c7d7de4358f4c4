// The enumerations of the engine layer, and for most of them a class of the same name without the e that turns numbers
// and texts from files, tables and scripts into members and back. IntToType keeps a member's number and turns every
// other number into a fixed member, unless a line says otherwise. Texts are matched exactly.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Enum.h"
#include "core/Platform.h"

namespace platform {
enum class RuntimePlatform : int32_t;
}

namespace client {

// --- Camera worlds, layers and masks

// The camera world that a thing belongs to.
CLIENT_ENUM(eWorldType, eTrueWorld, eUIWorld, eUIWorld3D, eCutSceneWorld, eSmallPhotoWorld, eNormalPhotoWorld,
            eBigPhotoWorld, eTipsPhotoWorld, eCustomWorld0, eCustomWorld1, eCustomWorld2, eCustomWorld3,
            ePosteffectWorld, ePreCameraWorld, eUICutSceneWorld, eOnlyCutScene, eDynamicSceneWorld,
            eMaxWorld = 33);  // their number; a camera world that belongs to none

// The engine's layers, by which cameras choose what they draw.
CLIENT_ENUM(eCullLayerDefine, eCL_Default, eCL_Transparent, eCL_IgnoreRaycast, eCL_Undefine1, eCL_Water, eCL_UI,
            eCL_Undefine2, eCL_Undefine3, eCL_SceneModel, eCL_SmallPhotoWorld, eCL_NormalPhotoWorld, eCL_BigPhotoWorld,
            eCL_TipsPhotoWorld, eCL_CustomWorld0, eCL_CustomWorld1, eCL_CustomWorld2, eCL_CustomWorld3,
            eCL_CutSceneWorld, eCL_Posteffect, eCL_PreCameraWorld, eCL_UICutScene, eCL_UIExtend);

// The bit of each of these layers.
CLIENT_ENUM(eWorldMask, eDefault = 1 << 0, eTransparentFX = 1 << 1, eIgonreRayCast = 1 << 2, eCorvaUse1 = 1 << 3,
            eWater = 1 << 4, eUI = 1 << 5, eCorvaUes2 = 1 << 6, eCorvaUes3 = 1 << 7, eSceneModel = 1 << 8,
            eSmallPhotoWorld = 1 << 9, eNormalPhotoWorld = 1 << 10, eBigPhotoWorld = 1 << 11, eTipsPhotoWorld = 1 << 12,
            eCustomWorld0 = 1 << 13, eCustomWorld1 = 1 << 14, eCustomWorld2 = 1 << 15, eCustomWorld3 = 1 << 16,
            eCutSceneWorld = 1 << 17, ePostEffect = 1 << 18, ePreCameraWorld = 1 << 19, eUICutScene = 1 << 20);

// The layers of display objects.
CLIENT_ENUM(eLayerDefine, eSceneLayer, eSceneEffectLayer, eDefaultShadow, eDefault, eTransparent, ePostImage,
            ePhotoLayer, eUI, eSceneEditor, eEditorHandles, eBackRender, ePreEffectLayer, eMax);

struct WorldType {
  // These log a number that is no usable world and answer eNormalPhotoWorld. _IntToType takes the custom worlds only.
  static eWorldType IntToType(int32_t value);
  static eWorldType _IntToType(int32_t value);
  static std::string_view TypeToString(int32_t world);
  static eLayerDefine WorldTypeToLayerIndex(int32_t world);
};
struct WorldMask {
  // What the camera of a world draws. Throws OutOfRanceError for worlds without a mask of their own.
  static int32_t GetWorldCullMask(int32_t world);
};
struct CullLayerDefine {
  static eCullLayerDefine IntToType(int32_t value);
  static eCullLayerDefine World2Layer(int32_t world);
  static eWorldType Layer2World(int32_t layer);
  static eWorldType LayerID2World(int32_t layer) { return Layer2World(layer); }
};
struct LayerDefine {
  static eLayerDefine IntToType(int32_t value);
  static eLayerDefine World2Layer(int32_t world);
  static eWorldType Layer2World(int32_t layer);
};

// --- Sound, textures, meshes and shaders

CLIENT_ENUM(eSoundGroup, eSG_Group0, eSG_Group1, eSG_Group2, eSG_Group3, eSG_Group4, eSG_Group5, eSG_Group6, eSG_Group7,
            eSG_Group8, eSG_UnGroup, eSG_Max);
struct SoundGroup {
  static eSoundGroup IntToType(int32_t value);
  // "Skill", "Scene", "UI" ...; eSG_Max for other texts.
  static eSoundGroup StringToType(std::string_view text);
  static const std::string& GetAllSoundGroupName();  // "Group0_Group1_..._UnGroup_"
};

CLIENT_ENUM(eTexProgram, eLinear, eNearest, eMipnone, eNomip, eMiplinear, eMipnearest, eRepeat, eWrap, eClamp, eDx1,
            eDx5, eAnisotropic2x, eAnisotropic4x, eAnisotropic8x, eFromTextue);
// All of these throw OutOfRanceError for what they don't know.
struct TexProgram {
  static std::string_view GetTexProgramString(int32_t program);
  static eTexProgram GetTexProgramByString(std::string_view text);
  static eTexProgram GetTexProgramByUint(int32_t value);
  // "<2d,linear,dxt1,repeat>"; formats 1 plain, 2 dxt1, 3 dxt5. These are its heads.
  static std::string GetTexString(int32_t format, int32_t sampling, int32_t filter);
  static constexpr std::string_view s_Linear = "<2d,linear,", s_Point = "<2d,point,";
  static constexpr std::string_view s_Dx1Linear = "<2d,linear,dxt1,", s_Dx1Point = "<2d,point,dxt1,";
  static constexpr std::string_view s_Dx5Linear = "<2d,linear,dxt5,", s_Dx5Point = "<2d,point,dxt5,";
};

CLIENT_ENUM(eVertexType, ePosition, eNormal, eTangent, eColor, eUV, eUV1, eUV2, eUV3, eWeight, eWeightIndex, eFloat2,
            eFloat3, eFloat4, eTimes, eInstance, eError = 100);
struct VertexType {
  static eVertexType IntToType(int32_t value);
  static int32_t Type2Num(int32_t type);              // how many numbers a vertex has
  static std::string_view TypeNum2Format(int32_t n);  // the n-th of these
  static constexpr std::string_view s_AllFormat[] = {"bytes4", "float1", "float2", "float3", "float4"};
  static std::string_view Type2String(int32_t type);        // throws Error for an unknown one
  static eVertexType String2Define(std::string_view text);  // eColor for other texts
};

CLIENT_ENUM(eRenderQueue, eBackGroundQueue = 1000, eGeometryQueue = 2000, eTransparentQueue = 3000,
            eOverlayQueue = 4000);
struct RenderQueue {
  static eRenderQueue GetBaseRenderQueue(int32_t queue);  // the one it lies in
};

CLIENT_ENUM(eRenderState, eSrcBlend = 1, eDstBlend = 2, eCullMode = 3, eMax = 1000);
struct RenderState {
  static std::string_view IndexToString(int32_t value);  // "_SrcBlend"; "" for other numbers
  static eRenderState StringToEnum(std::string_view text);
};

CLIENT_ENUM(eShaderDataType, eFloat = 1, eFloat2, eFloat3, eRange, eFloat4, eColor, e2D, eFloat3x3, eFloat3x4,
            eFloat4x4, eFloatArray, eVectorArray, eMatrixArray, eEmpty = 100);
struct ShaderDataType {
  static eShaderDataType GetShaderDataTypeByUint(int32_t value);  // eMatrixArray too becomes eEmpty
  static eShaderDataType GetShaderDataTypeByString(std::string_view text);
};

// --- Objects, effects and animations

CLIENT_ENUM(eBillBoardAxisType, eAxisAny = 1, eAxisX, eAxisY, eAxisZ);
struct BillBoardAxisType {
  static eBillBoardAxisType IntToType(int32_t value);  // throws Error for other numbers
};

CLIENT_ENUM(eBoundType, eBoundBase, eBoundAABB, eBoundSphere, eBound2D);
struct BoundType {
  static eBoundType IntToType(int32_t value);
};

CLIENT_ENUM(eAnimKeyFrameType, eUnKnow = 1, ePos, eScale, eRotate, eTransform, eColor, eUV, eUV2, eVisible, eColorScale,
            eSprite, eUVSpeed);
struct AnimKeyFrameType {
  static eAnimKeyFrameType IntToType(int32_t value);  // eUVSpeed too becomes eUnKnow
  static std::string_view TypeToString(int32_t type);
};

CLIENT_ENUM(eAnimUpdateType, eTransform, eColor, eUV, eUV2, eVisible, eColorScale, eUVSpeed, eMissing = 100);

// Numbers of component kinds: the engine's own, those with a fixed place in templates, and the program's.
CLIENT_ENUM(eComponentType, eComponent = 1, eTransform, eRenderer, eCollider, eCollider2D, eBoxCollider,
            eSphereCollider, ePolygonCollider2D, eBoxCollider2D, eMeshRenderer, eSkinnedMeshRenderer, eMeshFilter,
            eAnimation, eParticleSystem, eAudioSource, eAudioListener, eCamera, eAnimator, eSortingGroup,
            eSpriteRenderer, eCircleCollider2D, eBoxCollider2DQuick, eCollider2DQuick, eVideoPlayer,
            eInnerCompoentMax = 32, eOutterComponentMax = 128);
CLIENT_ENUM(eInnerBehaviour, eGameObjectOption = 33, eGameObjectOption2D, eLight, eSceneCombinedObjectColorSet,
            eInnerBehaviourMax = 64);
CLIENT_ENUM(eOutterBehaviour, eBillBoardBehaviour = 65, eTrailBehaviour, eLinkTargetBehaviour, eLightingBoltBehaviour,
            eChainBehaviour, eSmokeTrailBehaviour, eUICamera, eUIDrawCall);
struct OutterBehaviour {
  static eOutterBehaviour IntToType(int32_t) { return eOutterBehaviour::eTrailBehaviour; }  // whatever it is
};

// --- The program

CLIENT_ENUM(eGameState, eUnInit, eInitEngine, eInitLogic, eNetConnected, eListenAdded, eQuestDownLoadResinfo,
            eQuestUpdateResVersion, eQuestProLoadResource, eInited);
struct GameState {
  static eGameState IntToType(int32_t value);  // eListenAdded too becomes eUnInit
};

CLIENT_ENUM(eEnginePlatform, eFlash, eAndroid, eIOS, eWindows, eWebGLWindows, eWebGLAndroid, eWebGLIOS, eWebGLCorva,
            eErrorPlatform);
struct EnginePlatform {
  static std::string_view GetPlatformName(int32_t platform);
  static eEnginePlatform GetEnginePlatformFromCorva(RuntimePlatform platform);
};

// The platform that the engine takes itself to run on; the machine's own until somebody sets one.
class PlatformDefine {
 public:
  static eEnginePlatform EngineRuntimePlatform();
  // Also sets the platform switches of GlobalConfig. Another one than the machine's is logged.
  static void setEngineRuntimePlatform(eEnginePlatform platform);
  // It has textures, fonts and the interface as raw files, not as bundles.
  static bool UsesRawFiles();

 private:
  static inline eEnginePlatform s_RuntimePlatform = eEnginePlatform::eErrorPlatform;
};

// These three throw OutOfRanceError for other numbers.
CLIENT_ENUM(eStartFlag, eSF_Error = -1, eSF_Wait, eSF_Ok);
struct StartFlag {
  static eStartFlag IntToType(int32_t value);
};
CLIENT_ENUM(eTaskErrCode, eEC_Stop, eEC_OK, eEC_Wait);
struct TaskErrCode {
  static std::string_view TypeToString(int32_t code);
};
CLIENT_ENUM(eTaskStatus, eTS_Unstart, eTS_Starting, eTS_Complete, eTS_Cancel);
struct TaskStatus {
  static eTaskStatus IntToType(int32_t value);
};

CLIENT_ENUM(eAllXlsx, eCommXlsx = 1);
struct AllXlsx {
  static eAllXlsx String2Type(std::string_view text);  // "xlsx"; throws Error for other texts
};

}  // namespace client
