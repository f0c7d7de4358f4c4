// The sound studio: plays events by their paths. They come in banks, which sound designers make.
//
//   Studio studio;
//   const auto bank = std::make_shared<const Bank>(readFile("ui.bank"));   // on any thread
//   studio.add(bank);
//   studio.play("event:/ui/click");
//   studio.volume("vca:/Music")->set(0.5f);
//   studio.update();                                                       // each frame
//
// A bank is a ZIP archive of sound files with a bank.json:
//   {"buses": ["bus:/", "bus:/Record"], "vcas": ["vca:/Music"],
//    "snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/Music": 0.3}}],
//    "events": [{"path": "event:/ui/click", "files": ["click.ogg"], "3d": false, "loop": false, "volume": 1,
//                "fadeOut": 0.2, "min": 1, "max": 40, "vca": "vca:/Music",
//                "params": {"speed": {"pitch": [[0, 0.5], [1, 2]]}}}]}
// Of several files each start plays another one. "min" and "max" are the distances between which a 3D event gets
// quieter, for those who start it without any; the game's sources have their own, 1 and 500. A parameter that was set
// changes "pitch" or "volume" along its points. All but "path" may be left out. A snapshot turns volumes down, or up,
// while it plays.
#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/math.h"

namespace platform {

class Sound;
class Voice;
struct StudioEvent;

class Bank {
 public:
  // Throws BadData. No bytes at all make an empty one.
  explicit Bank(Bytes file);
  // Unpacks all its sounds, on any thread; else that happens when they are first played. False when one is damaged,
  // which is logged: it is silent.
  bool unpack() const;
  // The paths of its events and snapshots.
  std::vector<std::string> events() const;

 private:
  friend class Studio;
  std::vector<std::string> volumes_;
  std::vector<std::shared_ptr<const StudioEvent>> events_;
};

// A bus or a VCA: sounds whose volume is set together.
class Volume {
 public:
  void set(float volume) { own_ = std::max(0.0f, volume); }
  float now() const { return own_ * bySnapshots_; }

 private:
  friend class Studio;
  float own_ = 1, bySnapshots_ = 1;
};

struct PlaySettings {
  bool paused = false;
  float pitch = 1;
  int priority = 128;                        // see VoiceSettings
  std::optional<Vec3> position;              // of a 3D event; without one it is heard the same everywhere
  float minDistance = -1, maxDistance = -1;  // below 0: as the event has them
  std::map<std::string, float> parameters;   // those that the event lacks do nothing
};

// An event that plays. Whoever lets go of it lets it play out; one that would go on for ever fades out.
class Playing {
 public:
  PlaySettings settings;  // may change at any time; heard from the studio's next update on

  bool over() const;
  double time() const;  // in seconds; 0 once it is over
  void setTime(double seconds);
  void stop();
  void fadeOut();  // as its event has it: perhaps at once

  Playing(std::shared_ptr<const StudioEvent> event, PlaySettings how, const Volume& master);  // the studio's
  ~Playing();

 private:
  friend class Studio;
  void update();
  float fadeLeft() const;

  const std::shared_ptr<const StudioEvent> event_;
  std::vector<const Volume*> volumes_;
  std::vector<std::pair<Volume*, float>> sets_;  // a snapshot's
  std::unique_ptr<Voice> voice_;                 // none for a snapshot
  bool on_ = true, resting_ = false;             // the latter: the voice was told to pause
  double fadeBegan_ = -1;
};

// There may be several, each with its own volumes. Main thread.
class Studio {
 public:
  Studio();
  ~Studio();  // all falls silent

  // Its events can be played as long as somebody holds it. Of events with one path the latest bank's counts.
  void add(const std::shared_ptr<const Bank>& bank);
  bool has(std::string_view event) const { return find(event) != nullptr; }
  // None when no bank has it. A snapshot lasts until it is stopped or nobody holds it.
  std::shared_ptr<Playing> play(std::string_view event, const PlaySettings& how = {});
  // A sound of the program's own.
  std::shared_ptr<Playing> play(std::shared_ptr<const Sound> sound, const Volume& through);
  // By its path; everything runs through "bus:/". None when no bank has named it.
  Volume* volume(std::string_view path);
  void update();

 private:
  std::shared_ptr<const StudioEvent> find(std::string_view path) const;
  std::shared_ptr<Playing> begin(std::shared_ptr<const StudioEvent> event, const PlaySettings& how,
                                 const Volume* through);
  void applySnapshots();

  std::vector<std::weak_ptr<const Bank>> banks_;
  std::map<std::string, Volume, std::less<>> volumes_;
  std::vector<std::shared_ptr<Playing>> playing_;
};

}  // namespace platform
