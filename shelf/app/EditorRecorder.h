// EditorRecorder: imitates the voice service with fixed answers, for working on a chat without it.
//
//   VoiceSingleton::Inst()->Gme = std::make_unique<EditorRecorder>();
#pragma once

#include <memory>

#include "app/voice/IRecorder.h"
#include "core/frame/IntervalTimer.h"
#include "engine/lua/EventMgr.h"
#include "platform/base/crypto.h"

namespace client {

// Answers come through IntervalTimer, not from the calls themselves: a stopped recording reports
// to the callback given at F_InitSDK, and playing raises global events. So F_InitSDK must come
// before F_StopRecording.
class EditorRecorder final : public IRecorder {
 public:
  bool F_InitSDK(const std::string&, int32_t, const std::string&, const std::string&,
                 QAVStreamingRecognitionCallback onFinished) override {
    m_recodeFinishCallback = std::move(onFinished);
    return true;
  }
  int32_t F_StartRecording(uint32_t& voiceFileId) override {
    m_path = GetFilePath(voiceFileId);
    return 0;
  }
  int32_t F_StopRecording() override {
    after(0, [this] {
      // Read when the timer fires, not when the recording stops. File 7 gives "voiceurl_7" with
      // the token behind it, and the text "hello test!!!7".
      const std::string id = std::to_string(m_RecordFileId);
      m_recodeFinishCallback(0, "voiceurl_" + id + *m_token, m_path, "hello test!!!" + id);
    });
    return 0;
  }
  int32_t F_CancelRecording() override { return 0; }
  int32_t F_GetVoiceRecordTime(const std::string&) const override { return 10; }
  int32_t F_GetVolume() const override { return 50; }

  void F_PlayPlayerRecordFile(const std::string& url) override {
    Raise(eGlobalEvent::PlayVoiceSuccess, m_CurPlayingRecordUrl = url);
    after(3000, [this] { Raise(eGlobalEvent::StopPlayVoice, m_CurPlayingRecordUrl); });
  }
  int32_t F_StopPlayRecordedFile() override {
    m_LastPlayVoiceUrl = std::exchange(m_CurPlayingRecordUrl, {});
    return 0;
  }

 private:
  // Not after its end.
  void after(int32_t milliseconds, auto action) {
    // The actions use `this`, and the timer may outlast the recorder. The weak pointer expires
    // with m_token, and the action is then skipped.
    IntervalTimer::Inst()->SetInterval(
        [action, alive = std::weak_ptr(m_token)] {
          if (!alive.expired()) action();
        },
        milliseconds, 1);
  }

  // Makes the addresses of this recorder unique and marks its life. A lasting copy of the pointer
  // would defeat the check in after().
  const std::shared_ptr<std::string> m_token = std::make_shared<std::string>(newGuid());
  std::string m_path;
};

}  // namespace client
