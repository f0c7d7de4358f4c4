/*
 * Demuxes and decodes a movie with FFmpeg and hands out RGBA pictures and interleaved 16-bit
 * sound. Bytes come from memory, a file or the web through a Source, which libavformat reads by
 * way of State::read and State::seek. The packets of both tracks arrive mixed, so fetch sorts them
 * into two queues and decode feeds a decoder from its own. The tracks share one frame, which
 * timeOf and convert must use before the next decode. What a Source throws can't pass through the
 * C library: it is kept in `fault` and thrown again by check.
 */
#include "platform/media/video_reader.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cstring>
#include <deque>
#include <exception>
#include <utility>

#include "platform/base/error.h"
#include "platform/io/file.h"
#include "platform/io/http.h"
#include "platform/io/url.h"

namespace platform {

namespace {

constexpr int bufferSize = 32 << 10;
constexpr size_t mostWaiting = size_t(8) << 20;  // packed bytes of one kind that are kept to get at the other

template <auto Free>
struct Freer {
  template <class T>
  void operator()(T* t) const {
    // FFmpeg's free functions take the address of a pointer and set it to null; unique_ptr passes
    // the pointer itself, so the address of this parameter serves.
    Free(&t);
  }
};
template <class T, auto Free>
using Owned = std::unique_ptr<T, Freer<Free>>;
using Packet = Owned<AVPacket, &av_packet_free>;

// --- Where the bytes come from

class Source {
 public:
  virtual ~Source() = default;
  virtual size_t read(uint8_t* to, size_t size) = 0;  // 0 at the end
  virtual void seek(int64_t position) = 0;
  virtual int64_t size() const = 0;  // -1 when nobody knows
  // Kept by State::read and State::seek, not by the sources: MemorySource reads at it, and so
  // needs no seek of its own.
  int64_t position = 0;
};

class MemorySource : public Source {
 public:
  explicit MemorySource(std::shared_ptr<const Bytes> bytes) : bytes_(std::move(bytes)) {}
  size_t read(uint8_t* to, size_t size) override {
    // Past the end this leaves 0, which means the end: with 100 bytes, 32 wanted at 90 become 10,
    // and at 120 the inner min gives 100 and so 0.
    size = std::min(size, bytes_->size() - std::min(bytes_->size(), size_t(position)));
    if (size) std::memcpy(to, bytes_->data() + position, size);
    return size;
  }
  void seek(int64_t) override {}
  int64_t size() const override { return int64_t(bytes_->size()); }

 private:
  std::shared_ptr<const Bytes> bytes_;
};

class FileSource : public Source {
 public:
  explicit FileSource(const std::string& path) : file_(path, FileStream::Read) {}
  size_t read(uint8_t* to, size_t size) override { return file_.read(to, size); }
  void seek(int64_t to) override { file_.seek(to); }
  int64_t size() const override { return file_.size(); }

 private:
  FileStream file_;
};

class WebSource : public Source {
 public:
  explicit WebSource(std::string url) : url_(std::move(url)) {
    seek(0);
    size_ = stream_->length();
  }
  size_t read(uint8_t* to, size_t size) override { return stream_->read(to, size); }
  void seek(int64_t to) override {
    // Without a beginning the server may send the file in one piece and still answer later wishes for a part.
    stream_ = std::make_unique<HttpStream>(HttpRequest{.url = url_, .rangeBegin = to > 0 ? to : -1});
    stream_->open();
    // 206 is the answer with a part. With 200 the body would begin at byte 0 and be taken for the
    // bytes at `to`.
    if (to > 0 && stream_->status() != 206)
      throw IoError(withoutQuery(url_) + ": the server doesn't send parts of files");
  }
  int64_t size() const override { return size_; }

