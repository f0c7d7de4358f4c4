// Every recording that isn't cancelled ends once, and every voice that is asked for stops once.
#include "platform/media/voice.h"

#include <gtest/gtest.h>

#include "app/voice/GMERecorder.h"
#include "platform/app/loop.h"
#include "platform/app/settings.h"
#include "platform/app/time.h"
#include "platform/io/thread.h"
#include "shelf/app/EditorRecorder.h"
#include "tests/rounds.h"

namespace client {
namespace {

// Each test drives the recorder frame by frame and reads what came of it from two logs: ends, one
// entry for each finished recording, and raised, the names of the playback events in their order.
// A frame is worth 0.25 s, so lengths of voices are counted in frames.
class Voices : public testing::Test {
 protected:
  static constexpr char kWords[] = "meet me at the mill";

  Voices() {
    setManualStep(0.25);
    setSetting("voice.testTone", "true");
    for (const std::string name : {eGlobalEvent::PlayVoiceSuccess, eGlobalEvent::StopPlayVoice})
      events.AddEventHandler(name, [this, name](const Value&) { raised += name + " "; });
    EXPECT_TRUE(recorder.F_InitSDK("7", 10'000, "", "", onFinished));
  }
  // The outcome, the settings and the manual step belong to the whole process. Left as they are,
  // they would reach into the next test.
  ~Voices() override {
    service().SetOutcome(QAVError::OK, kWords);
    ITMGContext::GetInstance().Uninit();
    setSetting("voice.server", "");
    setSetting("voice.testTone", "");
    setManualStep(0);
  }

  static ITMGPTT& service() { return ITMGContext::GetInstance().GetPttCtrl(); }
  void run(int frames) {
    while (frames-- > 0) runFrame(), recorder.OnUpdate();
  }
  // Needs ends to be empty, because the waiting loop quits as soon as it finds an entry. A failed
  // ASSERT here leaves only this helper, and the calling test goes on.
  void record(int outcome = QAVError::OK) {
    service().SetOutcome(outcome, kWords);
    uint32_t id = 0;
    ASSERT_EQ(recorder.F_StartRecording(id), QAVError::OK);
    run(9);
    recorder.F_StopRecording();
    // The end comes after work that takes real time, so frames alternate with short sleeps, at
    // most 2000 of them.
    for (int i = 0; i < 2000 && ends.empty(); ++i) run(1), sleepFor(0.001);
    // A second end would show up in these extra frames, which is what gives the tests for exactly
    // one entry their meaning.
    run(4);
  }

  struct End {
    int32_t code;
    std::string url, text;
  };
  std::vector<End> ends;
  const QAVStreamingRecognitionCallback onFinished = [this](int32_t code, const std::string& url,
                                                            const std::string& file, const std::string& text) {
    EXPECT_TRUE(file.ends_with(".silk"));
    ends.push_back({code, url, text});
  };
  std::string raised;
  EventMgr events;
  // Declared last and so destroyed first, while the callback, the events and the logs it may use
  // still exist.
  GMERecorder recorder;
};

TEST_F(Voices, AMessageGetsItsAddressAndWordsWhateverRecognitionSaidAtFirst) {
  using namespace QAVError;
  for (const int outcome : {OK, ERR_VOICE_STREAMING_ASR_ERROR, ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL}) {
    ends.clear();
    record(outcome);
    ASSERT_EQ(ends.size(), 1u) << outcome;
    EXPECT_EQ(ends[0].code, OK);
    EXPECT_EQ(ends[0].text, kWords);
    // Nine frames of 0.25 s make 2.25 s, which is told as 2.
    EXPECT_EQ(recorder.F_GetVoiceRecordTime(ends[0].url), 2);
  }
}

TEST_F(Voices, AFailedUploadEndsOnce) {
  setSetting("voice.server", "http://127.0.0.1:1");
  record();
  ASSERT_EQ(ends.size(), 1u);
  EXPECT_NE(ends[0].code, QAVError::OK);
}

TEST_F(Voices, AnotherVoiceStopsTheOneThatPlays) {
  record();
  const std::string url = ends.at(0).url;
  // Without its cached file the voice has to be fetched before it plays, hence the two frames
  // before the next check.
  recorder.F_ClearRecordCache();
  recorder.F_PlayPlayerRecordFile(url);
  run(2);
  EXPECT_TRUE(recorder.F_IsVoicePlaying(url));
  recorder.F_PlayPlayerRecordFile(url);
  // Twelve frames are 3 s, enough for a voice of 2.25 s to end by itself.
  run(12);
  EXPECT_EQ(raised, "PlayVoiceSuccess StopPlayVoice PlayVoiceSuccess StopPlayVoice ");
  EXPECT_EQ(recorder.F_GetLastVoice(), url);
}

TEST_F(Voices, ClearingTheCacheLeavesNothingHanging) {
  record();
  const std::string url = ends.at(0).url;
  for (int i = 0; i < 2; ++i) {  // while it plays, then while it is fetched
    recorder.F_PlayPlayerRecordFile(url);
    recorder.F_ClearRecordCache();
  }
  // The first round was playing from the cache, so it gives a start and a stop. The second was
  // still being fetched and gives only a stop. The exchange empties the log for what follows.
  EXPECT_EQ(std::exchange(raised, {}), "PlayVoiceSuccess StopPlayVoice StopPlayVoice ");
  recorder.F_PlayPlayerRecordFile(url);
  run(12);
  EXPECT_EQ(raised, "PlayVoiceSuccess StopPlayVoice ");

  service().SetOutcome(QAVError::ERR_VOICE_STREAMING_ASR_ERROR, kWords);
  uint32_t id = 0;
  recorder.F_StartRecording(id);
  recorder.F_StopRecording();
  run(1);
  recorder.F_ClearRecordCache();  // its words are asked for
  uint32_t next = 0;
  recorder.F_StartRecording(next);
  recorder.F_CancelRecording();
  EXPECT_NE(next, id) << "its file is still in use";
  run(1);
  // One end is from record() and one from the recording whose words were asked for. The cancelled
  // one adds none.
  EXPECT_EQ(ends.size(), 2u);
  recorder.F_ClearRecordCache();
  recorder.F_StartRecording(next);
  EXPECT_EQ(next, 1u);
}

TEST_F(Voices, OneThatCannotBeHadStops) {
  // A file that doesn't exist, a path that leads upwards and a foreign scheme: each is told to
  // have stopped without ever having started.
  for (const char* url : {"voice://gone.silk", "voice://../secret.silk", "http://elsewhere/a.silk"}) {
    raised.clear();
    recorder.F_PlayPlayerRecordFile(url);
    run(2);
    EXPECT_EQ(raised, "StopPlayVoice ") << url;
    EXPECT_FALSE(recorder.F_IsAnyVoicePlaying());
  }
}

// Whatever is played, stopped and forgotten, also by whoever hears that one has stopped: each is told once that it has,
// and the last one plays.
TEST_F(Voices, FreshOnesPlayAndStopOnce) {
  std::vector<std::string> urls{"voice://gone.silk"};
  for (int i = 0; i < 2; ++i) record(), urls.push_back(ends.at(0).url), ends.clear();
  std::map<std::string, int> asked, stopped;
  std::string last;
  std::function<void()> whenTold;
  events.AddEventHandler(eGlobalEvent::StopPlayVoice, [&](const Value& url) {
    ++stopped[url.text()];
    // Emptied before it is called, since the play inside may stop another voice and come back
    // here. Otherwise it would run again and again.
    if (whenTold) std::exchange(whenTold, {})();
  });
  forRounds(50, [&](Round& round) {
    asked.clear(), stopped.clear(), last.clear();
    const auto play = [&] {
      // Set before the call, because playing may stop another voice, whose handler may play yet
      // another. That inner one is then the last, and must not be overwritten.
      last = round.oneOf(urls);
      round.note(last);
      ++asked[last];
      recorder.F_PlayPlayerRecordFile(last);
    };
    for (int32_t left = round.below(20); left > 0; --left) {
      round.step({{"play", play},
                  {"play", play},
                  {"play when told", [&] { whenTold = play; }},
                  {"stop", [&] { recorder.F_StopPlayRecordedFile(); }},
                  {"forget all", [&] { recorder.F_ClearRecordCache(); }},
                  {"go on", [&] { run(1 + round.below(4)); }}});
      EXPECT_TRUE(!recorder.F_IsAnyVoicePlaying() || recorder.F_IsVoicePlaying(last));
    }
    whenTold = {};
    // With nothing left to start a new voice, 20 frames or 5 s outlast whichever still plays, so
    // the counts can be compared.
    run(20);
    EXPECT_FALSE(recorder.F_IsAnyVoicePlaying());
    EXPECT_EQ(stopped, asked);
  });
}

TEST_F(Voices, TheImitationAnswersAtTheNextTick) {
  EditorRecorder imitation;
  uint32_t id = 0;
  imitation.F_InitSDK("7", 1, "", "", onFinished);
  imitation.F_StartRecording(id);
  imitation.F_StopRecording();
  // Stopping must not call back from within itself; the end is due only after the timer's update.
  EXPECT_TRUE(ends.empty());
  runFrame();
  IntervalTimer::Inst()->SingletonUpdate(1, 0.25f);
  ASSERT_EQ(ends.size(), 1u);
  EXPECT_EQ(ends[0].text, "hello test!!!1");
}

}  // namespace
}  // namespace client
