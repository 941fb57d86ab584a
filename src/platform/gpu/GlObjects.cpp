/*
 * Holds the GL side of textures, buffers and programs. A constructor makes the GL name, and
 * release gives it back; uploads to an object that has ended return quietly. Bitmaps keep blue in
 * the lowest byte, so they go up as BGRA where the driver takes that order and are rearranged
 * where it doesn't. Programs find their inputs by fixed names (va, fs, vc and fc with a number),
 * and takeConstants sends only the registers that changed since the program last took them.
 */
#include "platform/gpu/GlObjects.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "platform/gpu/BlockTexture.h"
#include "platform/gpu/GlContext.h"

namespace {

constexpr GLenum Bgra = 0x80E1;  // GL_BGRA_EXT

void countUpload(GlContext& context, std::size_t bytes) {
  ++context.counts.uploads;
  context.counts.uploadedBytes += static_cast<long>(bytes);
}

// Part of a bitmap with red and blue exchanged, for drivers that take no other order.
std::vector<std::uint32_t> withRedFirst(const Bitmap& bitmap, int x, int y, int width, int height) {
  // The rows of the part end up without gaps, so GL needs no row length for them. 0xFF112233
  // becomes 0xFF332211.
  std::vector<std::uint32_t> pixels;
  pixels.reserve(static_cast<std::size_t>(width) * height);
  for (int row = y; row < y + height; ++row) {
    std::transform(bitmap.row(row) + x, bitmap.row(row) + x + width, std::back_inserter(pixels),
                   [](std::uint32_t p) { return (p & 0xFF00FF00) | (p >> 16 & 0xFF) | (p & 0xFF) << 16; });
  }
  return pixels;
}

// The caller has to delete the shader it gets. On failure the shader is deleted here, and the
// driver's log goes into the exception, cut at 2047 characters.
GLuint compile(GLenum kind, const ProgramSource& source, const std::string& text) {
  const GLuint shader = glCreateShader(kind);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint compiled = GL_FALSE;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (compiled) return shader;

  std::array<char, 2048> log{};
  glGetShaderInfoLog(shader, log.size(), nullptr, log.data());
  glDeleteShader(shader);
  throw std::runtime_error("GPU program \"" + source.name + "\", " +
                           (kind == GL_VERTEX_SHADER ? "vertex" : "fragment") + " part: " + log.data());
}

}  // namespace

GlObject::GlObject(GlContext& context, int& livingCount)
    : RegisteredObject(context._objects, livingCount), _context(context) {}

void GlObject::release() {
  // The context lets go first, so that none of its pointers outlives the GL name.
  _context.forget(this);
  deleteName(_context.gl());
}

// Textures

