/*
 * Gathers quads into batches and draws each batch with one GPU call. `write` collects vertices in
 * a small array, `upload` moves them into one of two large vertex buffers, and `flush` picks the
 * program and draws what the batch has there. A batch ends when the style or the vertex length
 * changes, when its buffer is full, or at `end`. The two streams keep their fill level from batch
 * to batch, so `flush` finds its vertices by counting back from that level.
 */
#include "renderer/QuadBatcher.h"

#include <cstring>
#include <utility>

namespace {

constexpr int MaxVertices = 32768;                 // what a buffer takes
// 32768 / 4 = 8192 quads. The highest index is 32767, which fits the 16 bits of an index.
constexpr int MaxQuads = MaxVertices / 4;          // what all indexes reach
// Holds 256 quads of long vertices or 384 of short ones, as 12288 / (4 * 8) = 384.
constexpr std::size_t PieceFloats = 256 * 4 * 12;  // uploaded at once
constexpr ColorVector White{1, 1, 1, 1};

bool isColored(const ColorVector& color) {
  return color[0] != 0 || color[1] != 0 || color[2] != 0 || color[3] != 0;
}

}  // namespace

void QuadBatcher::begin(std::shared_ptr<GpuContext> context) {
  _context = std::move(context);
  _vertices.resize(PieceFloats);
  _draws = 0;
}

void QuadBatcher::end() {
  flush();
  _texture.reset();
  _mask = {};
}

// The flush comes first because it draws with the members set below, which still describe the old
// batch. The mask is copied, so the caller's placement needn't outlive the call.
void QuadBatcher::startStyle(const Style& style) {
  flush();
  _texture = style.texture;
  _smoothing = style.smoothing;
  _source = style.source;
  _destination = style.destination;
  _mask = style.mask ? *style.mask : MaskPlacement();
}

void QuadBatcher::add(const VortTexture& texture, const Matrix& toClip, const Tints& tints) {
  const auto addPicture = [&](const VortTexture::Picture& picture) {
    add(picture.area, toClip, picture.box, tints);
  };
  addPicture(texture.picture());
  if (texture.Reflect) addPicture(texture.reflected());
}

// Only the corner takes the translation of the matrix. The two edges are directions and take its
// linear part alone, which saves transforming all four corners.
void QuadBatcher::add(const Rect& area, const Matrix& toClip, const TextureBox& box, const Tints& tints) {
  const Point corner = toClip.apply({area.x, area.y});
  const Point right{toClip.a * area.width, toClip.b * area.width};
  const Point down{toClip.c * area.height, toClip.d * area.height};
  write({corner,
         {corner.x + right.x, corner.y + right.y},
         {corner.x + right.x + down.x, corner.y + right.y + down.y},
         {corner.x + down.x, corner.y + down.y}},
        box, tints);
}

void QuadBatcher::add(const Corners& corners, const Matrix& toClip, const TextureBox& box,
                      const Tints& tints) {
  write({toClip.apply(corners[0]), toClip.apply(corners[1]), toClip.apply(corners[2]),
         toClip.apply(corners[3])},
        box, tints);
}

void QuadBatcher::write(const Corners& inClip, const TextureBox& box, const Tints& tints) {
  // Masked programs always take the longer vertices.
  const bool tintedAdd = _mask.identity || isColored(tints.add);
  Stream& stream = tintedAdd ? _long : _short;
  // Must come before anything of the new quad is counted: `flush` draws by the old `_tintedAdd`
  // and sets a full stream back to its start. So the quads of a batch share one vertex length and
  // lie in one unbroken run.
  if (tintedAdd != _tintedAdd || stream.usedVertices == MaxVertices) {
    flush();
    _tintedAdd = tintedAdd;
  }
  // One quad that isn't pure white makes the whole batch take a program with tints. `flush` sets
  // the flag back for the next batch.
  _plain = _plain && tints.multiply == White;

  const std::size_t floatsPerVertex = tintedAdd ? 12 : 8;
  // Must precede the counting below, since `upload` takes all counted vertices as written.
  if (_written + 4 * floatsPerVertex > PieceFloats) upload();
  float* at = &_vertices[_written];
  _written += 4 * floatsPerVertex;
  stream.usedVertices += 4;
  ++_quads;
  const auto writeVertex = [&](Point position, float u, float v) {
    at[0] = static_cast<float>(position.x);
    at[1] = static_cast<float>(position.y);
    at[2] = u;
    at[3] = v;
    std::memcpy(at + 4, tints.multiply.data(), sizeof(ColorVector));
    if (tintedAdd) std::memcpy(at + 8, tints.add.data(), sizeof(ColorVector));
    at += floatsPerVertex;
  };
  writeVertex(inClip[0], box.minU, box.minV);
  writeVertex(inClip[1], box.maxU, box.minV);
  writeVertex(inClip[2], box.maxU, box.maxV);
  writeVertex(inClip[3], box.minU, box.maxV);
}

