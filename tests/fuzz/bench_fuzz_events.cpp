// The files of animation events and of companions; a figure is told events by them. ./test --bench fuzz_events
#include "objects/animation/ConcomitantEffectData.h"
#include "tests/effects/combines/effect_world.h"
#include "tests/fuzzing.h"

using namespace client;

namespace {

enum Reader { kEvents, kCompanions, kReaders };

struct World : fuzzing::Staying<EffectWorld> {
  World() {
    // The row of the hero is changed before any figure is made from it.
    DisplayConfigCsv::Table()->GetDisplayCSV(kHero)->_nAnimTree = 1;
    for (const int32_t clip : {kStand, kRun, kAttack}) loadNow(kFirstClip + clip);
    setManualStep(0.3);
  }

  // The figure's attack has all that a companion can have.
  static Bytes companions() {
    // The numbers, vectors and record are written in the order in which the loader takes them, so
    // a change here must keep that order. The record has a shake, an effect, a sound and a
    // material at once.
    KerrowStream out;
    for (const int32_t number : {1, kModel, 1, 0, 4, 0, 0, 1, 1}) out.WriteInt(number);
    for (int i = 0; i < 4; ++i) out.WriteVector3({1, 0, 1});
    out.WriteInt(1);
    ConcomitantEffectData all;
    all.m_cedID = all.m_uShake = 1;
    all.m_uEffectID = kEffect, all.m_strEffectName = "sparks";
    all.m_AudioID = kWhoosh, all.m_strAudioName = "whoosh";
    all.m_uMatID = kBeamMaterial, all.m_strMaterialName = "glow";
    all.SaveData(out);
    return out.PopBuffer();
  }

  // A new figure is made for each input and deleted at the end, so its state doesn't reach the
  // next one.
  void tellEvents() {
    src = addDisplay();
    run(3);
    DisplayAnimation& figure = display(src).animation();
    for (const int32_t event : {2, 3, 3, 5, 10, 11, 0, 8, 1}) {
      figure.PassEvent(UseEventData::Take({._nEvent = event}));
      // Event 5 is given 8 frames, or 2.4 seconds at a step of 0.3; the others get one.
      run(event == 5 ? 8 : 1);
      figure.GetAnimationProcess();
      if (event == 0) figure.SetCurGameState(1);
    }
    objects.DeleteDisplayObject(src);
    run();
  }
};
World* world;

// An input is one file of the two. The other is taken from here, unchanged, so that the figure has
// both.
Bytes usual[kReaders];

}  // namespace

std::vector<Bytes> fuzzing::prepare() {
  usual[kEvents] = demoFile("config/animevent.bytes");
  usual[kCompanions] = World::companions();
  world = make<World>();
  return {forReader(kEvents, usual[kEvents]), forReader(kCompanions, usual[kCompanions]),
          forReader(kCompanions, demoFile("config/companions.bytes"))};
}

void fuzzing::feed(ByteView input) {
  const auto file = [&](Reader reader) {
    // With a first byte of 3, 3 % 2 is 1: the input is the file of companions, and the events are
    // the usual ones.
    return KerrowStream::Over(input[0] % kReaders == reader ? ByteView(input.subspan(1)) : usual[reader]);
  };
  // Both tables are static and outlive an input, so they are emptied before either file is read.
  AnimationEventResouce::Clear();
  ConcomitantResource::Clear();
  KerrowStream events = file(kEvents), companions = file(kCompanions);
  AnimationEventResouce::LoadFromStream(events);
  ConcomitantResource::_LoadStream(companions);
  world->tellEvents();
}
