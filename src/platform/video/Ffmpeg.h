#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <memory>

// FFmpeg's libraries bring over a hundred others with them, and loading those would slow every start. They
// are loaded when the first film is opened:
//
//   if (!ffmpeg::isAvailable()) return nullptr;
//   const ffmpeg::Owned<AVFrame> frame(ffmpeg::calls().av_frame_alloc());
namespace ffmpeg {

class Calls {
 public:
  bool isWhole() const { return _isWhole; }

 private:
  struct Address {
    void* address;
    template <class Function>
    operator Function*() const {
      return reinterpret_cast<Function*>(address);
    }
  };
  Address find(const char* name);

  bool _isWhole = true;  // before the functions: finding them sets it

 public:
  decltype(&::av_channel_layout_default) av_channel_layout_default = find("av_channel_layout_default");
  decltype(&::av_find_best_stream) av_find_best_stream = find("av_find_best_stream");
  decltype(&::av_find_input_format) av_find_input_format = find("av_find_input_format");
  decltype(&::av_frame_alloc) av_frame_alloc = find("av_frame_alloc");
  decltype(&::av_frame_free) av_frame_free = find("av_frame_free");
  decltype(&::av_log_set_level) av_log_set_level = find("av_log_set_level");
  decltype(&::av_packet_alloc) av_packet_alloc = find("av_packet_alloc");
  decltype(&::av_packet_free) av_packet_free = find("av_packet_free");
  decltype(&::av_packet_unref) av_packet_unref = find("av_packet_unref");
  decltype(&::av_read_frame) av_read_frame = find("av_read_frame");
  decltype(&::av_seek_frame) av_seek_frame = find("av_seek_frame");
  decltype(&::avcodec_alloc_context3) avcodec_alloc_context3 = find("avcodec_alloc_context3");
  decltype(&::avcodec_flush_buffers) avcodec_flush_buffers = find("avcodec_flush_buffers");
  decltype(&::avcodec_free_context) avcodec_free_context = find("avcodec_free_context");
  decltype(&::avcodec_open2) avcodec_open2 = find("avcodec_open2");
  decltype(&::avcodec_parameters_to_context) avcodec_parameters_to_context =
      find("avcodec_parameters_to_context");
  decltype(&::avcodec_receive_frame) avcodec_receive_frame = find("avcodec_receive_frame");
  decltype(&::avcodec_send_packet) avcodec_send_packet = find("avcodec_send_packet");
  decltype(&::avformat_close_input) avformat_close_input = find("avformat_close_input");
  decltype(&::avformat_free_context) avformat_free_context = find("avformat_free_context");
  decltype(&::avformat_open_input) avformat_open_input = find("avformat_open_input");
  decltype(&::avio_closep) avio_closep = find("avio_closep");
  decltype(&::swr_alloc) swr_alloc = find("swr_alloc");
  decltype(&::swr_convert_frame) swr_convert_frame = find("swr_convert_frame");
  decltype(&::swr_free) swr_free = find("swr_free");
  decltype(&::sws_freeContext) sws_freeContext = find("sws_freeContext");
  decltype(&::sws_getCachedContext) sws_getCachedContext = find("sws_getCachedContext");
  decltype(&::sws_scale_frame) sws_scale_frame = find("sws_scale_frame");
};

const Calls& calls();  // from any thread
inline bool isAvailable() {
  return calls().isWhole();
}

// FFmpeg's objects, each freed in its own way.
struct Free {
  void operator()(AVCodecContext* codec) const { calls().avcodec_free_context(&codec); }
  void operator()(AVFrame* frame) const { calls().av_frame_free(&frame); }
  void operator()(AVPacket* packet) const { calls().av_packet_free(&packet); }
  void operator()(SwsContext* scaler) const { calls().sws_freeContext(scaler); }
  void operator()(SwrContext* resampler) const { calls().swr_free(&resampler); }
  void operator()(AVFormatContext* file) const {
    if (file->iformat) return calls().avformat_close_input(&file);
    calls().avio_closep(&file->pb);
    calls().avformat_free_context(file);
  }
};

template <class T>
using Owned = std::unique_ptr<T, Free>;

}  // namespace ffmpeg
