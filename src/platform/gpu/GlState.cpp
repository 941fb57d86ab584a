/*
 * Stands between the renderer and OpenGL ES and drops calls that would change nothing. Each setter
 * compares its argument with the remembered value and reaches the driver just when they differ, so
 * a GL call made past this class leaves the memory wrong. The constructor reads what the driver
 * can do and sets the state that stays fixed. setSizes works out scale and margins, on which
 * displayFromWindow and windowArea then rely. Deleting an object also removes its name from the
 * memory.
 */
#include "platform/gpu/GlState.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string_view>

namespace {

// glGetString answers null on an error, and a std::string can't be built from null, so that case
// becomes an empty text.
std::string text(GLenum name) {
  const auto* value = reinterpret_cast<const char*>(glGetString(name));
  return value ? value : "";
}

bool drawsWithoutHardware(const std::string& renderer) {
  constexpr std::string_view Rasterisers[] = {"llvmpipe", "softpipe", "swrast", "SwiftShader", "Software"};
  return std::any_of(std::begin(Rasterisers), std::end(Rasterisers),
                     [&](std::string_view name) { return renderer.find(name) != std::string::npos; });
}

// The table follows the order of BlendFactor, whose value is the index: SourceAlpha is 3 and gives
// GL_SRC_ALPHA. A change to one order needs the same change in the other.
GLenum glFactor(BlendFactor factor) {
  constexpr GLenum Factors[] = {GL_ZERO,
                                GL_ONE,
                                GL_SRC_COLOR,
                                GL_SRC_ALPHA,
                                GL_DST_COLOR,
                                GL_DST_ALPHA,
                                GL_ONE_MINUS_SRC_COLOR,
                                GL_ONE_MINUS_SRC_ALPHA,
                                GL_ONE_MINUS_DST_COLOR,
                                GL_ONE_MINUS_DST_ALPHA};
  return Factors[static_cast<int>(factor)];
}

}  // namespace

GlState::GlState() {
  const std::string version = text(GL_VERSION), renderer = text(GL_RENDERER);
  // The added space ends the last extension like the others. The search includes that space, so a
  // name doesn't match the beginning of a longer one.
  const std::string extensions = text(GL_EXTENSIONS) + " ";
  const auto has = [&](const char* name) {
    return extensions.find(std::string(name) + " ") != std::string::npos;
  };

  description = version + ", " + renderer + (drawsWithoutHardware(renderer) ? ", software" : "");
  es3 = version.find("OpenGL ES 3") != std::string::npos;
  bgraTextures = has("GL_EXT_texture_format_BGRA8888");
  // Row lengths and ETC2 belong to the core of ES 3. ETC2 decoders also read ETC1 data, hence es3
  // is enough for etc1 too.
  rowLengths = es3 || has("GL_EXT_unpack_subimage");
  etc2 = es3;
  etc1 = es3 || has("GL_OES_compressed_ETC1_RGB8_texture");
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize);

  // GL itself starts with counter-clockwise as front; setCulling relies on this line for its
  // meaning of back and front.
  glFrontFace(GL_CW);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_DITHER);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
}

void GlState::setSizes(int displayWidth, int displayHeight, int windowWidth, int windowHeight) {
  _displayWidth = displayWidth;
  _displayHeight = displayHeight;
  _windowHeight = windowHeight;
  // The smaller ratio lets the whole display fit. A display of 1000 x 500 in a window of 2000 x
  // 1200 has the ratios 2 and 2.4, so the scale is 2, _left is 0 and _top is 100. The display
  // sizes must not be 0.
  _scale = std::min(static_cast<double>(windowWidth) / displayWidth,
                    static_cast<double>(windowHeight) / displayHeight);
  _left = std::floor((windowWidth - displayWidth * _scale) / 2);
  _top = std::floor((windowHeight - displayHeight * _scale) / 2);
}

// Points on the bars give coordinates outside the display: with scale 2 and _top 100, a y of 50
// becomes -25.
Point GlState::displayFromWindow(Point windowPx) const {
  return {(windowPx.x - _left) / _scale, (windowPx.y - _top) / _scale};
}

GlState::Area GlState::windowArea(const Rect& displayPx) const {
  // Numbers a hair beside a whole pixel count as that pixel.
  constexpr double Tolerance = 1e-4;
  // Converting a double beyond the range of int is undefined, so huge rectangles are cut off
  // first.
  const auto edge = [](double px) { return static_cast<int>(std::clamp(px, -1e6, 1e6)); };
  // Left and top round down, right and bottom up, each after a nudge inwards: a left edge at
  // 9.99995 gives 10 and not 9, a right edge at 20.00005 gives 20 and not 21.
  const int left = edge(std::floor(_left + displayPx.x * _scale + Tolerance));
  const int top = edge(std::floor(_top + displayPx.y * _scale + Tolerance));
  const int right = edge(std::ceil(_left + displayPx.right() * _scale - Tolerance));
  const int bottom = edge(std::ceil(_top + displayPx.bottom() * _scale - Tolerance));
  // GL counts y from the bottom: in a window 1200 high, a lower edge at 1100 gives y = 100. Sizes
  // stop at 0 because glViewport and glScissor reject negative ones.
  return {left, _windowHeight - bottom, std::max(right - left, 0), std::max(bottom - top, 0)};
}

