// Stand-in for the phone's voice chat: records short messages, uploads and downloads them, plays them and tells what
// was said. Main thread; every answer arrives inside Poll().
//
//   ITMGContext& context = ITMGContext::GetInstance();
//   const VoiceAccount account = voiceAccount();
//   context.Init(account.appId, playerId);
//   ITMGPTT& voice = context.GetPttCtrl();
//   voice.ApplyPTTAuthbuffer(QAVAuthBuffer::GenAuthBuffer(account.appId, "null", playerId, account.key));
//
// It records the microphone; without one it refuses, or records a tone if the setting "voice.testTone" wants that.
// Messages are put to and got from the web address in the setting "voice.server". Without it a folder stands for the
// server: the setting "folders.voice", else one among the temporary files, so players on one machine hear each other.
#pragma once

#include <memory>
#include <string>

#include "platform/base/bytes.h"
#include "platform/base/delegate.h"

namespace platform {

namespace QAVError {
inline constexpr int OK = 0;
inline constexpr int ERR_NOT_INITIALIZED = 1, ERR_BUSY = 2, ERR_FILE = 3, ERR_BAD_ARGUMENT = 4, ERR_NOT_RECORDING = 5,
                     ERR_NOT_AUTHORIZED = 6, ERR_NO_MICROPHONE = 7;
// The recording is there, but what was said is not.
inline constexpr int ERR_VOICE_STREAMING_ASR_ERROR = 32775;
inline constexpr int ERR_VOICE_STREAMIN_UPLOADANDRECORD_SUC_REC_FAIL = 32776;
inline constexpr int ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL = 32777;  // and it was not uploaded either
}  // namespace QAVError

// From the settings "voice.appId", a number of 10 digits, and "voice.key", 16 letters and digits. Never log the key.
struct VoiceAccount {
  std::string appId, key;
};
VoiceAccount voiceAccount();

struct QAVAuthBuffer {
  // Empty when the account can't be one.
  static Bytes GenAuthBuffer(const std::string& appId, const std::string& roomId, const std::string& openId,
                             const std::string& key);
};

// Push to talk.
class ITMGPTT {
 public:
  int ApplyPTTAuthbuffer(const Bytes& buffer);
  int SetMaxMessageLength(int milliseconds);

  int StartRecordingWithStreamingRecognition(const std::string& filePath, const std::string& speechLanguage,
                                             const std::string& translateLanguage);
  int StopRecording();    // completes with OnStreamingSpeechComplete
  int CancelRecording();  // completes with nothing
  int UploadRecordedFile(const std::string& filePath);
  int DownloadRecordedFile(const std::string& url, const std::string& filePath);
  int PlayRecordedFile(const std::string& filePath);
  int StopPlayFile();
  int SpeechToText(const std::string& url, const std::string& speechLanguage = "",
                   const std::string& translateLanguage = "");
  int GetVoiceFileDuration(const std::string& filePath) const;  // milliseconds; 0 for a file it can't read
  int GetMicLevel() const;                                      // 0 to 100
  int SetMicVolume(int volume);                                 // 100 leaves it as it is

  Event<void(int code, const std::string& url, const std::string& filePath, const std::string& text)>
      OnStreamingSpeechComplete;
  Event<void(int code, const std::string& filePath, const std::string& url)> OnUploadFileComplete;
  Event<void(int code, const std::string& filePath, const std::string& url)> OnDownloadFileComplete;
  Event<void(int code, const std::string& filePath)> OnPlayFileComplete;
  Event<void(int code, const std::string& url, const std::string& text)> OnSpeechToTextComplete;

  // What the next recordings end with: OK or one of the three errors of recognition, and the words that are recognised.
  // For tests and demonstrations.
  void SetOutcome(int code, const std::string& text);

 private:
  friend class ITMGContext;
  ITMGPTT();
  ~ITMGPTT();
  struct State;
  std::unique_ptr<State> state_;
};

class ITMGContext {
 public:
  static ITMGContext& GetInstance();

  int Init(const std::string& sdkAppID, const std::string& openID);
  int Uninit();
  int Poll();
  int Pause();  // what plays and records
  int Resume();
  ITMGPTT& GetPttCtrl() { return ptt_; }

 private:
  ITMGContext() = default;
  ITMGPTT ptt_;
};

}  // namespace platform
