#include "platform/media/studio.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <utility>

#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/media/mixer.h"

namespace platform::studio {

namespace {

constexpr size_t largestFile = size_t(256) << 20;
constexpr std::string_view masterBus = "bus:/";

// A sound file of a bank; several events may play it.
class BankFile {
 public:
  BankFile(std::string name, Bytes packed)
      : name_(std::move(name)), packed_(std::make_shared<const Bytes>(std::move(packed))) {}
  explicit BankFile(std::shared_ptr<const Sound> made) : sound_(std::move(made)) {}

  // nullptr, with a log line the first time, when it is damaged.
  std::shared_ptr<const Sound> load() {
    const std::lock_guard lock(mutex_);
    if (!sound_ && !damaged_) try {
        sound_ = Sound::fromFile(packed_);
      } catch (const std::exception& e) {
        damaged_ = true;
        logError("The sound " + name_ + " can't be played: " + e.what());
      }
    return sound_;
  }
  void unload() {
    const std::lock_guard lock(mutex_);
    sound_ = nullptr;
  }
  LoadingState state() const {
    const std::lock_guard lock(mutex_);
    return damaged_ ? LoadingState::Error : sound_ ? LoadingState::Loaded : LoadingState::Unloaded;
  }

 private:
  mutable std::mutex mutex_;
  std::string name_;
  std::shared_ptr<const Bytes> packed_;
  std::shared_ptr<const Sound> sound_;
  bool damaged_ = false;
};

// What a parameter does: straight lines between points.
struct Effect {
  enum class On { Pitch, Volume } on;
  std::vector<Vec2> points;  // at least one, from left to right

  float at(float x) const {
    const auto right = std::find_if(points.begin(), points.end(), [x](Vec2 p) { return p.x >= x; });
    if (right == points.begin()) return right->y;
    if (right == points.end()) return points.back().y;
    const Vec2 left = *(right - 1);
    return glm::mix(left.y, right->y, (x - left.x) / (right->x - left.x));
  }
};

}  // namespace

namespace detail {

// Of a bus or a VCA.
struct Volume {
  float own = 1, bySnapshots = 1;
  bool paused = false;
  float now() const { return own * bySnapshots; }
};

struct Event {
  std::string path;
  std::weak_ptr<System> system;
  std::vector<std::shared_ptr<BankFile>> files;
  bool is3D = false, loop = false;
  float volume = 1, fadeOut = 0, minDistance = 1, maxDistance = 40;
  std::shared_ptr<Volume> vca;
  std::map<std::string, std::vector<Effect>, std::less<>> parameters;
  // A snapshot instead: what it sets.
  bool isSnapshot = false;
  std::vector<std::pair<std::shared_ptr<Volume>, float>> sets;

  Result loadSamples() const {
    bool all = true;
    for (const auto& file : files) all = file->load() && all;
    return all ? Result::Ok : Result::BadFile;
  }
  void unloadSamples() const {
    for (const auto& file : files) file->unload();
  }
};

struct Bank {
  std::weak_ptr<System> system;
  std::vector<std::shared_ptr<Event>> events;
};

struct Instance {
  explicit Instance(std::shared_ptr<Event> of, std::shared_ptr<Volume> master)
      : event(std::move(of)), master(std::move(master)) {}

  const std::shared_ptr<Event> event;
  const std::shared_ptr<Volume> master;
  std::unique_ptr<Voice> voice;
  bool on = false, paused = false, released = false;
  bool resting = false;  // the voice was told to pause
  double fadeBegan = -1;
  double startAt = 0;  // seconds
  float pitch = 1, priority = -1, minDistance = -1, maxDistance = -1;
  Vec3 position;
  std::map<std::string, float, std::less<>> parameters;

  // How much of a fade-out is left.
  float fade() const {
    if (fadeBegan < 0) return 1;
    return 1 - std::clamp(float((mixer::now() - fadeBegan) / event->fadeOut), 0.0f, 1.0f);
  }
  PlaybackState state() const {
    const bool over = on && voice && ((!resting && !voice->playing()) || fade() <= 0);
    if (!on || over) return PlaybackState::Stopped;
    return fadeBegan < 0 ? PlaybackState::Playing : PlaybackState::Stopping;
  }

