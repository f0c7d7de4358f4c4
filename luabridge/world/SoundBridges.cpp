// How scripts play sounds, and record and play the voice messages of the chat.
#include "app/voice/VoiceSingleton.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "objects/sound/SoundParam.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/lua/bind.h"
#include "ui/controls/UIButton.h"
#include "ui/events/UIGlobaleEventManager.h"

namespace client {

namespace {

using Text = std::optional<std::string>;
using Texts = std::optional<std::vector<std::string>>;

// Takes the handle first, but the scripts' side wants the callback id first, so the two change
// places here.
void SoundPlayEndCallback(int32_t handle, int32_t callbackId) {
  CallBackManager::CallOnEngineSoundPlayEnd(callbackId, handle);
}

// Each parameter reads "speed$1.5". The end is told also for the callback id 0.
int32_t SoundPlay2D(const std::string& resName, int32_t soundGroup, float volumeOrigin, float fadeIn, bool loop,
                    bool autoPlay, int32_t onPlayEnd, const Texts& fmodParamsArr) {
  // The bound function is the same for every sound, so the script's callback id travels in useID
  // to tell the calls apart.
  SoundRequest request{.uResName = resName,
                       .useID = onPlayEnd,
                       .fVolumeOrigin = volumeOrigin,
                       .fFadeIn = fadeIn,
                       .bAutoPlay = autoPlay,
                       .loop = loop,
                       .onPlayEnd = bind<&SoundPlayEndCallback>(),
                       .group = eSoundGroup(soundGroup)};
  // A nil list counts as an empty one. The loop runs over a copy, and the parts below are views
  // into its entries, good only within one round.
  for (const std::string& entry : fmodParamsArr.value_or(Texts::value_type())) {
    const auto parts = splitViews(entry, "$");
    // "speed$1.5" splits into "speed" and "1.5", which gives the number 1.5. A bare "speed" has
    // one part and so no value. Whatever follows a second "$" is ignored.
    const auto value = parts.size() > 1 ? parseDouble(parts[1]) : std::nullopt;
    // Thrown before the engine is asked, so one bad entry means that no sound starts.
    if (!value) throw Error("\"" + entry + "\" is no parameter like \"speed$1.5\"");
    // emplace doesn't overwrite: with "speed$1" and "speed$2" the second insertion fails and the
    // call is refused, rather than one value winning silently.
    if (!request.FMODParams.emplace(parts[0], float(*value)).second) throw Error("\"" + entry + "\" is given twice");
  }
  return EngineBridge::SoundPlay2DNew(request);
}

// Scripts are told the button's normal sprite, not which button it was.
void onButtonClick(UIButton& button) { CsCallLuaMgr::OnButtonClickSound(button.normalSprite()); }

struct SoundBridgeManager {};
void describe(LuaClass<SoundBridgeManager>& c) {
  using E = EngineBridge;
  c.name("luaBridge.manager.SoundBridgeManager");
  // SoundPlayEndCallback is open to scripts too, so they can run a callback themselves with a
  // handle and an id.
  c.fn("SoundPlay2D", &SoundPlay2D).fn("SoundStop", &E::SoundStop).fn("SoundPlayEndCallback", &SoundPlayEndCallback);
  c.fn("SoundSetGroupVolume", &E::SoundSetGroupVolume).fn("SoundGetGroupVolume", &E::SoundGetGroupVolume);
  c.fn("SoundSetGroupMute", &E::SoundSetGroupMute).fn("SetSoundGroupVCAPath", &E::SetSoundGroupVCAPath);
  c.fn("ActiveSnapshot", &E::ActiveSnapshot).fn("DeactiveSnapshot", &E::DeactiveSnapshot);
  // This bridge listens to button presses only from this call on, so scripts that want click
  // sounds must make it.
  c.fn("OnButtonPress", [] { UIGlobaleEventManager::s_onButtonPress.add(bind<&onButtonClick>()); });
  // Here and in UnloadSounds, nil is taken as an empty list.
  c.fn("PreloadSounds", [](const Texts& names) { E::PreloadSounds(names.value_or(Texts::value_type())); });
  c.fn("UnloadSounds", [](const Texts& names) { E::UnloadSounds(names.value_or(Texts::value_type())); });
}

VoiceSingleton& voices() { return *VoiceSingleton::Inst(); }
// Fetched through the singleton at each call and not kept. Gme must be set before a function below
// uses it.
IRecorder& recorder() { return *voices().Gme; }

struct VoiceBridgeManager {};
void describe(LuaClass<VoiceBridgeManager>& c) {
  c.name("luaBridge.manager.VoiceBridgeManager");
  c.fn("InitGmeSdk", [](const std::string& playerUid, int32_t minRecordTime, int32_t maxRecordTime,
                        const Text& speechLanguage, const Text& translateLanguage) {
    // A language left nil is passed on as empty text.
    voices().InitSDK(playerUid, minRecordTime, maxRecordTime, speechLanguage.value_or(""),
                     translateLanguage.value_or(""));
  });
  // Recording goes through VoiceSingleton, while playback, volume and the stored messages go
  // straight to its recorder.
  c.fn("StartRecord", [](int32_t callbackId, int32_t channelId, int32_t trumptNum, uint32_t high, uint32_t low) {
    return voices().StartRecord(callbackId, channelId, trumptNum, high, low);
  });
  c.fn("StopRecord", [](bool isSend) { voices().StopRecord(isSend); });
  // A nil url becomes an empty one here and in IsVoicePlaying. RemoveVoice and GetVoiceRecordTime
  // take a plain string instead.
  c.fn("PlayVoice", [](const Text& url) { recorder().F_PlayPlayerRecordFile(url.value_or("")); });
  c.fn("StopVoice", [] { recorder().F_StopPlayRecordedFile(); });
  c.fn("GetLastVoice", [] { return recorder().F_GetLastVoice(); });
  c.fn("RemoveVoice", [](const std::string& url) { recorder().F_RemoveVoiceRecord(url); });
  c.fn("ClearAllData", [] { recorder().F_ClearRecordCache(); });
  c.fn("GetVolume", [] { return recorder().F_GetVolume(); });
  c.fn("GetVoiceRecordTime", [](const std::string& url) { return recorder().F_GetVoiceRecordTime(url); });
  c.fn("IsVoicePlaying", [](const Text& url) { return recorder().F_IsVoicePlaying(url.value_or("")); });
  c.fn("IsAnyVoicePlaying", [] { return recorder().F_IsAnyVoicePlaying(); });
  c.fn("SetMicVolume", [](int32_t volume) { return recorder().SetMicVolume(volume); });
}

}  // namespace

void bindSoundBridges(LuaState& lua) {
  bindLua<SoundBridgeManager>(lua);
  bindLua<VoiceBridgeManager>(lua);
}

}  // namespace client
