/*
 * Reads banks, which are zip archives with a bank.json and sound files, and plays the events in
 * them. Studio finds an event by its path and makes a Playing, which owns the voice and multiplies
 * the volumes that act on it. Studio::update has to be called regularly: it fades out what nobody
 * holds, works out the snapshots, updates the voices and drops what is over. Playings point at the
 * volumes inside the Studio, so those entries must stay in place while something plays.
 */
#include "platform/media/studio.h"

#include <algorithm>

#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/media/mixer.h"

namespace platform {

namespace {

// 256 MiB, passed to the zip reader as the limit for one file.
constexpr size_t largestFile = size_t(256) << 20;
constexpr std::string_view masterBus = "bus:/";

// A sound file of a bank; several events may play it.
class BankSound {
 public:
  BankSound(std::string name, Bytes packed) : name_(std::move(name)), packed_(std::move(packed)) {}
  explicit BankSound(std::shared_ptr<const Sound> sound) : sound_(std::move(sound)) {}

  // None, with a log line the first time, when it is damaged.
  const std::shared_ptr<const Sound>& unpack() {
    if (!packed_.empty()) try {
        // The exchange empties packed_ even if fromFile throws, so a damaged sound is tried once
        // and later calls return the empty pointer.
        sound_ = Sound::fromFile(std::exchange(packed_, {}));
      } catch (const std::exception& e) {
        logError("The sound " + name_ + " can't be played: " + e.what());
      }
    return sound_;
  }

 private:
  std::string name_;
  Bytes packed_;  // until it is unpacked
  std::shared_ptr<const Sound> sound_;
};

// What a parameter does: straight lines between points.
struct Effect {
  enum class On { Pitch, Volume } on;
  std::vector<Vec2> points;  // at least one, from left to right

  // Left of the first point and right of the last the line goes on level. Between (0, 1) and (10,
  // 3), x = 2.5 lies a quarter of the way, which gives 1.5. Needs at least one point, which
  // readEffect makes sure of.
  float at(float x) const {
    const auto right = std::find_if(points.begin(), points.end(), [x](Vec2 p) { return p.x >= x; });
    if (right == points.begin()) return right->y;
    if (right == points.end()) return points.back().y;
    const Vec2 left = *(right - 1);
    return glm::mix(left.y, right->y, (x - left.x) / (right->x - left.x));
  }
};

}  // namespace

// Shared by its bank and the Playings made from it, which keep it alive when the bank goes.
struct StudioEvent {
  std::string path;
  std::vector<std::shared_ptr<BankSound>> sounds;
  // Mutable because players hold the event as const and still have to note their choice.
  mutable int played = -1;  // which of them was heard last
  bool is3D = false, loop = false;
  float volume = 1, fadeOut = 0, minDistance = 1, maxDistance = 40;
  std::string vca;
  std::map<std::string, std::vector<Effect>> parameters;
  // A snapshot instead: what it sets.
  bool isSnapshot = false;
  std::vector<std::pair<std::string, float>> sets;
};

// --- Banks

namespace {

// Needed just while a Bank is built; the events keep the sounds afterwards. A file named by
// several events is held and unpacked once.
class BankReader {
 public:
  explicit BankReader(Bytes archive) : zip_(std::move(archive)) {}

  Json json() const {
    const int index = zip_.find("bank.json");
    if (index < 0) throw BadData("it has no bank.json");
    const Json json = parseJson(decodeText(zip_.read(index, largestFile)));
    if (!json.isObject()) throw BadData("its bank.json holds no object");
    return json;
  }

  static std::shared_ptr<StudioEvent> readSnapshot(const Json& json) {
    const auto snapshot = begin(json);
    snapshot->isSnapshot = true;
    for (const auto& [path, volume] : json["set"].members())
      snapshot->sets.emplace_back(path, std::max(0.0f, float(volume.number(1))));
    return snapshot;
  }

  std::shared_ptr<StudioEvent> readEvent(const Json& json) {
    const auto event = begin(json);
    // The fallback is the value the event already has, so the defaults stand in StudioEvent alone.
    // Negative numbers become 0.
    const auto number = [&](const char* name, float otherwise) {
      return std::max(0.0f, float(json[name].number(otherwise)));
    };
    for (const Json& file : json["files"].items()) event->sounds.push_back(sound(file.text(), event->path));
    event->is3D = json["3d"].boolean();
    event->loop = json["loop"].boolean();
    event->volume = number("volume", event->volume);
    event->fadeOut = number("fadeOut", event->fadeOut);
    event->minDistance = number("min", event->minDistance);
    event->maxDistance = number("max", event->maxDistance);
    event->vca = json["vca"].text();
    for (const auto& [name, effects] : json["params"].members())
      for (const auto& [what, points] : effects.members())
        event->parameters[name].push_back(readEffect(event->path + ": " + name, what, points));
    return event;
  }

