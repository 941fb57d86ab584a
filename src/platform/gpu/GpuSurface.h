#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/gpu/Gpu.h"

class GlWindow;

// The surface over any kind of context: answers requests, and replaces a lost context unasked.
class GpuSurface : public Gpu {
 public:
  // Answers none, or throws, when there can't be one.
  using MakeContext = std::function<std::shared_ptr<GpuContext>(GpuSurface& surface, bool basicOnly)>;
  explicit GpuSurface(MakeContext makeContext) : _makeContext(std::move(makeContext)) {}

  void requestContext(bool basicOnly) override;
  std::shared_ptr<GpuContext> context() const override { return _context; }
  void run() override;

  // For tests: refuses requests by their number, counted from 1; replacements of lost contexts count too.
  std::function<bool(int request)> refuses;
  // As if the device had taken the context away.
  void loseContext();

 private:
  void answer(bool basicOnly);

  MakeContext _makeContext;
  std::shared_ptr<GpuContext> _context;
  std::vector<bool> _requests;  // basicOnly
  bool _basicOnly = false;
  int _requestCount = 0;
};

std::shared_ptr<GpuSurface> makeGlGpu(std::shared_ptr<GlWindow> window);
std::shared_ptr<GpuSurface> makeRecordingGpu(GpuLevel level = GpuLevel::Extended);