  Result start() {
    stop();
    if (!event->isSnapshot) {
      if (event->files.empty()) return Result::Ok;  // a silent event
      const auto sound = event->files[size_t(randomInt(0, int(event->files.size())))]->load();
      if (!sound) return Result::BadFile;
      voice = std::make_unique<Voice>(sound);
      voice->setLoop(event->loop);
      voice->setTime(std::exchange(startAt, 0));
      voice->play();
    }
    on = true;
    update();
    return Result::Ok;
  }
  void stop() {
    on = resting = false;
    fadeBegan = -1;
    voice = nullptr;
  }

  // Tells the voice what has changed since the last frame.
  void update() {
    if (state() == PlaybackState::Stopped) on = false;
    if (!on || !voice) return;
    float volume = event->volume * fade() * master->now() * (event->vca ? event->vca->now() : 1), speed = pitch;
    for (const auto& [name, value] : parameters)
      if (const auto found = event->parameters.find(name); found != event->parameters.end())
        for (const Effect& effect : found->second)
          (effect.on == Effect::On::Pitch ? speed : volume) *= effect.at(value);
    VoiceSettings& s = voice->settings;
    s.volume = volume;
    s.blend = event->is3D ? 1 : 0;
    s.position = position;
    s.rollOff = RollOff::Square;
    s.minDistance = minDistance >= 0 ? minDistance : event->minDistance;
    s.maxDistance = maxDistance >= 0 ? maxDistance : event->maxDistance;
    s.priority = priority >= 0 ? int(priority) : 128;
    voice->setPitch(speed);
    if (resting != (paused || master->paused)) {
      resting = !resting;
      resting ? voice->pause() : voice->play();
    }
  }
};

struct System {
  std::atomic<bool> initialized = false;
  std::mutex mutex;  // for what banks bring
  std::vector<std::shared_ptr<Bank>> banks;
  std::map<std::string, std::shared_ptr<Volume>, std::less<>> volumes;
  const std::shared_ptr<Volume> master = std::make_shared<Volume>();
  // Main thread:
  std::vector<std::shared_ptr<Instance>> instances;

  System() { volumes.emplace(masterBus, master); }

  std::shared_ptr<Volume> volume(const std::string& path) {
    const std::lock_guard lock(mutex);
    auto& volume = volumes[path];
    if (!volume) volume = std::make_shared<Volume>();
    return volume;
  }
  std::shared_ptr<Volume> findVolume(std::string_view path) {
    const std::lock_guard lock(mutex);
    const auto found = volumes.find(path);
    return found == volumes.end() ? nullptr : found->second;
  }

  void applySnapshots() {
    const std::lock_guard lock(mutex);
    for (const auto& [path, volume] : volumes) volume->bySnapshots = 1;
    for (const auto& instance : instances)
      if (instance->on)
        for (const auto& [volume, factor] : instance->event->sets) volume->bySnapshots *= factor;
  }

  void update() {
    applySnapshots();
    for (const auto& instance : instances) instance->update();
    std::erase_if(instances, [](const auto& instance) { return instance->released && !instance->on; });
  }

  template <class Which>
  void drop(const Which& which) {
    std::erase_if(instances, [&](const auto& instance) { return which(*instance); });
  }
};

}  // namespace detail

namespace {

std::shared_ptr<detail::System>& theSystem() {
  static auto* system = new std::shared_ptr<detail::System>;
  return *system;
}

// --- Reading banks

class BankReader {
 public:
  BankReader(Bytes archive, const std::shared_ptr<detail::System>& system)
      : zip_(std::move(archive)), system_(system) {}