 private:
  std::string url_;
  std::unique_ptr<HttpStream> stream_;
  int64_t size_ = -1;
};

std::unique_ptr<Source> sourceOf(const std::string& pathOrUrl) {
  if (isWebAddress(pathOrUrl)) return std::make_unique<WebSource>(pathOrUrl);
  constexpr std::string_view file = "file://";
  return std::make_unique<FileSource>(pathOrUrl.starts_with(file) ? pathOrUrl.substr(file.size()) : pathOrUrl);
}

std::string errorText(int code) {
  char text[AV_ERROR_MAX_STRING_SIZE] = {};
  av_strerror(code, text, sizeof text);
  return text;
}

// --- One stream of pictures or sounds

struct Track {
  AVStream* stream = nullptr;
  Owned<AVCodecContext, &avcodec_free_context> decoder;
  std::deque<Packet> waiting;
  size_t waitingBytes = 0;
  bool flushed = false;  // the decoder knows that nothing more comes
};

void closeFormat(AVFormatContext** format) { avformat_close_input(format); }
// avio_context_free leaves the buffer alone, and FFmpeg may have replaced the one it was given, so
// the current one is freed through the context.
void freeIo(AVIOContext** io) {
  if (*io) av_freep(&(*io)->buffer);
  avio_context_free(io);
}

}  // namespace

struct VideoReader::State {
  using Answer = VideoReader::Answer;
  std::unique_ptr<Source> source;
  std::exception_ptr fault;  // what the source threw
  // The order of the fields matters: destroyed from the last to the first, the decoders go before
  // the format, the format before its io, and the io before the source it reads.
  Owned<AVIOContext, &freeIo> io;
  Owned<AVFormatContext, &closeFormat> format;
  Track pictures, sounds;
  bool atEnd = false;
  double beginning = 0;
  int width = 0, height = 0;  // of all pictures; one that differs is fitted
  int soundRate = 0, soundChannels = 0;
  struct Form {
    int rate, channels, format;
    bool operator==(const Form&) const = default;
  } soundForm = {};
  Owned<AVFrame, &av_frame_free> frame{av_frame_alloc()};
  // No Owned: sws_getCachedContext may free the old context itself and return another, so a second
  // owner would free it twice.
  SwsContext* scaler = nullptr;
  std::vector<uint8_t> wideRows;  // with room behind each
  Owned<SwrContext, &swr_free> resampler;

