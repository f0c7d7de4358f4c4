// IRecorder: records the player's voice messages and plays those of others, which are known by their addresses. Answers
// come inside OnUpdate. A result is a code of QAVError: 0 is success. Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

using QAVStreamingRecognitionCallback =
    Delegate<void(int32_t code, const std::string& url, const std::string& filePath, const std::string& text)>;

class IRecorder {
 public:
  virtual ~IRecorder() = default;

  // The longest message, in milliseconds. `onFinished` hears once of every recording that isn't cancelled.
  virtual bool F_InitSDK(const std::string& uid, int32_t maxMessageLength, const std::string& speechLanguage,
                         const std::string& translateLanguage, QAVStreamingRecognitionCallback onFinished) = 0;
  // Its file is called like the number that it gives.
  virtual int32_t F_StartRecording(uint32_t& voiceFileId) = 0;
  virtual int32_t F_StopRecording() = 0;
  virtual int32_t F_CancelRecording() = 0;
  virtual int32_t F_GetVoiceRecordTime(const std::string& url) const = 0;  // whole seconds; 0 for an unknown one

  // Raises "PlayVoiceSuccess" when it begins, and "StopPlayVoice" when it ends or fails.
  virtual void F_PlayPlayerRecordFile(const std::string& url) = 0;
  virtual int32_t F_StopPlayRecordedFile() = 0;
  const std::string& F_GetLastVoice() const { return m_LastPlayVoiceUrl; }
  virtual void F_RemoveVoiceRecord(const std::string& url) {}
  virtual void F_ClearRecordCache() {}
  virtual int32_t F_GetVolume() const = 0;  // of the microphone, 0 to 100
  virtual bool F_IsVoicePlaying(const std::string& url) const { return false; }
  virtual bool F_IsAnyVoicePlaying() const { return false; }
  virtual void OnUpdate() {}
  virtual void OnPause(bool pause) {}
  virtual int32_t SetMicVolume(int32_t volume) { return 0; }

 protected:
  static std::string Folder();
  // The next number, and its file.
  uint32_t GetRecordFileId();
  std::string GetFilePath(uint32_t& id);
  static void Raise(const char* event, const std::string& url);

  uint32_t m_RecordFileId = 0;
  std::string m_CurPlayingRecordUrl, m_LastPlayVoiceUrl;
  QAVStreamingRecognitionCallback m_recodeFinishCallback;
};

}  // namespace client
