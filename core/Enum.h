// Enumerations that are numbers at the same time: files, tables, scripts and array positions use them as int32.
//
//   CLIENT_ENUM(eStartFlag, eSF_Error = -1, eSF_Wait, eSF_Ok);
//
// eStartFlag::eSF_Ok names a member, so several enumerations may have members of the same name. A number becomes a
// member by eStartFlag(n) where it is known to be one, else by the enumeration's IntToType.
//
// The class registry knows the members' names, so object trees may say "eSF_Ok" for a stored field. For that a member's
// value is a number, `1 << n` or an earlier member.
#pragma once

#include <cstdint>

#define CLIENT_ENUM(name, ...)                     \
  namespace name##Members {                        \
    enum name : int32_t { __VA_ARGS__ };           \
    template <template <class> class EnumOf>       \
    void describe(EnumOf<name>& description) {     \
      description.declaredAs(#name, #__VA_ARGS__); \
    }                                              \
  }                                                \
  using name##Members::name
