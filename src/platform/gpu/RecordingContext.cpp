/*
 * Answers the calls of a GPU context with lines of text and counters instead of drawing. The
 * create methods refuse a disposed context and hand out shared objects that register with the
 * context's registry, which can end them all. Uploads go from these objects back to the context's
 * counters and, while `keepsCalls` is set, to `record`; the setters write their lines directly.
 * `present` marks the frame as ended, and the next recorded line starts a new list. `dispose` ends
 * the objects while the context still stands, since they reach back into it.
 */
#include "platform/gpu/RecordingContext.h"

#include <algorithm>
#include <stdexcept>

#include "platform/gpu/BlockTexture.h"

// The base that ties an object to its context. Its number comes from one counter for all kinds, so
// a first texture followed by a first vertex buffer are "texture 1" and "vertices 2"; numbers are
// not reused after an object ends.
class RecordedObject : public RegisteredObject {
 public:
  RecordedObject(RecordingContext& context, int& livingCount, const char* kind)
      : RegisteredObject(context._objects, livingCount),
        _context(context),
        _kind(kind),
        _number(++context._objectsMade) {}

  // An ended object returns before it touches `_context`, which may be gone by then: holders may
  // keep an object longer than its context.
  void upload(std::size_t bytes) {
    if (!alive()) return;
    ++_context.counts.uploads;
    _context.counts.uploadedBytes += static_cast<long>(bytes);
    if (_context.keepsCalls)
      _context.record(std::ostringstream() << "upload " << *this << ", " << bytes << " bytes");
  }

  friend std::ostream& operator<<(std::ostream& out, const RecordedObject& object) {
    return out << object._kind << ' ' << object._number;
  }

 protected:
  // Runs inside `end`, after the object has left the registry but while the context still exists,
  // so `alive` is already false here and cannot guard this call.
  void release() override {
    if (_context.keepsCalls) _context.record(std::ostringstream() << "dispose " << *this);
  }

 private:
  RecordingContext& _context;  // only while alive
  const char* _kind;
  int _number;
};

