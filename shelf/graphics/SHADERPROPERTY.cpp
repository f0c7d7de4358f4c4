/*
 * Reads a property in the order type, flags, default value, where the type's name decides how much
 * the default takes from the stream. A type not named here reads no default.
 */
#include "shelf/graphics/SHADERPROPERTY.h"

#include "core/streams/KerrowStream.h"

namespace client {

void SHADERPROPERTY::Load(KerrowStream& stream) {
  _strType = stream.ReadString();
  for (int32_t flags = stream.ReadCount(4, KerrowStream::kIsNone); flags > 0; --flags)
    _vFlags.push_back(stream.ReadInt());

  if (_strType == "2D" || _strType == "2d") {
    _IsTex = true;
    _defaultValue = stream.ReadString();
  } else if (_strType == "float") {
    _defaultValue = Vec4(stream.ReadFloat());
  } else if (_strType == "float2") {
    _defaultValue = Vec4(stream.ReadVector2(), 0, 0);
  } else if (_strType == "float3") {
    _defaultValue = Vec4(stream.ReadVector3(), 0);
  } else if (_strType == "range") {  // the default, then both ends
    // All three numbers are read, though one is kept, so that the stream stands behind the
    // property.
    _defaultValue = Vec4(stream.ReadVector3().x);
  } else if (_strType == "Color" || _strType == "color" || _strType == "float4") {
    _defaultValue = stream.ReadVector4();
  } else if (_strType == "float3x3" || _strType == "float3x4" || _strType == "float4x4") {
    // Matrices have no default in the stream; they start with all zeros.
    _defaultValue = Mat4(0);
  }
}

}  // namespace client
