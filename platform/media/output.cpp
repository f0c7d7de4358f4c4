/*
 * Plays sounds through OpenAL by keeping a short queue of filled buffers on a fixed set of
 * sources. The output's own thread, or the recording's callback while sound is recorded, calls
 * supplyAll, which takes played buffers back from a busy channel, refills them from its reader and
 * queues them again. That loop and the calls that begin, pause or end a sound share the channels
 * and one scratch block under mutex_; supply and fillBlock rely on their caller to hold it. The
 * microphone at the end is independent of this and captures from a device of its own.
 */
#include "platform/media/output.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include <algorithm>
#include <cstdlib>

#include "platform/app/paths.h"
#include "platform/app/window.h"
#include "platform/base/log.h"
#include "platform/media/sound_recording.h"

namespace platform {

namespace {

// The first number is an upper limit: the constructor stops earlier when the driver gives no more
// sources.
constexpr int mostChannels = 64, buffersEach = 4;
constexpr int blocksPerSecond = 20;  // so a channel is 0.2 s ahead
// In seconds. A block lasts 0.05 s at pitch 1, so a turn that comes late still finds sound in the
// queue.
constexpr double supplyEvery = 0.02;

// Has the signature that ALSA wants for its error handler, and drops what it is told.
void ignoreFault(const char*, int, const char*, int, const char*, ...) {}

// The cast checks nothing, so Function must match the real signature of the named function.
template <class Function>
Function driverFunction(const char* name) {
  return reinterpret_cast<Function>(alcGetProcAddress(nullptr, name));
}

}  // namespace

// Has to come before the first call into OpenAL, which reads these variables when it loads its
// settings.
void silenceDriver() {
  static bool silent = false;
  if (std::exchange(silent, true)) return;
  // The last 0 leaves a value alone that the environment already has.
  setenv("ALSOFT_LOGLEVEL", "0", 0);
  setenv("ALSOFT_CONF", (ownFolder("sound") + "/driver.conf").c_str(), 0);
  // Loaded by name while the program runs, so ALSA need not be installed. The handle stays open,
  // which keeps the library and the handler set in it loaded.
  if (void* driver = dlopen("libasound.so.2", RTLD_LAZY)) {
    using Handler = void (*)(const char*, int, const char*, int, const char*, ...);
    if (const auto set = reinterpret_cast<int (*)(Handler)>(dlsym(driver, "snd_lib_error_set_handler")))
      set(&ignoreFault);
  }
}

// A recording opens a loopback device, which has no card behind it and mixes when samples are
// asked of it. That is why it works headless, too.
std::unique_ptr<Output> Output::open() {
  const bool recorded = soundRecording::running();
  if (headless() && !recorded) return nullptr;
  silenceDriver();
  // The loopback device must deliver what the recording stores: pairs of 16-bit samples at its
  // rate. The 0 ends the list. A real card gets no such list and keeps its own form.
  const ALCint form[] = {ALC_FORMAT_CHANNELS_SOFT,
                         ALC_STEREO_SOFT,
                         ALC_FORMAT_TYPE_SOFT,
                         ALC_SHORT_SOFT,
                         ALC_FREQUENCY,
                         soundRecording::rate,
                         0};
  ALCdevice* device = recorded ? driverFunction<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr)
                               : alcOpenDevice(nullptr);
  ALCcontext* context = device ? alcCreateContext(device, recorded ? form : nullptr) : nullptr;
  // What was made before the failing step is undone here, the context before its device.
  if (!context || !alcMakeContextCurrent(context)) {
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    static bool told = false;
    if (!std::exchange(told, true)) logWarning("There is no sound card: the game plays without sound.");
    return nullptr;
  }
  return std::unique_ptr<Output>(new Output(device, context));
}

// The al calls name no context, so the right one must be current already; open sees to that. The
// channels are made first, then the one who keeps them supplied is chosen.
Output::Output(ALCdevice* device, ALCcontext* context) : device_(device), context_(context) {
  // The mixer works out the distances itself.
  alDistanceModel(AL_NONE);
  for (int i = 0; i < mostChannels; ++i) {
    auto channel = std::make_unique<Channel>();
    alGenSources(1, &channel->source);
    if (alGetError() != AL_NO_ERROR) break;
    // Positions count from the listener, so set can pass on the direction as the listener sees it.
    alSourcei(channel->source, AL_SOURCE_RELATIVE, AL_TRUE);
    // From here on a buffer is either in free or in queued, which lets release and the destructor
    // find them all.
    channel->free.resize(buffersEach);
    for (Channel::Block& block : channel->free) alGenBuffers(1, &block.buffer);
    channels_.push_back(std::move(channel));
  }
  if (soundRecording::running()) {
    soundRecording::setSource([this](std::span<int16_t> samples) {
      // The samples then stay as catchUp made them, zeros, and the readers stay where they are.
      if (suspended_) return;
      supplyAll();
      // The driver counts frames, not samples: a stretch of 1764 samples is 882 stereo frames.
      driverFunction<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(device_, samples.data(),
                                                                     ALCsizei(samples.size() / 2));
    });
    return;
  }
  // Started last, because it goes through the channels, which must be complete by then.
  thread_ = Thread(
      "sound",
      [this] {
        while (sleepFor(supplyEvery)) supplyAll();
      },
      ThreadPriority::AboveNormal);
}

