#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/gpu/Gpu.h"
#include "renderer/GpuResident.h"
#include "renderer/VortProgram.h"
#include "renderer/texture/VortTexture.h"

using ColorVector = std::array<float, 4>;  // red, green, blue, alpha

// colour * multiply + add, both multiplied by the combined alpha. VortElement::fadedTints makes them.
struct Tints {
  ColorVector multiply{1, 1, 1, 1};
  ColorVector add{};
};

// Where and how a mask image lies over what it masks.
struct MaskPlacement {
  const void* identity = nullptr;  // the mask image
  std::shared_ptr<GpuObject> texture;
  Matrix fromClip;  // clip space to the mask's texture coordinates
  Tints tints;
  ColorVector box{};  // min u, min v, max u, max v
  // Of particles only the mask's alpha counts, and beyond its picture its edge goes on without end.
  bool forParticles = false;
};

// Draws the quads of images, movies, texts and rectangles. Corners are transformed here, on the processor,
// and neighbours that share texture, smoothing, blending and mask go to the GPU in one draw.
//
//   quads.setStyle({texture, smoothing, source, destination});
//   quads.add(subTexture, toClip, tints);
//
// Whoever talks to the GPU context directly flushes first.
class QuadBatcher : public GpuResident {
 public:
  struct Style {
    const std::shared_ptr<GpuObject>& texture;  // none: quads of one colour
    bool smoothing = true;
    BlendFactor source = BlendFactor::One;
    BlendFactor destination = BlendFactor::OneMinusSourceAlpha;
    const MaskPlacement* mask = nullptr;
  };
  using Corners = std::array<Point, 4>;  // clockwise from top left

  explicit QuadBatcher(VortProgram& programs) : _programs(programs) {}

  // A frame.
  void begin(std::shared_ptr<GpuContext> context);
  void end();

  void setStyle(const Style& style) {
    if (!isStyle(style)) startStyle(style);
  }
  // A reflected sub-texture takes two quads.
  void add(const VortTexture& texture, const Matrix& toClip, const Tints& tints);
  void add(const Rect& area, const Matrix& toClip, const TextureBox& box, const Tints& tints);
  void add(const Corners& corners, const Matrix& toClip, const TextureBox& box, const Tints& tints);
  void flush();
  // Corners of up to 8192 quads that lie clockwise one after another, for whoever draws quads by itself.
  const std::shared_ptr<GpuIndexBuffer>& indexes();
  int drawCount() const { return _draws; }  // since `begin`

  void dispose() override;

 private:
  // Vertices are 8 reals (x, y, u, v, multiply tint), 4 more with an add tint.
  struct Stream {
    int floatsPerVertex;
    std::shared_ptr<GpuVertexBuffer> buffer;
    int usedVertices = 0;
  };

  bool isStyle(const Style& style) const {
    return style.source == _source && style.texture == _texture && style.destination == _destination &&
           (style.mask ? isMask(*style.mask) : !_mask.identity) && style.smoothing == _smoothing;
  }
  bool isMask(const MaskPlacement& mask) const {
    return mask.identity == _mask.identity && mask.forParticles == _mask.forParticles;
  }
  void startStyle(const Style& style);
  void upload();
  void write(const Corners& inClip, const TextureBox& box, const Tints& tints);
  void makeBuffer(Stream& stream);
  VortProgram::Name programName(bool plain) const;
  void setMask();

  VortProgram& _programs;
  std::shared_ptr<GpuContext> _context;
  std::shared_ptr<GpuObject> _texture;
  bool _smoothing = true;
  BlendFactor _source = BlendFactor::One, _destination = BlendFactor::Zero;
  MaskPlacement _mask;

  bool _plain = true;       // no quad of the batch is faded or tinted
  bool _tintedAdd = false;  // the batch has the longer vertices
  int _quads = 0;           // of the batch
  // Written, but not yet uploaded: few enough to stay in the processor's cache.
  std::vector<float> _vertices;
  std::size_t _written = 0;
  Stream _short{8, nullptr}, _long{12, nullptr};
  std::shared_ptr<GpuIndexBuffer> _indexes;
  int _draws = 0;
};
