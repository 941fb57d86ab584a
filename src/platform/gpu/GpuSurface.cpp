/*
 * Queues requests for a context and answers them in run, so that events never come from within
 * requestContext. An answer disposes the old context, makes a new one and dispatches success or
 * failure. Two factories supply the maker, for real drawing or for recording.
 */
#include "platform/gpu/GpuSurface.h"

#include <exception>
#include <utility>

#include "platform/gpu/GlContext.h"
#include "platform/gpu/RecordingContext.h"

void GpuSurface::requestContext(bool basicOnly) {
  _requests.push_back(basicOnly);
}

void GpuSurface::run() {
  const bool lost = _context && _context->disposed();
  // A waiting request replaces the lost context anyway; otherwise the last asked level is used
  // again.
  if (lost && _requests.empty()) _requests.push_back(_basicOnly);
  // The list is emptied first, so a request made by a listener waits for the next run.
  for (const bool basicOnly : std::exchange(_requests, {})) answer(basicOnly);
}

void GpuSurface::answer(bool basicOnly) {
  _basicOnly = basicOnly;
  loseContext();
  // After a failure _context stays empty, which doesn't count as lost: another attempt needs a new
  // request.
  _context.reset();
  std::string problem = "No GPU context";
  try {
    const bool refused = refuses && refuses(++_requestCount);
    if (!refused) _context = _makeContext(*this, basicOnly);
  } catch (const std::exception& error) {
    problem = error.what();
  }
  // Outside the try, so an exception from a listener isn't reported as a failed context.
  if (_context) return dispatch("contextCreated");
  TextEvent event("error", problem);
  dispatchEvent(event);
}

void GpuSurface::loseContext() {
  // The disposed context stays in _context, where the next run finds it and replaces it.
  if (_context) _context->dispose();
}

std::shared_ptr<GpuSurface> makeGlGpu(std::shared_ptr<GlWindow> window) {
  return make<GpuSurface>([window](GpuSurface& surface, bool basicOnly) {
    // shared_from_this needs a surface that a shared_ptr already owns.
    const auto self = std::static_pointer_cast<const GpuSurface>(surface.shared_from_this());
    return std::make_shared<GlContext>(window, self, basicOnly);
  });
}

std::shared_ptr<GpuSurface> makeRecordingGpu(GpuLevel level) {
  return make<GpuSurface>([level](GpuSurface&, bool basicOnly) {
    return std::make_shared<RecordingContext>(basicOnly ? GpuLevel::Basic : level);
  });
}
