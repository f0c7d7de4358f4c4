/*
 * Translates between the numbers, words and codes that stand for login providers and shops. One
 * table serves both directions for providers: ToPartnerId goes from number to partner code by
 * position, and ParseLoginProviderType goes from word to number by searching. The two agree only
 * while the rows keep the order of LoginProviderType. Turning a number into text throws OutOfRange
 * where there is no text, while parsing falls back to NONE or Null.
 */
#include "app/sdk/SyloxConst.h"

#include "platform/base/error.h"

namespace client {
namespace {

using K = SyloxConstKey;
using V = SyloxConstValue;

// By the numbers of LoginProviderType, from KESTRA.
struct Provider {
  // The word is what ParseLoginProviderType looks for; the partner is what ToPartnerId gives out.
  // Neither function uses the other column.
  std::string_view word, partner;
};
// Row 0 belongs to number 1, as NONE has no row. A new provider needs its row at the place of its
// number: one put in the middle would silently shift the partner codes of all that follow.
constexpr Provider providers[] = {
    {K::kLOGIN_KESTRA, V::kPARTNER_CODE_KESTRA},
    {K::kLOGIN_FACEBOOK, V::kPARTNER_CODE_FACEBOOK},
    {K::kLOGIN_NAVER, V::kPARTNER_CODE_NAVER},
    {K::kLOGIN_GOOGLE, V::kPARTNER_CODE_GOOGLE},
    {K::kLOGIN_TWITTER, V::kPARTNER_CODE_TWITTER},
    {K::kLOGIN_KAKAO, V::kPARTNER_CODE_KAKAOTALK},
    {K::kLOGIN_KESTRA_GUEST, V::kPARTNER_CODE_KESTRA_GUEST},
    {K::kLOGIN_KESTRA_GLOBAL, V::kPARTNER_CODE_KESTRA_GLOBAL},
    {K::kLOGIN_KESTRA_CBT, V::kPARTNER_CODE_KESTRA_CBT},
    {K::kLOGIN_APPLE_GAMECENTER, V::kPARTNER_CODE_APPLE_GAMECENTER},
    {K::kLOGIN_GOOGLE_PLAY_GAME_SERVICES, V::kPARTNER_CODE_GOOGLE_PLAY_GAME_SERVICES},
    {K::kLOGIN_LINE, V::kPARTNER_CODE_LINE},
    {K::kLOGIN_KESTRA_JP, V::kPARTNER_CODE_KESTRA_JP},
    {K::kLOGIN_NINTENDO_DEV, V::kPARTNER_CODE_NINTENDO_DEV},
    {K::kLOGIN_NINTENDO, V::kPARTNER_CODE_NINTENDO},
    {K::kLOGIN_APPLE, V::kPARTNER_CODE_APPLE},
};

}  // namespace

// KESTRA is 1 and takes row 0; APPLE is 16 and takes row 15, the last.
std::string_view CorvaConstExtension::ToPartnerId(LoginProviderType loginProviderType) {
  // NONE is 0, and 0 - 1 wraps round to the largest size_t, so the one comparison below refuses
  // both NONE and numbers past the table.
  const size_t place = size_t(loginProviderType) - 1;
  if (place >= std::size(providers)) throw OutOfRange("Invalid LoginProviderType");
  return providers[place].partner;
}

// NONE and NAVER_NSTORE have no word and end in the default, as does a number outside the
// enumeration.
std::string_view CorvaConstExtension::ToStoreTypeName(StoreType storeType) {
  switch (storeType) {
    case StoreType::GOOGLE_PLAYSTORE:
      return K::kSTORETYPE_GOOGLEPLAY;
    case StoreType::SKPLANET_TSTORE:
      return K::kSTORETYPE_TSTORE;
    case StoreType::APPLE_APPSTORE:
      return K::kSTORETYPE_APPSTORE;
    case StoreType::ONE_STORE:
      return K::kSTORETYPE_ONESTORE;
    default:
      throw OutOfRange("Invalid StoreType");
  }
}

LoginProviderType CorvaConstExtension::ParseLoginProviderType(std::string_view typeName) {
  // The row found is turned back into a number by adding 1: "LINE" stands in row 11 and gives 12,
  // LoginProviderType::LINE.
  for (size_t i = 0; i < std::size(providers); ++i)
    if (providers[i].word == typeName) return LoginProviderType(i + 1);
  return LoginProviderType::NONE;
}

GetPlayGameServiceType CorvaConstExtension::ParseGetPlayGameServiceType(int32_t value) {
  // The check comes before the cast so that no number without a member gets through: 2 gives
  // UserCanceled, 3 gives Null. -1 fails the check too, but Null is its own member anyway.
  return value >= 0 && value <= 2 ? GetPlayGameServiceType(value) : GetPlayGameServiceType::Null;
}

}  // namespace client