namespace {

struct RecordedTexture final : GpuTexture, RecordedObject {
  RecordedTexture(RecordingContext& context, int width, int height)
      : RecordedObject(context, context.counts.textures, "texture"), _width(width), _height(height) {}
  // The final class has to call `end` itself: once the base destructor runs, this class's
  // `release` can no longer be reached. If `dispose` came first, this does nothing.
  ~RecordedTexture() override { end(); }
  void dispose() override { end(); }
  int width() const override { return _width; }
  int height() const override { return _height; }
  void upload(const Bitmap& bitmap) override {
    // Tested before `alive`, so a wrong size throws even after the texture has ended.
    if (bitmap.width() != _width || bitmap.height() != _height) {
      throw std::invalid_argument("The bitmap has another size than its texture");
    }
    // Four bytes a pixel: 64 x 32 counts as 8192 bytes. The cast comes first so that the product
    // is made in std::size_t, not in int.
    RecordedObject::upload(static_cast<std::size_t>(_width) * _height * 4);
  }
  int _width, _height;
};

struct RecordedCompressedTexture final : GpuCompressedTexture, RecordedObject {
  RecordedCompressedTexture(RecordingContext& context, const BlockTexture& texture)
      : RecordedObject(context, context.counts.textures, "compressed texture"),
        _width(texture.width),
        _height(texture.height),
        _hasAlpha(texture.hasAlpha()) {
    // The data comes with construction, so its upload is counted here. Creation itself writes no
    // line; this is the first that names the texture.
    upload(texture.blocks.size());
  }
  ~RecordedCompressedTexture() override { end(); }
  void dispose() override { end(); }
  int width() const override { return _width; }
  int height() const override { return _height; }
  bool hasAlpha() const override { return _hasAlpha; }
  int _width, _height;
  bool _hasAlpha;
};

struct RecordedVertexBuffer final : GpuVertexBuffer, RecordedObject {
  RecordedVertexBuffer(RecordingContext& context, int vertices, int floatsPerVertex)
      : RecordedObject(context, context.counts.vertexBuffers, "vertices"),
        _vertices(vertices),
        _floatsPerVertex(floatsPerVertex) {}
  ~RecordedVertexBuffer() override { end(); }
  void dispose() override { end(); }
  void upload(std::span<const float> values, int firstVertex) override {
    const std::size_t end = static_cast<std::size_t>(firstVertex) * _floatsPerVertex + values.size();
    // With 4 vertices of 5 floats the buffer holds 20: 10 values from vertex 2 end at 20 and fit,
    // 11 throw. A negative `firstVertex` would wrap round in the unsigned sum, hence its own test.
    if (firstVertex < 0 || end > static_cast<std::size_t>(_vertices) * _floatsPerVertex) {
      throw std::out_of_range("More vertices than their buffer holds");
    }
    RecordedObject::upload(values.size_bytes());
  }
  int _vertices, _floatsPerVertex;
};

struct RecordedIndexBuffer final : GpuIndexBuffer, RecordedObject {
  RecordedIndexBuffer(RecordingContext& context, int indexes)
      : RecordedObject(context, context.counts.indexBuffers, "indexes"), _indexes(indexes) {}
  ~RecordedIndexBuffer() override { end(); }
  void dispose() override { end(); }
  void upload(std::span<const std::uint16_t> indexes, int firstIndex) override {
    // The sum is unsigned, so a negative start is turned away first. Ending exactly at `_indexes`
    // is allowed.
    if (firstIndex < 0 || firstIndex + indexes.size() > static_cast<std::size_t>(_indexes)) {
      throw std::out_of_range("More indexes than their buffer holds");
    }
    RecordedObject::upload(indexes.size_bytes());
  }
  int _indexes;
};

struct RecordedProgram final : GpuProgram, RecordedObject {
  RecordedProgram(RecordingContext& context, std::string title)
      : RecordedObject(context, context.counts.programs, "program"), _title(std::move(title)) {}
  ~RecordedProgram() override { end(); }
  void dispose() override { end(); }
  std::string _title;
};

// "texture 3", or "none".
struct Named {
  const GpuObject* object;
  friend std::ostream& operator<<(std::ostream& out, const Named& named) {
    // Casts across from the GPU interface to the recording base, which are separate bases of the
    // same object. A null pointer, or an object of another implementation, gives null and so
    // "none".
    const auto* recorded = dynamic_cast<const RecordedObject*>(named.object);
    return recorded ? out << *recorded : out << "none";
  }
};

// Puts a blank before each value, so that a prefix can stand straight in front: "vc4" with 1 and
// 0.5 gives "vc4 1 0.5".
struct Values {
  std::span<const float> values;
  friend std::ostream& operator<<(std::ostream& out, const Values& all) {
    for (const float value : all.values) out << ' ' << value;
    return out;
  }
};

}  // namespace

void RecordingContext::record(const std::ostringstream& call) {
  // The old lines go only now, not in `present`, so a finished frame can be read until the next
  // call is recorded. Uploads and disposals between two frames belong to the later one.
  if (_frameEnded) _calls.clear();
  _frameEnded = false;
  _calls.push_back(call.str());
}

void RecordingContext::checkAlive() const {
  if (_disposed) throw std::runtime_error("The GPU context is lost");
}

void RecordingContext::dispose() {
  _disposed = true;
  // While `keepsCalls` is set, each object still living writes its "dispose" line here, in no
  // fixed order, as the registry is an unordered set. A repeat, as from the destructor, finds the
  // registry empty.
  _objects.endAll();
}

void RecordingContext::configureBackBuffer(int width, int height) {
  if (keepsCalls) record(std::ostringstream() << "back buffer " << width << ' ' << height);
}

void RecordingContext::clear(float red, float green, float blue, float alpha) {
  // The array is a temporary that `Values` only views; it lives to the end of the full expression,
  // by which time the text has been written.
  if (keepsCalls) record(std::ostringstream() << "clear" << Values{std::array{red, green, blue, alpha}});
}

void RecordingContext::setClip(const std::optional<Rect>& px) {
  if (!keepsCalls) return;
  if (!px) return record(std::ostringstream() << "clip none");
  record(std::ostringstream() << "clip " << px->x << ' ' << px->y << ' ' << px->width << ' ' << px->height);
}

void RecordingContext::setCulling(Culling culling) {
  // Indexed by the value of the enum, so this order has to follow that of Culling; the same goes
  // for the blending names below.
  constexpr const char* Names[] = {"none", "back", "front"};
  if (keepsCalls) record(std::ostringstream() << "culling " << Names[static_cast<int>(culling)]);
}

