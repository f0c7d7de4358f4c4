#include "platform/media/voice.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/media/mixer.h"
#include "platform/media/output.h"

namespace platform {

namespace {

constexpr int recordRate = 16'000;
constexpr std::string_view scheme = "voice://";
constexpr size_t blockSize = 16;  // of the cipher

std::string serverFolder() { return setting("folders.voice", temporaryFolder() + "/voice_server"); }

bool consistsOf(const std::string& text, size_t length, int (*kind)(int)) {
  return text.size() == length &&
         std::all_of(text.begin(), text.end(), [&](char c) { return kind(static_cast<unsigned char>(c)) != 0; });
}

std::string ticket(const std::string& appId, const std::string& openId) { return appId + "\n" + openId + "\n"; }

}  // namespace

VoiceAccount voiceAccount() {
  // Without the settings: an account that nobody has. This stand-in accepts it.
  return {setting("voice.appId", "1000000000"), setting("voice.key", std::string(blockSize, '0'))};
}

Bytes QAVAuthBuffer::GenAuthBuffer(const std::string& appId, const std::string& roomId, const std::string& openId,
                                   const std::string& key) {
  if (!consistsOf(appId, 10, &std::isdigit) || !consistsOf(key, blockSize, &std::isalnum) || openId.empty()) return {};
  const std::string vector = newGuid().substr(0, blockSize);
  const auto packed = aesEncrypt(ticket(appId, openId) + roomId, key, vector);
  if (!packed) return {};
  Bytes buffer = ByteView(vector).copy();
  buffer.insert(buffer.end(), packed->begin(), packed->end());
  return buffer;
}

// --- Push to talk

struct ITMGPTT::State {
  std::string appId, openId;
  bool initialized = false, authorized = false, suspended = false;
  int longest = 60'000, micVolume = 100;
  int outcome = QAVError::OK;
  std::string words = "这是一条语音消息";
  std::vector<std::function<void()>> answers;

  // What is being recorded.
  std::string recordPath;
  std::unique_ptr<Microphone> microphone;
  std::vector<int16_t> samples;
  double lastTick = 0;

  std::string playPath;
  std::optional<Voice> playing;

  int ready() const {
    return !initialized ? QAVError::ERR_NOT_INITIALIZED : !authorized ? QAVError::ERR_NOT_AUTHORIZED : QAVError::OK;
  }

  void record() {
    const double now = mixer::now(), passed = now - std::exchange(lastTick, now);
    const size_t before = samples.size();
    if (microphone)
      microphone->read(samples);
    else  // a soft tone takes the place of the player's voice
      for (auto more = size_t(std::lround(passed * recordRate)); more > 0; --more)
        samples.push_back(int16_t(6000 * std::sin(double(samples.size()) * 2 * M_PI * 330 / recordRate)));
    for (size_t i = before; i < samples.size(); ++i)
      samples[i] = int16_t(std::clamp(samples[i] * micVolume / 100, -32768, 32767));
    samples.resize(std::min(samples.size(), size_t(longest) * recordRate / 1000));
  }
  bool full() const { return samples.size() >= size_t(longest) * recordRate / 1000; }

