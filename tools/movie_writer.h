// MovieWriter: makes movie files from pictures and samples, for tests and for programs that make assets.
//
//   MovieWriter movie("logo.webm", 640, 360, 25);
//   for (...) { movie.addPicture(picture); movie.addSound(samples); }    // in turn; both may end early
//   movie.finish();
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <deque>
#include <span>
#include <string>
#include <utility>

#include "platform/base/error.h"
#include "platform/base/image.h"

// Encodes RGBA pictures and 16-bit mono samples with FFmpeg and weaves both streams into one file.
// The constructor opens the encoders, then the file, then writes its header. addPicture and
// addSound wrap their input in frames, which write sends to a track's encoder, passing on whatever
// packets come out. Each track counts its own time, so the callers give no times. finish has to
// come last: it empties the encoders and closes the file's structure, while the destructor only
// frees what is held.
class MovieWriter {
 public:
  static constexpr int soundRate = 48000;

  // .mp4 or .webm. `quality` is what a second may take, in bits.
  MovieWriter(const std::string& path, int width, int height, int perSecond, bool withSound = true,
              int64_t quality = 1'500'000)
      : width_(width), height_(height), path_(path) {
    av_log_set_level(AV_LOG_QUIET);
    check(avformat_alloc_output_context2(&file_, nullptr, nullptr, path.c_str()));
    const bool webm = path.ends_with(".webm");
    pictures_.begin(*this, webm ? "libvpx-vp9" : "mpeg4", [&](AVCodecContext& c) {
      c.width = width;
      c.height = height;
      c.pix_fmt = AV_PIX_FMT_YUV420P;
      c.time_base = {1, perSecond};
      c.framerate = {perSecond, 1};
      c.bit_rate = quality;
      c.gop_size = perSecond;
      // Options of libvpx. Their results are ignored, so an encoder that doesn't know them goes on
      // without them.
      av_opt_set(c.priv_data, "deadline", "good", 0);
      av_opt_set(c.priv_data, "cpu-used", "4", 0);
    });
    if (withSound)
      sounds_.begin(*this, webm ? "libopus" : "aac", [&](AVCodecContext& c) {
        c.sample_rate = soundRate;
        // addSound fills its frames by this choice. With one channel, planar and packed samples
        // lie in memory alike.
        c.sample_fmt = webm ? AV_SAMPLE_FMT_S16 : AV_SAMPLE_FMT_FLTP;
        av_channel_layout_default(&c.ch_layout, 1);
        c.time_base = {1, soundRate};
        c.bit_rate = 96'000;
      });
    // The header describes the streams, so both tracks must have begun before it is written.
    check(avio_open(&file_->pb, path.c_str(), AVIO_FLAG_WRITE));
    check(avformat_write_header(file_, nullptr));
    scaler_ = sws_getContext(width, height, AV_PIX_FMT_RGBA, width, height, AV_PIX_FMT_YUV420P, SWS_BILINEAR, nullptr,
                             nullptr, nullptr);
  }
  ~MovieWriter() {
    avcodec_free_context(&pictures_.encoder);
    avcodec_free_context(&sounds_.encoder);
    sws_freeContext(scaler_);
    if (file_ && file_->pb) avio_closep(&file_->pb);
    avformat_free_context(file_);
  }
  MovieWriter(const MovieWriter&) = delete;

  void addPicture(const platform::Picture& picture) {
    AVFrame* frame = av_frame_alloc();
    frame->format = AV_PIX_FMT_YUV420P;
    frame->width = width_;
    frame->height = height_;
    av_frame_get_buffer(frame, 0);
    // Pictures begin with the bottom row.
    const uint8_t* rows[] = {picture.pixels.data() + size_t(height_ - 1) * size_t(width_) * 4};
    // Starts at the last row in memory, which is the top one, and steps backwards. At 640 x 360
    // that is byte 359 * 2560 = 919040, with a step of -2560.
    const int step[] = {-width_ * 4};
    sws_scale(scaler_, rows, step, 0, height_, frame->data, frame->linesize);
    frame->pts = pictures_.next++;
    write(pictures_, frame);
    av_frame_free(&frame);
  }

