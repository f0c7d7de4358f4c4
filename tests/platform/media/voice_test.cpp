/*
 * Takes a voice chat client through login, recording, upload, download, speech to text and
 * playback. The client is one shared instance; the fixture's handlers add its answers to trace,
 * and they arrive when frames() polls, after moving the clock by half a second. A test therefore
 * asks, lets frames pass and then compares the trace. A test tone stands in for the microphone.
 */
#include "platform/media/voice.h"

#include <gtest/gtest.h>

#include "platform/app/loop.h"
#include "platform/app/settings.h"
#include "platform/app/time.h"
#include "platform/media/recorder.h"
#include "tests/platform/app/temp_home.h"

using namespace platform;

namespace {

class VoiceTest : public testing::Test {
 protected:
  VoiceTest() {
    setManualStep(0.5);
    setSetting("voice.testTone", "true");
    voice.OnStreamingSpeechComplete.add(
        [this](int code, const std::string& u, const std::string&, const std::string& t) {
          trace += "said " + std::to_string(code) + (u.empty() ? " nowhere" : " there") + " '" + t + "' ";
          url = u;
        });
    voice.OnUploadFileComplete.add([this](int code, const std::string&, const std::string& u) {
      trace += "uploaded " + std::to_string(code) + " ";
      url = u;
    });
    voice.OnDownloadFileComplete.add([this](int code, const std::string&, const std::string&) {
      trace += "downloaded " + std::to_string(code) + " ";
    });
    voice.OnPlayFileComplete.add([this](int, const std::string&) { trace += "played "; });
    voice.OnSpeechToTextComplete.add(
        [this](int, const std::string&, const std::string& text) { trace += "means '" + text + "' "; });
  }
  ~VoiceTest() override {
    context.Uninit();
    // The client outlives the fixture, so no handler that holds this may stay behind.
    voice.OnStreamingSpeechComplete.clear();
    voice.OnUploadFileComplete.clear();
    voice.OnDownloadFileComplete.clear();
    voice.OnPlayFileComplete.clear();
    voice.OnSpeechToTextComplete.clear();
    setSetting("voice.testTone", "");
    setManualStep(0);
  }

  void frames(int count) {
    while (count-- > 0) {
      beginFrameTime();
      frameSlots().media();
      context.Poll();
    }
  }
  int logIn(const std::string& player, const std::string& key) {
    const std::string app = voiceAccount().appId;
    context.Init(app, player);
    // The pass is made out to ann whoever logs in, so bob is refused even with the right key.
    return voice.ApplyPTTAuthbuffer(QAVAuthBuffer::GenAuthBuffer(app, "null", "ann", key));
  }

