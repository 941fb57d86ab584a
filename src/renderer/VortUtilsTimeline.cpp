// VortUtils::timelineToVortMovie: the frames of an authored clip, baked into one sheet.

#include <algorithm>
#include <cmath>

#include "platform/core/DebugOutput.h"
#include "platform/display/Clip.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int FrameGap = 2;  // px between frames

// Measures the frames and gives each its place at once; draw() works later from the numbers kept
// here. place() has to run before draw() and before the height is read.
struct FrameSheet {
  struct Frame {
    int number;
    Rect area;     // px on the sheet
    Point offset;  // px; of the area from the clip's origin
  };

  std::shared_ptr<Clip> clip;
  double scaleX, scaleY;  // px per unit
  int width = VortTextureAtlas::MaxTextureWidth / 2, height = 1;
  std::vector<Frame> frames;

  // Row by row.
  void place(int first, int last, double inflate) {
    int x = 0, y = 0, nextRow = 0;
    for (int number = first; number <= last; ++number) {
      clip->gotoAndStop(number);
      const Rect bounds = clip->localBounds();
      // Rounding outward keeps edge pixels that are only partly covered. At 2 px per unit, bounds
      // from 1.3 to 4.3 become 2.6 to 8.6, so left is 2 and the width 9 - 2 = 7.
      const double left = std::floor((bounds.x - inflate) * scaleX),
                   top = std::floor((bounds.y - inflate) * scaleY);
      const int frameWidth = static_cast<int>(std::ceil((bounds.right() + inflate) * scaleX) - left);
      const int frameHeight = static_cast<int>(std::ceil((bounds.bottom() + inflate) * scaleY) - top);
      // The next row starts below the tallest frame so far; nextRow already includes the gap.
      if (x + frameWidth > width) {
        x = 0;
        y = nextRow;
      }
      // Skipping does not end the loop, since a smaller frame further on may still fit.
      if (frameWidth > width || y + frameHeight > VortTextureAtlas::MaxTextureHeight) {
        debugOutput("no room for frame " + std::to_string(number));
        continue;
      }
      const Rect area{static_cast<double>(x), static_cast<double>(y), static_cast<double>(frameWidth),
                      static_cast<double>(frameHeight)};
      frames.push_back({number, area, {left, top}});
      x += frameWidth + FrameGap;
      nextRow = std::max(nextRow, y + frameHeight + FrameGap);
    }
    // Without a placed frame the height is still 1. The upper limit can only cut the gap under the
    // last row, because placed frames end within it.
    height = std::clamp(nextRow, 1, VortTextureAtlas::MaxTextureHeight);
  }

  std::shared_ptr<Bitmap> draw() const {
    const auto bitmap = std::make_shared<Bitmap>(width, height);
    for (const Frame& frame : frames) {
      clip->gotoAndStop(frame.number);
      // Moves the frame's top left corner onto its area: an offset of -10 and an area at 50 give a
      // shift of 60, and -10 + 60 = 50.
      const Matrix place{scaleX, 0, 0, scaleY, frame.area.x - frame.offset.x, frame.area.y - frame.offset.y};
      bitmap->draw(*clip, place, frame.area, VortUtils::RenderQuality);
    }
    return bitmap;
  }
};

}  // namespace

std::shared_ptr<VortMovie> VortUtils::timelineToVortMovie(const std::shared_ptr<Clip>& clip,
                                                          const TimelineOptions& options) {
  const double density = drawingDensity();
  const int frameCount = clip->totalFrames();
  const int last = options.endFrame == 0 ? frameCount : std::min(options.endFrame, frameCount);
  const auto sheet =
      std::make_shared<FrameSheet>(FrameSheet{clip, options.scaleX * density, options.scaleY * density});
  sheet->place(std::max(options.startFrame, 1), last, options.inflate);

  // The builder shares the sheet, so the clip and the places stay alive for later drawings. Width
  // and height are passed now, which is why place() comes first.
  const auto source = make<CustomTextureSource>([sheet] { return sheet->draw(); }, sheet->width,
                                                sheet->height, true, density);
  const auto atlas = make<VortTextureAtlas>(source);
  std::vector<std::shared_ptr<VortTexture>> pictures;
  // Names keep the clip's frame numbers while the pictures close up: if frame 2 had no room,
  // "frame3" is the movie's second picture.
  for (const auto& [number, area, offset] : sheet->frames) {
    pictures.push_back(atlas->addTexture("frame" + std::to_string(number), static_cast<int>(area.x),
                                         static_cast<int>(area.y), static_cast<int>(area.width),
                                         static_cast<int>(area.height), static_cast<int>(offset.x),
                                         static_cast<int>(offset.y)));
  }
  return make<VortMovie>(std::make_shared<VortMovieDef>(pictures, options.frameRate, options.repeating));
}