 private:
  // Shared by events and snapshots: both need a path, as Studio finds them by nothing else.
  static std::shared_ptr<StudioEvent> begin(const Json& json) {
    auto event = std::make_shared<StudioEvent>();
    event->path = json["path"].text();
    if (event->path.empty()) throw BadData("an event without a path");
    return event;
  }

  static Effect readEffect(const std::string& place, const std::string& what, const Json& points) {
    if (what != "pitch" && what != "volume") throw BadData(place + " changes \"" + what + "\", not pitch or volume");
    Effect effect{.on = what == "pitch" ? Effect::On::Pitch : Effect::On::Volume};
    for (const Json& point : points.items()) {
      const Vec2 p(point[0].number(), point[1].number());
      // x must really grow, because Effect::at divides by the distance between neighbours.
      if (point.size() != 2 || (!effect.points.empty() && p.x <= effect.points.back().x))
        throw BadData(place + ": points are [[x, y], ...] with growing x");
      effect.points.push_back(p);
    }
    if (effect.points.empty()) throw BadData(place + " has no points");
    return effect;
  }

  // The first request reads the file from the archive, later ones get the same object. A missing
  // file makes the whole bank fail.
  const std::shared_ptr<BankSound>& sound(const std::string& name, const std::string& event) {
    auto& sound = sounds_[name];
    if (!sound) {
      const int index = zip_.find(name);
      if (index < 0) throw BadData(event + " plays the file \"" + name + "\", which is missing");
      sound = std::make_shared<BankSound>(name, zip_.read(index, largestFile));
    }
    return sound;
  }

