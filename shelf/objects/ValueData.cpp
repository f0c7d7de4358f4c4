/*
 * Reads the typed values: readType takes the type off the stream and throws unless it is the
 * wanted one, then the new constant reads its numbers.
 */
#include "shelf/objects/ValueData.h"

#include "platform/base/number.h"

namespace client {

void BaseData::readType(KerrowStream& lf, int32_t wanted, const char* of) {
  if (const int32_t type = lf.ReadInt(); type != wanted)
    throw BadData("a particle definition has " + toText(type) + " for the type of " + of);
}

std::unique_ptr<ValueOneBaseData> ValueOneBaseData::ReadValueitem(KerrowStream& lf, uint32_t version) {
  readType(lf, 0, "a number");
  // Its _type stays at the default 0, the type just read, so Save writes the same again.
  auto value = std::make_unique<ValueOneConstData>(0);
  value->Read(lf, version);
  return value;
}

std::unique_ptr<ValueThreeBaseData> ValueThreeBaseData::ReadValueitem(KerrowStream& lf, uint32_t version) {
  readType(lf, 0, "a vector");
  auto value = std::make_unique<ValueThreeConstData>(0, 0, 0);
  value->Read(lf, version);
  return value;
}

}  // namespace client
