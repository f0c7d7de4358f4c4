// What scripts reach by name of the helpers that have static members only: those that take and give numbers and texts.
//
//   CommonBridge.ReflectCall("MathEx", "ClampInt", 7, 1, 5)
#include "core/Records.h"
#include "core/config/Enumerations.h"
#include "core/config/SplitPackageConst.h"
#include "core/containers/ContainerDebug.h"
#include "core/frame/CallTimer.h"
#include "core/frame/IntervalTimer.h"
#include "core/log/CLog.h"
#include "core/math/ColorEx.h"
#include "core/math/KerrowLong.h"
#include "core/math/MathEx.h"
#include "core/math/MathSafe.h"
#include "core/math/PlaneProxy.h"
#include "core/math/QuaternionProxy.h"
#include "core/math/Vector3DUtils.h"
#include "core/pools/BitFactory.h"
#include "core/pools/CommonRecyclePool.h"
#include "core/pools/PoolManager.h"
#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "core/streams/CryptoUtils.h"
#include "core/streams/DataBlock.h"
#include "core/streams/DataBlockFactoryManager.h"
#include "core/streams/FileHelper.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "core/streams/ZipUtils.h"
#include "core/tables/CsvEx.h"
#include "core/tables/CsvWrapper.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/tables/ShaderindexCsv.h"
#include "core/text/ElementKerrowText.h"
#include "core/text/StringProxy.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/base/bytes.h"
#include "platform/base/math.h"
#include "platform/base/pack.h"
#include "platform/base/value.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/invoke.h"