// The order matters. The thread and the callback go first, since both use the channels; then
// release takes the buffers off their source, because a queued buffer can't be deleted; the
// context goes before the device.
Output::~Output() {
  thread_ = {};
  soundRecording::setSource({});
  for (const auto& channel : channels_) {
    release(*channel);
    alDeleteSources(1, &channel->source);
    for (const Channel::Block& block : channel->free) alDeleteBuffers(1, &block.buffer);
  }
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context_);
  alcCloseDevice(device_);
}

// A channel is in use as long as it has a reader, so `reader` must not be null. The sound starts
// here and doesn't wait for the thread's next turn. After cut or playOut the channel may be given
// to another sound, so its pointer must not be used any more.
Channel* Output::begin(std::shared_ptr<SampleReader> reader, bool loop, const Look& look) {
  const std::lock_guard lock(mutex_);
  for (const auto& channel : channels_) {
    if (channel->reader) continue;
    channel->reader = std::move(reader);
    channel->loop = loop;
    set(*channel, look);
    supply(*channel);
    return channel.get();
  }
  return nullptr;
}

// Takes no lock: begin calls it while holding mutex_, which can't be locked twice.
void Output::set(Channel& channel, const Look& look) {
  const ALuint source = channel.source;
  // The driver holds a source at gain 1 unless this limit is raised.
  alSourcef(source, AL_MAX_GAIN, 4);
  alSourcef(source, AL_GAIN, std::clamp(look.gain, 0.0f, 4.0f));
  alSourcef(source, AL_PITCH, std::clamp(look.pitch, 0.01f, 8.0f));
  // Left to itself, the driver places mono sounds and sends stereo ones to their sides; AL_TRUE
  // makes it place stereo, too.
  alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, look.placed ? AL_TRUE : AL_AUTO_SOFT);
  // The driver's space is right-handed.
  alSource3f(source, AL_POSITION, look.direction.x, look.direction.y, -look.direction.z);
}

// Going on leads through supply, which refills the queue and also starts a source that had run
// dry.
void Output::setPaused(Channel& channel, bool paused) {
  const std::lock_guard lock(mutex_);
  if (channel.paused == paused) return;
  channel.paused = paused;
  paused ? alSourcePause(channel.source) : supply(channel);
}

void Output::cut(Channel& channel) {
  const std::lock_guard lock(mutex_);
  release(channel);
}

// Marks the channel and no more; supply releases it once the queue is empty. Without the loop the
// reader can come to its end.
void Output::playOut(Channel& channel) {
  const std::lock_guard lock(mutex_);
  channel.leaving = true;
  channel.loop = false;
}

// The source must be stopped first, as a playing one doesn't let go of its buffers. The flags are
// reset because begin sets just the reader and the loop.
void Output::release(Channel& channel) {
  alSourceStop(channel.source);
  alSourcei(channel.source, AL_BUFFER, 0);  // gives all buffers back
  channel.free.insert(channel.free.end(), channel.queued.begin(), channel.queued.end());
  channel.queued.clear();
  channel.reader = nullptr;
  channel.paused = channel.leaving = channel.over = false;
}

bool Output::lost() const {
  // Starts at 1, so a driver that gives no answer counts as connected.
  ALCint connected = 1;
  alcGetIntegerv(device_, ALC_CONNECTED, 1, &connected);
  return !connected;
}

void Output::supplyAll() {
  if (lost()) return;  // it would swallow streams at once
  const std::lock_guard lock(mutex_);
  for (const auto& channel : channels_)
    if (channel->reader && !channel->paused) supply(*channel);
}

// Takes played buffers back, fills the free ones, then makes sure that the source plays. Needs a
// channel with a reader.
void Output::supply(Channel& channel) {
  ALint played = 0, state = 0;
  alGetSourcei(channel.source, AL_BUFFERS_PROCESSED, &played);
  for (; played > 0; --played) {
    // The driver returns buffers in the order they were queued, so the front one is the one it
    // names.
    alSourceUnqueueBuffers(channel.source, 1, &channel.queued.front().buffer);
    channel.free.push_back(channel.queued.front());
    channel.queued.erase(channel.queued.begin());
  }

  SampleReader& reader = *channel.reader;
  while (!channel.over && !channel.free.empty()) {
    const size_t frames = fillBlock(channel);
    // Nothing more for now: the buffer stays in free for a later turn.
    if (!frames) break;
    Channel::Block block = channel.free.back();
    block.frames = frames;
    // The driver copies the data, so block_ can serve the next channel at once. A full stereo
    // block at 48000 Hz is 2400 frames, or 9600 bytes.
    alBufferData(block.buffer, reader.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, block_.data(),
                 ALsizei(frames * size_t(reader.channels) * sizeof(int16_t)), reader.rate);
    alSourceQueueBuffers(channel.source, 1, &block.buffer);
    channel.free.pop_back();
    channel.queued.push_back(block);
  }

  alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
  // A source that ran dry has stopped, and queueing new buffers doesn't start it again.
  if (!channel.queued.empty() && state != AL_PLAYING && !channel.paused) alSourcePlay(channel.source);
  // Comes last, since release drops the reader. A stream that is leaving ends here as soon as it
  // runs dry.
  if (channel.queued.empty() && channel.leaving) release(channel);
}

