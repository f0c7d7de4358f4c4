// The sound studio: banks of events that sound designers make, played by name. Every call answers a result; handles are
// small, can be copied and outlive what they stand for: then valid() is false and calls answer InvalidHandle.
//
//   studio::System system;
//   studio::System::create(system);
//   system.initialize(128, 0);
//   studio::Bank bank;
//   system.loadBankMemory(readFile("ui.bank"), bank);      // any thread; everything else belongs to the main thread
//   studio::EventDescription click;
//   studio::EventInstance sound;
//   if (system.getEvent("event:/ui/click", click) == studio::Result::Ok) click.createInstance(sound);
//   sound.start();
//   sound.release();                                       // it plays out, then it is gone
//
// A bank is a ZIP archive of sound files with a bank.json:
//   {"buses": ["bus:/", "bus:/Record"], "vcas": ["vca:/Music"],
//    "snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/Music": 0.3}}],
//    "events": [{"path": "event:/ui/click", "files": ["click.ogg"], "3d": false, "loop": false, "volume": 1,
//                "fadeOut": 0.2, "min": 1, "max": 40, "vca": "vca:/Music",
//                "params": {"speed": {"pitch": [[0, 0.5], [1, 2]]}}}]}
// Of several files each start plays another one. "min" and "max" are the distances between which a 3D event gets
// quieter. A parameter that was set changes "pitch" or "volume" along its points. All but "path" may be left out. A
// snapshot turns volumes down, or up, while it plays.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/math.h"

namespace platform {
class Sound;
}

namespace platform::studio {

enum class Result : int32_t {
  Ok = 0,
  InvalidHandle = 1,
  NotFound = 2,  // no such event, bus, VCA, snapshot or parameter
  BadFile = 3,   // damaged, or not there
  InvalidValue = 4,
  NotInitialized = 5,
  Unsupported = 6,
  NetworkSocket = 43,  // the port of a remote control is in use; none is ever opened
};
std::string_view toText(Result result);

enum class LoadingState : int32_t { Unloading = 0, Unloaded = 1, Loading = 2, Loaded = 3, Error = 4 };
enum class PlaybackState : int32_t { Playing = 0, Sustaining = 1, Stopped = 2, Starting = 3, Stopping = 4 };
enum class StopMode : int32_t { AllowFadeout = 0, Immediate = 1 };
enum class Property : int32_t { ChannelPriority = 0, MinimumDistance = 3, MaximumDistance = 4 };

struct Place {
  Vec3 position, velocity, forward{0, 0, 1}, up{0, 1, 0};
};

namespace detail {
struct System;
struct Bank;
struct Event;
struct Instance;
struct Volume;
}  // namespace detail

class EventInstance {
 public:
  bool valid() const;
  // Playing from here on; a running one begins anew.
  Result start() const;
  Result stop(StopMode mode) const;
  // After its natural end it is stopped, at 0 milliseconds.
  Result getPlaybackState(PlaybackState& state) const;
  Result getTimelinePosition(int& milliseconds) const;
  Result setTimelinePosition(int milliseconds) const;
  // The handle dies as soon as it is stopped.
  Result release() const;

  Result setPaused(bool paused) const;
  Result setPitch(float pitch) const;
  Result setParameterValue(std::string_view name, float value) const;
  Result setProperty(Property property, float value) const;  // below 0: as the event has it
  Result setReverbLevel(int index, float level) const;       // accepted, as are listener masks: there is one listener
  Result setListenerMask(uint32_t mask) const;
  Result set3DAttributes(const Place& place) const;

 private:
  friend class EventDescription;
  friend class LowLevelSystem;
  std::weak_ptr<detail::Instance> instance_;
};

class EventDescription {
 public:
  bool valid() const;
  Result getPath(std::string& path) const;
  Result is3D(bool& is3D) const;
  Result isOneshot(bool& endsByItself) const;
  Result createInstance(EventInstance& instance) const;
  Result releaseAllInstances() const;
  // Unpacks its files at once.
  Result loadSampleData() const;
  Result unloadSampleData() const;
  Result getSampleLoadingState(LoadingState& state) const;

 private:
  friend class System;
  friend class Bank;
  std::weak_ptr<detail::Event> event_;
};

class Bank {
 public:
  bool valid() const;
  Result getLoadingState(LoadingState& state) const;
  Result getEventList(std::vector<EventDescription>& events) const;
  // Both on any thread.
  Result loadSampleData() const;
  Result unloadSampleData() const;
  Result unload() const;  // its events fall silent

 private:
  friend class System;
  std::weak_ptr<detail::Bank> bank_;
};

// A group of events whose volume the player sets.
class Vca {
 public:
  bool valid() const;
  Result setVolume(float volume) const;
  Result getVolume(float& volume) const;

 private:
  friend class System;
  std::weak_ptr<detail::Volume> vca_;
};

class ChannelGroup {
 public:
  bool valid() const;
  Result setVolume(float volume) const;

 private:
  friend class Bus;
  friend class LowLevelSystem;
  std::weak_ptr<detail::Volume> bus_;
};

// Everything runs through "bus:/".
class Bus {
 public:
  bool valid() const;
  Result setPaused(bool paused) const;
  Result lockChannelGroup() const;
  Result unlockChannelGroup() const;
  Result getChannelGroup(ChannelGroup& group) const;

 private:
  friend class System;
  std::weak_ptr<detail::Volume> bus_;
};

// A sound of the program's own while it plays.
class Channel {
 public:
  bool isPlaying() const;
  Result stop() const { return instance_.stop(StopMode::Immediate); }

 private:
  friend class LowLevelSystem;
  EventInstance instance_;
};

// Settings of a sound card that does as it likes: they are accepted. For recording see recorder.h.
class LowLevelSystem {
 public:
  bool valid() const;
  Result setOutput(int type) const;
  Result setSoftwareChannels(int channels) const;
  Result setSoftwareFormat(int sampleRate, int speakerMode, int rawSpeakers) const;
  Result setAdvancedSettings(uint32_t randomSeed, uint16_t profilePort) const;
  Result mixerSuspend() const;
  Result mixerResume() const;

  // Once, as loud as the group is; it pauses with "bus:/".
  Result playSound(std::shared_ptr<const Sound> sound, const ChannelGroup& group, Channel& channel) const;

 private:
  friend class System;
  std::weak_ptr<detail::System> system_;
};

class System {
 public:
  // There is one; an older one ends.
  static Result create(System& system);
  bool valid() const { return !system_.expired(); }
  Result getLowLevelSystem(LowLevelSystem& system) const;
  // Without a sound card it runs silently, and answers Ok all the same.
  Result initialize(int maxChannels, uint32_t flags) const;
  Result release() const;

  // Once a frame: what was set is heard from here on.
  Result update() const;
  Result flushCommands() const { return update(); }
  Result flushSampleLoading() const;

  Result setNumListeners(int count) const;
  // Forward and up don't turn with the camera: the caller passes the same ones always.
  Result setListenerAttributes(int listener, const Place& place) const;

  // On any thread, while others use the system. No bytes at all make an empty bank.
  Result loadBankMemory(Bytes file, Bank& bank) const;
  Result loadBankFile(const std::string& path, Bank& bank) const;

  // By path, as spelled in the bank: "event:/..." or "snapshot:/...", "bus:/...", "vca:/...".
  Result getEvent(std::string_view path, EventDescription& event) const;
  Result getBus(std::string_view path, Bus& bus) const;
  Result getVCA(std::string_view path, Vca& vca) const;

 private:
  static void end();
  std::weak_ptr<detail::System> system_;
};

}  // namespace platform::studio
