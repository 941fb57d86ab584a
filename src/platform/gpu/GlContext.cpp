/*
 * Keeps the wishes of one drawing context and turns them into GL calls. The setters only store
 * program, slots, textures, constants, clip and blending; drawTriangles checks that what the
 * program needs is there and then puts the set through GlState, so contexts that share a window
 * can take turns. clear reads the surface's place anew, and only from then on do draws follow a
 * surface that has moved. After dispose, creating objects throws, while clear and drawTriangles do
 * nothing and readBack gives null.
 */
#include "platform/gpu/GlContext.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "platform/gpu/BlockTexture.h"
#include "platform/gpu/GlWindow.h"

namespace {

constexpr int BasicTextureSize = 2048, ExtendedTextureSize = 4096;

// A register is four floats. One that changes gets the next number from lastChange, by which
// GlProgram::takeConstants later finds what to send; an equal one keeps its number and costs no
// upload.
template <int Count>
void setRegisters(GlRegisters<Count>& registers, int first, std::span<const float> values) {
  const std::size_t begin = static_cast<std::size_t>(first) * 4;
  if (first < 0 || values.size() % 4 != 0 || begin + values.size() > registers.values.size()) {
    throw std::out_of_range("No such constants");
  }
  for (std::size_t i = 0; i < values.size(); i += 4) {
    float* const current = &registers.values[begin + i];
    // Compared bit by bit, so a NaN equals itself and 0 differs from -0.
    if (std::memcmp(current, &values[i], 4 * sizeof(float)) == 0) continue;
    std::copy_n(&values[i], 4, current);
    registers.changedAt[(begin + i) / 4] = ++registers.lastChange;
  }
}

}  // namespace

GlContext::GlContext(std::shared_ptr<GlWindow> window, std::weak_ptr<const Gpu> surface, bool basicOnly)
    : _window(std::move(window)), _surface(std::move(surface)) {
  const bool extended = !basicOnly && gl().maxTextureSize >= ExtendedTextureSize;
  // Below 2048 the level stays empty.
  if (gl().maxTextureSize >= BasicTextureSize) _level = extended ? GpuLevel::Extended : GpuLevel::Basic;
  configureBackBuffer(_window->width(), _window->height());
}

GlContext::~GlContext() {
  dispose();
}

GlState& GlContext::gl() const {
  return _window->gl();
}

std::string GlContext::driverDescription() const {
  return gl().description;
}

void GlContext::dispose() {
  _disposed = true;
  _objects.endAll();
}

void GlContext::checkAlive() const {
  if (_disposed) throw std::runtime_error("The GPU context is lost");
}

// GlObject::release calls this before the GL name is deleted. The context holds bare pointers, so
// without it a later draw could follow one to an object that is gone.
void GlContext::forget(const GlObject* object) {
  if (_program == object) _program = nullptr;
  for (Slot& slot : _slots) {
    if (slot.buffer == object) slot = {};
  }
  for (Sampler& sampler : _samplers) {
    if (sampler.sampled == object) sampler = {};
  }
}

// The picture

void GlContext::configureBackBuffer(int width, int height) {
  _width = width;
  _height = height;
  _viewport = gl().windowArea(picture());
  updateClip();
}

Rect GlContext::picture() const {
  return {_origin.x, _origin.y, static_cast<double>(_width), static_cast<double>(_height)};
}

void GlContext::clear(float red, float green, float blue, float alpha) {
  if (_disposed) return;
  if (const auto surface = _surface.lock()) _origin = {surface->x, surface->y};
  _viewport = gl().windowArea(picture());
  updateClip();

  const Rect display{0, 0, static_cast<double>(_window->width()), static_cast<double>(_window->height())};
  // A picture of 800 x 600 at x 100 in a window of 1000 x 600 doesn't cover it: the whole window
  // goes black first, then only the picture's area gets the colour.
  const bool coversAll = picture().intersection(display) == display;
  // glClear obeys the scissor but not the viewport, so the scissor that an earlier draw left is
  // lifted first.
  gl().setScissor(std::nullopt);
  if (!coversAll) {  // black around it
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    gl().setScissor(_viewport);
  }
  glClearColor(red, green, blue, alpha);
  glClear(GL_COLOR_BUFFER_BIT);
}