// Fills block_ with up to 1/20 s and returns the frames it got. A short loop may go round several
// times in one block: 1000 frames at 48000 Hz fill the 2400 wanted as 1000, 1000 and 400.
size_t Output::fillBlock(Channel& channel) {
  SampleReader& reader = *channel.reader;
  const auto width = size_t(reader.channels);
  const size_t wanted = size_t(reader.rate / blocksPerSecond);
  block_.resize(wanted * width);
  size_t frames = 0;
  // Remembers that nothing was read since the last rewind; without it an empty looping sound would
  // keep this going forever.
  for (bool rewound = false; frames < wanted;) {
    const size_t more = reader.read(block_.data() + frames * width, wanted - frames);
    frames += more;
    if (more) {
      rewound = false;
    } else {
      // A stream can't be rewound and may have more later. What is empty right from its beginning is over, too.
      const bool sound = reader.seek(0);
      // The reader is back at its beginning even if the sound doesn't loop, so setLoop has only to
      // clear `over` to make it go on from there.
      if (!sound || !channel.loop || rewound) {
        channel.over = sound;
        break;
      }
      rewound = true;
    }
  }
  return frames;
}

void Output::setLoop(Channel& channel, bool loop) {
  const std::lock_guard lock(mutex_);
  channel.loop = loop;
  if (loop) channel.over = false;  // all of it may be read already, but is still heard
}

std::optional<double> Output::secondsAhead(const Channel& channel) {
  const std::lock_guard lock(mutex_);
  ALint state = 0, offset = 0;
  alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
  if (state != AL_PLAYING) return std::nullopt;
  alGetSourcei(channel.source, AL_SAMPLE_OFFSET, &offset);
  size_t frames = 0;
  for (const Channel::Block& block : channel.queued) frames += block.frames;
  // The offset counts from the start of the oldest block still queued. Four blocks of 2400 frames
  // at 48000 Hz with offset 3000 leave 6600 frames, or 0.1375 s.
  return (double(frames) - offset) / channel.reader->rate;
}

// The flag is for the recording's callback; a real card is paused through the driver, if it knows
// how.
void Output::setSuspended(bool suspended) {
  suspended_ = suspended;
  const auto call = driverFunction<LPALCDEVICEPAUSESOFT>(suspended ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT");
  if (call) call(device_);
}

// --- Microphone

std::vector<Microphone::Device> Microphone::devices() {
  if (headless()) return {};
  silenceDriver();
  static std::mutex one;  // the driver's lists are its own
  const std::lock_guard lock(one);
  const char* usual = alcGetString(nullptr, ALC_CAPTURE_DEFAULT_DEVICE_SPECIFIER);
  const std::string usualName = usual ? usual : "";
  // The names lie in one run of characters, each closed by a zero: after a name of 3 letters the
  // next one begins 4 further on.
  std::vector<Device> all;
  // One name after the other, and an empty one at the end.
  for (const char* name = alcGetString(nullptr, ALC_CAPTURE_DEVICE_SPECIFIER); name && *name;
       name += all.back().name.size() + 1)
    all.push_back({name, name == usualName});
  // What the loudspeakers play is no microphone.
  std::erase_if(all, [](const Device& one) { return one.name.starts_with("Monitor of "); });
  // If the default device was such a monitor, none of the rest is marked as default.
  return all;
}

std::unique_ptr<Microphone> Microphone::open(int rate) {
  if (headless()) return nullptr;
  silenceDriver();
  // The last number is the room for waiting frames: one second's worth. Sound is lost if read
  // comes less often than that.
  ALCdevice* device = alcCaptureOpenDevice(nullptr, ALCuint(rate), AL_FORMAT_MONO16, rate);
  if (!device) return nullptr;
  alcCaptureStart(device);
  return std::unique_ptr<Microphone>(new Microphone(device));
}

Microphone::~Microphone() {
  alcCaptureStop(device_);
  alcCaptureCloseDevice(device_);
}

void Microphone::read(std::vector<int16_t>& samples) {
  ALCint frames = 0;
  alcGetIntegerv(device_, ALC_CAPTURE_SAMPLES, 1, &frames);
  if (frames <= 0) return;
  // Grows by just what is waiting, since asking the driver for more than it has is an error. With
  // one channel a frame is one sample.
  samples.resize(samples.size() + size_t(frames));
  alcCaptureSamples(device_, samples.data() + samples.size() - size_t(frames), frames);
}

}  // namespace platform
