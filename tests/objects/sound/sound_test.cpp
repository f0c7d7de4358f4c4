// Sounds under both back ends, measured in what would be heard; and videos.
#include <filesystem>
#include <list>

#include "app/Classes.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "engine/Classes.h"
#include "luabridge/Bridges.h"
#include "objects/sound/EngineSound.h"
#include "objects/sound/SoundObject.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/sound/VarnelAudioSourceBase.h"
#include "objects/sound/clips/CorvaSoundCollection.h"
#include "objects/sound/studio/BankCollection.h"
#include "objects/video/VideoSingleton.h"
#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/base/crypto.h"
#include "platform/lua/state.h"
#include "platform/media/mixer.h"
#include "platform/media/sound_recording.h"
#include "platform/phone/system.h"
#include "platform/registry/invoke.h"
#include "resources/download/URLLoaders.h"
#include "tests/objects/object_world.h"
#include "tests/platform/media/made_files.h"
#include "tests/rounds.h"

namespace client {
namespace {

Bytes bundleOf(const std::string& name, const std::string& extension, Bytes file) {
  ZipWriter zip;
  zip.add("bundle.json", ByteView(R"({"id": ")" + name + "\"}").copy());
  zip.add(name + extension, std::move(file));
  return zip.finish();
}

// The parameter: whether the studio plays. "drone" loops there, "beep" lasts half a second, "broken" is damaged.
class Sounds : public ObjectWorld, public testing::WithParamInterface<bool> {
 protected:
  static constexpr int32_t kConfig = 16, kDrone = 3001, kBeep = 3002, kBroken = 3003, kMovie = 3004;
  // About 0.144, so half is 0.072 and a quarter 0.036; the tolerance of 0.01 used below still
  // tells these apart.
  static constexpr float kFull = 8000 / 32768.0f * 0.59f;  // in each ear

  static void SetUpTestSuite() {
    ObjectWorld::SetUpTestSuite();
    registerEngineClasses();
  }
  Sounds() : ObjectWorld(Empty()) {
    // The back end is chosen first, because the files and the configuration made below differ with
    // it.
    GlobalConfig::s_UseFMOD = studio();
    if (!soundRecording::running()) soundRecording::start("/dev/null");
    for (Singleton* one : std::initializer_list<Singleton*>{&sounds, &videos}) {
      managers.RegSingleton(one);
      one->InitSingleton();
    }
    addFile(kDrone, eResType::eSound, fileOf("drone", true));
    addFile(kBeep, eResType::eSound, fileOf("beep", false));
    addFile(kBroken, eResType::eSound, UtilCompress::CompressInZlib(ByteView("no sound").copy()));
    addFile(kConfig, eResType::eSoundConfig, configuration());
    addFile(kMovie, eResType::eVideo, bundleOf("res3004", ".mp4", makeMovie(".mp4")));
    loadTable();
    // Loading the configuration is what gives the singleton its collection, so the resource itself
    // can be given back at once.
    resources.UnLoadResource(loadNow(kConfig));
    sounds.SetSoundGroupVCAPath(1, "Music");
    run(6);  // what the last test played dies away
  }
  // The managers hold plain pointers to two members, which die right after this body, so both must
  // be unregistered here. The switch is global and would otherwise carry over into other tests.
  ~Sounds() override {
    managers.UnRegSingleton(&videos);
    managers.UnRegSingleton(&sounds);
    GlobalConfig::s_UseFMOD = true;
  }

