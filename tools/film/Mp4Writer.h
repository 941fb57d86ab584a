#pragma once

#include <span>
#include <string>

#include "platform/display/Bitmap.h"
#include "platform/video/Ffmpeg.h"

// Writes an MP4 file of H.264 pictures and AAC sound. Whatever fails throws std::runtime_error.
class Mp4Writer {
 public:
  static constexpr int SampleRate = 44100;

  Mp4Writer(const std::string& path, int width, int height, int framesPerSecond);

  void addPicture(const Bitmap& picture);
  void addSound(std::span<const float> stereo);  // all of it: left, right, left ...
  void finish();

 private:
  struct Stream {
    ffmpeg::Owned<AVCodecContext> encoder;
    AVStream* inFile = nullptr;
  };
  static Stream prepare(const char* encoderName);
  void open(Stream& stream, AVDictionary* options);
  void encode(Stream& stream, const AVFrame* frame);  // none: what the encoder still holds

  ffmpeg::Owned<AVFormatContext> _file;
  Stream _pictures, _sound;
  ffmpeg::Owned<SwsContext> _converter;
  int _pictureCount = 0;
};
