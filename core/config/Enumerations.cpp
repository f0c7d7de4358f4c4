#include "core/config/Enumerations.h"

#include <initializer_list>
#include <span>
#include <utility>

#include "core/Errors.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {

namespace {

using Range = std::pair<int32_t, int32_t>;  // both ends included

// The number itself when it lies in one of the ranges.
template <class E>
E kept(int32_t value, std::initializer_list<Range> ranges, E otherwise) {
  for (const auto& [first, last] : ranges)
    if (value >= first && value <= last) return E(value);
  return otherwise;
}
template <class E>
E keptOrThrow(int32_t value, Range range) {
  if (value < range.first || value > range.second) throw OutOfRanceError();
  return E(value);
}

template <class E>
E find(std::span<const std::pair<std::string_view, E>> texts, std::string_view text, E otherwise) {
  for (const auto& [known, member] : texts)
    if (known == text) return member;
  return otherwise;
}

std::string_view at(std::span<const std::string_view> texts, int32_t i, std::string_view otherwise) {
  return i >= 0 && size_t(i) < texts.size() ? texts[size_t(i)] : otherwise;
}
int32_t indexOf(std::span<const std::string_view> texts, std::string_view text) {
  for (size_t i = 0; i < texts.size(); ++i)
    if (texts[i] == text) return int32_t(i);
  return -1;
}

}  // namespace

// --- Camera worlds, layers and masks

namespace {

using W = eWorldType;
using L = eCullLayerDefine;
using M = eWorldMask;

// What belongs to each camera world; worlds without a camera of their own have no mask.
struct World {
  std::string_view name;
  int32_t mask;
  eCullLayerDefine layer;
};
constexpr World worlds[] = {
    {"trueworld", M::eDefault | M::eTransparentFX | M::eWater | M::eSceneModel, L::eCL_Default},
    {"UIworld", M::eUI, L::eCL_Default},
    {"UIworld3D", 0, L::eCL_Default},
    {"cutsceneworld", M::eWater | M::eSceneModel | M::eCutSceneWorld, L::eCL_CutSceneWorld},
    {"smallworld", M::eSmallPhotoWorld, L::eCL_SmallPhotoWorld},
    {"normalworld", M::eNormalPhotoWorld, L::eCL_NormalPhotoWorld},
    {"bigworld", M::eBigPhotoWorld, L::eCL_BigPhotoWorld},
    {"tipworld", M::eTipsPhotoWorld, L::eCL_TipsPhotoWorld},
    {"customworld0", M::eCustomWorld0, L::eCL_CustomWorld0},
    {"customworld1", M::eCustomWorld1, L::eCL_CustomWorld1},
    {"customworld2", M::eCustomWorld2, L::eCL_CustomWorld2},
    {"customworld3", M::eCustomWorld3, L::eCL_CustomWorld3},
    {"Customworld", 0, L::eCL_Posteffect},
    {"ePreCameraWorld", M::ePreCameraWorld, L::eCL_PreCameraWorld},
    {"uicutsceneworld", M::eUICutScene, L::eCL_UICutScene},
    {"Customworld", M::eCutSceneWorld, L::eCL_Default},
    {"Customworld", 0, L::eCL_SceneModel},
};
const World* worldOf(int32_t world) {
  return world >= 0 && size_t(world) < std::size(worlds) ? &worlds[world] : nullptr;
}

}  // namespace

eWorldType WorldType::IntToType(int32_t value) {
  const W world = kept(value, {{0, 11}, {13, 14}}, W::eMaxWorld);
  if (world != W::eMaxWorld) return world;
  logError(value == W::eMaxWorld ? "世界类型错误请检查" : "不支持的世界类型");
  return W::eNormalPhotoWorld;
}
eWorldType WorldType::_IntToType(int32_t value) {
  if (value >= W::eCustomWorld0 && value <= W::eCustomWorld3) return W(value);
  const bool other = kept(value, {{0, 7}, {14, 14}, {33, 33}}, W(-1)) != W(-1);
  logError(other ? "这个函数不对外开放使用。请使用其他接口。" : "世界类型错误请检查");
  return W::eNormalPhotoWorld;
}
std::string_view WorldType::TypeToString(int32_t world) {
  const World* known = worldOf(world);
  return known ? known->name : "Customworld";
}
eLayerDefine WorldType::WorldTypeToLayerIndex(int32_t world) {
  if (world >= W::eSmallPhotoWorld && world <= W::eTipsPhotoWorld) return eLayerDefine::ePhotoLayer;
  return world == W::eTrueWorld ? eLayerDefine::eDefault : eLayerDefine::eSceneLayer;
}

int32_t WorldMask::GetWorldCullMask(int32_t world) {
  const World* known = worldOf(world);
  if (!known || !known->mask) throw OutOfRanceError();
  return known->mask;
}

eCullLayerDefine CullLayerDefine::IntToType(int32_t value) { return kept(value, {{1, 21}}, L::eCL_Default); }
eCullLayerDefine CullLayerDefine::World2Layer(int32_t world) {
  const World* known = worldOf(world);
  return known ? known->layer : L::eCL_Default;
}
eWorldType CullLayerDefine::Layer2World(int32_t layer) {
  for (int32_t world = W::eCutSceneWorld; world <= W::eUICutSceneWorld; ++world)
    if (worlds[world].layer == layer) return W(world);
  return W::eTrueWorld;
}