void GlSampledTexture::createName(GlState& gl) {
  glGenTextures(1, &_name);
  gl.bindTexture(0, _name);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // These textures have a single level, while GL's default filter for shrinking expects mipmaps
  // and would leave them incomplete. bindTo skips a filter equal to _filtering, so that field has
  // to start out in step with the Linear set here.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

void GlSampledTexture::deleteName(GlState& gl) {
  gl.deleteTexture(_name);
}

void GlSampledTexture::bindTo(GlState& gl, int unit, Filtering filtering) {
  gl.bindTexture(unit, _name);
  // The filter belongs to the texture and not to the unit, so the last one set is remembered here.
  if (_filtering == filtering) return;
  _filtering = filtering;
  const GLint filter = filtering == Filtering::Linear ? GL_LINEAR : GL_NEAREST;
  gl.activateUnit(unit);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

GlTexture::GlTexture(GlContext& context, int width, int height)
    : GlSampledTexture(context, context.counts.textures), _width(width), _height(height) {
  // Only the name is made now. Storage comes with the first upload, and until then
  // GlContext::missing reports the texture.
  createName(_context.gl());
}

void GlTexture::upload(const Bitmap& bitmap) {
  if (!alive()) return;
  if (bitmap.width() != _width || bitmap.height() != _height) {
    throw std::invalid_argument("The bitmap has another size than its texture");
  }
  // From the second time on the storage exists and is only filled again. uploadPart does its own
  // counting, so this stands before countUpload.
  if (_uploaded) return uploadPart(bitmap, 0, 0, _width, _height);
  countUpload(_context, static_cast<std::size_t>(_width) * _height * 4);
  GlState& gl = _context.gl();
  gl.bindTexture(0, _name);
  gl.activateUnit(0);
  if (gl.bgraTextures) {
    glTexImage2D(GL_TEXTURE_2D, 0, Bgra, _width, _height, 0, Bgra, GL_UNSIGNED_BYTE, bitmap.data());
  } else {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 withRedFirst(bitmap, 0, 0, _width, _height).data());
  }
  // _uploaded is set only after this check, so after a failure the next upload makes the storage
  // again.
  if (glGetError() == GL_OUT_OF_MEMORY) throw std::runtime_error("No GPU memory for a texture");
  _uploaded = true;
}

// x and y name the same place in bitmap and texture, and the part has to lie inside both. upload
// must have run once, since glTexSubImage2D only fills storage that exists.
void GlTexture::uploadPart(const Bitmap& bitmap, int x, int y, int width, int height) {
  if (!alive() || width <= 0 || height <= 0) return;
  GlState& gl = _context.gl();
  gl.bindTexture(0, _name);
  gl.activateUnit(0);
  // Without row lengths GL reads rows as if they had no gaps, so the part grows to full rows: 10 x
  // 5 pixels in a texture 100 wide send 100 * 5 * 4 = 2000 bytes, not 200. The bitmap must be as
  // wide as the texture for this.
  if (gl.bgraTextures && !gl.rowLengths) {  // whole rows lie together
    x = 0;
    width = _width;
  }
  countUpload(_context, static_cast<std::size_t>(width) * height * 4);
  if (!gl.bgraTextures) {
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                    withRedFirst(bitmap, x, y, width, height).data());
    return;
  }
  if (gl.rowLengths) glPixelStorei(GL_UNPACK_ROW_LENGTH, bitmap.width());
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, Bgra, GL_UNSIGNED_BYTE, bitmap.row(y) + x);
  // The row length is state of the whole GL context; left set, it would skew later uploads whose
  // rows have no gaps.
  if (gl.rowLengths) glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

GlCompressedTexture::GlCompressedTexture(GlContext& context, const BlockTexture& texture)
    : GlSampledTexture(context, context.counts.textures),
      _width(texture.width),
      _height(texture.height),
      _hasAlpha(texture.hasAlpha()) {
  GlState& gl = _context.gl();
  createName(gl);
  countUpload(_context, texture.blocks.size());
  const bool etc1 = texture.format == BlockTexture::Format::Etc1;
  // ETC2 hardware reads ETC1 blocks too, so there both opaque formats go up under the ETC2 name.
  // ETC2 blocks on hardware that knows only ETC1 are decoded on the CPU instead. Either way GL
  // copies the data, and the file isn't needed after the constructor.
  if (gl.etc2 || (etc1 && gl.etc1)) {
    constexpr GLenum Etc1 = 0x8D64;  // GL_ETC1_RGB8_OES
    const GLenum opaque = gl.etc2 ? GL_COMPRESSED_RGB8_ETC2 : Etc1;
    glCompressedTexImage2D(GL_TEXTURE_2D, 0, _hasAlpha ? GL_COMPRESSED_RGBA8_ETC2_EAC : opaque, _width,
                           _height, 0, static_cast<GLsizei>(texture.blocks.size()), texture.blocks.data());
  } else {
    const Bitmap picture = texture.decode();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 withRedFirst(picture, 0, 0, _width, _height).data());
  }
  _uploaded = true;
}

// Buffers

