/*
 * Decides for each frame whether anything has to be drawn, and if so draws the display tree over
 * the GPU picture. compose compares the tree's pieces with those of the last call and may leave
 * the frame out; drawFrame asks the program for its picture, clears where none came and draws the
 * pieces as textured quads. _pieces must be up to date before drawFrame runs, which both of its
 * callers see to. _framesLeftOut links them: it is above zero just when the latest frame was left
 * out.
 */
#include "platform/window/Compositor.h"

#include <array>
#include <utility>

#include "platform/display/Display.h"
#include "platform/gpu/GlWindow.h"

namespace {

// vc[0] and vc[1] carry the unit square to clip space; fc[0] is the alpha.
const ProgramSource TreeProgram{
    "display tree",
    "attribute vec4 va0; uniform vec4 vc[11]; varying vec2 place;"
    "void main() { gl_Position = vec4(dot(va0, vc[0]), dot(va0, vc[1]), 0.0, 1.0); place = va0.xy; }",
    "precision mediump float; uniform sampler2D fs0; uniform vec4 fc[5]; varying highp vec2 place;"
    "void main() { gl_FragColor = texture2D(fs0, place) * fc[0]; }"};

constexpr const char* PictureWanted = "pictureWanted";
// A picture at rest is still drawn now and then: an answer may have changed it, or the window's size.
constexpr int MostFramesLeftOut = 11;

}  // namespace

// Members are set up in the order of the class: _pictures needs _context and, through screen(),
// _display, so both must stay declared before it.
Compositor::Compositor(std::shared_ptr<GlWindow> window, std::shared_ptr<Gpu> gpu,
                       std::shared_ptr<Display> display)
    : _window(std::move(window)),
      _gpu(std::move(gpu)),
      _display(std::move(display)),
      _context(std::make_shared<GlContext>(_window, std::weak_ptr<const Gpu>(), false)),
      _pictures(_context, screen()) {}

bool Compositor::compose() {
  const auto before = std::exchange(_pieces, treePieces(*_display->root(), screen()));
  // Without a listener for "pictureWanted" the program draws on its own account, and no frame may
  // be left out.
  const bool isStill = _gpu->hasEventListener(PictureWanted) && _pieces == before && _pictures.isSharp();
  // The count goes up only for still frames. Eleven in a row are left out, and the twelfth is
  // drawn and sets the count back to 0.
  if (isStill && ++_framesLeftOut <= MostFramesLeftOut) return false;
  drawFrame();
  return true;
}

std::shared_ptr<Bitmap> Compositor::picture() {
  // After a left-out frame the back buffer cannot be relied on to hold the picture, so it is drawn
  // afresh before reading.
  if (_framesLeftOut > 0) {
    _pieces = treePieces(*_display->root(), screen());
    drawFrame();
  }
  return _context->readBack();
}

void Compositor::drawFrame() {
  _framesLeftOut = 0;
  // Must come before the question whether the picture is new, since listeners draw and present in
  // answer to it.
  _gpu->dispatch(PictureWanted);
  const bool isNew = gpuPictureIsNew();  // asked every frame: it remembers
  // A new picture already stands in the back buffer and must not be wiped, unless its surface is
  // hidden.
  if (!isNew || !_gpu->visible) _context->clear(0, 0, 0, 1);
  if (!_pieces.empty()) drawPieces();
  _pictures.endFrame();
}

bool Compositor::gpuPictureIsNew() {
  const auto context = _gpu->context();
  if (!context || context->disposed()) return false;
  const bool same = _lastContext.lock() == context;
  // Another context counts its presents from its own start, so it is compared with 0 and not with
  // the old one's number.
  const long before = same ? _lastPresent : 0;
  _lastContext = context;
  _lastPresent = context->counts.presents;
  return _lastPresent != before;
}

void Compositor::drawPieces() {
  // Scales to the range -1 to 1 and turns y upwards. On a display of 800 x 600 the corner 0, 0
  // goes to -1, 1 and the middle 400, 300 to 0, 0.
  const Matrix toClipSpace{2.0 / _display->width(), 0, 0, -2.0 / _display->height(), -1, 1};
  const auto f = [](double value) { return static_cast<float>(value); };
  prepareQuad();
  // One quad for each piece, under the same index.
  const auto quads = _pictures.quadsOf(_pieces, _display->quality);
  for (std::size_t i = 0; i < _pieces.size(); ++i) {
    const TreePiece& piece = _pieces[i];
    const PiecePictures::Quad& quad = quads[i];
    if (!quad.texture || piece.clip.empty()) continue;
    const Matrix m = quad.toDisplay.then(toClipSpace);
    const float alpha = f(piece.alpha);
    _context->setClip(piece.clip == screen() ? std::nullopt : std::optional(piece.clip));
    // The vertices give x and y only, and GL fills in 0 and 1 for z and w. The shift therefore
    // stands in the fourth place, where it is multiplied by 1.
    _context->setVertexConstants(0, std::array{f(m.a), f(m.c), 0.0f, f(m.tx), f(m.b), f(m.d), 0.0f, f(m.ty)});
    // All four channels are scaled alike, because the blending set in prepareQuad expects colours
    // already multiplied by their alpha.
    _context->setFragmentConstants(0, std::array{alpha, alpha, alpha, alpha});
    _context->setTexture(0, quad.texture);
    _context->drawTriangles(_indexes, 0, 2);
  }
  // Otherwise the last piece's clip would also cut the next frame's clear.
  _context->setClip(std::nullopt);
}

void Compositor::prepareQuad() {
  if (!_program) {
    _program = _context->createProgram(TreeProgram);
    _vertices = _context->createVertexBuffer(4, 2);
    _vertices->upload(std::array<float, 8>{0, 0, 1, 0, 1, 1, 0, 1});
    _indexes = _context->createIndexBuffer(6);
    // Two triangles that share the diagonal from corner 0 to corner 2.
    _indexes->upload(std::array<std::uint16_t, 6>{0, 1, 2, 0, 2, 3});
  }
  _context->configureBackBuffer(_display->width(), _display->height());
  _context->setProgram(_program);
  _context->setVertexSlot(0, _vertices, 0, 2);
  _context->setBlending(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
}

Rect Compositor::screen() const {
  return {0, 0, static_cast<double>(_display->width()), static_cast<double>(_display->height())};
}