  static bool studio() { return GetParam(); }
  static Bytes fileOf(const std::string& name, bool loop) {
    // A clip's file says nothing about looping; there it depends on the loop flag given to play().
    // The studio's event has it written into the bank.
    if (!studio()) return bundleOf(name, ".wav", wav(0.5));
    const std::string event =
        R"({"path": "event:/)" + name + R"(", "files": ["a.wav"], )" +
        (loop ? R"("loop": true, "vca": "vca:/Music"})" : R"("3d": true, "min": 100, "max": 200})");
    return UtilCompress::CompressInZlib(soundBank(R"({"events": [)" + event + "]}", {{"a.wav", wav(0.5)}}));
  }
  // Field by field, not by the records' own writers.
  static Bytes configuration() {
    // The order is the file format: for the studio the master bank and an empty strings bank, each
    // with its size, then the count of sound files with names and ids, then the count of events,
    // each with the index of its file. The ids are kDrone + i, so the constants have to stay
    // consecutive and in the order of the names.
    KerrowStream out;
    const auto data = [&](const std::string& name, int32_t id) {
      out.WriteString(name), out.WriteString(name), out.WriteInt(id);
    };
    const Bytes master = soundBank(R"({"buses": ["bus:/Record"], "vcas": ["vca:/Music"],
                                       "snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/Music": 0.5}}]})");
    if (studio()) {
      data("master", 0), out.WriteInt(int32_t(master.size())), out.Write(master);
      data("strings", 0), out.WriteInt(0);
    }
    const std::string names[] = {"drone", "beep", "broken"};
    out.WriteInt(3);
    for (int32_t i = 0; i < 3; ++i) data(names[i], kDrone + i);
    out.WriteInt(4);
    // 7 % 3 is 1, so the first entry is also called "beep", but its index 7 is beyond the three
    // files.
    for (const int32_t i : {7, 0, 1, 2}) {  // the first "beep" lies nowhere, but the second replaces it
      out.WriteString(names[i % 3]);
      if (studio()) out.WriteString("event:/" + names[i % 3]);
      out.WriteInt(i);
    }
    return UtilCompress::CompressInZlib(out.PopBuffer());
  }

  int32_t play(const std::string& name, bool loop = false) {
    return sounds.Play2DSound({.uResName = name,
                               .loop = loop,
                               .autoDestroy = true,
                               .onPlayEnd = [this](int32_t, int32_t) { ++ends; },
                               .group = eSoundGroup::eSG_Group1});
  }
  // Looks at a very short stretch, so it returns soon after the beginning, while half a second of
  // "beep" is still mostly ahead.
  void runUntilHeard() {
    EXPECT_TRUE(runUntil([] { return glm::length(soundRecording::level(0.01)) > 0.01f; }));
  }
  Vec2 heard() {
    // The frames come first so that the stretch measured afterwards holds what plays now and not
    // what played before the last change.
    run(12);
    return soundRecording::level(0.1);
  }
  // Loading takes a reference of its own, which is given back before counting. 0 means that no
  // sound and no preload keeps the file.
  int32_t holders(int32_t id) {
    const ResourcePtr res = loadNow(id);
    resources.UnLoadResource(res);
    return res->GetRef() - 1;  // one is the manager's
  }

  SoundSingleton sounds;
  VideoSingleton videos;
  int ends = 0;
};
INSTANTIATE_TEST_SUITE_P(BackEnds, Sounds, testing::Bool(),
                         [](const auto& one) { return one.param ? "Studio" : "Clips"; });

TEST_P(Sounds, AGroupIsTurnedAndMuted) {
  // The capital letter is on purpose: names are found whatever their case.
  const int32_t music = play("Drone", true);
  runUntilHeard();
  run(40);  // beyond its first round
  EXPECT_NEAR(heard().x, kFull, 0.02);
  sounds.SetGroupMute(1, true);
  sounds.SetGroupVolume(1, 0.5f);
  EXPECT_LT(heard().x, 0.001);
  // They take up the places while the music is mute, and it must still come back when the group is
  // turned on again.
  std::list<Voice> others;  // as many as the card plays at once, and hardly heard
  for (int i = 0; i < 64; ++i) {
    others.emplace_back(Sound::fromFile(wav(2))).settings.volume = 1e-5f;
    others.back().play();
  }
  run(2);
  sounds.SetGroupMute(1, false);
  // The studio keeps the group's volume in a control of its own, which takes 0.5 even while mute.
  // A clip stays at its old volume until it is told again, as happens below.
  EXPECT_NEAR(heard().x, studio() ? kFull / 2 : kFull, 0.01) << "a clip isn't told while it is mute";
  others.clear();
  sounds.SetGroupVolume(1, 0.5f);
  EXPECT_NEAR(heard().x, kFull / 2, 0.01);
  // For the same reason the studio's sound itself remains at 1, while a clip carries the group's
  // volume.
  EXPECT_EQ(sounds.GetVolume(music), studio() ? 1 : 0.5f);
  if (studio()) {
    sounds.ActiveSnapshot("Quiet");
    // The snapshot halves the control that the group has already halved: 0.144 * 0.5 * 0.5 =
    // 0.036.
    EXPECT_NEAR(heard().x, kFull / 4, 0.01);
  }
  EXPECT_EQ(ends, 0);
  sounds.DestorySound(music);  // without a stop
  EXPECT_LT(heard().x, 0.001);
  EXPECT_EQ(ends, 1);
  EXPECT_THROW(sounds.SetGroupVolume(10, 1), OutOfRange);
}