GlVertexBuffer::GlVertexBuffer(GlContext& context, int vertices, int floatsPerVertex)
    : GlObject(context, context.counts.vertexBuffers),
      _floats(vertices * floatsPerVertex),
      _floatsPerVertex(floatsPerVertex) {
  glGenBuffers(1, &_name);
  _context.gl().bindArrayBuffer(_name);
  glBufferData(GL_ARRAY_BUFFER, _floats * sizeof(float), nullptr, GL_DYNAMIC_DRAW);
}

// An upload from vertex 0 gives up the whole old content, even beyond the new values. A buffer
// filled in parts therefore has to begin with the part at 0.
void GlVertexBuffer::upload(std::span<const float> values, int firstVertex) {
  if (!alive() || values.empty()) return;
  const std::size_t first = static_cast<std::size_t>(firstVertex) * _floatsPerVertex;
  if (firstVertex < 0 || first + values.size() > static_cast<std::size_t>(_floats)) {
    throw std::out_of_range("More vertices than their buffer holds");
  }
  countUpload(_context, values.size_bytes());
  _context.gl().bindArrayBuffer(_name);
  // A buffer begun anew needn't wait for draws that still use its old content.
  if (first == 0 && _context.gl().es3) {
    // If mapping fails, or glUnmapBuffer returns false because the content was lost, the plain
    // copy below does the work.
    void* const room = glMapBufferRange(GL_ARRAY_BUFFER, 0, values.size_bytes(),
                                        GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT);
    if (room) std::memcpy(room, values.data(), values.size_bytes());
    if (room && glUnmapBuffer(GL_ARRAY_BUFFER)) return;
  }
  // Without mapping, fresh storage of the same size serves the same end: draws under way keep the
  // old one.
  if (first == 0) glBufferData(GL_ARRAY_BUFFER, _floats * sizeof(float), nullptr, GL_DYNAMIC_DRAW);
  glBufferSubData(GL_ARRAY_BUFFER, first * sizeof(float), values.size_bytes(), values.data());
}

// With floats at 0 or less the attribute takes the rest of the vertex, up to the 4 that GL allows.
// For 8 floats a vertex and offset 3 that is min(5, 4) = 4, at byte 12 with a stride of 32.
GlState::Attribute GlVertexBuffer::attribute(int offset, int floats) const {
  constexpr int FloatSize = sizeof(float);
  return {_name, floats > 0 ? floats : std::min(_floatsPerVertex - offset, 4), offset * FloatSize,
          _floatsPerVertex * FloatSize};
}

GlIndexBuffer::GlIndexBuffer(GlContext& context, int indexes)
    : GlObject(context, context.counts.indexBuffers), _count(indexes) {
  glGenBuffers(1, &_name);
  _context.gl().bindIndexBuffer(_name);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, _count * sizeof(std::uint16_t), nullptr, GL_STATIC_DRAW);
}

// Unlike a vertex buffer, this one keeps the indexes outside the new range, even when filled from
// 0.
void GlIndexBuffer::upload(std::span<const std::uint16_t> indexes, int firstIndex) {
  if (!alive() || indexes.empty()) return;
  if (firstIndex < 0 || firstIndex + indexes.size() > static_cast<std::size_t>(_count)) {
    throw std::out_of_range("More indexes than their buffer holds");
  }
  countUpload(_context, indexes.size_bytes());
  _context.gl().bindIndexBuffer(_name);
  glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, firstIndex * sizeof(std::uint16_t), indexes.size_bytes(),
                  indexes.data());
}

// Programs