  const ZipReader zip_;
  std::map<std::string, std::shared_ptr<BankSound>> sounds_;
};

}  // namespace

// An empty file gives a bank without events; a faulty one throws out of here.
Bank::Bank(Bytes file) {
  if (file.empty()) return;
  BankReader reader(std::move(file));
  const Json json = reader.json();
  for (const char* kind : {"buses", "vcas"})
    for (const Json& path : json[kind].items()) volumes_.push_back(path.text());
  for (const Json& snapshot : json["snapshots"].items()) events_.push_back(reader.readSnapshot(snapshot));
  for (const Json& event : json["events"].items()) events_.push_back(reader.readEvent(event));
}

bool Bank::unpack() const {
  bool all = true;
  // unpack stands before `all`, so that the remaining sounds are still unpacked after one has
  // failed.
  for (const auto& event : events_)
    for (const auto& sound : event->sounds) all = sound->unpack() && all;
  return all;
}

std::vector<std::string> Bank::events() const {
  std::vector<std::string> paths;
  for (const auto& event : events_) paths.push_back(event->path);
  return paths;
}

// --- Playing

Playing::Playing(std::shared_ptr<const StudioEvent> event, PlaySettings how, const Volume& master)
    : settings(std::move(how)), event_(std::move(event)), volumes_{&master} {
  // A snapshot has no voice. It works through the factors in sets_ until it is stopped.
  if (event_->isSnapshot) return;
  const int count = int(event_->sounds.size());
  int& played = event_->played;
  // A step of at least 1 round the list avoids playing the same sound twice in a row: with three
  // sounds, after number 2 a step of 1 leads to 0 and a step of 2 to 1. The first time, or with
  // fewer than two sounds, there is nothing to avoid.
  played = played < 0 || count < 2 ? randomInt(0, count) : (played + randomInt(1, count)) % count;
  const auto sound = count ? event_->sounds[size_t(played)]->unpack() : nullptr;
  // Without a sound, because there is none or it is damaged, the Playing is over from the start.
  on_ = sound != nullptr;
  if (!sound) return;
  voice_ = std::make_unique<Voice>(sound);
  voice_->setLoop(event_->loop);
  voice_->play();
}

Playing::~Playing() = default;

// Falls from 1 to 0: 0.5 s into a fade of 2 s it is 0.75. The division needs a fade time above 0,
// and fadeOut begins no fade without one.
float Playing::fadeLeft() const {
  if (fadeBegan_ < 0) return 1;
  return 1 - std::clamp(float((mixer::now() - fadeBegan_) / event_->fadeOut), 0.0f, 1.0f);
}

// A resting voice isn't playing but isn't over either. A snapshot has no voice and so lasts until
// stop.
bool Playing::over() const { return !on_ || (voice_ && ((!resting_ && !voice_->playing()) || fadeLeft() <= 0)); }

double Playing::time() const { return voice_ && !over() ? voice_->time() : 0; }

void Playing::setTime(double seconds) {
  if (voice_ && !over()) voice_->setTime(seconds);
}

void Playing::stop() {
  on_ = false;
  voice_ = nullptr;
}

// Ends at once without a fade time or a voice, or while the mixer is suspended. Studio::update
// calls this again and again for the same Playing, so a fade that has begun must not start anew.
void Playing::fadeOut() {
  if (event_->fadeOut <= 0 || !voice_ || mixer::suspended()) return stop();
  if (fadeBegan_ < 0) fadeBegan_ = mixer::now();
}

void Playing::update() {
  if (over()) return stop();
  if (!voice_) return;
  // Worked out from the base values on each call, so factors don't pile up from frame to frame.
  float volume = event_->volume * fadeLeft(), pitch = settings.pitch;
  for (const Volume* each : volumes_) volume *= each->now();
  // Parameters that the event doesn't know are passed over.
  for (const auto& [name, value] : settings.parameters)
    if (const auto found = event_->parameters.find(name); found != event_->parameters.end())
      for (const Effect& effect : found->second) (effect.on == Effect::On::Pitch ? pitch : volume) *= effect.at(value);
  voice_->settings = {.volume = volume,
                      .blend = event_->is3D && settings.position ? 1.0f : 0.0f,
                      .position = settings.position.value_or(Vec3()),
                      .rollOff = RollOff::Square,
                      .minDistance = settings.minDistance >= 0 ? settings.minDistance : event_->minDistance,
                      .maxDistance = settings.maxDistance >= 0 ? settings.maxDistance : event_->maxDistance,
                      .priority = settings.priority};
  voice_->setPitch(pitch);
  // resting_ is what the voice was last told; it is paused or started only when that changes.
  if (resting_ == settings.paused) return;
  resting_ = settings.paused;
  resting_ ? voice_->pause() : voice_->play();
}

// --- Studio

Studio::Studio() { volumes_[std::string(masterBus)]; }

// Others may still hold a Playing. Once stopped, its update returns before it reads the volumes,
// which are gone by then.
Studio::~Studio() {
  for (const auto& one : playing_) one->stop();
}

// Banks are held weakly, so the caller must keep this one as long as its events are to be found.
// Each path that an event or snapshot names gets a volume here, which begin relies on; existing
// volumes stay as they are.
void Studio::add(const std::shared_ptr<const Bank>& bank) {
  std::erase_if(banks_, [](const auto& old) { return old.expired(); });
  banks_.push_back(bank);
  for (const std::string& path : bank->volumes_) volumes_[path];
  for (const auto& event : bank->events_) {
    if (!event->vca.empty()) volumes_[event->vca];
    for (const auto& [path, factor] : event->sets) volumes_[path];
  }
}

std::shared_ptr<const StudioEvent> Studio::find(std::string_view path) const {
  // Goes from the newest bank to the oldest, so a later bank can replace an event of the same
  // path.
  for (auto each = banks_.rbegin(); each != banks_.rend(); ++each)
    if (const auto bank = each->lock())
      for (const auto& event : bank->events_)
        if (event->path == path) return event;
  return nullptr;
}

Volume* Studio::volume(std::string_view path) {
  const auto found = volumes_.find(path);
  return found == volumes_.end() ? nullptr : &found->second;
}

std::shared_ptr<Playing> Studio::play(std::string_view event, const PlaySettings& how) {
  const auto found = find(event);
  return found ? begin(found, how, volume(found->vca)) : nullptr;
}

std::shared_ptr<Playing> Studio::play(std::shared_ptr<const Sound> sound, const Volume& through) {
  // A plain sound gets an event of its own, which has no fade time and doesn't loop.
  const auto event = std::make_shared<StudioEvent>();
  event->sounds = {std::make_shared<BankSound>(std::move(sound))};
  return begin(event, {.priority = 0}, &through);
}

std::shared_ptr<Playing> Studio::begin(std::shared_ptr<const StudioEvent> event, const PlaySettings& how,
                                       const Volume* through) {
  const Volume& master = *volume(masterBus);
  const auto playing = playing_.emplace_back(std::make_shared<Playing>(std::move(event), how, master));
  // The master already counts through the constructor; adding it again would turn its 0.5 into
  // 0.25.
  if (through && through != &master) playing->volumes_.push_back(through);
  for (const auto& [path, factor] : playing->event_->sets) playing->sets_.emplace_back(volume(path), factor);
  // Comes before the update, so that the new snapshot already acts on it.
  if (!playing->sets_.empty()) applySnapshots();
  playing->update();
  return playing;
}

// Starts again from 1, so a snapshot that ends needs no undoing. Two that set 0.5 on the same
// volume give 0.25.
void Studio::applySnapshots() {
  for (auto& [path, volume] : volumes_) volume.bySnapshots_ = 1;
  for (const auto& one : playing_)
    if (one->on_)
      for (const auto& [volume, factor] : one->sets_) volume->bySnapshots_ *= factor;
}

void Studio::update() {
  for (const auto& one : playing_) {
    // A use count of 1 means that only this list holds it. A plain sound may then play to its end,
    // but a loop, a snapshot or a paused sound would stay forever and is faded out.
    const bool held = one.use_count() > 1, ends = !one->event_->loop && !one->event_->isSnapshot;
    if (!held && (!ends || one->settings.paused)) one->fadeOut();
  }
  // Stands after the fades, which may have stopped a snapshot, and before the updates, which read
  // the result.
  applySnapshots();
  for (const auto& one : playing_) one->update();
  std::erase_if(playing_, [](const auto& one) { return one->over(); });
}

}  // namespace platform
