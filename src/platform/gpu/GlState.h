#pragma once

#include <GLES3/gl3.h>

#include <array>
#include <optional>
#include <string>

#include "platform/core/Geometry.h"
#include "platform/gpu/Gpu.h"

// The state of the window's one OpenGL ES context, remembered: setting what is set already costs nothing.
// Everything that draws in the window goes through it.
class GlState {
 public:
  struct Attribute {  // buffer 0: the slot is empty
    GLuint buffer = 0;
    int floats = 0, offsetBytes = 0, strideBytes = 0;
    bool operator==(const Attribute&) const = default;
  };
  struct Area {  // window pixels, from the bottom left
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
  };

  // With the context current.
  GlState();

  // Facts of the driver.
  std::string description;
  int maxTextureSize = 0;
  bool es3 = false;
  bool bgraTextures = false;  // takes bitmaps as they lie in memory
  bool rowLengths = false;    // uploads parts of a bitmap
  bool etc1 = false, etc2 = false;

  // The display keeps its size; in a window of another size it is scaled and centred.
  void setSizes(int displayWidth, int displayHeight, int windowWidth, int windowHeight);
  int displayWidth() const { return _displayWidth; }
  int displayHeight() const { return _displayHeight; }
  double scale() const { return _scale; }
  Point displayFromWindow(Point windowPx) const;
  Area windowArea(const Rect& displayPx) const;  // rounded outwards

  void useProgram(GLuint program);
  void bindTexture(int unit, GLuint texture);
  void activateUnit(int unit);  // for calls that work on the bound texture
  void bindArrayBuffer(GLuint buffer);
  void bindIndexBuffer(GLuint buffer);
  void setAttribute(int slot, const Attribute& attribute);
  void setBlending(BlendFactor source, BlendFactor destination);
  void setCulling(Culling culling);
  void setViewport(const Area& area);
  void setScissor(const std::optional<Area>& area);

  void deleteProgram(GLuint program);
  void deleteTexture(GLuint texture);
  void deleteBuffer(GLuint buffer);

 private:
  int _displayWidth = 0, _displayHeight = 0, _windowHeight = 0;
  double _scale = 1, _left = 0, _top = 0;

  GLuint _program = 0, _arrayBuffer = 0, _indexBuffer = 0;
  int _activeUnit = 0;
  std::array<GLuint, GpuContext::Samplers> _textures{};
  std::array<Attribute, GpuContext::VertexSlots> _attributes{};
  std::optional<std::pair<BlendFactor, BlendFactor>> _blending;
  std::optional<Culling> _culling;
  std::optional<Area> _viewport;
  std::optional<Area> _scissor;
};
