#pragma once

#include <memory>
#include <string>

#include "platform/video/Ffmpeg.h"

// The pictures or the sound of an MP4 file, decoded frame after frame. Any one thread may use it.
class FilmTrack {
 public:
  // None for a file that is missing, no MP4, or without such a track, and where FFmpeg is not installed.
  static std::shared_ptr<FilmTrack> open(const std::string& path, AVMediaType kind);

  double lengthMs() const;
  int soundRate() const { return _decoder->sample_rate; }
  // Good until the next call. None at the end of the track, or where it is broken.
  const AVFrame* nextFrame();
  void seek(double ms);  // the next frame begins there, or some before
  double startMs(const AVFrame& frame) const;
  bool isBroken() const { return _isBroken; }

 private:
  void feedDecoder();

  ffmpeg::Owned<AVFormatContext> _file;
  const AVStream* _stream = nullptr;
  ffmpeg::Owned<AVCodecContext> _decoder;
  ffmpeg::Owned<AVPacket> _packet{ffmpeg::calls().av_packet_alloc()};
  ffmpeg::Owned<AVFrame> _frame{ffmpeg::calls().av_frame_alloc()};
  bool _isBroken = false;
};