  TempHome home;
  ITMGContext& context = ITMGContext::GetInstance();
  ITMGPTT& voice = context.GetPttCtrl();
  std::string trace, url;
};

TEST_F(VoiceTest, OnlyThePlayerWithTheKeyMayTalk) {
  const std::string key = voiceAccount().key, path = home.path + "/1.silk";
  const auto start = [&] { return voice.StartRecordingWithStreamingRecognition(path, "", ""); };
  EXPECT_EQ(start(), QAVError::ERR_NOT_INITIALIZED);
  EXPECT_NE(logIn("ann", "0123456789abcdef"), QAVError::OK);
  EXPECT_NE(logIn("bob", key), QAVError::OK);
  EXPECT_EQ(start(), QAVError::ERR_NOT_AUTHORIZED);
  EXPECT_EQ(logIn("ann", key), QAVError::OK);
  setSetting("voice.testTone", "");
  // Checked only where there is no microphone; elsewhere the start could succeed.
  if (!Recorder::available()) EXPECT_EQ(start(), QAVError::ERR_NO_MICROPHONE) << "nobody is sent a tone";
  setSetting("voice.testTone", "true");
  EXPECT_EQ(start(), QAVError::OK);
}

TEST_F(VoiceTest, RecordsAndTellsTheOutcome) {
  ASSERT_EQ(logIn("ann", voiceAccount().key), QAVError::OK);
  // In milliseconds: ten frames of 500 would be 5000, but the recording ends by itself at 3000.
  voice.SetMaxMessageLength(3000);
  struct Case {
    int outcome, frames;  // of half a second
    bool stops;
    std::string trace;
    int milliseconds;
  };
  // The answer carries text only with code 0, and it carries an address with each code here but
  // 32777.
  for (const Case& c :
       {Case{QAVError::OK, 4, true, "said 0 there 'hello' ", 2000},
        {QAVError::OK, 10, false, "said 0 there 'hello' ", 3000},  // at its greatest length
        {QAVError::ERR_VOICE_STREAMING_ASR_ERROR, 2, true, "said 32775 there '' ", 1000},
        {QAVError::ERR_VOICE_STREAMIN_UPLOADANDRECORD_SUC_REC_FAIL, 2, true, "said 32776 there '' ", 1000},
        {QAVError::ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL, 2, true, "said 32777 nowhere '' ", 1000}}) {
    const std::string path = home.path + "/7.silk";
    voice.SetOutcome(c.outcome, "hello");
    trace.clear();
    ASSERT_EQ(voice.StartRecordingWithStreamingRecognition(path, "", ""), QAVError::OK);
    frames(c.frames);
    // The level is above zero only while the recording runs, so the case that has reached the
    // limit reads zero.
    EXPECT_EQ(voice.GetMicLevel() > 0, c.stops);
    if (c.stops) {
      EXPECT_EQ(voice.StopRecording(), QAVError::OK);
      EXPECT_EQ(trace, "") << "answers wait for the next poll";
    }
    frames(1);
    EXPECT_EQ(trace, c.trace);
    EXPECT_EQ(voice.GetVoiceFileDuration(path), c.milliseconds);
  }
  trace.clear();
  voice.StartRecordingWithStreamingRecognition(home.path + "/8.silk", "", "");
  // A cancelled recording gives no answer at all, not even an error.
  voice.CancelRecording();
  frames(2);
  EXPECT_EQ(trace, "");
}

TEST_F(VoiceTest, MessagesTravel) {
  ASSERT_EQ(logIn("ann", voiceAccount().key), QAVError::OK);
  // With this outcome the recording gets no address of its own, so the one used below comes from
  // UploadRecordedFile().
  voice.SetOutcome(QAVError::ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL, "hello");
  const std::string mine = home.path + "/1.silk", copy = home.path + "/2.silk";
  voice.StartRecordingWithStreamingRecognition(mine, "", "");
  frames(2);
  voice.StopRecording();
  frames(1);
  trace.clear();
  EXPECT_EQ(voice.UploadRecordedFile(mine), QAVError::OK);
  // url is filled by the answer to the upload, so this poll has to come before the download.
  frames(1);
  EXPECT_EQ(voice.DownloadRecordedFile(url, copy), QAVError::OK);
  EXPECT_EQ(voice.SpeechToText(url), QAVError::OK);
  // A path that climbs out is refused at once and adds nothing to the trace; the address in the
  // next line is accepted, and its failure comes later as the answer 3.
  EXPECT_EQ(voice.DownloadRecordedFile("voice://../1.silk", copy + "x"), QAVError::ERR_BAD_ARGUMENT);
  EXPECT_EQ(voice.DownloadRecordedFile("voice://1.silk", copy + "x"), QAVError::OK);
  frames(1);
  EXPECT_EQ(trace, "uploaded 0 downloaded 0 means 'hello' downloaded 3 ");
  EXPECT_FALSE(fileExists(copy + "x"));

  trace.clear();
  EXPECT_EQ(voice.PlayRecordedFile(copy), QAVError::OK);
  // The recording lasts 2 * 0.5 = 1 second, so one frame is too early for its end.
  frames(1);
  EXPECT_EQ(trace, "");
  frames(2);
  EXPECT_EQ(trace, "played ");
  EXPECT_EQ(voice.PlayRecordedFile(home.path), QAVError::ERR_FILE);
}

}  // namespace
