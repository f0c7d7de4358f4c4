// Output: the sound card. A thread of its own keeps the channels supplied, so that sounds go on while the game is busy.
#pragma once

#include <AL/alc.h>

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/math.h"
#include "platform/io/thread.h"
#include "platform/media/sound.h"

namespace platform {

// The system's library would describe a missing sound card in a dozen lines. All here call it; the first time is on the
// main thread.
void silenceDriver();

// One sound on its way to the loudspeakers.
struct Channel {
  unsigned source = 0;
  std::shared_ptr<SampleReader> reader;
  bool loop = false, paused = false;
  bool leaving = false;  // nobody holds it any more: it plays out
  bool over = false;     // the reader is at its end
  struct Block {
    unsigned buffer;
    size_t frames = 0;
  };
  std::vector<Block> free, queued;
};

class Output {
 public:
  // nullptr, with a log line, when there is no sound card; without a word when the program runs headless.
  // While sound is recorded (sound_recording.h) that takes the card's place.
  static std::unique_ptr<Output> open();
  ~Output();

  struct Look {
    float gain = 1, pitch = 1;
    bool placed = false;      // else both channels go to their sides
    Vec3 direction{0, 0, 1};  // as seen by the listener
  };
  // nullptr when all are in use.
  Channel* begin(std::shared_ptr<SampleReader> reader, bool loop, const Look& look);
  void set(Channel& channel, const Look& look);
  void setPaused(Channel& channel, bool paused);
  // Both take the channel back.
  void cut(Channel& channel);
  void playOut(Channel& channel);

  void setLoop(Channel& channel, bool loop);
  // How much was read but not heard yet; none when it has run dry.
  std::optional<double> secondsAhead(const Channel& channel);
  void setSuspended(bool suspended);
  bool lost() const;  // the card was pulled out, or the sound server has ended

 private:
  Output(ALCdevice* device, ALCcontext* context);
  void supplyAll();
  void supply(Channel& channel);
  size_t fillBlock(Channel& channel);
  void release(Channel& channel);

  ALCdevice* device_;
  ALCcontext* context_;
  bool suspended_ = false;
  std::mutex mutex_;
  std::vector<std::unique_ptr<Channel>> channels_;
  std::vector<int16_t> block_;
  Thread thread_;
};

// Records one channel while it exists.
class Microphone {
 public:
  struct Device {
    std::string name;
    bool isDefault;  // the one that is opened
  };
  static std::vector<Device> devices();               // any thread
  static std::unique_ptr<Microphone> open(int rate);  // nullptr when there is none
  ~Microphone();
  void read(std::vector<int16_t>& samples);  // appends what is new

 private:
  explicit Microphone(ALCdevice* device) : device_(device) {}
  ALCdevice* device_;
};

}  // namespace platform