namespace client {

struct ClassTableProxy {};

// Of the class that is named M there.
#define FUNCTION(name) fn(#name, &M::name)

DESCRIBE(AllCSV) {
  using M = AllCSV;
  c.name("AllCSV").FUNCTION(String2Type).FUNCTION(String2Int).FUNCTION(Type2String).FUNCTION(IntToType);
}

DESCRIBE(ColorEx) {
  using M = ColorEx;
  c.name("ColorEx").alias("Varnel.CommonSystem.DataDefine.DataClass.ColorEx");
  c.FUNCTION(a).FUNCTION(r).FUNCTION(g).FUNCTION(b).FUNCTION(rgb).FUNCTION(argb);
  c.FUNCTION(argbFromFloat).FUNCTION(SetA).FUNCTION(SetR).FUNCTION(SetG).FUNCTION(SetB);
  c.FUNCTION(Multiply).FUNCTION(Interpolate).fn("VectorToColor", &M::Vector4DToColor);
  FOR_SCRIPTS(WHITE, SILVER, GRAY, BLACK, RED, MAROON, YELLOW, OLIVE, LIME, GREEN, AQUA, TEAL, BLUE, NAVY, FUCHSIA,
              PURPLE, ToVector4D, ColorToVector4D, Vector4DToColor, NUMBER_AQUA, NUMBER_BLACK, NUMBER_BLUE, NUMBER_GRAY,
              NUMBER_GREEN, NUMBER_LIME, NUMBER_MAROON, NUMBER_OLIVE, NUMBER_RED, NUMBER_SILVER, NUMBER_TEAL,
              NUMBER_WHITE, NUMBER_YELLOW, ColorToVector, ToVector);
}

DESCRIBE(FileHelper) {
  using M = FileHelper;
  c.name("FileHelper").FUNCTION(UnpackLuaFile).FUNCTION(LoadVersion).FUNCTION(WriteVersionConf);
  c.FUNCTION(CheckCreateDir).FUNCTION(ClearFilesByPreSuffix).FUNCTION(DeleteFolder);
  FOR_SCRIPTS(UnpackLuaStream, ReadVersionConf);
}

template <class T>
void describeTimer(ClassOf<StandIn<T>>& c) {
  c.open("Inst", &StandIn<T>::Inst).fn("IsBreakExcute", +[] { return false; });
  c.fn("ClearInterval", +[](int32_t key) { theInst<T>().ClearInterval(key); });
  c.fn("ClearLoop", +[](int32_t key) { theInst<T>().ClearLoop(key); });
}

DESCRIBE(CallTimer) {
  describeTimer<CallTimer>(c.name("CallTimer"));
  FOR_SCRIPTS(TriggerLeftTime, GetTriggerParam);
}

DESCRIBE(IntervalTimer) { describeTimer<IntervalTimer>(c.name("IntervalTimer")); }

// What scripts reach of both.
template <class T>
void describeMaths(ClassOf<StandIn<T>>& c) {
  FOR_SCRIPTS(MAX_SIZE, ClampInt, ClampUInt, ClampNumber, FloorToInt, CeilToInt, iWrap, IsPowerOfTwo, IsDimensionValid,
              GetMore2PowNumber, GetNear2PowNumber, LerpInt, LerpUInt, LerpNumber, LerpPoint, LerpVector3D,
              GetMinRotateAngleNumber, GetMinRotateAngleInt, CalYRotateDirectionXZ, CalYRotateDirectionXY,
              CalYRotateDirectionByVector3DXZ, CalZRotateDirectionByVector3DXY, CalVector3DXYZByYRotate,
              CalVectorDirectionXZ, CalVectorDirectionXY, GetAngle, CalNormal, CalOvalY, FastDistanceXYZ, FastDistance,
              FastDistanceVector3D, ComputeBallPosRad, ComputeBallPosAngle, ComputeBallPos, MoveFromLine,
              GetShadowMatrix, GetTriPoint, GetTriPointByAbBc90, RandomMinMax, RandomSpherePointXZ, RandomSpherePoint,
              RandomInsideUnitCircle, GetSphereRandomPoint, IntersectPlane, SegmentsIntr, PointInTriangle,
              IntersectTriangle);
  // Scripts may give more arguments, places for results that nobody writes.
  c.fn(
      "GetSmoothHeight", +[](float x, float z, int32_t width, int32_t height, const std::vector<float>& heights) {
        return T::GetSmoothHeight(x, z, width, height, heights);
      });
  c.fn("GetParallelogramBoundPointByCenterRay", +[] { return true; });
  c.fn(
      "GetRayCastPoint", +[](const Plane& plane, const Ray& ray) {
        Vec3 point;
        return MathEx::GetRayCastPoint(plane, ray, point);
      });
}

DESCRIBE(MathEx) {
  using M = MathEx;
  c.name("MathEx").FUNCTION(Clamp01).FUNCTION(Max).FUNCTION(Min).FUNCTION(Abs).FUNCTION(Sign).FUNCTION(RoundToInt);
  c.FUNCTION(Modf).FUNCTION(GetFloorLog2Num).FUNCTION(Log10).FUNCTION(LerpUnclampedNumber).FUNCTION(SmoothStep);
  c.FUNCTION(RandomMax);
  FOR_SCRIPTS(LerpVector2, LerpVector4D, LerpUnclampedVector3D, SlerpVector3D, CalYRotateByVectorXZ,
              CalZRotateByVectorXY);
  describeMaths<MathEx>(c);
}

DESCRIBE(MathSafe) {
  c.name("MathSafe");
  FOR_SCRIPTS(IsNaN, AbsNumber, AbsInt, MaxNumber, MaxInt, MinNumber, MinInt);
  describeMaths<MathSafe>(c);
}

DESCRIBE(PlatformDefine) {
  using M = PlatformDefine;
  c.name("PlatformDefine").open("EngineRuntimePlatform", &M::EngineRuntimePlatform, &M::setEngineRuntimePlatform);
}

using platform::detail::textFrom;

DESCRIBE(StringProxy) {
  using M = StringProxy;
  c.name("StringProxy").FUNCTION(String2Int).FUNCTION(String2UInt).FUNCTION(String2Float).FUNCTION(String2Double);
  c.FUNCTION(ToFixed).FUNCTION(ToXString).FUNCTION(Substring).FUNCTION(ReplaceOne);
  c.FUNCTION(AppendExt).FUNCTION(RemoveExt).FUNCTION(AppendCloneSign).FUNCTION(RemoveCloneSign);
  c.fn("Replace", &replaceAll);
  c.fn(
      "StartsWith", +[](const Value& text, std::string_view prefix) {
        return !text.isNone() && std::string_view(textFrom(text)).starts_with(prefix);
      });
  c.fn("IsNullOrEmpty", +[](const Value& text) { return text.isNone() || textFrom(text).empty(); });
  // A character is a text of one for scripts.
  c.fn("GetAt", +[](std::string_view text, int32_t at) { return toUtf8(std::u16string(1, M::GetAt(text, at))); });
  c.fn("Char2Int", +[](std::string_view text) { return int32_t(M::GetAt(text, 0)); });
  c.fn("Int2Char", +[](int32_t code) { return toUtf8(std::u16string(1, char16_t(code))); });
  c.fn(
      "ToCharArray", +[](std::string_view text) {
        std::vector<std::string> characters;
        for (const char16_t each : toUtf16(text)) characters.push_back(toUtf8(std::u16string(1, each)));
        return characters;
      });
  c.fn(
      "ArrToString", +[](const Value& list) {
        if (list.isNone()) return M::ArrToString(nullptr);
        const auto elements = argumentFrom<ValueList>(asHeld(typeOf<ValueList>(), list));
        return M::ArrToString(&elements);
      });
  c.fn(
      "Split", +[](std::string_view text, std::string_view separators) {
        return M::SplitExt(text, separators, false, INT32_MAX);
      });
  // The options are a number, 1 to drop empty pieces, or true.
  c.fn(
      "SplitExt", +[](std::string_view text, std::string_view separators, const Value& options, int32_t count) {
        return M::SplitExt(text, separators, options.number(0) != 0, count);
      });
  FOR_SCRIPTS(s_strCloneSign);

  // Signs as characters, as separators for SplitExt and as texts.
  struct Sign {
    std::string name, sign, text;
  };
  static const Sign signs[] = {
      {"CharChar", "'", "'"},       {"DCharChar", "\"", "''"},    {"STRING_CHAR", "\"", ""},
      {"F_SLASH", "/", "//"},       {"B_SLASH", "\\", "\\"},      {"NR_CHAR", "\r", "\r"},
      {"NN_CHAR", "\n", "\n"},      {"SPACE_CHAR", " ", " "},     {"TAB_CHAR", "\t", "\t"},
      {"CCD_CHAR", ";", ";"},       {"EQUAL_CHAR", "=", "="},     {"DOT_CHAR", ".", "."},
      {"SPAN_CHAR", ",", ","},      {"LEFT_S_K_CHAR", "(", "("},  {"RIGHT_S_K_CHAR", ")", ")"},
      {"LEFT_M_K_CHAR", "[", "["},  {"RIGHT_M_K_CHAR", "]", "]"}, {"LEFT_B_K_CHAR", "{", "{"},
      {"RIGHT_B_K_CHAR", "}", "}"}, {"LEFT_H_K_CHAR", "<", "<"},  {"RIGHT_H_K_CHAR", ">", ">"}};
  for (const auto& [name, sign, text] : signs) {
    c.var(("s_" + name + "_DOT").c_str(), &sign).var(("s_Arr_" + name + "_DOT").c_str(), &sign);
    if (!text.empty()) c.var(("s_" + name).c_str(), &text);
  }
  static const std::pair<const char*, std::string> texts[] = {{"s_StringChar", "\""},
                                                              {"s_DStringChar", "\"\""},
                                                              {"s_LEFT_M_K_CHAR_REPLACE", "["},
                                                              {"s_RIGHT_M_K_CHAR_REPLACE", "]"},
                                                              {"s_FRAGMENT_SIGN", "f&"},
                                                              {"s_VERTEX_SIGN", "v&"},
                                                              {"s_XSign", "X"}};
  for (const auto& [name, text] : texts) c.var(name, &text);
}

// What any object is, and what it becomes.
DESCRIBE(ClassTableProxy) {
  c.name("ClassTableProxy").fn("Is", +[](const Value& object) { return !object.isNone(); });
  c.fn("As", +[](const Value& object) { return object; });
}

// Those that turn the numbers and names of enumerations into each other.
#define DESCRIBE_KIND(T, functions) \
  DESCRIBE(T) {                     \
    using M = client::T;            \
    c.name(#T).functions;           \
  }
DESCRIBE_KIND(AllXlsx, FUNCTION(String2Type))
DESCRIBE_KIND(AnimKeyFrameType, FUNCTION(IntToType).FUNCTION(TypeToString))
DESCRIBE_KIND(BillBoardAxisType, FUNCTION(IntToType))
DESCRIBE_KIND(BoundType, FUNCTION(IntToType))
DESCRIBE_KIND(CullLayerDefine, FUNCTION(IntToType).FUNCTION(World2Layer).FUNCTION(Layer2World).FUNCTION(LayerID2World))
DESCRIBE_KIND(EnginePlatform, FUNCTION(GetPlatformName).FUNCTION(GetEnginePlatformFromCorva))
DESCRIBE_KIND(GameState, FUNCTION(IntToType))
DESCRIBE_KIND(LayerDefine, FUNCTION(IntToType).FUNCTION(World2Layer).FUNCTION(Layer2World))
DESCRIBE_KIND(OutterBehaviour, FUNCTION(IntToType))
DESCRIBE_KIND(RenderQueue, FUNCTION(GetBaseRenderQueue))
DESCRIBE_KIND(RenderState, FUNCTION(IndexToString).FUNCTION(StringToEnum))
DESCRIBE_KIND(ShaderDataType, FUNCTION(GetShaderDataTypeByUint).FUNCTION(GetShaderDataTypeByString))
DESCRIBE_KIND(SoundGroup, FUNCTION(IntToType).FUNCTION(StringToType).FUNCTION(GetAllSoundGroupName))
DESCRIBE_KIND(StartFlag, FUNCTION(IntToType))
DESCRIBE_KIND(TaskErrCode, FUNCTION(TypeToString))
DESCRIBE_KIND(TaskStatus, FUNCTION(IntToType))
DESCRIBE(TexProgram) {
  using M = client::TexProgram;
  c.name("TexProgram").FUNCTION(GetTexProgramString).FUNCTION(GetTexProgramByString).FUNCTION(GetTexProgramByUint);
  c.FUNCTION(GetTexString);
  FOR_SCRIPTS(s_Linear, s_Point, s_Dx1Linear, s_Dx1Point, s_Dx5Linear, s_Dx5Point);
}
DESCRIBE(VertexType) {
  using M = client::VertexType;
  c.name("VertexType").FUNCTION(IntToType).FUNCTION(Type2Num).FUNCTION(TypeNum2Format).FUNCTION(Type2String);
  c.FUNCTION(String2Define);
  FOR_SCRIPTS(s_AllFormat);
}
DESCRIBE_KIND(WorldMask, FUNCTION(GetWorldCullMask))
DESCRIBE_KIND(WorldType,
              FUNCTION(IntToType).FUNCTION(_IntToType).FUNCTION(TypeToString).FUNCTION(WorldTypeToLayerIndex))

HELPER_FOR_SCRIPTS(Bit, GetSingleBit, GetLength)

HELPER_FOR_SCRIPTS(CLogConfig, LOG_OUTPUT_PATH, LOG_FILE_NUM_MAX, LOG_FILE_CAPACTITY)

MANAGER_FOR_SCRIPTS(CommonRecyclePool)

MANAGER_FOR_SCRIPTS(ContainerDebug, RecordContainerInfo)

HELPER_FOR_SCRIPTS(CryptoUtils, EncryptAES, DecryptAES, xorKey)

HELPER_FOR_SCRIPTS(CsvErrorInfo, ErrorMessage)

HELPER_FOR_SCRIPTS(CsvValueType, String2Type, Type2String)

MANAGER_FOR_SCRIPTS(DataBlockFactoryManager, GetTrueEnum)

HELPER_FOR_SCRIPTS(DelayExecutor, SPAN_FRAME)

HELPER_FOR_SCRIPTS(ElementKerrowText, S_LIST_MAX_VALUE)

DESCRIBE(EncryptStrGlobal) {
  c.name("EncryptStrGlobal").open("ALL_LEN", &client::EncryptStrGlobal::ALL_LEN);
  FOR_SCRIPTS(EncryptStr, DecryptStr, SRC_STR, TAR_STR, GetStr, PackXorFile);
}

HELPER_FOR_SCRIPTS(KerrowStream, s_ZipCompress, s_littleEndian, s_bigEndian, StringInFileSize)

HELPER_FOR_SCRIPTS(LightSources, LIGHTS, PROBES, ALL)

HELPER_FOR_SCRIPTS(MathConsts, epsilon, RADIANS_TO_DEGREES, DEGREES_TO_RADIANS, TwoPI, ColorConverToNumber, IsZero,
                   NumberEqual)

HELPER_FOR_SCRIPTS(PlaneClassification, BACK, FRONT, IN, OUT, INTERSECT)

HELPER_FOR_SCRIPTS(PlaneProxy, Normalize, ToString)

HELPER_FOR_SCRIPTS(PoolObjectType, Uint2Type)

HELPER_FOR_SCRIPTS(QuaternionProxy, GetMagnitude, Clone, MultiplyVector, RotatePoint, GetRotationTo, ToString)

DESCRIBE(SCENE_LIGHT_GLOBAL_DATA) {
  using M = SCENE_LIGHT_GLOBAL_DATA;
  c.name("SCENE_LIGHT_GLOBAL_DATA");
  // Only to be read: they tell where the lights are.
  c.open("s_curIdx", +[] { return M::s_curIdx; }).open("s_lastIdx", +[] { return M::s_lastIdx; });
  FOR_SCRIPTS(s_posName, s_colorName);
  c.open("s_posNames", +[] { return M::slotNames(M::s_posName); });
  c.open("s_colorNames", +[] { return M::slotNames(M::s_colorName); });
  c.open("s_lights", +[] { return std::vector(M::s_lights.begin(), M::s_lights.end()); });
  c.open("s_vLights", +[] { return M::s_vLights; });
  FOR_SCRIPTS(s_maxIdx, s_bUse, Init, SetData, RemoveData, SetDataByIndex, SetToMaterial, FindLightData);
}

MANAGER_FOR_SCRIPTS(ThreadPoolSingleton, SetThreadPoolPriority)

DESCRIBE(UtilCompress) {
  using M = UtilCompress;
  c.name("UtilCompress");
  FOR_SCRIPTS(CompressInZlib, UncompressZlib);
  openMember<&M::UncompressZlib>(c, "DecompressFromZlib");
}

HELPER_FOR_SCRIPTS(Vector3DUtils, MathPI, GetAngle, Matrix2Euler, Matrix2scale, Quaternion2euler, RotatePoint,
                   Subdivide)

DESCRIBE(ZipUtils) {
  using Text = const std::string&;
  c.name("ZipUtils").fn("ZipFile", +[](Text file, Text zipped) { client::ZipUtils::ZipFile(file, zipped); });
  c.fn("UnCompressByGZip", +[](Text packed) { return client::ZipUtils::UnCompressByGZip(packed, kUnpackLimit); });
  c.open("DirectorySeparatorChar", +[] { return std::string("/"); });
}

void registerHelperClasses() {
  registerStandIns<Bit, CallTimer, ClassTableProxy, CLogConfig, CommonRecyclePool, ContainerDebug, CryptoUtils,
                   CsvErrorInfo, CsvValueType, DataBlockFactoryManager, DelayExecutor, ElementKerrowText,
                   EncryptStrGlobal, KerrowStream, LightSources, MathConsts, MathSafe, PlaneClassification, PlaneProxy,
                   PoolObjectType, QuaternionProxy, SCENE_LIGHT_GLOBAL_DATA, ThreadPoolSingleton, UtilCompress,
                   Vector3DUtils, ZipUtils>();
  registerStandIns<AllCSV, ColorEx, FileHelper, IntervalTimer, MathEx, PlatformDefine, StringProxy>();
  registerStandIns<AllXlsx, AnimKeyFrameType, BillBoardAxisType, BoundType, CullLayerDefine, EnginePlatform, GameState,
                   LayerDefine, OutterBehaviour, RenderQueue, RenderState, ShaderDataType, SoundGroup, StartFlag,
                   TaskErrCode, TaskStatus, TexProgram, VertexType, WorldMask, WorldType>();
}

}  // namespace client