eLayerDefine LayerDefine::IntToType(int32_t value) {
  return kept(value, {{0, 1}, {3, 7}, {9, 9}, {11, 11}}, eLayerDefine::ePhotoLayer);
}
eLayerDefine LayerDefine::World2Layer(int32_t world) {
  return world == W::eSmallPhotoWorld ? eLayerDefine::ePhotoLayer : eLayerDefine::eTransparent;
}
eWorldType LayerDefine::Layer2World(int32_t layer) {
  return layer == eLayerDefine::ePhotoLayer ? W::eNormalPhotoWorld : W::eTrueWorld;
}

// --- Sound, textures, meshes and shaders

eSoundGroup SoundGroup::IntToType(int32_t value) { return kept(value, {{0, 9}}, eSoundGroup::eSG_Max); }
eSoundGroup SoundGroup::StringToType(std::string_view text) {
  static constexpr std::string_view names[] = {"Skill",   "Scene",   "UI",      "BG",       "Custom0",
                                               "Custom1", "Custom2", "Custom3", "CutScene", "UnGroup"};
  const int32_t group = indexOf(names, text);
  return group < 0 ? eSoundGroup::eSG_Max : eSoundGroup(group);
}
const std::string& SoundGroup::GetAllSoundGroupName() {
  static const std::string names = [] {
    std::string all;
    for (int i = 0; i < 9; ++i) all += "Group" + toText(i) + "_";
    return all + "UnGroup_";
  }();
  return names;
}

namespace {
constexpr std::string_view texPrograms[] = {"linear",     "point",         "mipnone",       "nomip",        "miplinear",
                                            "mipnearest", "repeat",        "wrap",          "clamp",        "dx1",
                                            "dx5",        "anisotropic2x", "anisotropic4x", "anisotropic8x"};
}
std::string_view TexProgram::GetTexProgramString(int32_t program) {
  return texPrograms[keptOrThrow<eTexProgram>(program, {0, 13})];
}
eTexProgram TexProgram::GetTexProgramByString(std::string_view text) {
  return keptOrThrow<eTexProgram>(indexOf(texPrograms, text), {0, 13});
}
eTexProgram TexProgram::GetTexProgramByUint(int32_t value) { return keptOrThrow<eTexProgram>(value, {0, 13}); }
std::string TexProgram::GetTexString(int32_t format, int32_t sampling, int32_t filter) {
  static constexpr std::string_view heads[][2] = {
      {s_Linear, s_Point}, {s_Dx1Linear, s_Dx1Point}, {s_Dx5Linear, s_Dx5Point}};
  if (format < 1 || format > 3) throw OutOfRanceError();
  const std::string head(heads[format - 1][filter != eTexProgram::eLinear]);
  return head + std::string(GetTexProgramString(sampling)) + ">";
}

eVertexType VertexType::IntToType(int32_t value) { return kept(value, {{1, 14}}, eVertexType::ePosition); }
int32_t VertexType::Type2Num(int32_t type) {
  static constexpr int8_t numbers[] = {3, 3, 4, 4, 2, 2, 2, 2, 2, 2, 2, 3, 4, 4, 1};
  return type >= 0 && size_t(type) < std::size(numbers) ? numbers[type] : 3;
}
std::string_view VertexType::TypeNum2Format(int32_t n) {
  if (n < 0 || n > 4) throw OutOfRanceError();
  return s_AllFormat[n];
}
std::string_view VertexType::Type2String(int32_t type) {
  static constexpr std::string_view names[] = {"posistion", "normal", "tan",    "color",  "uv",
                                               "uv",        "uv",     "uv",     "weight", "weightindex",
                                               "effect",    "effect", "effect", "effect", "instance"};
  const std::string_view name = at(names, type, "");
  if (name.empty()) throw Error("不认识的顶点格式");
  return name;
}
eVertexType VertexType::String2Define(std::string_view text) {
  using V = eVertexType;
  static constexpr std::pair<std::string_view, V> names[] = {
      {"position", V::ePosition},   {"texcoord", V::eUV},
      {"texcoord0", V::eUV},        {"texcoord1", V::eUV1},
      {"texcoord2", V::eUV2},       {"texcoord3", V::eUV3},
      {"normal", V::eNormal},       {"tangent", V::eTangent},
      {"blendweights", V::eWeight}, {"blendindices", V::eWeightIndex},
      {"color", V::eColor}};
  return find<V>(names, text, V::eColor);
}

eRenderQueue RenderQueue::GetBaseRenderQueue(int32_t queue) {
  if (queue >= eRenderQueue::eOverlayQueue) return eRenderQueue::eOverlayQueue;
  if (queue >= eRenderQueue::eTransparentQueue) return eRenderQueue::eTransparentQueue;
  return queue >= eRenderQueue::eGeometryQueue ? eRenderQueue::eGeometryQueue : eRenderQueue::eBackGroundQueue;
}

