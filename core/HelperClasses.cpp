// What scripts reach by name of the helpers that have static members only: those that take and give numbers and texts.
//
//   CommonBridge.ReflectCall("MathEx", "ClampInt", 7, 1, 5)
#include "core/Classes.h"
#include "core/config/Enumerations.h"
#include "core/frame/IntervalTimer.h"
#include "core/math/ColorEx.h"
#include "core/math/MathEx.h"
#include "core/streams/FileHelper.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/text/StringProxy.h"

namespace client {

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
  c.FUNCTION(Multiply).FUNCTION(Interpolate);
  OPEN_VARIABLES(c, M::WHITE, M::SILVER, M::GRAY, M::BLACK, M::RED, M::MAROON, M::YELLOW, M::OLIVE, M::LIME, M::GREEN,
                 M::AQUA, M::TEAL, M::BLUE, M::NAVY, M::FUCHSIA, M::PURPLE);
}

DESCRIBE(FileHelper) {
  using M = FileHelper;
  c.name("FileHelper").FUNCTION(UnpackLuaFile).FUNCTION(LoadVersion).FUNCTION(WriteVersionConf);
  c.FUNCTION(CheckCreateDir).FUNCTION(ClearFilesByPreSuffix).FUNCTION(DeleteFolder);
}

DESCRIBE(IntervalTimer) {
  c.name("IntervalTimer").open("Inst", &Inst);
  c.fn("ClearInterval", +[](int32_t key) { theInst<IntervalTimer>().ClearInterval(key); });
  c.fn("ClearLoop", +[](int32_t key) { theInst<IntervalTimer>().ClearLoop(key); });
}

DESCRIBE(MathEx) {
  using M = MathEx;
  c.name("MathEx").FUNCTION(ClampInt).FUNCTION(ClampUInt).FUNCTION(ClampNumber).FUNCTION(Clamp01).FUNCTION(Max);
  c.FUNCTION(Min).FUNCTION(Abs).FUNCTION(Sign).FUNCTION(FloorToInt).FUNCTION(RoundToInt).FUNCTION(CeilToInt);
  c.FUNCTION(Modf).FUNCTION(iWrap).FUNCTION(IsPowerOfTwo).FUNCTION(IsDimensionValid).FUNCTION(GetMore2PowNumber);
  c.FUNCTION(GetNear2PowNumber).FUNCTION(GetFloorLog2Num).FUNCTION(Log10).FUNCTION(LerpNumber).FUNCTION(LerpInt);
  c.FUNCTION(LerpUInt).FUNCTION(LerpUnclampedNumber).FUNCTION(SmoothStep).FUNCTION(CalYRotateDirectionXZ);
  c.FUNCTION(CalYRotateDirectionXY).FUNCTION(GetMinRotateAngleNumber).FUNCTION(GetMinRotateAngleInt);
  c.FUNCTION(FastDistanceXYZ).FUNCTION(FastDistance).FUNCTION(CalOvalY).FUNCTION(RandomMinMax).FUNCTION(RandomMax);
  OPEN_VARIABLES(c, M::MAX_SIZE);
}

DESCRIBE(PlatformDefine) {
  using M = PlatformDefine;
  c.name("PlatformDefine").open("EngineRuntimePlatform", &M::EngineRuntimePlatform, &M::setEngineRuntimePlatform);
}

DESCRIBE(StringProxy) {
  using M = StringProxy;
  c.name("StringProxy").FUNCTION(String2Int).FUNCTION(String2UInt).FUNCTION(String2Float).FUNCTION(String2Double);
  c.FUNCTION(ToFixed).FUNCTION(ToXString).FUNCTION(Substring).FUNCTION(SplitExt).FUNCTION(ReplaceOne);
  c.FUNCTION(AppendExt).FUNCTION(RemoveExt).FUNCTION(AppendCloneSign).FUNCTION(RemoveCloneSign);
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
DESCRIBE_KIND(EnginePlatform, FUNCTION(GetPlatformName))
DESCRIBE_KIND(GameState, FUNCTION(IntToType))
DESCRIBE_KIND(LayerDefine, FUNCTION(IntToType).FUNCTION(World2Layer).FUNCTION(Layer2World))
DESCRIBE_KIND(RenderQueue, FUNCTION(GetBaseRenderQueue))
DESCRIBE_KIND(RenderState, FUNCTION(IndexToString).FUNCTION(StringToEnum))
DESCRIBE_KIND(ShaderDataType, FUNCTION(GetShaderDataTypeByUint).FUNCTION(GetShaderDataTypeByString))
DESCRIBE_KIND(SoundGroup, FUNCTION(IntToType).FUNCTION(StringToType).FUNCTION(GetAllSoundGroupName))
DESCRIBE_KIND(StartFlag, FUNCTION(IntToType))
DESCRIBE_KIND(TaskErrCode, FUNCTION(TypeToString))
DESCRIBE_KIND(TaskStatus, FUNCTION(IntToType))
DESCRIBE_KIND(
    TexProgram,
    FUNCTION(GetTexProgramString).FUNCTION(GetTexProgramByString).FUNCTION(GetTexProgramByUint).FUNCTION(GetTexString))
DESCRIBE_KIND(
    VertexType,
    FUNCTION(IntToType).FUNCTION(Type2Num).FUNCTION(TypeNum2Format).FUNCTION(Type2String).FUNCTION(String2Define))
DESCRIBE_KIND(WorldMask, FUNCTION(GetWorldCullMask))
DESCRIBE_KIND(WorldType,
              FUNCTION(IntToType).FUNCTION(_IntToType).FUNCTION(TypeToString).FUNCTION(WorldTypeToLayerIndex))

void registerHelperClasses() {
  registerStandIns<AllCSV, ColorEx, FileHelper, IntervalTimer, MathEx, PlatformDefine, StringProxy>();
  registerStandIns<AllXlsx, AnimKeyFrameType, BillBoardAxisType, BoundType, CullLayerDefine, EnginePlatform, GameState,
                   LayerDefine, RenderQueue, RenderState, ShaderDataType, SoundGroup, StartFlag, TaskErrCode,
                   TaskStatus, TexProgram, VertexType, WorldMask, WorldType>();
}

}  // namespace client