  std::shared_ptr<detail::Bank> read() {
    auto bank = std::make_shared<detail::Bank>();
    const int index = zip_.find("bank.json");
    if (index < 0) throw BadData("it has no bank.json");
    const Json json = parseJson(decodeText(zip_.read(index, largestFile)));
    if (!json.isObject()) throw BadData("its bank.json holds no object");
    for (const Json& path : json["buses"].items()) system_->volume(path.text());
    for (const Json& path : json["vcas"].items()) system_->volume(path.text());
    for (const Json& snapshot : json["snapshots"].items()) {
      const auto event = begin(snapshot);
      event->isSnapshot = true;
      for (const auto& [path, volume] : snapshot["set"].members())
        event->sets.emplace_back(system_->volume(path), std::max(0.0f, float(volume.number(1))));
      bank->events.push_back(event);
    }
    for (const Json& event : json["events"].items()) bank->events.push_back(readEvent(event));
    return bank;
  }

 private:
  std::shared_ptr<detail::Event> begin(const Json& json) {
    auto event = std::make_shared<detail::Event>();
    event->path = json["path"].text();
    event->system = system_;
    if (event->path.empty()) throw BadData("an event without a path");
    return event;
  }

  std::shared_ptr<detail::Event> readEvent(const Json& json) {
    const auto event = begin(json);
    const auto number = [&](const char* name, float otherwise) {
      return std::max(0.0f, float(json[name].number(otherwise)));
    };
    for (const Json& file : json["files"].items()) event->files.push_back(this->file(file.text(), event->path));
    event->is3D = json["3d"].boolean();
    event->loop = json["loop"].boolean();
    event->volume = number("volume", event->volume);
    event->fadeOut = number("fadeOut", event->fadeOut);
    event->minDistance = number("min", event->minDistance);
    event->maxDistance = number("max", event->maxDistance);
    if (json.has("vca")) event->vca = system_->volume(json["vca"].text());
    for (const auto& [name, effects] : json["params"].members())
      for (const auto& [what, points] : effects.members())
        event->parameters[name].push_back(readEffect(event->path + ": " + name, what, points));
    return event;
  }

  static Effect readEffect(const std::string& place, const std::string& what, const Json& points) {
    if (what != "pitch" && what != "volume") throw BadData(place + " changes \"" + what + "\", not pitch or volume");
    Effect effect{.on = what == "pitch" ? Effect::On::Pitch : Effect::On::Volume};
    for (const Json& point : points.items()) {
      const Vec2 p(point[0].number(), point[1].number());
      if (point.size() != 2 || (!effect.points.empty() && p.x <= effect.points.back().x))
        throw BadData(place + ": points are [[x, y], ...] with growing x");
      effect.points.push_back(p);
    }
    if (effect.points.empty()) throw BadData(place + " has no points");
    return effect;
  }

  std::shared_ptr<BankFile> file(const std::string& name, const std::string& event) {
    auto& file = files_[name];
    if (!file) {
      const int index = zip_.find(name);
      if (index < 0) throw BadData(event + " plays the file \"" + name + "\", which is missing");
      file = std::make_shared<BankFile>(name, zip_.read(index, largestFile));
    }
    return file;
  }

