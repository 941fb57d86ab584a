#include "platform/video/FilmSound.h"

#include <algorithm>
#include <cmath>

#include "platform/video/FilmTrack.h"

namespace {

class FilmSound : public SoundReader {
 public:
  explicit FilmSound(std::shared_ptr<FilmTrack> track)
      : SoundReader(track->soundRate(), std::llround(track->lengthMs() / 1000 * track->soundRate())),
        _track(std::move(track)) {}

  int read(std::span<float> stereo) override {
    std::size_t filled = 0;
    while (filled < stereo.size() && (!_decoded.empty() || decodeNext())) {
      const std::size_t count = std::min(stereo.size() - filled, _decoded.size());
      std::copy_n(_decoded.begin(), count, stereo.begin() + static_cast<std::ptrdiff_t>(filled));
      _decoded = _decoded.subspan(count);
      filled += count;
    }
    return static_cast<int>(filled / 2);
  }

  void seek(std::int64_t frame) override {
    _track->seek(1000.0 * static_cast<double>(frame) / rate);
    _decoded = {};
    while (decodeNext()) {
      const std::int64_t early = frame - std::llround(_startMs / 1000 * rate);
      const auto length = static_cast<std::int64_t>(_decoded.size() / 2);
      _decoded = _decoded.subspan(static_cast<std::size_t>(2 * std::clamp<std::int64_t>(early, 0, length)));
      if (!_decoded.empty()) return;
    }
  }
  void rewind() override { seek(0); }

 private:
  bool decodeNext() {
    const AVFrame* const frame = _track->nextFrame();
    if (!frame) return false;
    _startMs = _track->startMs(*frame);
    _stereo.reset(ffmpeg::calls().av_frame_alloc());
    ffmpeg::calls().av_channel_layout_default(&_stereo->ch_layout, 2);
    _stereo->format = AV_SAMPLE_FMT_FLT;
    _stereo->sample_rate = rate;
    if (ffmpeg::calls().swr_convert_frame(_converter.get(), _stereo.get(), frame) < 0) return false;
    _decoded = {reinterpret_cast<const float*>(_stereo->data[0]),
                2 * static_cast<std::size_t>(_stereo->nb_samples)};
    return true;
  }

  std::shared_ptr<FilmTrack> _track;
  ffmpeg::Owned<SwrContext> _converter{ffmpeg::calls().swr_alloc()};
  ffmpeg::Owned<AVFrame> _stereo;
  std::span<const float> _decoded;  // of `_stereo`, what is left to be read
  double _startMs = 0;
};

}  // namespace

std::unique_ptr<SoundReader> openFilmSound(const std::string& path) {
  auto track = FilmTrack::open(path, AVMEDIA_TYPE_AUDIO);
  const bool usable = track && track->soundRate() > 0 && track->lengthMs() > 0;
  return usable ? std::make_unique<FilmSound>(std::move(track)) : nullptr;
}
