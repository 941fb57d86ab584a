#pragma once

#include <array>
#include <memory>
#include <optional>

#include "framework/Gate.h"
#include "platform/display/AsideDrawing.h"
#include "platform/gpu/Gpu.h"
#include "renderer/QuadBatcher.h"
#include "renderer/VortProgram.h"
#include "renderer/elements/VortElementContainer.h"

class Display;
class Timer;

// The root of the GPU scene and the owner of the GPU context. Screens are built in its two layers; the
// application calls `draw` once a frame, right after the frame clock.
//
// A lost context is survived: the tree leaves the stage, every GPU object is freed, and about half a second
// after the new context has come everything is attached, drawn and shown again.
class VortStage : public VortElementContainer {
 public:
  static constexpr int LAYER_BOTTOM = 0;
  static constexpr int LAYER_TOP = 1;
  static constexpr int LAYER_NUM = 2;
  static double ContentScaleFactor;  // extra density of everything drawn into textures

  // onReady is called once, later: with a context, or without one when the device gives none.
  VortStage(std::shared_ptr<Display> display, std::shared_ptr<Gpu> gpu, Callback<> onReady);
  ~VortStage() override;
  void setUp() override;

  Gate taps;  // on anything in the scene

  // None until one was obtained, and when none could be.
  const std::shared_ptr<GpuContext>& context() const { return _context; }
  Rect viewport() const { return _viewport; }  // display pixels

  void draw();

  std::shared_ptr<VortElementContainer> getLayer(int index) const {
    return _layers.at(static_cast<std::size_t>(index));
  }
  std::shared_ptr<VortElementContainer> getLayerBase() const { return getLayer(LAYER_BOTTOM); }

  // Frees the memory of all sheets: takes the layers off the stage until `restoreStage`.
  void clearStage();
  void restoreStage();
  // What leaves the stage now is only put aside: while it is cleared, and after a lost context.
  bool comesBack() const { return _cleared || _restoring; }

  // Both the scene and its surface, for full-screen views of others.
  void hideGpuStage();
  void showGpuStage();

  void disposeContext();  // a new one comes unasked
  void enableMouseOver();
  bool isSoftwareRendering() const;

  // For elements that join the stage.
  const std::shared_ptr<OwnDrawing> ownDrawing = std::make_shared<OwnDrawing>();
  int frameNumber() const { return _frameNumber; }  // of the picture that is drawn next, or now

  // For elements that draw.
  QuadBatcher& quads() { return _quads; }
  VortProgram& programs() { return _programs; }
  // Clip space to display pixels.
  const Matrix& fromClip() const { return _fromClip; }
  // Narrows the clip in force to a rectangle in display pixels. False when less than a pixel is left: nothing
  // has changed then, and nothing need be drawn.
  bool narrowClip(const Rect& px);
  const std::optional<Rect>& getScissorRect() const { return _clip; }
  void setScissorRect(const std::optional<Rect>& px);

  // Every point of the viewport hits the stage.
  VortElement* hitTest(double px, double py) override;

 protected:
  void checkChild(const VortElement& child) const override;

 private:
  void onContextCreated();
  void onContextError(Event& event);
  void contextFailed(const std::string& reason);
  void requestBasicContext();

  void startRestoring();
  void attachAgain();
  void showAgain();
  void park();
  void unpark();

  void drawScene();
  void onPointer(PointerEvent& event);
  void onPointerMove(PointerEvent& event);

  std::shared_ptr<Display> _display;
  std::shared_ptr<Gpu> _gpu;
  Callback<> _onReady;
  std::shared_ptr<GpuContext> _context;
  Rect _viewport;
  Matrix _toClip, _fromClip;
  std::optional<Rect> _clip;
  VortProgram _programs;
  QuadBatcher _quads{_programs};

  int _frameNumber = 0;
  bool _mayRetry = true;
  bool _ready = false;  // onReady has been called
  bool _restoring = false;
  bool _cleared = false;
  bool _addingOwnChildren = false;
  std::shared_ptr<Timer> _restoreTimer;
  std::array<std::shared_ptr<VortElementContainer>, LAYER_NUM> _layers;
  std::vector<std::shared_ptr<VortElement>> _parked;  // off the stage while it is cleared or being restored
};
