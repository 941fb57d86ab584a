#pragma once

#include <memory>

#include "platform/gpu/GlObjects.h"
#include "platform/gpu/GlState.h"
#include "platform/gpu/Gpu.h"

class GlWindow;

// The GPU context on OpenGL ES. It draws straight into the back buffer of its window. Several may draw in
// turn there: each keeps its own wishes (program, slots, blending ...) and puts them through at a draw.
// Disposing it ends its objects, as the loss of a real context would; the window lives on.
class GlContext final : public GpuContext {
 public:
  // Without a surface the picture covers the display.
  GlContext(std::shared_ptr<GlWindow> window, std::weak_ptr<const Gpu> surface, bool basicOnly);
  ~GlContext() override;

  std::optional<GpuLevel> level() const override { return _level; }
  std::string driverDescription() const override;
  bool disposed() const override { return _disposed; }

  void configureBackBuffer(int width, int height) override;
  void clear(float red, float green, float blue, float alpha) override;
  void setClip(const std::optional<Rect>& px) override;
  void setCulling(Culling culling) override { _culling = culling; }
  void setBlending(BlendFactor source, BlendFactor destination) override;

  std::shared_ptr<GpuTexture> createTexture(int width, int height) override;
  std::shared_ptr<GpuCompressedTexture> createCompressedTexture(std::span<const std::uint8_t> file) override;
  std::shared_ptr<GpuVertexBuffer> createVertexBuffer(int vertices, int floatsPerVertex) override;
  std::shared_ptr<GpuIndexBuffer> createIndexBuffer(int indexes) override;
  std::shared_ptr<GpuProgram> createProgram(const ProgramSource& source) override;

  void setProgram(const std::shared_ptr<GpuProgram>& program) override;
  void setVertexConstants(int firstRegister, std::span<const float> values) override;
  void setFragmentConstants(int firstRegister, std::span<const float> values) override;
  void setVertexSlot(int slot, const std::shared_ptr<GpuVertexBuffer>& buffer, int offset,
                     int floats) override;
  void setTexture(int sampler, const std::shared_ptr<GpuObject>& texture) override;
  void drawTriangles(const std::shared_ptr<GpuIndexBuffer>& indexes, int firstIndex, int triangles) override;
  void present() override { ++counts.presents; }
  std::shared_ptr<Bitmap> readBack() override;
  void dispose() override;

  GlState& gl() const;

 private:
  friend class GlObject;
  struct Slot {
    GlVertexBuffer* buffer = nullptr;
    GlState::Attribute attribute;
  };
  struct Sampler {
    const GpuObject* texture = nullptr;
    GlSampledTexture* sampled = nullptr;
  };

  int largestTexture() const;
  void checkAlive() const;
  void forget(const GlObject* object);
  Rect picture() const;  // px of the display
  void updateClip();
  // None when everything that the draw needs is there.
  const char* missing(const GlIndexBuffer* indexes, int firstIndex, int triangles) const;

  std::shared_ptr<GlWindow> _window;
  std::weak_ptr<const Gpu> _surface;
  std::optional<GpuLevel> _level;
  bool _disposed = false;

  // Sizes and places: objects hold no more than a pointer, so setting costs no counting of references.
  int _width = 0, _height = 0;
  Point _origin;
  std::optional<Rect> _clip;
  GlState::Area _viewport;
  std::optional<GlState::Area> _scissor;
  Culling _culling = Culling::None;
  BlendFactor _source = BlendFactor::One, _destination = BlendFactor::Zero;
  GlProgram* _program = nullptr;
  std::array<Slot, VertexSlots> _slots;
  std::array<Sampler, Samplers> _samplers;
  GlRegisters<VertexConstants> _vertexConstants;
  GlRegisters<FragmentConstants> _fragmentConstants;

  ObjectRegistry _objects;  // last: ends first
};
