// The file of a cut, written byte by byte.
#pragma once

#include "core/streams/KerrowStream.h"

namespace client {

// Each value goes out as its own bytes, so the type of the argument decides the length: 0.f takes
// four, S(1) two, true one. A plain 1 where the file has an int16 would shift all that follows.
// Text goes through WriteString instead.
void put(KerrowStream& out, auto... values) {
  const auto one = [&]<class T>(T v) {
    if constexpr (std::is_same_v<T, const char*>)
      out.WriteString(v);
    else
      out.Write(ByteView(&v, sizeof v));
  };
  (one(values), ...);
}

// One item of each type and one key of each type, in the form of that version.
inline Bytes handMadeCut(int16_t version, int32_t weather = 1, int16_t lastType = 6) {
  KerrowStream out;
  using S = int16_t;
  // The first version that has a field, and below the last one; for other versions nothing at all
  // is written, not even a zero.
  const auto since = [&](int first, auto... values) { version >= first ? put(out, values...) : void(); };
  const auto until = [&](int last, auto... values) { version <= last ? put(out, values...) : void(); };
  const auto place = [&](float time, Vec3 at) {
    put(out, time, 0.5f, S(1), at), since(6, S(2)), put(out, S(1), 2.f, 0.5f), since(5, 0.5f);
  };
  put(out, version, false, true, false), since(7, false), since(8, true), since(12, true);
  put(out, 9.f, true), since(1, 42), put(out, true, true, Vec3(1, 0, 0), Vec3(0, 0, 5), 90.f, S(7));

  put(out, S(0)), until(1, "old", 1), put(out, 0.f, 9.f, S(2), S(1), S(3));
  for (const float time : {0.f, 3.f, 6.f}) place(time, {time, 0, 0});
  put(out, S(7), S(2));
  for (const float time : {2.f, 5.f}) {
    put(out, time, 0.f, "path", "clip", 77, 1.f, 0.2f, 0.3f, Vec3(), Vec3(), Vec3(), Vec3(), true, Vec3(), 0.f);
    until(5, S(9)), put(out, S(1)), until(5, S(9)), put(out, S(2));
  }
  put(out, S(6), 4.f, 50.f);

  // The turn's count is 0 although one key follows: the loader takes such a track for one with a
  // single key.
  put(out, S(1), 0.f, 9.f, S(4), S(3), S(0), 0.f, 0.f, S(3), 5, Vec3(0, 1, 0)), since(6, S(0));
  put(out, S(2), S(1), 0.f, 0.f, Vec3(2)), since(6, S(1));
  put(out, S(5), S(1), 0.f, 0.f, 3, "attack", 0.2f, 7, 1, "horse", "stand"), since(10, 2.f);
  put(out, S(6), S(1), 0.f, 0.f, S(1), S(7), S(16), "sword", 19);
  put(out, 5, 7, "hero"), since(9, false);

  put(out, S(2), 0.f, 9.f, 3, "heal", 5, 0, Vec3(1, 0, 1));
  put(out, S(3), 0.f, 9.f, S(2), S(4), S(1), 0.f, 0.f, Color::white(), S(8), S(1), 0.f, 0.f, "text", false, true, 1.f,
      2.f, 3.f, 4.f, 5.f, 88, "view");
  since(4, 6);
  put(out, S(4), 0.f, 9.f, weather);
  put(out, S(5), 0.f, 9.f, "wind", 0.5f, false, 1.5f);
  put(out, lastType, 0.f, 9.f, 1.f, 2.f, 3.f, 4.f, 5.f, 6.f);
  // Three ids from version 11 on, a single one from 3 to 10, none before.
  if (version >= 11) put(out, 0, 0, 5);
  if (version >= 3 && version < 11) put(out, 5);
  return out.PopBuffer();
}

}  // namespace client
