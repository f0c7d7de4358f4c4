// Sound files, banks and the sound configuration; what is read is played. ./test --bench fuzz_sound
#include <sndfile.h>

#include "core/streams/KerrowStream.h"
#include "objects/sound/clips/CorvaSoundCollection.h"
#include "objects/sound/studio/BankCollection.h"
#include "platform/app/loop.h"
#include "platform/app/paths.h"
#include "platform/app/time.h"
#include "platform/media/sound_recording.h"
#include "tests/fuzzing.h"
#include "tests/platform/media/made_files.h"

using namespace client;

namespace {

// An archive's checksums keep changes from its bank.json, so that is an input of its own.
enum Reader { kAudio, kBankJson, kBank, kBankConfig, kClipConfig, kReaders };

// Many numbers are written with four characters, such as 0.30 or 40.0. The mutator overwrites four
// bytes, so it can turn one into "1e39" or "null" and leave the JSON around it whole.
constexpr const char* kEveryMember = R"({"buses": ["bus:/Record"], "vcas": ["vca:/Music"],
  "snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/Music": 0.30}}],
  "events": [{"path": "event:/a", "files": ["a.wav"], "3d": true, "loop": true, "volume": 1.00, "fadeOut": 0.20,
              "min": 1.00, "max": 40.0, "vca": "vca:/Music",
              "params": {"speed": {"pitch": [[0.00, 0.50], [1.00, 2.00]], "volume": [[0.00, 1.00]]}}}]})";

// The archive is packed anew around the changed part, so its checksums fit. The name a.wav is the
// one that kEveryMember lists.
Bytes bankOf(ByteView json, ByteView audio) {
  ZipWriter zip;
  zip.add("bank.json", json.copy(), 0);
  zip.add("a.wav", audio.copy(), 0);
  return zip.finish();
}

Bytes encoded(int format, double seconds) {
  const std::string path = temporaryFolder() + "/encoded";
  SF_INFO info{.samplerate = 8000, .channels = 1, .format = format};
  SNDFILE* out = sf_open(path.c_str(), SFM_WRITE, &info);
  std::vector<int16_t> samples = tone(0.1);
  // The tone is cut or filled up with silence: at 8000 a second, 0.005 seconds are 40 samples and
  // 11 seconds are 88000. With one channel a sample is a frame, which is what the writer counts.
  samples.resize(size_t(seconds * info.samplerate));
  sf_writef_short(out, samples.data(), sf_count_t(samples.size()));
  sf_close(out);
  return readFile(path);
}

void readAudio(ByteView file) {
  const auto sound = Sound::fromFile(file.copy());
  const auto reader = sound->reader();
  // Room for 1000 frames of all channels; reads are counted in frames, so they may not give more
  // than 1000.
  std::vector<int16_t> samples(1000 * size_t(sound->channels()));
  for (const int64_t frame : {int64_t(0), sound->frames() / 2, sound->frames()})
    if (reader->seek(frame)) fuzzing::check(reader->read(samples.data(), 1000) <= 1000);
}

// The studio is made for one input and goes with it. A file that the bank refuses leaves by an
// Error before anything is played.
void playBank(Bytes file) {
  Studio studio;
  const auto bank = std::make_shared<const Bank>(std::move(file));
  studio.add(bank);
  for (const std::string& event : bank->events()) {
    // For the curve in kEveryMember, 0.5 lies halfway between the points at 0 and 1, so a value
    // between two points has to be worked out.
    const auto sound = studio.play(event, {.parameters = {{"speed", 0.5f}}});
    for (int frame = 0; frame < 3; ++frame) {
      beginFrameTime();
      studio.update();
      frameSlots().media();
      frameSlots().endOfFrame();
      fuzzing::check(sound->time() >= 0);
      // The fade starts in the second of three frames, so one more frame is played with it under
      // way.
      if (frame == 1) sound->fadeOut();
    }
  }
  // The recording goes on through all inputs and would grow without this.
  soundRecording::forget();
}

// It takes the collection as a temporary, so each input is read into an empty one.
void readConfig(SoundCollection&& sounds, ByteView file) {
  KerrowStream in = KerrowStream::Over(file);
  sounds.Load(in);
  for (const auto& [name, event] : sounds.m_soundEventMap) fuzzing::check(event->m_data != nullptr);
}

}  // namespace

std::vector<Bytes> fuzzing::prepare() {
  setManualStep(0.01);
  soundRecording::start(temporaryFolder() + "/heard.wav");  // in place of a sound card
  // The smallest configuration of clips: one sound record, then one named entry.
  KerrowStream clips;
  clips.WriteInt(1);
  SoundData().Save(clips, false);
  clips.WriteInt(1);
  clips.WriteString("click");
  clips.WriteInt(0);
  // One seed has 1e39 in a curve, which is a valid number in JSON but above the largest float,
  // about 3.4e38.
  std::vector<Bytes> seeds{forReader(kAudio, readFile("demo/content/sounds/common/click.wav")),
                           forReader(kBankJson, kEveryMember),
                           forReader(kBankJson, readFile("demo/content/sounds/master/bank.json")),
                           forReader(kBankJson, R"({"events": [{"path": "event:/a", "files": ["a.wav"],
                              "params": {"speed": {"pitch": [[0, 1e39]]}}}]})"),
                           forReader(kBank, soundBank(kEveryMember, {{"a.wav", wav(0.01)}})),
                           forReader(kBankConfig, demoFile("config/soundconfig.bytes")),
                           forReader(kClipConfig, clips.GetBuffer())};
  // Long ones stay packed.
  for (const int format : {SF_FORMAT_OGG | SF_FORMAT_VORBIS, SF_FORMAT_FLAC | SF_FORMAT_PCM_16})
    for (const double seconds : {0.1, 11.0}) seeds.push_back(forReader(kAudio, encoded(format, seconds)));
  for (const int samples : {SF_FORMAT_PCM_16, SF_FORMAT_FLOAT, SF_FORMAT_IMA_ADPCM})
    seeds.push_back(forReader(kAudio, encoded(SF_FORMAT_WAV | samples, 0.005)));
  return seeds;
}

void fuzzing::feed(ByteView input) {
  // Made once, as it is the same for all inputs that change the JSON alone.
  static const Bytes shortSound = wav(0.02);
  const ByteView file = input.subspan(1);
  switch (input[0] % kReaders) {
    case kAudio:
      readAudio(file);
      // The same bytes are first read directly and then played as the a.wav of a bank. If the
      // first refuses them, the second isn't reached.
      return playBank(bankOf(kEveryMember, file));
    case kBankJson:
      return playBank(bankOf(file, shortSound));
    case kBank:
      return playBank(file.copy());
    case kBankConfig:
      return readConfig(BankCollection(), file);
    default:
      return readConfig(CorvaSoundCollection(), file);
  }
}