  // One channel.
  void addSound(std::span<const int16_t> samples) {
    waiting_.insert(waiting_.end(), samples.begin(), samples.end());
    // The encoder sets this size when it opens and wants frames of just that many samples; a
    // smaller rest waits for the next call. A movie without sound has no encoder to ask.
    const auto size = size_t(sounds_.encoder->frame_size);
    for (; waiting_.size() >= size; waiting_.erase(waiting_.begin(), waiting_.begin() + ptrdiff_t(size))) {
      AVFrame* frame = av_frame_alloc();
      frame->format = sounds_.encoder->sample_fmt;
      frame->nb_samples = int(size);
      frame->sample_rate = soundRate;
      av_channel_layout_default(&frame->ch_layout, 1);
      av_frame_get_buffer(frame, 0);
      for (size_t i = 0; i < size; ++i)
        if (frame->format == AV_SAMPLE_FMT_S16)
          reinterpret_cast<int16_t*>(frame->data[0])[i] = waiting_[i];
        else
          reinterpret_cast<float*>(frame->data[0])[i] = float(waiting_[i]) / 32768;
      // The frame gets the count before it, and the track moves on: with 1024 samples a frame the
      // times are 0, 1024, 2048.
      frame->pts = std::exchange(sounds_.next, sounds_.next + int64_t(size));
      write(sounds_, frame);
      av_frame_free(&frame);
    }
  }

  void finish() {
    write(pictures_, nullptr);
    if (sounds_.encoder) write(sounds_, nullptr);
    check(av_write_trailer(file_));
  }

 private:
  struct Track {
    AVCodecContext* encoder = nullptr;
    AVStream* stream = nullptr;
    int64_t next = 0;
    template <class SetUp>
    void begin(MovieWriter& to, const char* codecName, const SetUp& setUp) {
      const AVCodec* codec = avcodec_find_encoder_by_name(codecName);
      if (!codec) throw platform::Error(std::string("this machine can't make movies: no ") + codecName);
      encoder = avcodec_alloc_context3(codec);
      setUp(*encoder);
      // Such containers keep the codec's parameters in their header, so the encoder has to know
      // before it opens.
      if (to.file_->oformat->flags & AVFMT_GLOBALHEADER) encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
      to.check(avcodec_open2(encoder, codec, nullptr));
      stream = avformat_new_stream(to.file_, nullptr);
      stream->time_base = encoder->time_base;
      to.check(avcodec_parameters_from_context(stream->codecpar, encoder));
    }
  };

  void write(Track& track, const AVFrame* frame) {
    // A null frame tells the encoder to give out all that it still holds.
    check(avcodec_send_frame(track.encoder, frame));
    AVPacket* packet = av_packet_alloc();
    // One frame may yield no packet or several. A negative result here is the usual end of the
    // loop: the encoder wants more input, or is empty.
    while (avcodec_receive_packet(track.encoder, packet) >= 0) {
      packet->stream_index = track.stream->index;
      // The muxer may have chosen another time base when the header was written. With
      // milliseconds, picture 3 at 25 a second goes from 3 to 120.
      av_packet_rescale_ts(packet, track.encoder->time_base, track.stream->time_base);
      check(av_interleaved_write_frame(file_, packet));
    }
    av_packet_free(&packet);
  }
  // FFmpeg reports errors as negative numbers; zero and above pass.
  void check(int result) const {
    char text[AV_ERROR_MAX_STRING_SIZE] = {};
    if (result < 0) throw platform::IoError(path_ + ": " + (av_strerror(result, text, sizeof text), text));
  }

  int width_, height_;
  std::string path_;
  AVFormatContext* file_ = nullptr;
  Track pictures_, sounds_;
  SwsContext* scaler_ = nullptr;
  std::deque<int16_t> waiting_;
};