TEST_P(Sounds, AGroupThatWasTurnedDownStaysSoWhenItGetsItsControl) {
  if (!studio()) return;
  // An empty path takes the control away, so the volume is set while there is nothing to apply it
  // to and must be caught up on later. Group 2 then shares the control without having been turned,
  // and mustn't set it back to 1.
  sounds.SetSoundGroupVCAPath(1, "");
  sounds.SetGroupVolume(1, 0.5f);
  sounds.SetSoundGroupVCAPath(1, "Music");
  sounds.SetSoundGroupVCAPath(2, "Music");
  EXPECT_FLOAT_EQ(sounds.GetVCABySoundGroup(1)->now(), 0.5f);
}

TEST_P(Sounds, AtRandomAreAsLoudAsFresh) {
  const std::string file = ResInfo::s_readonlyPath + table.GetResInfo(kDrone)->GetChangedShortPath();
  // Random steps are applied both to the sounds and to a few plain variables, and the loudness at
  // the end must be what the variables predict. When the file is late, all steps hit a sound that
  // still waits for it.
  forRounds(12, [&](Round& round) {
    const bool late = round.maybe();
    if (late) std::filesystem::rename(file, file + ".later");
    const int32_t music = play("drone", true);
    float volume = 1;
    bool muted = false, silent = false, paused = false, quiet = false;
    for (int32_t left = 2 + round.below(10); left > 0; --left)
      round.step({
          {"turn",
           [&] {
             const float told = round.oneOf<float>({0.25f, 0.5f, 1});
             sounds.SetGroupVolume(1, told);
             // The model follows the back ends: a clip misses a volume that is told while its
             // group is mute or silenced, the studio doesn't.
             if (studio() || !(muted || silent)) volume = told;
           }},
          {"mute", [&] { sounds.SetGroupMute(1, muted = round.maybe()); }},
          {"a story's silence", [&] { sounds.SilenceGroup(1, silent = round.maybe()); }},
          {"pause", [&] { sounds.Pause(music), paused = true; }},
          {"resume", [&] { sounds.Resume(music), paused = false; }},
          {"the app is left for a while", [&] { sounds.PauseAll(), run(round.below(9)), sounds.ResumeAll(); }},
          {"a snapshot",
           [&] {
             if (!studio()) return;
             if (round.maybe())
               sounds.ActiveSnapshot("Quiet"), quiet = true;
             else if (std::exchange(quiet, false))
               sounds.DeactiveSnapshot("Quiet");
           }},
          {"elsewhere in it", [&] { sounds.SetSoundTimeLine(music, float(round.below(5)) / 10); }},
          {"without control", [&] { sounds.SetSoundGroupVCAPath(1, ""); }},
          {"with control", [&] { sounds.SetSoundGroupVCAPath(1, "Music"); }},
          {"a blow", [&] { sounds.Stop(play("beep"), 0, true); }},
          {"some frames", [&] { run(15); }},
      });
    // A step may have left the group without its control, and the prediction holds only with it.
    sounds.SetSoundGroupVCAPath(1, "Music");
    if (late) std::filesystem::rename(file + ".later", file);
    // Leaving the app isn't in here: music that was paused before must still be paused after
    // ResumeAll. The quietest case that can be heard is 0.144 * 0.25 * 0.5 = 0.018 in each ear, or
    // 0.025 for both together, still above the 0.01 that runUntilHeard waits for.
    const float expected = muted || silent || paused ? 0 : kFull * volume * (quiet ? 0.5f : 1);
    if (expected > 0)
      runUntilHeard();
    else
      run(30);
    run(10);
    EXPECT_NEAR(heard().x, expected, 0.01);
    sounds.DestorySound(music);
    if (quiet) sounds.DeactiveSnapshot("Quiet");
    // All rounds share one fixture, so everything is put back. The volume comes last, since clips
    // don't take it while the group is mute or silenced.
    sounds.SetGroupMute(1, false);
    sounds.SilenceGroup(1, false);
    sounds.SetGroupVolume(1, 1);
    run(12);
  });
}

