#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/BackgroundWork.h"
#include "platform/core/Platform.h"
#include "platform/gpu/GpuSurface.h"
#include "platform/window/Compositor.h"

class LaterStarts;

struct HostOptions {
  std::string title;
  int width = 0, height = 0;  // px; 0: as suits the screen
  bool wholeScreen = false;
  std::string icon;           // a picture in the package
  std::string userFolder;     // private to the program: "files", "stores" and "secrets" are made in it
  std::string packageFolder;  // what the program came with, its authored art in "symbols"
  std::vector<std::string> languages;        // preferred ones; none: the system's
  std::vector<std::string> plainHttpHosts;   // "host:port" of local test servers
  std::vector<std::string> arguments;        // with which the program was started
  std::shared_ptr<LaterStarts> laterStarts;  // brings the window to the front; or none
  Platform services;                         // stand-ins; every empty place gets the real thing
};

// The device as the program sees it: builds and installs the full set of services, and runs the rounds in
// which everything reaches the program. GameWindow and StepHost are the two kinds.
class Host {
 public:
  virtual ~Host();
  Host(const Host&) = delete;
  Host& operator=(const Host&) = delete;

  GpuSurface& gpu() const { return *_gpu; }

 protected:
  // Without a window the GPU context only records.
  Host(const HostOptions& options, std::shared_ptr<GlWindow> window, int workThreads);

  // A round: input first (the caller's), then what has come due or arrived, then the frame.
  void deliver();
  [[nodiscard]] bool frame();  // false: it looks like the last one and has not been drawn

  const std::shared_ptr<GlWindow>& window() const { return _window; }
  Compositor* compositor() const { return _compositor.get(); }

 private:
  void install(const HostOptions& options);
  void launch();

  std::shared_ptr<GlWindow> _window;
  std::shared_ptr<BackgroundWork> _work;
  std::shared_ptr<GpuSurface> _gpu;
  std::unique_ptr<Compositor> _compositor;
  std::vector<std::string> _arguments;
  bool _launched = false;
  int _rounds = 0;
};