namespace {
constexpr std::string_view renderStates[] = {"_SrcBlend", "_DstBlend", "_Cull"};
}
std::string_view RenderState::IndexToString(int32_t value) { return at(renderStates, value - 1, ""); }
eRenderState RenderState::StringToEnum(std::string_view text) {
  const int32_t state = indexOf(renderStates, text);
  return state < 0 ? eRenderState::eMax : eRenderState(state + 1);
}

eShaderDataType ShaderDataType::GetShaderDataTypeByUint(int32_t value) {
  return kept(value, {{1, 12}}, eShaderDataType::eEmpty);
}
eShaderDataType ShaderDataType::GetShaderDataTypeByString(std::string_view text) {
  static constexpr std::string_view names[] = {"float",      "float2",      "float3",     "range",    "float4",
                                               "color",      "2d",          "float3x3",   "float3x4", "float4x4",
                                               "floatArray", "vectorArray", "matrixArray"};
  const int32_t type = indexOf(names, text);
  return type < 0 ? eShaderDataType::eEmpty : eShaderDataType(type + 1);
}

// --- Objects, effects and animations

eBillBoardAxisType BillBoardAxisType::IntToType(int32_t value) {
  if (value < 1 || value > 4) throw Error("未知的公告板类型---" + toText(value));
  return eBillBoardAxisType(value);
}

eBoundType BoundType::IntToType(int32_t value) { return kept(value, {{1, 3}}, eBoundType::eBoundBase); }

eAnimKeyFrameType AnimKeyFrameType::IntToType(int32_t value) {
  return kept(value, {{2, 11}}, eAnimKeyFrameType::eUnKnow);
}
std::string_view AnimKeyFrameType::TypeToString(int32_t type) {
  static constexpr std::string_view names[] = {"UnKnow", "position", "scale",   "rotation",   "transform", "color",
                                               "UV1",    "UV2",      "visible", "colorScale", "UnKnow",    "UVSpeed"};
  return at(names, type - 1, "UnKnow");
}

// --- The program

eGameState GameState::IntToType(int32_t value) { return kept(value, {{1, 3}, {5, 8}}, eGameState::eUnInit); }

std::string_view EnginePlatform::GetPlatformName(int32_t platform) {
  static constexpr std::string_view names[] = {"Flash", "Android", "IOS", "Error", "TS", "TS", "TS", "WebGL"};
  return at(names, platform, "Error");
}
eEnginePlatform EnginePlatform::GetEnginePlatformFromCorva(RuntimePlatform platform) {
  switch (platform) {
    case RuntimePlatform::Android:
      return eEnginePlatform::eAndroid;
    case RuntimePlatform::IPhone:
      return eEnginePlatform::eIOS;
    case RuntimePlatform::Windows:
      return eEnginePlatform::eWindows;
    case RuntimePlatform::Other:
      break;
  }
  return eEnginePlatform::eErrorPlatform;
}

eEnginePlatform PlatformDefine::EngineRuntimePlatform() {
  if (s_RuntimePlatform == eEnginePlatform::eErrorPlatform) {
    LDebug::Warning("没有初px始化当前平台，尝试从现px有信息恢复");
    s_RuntimePlatform = EnginePlatform::GetEnginePlatformFromCorva(runtimePlatform());
  }
  return s_RuntimePlatform;
}
bool PlatformDefine::UsesRawFiles() {
  const eEnginePlatform platform = EngineRuntimePlatform();
  return platform == eEnginePlatform::eFlash ||
         (platform >= eEnginePlatform::eWebGLWindows && platform <= eEnginePlatform::eWebGLIOS);
}
void PlatformDefine::setEngineRuntimePlatform(eEnginePlatform platform) {
  s_RuntimePlatform = platform;
  if (platform != EnginePlatform::GetEnginePlatformFromCorva(runtimePlatform()))
    LDebug::Error("当前设置px的平台与Corva运行时平台不一致，有可能导致px不可预知的错误\n设置的平台是" +
                  std::string(EnginePlatform::GetPlatformName(platform)) + "Corva当前运行平台是" +
                  std::string(platformName(runtimePlatform())));
  if (platform == eEnginePlatform::eFlash) GlobalConfig::s_PlatformFlash = true;
  if (platform >= eEnginePlatform::eWebGLWindows && platform <= eEnginePlatform::eWebGLIOS)
    GlobalConfig::s_PlatformWebGL = true;
}

eStartFlag StartFlag::IntToType(int32_t value) { return keptOrThrow<eStartFlag>(value, {-1, 1}); }
std::string_view TaskErrCode::TypeToString(int32_t code) {
  static constexpr std::string_view names[] = {"stop", "ok", "wait"};
  return names[keptOrThrow<eTaskErrCode>(code, {0, 2})];
}
eTaskStatus TaskStatus::IntToType(int32_t value) { return keptOrThrow<eTaskStatus>(value, {0, 3}); }

eAllXlsx AllXlsx::String2Type(std::string_view text) {
  if (text != "xlsx") throw Error(std::string(text) + "未知的csv类型");
  return eAllXlsx::eCommXlsx;
}

}  // namespace client
