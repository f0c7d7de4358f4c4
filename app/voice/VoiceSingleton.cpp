/*
 * Ties the recorder to the chat: it remembers for whom a recording was started, and sends the
 * message once the recorder reports its address and words. The file's number links the two
 * moments, as StartRecord stores the parameters under it and RecordFinishCallback reads it back
 * from the path. InitSDK has to come before both, since it hands the callback to the recorder.
 */
#include "app/voice/VoiceSingleton.h"

#include <cstdlib>

#include "app/voice/GMERecorder.h"
#include "core/log/CLog.h"
#include "core/math/KerrowLong.h"
#include "engine/lua/CallBackManager.h"
#include "net/Messages.h"
#include "platform/io/file.h"
#include "platform/media/voice.h"

namespace client {

VoiceSingleton::VoiceSingleton()
    : Singleton(true, eGameSingletonDeclare::eVoice, eGameSingletonDeclare::eVoice),
      Gme(std::make_unique<GMERecorder>()) {}

VoiceSingleton* VoiceSingleton::Inst() {
  static auto* voices = new VoiceSingleton;
  return voices;
}

bool VoiceSingleton::InitSDK(const std::string& playerUid, int32_t minRecordTime, int32_t maxRecordTime,
                             const std::string& speechLanguage, const std::string& translateLanguage) {
  m_minRecordTime = minRecordTime;
  return Gme->F_InitSDK(playerUid, maxRecordTime, speechLanguage, translateLanguage,
                        bind<&VoiceSingleton::RecordFinishCallback>(this));
}

int32_t VoiceSingleton::StartRecord(int32_t callbackId, int32_t channelId, int32_t trumptNum, uint32_t receiverHigh,
                                    uint32_t receiverLow) {
  uint32_t id = 0;
  const int32_t code = Gme->F_StartRecording(id);
  if (code == QAVError::OK)
    m_VoiceParamsRcd[id] = {KerrowLong::S_ToLong(receiverLow, receiverHigh), callbackId, channelId, trumptNum};
  return code;
}

void VoiceSingleton::StopRecord(bool send) {
  send ? Gme->F_StopRecording() : Gme->F_CancelRecording();
}

void VoiceSingleton::RecordFinishCallback(int32_t code, const std::string& url, const std::string& filePath,
                                          const std::string& text) {
  // The number is read up to the dot, so 7.silk finds entry 7. A path without a number gives 0,
  // which no recording has. Extracting the entry makes a second report for the same file do
  // nothing.
  const auto found = m_VoiceParamsRcd.extract(uint32_t(std::strtoul(fileName(filePath).c_str(), nullptr, 10)));
  if (!found) return;
  const RecordParam& param = found.mapped();
  if (code != QAVError::OK) {
    CLog::Info(" GMESDK RecordFinishCallback faild code: " + std::to_string(code) + "\nfilePath : " + filePath);
  } else if (const int32_t seconds = Gme->F_GetVoiceRecordTime(url); seconds > m_minRecordTime) {
    // The length was cut to whole seconds and must exceed the minimum: with a minimum of 1, 1900
    // ms counts as 1 and isn't sent, while 2000 ms is.
    CM_ChatVoice message;
    message.channelId = param.channelId;
    message.recordTime = seconds;
    message.voiceUrl = url;
    message.voiceMsg = text;
    message.recevierId = param.targetPalyerId;
    message.trumptNum = param.trumptNum;
    message.F_SendMsg();
  }
  // Also reached after a failure or a message that was too short.
  if (param.callbackId != 0) CallBackManager::CallOnVoiceDelegate(param.callbackId, VoiceDelegateVo{param.callbackId});
}

}  // namespace client
