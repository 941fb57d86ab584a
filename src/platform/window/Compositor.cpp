#include "platform/window/Compositor.h"

#include <algorithm>
#include <array>

#include "platform/display/Display.h"
#include "platform/gpu/GlWindow.h"
#include "platform/window/TreeStamp.h"

namespace {

const ProgramSource TreeProgram{"display tree",
                                "attribute vec4 va0; varying vec2 place;"
                                "void main() { gl_Position = vec4(va0.xy, 0.0, 1.0); place = va0.zw; }",
                                "precision mediump float; uniform sampler2D fs0; varying highp vec2 place;"
                                "void main() { gl_FragColor = texture2D(fs0, place); }"};

}  // namespace

Compositor::Compositor(std::shared_ptr<GlWindow> window, std::shared_ptr<Gpu> gpu,
                       std::shared_ptr<Display> display)
    : _window(std::move(window)),
      _gpu(std::move(gpu)),
      _display(std::move(display)),
      _context(std::make_shared<GlContext>(_window, std::weak_ptr<const Gpu>(), false)) {}

void Compositor::compose() {
  const bool isNew = gpuPictureIsNew();  // asked every frame: it remembers
  if (!isNew || !_gpu->visible) _context->clear(0, 0, 0, 1);

  const std::size_t stamp = treeStamp(*_display->root());
  if (stamp != _stamp) {
    _stamp = stamp;
    if (stamp) drawTree();
  }
  if (!stamp || _treeArea.empty()) return;
  _context->configureBackBuffer(_display->width(), _display->height());
  _context->setProgram(_program);
  _context->setVertexSlot(0, _vertices, 0, 4);
  _context->setTexture(0, _texture);
  _context->setBlending(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
  _context->drawTriangles(_indexes, 0, 2);
}

std::shared_ptr<Bitmap> Compositor::picture() {
  return _context->readBack();
}

bool Compositor::gpuPictureIsNew() {
  const auto context = _gpu->context();
  if (!context || context->disposed()) return false;
  const bool same = _lastContext.lock() == context;
  const long before = same ? _lastPresent : 0;
  _lastContext = context;
  _lastPresent = context->counts.presents;
  return _lastPresent != before;
}

void Compositor::drawTree() {
  if (!_tree) _tree = std::make_unique<Bitmap>(_display->width(), _display->height());
  const Rect before = _treeArea;
  for (int y = static_cast<int>(before.y); y < before.bottom(); ++y) {
    std::fill_n(_tree->row(y) + static_cast<int>(before.x), static_cast<int>(before.width), 0);
  }
  _display->drawOver(*_tree);
  _treeArea = _tree->visibleBounds();
  uploadTree(before.united(_treeArea));
  if (!_treeArea.empty()) placeQuad(_treeArea);
}

void Compositor::uploadTree(const Rect& area) {
  if (_texture) {
    return _texture->uploadPart(*_tree, static_cast<int>(area.x), static_cast<int>(area.y),
                                static_cast<int>(area.width), static_cast<int>(area.height));
  }
  _texture = std::make_shared<GlTexture>(*_context, _tree->width(), _tree->height());
  _texture->upload(*_tree);
  _program = _context->createProgram(TreeProgram);
  _vertices = _context->createVertexBuffer(4, 4);
  _indexes = _context->createIndexBuffer(6);
  _indexes->upload(std::array<std::uint16_t, 6>{0, 1, 2, 0, 2, 3});
}

void Compositor::placeQuad(const Rect& area) {
  const float left = static_cast<float>(area.x / _display->width());
  const float right = static_cast<float>(area.right() / _display->width());
  const float top = static_cast<float>(area.y / _display->height());
  const float bottom = static_cast<float>(area.bottom() / _display->height());
  const auto x = [](float part) { return part * 2 - 1; };
  const auto y = [](float part) { return 1 - part * 2; };
  _vertices->upload(std::array<float, 16>{x(left), y(top), left, top, x(right), y(top), right, top,  //
                                          x(right), y(bottom), right, bottom, x(left), y(bottom), left,
                                          bottom});
}
