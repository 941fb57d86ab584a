/*
 * Runs a drawing function once, on whichever thread asks first: the background worker or a caller
 * of picture(). The worker holds a weak pointer, so a drawing that everybody has let go before its
 * turn is skipped along with its onDrawn.
 */
#include "platform/display/AsideDrawing.h"

#include <exception>
#include <utility>

#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"

std::shared_ptr<AsideDrawing> AsideDrawing::start(Draw draw, std::function<void()> onDrawn) {
  const auto& work = Platform::the().work;
  if (!work) return nullptr;
  auto drawing = std::make_shared<AsideDrawing>(std::move(draw));
  const std::weak_ptr<AsideDrawing> wanted = drawing;
  work->post(
      [wanted] {
        if (const auto drawing = wanted.lock()) drawing->picture();
      },
      [wanted, onDrawn = std::move(onDrawn)] {
        const auto drawing = wanted.lock();
        if (!drawing) return;
        if (!drawing->picture()) debugOutput("A picture can't be drawn");
        onDrawn();
      });
  return drawing;
}

std::shared_ptr<Bitmap> AsideDrawing::picture() {
  std::call_once(_drawn, [this] {
    try {
      // The exception is caught inside call_once, so a failed drawing counts as done and isn't
      // tried again.
      _picture = std::exchange(_draw, nullptr)();
    } catch (const std::exception&) {  // what is missing in the art has no size
    }
  });
  return _picture;
}