TEST_P(Sounds, AllThatWaitForOneFileBeginAndEndOnceAndLetItGo) {
  sounds.PreloadSound("beep");
  play("beep"), play("beep");
  // The one stopped before its beginning still has its end told, which is the 1 expected below;
  // the other two add theirs when they are over.
  sounds.Stop(play("beep"), 0, true);  // before it has begun
  runUntilHeard();
  EXPECT_EQ(ends, 1);
  sounds.UnloadSound("beep");
  // The preload is given up, but the two that play still hold the file, and only their ends
  // release it.
  EXPECT_GT(holders(kBeep), 0);
  run(45);
  EXPECT_EQ(ends, 3);
  EXPECT_EQ(sounds.GetSoundCount(), 0u);
  EXPECT_EQ(holders(kBeep), 0);
}

TEST_P(Sounds, OfADozenThatWaitForOneFileTheLastThreeBegin) {
  for (int i = 0; i < 12; ++i) play("beep");
  runUntilHeard();
  // 12 - 3 = 9: those that are dropped are told their end too, so nobody waits for it in vain.
  EXPECT_EQ(ends, 9);
}

TEST_P(Sounds, EndsAreToldInTheOrderOfTheBeginnings) {
  std::vector<int32_t> over, played;
  // Three is as many as may wait for one file, so none is dropped. Without autoDestroy they remain
  // after their end and have to be destroyed by hand.
  for (int i = 0; i < 3; ++i)
    played.push_back(sounds.Play2DSound(
        {.uResName = "beep", .onPlayEnd = [&](int32_t handle, int32_t) { over.push_back(handle); }}));
  EXPECT_TRUE(runUntil([&] { return over.size() == 3; }));
  EXPECT_EQ(over, played);
  for (const int32_t sound : played) sounds.DestorySound(sound);
}

TEST_P(Sounds, APausedClipThatBeginsAgainEnds) {
  if (studio()) return;
  const auto bell = sounds.Create3DSound({.autoDestroy = true});
  bell->BindSound(sounds.GetEvent("beep"), kBeep);
  runUntilHeard();
  bell->Pause();
  // Starting again must also undo the pause; otherwise the clip would never reach its end and the
  // count would stay at 1.
  bell->Start(0);
  EXPECT_TRUE(runUntil([&] { return sounds.GetSoundCount() == 0; }));
}

TEST_P(Sounds, MusicOutlastsAMassFight) {
  if (studio()) return;
  const auto sound = Sound::fromFile(wav(5));
  std::vector<std::unique_ptr<Voice>> all;
  const auto begin = [&](float volume, bool loop) {
    Voice& voice = *all.emplace_back(std::make_unique<Voice>(sound));
    voice.settings.volume = volume;
    voice.setLoop(loop);
    voice.play();
  };
  // 211 voices compete for far fewer places. The loud one begins after 70 silent loops and before
  // 140 faint voices, so neither age nor order may decide who is heard. The faint ones together
  // reach at most 140 * 0.0001 = 0.014 of a full voice, so half of kFull can come only from the
  // loud one.
  for (int i = 0; i < 70; ++i) begin(0, true);  // too far away to be heard
  begin(1, true);
  for (int i = 0; i < 140; ++i) begin(1e-4f, i % 2);
  EXPECT_GT(heard().x, kFull / 2);
}

TEST_P(Sounds, ASourceOfItsOwnIsHeardFromItsPlaceAndKeepsItsPitch) {
  if (!studio()) return;
  // The source plays an event from this bank without going through the singleton, so the test
  // holds the bank itself and gives it back only after the object is destroyed.
  const ResourcePtr bank = loadNow(kBeep);
  SceneObject& object = *SceneObject::make("bell");
  object.transform().setPosition(render.GetMainCamera()->transform().position() + Vec3(-3, 0, 0));
  auto& source = VarnelAudioSourceBase::AddTo(object);
  source.SetSoundEvent(*sounds.GetEvent("beep"), {}, 1, 1);
  source.Play();
  source.SetPitch(0.5f);
  // The pitch must survive a new Play: at 0.5 the half second of "beep" takes a whole one.
  source.Play();
  const Vec2 level = heard();
  EXPECT_GT(level.x, 2 * level.y);
  run(30);
  EXPECT_TRUE(source.IsPlaying()) << "it lasts twice as long";
  destroyNow(&object);
  resources.UnLoadResource(bank);
}