// Untextured quads ignore mask and smoothing. The particle mask is asked for before the general
// one because such a placement has an identity too.
VortProgram::Name QuadBatcher::programName(bool plain) const {
  if (!_texture) return VortProgram::Plain;
  if (_mask.forParticles) return VortProgram::MaskedParticle;
  return VortProgram::textured(_mask.identity, _tintedAdd, plain, _smoothing);
}

// What has been written of the batch goes behind all before it, so that the GPU needn't have finished with
// that.
void QuadBatcher::upload() {
  // `usedVertices` already counts the vertices still waiting here, so the target is that count
  // less theirs. With 1600 used and 12288 short floats waiting, 1536 vertices go to position 64.
  Stream& stream = _tintedAdd ? _long : _short;
  makeBuffer(stream);
  const int vertices = static_cast<int>(_written) / stream.floatsPerVertex;
  stream.buffer->upload({_vertices.data(), std::exchange(_written, 0)}, stream.usedVertices - vertices);
}

void QuadBatcher::flush() {
  if (_quads == 0) return;
  upload();
  const int quads = std::exchange(_quads, 0);
  const bool plain = std::exchange(_plain, true);
  Stream& stream = _tintedAdd ? _long : _short;
  // Taken before a full stream starts over, as the batch still lies at the end of the buffer.
  const int firstVertex = stream.usedVertices - quads * 4;
  if (stream.usedVertices == MaxVertices) stream.usedVertices = 0;

  _context->setProgram(_programs.get(*_context, programName(plain)));
  _context->setBlending(_source, _destination);
  _context->setCulling(Culling::None);
  _context->setTexture(0, _texture);
  _context->setVertexSlot(0, stream.buffer, 0, 2);
  _context->setVertexSlot(1, stream.buffer, 2, 2);
  _context->setVertexSlot(2, stream.buffer, 4, 4);
  // Short vertices have no add tint, so the slot is emptied of what an earlier batch left there.
  _context->setVertexSlot(3, _tintedAdd ? stream.buffer : nullptr, 8, 4);
  if (_mask.identity) setMask();
  // Four vertices have six indexes: a batch from vertex 400 starts at quad 100, index 600.
  _context->drawTriangles(indexes(), firstVertex / 4 * 6, quads * 2);
  if (_mask.identity) _context->setTexture(1, nullptr);
  ++_draws;
}

void QuadBatcher::setMask() {
  const Matrix& m = _mask.fromClip;
  // Each row is made for a dot product with (x, y, 0, 1): u = a * x + c * y + tx, v = b * x + d *
  // y + ty.
  const float rows[] = {static_cast<float>(m.a), static_cast<float>(m.c), 0, static_cast<float>(m.tx),
                        static_cast<float>(m.b), static_cast<float>(m.d), 0, static_cast<float>(m.ty)};
  _context->setVertexConstants(4, rows);
  _context->setFragmentConstants(2, _mask.tints.multiply);
  _context->setFragmentConstants(3, _mask.tints.add);
  _context->setFragmentConstants(4, _mask.box);
  _context->setTexture(1, _mask.texture);
}

void QuadBatcher::makeBuffer(Stream& stream) {
  if (stream.buffer) return;
  stream.buffer = _context->createVertexBuffer(MaxVertices, stream.floatsPerVertex);
  joinResidents();
}

const std::shared_ptr<GpuIndexBuffer>& QuadBatcher::indexes() {
  if (_indexes) return _indexes;
  std::vector<std::uint16_t> indexes;
  indexes.reserve(MaxQuads * 6);
  for (int first = 0; first < MaxVertices; first += 4) {
    for (const int corner : {0, 1, 2, 0, 2, 3}) indexes.push_back(static_cast<std::uint16_t>(first + corner));
  }
  _indexes = _context->createIndexBuffer(MaxQuads * 6);
  _indexes->upload(indexes);
  joinResidents();
  return _indexes;
}

// Quads not yet drawn are dropped with the buffers that held them. Buffers and indexes are made
// again at their next use.
void QuadBatcher::dispose() {
  for (Stream* const stream : {&_short, &_long}) {
    if (stream->buffer) stream->buffer->dispose();
    stream->buffer.reset();
    stream->usedVertices = 0;
  }
  if (_indexes) _indexes->dispose();
  _indexes.reset();
  _quads = 0;
  _written = 0;
  leaveResidents();
}
