#include "platform/video/FilmTrack.h"

#include "platform/display/Bitmap.h"

std::shared_ptr<FilmTrack> FilmTrack::open(const std::string& path, AVMediaType kind) {
  if (!ffmpeg::isAvailable()) return nullptr;
  ffmpeg::calls().av_log_set_level(AV_LOG_QUIET);
  // The format is not guessed: others could name further files and addresses.
  AVFormatContext* file = nullptr;
  if (ffmpeg::calls().avformat_open_input(&file, ("file:" + path).c_str(),
                                          ffmpeg::calls().av_find_input_format("mp4"), nullptr) < 0)
    return nullptr;
  const auto track = std::make_shared<FilmTrack>();
  track->_file.reset(file);

  const AVCodec* codec = nullptr;
  const int index = ffmpeg::calls().av_find_best_stream(file, kind, -1, -1, &codec, 0);
  if (index < 0) return nullptr;
  track->_stream = file->streams[index];
  track->_decoder.reset(ffmpeg::calls().avcodec_alloc_context3(codec));
  AVCodecContext* const decoder = track->_decoder.get();
  if (!decoder || ffmpeg::calls().avcodec_parameters_to_context(decoder, track->_stream->codecpar) < 0)
    return nullptr;
  decoder->pkt_timebase = track->_stream->time_base;
  decoder->max_pixels = Bitmap::MaxSize * Bitmap::MaxSize;
  return ffmpeg::calls().avcodec_open2(decoder, codec, nullptr) < 0 ? nullptr : track;
}

double FilmTrack::lengthMs() const {
  return _stream->duration > 0 ? 1000 * av_q2d(_stream->time_base) * static_cast<double>(_stream->duration)
                               : 0;
}

double FilmTrack::startMs(const AVFrame& frame) const {
  return 1000 * av_q2d(_stream->time_base) * static_cast<double>(frame.best_effort_timestamp);
}

void FilmTrack::seek(double ms) {
  const auto time = static_cast<std::int64_t>(ms / 1000 / av_q2d(_stream->time_base));
  ffmpeg::calls().av_seek_frame(_file.get(), _stream->index, time, AVSEEK_FLAG_BACKWARD);
  ffmpeg::calls().avcodec_flush_buffers(_decoder.get());
}

const AVFrame* FilmTrack::nextFrame() {
  while (!_isBroken) {
    const int outcome = ffmpeg::calls().avcodec_receive_frame(_decoder.get(), _frame.get());
    if (outcome == 0) return _frame.get();
    if (outcome == AVERROR_EOF) return nullptr;
    if (outcome == AVERROR(EAGAIN)) {
      feedDecoder();
    } else {
      _isBroken = true;
    }
  }
  return nullptr;
}

// With the track's next packet, or with the news that there is none.
void FilmTrack::feedDecoder() {
  int outcome = 0;
  do {
    ffmpeg::calls().av_packet_unref(_packet.get());
    outcome = ffmpeg::calls().av_read_frame(_file.get(), _packet.get());
  } while (outcome == 0 && _packet->stream_index != _stream->index);
  if (outcome == 0 || outcome == AVERROR_EOF)
    outcome = ffmpeg::calls().avcodec_send_packet(_decoder.get(), outcome == 0 ? _packet.get() : nullptr);
  _isBroken = outcome < 0;
}
