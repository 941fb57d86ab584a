/*
 * Gives the GPU tests a small headless OpenGL surface on which they draw rectangles given in
 * pixels. The constructor runs renew(), which requests a context and builds the buffers and
 * programs on it. Both draw methods write their rectangle into the one shared vertex buffer before
 * they draw. These objects end with their context, so after a loss renew() must run before the
 * next drawing.
 */
#pragma once

#include <array>
#include <memory>

#include "platform/gpu/GlWindow.h"
#include "platform/gpu/GpuSurface.h"

// A surface of 64 x 48 px without a display, with a program for plain and one for textured rectangles.
class GlScene {
 public:
  static constexpr int Width = 64, Height = 48;

  GlScene() { renew(); }

  // A new context, as the stage asks for one.
  void renew() {
    gpu->requestContext(false);
    // The answer to a request comes in run(), so context() is read only after it.
    gpu->run();
    context = gpu->context();
    // Makes a faulty draw throw, such as one that reads past the end of the index buffer.
    context->errorChecking = true;
    context->configureBackBuffer(Width, Height);
    // Four corners of four floats each: position x and y, then texture u and v.
    vertices = context->createVertexBuffer(4, 4);
    indexes = context->createIndexBuffer(6);
    // Two triangles that share the diagonal from corner 0 to corner 2.
    indexes->upload(std::array<std::uint16_t, 6>{0, 1, 2, 0, 2, 3});
    plain = context->createProgram(
        {"plain", "attribute vec4 va0; void main() { gl_Position = vec4(va0.xy, 0.0, 1.0); }",
         "precision mediump float; uniform vec4 fc[5]; void main() { gl_FragColor = fc[0]; }"});
    // Nearest filtering mixes no texels, so tests can compare exact colours.
    textured =
        context->createProgram({"textured",
                                "attribute vec4 va0, va1; varying vec2 place;"
                                "void main() { gl_Position = vec4(va0.xy, 0.0, 1.0); place = va1.xy; }",
                                "precision mediump float; uniform sampler2D fs0; varying vec2 place;"
                                "void main() { gl_FragColor = texture2D(fs0, place); }",
                                {Filtering::Nearest, Filtering::Nearest}});
    context->clear(0, 0, 0, 1);
  }

  // Clockwise from the top left; px from there.
  void placeRectangle(const Rect& px) {
    // Pixels become -1 to 1, with y upwards: x 16 of 64 gives -0.5, y 12 of 48 gives 0.5. A
    // negative width swaps left and right and so turns the triangles round.
    const auto x = [](double v) { return static_cast<float>(2 * v / Width - 1); };
    const auto y = [](double v) { return static_cast<float>(1 - 2 * v / Height); };
    const float left = x(px.x), right = x(px.right()), top = y(px.y), bottom = y(px.bottom());
    vertices->upload(
        std::array<float, 16>{left, top, 0, 0, right, top, 1, 0, right, bottom, 1, 1, left, bottom, 0, 1});
    context->setVertexSlot(0, vertices, 0, 2);
    context->setVertexSlot(1, vertices, 2, 2);
  }

  // A colour multiplied by alpha.
  void drawPlain(const Rect& px, const std::array<float, 4>& color) {
    placeRectangle(px);
    context->setProgram(plain);
    context->setFragmentConstants(0, color);
    context->drawTriangles(indexes, 0, 2);
  }

  void drawTextured(const Rect& px, const std::shared_ptr<GpuObject>& texture) {
    placeRectangle(px);
    context->setProgram(textured);
    context->setTexture(0, texture);
    context->drawTriangles(indexes, 0, 2);
  }

  // Must stay above gpu: members are initialised in the order of declaration, and gpu is made from
  // the window.
  std::shared_ptr<GlWindow> window = std::make_shared<GlWindow>(
      GlWindow::Options{.title = "", .width = Width, .height = Height, .headless = true});
  std::shared_ptr<GpuSurface> gpu = makeGlGpu(window);
  std::shared_ptr<GpuContext> context;
  std::shared_ptr<GpuVertexBuffer> vertices;
  std::shared_ptr<GpuIndexBuffer> indexes;
  std::shared_ptr<GpuProgram> plain, textured;
};