void GlState::useProgram(GLuint program) {
  if (_program == program) return;
  _program = program;
  glUseProgram(program);
}

void GlState::bindTexture(int unit, GLuint texture) {
  // Returns without making the unit active. Whoever goes on to change the bound texture has to
  // call activateUnit as well.
  if (_textures[unit] == texture) return;
  activateUnit(unit);
  _textures[unit] = texture;
  glBindTexture(GL_TEXTURE_2D, texture);
}

void GlState::activateUnit(int unit) {
  if (_activeUnit == unit) return;
  _activeUnit = unit;
  glActiveTexture(GL_TEXTURE0 + unit);
}

void GlState::bindArrayBuffer(GLuint buffer) {
  if (_arrayBuffer == buffer) return;
  _arrayBuffer = buffer;
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
}

void GlState::bindIndexBuffer(GLuint buffer) {
  if (_indexBuffer == buffer) return;
  _indexBuffer = buffer;
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
}

void GlState::setAttribute(int slot, const Attribute& attribute) {
  Attribute& current = _attributes[slot];
  if (current == attribute) return;
  if (!attribute.buffer) {
    glDisableVertexAttribArray(slot);
  } else {
    // glVertexAttribPointer takes the buffer bound at that moment, so the binding has to come
    // first.
    bindArrayBuffer(attribute.buffer);
    // Replacing one buffer by another leaves the array enabled; it needs enabling just when the
    // slot was empty.
    if (!current.buffer) glEnableVertexAttribArray(slot);
    glVertexAttribPointer(slot, attribute.floats, GL_FLOAT, GL_FALSE, attribute.strideBytes,
                          reinterpret_cast<const void*>(static_cast<std::intptr_t>(attribute.offsetBytes)));
  }
  current = attribute;
}

void GlState::setBlending(BlendFactor source, BlendFactor destination) {
  const std::pair factors(source, destination);
  if (_blending == factors) return;
  // One and Zero give source * 1 + destination * 0, which is the same as no blending.
  const bool opaque = source == BlendFactor::One && destination == BlendFactor::Zero;
  if (opaque) {
    glDisable(GL_BLEND);
  } else {
    glEnable(GL_BLEND);
    glBlendFunc(glFactor(source), glFactor(destination));
  }
  _blending = factors;
}

void GlState::setCulling(Culling culling) {
  if (_culling == culling) return;
  if (culling == Culling::None) {
    glDisable(GL_CULL_FACE);
  } else {
    glEnable(GL_CULL_FACE);
    glCullFace(culling == Culling::Back ? GL_BACK : GL_FRONT);
  }
  _culling = culling;
}

void GlState::setViewport(const Area& area) {
  if (_viewport == area) return;
  _viewport = area;
  glViewport(area.x, area.y, area.width, area.height);
}

void GlState::setScissor(const std::optional<Area>& area) {
  // An empty _scissor matches GL's initial state, with the test off. No area means no clipping,
  // whereas an area of size 0 clips everything away.
  if (_scissor == area) return;
  if (!area) {
    glDisable(GL_SCISSOR_TEST);
  } else {
    if (!_scissor) glEnable(GL_SCISSOR_TEST);
    glScissor(area->x, area->y, area->width, area->height);
  }
  _scissor = area;
}

void GlState::deleteProgram(GLuint program) {
  // GL puts off deleting a program that is in use, so it is taken out of use first. That also
  // clears the remembered number.
  if (_program == program) useProgram(0);
  glDeleteProgram(program);
}

// Deleting unbinds; the driver may then give the same number to the next object.
void GlState::deleteTexture(GLuint texture) {
  // GL unbinds a deleted texture from the units of the current context by itself, so just the
  // memory has to follow.
  std::replace(_textures.begin(), _textures.end(), texture, GLuint(0));
  glDeleteTextures(1, &texture);
}

void GlState::deleteBuffer(GLuint buffer) {
  for (int slot = 0; slot < GpuContext::VertexSlots; ++slot) {
    // An empty attribute disables the array, so no later draw reads from the deleted buffer
    // through this slot.
    if (_attributes[slot].buffer == buffer) setAttribute(slot, {});
  }
  if (_arrayBuffer == buffer) _arrayBuffer = 0;
  if (_indexBuffer == buffer) _indexBuffer = 0;
  glDeleteBuffers(1, &buffer);
}
