// The definitions of effects, in the game's form and as text; what is read is played. ./test --bench fuzz_effects
#include "core/text/ElementKerrowText.h"
#include "tests/effects/combines/effect_world.h"
#include "tests/fuzzing.h"

using namespace client;

namespace {

// The values are what the first byte of an input gives modulo kReaders, so kReaders has to stay
// last.
enum Reader { kBinary, kText, kReaders };
// Seeds are saved under this id and feed looks for it, so an input whose id has changed is read
// but not played.
constexpr int32_t kPlayed = 1;

struct World : fuzzing::Staying<EffectWorld> {
  World() {
    addDisplays();
    setManualStep(0.11);
  }

  // What this world has in place of the demo's resources.
  static int32_t resourceFor(const ELEMENTDATA& element) {
    if (element._eType == eElementType::eSound) return kWhoosh;
    if (element._eType == eElementType::eLinkObject) return kLink;
    return element._eType == eElementType::eLightingBolt ? kLightning : kEffect;
  }

  // The table is emptied first, so the id can only mean this combine and nothing is left from the
  // input before.
  void playThrough(const ElementCombineResource::Combine& combine) {
    effects.GetElementCombineResource()->RemoveAllCombine();
    effects.GetElementCombineResource()->AddCombine(kPlayed, combine);
    effects.ClearResourceExistCache();
    effects.GetElementsNeedResIDs({kPlayed});
    play(kPlayed);
    // An effect may go on without end, so it gets at most 16 frames of 0.11, or 1.76 seconds. What
    // is still there is cleared by force.
    for (int frame = 0; frame < 16 && effects.ElCombineNums() > 0; ++frame) run();
    effects._ClearAllElementCombine(true, true);
    hear(1);
    // An effect can move or turn the two figures. They go back to x 0 and x 10, facing as before,
    // so that a fault repeats from its input alone.
    for (const auto& [handle, x] : {std::pair(src, 0.f), {dest, 10.f}}) {
      display(handle).motion().SetPosXYZ(x, 0, 0);
      display(handle).motion().SetEuler(0, 90, 0);
    }
  }
};
World* world;

}  // namespace

std::vector<Bytes> fuzzing::prepare() {
  ElementCombineResource all;
  KerrowStream in(demoFile("bytes/element.bytes"));
  check(all.ReadFromStream(in));
  std::vector<Bytes> seeds;
  // Ids may have gaps, and those are skipped. Each combine found becomes a file of its own, since
  // a table of all would be long to change.
  for (int32_t id = 0; id < 1000; ++id) {
    const auto combine = all.GetElementCombineData(id);
    if (!combine) continue;
    for (const auto& element : combine->_listElement)
      if (auto* shown = dynamic_cast<RESOURCE_ELEMENTDATA*>(element.get())) shown->_uResID = World::resourceFor(*shown);
    combine->_uID = kPlayed;
    ElementCombineResource one;
    one.AddCombine(kPlayed, combine);
    KerrowStream binary;
    ElementKerrowText text;
    one.SaveToStream(binary);
    seeds.push_back(forReader(kBinary, binary.GetBuffer()));
    // A combine that can't be written as text is a seed in the binary form alone.
    if (one.SaveToTxt(text)) seeds.push_back(forReader(kText, text.Text()));
  }
  world = make<World>();
  return seeds;
}

// The first byte chooses the reader and the rest is the file: 3 % 2 is 1, so such an input is read
// as text.
void fuzzing::feed(ByteView input) {
  const ByteView file = input.subspan(1);
  ElementCombineResource read;
  if (input[0] % kReaders == kText) {
    ElementKerrowText text;
    text.setText(file.text());
    read.ReadFromeTxt(text);
  } else {
    KerrowStream in(file.copy());
    read.ReadFromStream(in);
  }
  if (const auto combine = read.GetElementCombineData(kPlayed)) world->playThrough(combine);
}