TEST_P(Sounds, APreloadLastsAlsoWhenTheBankIsThereAlready) {
  if (!studio()) return;
  play("beep");
  runUntilHeard();
  // Preloading twice isn't counted twice, as the single UnloadSound below lets the file go.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(sounds.PreloadSound("beep"));
  run(45);
  EXPECT_EQ(ends, 1);
  EXPECT_GT(holders(kBeep), 0);
  sounds.UnloadSound("beep");
  EXPECT_EQ(holders(kBeep), 0);
}

TEST_P(Sounds, MusicBeginsAsSoonAsItsFileCanBeHad) {
  const std::string file = ResInfo::s_readonlyPath + table.GetResInfo(kDrone)->GetChangedShortPath();
  std::filesystem::rename(file, file + ".later");
  const int32_t music = play("drone", true);
  // The same file without the loop flag: this one gives up and ends when the file can't be had,
  // while the looping one keeps waiting. What counts is the flag in the request, also in the
  // studio, where the event loops anyway.
  play("drone");
  EXPECT_TRUE(runUntil([&] { return ends == 1; })) << "a blow is of no interest later";
  std::filesystem::rename(file + ".later", file);
  EXPECT_TRUE(runUntil([] { return glm::length(soundRecording::level(0.01)) > 0.01f; }));
  EXPECT_EQ(ends, 1);
  sounds.DestorySound(music);
}

