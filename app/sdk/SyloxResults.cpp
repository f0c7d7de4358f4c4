/*
 * Reads the SDK's JSON answers into result objects. A text is parsed once when the object is
 * built; the members of the two result classes are looked up and checked only when asked for, each
 * time through Member and one of the As functions. An answer can therefore be built without
 * trouble and still throw InvalidCast at a later getter. UnconsumedProductsResult is the exception
 * and reads its own members at once.
 */
#include "app/sdk/SyloxResults.h"

#include "app/sdk/SyloxConst.h"
#include "platform/base/error.h"

namespace client {
namespace {

// The new exception carries a fixed message and nothing of the old one.
Json parsed(const std::string& text) {
  try {
    return parseJson(text);
  } catch (const BadData&) {  // whose message shows a piece of the text
    throw BadData("the publisher's SDK answered with a text that is no JSON");
  }
}

// Hands back the very value it was given, so that a caller can test and read in one expression.
// The reference lives only as long as the caller's value.
const Json& checked(const Json& value, bool isOfKind, const char* kind) {
  if (!isOfKind) throw InvalidCast(std::string("the publisher's SDK answered without ") + kind);
  return value;
}

}  // namespace

int32_t SyloxParamUtils::AsInt(const Json& value) {
  const int64_t whole = checked(value, value.kind() == Json::Kind::Whole, "a whole number where one belongs").whole();
  // Cutting to 32 bits and comparing finds numbers that don't fit: 5000000000 becomes 705032704,
  // which differs, so it throws instead of passing on a wrong code.
  checked(value, whole == int32_t(whole), "a number of 32 bits where one belongs");
  return int32_t(whole);
}
double SyloxParamUtils::AsDouble(const Json& value) {
  return checked(value, value.isNumber(), "a number where one belongs").number();
}
bool SyloxParamUtils::AsBool(const Json& value) {
  return checked(value, value.kind() == Json::Kind::Bool, "true or false where it belongs").boolean();
}
std::string SyloxParamUtils::AsString(const Json& value) {
  return checked(value, value.isText() || value.isNull(), "a text where one belongs").text();
}
// The reference points into the object, which must outlive it.
const Json& SyloxParamUtils::Member(const Json& object, std::string_view name) {
  checked(object, object.has(name), ("the member \"" + std::string(name) + "\"").c_str());
  return object[name];
}

SyloxJSONResult::SyloxJSONResult(const std::string& text) : m_json(parsed(text)) {}
// Goes by the outer code alone; the server's own return_code may still tell of a failure. Throws
// InvalidCast if ResultCode is missing.
bool SyloxJSONResult::isSuccess() const { return getResultCode() == SyloxError::NO_ERROR; }
int32_t SyloxJSONResult::getReturnCode() const {
  try {
    // Response and return_code may each be missing; both cases throw InvalidCast and end in the 0
    // below, which is not the success code 1.
    return SyloxParamUtils::AsInt(SyloxParamUtils::Member(Response(), "return_code"));
  } catch (const InvalidCast&) {
    return 0;
  }
}

SyloxBillingResult::SyloxBillingResult(const std::string& text) {
  // Tells an empty answer apart from a damaged one, which throws BadData below.
  if (text.empty()) throw NullReference("a billing result is missing");
  m_billingResultJson = parsed(text);
}
bool SyloxBillingResult::isSuccess() const { return getResultCode() == SyloxError::NO_ERROR; }

// All three members are required, whatever the result code says: an answer that reports an error
// but has no unconsumed_list throws InvalidCast.
UnconsumedProductsResult::UnconsumedProductsResult(const std::string& text) {
  const Json json = parsed(text);
  ResultCode = SyloxParamUtils::AsInt(SyloxParamUtils::Member(json, "result_code"));
  ErrorDescription = SyloxParamUtils::AsString(SyloxParamUtils::Member(json, "error_description"));
  const Json& list = SyloxParamUtils::Member(json, "unconsumed_list");
  // Only the list itself is checked here. A faulty purchase in it is taken in and throws when its
  // members are read.
  for (const Json& product : checked(list, list.isArray(), "a list where one belongs").items())
    UnconsumedProducts.emplace_back(product);
}

}  // namespace client
