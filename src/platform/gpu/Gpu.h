#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "platform/core/EventDispatcher.h"
#include "platform/core/Geometry.h"
#include "platform/display/Bitmap.h"

// The one hardware-drawn surface under the display tree, and its context: a thin, fixed set of calls on which
// the renderer builds. Clip space: x right, y up, -1 to 1. Clockwise on the screen is front.

enum class BlendFactor : std::uint8_t {
  Zero,
  One,
  SourceColor,
  SourceAlpha,
  DestinationColor,
  DestinationAlpha,
  OneMinusSourceColor,
  OneMinusSourceAlpha,
  OneMinusDestinationColor,
  OneMinusDestinationAlpha
};

enum class Culling { None, Back, Front };
enum class GpuLevel { Basic, Extended };  // largest texture 2048 or 4096
enum class Filtering { Nearest, Linear };

// GPU objects. Each dies with the last reference or at `dispose`, which is harmless when repeated, and is
// dead once its context is lost.
class GpuObject {
 public:
  virtual ~GpuObject() = default;
  virtual void dispose() = 0;
};

class GpuTexture : public GpuObject {
 public:
  virtual int width() const = 0;
  virtual int height() const = 0;
  virtual void upload(const Bitmap& bitmap) = 0;  // of exactly the texture's size
};

class GpuCompressedTexture : public GpuObject {
 public:
  virtual int width() const = 0;
  virtual int height() const = 0;
  virtual bool hasAlpha() const = 0;
};

class GpuVertexBuffer : public GpuObject {
 public:
  virtual void upload(std::span<const float> values, int firstVertex = 0) = 0;
};

class GpuIndexBuffer : public GpuObject {
 public:
  virtual void upload(std::span<const std::uint16_t> indexes, int firstIndex = 0) = 0;
};

class GpuProgram : public GpuObject {};

// Programs are GLSL ES 1.00 and declare, of these names that the context fills, those they use:
//   vertex: attribute vec4 va0..va7, uniform vec4 vc[11]; fragment: uniform vec4 fc[5], sampler2D fs0, fs1.
// A matrix takes four constants, one row each: x = dot(position, vc[0]) and so on.
struct ProgramSource {
  std::string name;  // for error texts and the recorder
  std::string vertex;
  std::string fragment;
  std::array<Filtering, 2> filtering{Filtering::Linear, Filtering::Linear};
};

// What a context has been asked for, and its living objects.
struct GpuCounts {
  long draws = 0, triangles = 0, presents = 0;
  long uploads = 0, uploadedBytes = 0;
  int textures = 0, vertexBuffers = 0, indexBuffers = 0, programs = 0;  // living
};

class GpuContext {
 public:
  static constexpr int VertexConstants = 11;
  static constexpr int FragmentConstants = 5;
  static constexpr int VertexSlots = 8;
  static constexpr int Samplers = 2;

  virtual ~GpuContext() = default;

  virtual std::optional<GpuLevel> level() const = 0;  // none: unusable
  virtual std::string driverDescription() const = 0;  // holds "software" when drawn without hardware
  virtual bool disposed() const = 0;                  // lost: every object is dead, though safe to dispose
  bool errorChecking = false;  // a draw that can't be done throws instead of doing nothing
  GpuCounts counts;

  // The size of the picture; everything is drawn in its pixels.
  virtual void configureBackBuffer(int width, int height) = 0;
  virtual void clear(float red, float green, float blue, float alpha) = 0;
  virtual void setClip(const std::optional<Rect>& px) = 0;  // from top left, rounded outwards
  virtual void setCulling(Culling culling) = 0;
  virtual void setBlending(BlendFactor source, BlendFactor destination) = 0;

  // Errors (too large, bad program text) throw std::runtime_error.
  virtual std::shared_ptr<GpuTexture> createTexture(int width, int height) = 0;
  virtual std::shared_ptr<GpuCompressedTexture> createCompressedTexture(
      std::span<const std::uint8_t> file) = 0;
  virtual std::shared_ptr<GpuVertexBuffer> createVertexBuffer(int vertices, int floatsPerVertex) = 0;
  virtual std::shared_ptr<GpuIndexBuffer> createIndexBuffer(int indexes) = 0;
  virtual std::shared_ptr<GpuProgram> createProgram(const ProgramSource& source) = 0;

  virtual void setProgram(const std::shared_ptr<GpuProgram>& program) = 0;
  virtual void setVertexConstants(int firstRegister, std::span<const float> values) = 0;    // 4 a register
  virtual void setFragmentConstants(int firstRegister, std::span<const float> values) = 0;  // 4 a register
  virtual void setVertexSlot(int slot, const std::shared_ptr<GpuVertexBuffer>& buffer, int offset = 0,
                             int floats = 0) = 0;  // none: empty
  virtual void setTexture(int sampler, const std::shared_ptr<GpuObject>& texture) = 0;
  virtual void drawTriangles(const std::shared_ptr<GpuIndexBuffer>& indexes, int firstIndex,
                             int triangles) = 0;
  // The picture of this frame is complete. The main loop then lays the display tree over it and shows both; a
  // frame without `present` shows black in its place.
  virtual void present() = 0;

  // What the back buffer shows, opaque; asked within the frame. None for a context that only records.
  virtual std::shared_ptr<Bitmap> readBack() = 0;
  virtual void dispose() = 0;  // the surface then reports a new context unasked
};

// The surface. Dispatches "contextCreated" and "error" (TextEvent), always later than the request.
class Gpu : public EventDispatcher {
 public:
  double x = 0, y = 0;  // px
  bool visible = true;

  // basicOnly: else the best level offered.
  virtual void requestContext(bool basicOnly) = 0;
  virtual std::shared_ptr<GpuContext> context() const = 0;
  // Delivers contexts and failures; the main loop calls it between frames.
  virtual void run() = 0;
};
