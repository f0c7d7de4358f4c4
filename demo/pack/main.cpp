// Packs a world for the client: demo_pack CONTENT OUTPUT. World.h tells what comes out.
#include <cstdio>
#include <exception>

#include "demo/pack/World.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::fputs("usage: demo_pack CONTENT OUTPUT\n", stderr);
    return 2;
  }
  try {
    const client::PackResult done = client::PackWorld(arguments[1], arguments[2]);
    if (done.released || done.installed)
      std::printf("packed the demo world: resources %d, scripts %d%s\n", done.resources, done.scripts,
                  done.installed ? ", new installation" : "");
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