TEST_P(Sounds, AskingForOneSaysNothing) {
  EXPECT_EQ(sounds.GetBankResIdByName("Beep"), kBeep);
  EXPECT_EQ(sounds.GetBankResIdByName("unknown"), -1);
  // A name that isn't found is an answer, not an error, so nothing may be logged.
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_P(Sounds, ScriptsPlayThemByName) {
  // Classes and members are looked up by their names at run time, so renaming one breaks scripts
  // without the compiler noticing; this test would show it.
  const Value manager = accessStatic("SoundSingleton", "Inst");
  const Value request = access(accessStatic("PoolManager", "Inst"), "New", {ePoolObjectType::eSoundParam});
  access(request, "uResName", {"drone"});
  EXPECT_GT(access(manager, "Play2DSound", {request}).number(), 0);
  const Value bell = access(manager, "Create3DSound", {request});
  access(bell, "BindSound", {access(manager, "GetEvent", {"beep"}), kBeep});
  access(bell, "VolumeScale", {0.5f});
  EXPECT_EQ(access(bell, "VolumeScale"), Value(0.5f));
  EXPECT_EQ(sounds.GetSoundCount(), 2u);
  access(bell, "Stop", {0, true});
  // Stopping the bell takes it out of the count, and the first sound is left.
  EXPECT_EQ(sounds.GetSoundCount(), 1u);
}

TEST_P(Sounds, ADamagedOneEndsAlone) {
  // An unknown name gives 0 and no end, so the one end awaited below belongs to the damaged file.
  EXPECT_EQ(play("unknown"), 0);
  play("broken");
  EXPECT_TRUE(runUntil([&] { return ends == 1; }));
  EXPECT_EQ(sounds.GetSoundCount(), 0u);
  play("beep");
  runUntilHeard();
}

TEST_P(Sounds, AnUpdateReplacesTheConfigurationUnlessItIsDamaged) {
  const ResourcePtr config = loadNow(kConfig);
  const auto update = [&](const Bytes& file) {
    const std::string path = temporaryFolder() + "/soundcfg" + newGuid();
    replaceFile(path, file);
    // Success is judged by whether the collection was exchanged. A damaged file may throw on the
    // way, which is caught so that the reload flag and the temporary file are cleared in either
    // case.
    const SoundCollection* before = sounds.Collection();
    config->SetForceReload(true);
    URLLoaderFile::Load(path, *config);
    try {
      config->LoadCustom();
    } catch (const std::exception&) {
    }
    config->SetForceReload(false);
    std::filesystem::remove(path);
    return sounds.Collection() != before;
  };
  EXPECT_FALSE(update(UtilCompress::CompressInZlib(ByteView("cut short").copy())));
  EXPECT_TRUE(update(configuration()));
  resources.UnLoadResource(config);
  // After the exchange the group's volume must still reach a sound that is played from the new
  // collection.
  sounds.SetGroupVolume(1, 0.5f);
  const int32_t music = play("drone", true);
  runUntilHeard();
  EXPECT_NEAR(heard().x, kFull / 2, 0.01);
  sounds.DestorySound(music);
}

TEST_P(Sounds, OneInTheWorldIsHeardFromItsSideAlsoWhenItsObjectIsUsedAgain) {
  for (const float x : {-3.0f, 3.0f}) {
    Transform& camera = render.GetMainCamera()->transform();
    // At x = -3 the camera looks straight ahead, at x = 3 it is turned by 180 degrees, so the
    // sound is on its left both times. The second round comes after the first object is gone and
    // may be given the same one again.
    camera.setEuler({0, x < 0 ? 0.f : 180.f, 0});
    ObjectBaseInfo* info = sounds.GetSoundObjectInfo("beep");
    info->m_vPos = render.GetMainCamera()->transform().position() + Vec3(x, 0, 0);
    const uint32_t handle = objects._CreateBaseObject({}, info);
    runUntilHeard();
    const Vec2 level = heard();
    EXPECT_GT(level.x, 2 * level.y) << "on the left, also of a camera that is turned";
    run(40);
    EXPECT_EQ(objects._GetObject(handle, false), nullptr);
    EXPECT_EQ(sounds.GetSoundCount(), 0u);
  }
}

TEST_P(Sounds, ARecordingIsPlayedAndItsEndToldOnce) {
  SoundCollection& voices = *sounds.Collection();
  requestPermission("android.permission.RECORD_AUDIO");
  run(2);
  voices.RecordVoice(1, 1, 8000);
  run(5);
  EXPECT_TRUE(voices.StopRecordVoice().empty()) << "there is no microphone";

  setSetting("voice.testTone", "true");
  // Beginning to record ends a voice that is being played, and its callback must come at once,
  // before any frame runs.
  if (!studio()) voices.PlayVoice(std::vector<float>(8000), 1, 8000, 1, [&] { ++ends; });
  voices.RecordVoice(1, 1, 8000);
  EXPECT_EQ(std::exchange(ends, 0), studio() ? 0 : 1) << "a clip isn't recorded again";
  // The setting is cleared right after the recording began, and the tone still goes on, so it
  // counts at the beginning only.
  setSetting("voice.testTone", "");
  run(70);
  EXPECT_NEAR(voices.GetVoiceVolume(), 18, 1);
  const std::vector<float> samples = voices.StopRecordVoice();
  // One second at 8000 samples a second; the 70 frames are more than that, but the recording stops
  // at its length.
  ASSERT_EQ(samples.size(), 8000u);
  voices.PlayVoice(samples, 1, 8000, 0.5f, [&] { ++ends; });
  EXPECT_NEAR(heard().x, kFull * 0.75f * 0.5f, 0.01);
  run(60);
  EXPECT_EQ(ends, 1);
  voices.StopPlayVoice();
  // Stopping a voice that is already over mustn't tell its end again.
  EXPECT_EQ(ends, 1);
}

TEST_P(Sounds, AVideoTakesThePlayerOfTheOneBeforeIt) {
  const auto count = [&](EngineObject&) { ++ends; };
  // The last two arguments are whether it plays at once and whether it loops: the second video
  // below has to be resumed, and it comes to an end.
  const uint32_t first = videos.VideoCreate(kMovie, count, true, true);
  ASSERT_TRUE(runUntil([&] { return videos.VideoIsPlaying(first); }));
  videos.VideoSetMute(first, true);
  const uint32_t second = videos.VideoCreate(kMovie, count, false, false);
  // Both handles now lead to one player, which starts afresh for the second video, so the mute set
  // through the first is gone.
  ASSERT_TRUE(runUntil([&] { return !videos.VideoGetMute(first); }));
  EXPECT_FALSE(videos.VideoIsPlaying(first));
  videos.VideoSetVolume(0, 0.5f);  // the latest
  EXPECT_EQ(videos.VideoGetVolume(first), 0.5f);
  videos.VideoResume(second);
  ASSERT_TRUE(runUntil([&] { return ends > 0; }));
  run(2);
  EXPECT_EQ(ends, 2) << "it was the end of both";
  for (const uint32_t video : {first, second}) EXPECT_EQ(objects._GetObject(video, true), nullptr);

  // The next one doesn't go with the one whose end it follows.
  uint32_t next = 0;
  videos.VideoCreate(
      kMovie, [&](EngineObject&) { next = videos.VideoCreate(kMovie, count, true, false); }, true, false);
  ASSERT_TRUE(runUntil([&] { return next && videos.VideoIsPlaying(next); }));
  ASSERT_TRUE(runUntil([&] { return ends == 3; }));
}

TEST_P(Sounds, VideosEndWhenAStoryTakesTheCamera) {
  SceneObject& camera = RenderSingleton::Inst()->GetMainCamera()->object();
  const auto count = [&](EngineObject&) { ++ends; };
  const uint32_t intro = videos.VideoCreate(kMovie, count, true, false);
  ASSERT_TRUE(runUntil([&] { return videos.VideoIsPlaying(intro); }));
  camera.setActive(false);
  EXPECT_EQ(ends, 0) << "not in the middle of it";
  // The callback comes from a later frame, not from within setActive, so it can't run while the
  // camera is being switched off.
  run(3);
  EXPECT_EQ(ends, 1);
  const uint32_t next = videos.VideoCreate(kMovie, count, true, false);
  run(30);
  EXPECT_EQ(ends, 1) << "it waits for the camera";
  camera.setActive(true);
  EXPECT_TRUE(videos.VideoIsPlaying(next));
  ASSERT_TRUE(runUntil([&] { return ends == 2; }));

  // A looping video isn't ended by the loss of the camera: it goes on when the camera is back and
  // has to be destroyed by hand.
  const uint32_t backdrop = videos.VideoCreate(kMovie, {}, true, true);
  ASSERT_TRUE(runUntil([&] { return videos.VideoIsPlaying(backdrop); }));
  camera.setActive(false);
  run(3);
  camera.setActive(true);
  EXPECT_TRUE(videos.VideoIsPlaying(backdrop));
  videos.VideoDestroy(backdrop);
}

TEST_P(Sounds, WhatScriptsTellAVideoCountsOnceItIsThere) {
  // Another test in the same run may have registered the classes already.
  if (!findClass("EngineBridge")) registerShellClasses();
  LuaState lua;
  bindBridges(lua);
  // The script can't see kMovie, so 3004 has to be kept equal to it. What tell() says the first
  // time, before the video is loaded, is dropped: the video then plays unmuted at volume 1. Only
  // the second call counts.
  lua.run(R"(
    function engine(...) return luaBridge.EngineBridge.CommonBridge.ReflectCall('EngineBridge', ...) end
    intro = engine('VideoPlay', 3004, nil, true)
    function tell()
      engine('VideoSetMute', true, intro)
      engine('VideoSetVolume', 0.5, intro)
      engine('VidePause', intro)
    end
    tell()
  )",
          "test");
  const auto intro = uint32_t(lua.globals().get<float>("intro"));
  ASSERT_TRUE(runUntil([&] { return videos.VideoIsPlaying(intro); }));
  EXPECT_FALSE(videos.VideoGetMute(intro));
  EXPECT_EQ(videos.VideoGetVolume(intro), 1);
  lua.run("tell()", "test");
  EXPECT_FALSE(videos.VideoIsPlaying(intro));
  EXPECT_TRUE(videos.VideoGetMute(intro));
  EXPECT_EQ(videos.VideoGetVolume(intro), 0.5f);
  lua.run("engine('VideResume', intro)", "test");
  EXPECT_TRUE(videos.VideoIsPlaying(intro));
  videos.VideoDestroy(intro);
}

}  // namespace
}  // namespace client