void GlContext::setClip(const std::optional<Rect>& px) {
  // An equal clip needs no work, because whatever moves the origin calls updateClip itself.
  if (_clip == px) return;
  _clip = px;
  updateClip();
}

// The clip is relative to the picture and the scissor to the window, so this has to run after a
// change of either the clip or the origin.
void GlContext::updateClip() {
  _scissor.reset();
  if (!_clip) return;
  const Rect moved{_clip->x + _origin.x, _clip->y + _origin.y, _clip->width, _clip->height};
  _scissor = gl().windowArea(moved);
}

void GlContext::setBlending(BlendFactor source, BlendFactor destination) {
  _source = source;
  _destination = destination;
}

std::shared_ptr<Bitmap> GlContext::readBack() {
  if (_disposed) return nullptr;
  auto bitmap = std::make_shared<Bitmap>(_viewport.width, _viewport.height, false);
  std::vector<std::uint32_t> pixels(static_cast<std::size_t>(_viewport.width) * _viewport.height);
  glReadPixels(_viewport.x, _viewport.y, _viewport.width, _viewport.height, GL_RGBA, GL_UNSIGNED_BYTE,
               pixels.data());
  for (int y = 0; y < _viewport.height; ++y) {
    // GL hands over the bottom row first.
    const std::uint32_t* from = &pixels[static_cast<std::size_t>(_viewport.height - 1 - y) * _viewport.width];
    std::transform(from, from + _viewport.width, bitmap->row(y), [](std::uint32_t p) {
      // Red and blue change places and alpha becomes 255: on a little-endian machine red 0x11,
      // green 0x22, blue 0x33 arrives as 0xFF332211 and leaves as 0xFF112233.
      return 0xFF000000 | (p & 0xFF00) | (p >> 16 & 0xFF) | (p & 0xFF) << 16;
    });
  }
  return bitmap;
}

// Objects

int GlContext::largestTexture() const {
  return _level == GpuLevel::Extended ? ExtendedTextureSize : BasicTextureSize;
}

std::shared_ptr<GpuTexture> GlContext::createTexture(int width, int height) {
  checkAlive();
  if (width <= 0 || height <= 0 || std::max(width, height) > largestTexture()) {
    throw std::runtime_error("No texture of " + std::to_string(width) + " x " + std::to_string(height));
  }
  return std::make_shared<GlTexture>(*this, width, height);
}

std::shared_ptr<GpuCompressedTexture> GlContext::createCompressedTexture(std::span<const std::uint8_t> file) {
  checkAlive();
  const BlockTexture texture = BlockTexture::parse(file);
  if (std::max(texture.width, texture.height) > largestTexture()) {
    throw std::runtime_error("Compressed texture: too large for this GPU");
  }
  return std::make_shared<GlCompressedTexture>(*this, texture);
}

std::shared_ptr<GpuVertexBuffer> GlContext::createVertexBuffer(int vertices, int floatsPerVertex) {
  checkAlive();
  if (vertices <= 0 || floatsPerVertex <= 0) throw std::runtime_error("An empty vertex buffer");
  return std::make_shared<GlVertexBuffer>(*this, vertices, floatsPerVertex);
}

std::shared_ptr<GpuIndexBuffer> GlContext::createIndexBuffer(int indexes) {
  checkAlive();
  if (indexes <= 0) throw std::runtime_error("An empty index buffer");
  return std::make_shared<GlIndexBuffer>(*this, indexes);
}

std::shared_ptr<GpuProgram> GlContext::createProgram(const ProgramSource& source) {
  checkAlive();
  return std::make_shared<GlProgram>(*this, source);
}

// Drawing

void GlContext::setProgram(const std::shared_ptr<GpuProgram>& program) {
  // The cast isn't checked, so only programs made by a GlContext may come in. One that has ended
  // counts as none.
  auto* const ours = static_cast<GlProgram*>(program.get());
  _program = ours && ours->alive() ? ours : nullptr;
}

void GlContext::setVertexConstants(int firstRegister, std::span<const float> values) {
  setRegisters(_vertexConstants, firstRegister, values);
}

