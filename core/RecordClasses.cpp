// What scripts see of the records and objects of this folder that they are given.
#include "core/LeakReport.h"
#include "core/LeakTracker.h"
#include "core/Records.h"
#include "core/math/CusVec.h"
#include "core/math/KerrowLong.h"
#include "core/records/CameraShakeData.h"
#include "core/records/DISPLAYCAMERADATA.h"
#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "core/streams/DataBlock.h"
#include "core/tables/CsvEx.h"
#include "core/tables/CsvWrapper.h"
#include "core/tables/ShaderindexCsv.h"

namespace client {

// void says that there is no base. CsvWrapper and DataBlock name LeakTracker as theirs, so what is
// described here serves them too.
DESCRIBE_RECORD(LeakTracker, void) {
  c.name("LeakTracker").fn("PrintDebugInfo", &PrintDebugInfo);
  FOR_SCRIPTS(bClone, hideFlags, name)
  c.msg("NewEmpty", +[](LeakTracker& one) { return std::shared_ptr<LeakTracker>(one.NewEmpty()); });
  // Clone returns a raw pointer that the caller owns, so a shared_ptr takes it over at once, as
  // with NewEmpty above. In a class that doesn't override NewEmpty, the base's Clone throws
  // AbstractMethodError before anything is made.
  c.msg("Clone", +[](LeakTracker& one, bool shallow) { return std::shared_ptr<LeakTracker>(one.Clone(shallow)); });
}

// A table of which the cells may be dropped and read again: they are asked for here.
template <auto method, class R, class... A>
constexpr auto ofCells(R (CsvEx::*)(A...)) {
  // Asks Csv() at every call and keeps no reference to the cells in between. The member is a
  // template argument, so the lambda captures nothing and the plus can make a plain function
  // pointer of it.
  return +[](CsvWrapper& table, A... arguments) -> R { return (table.Csv().*method)(arguments...); };
}
// Const members have a pointer type of their own, which the first overload doesn't match. The
// function argument serves only to deduce R and A; the call itself uses the template argument.
template <auto method, class R, class... A>
constexpr auto ofCells(R (CsvEx::*)(A...) const) {
  return +[](CsvWrapper& table, A... arguments) -> R { return (table.Csv().*method)(arguments...); };
}

// The first list names members of the wrapper itself. CELLS adds those of CsvEx under the same
// class, so a script calls GetRows on the table and never holds the CsvEx.
DESCRIBE_RECORD(CsvWrapper, LeakTracker) {
  c.name("CsvWrapper");
  FOR_SCRIPTS(GetAllKeyString, GetChineseName, GetEnglishName, GetFileNums, GetNextKey, GetOneKeyString, GetPreKey,
              GetTitle, GetTypeName, IsCombinStr, IsOnlyLoadCsv, IsSkipStrPool, OpenPath, IsLoaded, UnLoadUnuse)
#define CELLS(name) c.msg(#name, ofCells<&CsvEx::name>(&CsvEx::name));
  EACH(CELLS, GetRows, GetCols, GetData, GetBoolData, GetIntData, GetUIntData, GetFloatData, GetDoubleData,
       GetObjectData, GetCsvType, GetCsvTypeByName, GetChineseNameByIndex, GetEnglishNameByIndex)
}

// The macro also takes the type's name as the name for scripts, so renaming the type changes what
// scripts see.
RECORD_FOR_SCRIPTS(SHADERIND, sMatname, strPath, strTransId, uMatid)

RECORD_FOR_SCRIPTS_OF(ShaderindexCsv, CsvWrapper, GetAllShader, idx_Matname, idx_Matid, idx_Transname, idx_Path,
                      CreateCSV, DYNAMIC_SHADER_BEGIN, DisplayShader2OutlineShader, DistortionMapTexIndex, GetAllGroup,
                      GetDistortionMapShaderIdByNormalShader, GetGroupString, GetShaderCSV, GetShaderCSVByString,
                      GetShaderIDs, HasShaderName, NomalShader2AcceptShadowShader, NomalShader2ShadowMapShader,
                      NomalShader2ShadowTexIndex, NomalShader2TransparentAlphaTestShader, NomalShader2TransparentShader,
                      NomalShader2VertexColoredShader, NormalShader2GrayShader, NormalShader2XRayShader,
                      ParticleShader2MergerShader, ShaderIDtoName, SpriteShader2OutlineShader)

RECORD_FOR_SCRIPTS(DBType, Identity, Legit, Name)

RECORD_FOR_SCRIPTS(BlockVersion, Length, ReadVersion, WriteVersion)

RECORD_FOR_SCRIPTS_OF(DataBlock, LeakTracker, CalDataLenght, GetBlockType, GetVersion, HeaderSize)

RECORD_FOR_SCRIPTS(CameraShakeData, _bIsShakeFocus, _fDuration, _fXDecay, _fXSpeed, _fYDecay, _fYSpeed, _fZDecay,
                   _fZSpeed)

RECORD_FOR_SCRIPTS(DISPLAYCAMERADATA, ToString, FromString, _angle, _bias, _dis, _speed)

RECORD_FOR_SCRIPTS(SCENE_LIGHT_DATA, Empty, _color, _pos, _weight, _worldPos)

RECORD_FOR_SCRIPTS(CusVec, Set, val, w, x, y, z)

RECORD_FOR_SCRIPTS(UV, u, v, ToString)

// With another one as the argument.
template <KerrowLong (KerrowLong::*bits)(const KerrowLong&) const>
std::shared_ptr<KerrowLong> withBitsOf(KerrowLong& one, const Value& other) {
  const auto value = other.shared<KerrowLong>();
  // The operations take a reference, so a missing number has to stop here. Equal, below, takes a
  // pointer and is handed the null instead.
  if (!value) throw NullReference("there is no other number");
  // The operation is const and its result goes into a new object, so both operands keep their
  // values.
  return std::make_shared<KerrowLong>((one.*bits)(*value));
}

DESCRIBE_RECORD(KerrowLong, void) {
  c.name("KerrowLong");
  FOR_SCRIPTS(ZERO, ONE, SIGN, MARK, FromNumber, S_ToLong, ByteValue, Div, Mul, BitwiseNot, ToLong, ToNum,
              ToStringByRadix, high, low)
  openMember<&KerrowLong::low>(c, "_low");
  // A second name for a member that the list above already has as high; low gets one in the same
  // way.
  openMember<&KerrowLong::high>(c, "_internalHigh");
  c.msg("Equal", +[](KerrowLong& one, const Value& other) { return one.Equal(other.shared<KerrowLong>().get()); });
  c.msg("Add", &withBitsOf<&KerrowLong::Add>).msg("Or", &withBitsOf<&KerrowLong::Or>);
  c.msg("Xor", &withBitsOf<&KerrowLong::Xor>);
}

void registerCoreRecords() {
  // The order matters: LeakTracker stands before CsvWrapper and DataBlock, and CsvWrapper before
  // ShaderindexCsv. A new class goes behind its base.
  registerRecords<LeakTracker, CsvWrapper, SHADERIND, ShaderindexCsv, DBType, BlockVersion, DataBlock, CameraShakeData,
                  DISPLAYCAMERADATA, SCENE_LIGHT_DATA, CusVec, UV, KerrowLong>();
}

}  // namespace client
