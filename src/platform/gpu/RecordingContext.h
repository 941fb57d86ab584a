#pragma once

#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "platform/gpu/Gpu.h"
#include "platform/gpu/ObjectRegistry.h"

// A context that draws nothing and remembers what it was asked: scenes run on it without a GPU, and tests
// read its calls.
class RecordingContext final : public GpuContext {
 public:
  explicit RecordingContext(GpuLevel level = GpuLevel::Extended) : _level(level) {}
  ~RecordingContext() override { dispose(); }

  // One readable line a call, of the frame under way (or the one before, after `present`):
  // "program 4 plain", "clip 10 20 300 40", "draw 2 triangles from 0 of indexes 3", "upload texture 2" ...
  const std::vector<std::string>& calls() const { return _calls; }
  // Long runs switch the texts off; the counts go on.
  bool keepsCalls = true;

  std::optional<GpuLevel> level() const override { return _level; }
  std::string driverDescription() const override { return "recording, software"; }
  bool disposed() const override { return _disposed; }

  void configureBackBuffer(int width, int height) override;
  void clear(float red, float green, float blue, float alpha) override;
  void setClip(const std::optional<Rect>& px) override;
  void setCulling(Culling culling) override;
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
  void present() override;
  std::shared_ptr<Bitmap> readBack() override { return nullptr; }
  void dispose() override;

 private:
  friend class RecordedObject;
  void record(const std::ostringstream& call);
  void checkAlive() const;

  GpuLevel _level;
  bool _disposed = false;
  bool _frameEnded = false;
  std::vector<std::string> _calls;
  int _objectsMade = 0;
  ObjectRegistry _objects;  // last: ends first
};