GlProgram::GlProgram(GlContext& context, const ProgramSource& source)
    : GlObject(context, context.counts.programs), _title(source.name), _filtering(source.filtering) {
  const GLuint vertex = compile(GL_VERTEX_SHADER, source, source.vertex);
  GLuint fragment = 0;
  try {
    fragment = compile(GL_FRAGMENT_SHADER, source, source.fragment);
  } catch (...) {
    // A constructor that throws never runs its own destructor, so the shader is deleted by hand,
    // as is the program after a failed link.
    glDeleteShader(vertex);
    throw;
  }
  _name = glCreateProgram();
  glAttachShader(_name, vertex);
  glAttachShader(_name, fragment);
  for (GLuint slot = 0; slot < GpuContext::VertexSlots; ++slot) {
    // Has to come before glLinkProgram, which fixes the locations. Slot n is then location n in
    // each program, so GlContext can set attributes by slot number.
    glBindAttribLocation(_name, slot, ("va" + std::to_string(slot)).c_str());
  }
  glLinkProgram(_name);
  glDeleteShader(vertex);  // the program keeps them
  glDeleteShader(fragment);

  GLint linked = GL_FALSE;
  glGetProgramiv(_name, GL_LINK_STATUS, &linked);
  if (!linked) {
    std::array<char, 2048> log{};
    glGetProgramInfoLog(_name, log.size(), nullptr, log.data());
    glDeleteProgram(_name);
    throw std::runtime_error("GPU program \"" + _title + "\": " + log.data());
  }
  findNames(_context.gl());
}

void GlProgram::findNames(GlState& gl) {
  for (int slot = 0; slot < GpuContext::VertexSlots; ++slot) {
    // A name that the linked program doesn't use gives -1, and a draw then asks for no buffer in
    // that slot.
    _slots[slot] = glGetAttribLocation(_name, ("va" + std::to_string(slot)).c_str()) == slot;
  }
  gl.useProgram(_name);
  for (int sampler = 0; sampler < GpuContext::Samplers; ++sampler) {
    const GLint location = glGetUniformLocation(_name, ("fs" + std::to_string(sampler)).c_str());
    _samplers[sampler] = location >= 0;
    // Written once, as uniform values stay with the program: sampler n reads unit n, where bindTo
    // puts its texture.
    if (location >= 0) glUniform1i(location, sampler);
  }
  _vertex = findConstants("vc", GpuContext::VertexConstants);
  _fragment = findConstants("fc", GpuContext::FragmentConstants);
}

// A position in locations is a register number, so gaps keep their -1 and only the tail is cut: if
// registers 0 and 2 are in use, three entries remain.
GlProgram::Constants GlProgram::findConstants(const char* array, int most) const {
  Constants constants;
  for (int i = 0; i < most; ++i) {
    const std::string element = std::string(array) + "[" + std::to_string(i) + "]";
    constants.locations.push_back(glGetUniformLocation(_name, element.c_str()));
  }
  while (!constants.locations.empty() && constants.locations.back() < 0) constants.locations.pop_back();
  return constants;
}

void GlProgram::takeConstants(const GlRegisters<GpuContext::VertexConstants>& vertex,
                              const GlRegisters<GpuContext::FragmentConstants>& fragment) {
  // takenAt is the number of the last change this program has seen, so one drawn seldom still gets
  // all it missed. With takenAt 5 and changes 5, 7 and 8 at registers 0 to 2, registers 1 and 2 go
  // out, in one call if their locations follow each other, and takenAt becomes 8.
  const auto take = [](Constants& constants, const auto& registers) {
    if (constants.takenAt == registers.lastChange) return;
    const auto& locations = constants.locations;
    const std::size_t count = locations.size();
    const auto isNew = [&](std::size_t i) {
      return locations[i] >= 0 && registers.changedAt[i] > constants.takenAt;
    };
    for (std::size_t first = 0; first < count; ++first) {
      if (!isNew(first)) continue;
      std::size_t end = first + 1;  // neighbours go together
      while (end < count && isNew(end) && locations[end] == locations[end - 1] + 1) ++end;
      glUniform4fv(locations[first], static_cast<GLsizei>(end - first), &registers.values[first * 4]);
      first = end - 1;
    }
    constants.takenAt = registers.lastChange;
  };
  take(_vertex, vertex);
  take(_fragment, fragment);
}
