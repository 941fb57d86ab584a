#include "platform/video/Film.h"

#include <algorithm>

#include "platform/display/Bitmap.h"
#include "platform/video/FilmTrack.h"

std::shared_ptr<Film> Film::open(const std::string& path, int width) {
  auto track = FilmTrack::open(path, AVMEDIA_TYPE_VIDEO);
  return track ? std::make_shared<Film>(std::move(track), width) : nullptr;
}

Film::Film(std::shared_ptr<FilmTrack> track, int width)
    : _track(std::move(track)), _width(std::min(width, Bitmap::MaxSize)), _lengthMs(_track->lengthMs()) {}

Film::~Film() {
  ffmpeg::calls().sws_freeContext(_scaler);
}

Film::Still Film::next(double earliestMs) {
  const AVFrame* frame = _track->nextFrame();
  while (frame && _track->startMs(*frame) < earliestMs) frame = _track->nextFrame();
  if (!frame) return {.isBroken = _track->isBroken()};

  const int height = std::clamp(_width * frame->height / frame->width, 1, Bitmap::MaxSize);
  _scaler = ffmpeg::calls().sws_getCachedContext(_scaler, frame->width, frame->height,
                                                 static_cast<AVPixelFormat>(frame->format), _width, height,
                                                 AV_PIX_FMT_RGB32, SWS_BILINEAR, nullptr, nullptr, nullptr);
  // The scaler writes whole vectors, also past the end of a row: it gets memory of its own kind.
  const ffmpeg::Owned<AVFrame> scaled(ffmpeg::calls().av_frame_alloc());
  if (!_scaler || ffmpeg::calls().sws_scale_frame(_scaler, scaled.get(), frame) < 0)
    return {.isBroken = true};
  const auto picture = std::make_shared<Bitmap>(_width, height, false);
  for (int y = 0; y < height; ++y) {
    const auto* row = reinterpret_cast<const std::uint32_t*>(scaled->data[0] + y * scaled->linesize[0]);
    std::copy_n(row, _width, picture->row(y));
  }
  return {picture, _track->startMs(*frame)};
}