void GlContext::setFragmentConstants(int firstRegister, std::span<const float> values) {
  setRegisters(_fragmentConstants, firstRegister, values);
}

void GlContext::setVertexSlot(int slot, const std::shared_ptr<GpuVertexBuffer>& buffer, int offset,
                              int floats) {
  auto* const ours = static_cast<GlVertexBuffer*>(buffer.get());
  // at() throws for a slot out of range. Null or an ended buffer empties the slot; the layout is
  // worked out now, not at the draw.
  _slots.at(slot) = ours && ours->alive() ? Slot{ours, ours->attribute(offset, floats)} : Slot{};
}

void GlContext::setTexture(int sampler, const std::shared_ptr<GpuObject>& texture) {
  Sampler& current = _samplers.at(sampler);
  // A match means that the texture still lives, as forget would have emptied the sampler.
  if (texture && current.texture == texture.get()) return;
  // Plain and compressed textures both come in here, hence the cast to the class they share. Null,
  // or an object of another kind, empties the sampler.
  auto* const sampled = dynamic_cast<GlSampledTexture*>(texture.get());
  current = sampled && sampled->alive() ? Sampler{texture.get(), sampled} : Sampler{};
}

// The program is checked first because the loops below ask it what it uses. With 6 indexes, 1
// triangle from index 3 just fits (3 + 3 = 6), while 2 would need 9. A texture that was made but
// never filled counts as missing.
const char* GlContext::missing(const GlIndexBuffer* indexes, int firstIndex, int triangles) const {
  if (!_program) return "no program";
  if (!indexes || !indexes->alive()) return "no indexes";
  if (firstIndex < 0 || triangles < 0 || firstIndex + triangles * 3 > indexes->count()) {
    return "more triangles than indexes";
  }
  for (int slot = 0; slot < VertexSlots; ++slot) {
    if (_program->usesSlot(slot) && !_slots[slot].buffer) return "an empty vertex slot";
  }
  for (int sampler = 0; sampler < Samplers; ++sampler) {
    const GlSampledTexture* texture = _samplers[sampler].sampled;
    if (_program->usesSampler(sampler) && !(texture && texture->uploaded())) return "no texture";
  }
  return nullptr;
}

void GlContext::drawTriangles(const std::shared_ptr<GpuIndexBuffer>& indexes, int firstIndex, int triangles) {
  if (_disposed) return;
  auto* const indexBuffer = static_cast<GlIndexBuffer*>(indexes.get());
  if (const char* problem = missing(indexBuffer, firstIndex, triangles)) {
    // Without errorChecking an incomplete draw is dropped in silence.
    if (!errorChecking) return;
    throw std::runtime_error("Draw with " + (_program ? "\"" + _program->title() + "\": " : "") + problem);
  }

  GlState& state = gl();
  // The program has to be current before takeConstants, as glUniform calls write to the current
  // one.
  state.useProgram(_program->name());
  _program->takeConstants(_vertexConstants, _fragmentConstants);
  for (int slot = 0; slot < VertexSlots; ++slot) {
    // Slots that the program doesn't use get an empty attribute in place of what an earlier draw
    // set there.
    state.setAttribute(slot, _program->usesSlot(slot) ? _slots[slot].attribute : GlState::Attribute());
  }
  for (int sampler = 0; sampler < Samplers; ++sampler) {
    if (!_program->usesSampler(sampler)) continue;
    _samplers[sampler].sampled->bindTo(state, sampler, _program->filtering(sampler));
  }
  state.setViewport(_viewport);
  state.setScissor(_scissor);
  state.setCulling(_culling);
  state.setBlending(_source, _destination);
  state.bindIndexBuffer(indexBuffer->name());
  // GL wants a byte offset into the bound index buffer: with 2 bytes an index, firstIndex 6
  // becomes 12.
  glDrawElements(GL_TRIANGLES, triangles * 3, GL_UNSIGNED_SHORT,
                 reinterpret_cast<const void*>(static_cast<std::intptr_t>(firstIndex) * 2));
  ++counts.draws;
  counts.triangles += triangles;
  if (errorChecking && glGetError() != GL_NO_ERROR) {
    throw std::runtime_error("The driver refuses a draw with \"" + _program->title() + "\"");
  }
}
