/*
 * Records short messages, moves them to and from a server or a folder in its place, plays them and
 * reports what was said, which is not recognised but set beforehand by SetOutcome. Init must come
 * first, then ApplyPTTAuthbuffer with a buffer for the same account and player; the methods that
 * ask ready() refuse until then. What can't be told at once is queued in `answers`. Poll must be
 * called regularly: it takes in the microphone's sound, notices that playing has ended and runs
 * the queued answers last.
 */
#include "platform/media/voice.h"

#include <algorithm>
#include <functional>
#include <list>
#include <optional>
#include <regex>
#include <utility>
#include <vector>

#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/io/web_request.h"
#include "platform/media/mixer.h"
#include "platform/media/recorder.h"

namespace platform {

namespace {

constexpr int recordRate = 16'000;
constexpr std::string_view scheme = "voice://";
constexpr size_t blockSize = 16;  // of the cipher

std::string serverFolder() { return setting("folders.voice", temporaryFolder() + "/voice_server"); }

// The character goes through unsigned char, because isdigit and isalnum are undefined for negative
// values, such as bytes of UTF-8 text where char is signed.
bool consistsOf(const std::string& text, size_t length, int (*kind)(int)) {
  return text.size() == length &&
         std::all_of(text.begin(), text.end(), [&](char c) { return kind(static_cast<unsigned char>(c)) != 0; });
}

// The closing line break ends the player's id, so that a ticket for player 7 isn't the beginning
// of one for player 77.
std::string ticket(const std::string& appId, const std::string& openId) { return appId + "\n" + openId + "\n"; }

}  // namespace

VoiceAccount voiceAccount() {
  // Without the settings: an account that nobody has. This stand-in accepts it.
  return {setting("voice.appId", "1000000000"), setting("voice.key", std::string(blockSize, '0'))};
}

Bytes QAVAuthBuffer::GenAuthBuffer(const std::string& appId, const std::string& roomId, const std::string& openId,
                                   const std::string& key) {
  if (!consistsOf(appId, 10, &std::isdigit) || !consistsOf(key, blockSize, &std::isalnum) || openId.empty()) return {};
  // New for each buffer and put in front of it, since ApplyPTTAuthbuffer needs it to decrypt: 16
  // bytes of vector, then the packed text.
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
  std::list<WebRequest> transfers;

  // What is being recorded.
  std::string recordPath;
  // Set and cleared together with recordPath, which StopRecording and Poll ask before they use it.
  std::optional<Recorder> recorder;

  std::string playPath;
  std::optional<Voice> playing;

  int ready() const {
    return !initialized ? QAVError::ERR_NOT_INITIALIZED : !authorized ? QAVError::ERR_NOT_AUTHORIZED : QAVError::OK;
  }

  void record() { recorder->update(float(micVolume) / 100); }

  // Asks the server, or the folder that stands for it, and answers inside Poll. `finish` may throw. The log gets no
  // address.
  void transfer(const std::string& name, std::optional<Bytes> upload, std::function<void(const Bytes&)> finish,
                std::function<void(int code)> answer) {
    // `get` runs inside the try together with `finish`, so a failed fetch and a failed save both
    // become ERR_FILE. `answer` is queued even when the folder replied at once, so that no event
    // fires inside the caller's own call.
    const auto end = [=, this](const auto& get) {
      int code = QAVError::OK;
      try {
        finish(get());
      } catch (const std::exception&) {
        logError(upload ? "A voice message can't be uploaded." : "A voice message can't be downloaded.");
        code = QAVError::ERR_FILE;
      }
      answers.push_back([=] { answer(code); });
    };
    const std::string server = setting("voice.server");
    if (server.empty())
      return end([&] {
        const std::string file = under(serverFolder(), name);
        return upload ? (replaceFile(file, *upload), Bytes()) : readFile(file);
      });
    // Finished requests go here, at the next transfer, and not in their own callback, where one
    // would destroy itself while it runs.
    transfers.remove_if([](const WebRequest& request) { return request.done(); });
    transfers
        .emplace_back(
            HttpRequest{.url = server + "/" + name, .method = upload ? "PUT" : "GET", .body = upload.value_or(Bytes())})
        .send([end](WebRequest& request) {
          end([&] { return request.failed() ? throw IoError(request.error()) : request.bytes(); });
        });
  }

  // The address is "" when it fails.
  void upload(Bytes file, std::function<void(int code, const std::string& url)> answer) {
    const std::string name = newGuid() + ".silk";
    transfer(
        name, std::move(file), [](const Bytes&) {},
        [=](int code) { answer(code, code == QAVError::OK ? std::string(scheme) + name : ""); });
  }
};

ITMGPTT::ITMGPTT() : state_(std::make_unique<State>()) {}
ITMGPTT::~ITMGPTT() = default;

int ITMGPTT::ApplyPTTAuthbuffer(const Bytes& buffer) {
  State& s = *state_;
  if (!s.initialized) return QAVError::ERR_NOT_INITIALIZED;
  // Only who knows the account's key can have made it, and for this player.
  s.authorized = false;
  // Up to 16 bytes there is no text behind the vector. A refused buffer also ends an earlier
  // authorization. The room at the end of the text isn't compared.
  if (buffer.size() > blockSize) {
    const ByteView all(buffer);
    const auto plain = aesDecrypt(all.subspan(blockSize), voiceAccount().key, all.first(blockSize));
    s.authorized = plain && ByteView(*plain).text().starts_with(ticket(s.appId, s.openId));
  }
  return s.authorized ? QAVError::OK : QAVError::ERR_NOT_AUTHORIZED;
}

int ITMGPTT::SetMaxMessageLength(int milliseconds) {
  if (milliseconds <= 0) return QAVError::ERR_BAD_ARGUMENT;
  // 90,000 becomes 60,000. It counts from the next recording on, because the recorder gets its
  // length when it is made.
  state_->longest = std::min(milliseconds, 60'000);
  return QAVError::OK;
}

int ITMGPTT::StartRecordingWithStreamingRecognition(const std::string& filePath, const std::string&,
                                                    const std::string&) {
  State& s = *state_;
  if (const int code = s.ready()) return code;
  if (!s.recordPath.empty()) return QAVError::ERR_BUSY;
  if (filePath.empty()) return QAVError::ERR_BAD_ARGUMENT;
  if (!Recorder::available()) return QAVError::ERR_NO_MICROPHONE;
  s.recordPath = filePath;
  s.recorder.emplace(recordRate, s.longest / 1000.0);
  return QAVError::OK;
}

int ITMGPTT::StopRecording() {
  State& s = *state_;
  if (s.recordPath.empty()) return QAVError::ERR_NOT_RECORDING;
  // One last update, so that the sound since the last Poll gets into the file.
  s.record();
  Bytes file = encodeWav(s.recorder->samples(), 1, recordRate);
  s.recorder.reset();
  const std::string path = std::exchange(s.recordPath, {});
  try {
    replaceFile(path, file);
  } catch (const std::exception& e) {
    logError(std::string("A voice message can't be saved: ") + e.what());
    s.answers.push_back([this, path] { OnStreamingSpeechComplete(QAVError::ERR_FILE, "", path, ""); });
    return QAVError::OK;
  }
  // Code and words are copied now, so that a later SetOutcome doesn't change a message on its way.
  const auto answer = [this, path, code = s.outcome, words = s.words](int uploaded, const std::string& url) {
    // A failed upload gives 32777 whatever the outcome was. With outcome 32775 and a good upload
    // the event has the url but no text.
    const int ending = uploaded == QAVError::OK ? code : QAVError::ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL;
    OnStreamingSpeechComplete(ending, url, path, ending == QAVError::OK ? words : "");
  };
  // This outcome includes a missing upload, so nothing is sent; the ERR_FILE passed here becomes
  // the same code in `answer`.
  if (s.outcome == QAVError::ERR_VOICE_STREAMIN_RECORD_SUC_REC_FAIL)
    s.answers.push_back([answer] { answer(QAVError::ERR_FILE, ""); });
  else
    s.upload(std::move(file), answer);
  return QAVError::OK;
}

int ITMGPTT::CancelRecording() {
  State& s = *state_;
  if (s.recordPath.empty()) return QAVError::ERR_NOT_RECORDING;
  s.recorder.reset();
  s.recordPath.clear();
  return QAVError::OK;
}

int ITMGPTT::UploadRecordedFile(const std::string& filePath) {
  if (const int code = state_->ready()) return code;
  if (!fileExists(filePath)) return QAVError::ERR_FILE;
  state_->upload(readFile(filePath),
                 [=, this](int code, const std::string& url) { OnUploadFileComplete(code, filePath, url); });
  return QAVError::OK;
}

int ITMGPTT::DownloadRecordedFile(const std::string& url, const std::string& filePath) {
  if (const int code = state_->ready()) return code;
  // It comes from another player.
  static const std::regex form(std::string(scheme) + R"([\w-]{1,64}\.silk)");
  // The name goes into a path or a web address, so the pattern lets no slash into it and no dot
  // but the ending's. The longest match has 8 + 64 + 5 = 77 characters; the length is asked first
  // to keep long text from the regex.
  if (url.size() > 100 || !std::regex_match(url, form)) return QAVError::ERR_BAD_ARGUMENT;
  state_->transfer(
      url.substr(scheme.size()), {}, [filePath](const Bytes& file) { replaceFile(filePath, file); },
      [=, this](int code) { OnDownloadFileComplete(code, filePath, url); });
  return QAVError::OK;
}

int ITMGPTT::PlayRecordedFile(const std::string& filePath) {
  State& s = *state_;
  if (const int code = s.ready()) return code;
  // The message before ends without OnPlayFileComplete: Poll reports an end while `playing` still
  // holds the voice, and this empties it.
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
  // The words are read when Poll runs this, not now, so a SetOutcome in between counts.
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

// Asks for the peak over 1600 samples, a tenth of a second; 0.5 gives 50.
int ITMGPTT::GetMicLevel() const { return state_->recorder ? int(state_->recorder->peak(recordRate / 10) * 100) : 0; }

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
  // A fresh State drops the recording, the playing message, queued answers, transfers and the
  // authorization together. What SetOutcome and SetMicVolume chose is carried over; the longest
  // length goes back to 60,000.
  const auto old = std::exchange(ptt_.state_, std::make_unique<ITMGPTT::State>());
  ptt_.SetOutcome(old->outcome, old->words);
  ptt_.SetMicVolume(old->micVolume);
  return QAVError::OK;
}

int ITMGContext::Poll() {
  ITMGPTT::State& s = *ptt_.state_;
  if (!s.initialized) return QAVError::ERR_NOT_INITIALIZED;
  if (!s.recordPath.empty() && !s.suspended) {
    s.record();
    if (s.recorder->full()) ptt_.StopRecording();
  }
  // While suspended, a paused message must not be taken for one that has ended.
  if (s.playing && !s.playing->playing() && !s.suspended) {
    s.playing.reset();
    s.answers.push_back([&ptt = ptt_, path = s.playPath] { ptt.OnPlayFileComplete(QAVError::OK, path); });
  }
  // The queue is taken out first: an answer may queue new ones, which wait for the next Poll. `s`
  // isn't used after the loop, since an answer may call Uninit, which destroys this State.
  for (const auto& answer : std::exchange(s.answers, {})) answer();
  return QAVError::OK;
}

int ITMGContext::Pause() {
  ITMGPTT::State& s = *ptt_.state_;
  // Poll looks at this and neither records nor reports an end of playing until Resume.
  s.suspended = true;
  if (s.playing) s.playing->pause();
  return QAVError::OK;
}

int ITMGContext::Resume() {
  ITMGPTT::State& s = *ptt_.state_;
  s.suspended = false;
  if (s.recorder) s.recorder->skip();
  if (s.playing) s.playing->play();
  return QAVError::OK;
}

}  // namespace platform
