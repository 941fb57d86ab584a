/*
 * Wraps the textures, buffers and shader programs of OpenGL ES in objects that hold one GL name
 * each and serve the interfaces of Gpu.h. Each final class joins such an interface to GlObject,
 * and gives its name back by deleteName, through GlState. Both kinds of textures share name,
 * binding and filtering in GlSampledTexture. Programs keep counters to set against those in
 * GlRegisters, the store of constants that outlives a change of program.
 */
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "platform/gpu/GlState.h"
#include "platform/gpu/Gpu.h"
#include "platform/gpu/ObjectRegistry.h"

// The objects of a GlContext. After their end (disposed, or the context lost) every call does nothing.

class GlContext;
struct BlockTexture;

class GlObject : public RegisteredObject {
 public:
  GlObject(GlContext& context, int& livingCount);

 protected:
  void release() override;
  // Pure here, so the override is out of reach once a derived destructor has finished. That is why
  // the final classes call end() in their own destructors and not in a common one.
  virtual void deleteName(GlState& gl) = 0;
  GlContext& _context;  // only while alive
};

// What both kinds of textures are to a sampler.
class GlSampledTexture : public GlObject {
 public:
  using GlObject::GlObject;
  bool uploaded() const { return _uploaded; }
  void bindTo(GlState& gl, int unit, Filtering filtering);

 protected:
  void deleteName(GlState& gl) override;
  void createName(GlState& gl);
  // To GL, 0 names no texture: binding it unbinds, and deleting it is ignored.
  GLuint _name = 0;
  bool _uploaded = false;

 private:
  // In GL the filter belongs to the texture and not to the unit it is bound to, so it is
  // remembered here, once per texture.
  Filtering _filtering = Filtering::Linear;
};

class GlTexture final : public GpuTexture, public GlSampledTexture {
 public:
  GlTexture(GlContext& context, int width, int height);
  ~GlTexture() override { end(); }
  void dispose() override { end(); }
  int width() const override { return _width; }
  int height() const override { return _height; }
  void upload(const Bitmap& bitmap) override;
  // Renews one part of a texture that has been uploaded before.
  void uploadPart(const Bitmap& bitmap, int x, int y, int width, int height);

 private:
  int _width, _height;
};

class GlCompressedTexture final : public GpuCompressedTexture, public GlSampledTexture {
 public:
  // No member of this class refers to the given texture afterwards; only its size and whether it
  // has alpha are held.
  GlCompressedTexture(GlContext& context, const BlockTexture& texture);
  ~GlCompressedTexture() override { end(); }
  void dispose() override { end(); }
  int width() const override { return _width; }
  int height() const override { return _height; }
  bool hasAlpha() const override { return _hasAlpha; }

 private:
  int _width, _height;
  bool _hasAlpha;
};

class GlVertexBuffer final : public GpuVertexBuffer, public GlObject {
 public:
  GlVertexBuffer(GlContext& context, int vertices, int floatsPerVertex);
  ~GlVertexBuffer() override { end(); }
  void dispose() override { end(); }
  void upload(std::span<const float> values, int firstVertex) override;
  GlState::Attribute attribute(int offset, int floats) const;

 private:
  // By way of GlState, which empties the slots and bindings that still remember this buffer. A
  // direct glDeleteBuffers would leave them with a number that GL may hand out again.
  void deleteName(GlState& gl) override { gl.deleteBuffer(_name); }
  GLuint _name = 0;
  int _floats, _floatsPerVertex;
};

class GlIndexBuffer final : public GpuIndexBuffer, public GlObject {
 public:
  GlIndexBuffer(GlContext& context, int indexes);
  ~GlIndexBuffer() override { end(); }
  void dispose() override { end(); }
  void upload(std::span<const std::uint16_t> indexes, int firstIndex) override;
  GLuint name() const { return _name; }
  int count() const { return _count; }

 private:
  void deleteName(GlState& gl) override { gl.deleteBuffer(_name); }
  GLuint _name = 0;
  int _count;
};

// The constant registers of a context. Each remembers when it last changed, so that a program takes over only
// what is new to it.
template <int Count>
struct GlRegisters {
  // Register r lies at values[4 * r] to values[4 * r + 3]. The 11 vertex constants thus make 44
  // floats, and register 10 starts at 40.
  std::array<float, Count * 4> values{};
  std::array<std::uint64_t, Count> changedAt{};
  // Starts above the 0 of a program's takenAt, so a new program differs from the registers even
  // before the first change.
  std::uint64_t lastChange = 1;
};

class GlProgram final : public GpuProgram, public GlObject {
 public:
  GlProgram(GlContext& context, const ProgramSource& source);
  ~GlProgram() override { end(); }
  void dispose() override { end(); }

  GLuint name() const { return _name; }
  const std::string& title() const { return _title; }
  // The caller keeps slot within 0 to VertexSlots - 1; the array checks no range.
  bool usesSlot(int slot) const { return _slots[slot]; }
  bool usesSampler(int sampler) const { return _samplers[sampler]; }
  Filtering filtering(int sampler) const { return _filtering[sampler]; }

  // With the program in use.
  void takeConstants(const GlRegisters<GpuContext::VertexConstants>& vertex,
                     const GlRegisters<GpuContext::FragmentConstants>& fragment);

 private:
  // Each part has its own takenAt, because vertex and fragment registers come from two GlRegisters
  // that count their changes separately.
  struct Constants {  // of one of the two program parts
    std::vector<GLint> locations;
    std::uint64_t takenAt = 0;
  };
  void deleteName(GlState& gl) override { gl.deleteProgram(_name); }
  void findNames(GlState& gl);
  Constants findConstants(const char* array, int most) const;

  std::string _title;
  GLuint _name = 0;
  Constants _vertex, _fragment;
  std::array<bool, GpuContext::VertexSlots> _slots{};
  std::array<bool, GpuContext::Samplers> _samplers{};
  std::array<Filtering, GpuContext::Samplers> _filtering;
};
