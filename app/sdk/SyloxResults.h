// What the publisher's SDK answers: JSON texts, read strictly. A member that is missing or of another kind throws
// InvalidCast, a text that is no JSON BadData; neither says what the text was, for it may hold a receipt or a login.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/json.h"

namespace client {

struct SyloxParamUtils {
  static int32_t AsInt(const Json& value);
  static double AsDouble(const Json& value);
  static bool AsBool(const Json& value);
  static std::string AsString(const Json& value);  // "" for null
  static const Json& Member(const Json& object, std::string_view name);
};

// {"ResultCode":1,"ErrorDescription":null,"Response":{"return_code":1,...}}; 1 is success, both times.
class SyloxJSONResult {
 public:
  explicit SyloxJSONResult(const std::string& text);
  explicit SyloxJSONResult(Json json) : m_json(std::move(json)) {}
  const Json& operator[](std::string_view name) const { return SyloxParamUtils::Member(m_json, name); }

  int32_t getResultCode() const { return SyloxParamUtils::AsInt((*this)["ResultCode"]); }
  bool isSuccess() const;
  std::string getErrorDescription() const { return SyloxParamUtils::AsString((*this)["ErrorDescription"]); }
  // What the publisher's server said; its code is 0 when that can't be read.
  const Json& Response() const { return (*this)["Response"]; }
  const Json& getServerResponse() const { return Response(); }
  int32_t getReturnCode() const;
  const Json& PurcaseData() const { return (*this)["PurchaseData"]; }
  const Json& GetJSONObject() const { return m_json; }
  std::string ToJSONText() const { return m_json.isNull() ? "" : writeJson(m_json); }

 private:
  Json m_json;
};

// A purchase: {"result_code":1,"transaction_id":"t1","product_id":"p1",...}.
class SyloxBillingResult {
 public:
  explicit SyloxBillingResult(const std::string& text);  // throws NullReference for an empty one
  explicit SyloxBillingResult(Json json) : m_billingResultJson(std::move(json)) {}
  const Json& operator[](std::string_view name) const { return SyloxParamUtils::Member(m_billingResultJson, name); }

  int32_t getResultCode() const { return SyloxParamUtils::AsInt((*this)["result_code"]); }
  bool isSuccess() const;
  std::string TransactionId() const { return SyloxParamUtils::AsString((*this)["transaction_id"]); }
  std::string ProductId() const { return SyloxParamUtils::AsString((*this)["product_id"]); }
  std::string DeveloperPayload() const { return SyloxParamUtils::AsString((*this)["developer_payload"]); }
  std::string getErrorDescription() const { return SyloxParamUtils::AsString((*this)["error_description"]); }
  const Json& PurcaseData() const { return (*this)["purchase_data"]; }
  const Json& StoreData() const { return (*this)["store_data"]; }
  std::string ToJsonText() const { return writeJson(m_billingResultJson); }

 private:
  Json m_billingResultJson;
};

// Purchases whose goods the player has not got yet.
struct UnconsumedProductsResult {
  explicit UnconsumedProductsResult(const std::string& text);

  int32_t ResultCode;
  std::string ErrorDescription;
  std::vector<SyloxBillingResult> UnconsumedProducts;
};

}  // namespace client