  // "" when it fails; the log says why.
  std::string upload(const std::string& path) const {
    const std::string name = newGuid() + ".silk";
    try {
      copyFile(path, under(serverFolder(), name));
      return std::string(scheme) + name;
    } catch (const std::exception& e) {
      logError(std::string("A voice message can't be uploaded: ") + e.what());
      return {};
    }
  }
};

ITMGPTT::ITMGPTT() : state_(std::make_unique<State>()) {}
ITMGPTT::~ITMGPTT() = default;

int ITMGPTT::ApplyPTTAuthbuffer(const Bytes& buffer) {
  State& s = *state_;
  if (!s.initialized) return QAVError::ERR_NOT_INITIALIZED;
  // Only who knows the account's key can have made it, and for this player.
  s.authorized = false;
  if (buffer.size() > blockSize) {
    const ByteView all(buffer);
    const auto plain = aesDecrypt(all.subspan(blockSize), voiceAccount().key, all.first(blockSize));
    s.authorized = plain && ByteView(*plain).text().starts_with(ticket(s.appId, s.openId));
  }
  return s.authorized ? QAVError::OK : QAVError::ERR_NOT_AUTHORIZED;
}

int ITMGPTT::SetMaxMessageLength(int milliseconds) {
  if (milliseconds <= 0) return QAVError::ERR_BAD_ARGUMENT;
  state_->longest = std::min(milliseconds, 60'000);
  return QAVError::OK;
}

int ITMGPTT::StartRecordingWithStreamingRecognition(const std::string& filePath, const std::string&,
                                                    const std::string&) {
  State& s = *state_;
  if (const int code = s.ready()) return code;
  if (!s.recordPath.empty()) return QAVError::ERR_BUSY;
  if (filePath.empty()) return QAVError::ERR_BAD_ARGUMENT;
  s.recordPath = filePath;
  s.samples.clear();
  s.microphone = Microphone::open(recordRate);
  s.lastTick = mixer::now();
  return QAVError::OK;
}

int ITMGPTT::StopRecording() {
  State& s = *state_;
  if (s.recordPath.empty()) return QAVError::ERR_NOT_RECORDING;
  s.record();
  s.microphone = nullptr;
  const std::string path = std::exchange(s.recordPath, {});
  try {
    replaceFile(path, encodeWav(s.samples, 1, recordRate));
  } catch (const std::exception& e) {
    logError(std::string("A voice message can't be saved: ") + e.what());
    s.answers.push_back([this, path] { OnStreamingSpeechComplete(QAVError::ERR_FILE, "", path, ""); });
    return QAVError::OK;
  }
  const std::string url =
      s.outcome == QAVError::ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL ? std::string() : s.upload(path);
  const std::string words = s.outcome == QAVError::OK ? s.words : std::string();
  s.answers.push_back([=, this, code = s.outcome] { OnStreamingSpeechComplete(code, url, path, words); });
  return QAVError::OK;
}

int ITMGPTT::CancelRecording() {
  State& s = *state_;
  if (s.recordPath.empty()) return QAVError::ERR_NOT_RECORDING;
  s.microphone = nullptr;
  s.recordPath.clear();
  return QAVError::OK;
}

int ITMGPTT::UploadRecordedFile(const std::string& filePath) {
  if (const int code = state_->ready()) return code;
  if (!fileExists(filePath)) return QAVError::ERR_FILE;
  const std::string url = state_->upload(filePath);
  const int code = url.empty() ? QAVError::ERR_FILE : QAVError::OK;
  state_->answers.push_back([=, this] { OnUploadFileComplete(code, filePath, url); });
  return QAVError::OK;
}

int ITMGPTT::DownloadRecordedFile(const std::string& url, const std::string& filePath) {
  if (const int code = state_->ready()) return code;
  if (!url.starts_with(scheme)) return QAVError::ERR_BAD_ARGUMENT;
  int code = QAVError::OK;
  try {
    copyFile(under(serverFolder(), "", url.substr(scheme.size())), filePath);
  } catch (const std::exception& e) {
    logError(std::string("A voice message can't be downloaded: ") + e.what());
    code = QAVError::ERR_FILE;
  }
  state_->answers.push_back([=, this] { OnDownloadFileComplete(code, filePath, url); });
  return QAVError::OK;
}

int ITMGPTT::PlayRecordedFile(const std::string& filePath) {
  State& s = *state_;
  if (const int code = s.ready()) return code;
  StopPlayFile();
  try {
    s.playing.emplace(Sound::fromFile(readFile(filePath)));
  } catch (const std::exception& e) {
    logError("The voice message " + filePath + " can't be played: " + e.what());
    return QAVError::ERR_FILE;
  }
  s.playing->settings.priority = 0;
  s.playing->play();
  s.playPath = filePath;
  return QAVError::OK;
}

int ITMGPTT::StopPlayFile() {
  state_->playing.reset();
  return QAVError::OK;
}

int ITMGPTT::SpeechToText(const std::string& url, const std::string&, const std::string&) {
  if (const int code = state_->ready()) return code;
  state_->answers.push_back([=, this] { OnSpeechToTextComplete(QAVError::OK, url, state_->words); });
  return QAVError::OK;
}

int ITMGPTT::GetVoiceFileDuration(const std::string& filePath) const {
  try {
    return int(Sound::fromFile(readFile(filePath))->seconds() * 1000);
  } catch (const std::exception&) {
    return 0;
  }
}

int ITMGPTT::GetMicLevel() const {
  const std::vector<int16_t>& samples = state_->samples;
  if (state_->recordPath.empty()) return 0;
  int peak = 0;
  for (size_t i = samples.size() - std::min<size_t>(samples.size(), recordRate / 10); i < samples.size(); ++i)
    peak = std::max(peak, std::abs(int(samples[i])));
  return peak * 100 / 32768;
}

int ITMGPTT::SetMicVolume(int volume) {
  state_->micVolume = std::clamp(volume, 0, 200);
  return QAVError::OK;
}

void ITMGPTT::SetOutcome(int code, const std::string& text) {
  state_->outcome = code;
  state_->words = text;
}

// --- The context

ITMGContext& ITMGContext::GetInstance() {
  static auto* context = new ITMGContext;
  return *context;
}

int ITMGContext::Init(const std::string& sdkAppID, const std::string& openID) {
  if (!consistsOf(sdkAppID, 10, &std::isdigit) || openID.empty()) return QAVError::ERR_BAD_ARGUMENT;
  ITMGPTT::State& s = *ptt_.state_;
  s.appId = sdkAppID;
  s.openId = openID;
  s.initialized = true;
  return QAVError::OK;
}

int ITMGContext::Uninit() {
  if (!ptt_.state_->initialized) return QAVError::ERR_NOT_INITIALIZED;
  const auto old = std::exchange(ptt_.state_, std::make_unique<ITMGPTT::State>());
  ptt_.SetOutcome(old->outcome, old->words);
  return QAVError::OK;
}

int ITMGContext::Poll() {
  ITMGPTT::State& s = *ptt_.state_;
  if (!s.initialized) return QAVError::ERR_NOT_INITIALIZED;
  if (!s.recordPath.empty() && !s.suspended) {
    s.record();
    if (s.full()) ptt_.StopRecording();
  }
  if (s.playing && !s.playing->playing() && !s.suspended) {
    s.playing.reset();
    s.answers.push_back([&ptt = ptt_, path = s.playPath] { ptt.OnPlayFileComplete(QAVError::OK, path); });
  }
  for (const auto& answer : std::exchange(s.answers, {})) answer();
  return QAVError::OK;
}

int ITMGContext::Pause() {
  ITMGPTT::State& s = *ptt_.state_;
  s.suspended = true;
  if (s.playing) s.playing->pause();
  return QAVError::OK;
}

int ITMGContext::Resume() {
  ITMGPTT::State& s = *ptt_.state_;
  s.suspended = false;
  s.lastTick = mixer::now();
  if (s.playing) s.playing->play();
  return QAVError::OK;
}

}  // namespace platform
