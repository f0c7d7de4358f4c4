// What scripts see of the records and objects of this folder that they are given.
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

RECORD_FOR_SCRIPTS(LeakTracker, bClone, hideFlags, name)

// A table of which the cells may be dropped and read again: they are asked for here.
template <auto method, class R, class... A>
constexpr auto ofCells(R (CsvEx::*)(A...)) {
  return +[](CsvWrapper& table, A... arguments) -> R { return (table.Csv().*method)(arguments...); };
}
template <auto method, class R, class... A>
constexpr auto ofCells(R (CsvEx::*)(A...) const) {
  return +[](CsvWrapper& table, A... arguments) -> R { return (table.Csv().*method)(arguments...); };
}

DESCRIBE_RECORD(CsvWrapper, LeakTracker) {
  c.name("CsvWrapper");
  FOR_SCRIPTS(GetAllKeyString, GetChineseName, GetEnglishName, GetFileNums, GetNextKey, GetOneKeyString, GetPreKey,
              GetTitle, GetTypeName, IsCombinStr, IsOnlyLoadCsv, IsSkipStrPool, OpenPath)
#define CELLS(name) c.msg(#name, ofCells<&CsvEx::name>(&CsvEx::name));
  EACH(CELLS, GetRows, GetCols, GetData, GetBoolData, GetIntData, GetUIntData, GetFloatData, GetDoubleData,
       GetObjectData, GetCsvType, GetCsvTypeByName, GetChineseNameByIndex, GetEnglishNameByIndex)
}

RECORD_FOR_SCRIPTS(SHADERIND, sMatname, strPath, strTransId, uMatid)

RECORD_FOR_SCRIPTS_OF(ShaderindexCsv, CsvWrapper, GetAllShader, idx_Matname, idx_Matid, idx_Transname, idx_Path,
                      DYNAMIC_SHADER_BEGIN, DisplayShader2OutlineShader, DistortionMapTexIndex, GetAllGroup,
                      GetDistortionMapShaderIdByNormalShader, GetGroupString, GetShaderCSV, GetShaderCSVByString,
                      GetShaderIDs, HasShaderName, NomalShader2AcceptShadowShader, NomalShader2ShadowMapShader,
                      NomalShader2ShadowTexIndex, NomalShader2TransparentAlphaTestShader, NomalShader2TransparentShader,
                      NomalShader2VertexColoredShader, NormalShader2GrayShader, NormalShader2XRayShader,
                      ParticleShader2MergerShader, ShaderIDtoName, SpriteShader2OutlineShader)

RECORD_FOR_SCRIPTS(DBType, Identity, Legit)

RECORD_FOR_SCRIPTS(BlockVersion, Length, ReadVersion, WriteVersion)

RECORD_FOR_SCRIPTS_OF(DataBlock, LeakTracker, CalDataLenght, GetBlockType, GetVersion, HeaderSize)

RECORD_FOR_SCRIPTS(CameraShakeData, _bIsShakeFocus, _fDuration, _fXDecay, _fXSpeed, _fYDecay, _fYSpeed, _fZDecay,
                   _fZSpeed)

RECORD_FOR_SCRIPTS(DISPLAYCAMERADATA, ToString, _angle, _bias, _dis, _speed)

RECORD_FOR_SCRIPTS(SCENE_LIGHT_DATA, Empty, _color, _pos, _weight, _worldPos)

RECORD_FOR_SCRIPTS(CusVec, Set, val, w, x, y, z)

RECORD_FOR_SCRIPTS(UV, u, v)

RECORD_FOR_SCRIPTS(KerrowLong, ZERO, ONE, SIGN, MARK, FromNumber, S_ToLong, ByteValue, Div, ToLong, ToNum,
                   ToStringByRadix, high, low)

void registerCoreRecords() {
  registerRecords<LeakTracker, CsvWrapper, SHADERIND, ShaderindexCsv, DBType, BlockVersion, DataBlock, CameraShakeData,
                  DISPLAYCAMERADATA, SCENE_LIGHT_DATA, CusVec, UV, KerrowLong>();
}

}  // namespace client
