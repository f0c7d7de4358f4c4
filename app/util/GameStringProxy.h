// GameStringProxy: numbers as the interface shows them, and the pieces that texts are put together from.
// GameStringUtils: how long a name is. JsonHelper: pieces of JSON as whole objects.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"

namespace client {

struct GameStringProxy {
  // The UTF-16 unit at this place; throws OutOfRanceError beyond the end.
  static char16_t GetChar(std::string_view val, int32_t index);
  // With up to 0, 1 or else 2 decimals: "2.5".
  static std::string NumToString(double num, int32_t digit);
  // With exactly as many: "2.50".
  static std::string NumToString2(double num, int32_t digit);
  // Cuts off all further decimals.
  static double NumDigit(double num, int32_t digit);
  // The pieces between any of the separators, without empty ones.
  static std::vector<std::string> Split(std::string_view src, std::string_view seperator);

  using Text = std::string_view;
  // Separators for Split.
  static constexpr Text s_Arr_UNDER_CHAR_DOT = "_", s_Arr_UNDER_CHAR_DOLL = "$", s_Arr_UNDER_CHAR_DOU = ",",
                        s_Arr_UNDER_COLON = ":", s_Arr_UNDER_LINE = "|";
  // Number patterns.
  static constexpr Text tempToString = "0.#", tempToString2 = "0.##";

  static constexpr Text s_UNDER_CHAR = "_", s_F_SLASH_ONE = "/", s_ADD_STR = "+", s_UNDER_LINE = "|", s_MID_CHAR = "-",
                        s_BLANK_CHAR = "", s_STAR_CHAR = "*", s_UNDER_COLON = ":", s_UNDER_PERCENT = "%",
                        s_UNDER_CHAR_DOLL = "$", s_AND_CHAR = "&", s_W_CHAR = "W", s_E_CHAR = "E",
                        s_RIGHTARCHER_CHAR = ">>>", s_EXCLAMATORY_CHAR = "!", s_SHARP_CHAR = "#";
  static constexpr Text s_BIG_COLON = "：", s_SPAN_CHAR = "，", s_LEFT_NAME_CHAR = "「", s_RIGHT_NAME_CHAR = "」",
                        s_RIGHT_ARROW = "→", s_RIGHT_DOT_CHAR = "、";
  static constexpr Text s_NEXT_LINE = "\\n";  // the two characters that tables write for a line's end
  static constexpr Text s_NEXT_ONELINE = "\n";
  static constexpr Text undefined = "!@#$%^(*^*";
  static constexpr char EMPYT = '\0';

  // The letters, each under its own name.
#define LETTERS(c, d) static constexpr Text c = #c, d = #d;
  // clang-format off
  LETTERS(A, a) LETTERS(B, b) LETTERS(C, c) LETTERS(D, d) LETTERS(E, e) LETTERS(F, f) LETTERS(G, g) LETTERS(H, h)
  LETTERS(I, i) LETTERS(J, j) LETTERS(K, k) LETTERS(L, l) LETTERS(M, m) LETTERS(N, n) LETTERS(O, o) LETTERS(P, p)
  LETTERS(Q, q) LETTERS(R, r) LETTERS(S, s) LETTERS(T, t) LETTERS(U, u) LETTERS(V, v) LETTERS(W, w) LETTERS(X, x)
  LETTERS(Y, y) LETTERS(Z, z)
  // clang-format on
#undef LETTERS
};

struct GameStringUtils {
  // The measure of players' names: 3 for each UTF-16 unit of Chinese, Korean and Japanese, 2 for Latin and the like.
  static int32_t GetNameLength(std::string_view content);
};

struct JsonHelper {
  // {"attrName":json}; quotes that stand twice, as tables write them, become one.
  static std::string parseJsonObjectWithFix(std::string_view json, std::string_view attrName);
  // {"attrName":[json]}
  static std::string parseJsonObjectWithFix2(std::string_view json, std::string_view attrName);
};

}  // namespace client
