// Keys by number; letters and punctuation are the characters they type without shift. Scripts and templates know the
// numbers.
#pragma once

#include <cstdint>
#include <string_view>

namespace platform {

// clang-format off
#define CLIENT_KEYS(KEY)                                                                                         \
  KEY(None, 0) KEY(Backspace, 8) KEY(Tab, 9) KEY(Clear, 12) KEY(Return, 13) KEY(Pause, 19) KEY(Escape, 27)       \
  KEY(Space, 32) KEY(Quote, 39) KEY(Comma, 44) KEY(Minus, 45) KEY(Period, 46) KEY(Slash, 47) KEY(Digit0, 48)     \
  KEY(Digit1, 49) KEY(Digit2, 50) KEY(Digit3, 51) KEY(Digit4, 52) KEY(Digit5, 53) KEY(Digit6, 54)                \
  KEY(Digit7, 55) KEY(Digit8, 56) KEY(Digit9, 57) KEY(Semicolon, 59) KEY(Equals, 61) KEY(LeftBracket, 91)        \
  KEY(Backslash, 92) KEY(RightBracket, 93) KEY(Backquote, 96) KEY(A, 97) KEY(B, 98) KEY(C, 99) KEY(D, 100)       \
  KEY(E, 101) KEY(F, 102) KEY(G, 103) KEY(H, 104) KEY(I, 105) KEY(J, 106) KEY(K, 107) KEY(L, 108) KEY(M, 109)    \
  KEY(N, 110) KEY(O, 111) KEY(P, 112) KEY(Q, 113) KEY(R, 114) KEY(S, 115) KEY(T, 116) KEY(U, 117) KEY(V, 118)    \
  KEY(W, 119) KEY(X, 120) KEY(Y, 121) KEY(Z, 122) KEY(Delete, 127) KEY(Keypad0, 256) KEY(Keypad1, 257)           \
  KEY(Keypad2, 258) KEY(Keypad3, 259) KEY(Keypad4, 260) KEY(Keypad5, 261) KEY(Keypad6, 262) KEY(Keypad7, 263)    \
  KEY(Keypad8, 264) KEY(Keypad9, 265) KEY(KeypadPeriod, 266) KEY(KeypadDivide, 267) KEY(KeypadMultiply, 268)     \
  KEY(KeypadMinus, 269) KEY(KeypadPlus, 270) KEY(KeypadEnter, 271) KEY(KeypadEquals, 272) KEY(Up, 273)           \
  KEY(Down, 274) KEY(Right, 275) KEY(Left, 276) KEY(Insert, 277) KEY(Home, 278) KEY(End, 279) KEY(PageUp, 280)   \
  KEY(PageDown, 281) KEY(F1, 282) KEY(F2, 283) KEY(F3, 284) KEY(F4, 285) KEY(F5, 286) KEY(F6, 287) KEY(F7, 288)  \
  KEY(F8, 289) KEY(F9, 290) KEY(F10, 291) KEY(F11, 292) KEY(F12, 293) KEY(F13, 294) KEY(F14, 295) KEY(F15, 296)  \
  KEY(NumLock, 300) KEY(CapsLock, 301) KEY(ScrollLock, 302) KEY(RightShift, 303) KEY(LeftShift, 304)             \
  KEY(RightControl, 305) KEY(LeftControl, 306) KEY(RightAlt, 307) KEY(LeftAlt, 308) KEY(LeftSuper, 311)          \
  KEY(RightSuper, 312) KEY(Mode, 313) KEY(Help, 315) KEY(Print, 316) KEY(SysReq, 317) KEY(Break, 318)            \
  KEY(Menu, 319) KEY(Mouse0, 323) KEY(Mouse1, 324) KEY(Mouse2, 325) KEY(Mouse3, 326) KEY(Mouse4, 327)            \
  KEY(Mouse5, 328) KEY(Mouse6, 329) KEY(Joystick0, 330) KEY(Joystick1, 331) KEY(Joystick2, 332)                  \
  KEY(Joystick3, 333) KEY(Joystick4, 334) KEY(Joystick5, 335) KEY(Joystick6, 336) KEY(Joystick7, 337)            \
  KEY(Joystick8, 338) KEY(Joystick9, 339) KEY(Joystick10, 340) KEY(Joystick11, 341) KEY(Joystick12, 342)         \
  KEY(Joystick13, 343) KEY(Joystick14, 344) KEY(Joystick15, 345) KEY(Joystick16, 346) KEY(Joystick17, 347)       \
  KEY(Joystick18, 348) KEY(Joystick19, 349)
// clang-format on

enum class Key : int32_t {
// Turns each table entry into an enumerator with its explicit number: KEY(Return, 13) becomes
// Return = 13. Since no value depends on its neighbours, entries can be added or moved and gaps
// stay, such as that between F15 at 296 and NumLock at 300. An existing number must not change,
// because scripts and templates use it. Mouse0 to Mouse6 must also stay consecutive: mouseButton()
// in input.h adds to Mouse0, so button 2 gives 323 + 2 = 325, which is Mouse2.
#define KEY(name, number) name = number,
  // key.cpp expands this same list with another KEY to register the names, so a new entry gets its
  // enumerator and its name together. KEY is undefined right after each use, which leaves the next
  // user free to define its own.
  CLIENT_KEYS(KEY)
#undef KEY
};

// The names above as members of the enumeration, for stored data.
template <class E>
class EnumOf;
// EnumOf is only declared here: a reference needs no complete type, so users of this header don't
// pull in the registry. key.cpp includes the full type and defines this.
void describe(EnumOf<Key>& members);

// "Return", "LeftShift"; "" for a number without a name.
std::string_view keyName(Key key);

}  // namespace platform