  explicit State(std::unique_ptr<Source> from) : source(std::move(from)) {
    av_log_set_level(AV_LOG_QUIET);
    io.reset(
        avio_alloc_context(static_cast<uint8_t*>(av_malloc(bufferSize)), bufferSize, 0, this, &read, nullptr, &seek));
    AVFormatContext* opening = avformat_alloc_context();
    opening->pb = io.get();
    // Others might lead to further files.
    av_free(opening->format_whitelist);
    opening->format_whitelist = av_strdup("mov,mp4,m4a,3gp,3g2,mj2,matroska,webm");
    const int opened = avformat_open_input(&opening, nullptr, nullptr, nullptr);  // frees it when it fails
    if (opened >= 0) format.reset(opening);
    check(opened);
    check(avformat_find_stream_info(format.get(), nullptr));

    open(pictures, AVMEDIA_TYPE_VIDEO);
    if (!pictures.decoder) throw BadData("it shows no pictures that can be read");
    width = pictures.decoder->width;
    height = pictures.decoder->height;
    if (width <= 0 || height <= 0 || width > kMaxPictureSide || height > kMaxPictureSide)
      throw BadData("its pictures have an impossible size");
    // Sound is optional: without a usable decoder the movie goes on silent, while missing pictures
    // end in BadData.
    open(sounds, AVMEDIA_TYPE_AUDIO);
    if (sounds.decoder) {
      soundRate = sounds.decoder->sample_rate;
      soundChannels = std::min(sounds.decoder->ch_layout.nb_channels, 2);
      if (soundRate < 1000 || soundRate > 384'000 || soundChannels < 1) sounds.decoder.reset();
    }
    if (format->start_time != AV_NOPTS_VALUE) beginning = double(format->start_time) / AV_TIME_BASE;
  }
  ~State() { sws_freeContext(scaler); }

  static int read(void* self, uint8_t* to, int size) {
    auto& s = *static_cast<State*>(self);
    try {
      const size_t got = s.source->read(to, size_t(size));
      s.source->position += int64_t(got);
      return got ? int(got) : AVERROR_EOF;
    } catch (const std::exception&) {
      s.fault = std::current_exception();
      return AVERROR(EIO);
    }
  }
  static int64_t seek(void* self, int64_t offset, int whence) {
    auto& s = *static_cast<State*>(self);
    const int64_t size = s.source->size();
    if (whence & AVSEEK_SIZE) return size >= 0 ? size : AVERROR(ENOSYS);
    // From SEEK_END an unknown size gives -1 and is refused below. At position 1000, SEEK_CUR with
    // -200 leads to 800.
    const int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? s.source->position : size;
    if (from < 0 || from + offset < 0) return AVERROR(EINVAL);
    try {
      // Seeking to where it already stands is skipped: a WebSource would send a new request for
      // it. The position changes after the source has moved, so a seek that throws leaves it.
      if (from + offset != s.source->position) s.source->seek(from + offset);
      return s.source->position = from + offset;
    } catch (const std::exception&) {
      s.fault = std::current_exception();
      return AVERROR(EIO);
    }
  }

  void check(int result) {
    // The fault goes first: FFmpeg is told just of an I/O error and may even report success, while
    // the source's exception says more. The exchange clears it, so that it is thrown once.
    if (fault) std::rethrow_exception(std::exchange(fault, nullptr));
    if (result < 0) throw BadData("it is no movie that can be played: " + errorText(result));
  }

  // Without a stream of this type, or a decoder that opens for it, track.decoder stays null, which
  // the other methods take as a track that isn't there.
  void open(Track& track, AVMediaType type) {
    const AVCodec* codec = nullptr;
    const int index = av_find_best_stream(format.get(), type, -1, -1, &codec, 0);
    if (index < 0 || !codec) return;
    track.stream = format->streams[index];
    track.decoder.reset(avcodec_alloc_context3(codec));
    track.decoder->thread_count = type == AVMEDIA_TYPE_VIDEO ? 2 : 1;
    if (avcodec_parameters_to_context(track.decoder.get(), track.stream->codecpar) < 0 ||
        avcodec_open2(track.decoder.get(), codec, nullptr) < 0)
      track.decoder.reset();
  }

  // Reads on until there is a packet for this track; what belongs to the other one waits.
  Answer fetch(Track& track) {
    const Track& other = &track == &sounds ? pictures : sounds;
    while (track.waiting.empty()) {
      if (atEnd) return Answer::End;
      // The two tracks can't both answer Later: it needs packets waiting for the other one, and
      // that one is then served from its queue. So the caller must read the other kind before this
      // one can go on.
      if (other.waitingBytes > mostWaiting) return Answer::Later;
      Packet packet(av_packet_alloc());
      const int result = av_read_frame(format.get(), packet.get());
      // A source that failed is no end of the file, so it throws here rather than setting atEnd.
      if (fault) check(result);
      atEnd = result < 0;  // also where a file was cut off
      if (atEnd) continue;
      for (Track* t : {&pictures, &sounds})
        if (t->decoder && packet->stream_index == t->stream->index) {
          t->waitingBytes += size_t(packet->size);
          t->waiting.push_back(std::move(packet));
          break;
        }
    }
    return Answer::Here;
  }

  // The next picture or piece of sound, in `frame`.
  Answer decode(Track& track) {
    if (!track.decoder) return Answer::End;
    for (;;) {
      // Asked before a packet is sent: one packet may give several frames or none, and a decoder
      // with frames to give may refuse more.
      const int result = avcodec_receive_frame(track.decoder.get(), frame.get());
      if (result >= 0) return Answer::Here;
      if (result == AVERROR_EOF || track.flushed) return Answer::End;
      const Answer next = fetch(track);
      if (next == Answer::Later) return next;
      Packet packet;
      if (next == Answer::Here) {
        packet = std::move(track.waiting.front());
        track.waiting.pop_front();
        track.waitingBytes -= size_t(packet->size);
      } else {
        // `packet` stays null, which tells the decoder to give out the frames it still holds.
        track.flushed = true;
      }
      avcodec_send_packet(track.decoder.get(), packet.get());  // a damaged one is left out
    }
  }

  double timeOf(const Track& track) const {
    const int64_t stamp = frame->best_effort_timestamp;
    // A stamp of 3000 at a time base of 1/1000 is 3 seconds; less a beginning of 0.08 that is
    // 2.92.
    return stamp == AV_NOPTS_VALUE ? -1 : double(stamp) * av_q2d(track.stream->time_base) - beginning;
  }

  void convert(Picture& picture) {
    // Reused while size and pixel format stay the same. The target is the size found at opening,
    // so a differing picture is stretched to it.
    scaler = sws_getCachedContext(scaler, frame->width, frame->height, AVPixelFormat(frame->format), width, height,
                                  AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!scaler) throw BadData("its pictures have an unknown form");
    // Movies that don't name their colours are meant by their size.
    const bool large = height >= 720 || width >= 1280;
    const int space = frame->colorspace != AVCOL_SPC_UNSPECIFIED ? int(frame->colorspace)
                      : large                                    ? SWS_CS_ITU709
                                                                 : SWS_CS_ITU601;
    // Set for each picture, since colour space and range belong to the frame. The last three
    // values leave brightness, contrast and saturation as they are.
    sws_setColorspaceDetails(scaler, sws_getCoefficients(space), frame->color_range == AVCOL_RANGE_JPEG,
                             sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, 1 << 16, 1 << 16);
    picture.width = width;
    picture.height = height;
    // The scaler writes groups of pixels, also beyond the end of a row. The bottom row comes first.
    const size_t row = size_t(width) * 4, wide = (row + 127) / 128 * 128;
    wideRows.resize(wide * size_t(height));
    // Starts at the last row and steps back: of 480 rows the picture's top goes to row 479, its
    // bottom to row 0.
    uint8_t* const rows[4] = {wideRows.data() + size_t(height - 1) * wide};
    const int step[4] = {-int(wide)};
    sws_scale(scaler, frame->data, frame->linesize, 0, frame->height, rows, step);
    picture.pixels.resize(row * size_t(height));
    for (size_t y = 0; y < size_t(height); ++y)
      std::memcpy(picture.pixels.data() + y * row, wideRows.data() + y * wide, row);
  }

  void convert(std::vector<int16_t>& samples) {
    const int channels = soundChannels;
    // Each piece says how it is stored.
    const Form form{frame->sample_rate, frame->ch_layout.nb_channels, frame->format};
    if (!resampler || form != soundForm) {
      soundForm = form;
      AVChannelLayout wanted;
      av_channel_layout_default(&wanted, channels);
      SwrContext* made = nullptr;
      swr_alloc_set_opts2(&made, &wanted, AV_SAMPLE_FMT_S16, soundRate, &frame->ch_layout,
                          AVSampleFormat(frame->format), frame->sample_rate, 0, nullptr);
      resampler.reset(made);
      if (!made || swr_init(made) < 0) throw BadData("its sound has an unknown form");
    }
    // An upper bound with room for samples held back from earlier pieces; after the conversion the
    // vector shrinks to what came.
    samples.resize(size_t(swr_get_out_samples(resampler.get(), frame->nb_samples)) * size_t(channels));
    auto* to = reinterpret_cast<uint8_t*>(samples.data());
    const int got = swr_convert(resampler.get(), &to, int(samples.size()) / channels,
                                const_cast<const uint8_t**>(frame->extended_data), frame->nb_samples);
    samples.resize(size_t(std::max(got, 0)) * size_t(channels));
  }
};

VideoReader::VideoReader(std::shared_ptr<const Bytes> file)
    : state_(std::make_unique<State>(std::make_unique<MemorySource>(std::move(file)))) {}
VideoReader::VideoReader(const std::string& pathOrUrl) : state_(std::make_unique<State>(sourceOf(pathOrUrl))) {}
VideoReader::~VideoReader() = default;

int VideoReader::width() const { return state_->width; }
int VideoReader::height() const { return state_->height; }
// An unknown duration is the lowest 64-bit number and becomes 0.
double VideoReader::seconds() const { return std::max(0.0, double(state_->format->duration) / AV_TIME_BASE); }
// Asks for the decoder, because soundChannels is set even when the sound was refused.
int VideoReader::channels() const { return state_->sounds.decoder ? state_->soundChannels : 0; }
int VideoReader::sampleRate() const { return state_->soundRate; }

VideoReader::Answer VideoReader::readPicture(Picture& picture, double& time) {
  const Answer answer = state_->decode(state_->pictures);
  if (answer == Answer::Here) {
    time = state_->timeOf(state_->pictures);
    state_->convert(picture);
  }
  return answer;
}

VideoReader::Answer VideoReader::readSamples(std::vector<int16_t>& samples, double& time) {
  const Answer answer = state_->decode(state_->sounds);
  if (answer == Answer::Here) {
    time = state_->timeOf(state_->sounds);
    state_->convert(samples);
  }
  return answer;
}

void VideoReader::rewind() {
  State& s = *state_;
  // With stream -1 the target counts in AV_TIME_BASE units, as start_time does. BACKWARD allows a
  // key frame at or before it. A failure throws before the tracks are touched.
  s.check(av_seek_frame(s.format.get(), -1, s.format->start_time != AV_NOPTS_VALUE ? s.format->start_time : 0,
                        AVSEEK_FLAG_BACKWARD));
  for (Track* track : {&s.pictures, &s.sounds}) {
    // Drops frames from the old place and lets a decoder that was drained take packets again.
    if (track->decoder) avcodec_flush_buffers(track->decoder.get());
    track->waiting.clear();
    track->waitingBytes = 0;
    track->flushed = false;
  }
  s.atEnd = false;
}

}  // namespace platform
