/*
 * Encodes bitmaps and stereo samples into the two tracks of one MP4 file with FFmpeg. The
 * constructor opens both encoders, adds their tracks and writes the header. After that addPicture
 * and addSound wrap their input in timed frames, and encode passes the finished packets to the
 * file, which interleaves the tracks. finish has to be the last call: it empties the encoders and
 * writes the trailer, without which the MP4 can't be played.
 */
#include "film/Mp4Writer.h"

#include <algorithm>
#include <stdexcept>

namespace {

// FFmpeg's calls report failure as a negative number; zero and above pass.
void require(int outcome, const char* what) {
  if (outcome >= 0) return;
  char reason[AV_ERROR_MAX_STRING_SIZE] = "";
  av_strerror(outcome, reason, sizeof(reason));
  throw std::runtime_error(std::string("can't ") + what + ": " + reason);
}

}  // namespace

// The tracks have to exist before the header is written, so both encoders are opened first. Width
// and height must be even, as libx264 demands for YUV420P. The converter changes only the pixel
// format, not the size, so point sampling is enough.
Mp4Writer::Mp4Writer(const std::string& path, int width, int height, int framesPerSecond)
    : _pictures(prepare("libx264")),
      _sound(prepare("aac")),
      _converter(sws_getContext(width, height, AV_PIX_FMT_RGB32, width, height, AV_PIX_FMT_YUV420P, SWS_POINT,
                                nullptr, nullptr, nullptr)) {
  constexpr int SoundBitsPerSecond = 128'000;
  av_log_set_level(AV_LOG_ERROR);
  AVFormatContext* file = nullptr;
  require(avformat_alloc_output_context2(&file, nullptr, "mp4", nullptr), "make an MP4 file");
  _file.reset(file);

  AVCodecContext& pictures = *_pictures.encoder;
  pictures.width = width;
  pictures.height = height;
  pictures.pix_fmt = AV_PIX_FMT_YUV420P;
  // One tick is one picture, so a picture's number is its timestamp: at 30 a second, picture 45
  // appears at 1.5 seconds.
  pictures.time_base = {1, framesPerSecond};
  AVDictionary* options = nullptr;
  av_dict_parse_string(&options, "preset=superfast:bf=0:partitions=none:8x8dct=0:weightp=0:crf=27:threads=2",
                       "=", ":", 0);
  open(_pictures, options);

  AVCodecContext& sound = *_sound.encoder;
  av_channel_layout_default(&sound.ch_layout, 2);
  sound.sample_rate = SampleRate;
  sound.sample_fmt = AV_SAMPLE_FMT_FLTP;
  sound.bit_rate = SoundBitsPerSecond;
  sound.time_base = {1, SampleRate};
  // open has freed the first dictionary through its own copy of the pointer, so this one must not
  // be used again.
  options = nullptr;
  av_dict_set(&options, "aac_coder", "fast", 0);
  open(_sound, options);

  // The prefix keeps FFmpeg from taking a path with a colon in it for a protocol.
  require(avio_open(&file->pb, ("file:" + path).c_str(), AVIO_FLAG_WRITE), "open the file");
  require(avformat_write_header(file, nullptr), "write the file");
}

// Only allocates the encoder; its settings must be filled in before open.
Mp4Writer::Stream Mp4Writer::prepare(const char* encoderName) {
  const AVCodec* const codec = avcodec_find_encoder_by_name(encoderName);
  if (!codec) throw std::runtime_error(std::string("FFmpeg has no encoder ") + encoderName);
  return {ffmpeg::Owned<AVCodecContext>(avcodec_alloc_context3(codec))};
}

void Mp4Writer::open(Stream& stream, AVDictionary* options) {
  // MP4 keeps the codec's parameters in the file's header instead of in the stream, and the
  // encoder has to know that before it is opened.
  stream.encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
  const int outcome = avcodec_open2(stream.encoder.get(), nullptr, &options);
  // avcodec_open2 leaves the options it didn't use in the dictionary. It is freed before the
  // check, so that a throw doesn't leak it.
  av_dict_free(&options);
  require(outcome, "open an encoder");
  stream.inFile = avformat_new_stream(_file.get(), nullptr);
  stream.inFile->time_base = stream.encoder->time_base;
  require(avcodec_parameters_from_context(stream.inFile->codecpar, stream.encoder.get()), "add a track");
}

void Mp4Writer::addPicture(const Bitmap& picture) {
  const ffmpeg::Owned<AVFrame> frame(av_frame_alloc());
  frame->width = picture.width();
  frame->height = picture.height();
  frame->format = _pictures.encoder->pix_fmt;
  frame->pts = _pictureCount++;
  require(av_frame_get_buffer(frame.get(), 0), "hold a picture");
  // RGB32 is a single packed plane, so the other three pointers stay null. The picture must have
  // the size given to the constructor, for which the converter was made.
  const std::uint8_t* const planes[4] = {reinterpret_cast<const std::uint8_t*>(picture.data())};
  const int strides[4] = {picture.strideBytes()};
  sws_scale(_converter.get(), planes, strides, 0, picture.height(), frame->data, frame->linesize);
  encode(_pictures, frame.get());
}

// Cuts the sound into blocks of the encoder's frame size. Timestamps start at 0 on each call and
// only the last block may be short, which is why all the sound has to come in one call. With
// blocks of 1024, 2500 samples a side become 1024, 1024 and 452.
void Mp4Writer::addSound(std::span<const float> stereo) {
  const int length = static_cast<int>(stereo.size() / 2), block = _sound.encoder->frame_size;
  for (int start = 0; start < length; start += block) {
    const ffmpeg::Owned<AVFrame> frame(av_frame_alloc());
    av_channel_layout_default(&frame->ch_layout, 2);
    frame->format = _sound.encoder->sample_fmt;
    frame->nb_samples = std::min(block, length - start);
    frame->pts = start;
    require(av_frame_get_buffer(frame.get(), 0), "hold sound");
    for (int side = 0; side < 2; ++side) {
      auto* const samples = reinterpret_cast<float*>(frame->data[side]);
      for (int i = 0; i < frame->nb_samples; ++i)
        samples[i] = stereo[static_cast<std::size_t>(2 * (start + i) + side)];
    }
    encode(_sound, frame.get());
  }
}

// One frame in may give no packet or several, so all that are ready are fetched. The loop ends
// when the encoder wants more input or, after a null frame, has nothing left.
void Mp4Writer::encode(Stream& stream, const AVFrame* frame) {
  require(avcodec_send_frame(stream.encoder.get(), frame), "encode");
  const ffmpeg::Owned<AVPacket> packet(av_packet_alloc());
  while (avcodec_receive_packet(stream.encoder.get(), packet.get()) == 0) {
    // Writing the header may have changed the track's time base from the one that open asked for.
    av_packet_rescale_ts(packet.get(), stream.encoder->time_base, stream.inFile->time_base);
    packet->stream_index = stream.inFile->index;
    // This call takes over the packet's data and leaves it blank, ready for the next round.
    require(av_interleaved_write_frame(_file.get(), packet.get()), "write the file");
  }
}

void Mp4Writer::finish() {
  encode(_pictures, nullptr);
  encode(_sound, nullptr);
  require(av_write_trailer(_file.get()), "finish the file");
}
