// VoiceSingleton: the player's voice messages in the chat. One that is long enough goes to the game server when the
// service has its address and its words.
//
//   VoiceSingleton::Inst()->InitSDK(playerId, 1, 10'000, "", "");
//   VoiceSingleton::Inst()->StartRecord(callback, channel, 0, 0, 0);     // the button is held ...
//   VoiceSingleton::Inst()->StopRecord(true);                            // ... and let go
//   VoiceSingleton::Inst()->Gme->F_PlayPlayerRecordFile(url);
#pragma once

#include <map>
#include <memory>

#include "app/voice/IRecorder.h"
#include "core/frame/Singleton.h"

namespace client {

class VoiceSingleton final : public Singleton {
 public:
  // Made when it is first asked for; lives until the program ends.
  static VoiceSingleton* Inst();
  std::unique_ptr<IRecorder> Gme;

  // Only messages longer than `minRecordTime` whole seconds are sent; `maxRecordTime` is in milliseconds.
  bool InitSDK(const std::string& playerUid, int32_t minRecordTime, int32_t maxRecordTime,
               const std::string& speechLanguage, const std::string& translateLanguage);
  // 0 when it has begun. The scripts hear of its end, sent or not, under `callbackId` unless that is 0.
  int32_t StartRecord(int32_t callbackId, int32_t channelId, int32_t trumptNum, uint32_t receiverHigh,
                      uint32_t receiverLow);
  // Of one that isn't sent nobody hears.
  void StopRecord(bool send);

  void InitSingleton() override {}
  void UnInitSingleton() override {}
  void SingletonUpdate(float, float) override { Gme->OnUpdate(); }

 private:
  struct RecordParam {
    int64_t targetPalyerId;
    int32_t callbackId, channelId, trumptNum;
  };
  VoiceSingleton();
  void RecordFinishCallback(int32_t code, const std::string& url, const std::string& filePath, const std::string& text);

  std::map<uint32_t, RecordParam> m_VoiceParamsRcd;  // by the numbers of their files
  int32_t m_minRecordTime = 1;
};

}  // namespace client
