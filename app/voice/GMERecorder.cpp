/*
 * Records, recognises, downloads and plays voice messages through the voice service, and keeps
 * what is known of them by address. A recording ends in finish, directly or after an upload and a
 * separate request for its words. Playing goes from F_PlayPlayerRecordFile to PlayRecordedFile,
 * with a download in between when the file isn't known yet, and endPlaying announces its end. The
 * service's answers reach the handlers that listen registers. F_InitSDK must succeed first, as it
 * sets both these handlers and the callback that finish calls.
 */
#include "app/voice/GMERecorder.h"

#include "core/log/CLog.h"
#include "engine/lua/EventMgr.h"
#include "platform/io/file.h"
#include "platform/media/voice.h"

namespace client {

namespace {

ITMGContext& context() { return ITMGContext::GetInstance(); }
ITMGPTT& service() { return context().GetPttCtrl(); }

// Hands back the code it logs, so a call to the service can be wrapped in it.
int32_t told(const std::string& what, int32_t code, const std::string& more = "") {
  CLog::Info(" GMESDK " + what + std::to_string(code) + more);
  return code;
}

bool succeeds(const std::string& step, int32_t code) {
  if (code == QAVError::OK) return told(step + "成功：", code), true;
  CLog::Error(" GMESDK " + step + "失败：" + std::to_string(code));
  return false;
}

}  // namespace

// --- Start

bool GMERecorder::F_InitSDK(Text uid, int32_t maxMessageLength, Text speechLanguage, Text translateLanguage,
                            QAVStreamingRecognitionCallback onFinished) {
  F_ClearRecordCache();
  makeFolders(Folder());
  if (!speechLanguage.empty()) m_SpeechLanguage = speechLanguage;
  if (!translateLanguage.empty()) m_TranslateLanguage = translateLanguage;
  // If the shutdown fails, m_HadInitSDK stays true and the next attempt begins with the shutdown
  // again.
  if (m_HadInitSDK && !succeeds("GME SDK反初始化", context().Uninit())) return false;
  listen(false);
  // Answers from before the restart are awaited no longer, so the entries that F_ClearRecordCache
  // leaves alone go here.
  m_Speech2TextRecord.clear();
  m_FilesInUse.clear();
  if (!Init(uid)) return false;
  const int32_t code = service().SetMaxMessageLength(maxMessageLength);
  told("GME录音 设置语音最大时长, ret : " + std::to_string(code) + ", Length : ", maxMessageLength);
  listen(true);
  m_recodeFinishCallback = std::move(onFinished);
  return true;
}

bool GMERecorder::Init(Text uid) {
  const VoiceAccount account = voiceAccount();
  // Stays set even if the ticket below fails, so that a later F_InitSDK shuts the service down
  // before starting it again.
  m_HadInitSDK = succeeds("GME SDK初始化", context().Init(account.appId, uid));
  if (!m_HadInitSDK) return false;
  const Bytes ticket = QAVAuthBuffer::GenAuthBuffer(account.appId, "null", uid, account.key);
  if (ticket.empty()) return CLog::Error(" GMESDK GME 获取鉴权码失败"), false;
  CLog::Info(" GMESDK GME 获取鉴权码成功：");
  return succeeds("GME 离线语音鉴权初始化", service().ApplyPTTAuthbuffer(ticket));
}

void GMERecorder::listen(bool on) {
  const auto to = [on](auto& event, const auto& handler) {
    on ? void(event.addOnce(handler)) : void(event.remove(handler));
  };
  to(service().OnStreamingSpeechComplete, bind<&GMERecorder::OnStreamingSpeechComplete>(this));
  to(service().OnDownloadFileComplete, bind<&GMERecorder::OnDownloadFileComplete>(this));
  to(service().OnSpeechToTextComplete, bind<&GMERecorder::OnSpeechToTextComplete>(this));
  to(service().OnPlayFileComplete, bind<&GMERecorder::OnPlayFileComplete>(this));
  to(service().OnUploadFileComplete, bind<&GMERecorder::OnUploadFileComplete>(this));
}

void GMERecorder::OnUpdate() { context().Poll(); }
void GMERecorder::OnPause(bool pause) { pause ? context().Pause() : context().Resume(); }

// --- Known voices

GMERecorder::UserRecordFileData GMERecorder::GetRecordFileData(Text url) const {
  const auto found = m_PlayerRecordFileDict.find(url);
  return found == m_PlayerRecordFileDict.end() ? UserRecordFileData() : found->second;
}

// Merges into what is known: an empty path or translation leaves the earlier one in place.
void GMERecorder::UpdateRecordData(Text url, Text filepath, Text translate) {
  if (url.empty()) return CLog::Error(" GMESDK GME SetRecordData url IsNullOrEmpty");
  UserRecordFileData& voice = m_PlayerRecordFileDict[url];
  if (!translate.empty()) voice.Translate = translate;
  if (filepath.empty()) return;
  voice.FilePath = filepath;
  // Milliseconds are cut to whole seconds, so 2900 counts as 2.
  voice.Duration = told("获取语音文件的时长 :  filepath : " + filepath + "\nfileDuration : ",
                        service().GetVoiceFileDuration(filepath) / 1000);
}

void GMERecorder::F_ClearRecordCache() {
  emptyFolder(Folder());
  // Numbers begin at 1 again, while m_FilesInUse is kept so that newFile can pass over names still
  // waiting for an answer.
  m_RecordFileId = 0;
  m_PlayerRecordFileDict.clear();
  m_DownloadingRecord.clear();
  if (F_IsAnyVoicePlaying()) F_StopPlayRecordedFile();
  // Must follow the stop, because endPlaying writes the ended voice here.
  m_LastPlayVoiceUrl.clear();
}

std::string GMERecorder::newFile(uint32_t& id) {
  // The insertion fails for a name in use. If 1.silk is still being recorded when the cache is
  // cleared, the next file is 2.silk.
  std::string file = GetFilePath(id);
  while (!m_FilesInUse.insert(file).second) file = GetFilePath(id);
  return file;
}

// --- Recording

int32_t GMERecorder::F_StartRecording(uint32_t& voiceFileId) {
  const std::string file = newFile(voiceFileId);
  const int32_t code = service().StartRecordingWithStreamingRecognition(file, m_SpeechLanguage, m_TranslateLanguage);
  if (code == QAVError::OK) {
    m_RecordingFile = file;
  } else {
    m_FilesInUse.erase(file);
    CLog::Error(" GMESDK GME录音 error code : " + std::to_string(code));
  }
  return told("开始录音 : ", code);
}

int32_t GMERecorder::F_StopRecording() { return told("停止录音 : ", service().StopRecording()); }
int32_t GMERecorder::F_CancelRecording() {
  const int32_t code = service().CancelRecording();
  // The callback isn't called for a cancelled recording, so finish won't release its name.
  if (code == QAVError::OK) m_FilesInUse.erase(m_RecordingFile);
  return told("取消录音 : ", code);
}
int32_t GMERecorder::F_GetVolume() const { return service().GetMicLevel(); }
int32_t GMERecorder::SetMicVolume(int32_t volume) { return service().SetMicVolume(volume); }

void GMERecorder::OnStreamingSpeechComplete(int code, Text url, Text filepath, Text result) {
  using namespace QAVError;
  told("流式语音识别的回调 :  code : ", code, "\nfilepath : " + filepath);
  const bool unrecognised = code == ERR_VOICE_STREAMING_ASR_ERROR || code == ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL ||
                            code == ERR_VOICE_STREAMIN_UPLOADANDRECORD_SUC_REC_FAIL;
  // With an address but no words, only the recognition is asked for again. Without an address the
  // file is uploaded first, and OnUploadFileComplete carries on. In both cases finish is left to
  // the later answer.
  if (code == OK || (unrecognised && !url.empty())) {
    UpdateRecordData(url, filepath, result);
    if (unrecognised && result.empty()) return F_TransLateRecord(url);
    code = OK;  // it has its address and its words
  } else if (unrecognised && service().UploadRecordedFile(filepath) == OK) {
    return;
  }
  finish(code, url, filepath, result);
}

void GMERecorder::finish(int32_t code, Text url, Text filepath, Text text) {
  // The name is released before the callback runs, since that may start another recording.
  m_FilesInUse.erase(filepath);
  m_recodeFinishCallback(code, url, filepath, text);
}

void GMERecorder::OnUploadFileComplete(int code, Text filepath, Text url) {
  CLog::Info("上传语音完成的回调 :  code : " + std::to_string(code) + "\nfilepath : " + filepath);
  if (code != QAVError::OK) return finish(code, url, filepath, "");
  UpdateRecordData(url, filepath, "");
  F_TransLateRecord(url);
}

void GMERecorder::F_TransLateRecord(Text url) {
  // A copy, because the entry may change or be removed while the request runs.
  const UserRecordFileData voice = GetRecordFileData(url);
  // The file is noted before the request, as the answer brings just the address and the text. A
  // second request for the same address is dropped while one is open.
  if (!voice.Translate.empty() || !m_Speech2TextRecord.emplace(url, voice.FilePath).second) return;
  const int32_t code = told("翻译录音 : ", service().SpeechToText(url, m_SpeechLanguage, m_TranslateLanguage));
  // A refused request gets no answer, so it is completed here and the recording still reaches
  // finish.
  if (code != QAVError::OK) OnSpeechToTextComplete(code, url, "");
}

void GMERecorder::OnSpeechToTextComplete(int code, Text url, Text text) {
  // Taking the entry out makes a repeated answer end at the next line, and keeps the path alive
  // for finish.
  const auto asked = m_Speech2TextRecord.extract(url);
  if (!asked) return;
  if (code == QAVError::OK) UpdateRecordData(url, "", text);
  finish(code, url, asked.mapped(), text);
  told("翻译完成回调 :  code : ", code);
}

// --- Playing

void GMERecorder::F_PlayPlayerRecordFile(Text url) {
  if (url.empty()) return;
  const uint32_t wish = ++m_Wishes;
  service().StopPlayFile();
  // The new address becomes the current one before its file is there, so F_IsVoicePlaying already
  // holds during a download.
  endPlaying(url);
  // The counter catches what the address can't: a hearer who asked for this same voice has already
  // started it.
  if (wish != m_Wishes || url != m_CurPlayingRecordUrl) return;  // who heard of the last one's end wanted another
  if (const std::string file = GetRecordFileData(url).FilePath; !file.empty()) return PlayRecordedFile(file);
  // The answer to the running download will play it.
  if (m_DownloadingRecord.contains(url)) return;
  uint32_t id = 0;
  const std::string file = m_DownloadingRecord[url] = newFile(id);
  const int32_t code = told("下载语音文件 : ", service().DownloadRecordedFile(url, file), "\nfilePath : " + file);
  // `file` is a copy, so it outlives the map entry that this call erases.
  if (code != QAVError::OK) OnDownloadFileComplete(code, file, url);
}

void GMERecorder::OnDownloadFileComplete(int code, Text filepath, Text url) {
  // Done even for an outdated answer, since the name is free from now on.
  m_FilesInUse.erase(filepath);
  const auto asked = m_DownloadingRecord.find(url);
  if (asked == m_DownloadingRecord.end() || asked->second != filepath) return;  // from before the cache was cleared
  m_DownloadingRecord.erase(asked);
  if (told("下载语音文件完成回调 :  code : ", code, "\nfilepath : " + filepath) == QAVError::OK)
    UpdateRecordData(url, filepath, "");
  // If another voice was chosen or playing was stopped meanwhile, the file is just kept for later.
  if (url == m_CurPlayingRecordUrl) code == QAVError::OK ? PlayRecordedFile(filepath) : endPlaying();
}

void GMERecorder::PlayRecordedFile(Text filePath) {
  const int32_t code = service().PlayRecordedFile(filePath);
  // The event gets its own copy of the address, because a hearer may change the member while it is
  // being raised.
  code == QAVError::OK ? Raise(eGlobalEvent::PlayVoiceSuccess, std::string(m_CurPlayingRecordUrl)) : endPlaying();
  told("播放语音 : ", code);
}

// Whoever hears of it may play another one, or stop the next.
void GMERecorder::endPlaying(Text next) {
  // The state changes before the event goes out, so hearers already see the next voice. With
  // nothing playing, no event is raised.
  const std::string ended = std::exchange(m_CurPlayingRecordUrl, next);
  if (ended.empty()) return;
  m_LastPlayVoiceUrl = ended;
  Raise(eGlobalEvent::StopPlayVoice, ended);
}

void GMERecorder::OnPlayFileComplete(int code, Text filePath) {
  endPlaying();
  told("播放完录音文件的回调 :  code : ", code, "\nfilePath : " + filePath);
}

int32_t GMERecorder::F_StopPlayRecordedFile() {
  const int32_t code = service().StopPlayFile();
  // Ends it here even if the service reports a failure, and also gives up a voice that is still
  // being downloaded.
  endPlaying();
  return code;
}

}  // namespace client