void RecordingContext::setBlending(BlendFactor source, BlendFactor destination) {
  constexpr const char* Names[] = {"zero",
                                   "one",
                                   "source-color",
                                   "source-alpha",
                                   "destination-color",
                                   "destination-alpha",
                                   "one-minus-source-color",
                                   "one-minus-source-alpha",
                                   "one-minus-destination-color",
                                   "one-minus-destination-alpha"};
  if (!keepsCalls) return;
  record(std::ostringstream() << "blending " << Names[static_cast<int>(source)] << ' '
                              << Names[static_cast<int>(destination)]);
}

std::shared_ptr<GpuTexture> RecordingContext::createTexture(int width, int height) {
  checkAlive();
  // The limit holds for the longer side: 4096 x 16 passes at the Extended level and throws at
  // another.
  const int largest = _level == GpuLevel::Extended ? 4096 : 2048;
  if (width <= 0 || height <= 0 || std::max(width, height) > largest) {
    throw std::runtime_error("No texture of " + std::to_string(width) + " x " + std::to_string(height));
  }
  return std::make_shared<RecordedTexture>(*this, width, height);
}

std::shared_ptr<GpuCompressedTexture> RecordingContext::createCompressedTexture(
    std::span<const std::uint8_t> file) {
  checkAlive();
  // The parsed texture lasts for this statement only: the object copies its size and alpha and
  // counts the length of its blocks, but keeps none of them.
  return std::make_shared<RecordedCompressedTexture>(*this, BlockTexture::parse(file));
}

std::shared_ptr<GpuVertexBuffer> RecordingContext::createVertexBuffer(int vertices, int floatsPerVertex) {
  checkAlive();
  return std::make_shared<RecordedVertexBuffer>(*this, vertices, floatsPerVertex);
}

std::shared_ptr<GpuIndexBuffer> RecordingContext::createIndexBuffer(int indexes) {
  checkAlive();
  return std::make_shared<RecordedIndexBuffer>(*this, indexes);
}

std::shared_ptr<GpuProgram> RecordingContext::createProgram(const ProgramSource& source) {
  checkAlive();
  return std::make_shared<RecordedProgram>(*this, source.name);
}

void RecordingContext::setProgram(const std::shared_ptr<GpuProgram>& program) {
  if (!keepsCalls) return;
  // The title belongs to the recording program alone, so it needs this cast besides the one in
  // `Named`; together they give "program 4 plain".
  const auto* recorded = dynamic_cast<const RecordedProgram*>(program.get());
  record(std::ostringstream() << Named{program.get()} << ' ' << (recorded ? recorded->_title : ""));
}

void RecordingContext::setVertexConstants(int firstRegister, std::span<const float> values) {
  if (keepsCalls) record(std::ostringstream() << "vc" << firstRegister << Values{values});
}

void RecordingContext::setFragmentConstants(int firstRegister, std::span<const float> values) {
  if (keepsCalls) record(std::ostringstream() << "fc" << firstRegister << Values{values});
}

void RecordingContext::setVertexSlot(int slot, const std::shared_ptr<GpuVertexBuffer>& buffer, int offset,
                                     int floats) {
  if (!keepsCalls) return;
  record(std::ostringstream() << "va" << slot << ' ' << Named{buffer.get()} << " offset " << offset
                              << " floats " << floats);
}

void RecordingContext::setTexture(int sampler, const std::shared_ptr<GpuObject>& texture) {
  if (keepsCalls) record(std::ostringstream() << "fs" << sampler << ' ' << Named{texture.get()});
}

void RecordingContext::drawTriangles(const std::shared_ptr<GpuIndexBuffer>& indexes, int firstIndex,
                                     int triangles) {
  // After a loss draws are neither counted nor written, while the setters above still write and
  // `present` still counts.
  if (_disposed) return;
  ++counts.draws;
  counts.triangles += triangles;
  if (!keepsCalls) return;
  record(std::ostringstream() << "draw " << triangles << " triangles from " << firstIndex << " of "
                              << Named{indexes.get()});
}

void RecordingContext::present() {
  ++counts.presents;
  _frameEnded = true;
}
