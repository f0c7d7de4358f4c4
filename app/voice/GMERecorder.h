// GMERecorder: the recorder over the voice service (platform/media/voice.h). A message is downloaded once, and then
// played from its file. The log gets codes, lengths and files: neither what was said nor its address.
#pragma once

#include <map>
#include <set>

#include "app/voice/IRecorder.h"

namespace client {

class GMERecorder final : public IRecorder {
 public:
  ~GMERecorder() override { listen(false); }

  bool F_InitSDK(const std::string& uid, int32_t maxMessageLength, const std::string& speechLanguage,
                 const std::string& translateLanguage, QAVStreamingRecognitionCallback onFinished) override;
  int32_t F_StartRecording(uint32_t& voiceFileId) override;
  int32_t F_StopRecording() override;
  int32_t F_CancelRecording() override;
  int32_t F_GetVoiceRecordTime(const std::string& url) const override { return GetRecordFileData(url).Duration; }
  void F_PlayPlayerRecordFile(const std::string& url) override;
  int32_t F_StopPlayRecordedFile() override;
  void F_RemoveVoiceRecord(const std::string& url) override { m_PlayerRecordFileDict.erase(url); }
  void F_ClearRecordCache() override;
  int32_t F_GetVolume() const override;
  bool F_IsVoicePlaying(const std::string& url) const override { return !url.empty() && url == m_CurPlayingRecordUrl; }
  bool F_IsAnyVoicePlaying() const override { return !m_CurPlayingRecordUrl.empty(); }
  void OnUpdate() override;
  void OnPause(bool pause) override;
  int32_t SetMicVolume(int32_t volume) override;

 private:
  struct UserRecordFileData {
    int32_t Duration = 0;  // whole seconds
    std::string Translate, FilePath;
  };
  using Text = const std::string&;

  bool Init(Text uid);
  std::string newFile(uint32_t& id);
  void finish(int32_t code, Text url, Text filepath, Text text);
  void listen(bool on);
  UserRecordFileData GetRecordFileData(Text url) const;  // an empty one for an unknown address
  void UpdateRecordData(Text url, Text filepath, Text translate);
  void PlayRecordedFile(Text filePath);
  void endPlaying(Text next = {});
  void F_TransLateRecord(Text url);

  void OnStreamingSpeechComplete(int code, Text url, Text filepath, Text result);
  void OnUploadFileComplete(int code, Text filepath, Text url);
  void OnSpeechToTextComplete(int code, Text url, Text text);
  void OnDownloadFileComplete(int code, Text filepath, Text url);
  void OnPlayFileComplete(int code, Text filePath);

  std::string m_SpeechLanguage = "cmn-Hans-CN", m_TranslateLanguage = "cmn-Hans-CN";
  bool m_HadInitSDK = false;
  uint32_t m_Wishes = 0;                                             // to play something
  std::map<std::string, UserRecordFileData> m_PlayerRecordFileDict;  // by their addresses, as these two
  // The files that answers are awaited for; the voice may be forgotten meanwhile.
  std::map<std::string, std::string> m_DownloadingRecord, m_Speech2TextRecord;
  std::set<std::string> m_FilesInUse;  // also from before the cache was cleared: an answer about them is to come
  std::string m_RecordingFile;
};

}  // namespace client