  ZipReader zip_;
  const std::shared_ptr<detail::System>& system_;
  std::map<std::string, std::shared_ptr<BankFile>> files_;
};

// Runs the call on what the handle stands for.
template <class T, class Call>
Result with(const std::weak_ptr<T>& handle, const Call& call) {
  const std::shared_ptr<T> target = handle.lock();
  if (!target) return Result::InvalidHandle;
  if constexpr (std::is_void_v<decltype(call(*target))>) {
    call(*target);
    return Result::Ok;
  } else {
    return call(*target);
  }
}

}  // namespace

std::string_view toText(Result result) {
  switch (result) {
    case Result::Ok:
      return "OK";
    case Result::InvalidHandle:
      return "INVALID_HANDLE";
    case Result::NotFound:
      return "NOT_FOUND";
    case Result::BadFile:
      return "BAD_FILE";
    case Result::InvalidValue:
      return "INVALID_VALUE";
    case Result::NotInitialized:
      return "NOT_INITIALIZED";
    case Result::Unsupported:
      return "UNSUPPORTED";
    case Result::NetworkSocket:
      return "NETWORK_SOCKET";
  }
  return "UNKNOWN";
}

// --- EventInstance

using detail::Instance;

bool EventInstance::valid() const { return !instance_.expired(); }

Result EventInstance::start() const {
  return with(instance_, [](Instance& i) {
    const Result result = i.start();
    if (const auto system = i.event->system.lock(); system && i.event->isSnapshot) system->update();
    return result;
  });
}

Result EventInstance::stop(StopMode mode) const {
  return with(instance_, [&](Instance& i) {
    const auto system = i.event->system.lock();
    if (mode == StopMode::AllowFadeout && i.event->fadeOut > 0 && i.voice) {
      if (i.state() == PlaybackState::Playing) i.fadeBegan = mixer::now();
    } else {
      i.stop();
      if (system) system->update();
    }
  });
}

Result EventInstance::getPlaybackState(PlaybackState& state) const {
  return with(instance_, [&](const Instance& i) { state = i.state(); });
}

Result EventInstance::getTimelinePosition(int& milliseconds) const {
  return with(instance_, [&](const Instance& i) {
    const bool on = i.state() != PlaybackState::Stopped && i.voice;
    milliseconds = int((on ? i.voice->time() : i.startAt) * 1000);
  });
}

Result EventInstance::setTimelinePosition(int milliseconds) const {
  if (milliseconds < 0) return Result::InvalidValue;
  return with(instance_, [&](Instance& i) {
    if (i.state() != PlaybackState::Stopped && i.voice)
      i.voice->setTime(milliseconds / 1000.0);
    else
      i.startAt = milliseconds / 1000.0;
  });
}

Result EventInstance::release() const {
  return with(instance_, [](Instance& i) {
    i.released = true;
    if (const auto system = i.event->system.lock()) system->update();
  });
}

Result EventInstance::setPaused(bool paused) const {
  return with(instance_, [&](Instance& i) {
    i.paused = paused;
    i.update();
  });
}

Result EventInstance::setPitch(float pitch) const {
  return with(instance_, [&](Instance& i) { i.pitch = pitch; });
}

Result EventInstance::setParameterValue(std::string_view name, float value) const {
  return with(instance_, [&](Instance& i) {
    if (!i.event->parameters.contains(name)) return Result::NotFound;
    i.parameters.insert_or_assign(std::string(name), value);
    return Result::Ok;
  });
}

Result EventInstance::setProperty(Property property, float value) const {
  return with(instance_, [&](Instance& i) {
    switch (property) {
      case Property::ChannelPriority:
        i.priority = value;
        return Result::Ok;
      case Property::MinimumDistance:
        i.minDistance = value;
        return Result::Ok;
      case Property::MaximumDistance:
        i.maxDistance = value;
        return Result::Ok;
    }
    return Result::InvalidValue;
  });
}

Result EventInstance::setReverbLevel(int index, float) const {
  return with(instance_, [&](Instance&) { return index >= 0 && index < 4 ? Result::Ok : Result::InvalidValue; });
}

Result EventInstance::setListenerMask(uint32_t) const {
  return with(instance_, [](Instance&) {});
}

Result EventInstance::set3DAttributes(const Place& place) const {
  return with(instance_, [&](Instance& i) { i.position = place.position; });
}

// --- EventDescription

using detail::Event;

bool EventDescription::valid() const { return !event_.expired(); }

Result EventDescription::getPath(std::string& path) const {
  return with(event_, [&](const Event& e) { path = e.path; });
}

Result EventDescription::is3D(bool& is3D) const {
  return with(event_, [&](const Event& e) { is3D = e.is3D; });
}

Result EventDescription::isOneshot(bool& endsByItself) const {
  return with(event_, [&](const Event& e) { endsByItself = !e.loop && !e.isSnapshot; });
}

Result EventDescription::createInstance(EventInstance& instance) const {
  const auto event = event_.lock();
  const auto system = event ? event->system.lock() : nullptr;
  if (!system) return Result::InvalidHandle;
  system->instances.push_back(std::make_shared<Instance>(event, system->master));
  instance.instance_ = system->instances.back();
  return Result::Ok;
}

Result EventDescription::releaseAllInstances() const {
  return with(event_, [](const Event& e) {
    if (const auto system = e.system.lock()) {
      system->drop([&](const Instance& i) { return i.event.get() == &e; });
      system->applySnapshots();
    }
  });
}

Result EventDescription::loadSampleData() const {
  return with(event_, [](const Event& e) { return e.loadSamples(); });
}

Result EventDescription::unloadSampleData() const {
  return with(event_, [](const Event& e) { e.unloadSamples(); });
}

Result EventDescription::getSampleLoadingState(LoadingState& state) const {
  return with(event_, [&](const Event& e) {
    state = LoadingState::Loaded;
    for (const auto& file : e.files)
      if (file->state() != LoadingState::Loaded) state = file->state();
  });
}

// --- Bank

bool Bank::valid() const { return !bank_.expired(); }

Result Bank::getLoadingState(LoadingState& state) const {
  state = valid() ? LoadingState::Loaded : LoadingState::Unloaded;
  return valid() ? Result::Ok : Result::InvalidHandle;
}

Result Bank::getEventList(std::vector<EventDescription>& events) const {
  return with(bank_, [&](const detail::Bank& b) {
    events.assign(b.events.size(), {});
    for (size_t i = 0; i < events.size(); ++i) events[i].event_ = b.events[i];
  });
}

Result Bank::loadSampleData() const {
  return with(bank_, [](const detail::Bank& b) {
    Result result = Result::Ok;
    for (const auto& event : b.events)
      if (event->loadSamples() != Result::Ok) result = Result::BadFile;
    return result;
  });
}

Result Bank::unloadSampleData() const {
  return with(bank_, [](const detail::Bank& b) {
    for (const auto& event : b.events) event->unloadSamples();
  });
}

Result Bank::unload() const {
  return with(bank_, [](detail::Bank& b) {
    const auto system = b.system.lock();
    if (!system) return;
    const auto& events = b.events;
    system->drop([&](const Instance& i) { return std::find(events.begin(), events.end(), i.event) != events.end(); });
    system->applySnapshots();
    const std::lock_guard lock(system->mutex);
    std::erase_if(system->banks, [&](const auto& bank) { return bank.get() == &b; });
  });
}

// --- Groups

using detail::Volume;

static Result setVolumeOf(const std::weak_ptr<Volume>& handle, float volume) {
  return with(handle, [&](Volume& v) { v.own = std::max(0.0f, volume); });
}

bool Vca::valid() const { return !vca_.expired(); }
Result Vca::setVolume(float volume) const { return setVolumeOf(vca_, volume); }
Result Vca::getVolume(float& volume) const {
  return with(vca_, [&](const Volume& v) { volume = v.own; });
}

bool ChannelGroup::valid() const { return !bus_.expired(); }
Result ChannelGroup::setVolume(float volume) const { return setVolumeOf(bus_, volume); }

bool Bus::valid() const { return !bus_.expired(); }
Result Bus::setPaused(bool paused) const {
  return with(bus_, [&](Volume& v) { v.paused = paused; });
}
Result Bus::lockChannelGroup() const {
  return with(bus_, [](Volume&) {});
}
Result Bus::unlockChannelGroup() const { return lockChannelGroup(); }
Result Bus::getChannelGroup(ChannelGroup& group) const {
  group.bus_ = bus_;
  return lockChannelGroup();
}

// --- LowLevelSystem

static Result accept(const std::weak_ptr<detail::System>& system) {
  return with(system, [](detail::System&) {});
}

bool LowLevelSystem::valid() const { return !system_.expired(); }
Result LowLevelSystem::setOutput(int) const { return accept(system_); }
Result LowLevelSystem::setSoftwareChannels(int) const { return accept(system_); }
Result LowLevelSystem::setSoftwareFormat(int, int, int) const { return accept(system_); }
Result LowLevelSystem::setAdvancedSettings(uint32_t, uint16_t) const { return accept(system_); }
Result LowLevelSystem::mixerSuspend() const {
  return with(system_, [](detail::System&) { mixer::setSuspended(true); });
}
Result LowLevelSystem::mixerResume() const {
  return with(system_, [](detail::System&) { mixer::setSuspended(false); });
}

// As an event that no bank has.
Result LowLevelSystem::playSound(std::shared_ptr<const Sound> sound, const ChannelGroup& group,
                                 Channel& channel) const {
  if (!sound || !group.valid()) return Result::InvalidValue;
  return with(system_, [&](detail::System& s) {
    const auto event = std::make_shared<Event>();
    event->system = system_;
    event->files = {std::make_shared<BankFile>(std::move(sound))};
    if (group.bus_.lock() != s.master) event->vca = group.bus_.lock();
    const auto instance = s.instances.emplace_back(std::make_shared<Instance>(event, s.master));
    instance->released = true;
    instance->priority = 0;
    channel.instance_.instance_ = instance;
    return instance->start();
  });
}

bool Channel::isPlaying() const {
  PlaybackState state = PlaybackState::Stopped;
  instance_.getPlaybackState(state);
  return state != PlaybackState::Stopped;
}

// --- System

Result System::create(System& system) {
  if (theSystem()) end();
  theSystem() = std::make_shared<detail::System>();
  system.system_ = theSystem();
  return Result::Ok;
}

void System::end() {
  // A worker that loads a bank may hold it a little longer, but what plays belongs to this thread.
  theSystem()->instances.clear();
  theSystem()->initialized = false;
  theSystem() = nullptr;
}

Result System::release() const {
  if (!valid()) return Result::InvalidHandle;
  end();
  return Result::Ok;
}

Result System::getLowLevelSystem(LowLevelSystem& system) const {
  system.system_ = system_;
  return accept(system_);
}

Result System::initialize(int, uint32_t) const {
  return with(system_, [](detail::System& s) { s.initialized = true; });
}

Result System::update() const {
  return with(system_, [](detail::System& s) { s.update(); });
}

Result System::flushSampleLoading() const { return accept(system_); }

Result System::setNumListeners(int count) const { return count == 1 ? accept(system_) : Result::InvalidValue; }

Result System::setListenerAttributes(int listener, const Place& place) const {
  if (listener != 0) return Result::InvalidValue;
  return with(system_, [&](detail::System&) { mixer::setListener({place.position, place.forward, place.up}); });
}

Result System::loadBankMemory(Bytes file, Bank& bank) const {
  const auto system = system_.lock();
  if (!system) return Result::InvalidHandle;
  if (!system->initialized) return Result::NotInitialized;
  std::shared_ptr<detail::Bank> loaded;
  try {
    loaded = file.empty() ? std::make_shared<detail::Bank>() : BankReader(std::move(file), system).read();
  } catch (const std::exception& e) {
    logError(std::string("A sound bank does not load: ") + e.what());
    return Result::BadFile;
  }
  loaded->system = system;
  const std::lock_guard lock(system->mutex);
  system->banks.push_back(loaded);
  bank.bank_ = loaded;
  return Result::Ok;
}

Result System::loadBankFile(const std::string& path, Bank& bank) const {
  Bytes file;
  try {
    file = readFile(path);
  } catch (const std::exception& e) {
    logError(std::string("A sound bank does not load: ") + e.what());
    return Result::BadFile;
  }
  return loadBankMemory(std::move(file), bank);
}

Result System::getEvent(std::string_view path, EventDescription& event) const {
  return with(system_, [&](detail::System& s) {
    const std::lock_guard lock(s.mutex);
    for (auto bank = s.banks.rbegin(); bank != s.banks.rend(); ++bank)
      for (const auto& candidate : (*bank)->events)
        if (candidate->path == path) {
          event.event_ = candidate;
          return Result::Ok;
        }
    return Result::NotFound;
  });
}

// One table holds both kinds, told apart by the beginnings of their paths.
static Result findVolume(const std::weak_ptr<detail::System>& system, std::string_view path, std::string_view kind,
                         std::weak_ptr<Volume>& volume) {
  return with(system, [&](detail::System& s) {
    const auto found = path.starts_with(kind) ? s.findVolume(path) : nullptr;
    if (!found) return Result::NotFound;
    volume = found;
    return Result::Ok;
  });
}
Result System::getBus(std::string_view path, Bus& bus) const { return findVolume(system_, path, "bus:/", bus.bus_); }
Result System::getVCA(std::string_view path, Vca& vca) const { return findVolume(system_, path, "vca:/", vca.vca_); }

}  // namespace platform::studio
