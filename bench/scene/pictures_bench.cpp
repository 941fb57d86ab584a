// 10,000 small pictures of one sheet, each moved, turned and tinted in every frame: through the scene, and
// with SDL's own 2D renderer on a context of the same kind. They take turns, so that a busy machine slows
// both. Prints the processor time of a frame and scene / SDL: first without the rasteriser, then in all.

#include <GLES2/gl2.h>
#include <SDL.h>

#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "bench/Measure.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/display/Display.h"
#include "platform/gpu/GlWindow.h"
#include "platform/gpu/GpuSurface.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int Width = 1024, Height = 768;
constexpr int Pictures = 10000;
constexpr int Kinds = 16, KindSize = 16;  // sub-textures of the sheet, beside one another; px
// Each side draws 160 frames in a comparison, in 40 short turns.
constexpr int FramesPerTurn = 4, Turns = 40;
constexpr double GoalRatio = 1;

// What one picture looks like in one frame. x and y are its middle, and the color is 0xRRGGBB
// without alpha.
struct Look {
  double x, y, degrees;
  std::uint32_t color;
};

// Depends on nothing but its arguments, so both sides draw the same frame and pay the same for
// working it out. Picture 30 in frame 4 stands at 98, 62 and is turned by 50 degrees.
Look lookOf(int picture, int frame) {
  // Unsigned on purpose: the product exceeds 32 bits and has to wrap, which is undefined for
  // signed numbers.
  const std::uint32_t mixed = static_cast<std::uint32_t>(picture) * 2654435761U;
  return {static_cast<double>((picture * 37 + frame * 3) % Width),
          static_cast<double>((picture * 53 + frame * 2) % Height),
          static_cast<double>((picture * 7 + frame * 5) % 360 - 180),
          (mixed + static_cast<std::uint32_t>(frame) * 40503) & 0xFFFFFF};
}

// Balls with soft edges, multiplied by alpha.
std::shared_ptr<Bitmap> makeSheet() {
  auto sheet = std::make_shared<Bitmap>(Kinds * KindSize, KindSize);
  for (int y = 0; y < KindSize; ++y) {
    for (int x = 0; x < Kinds * KindSize; ++x) {
      // The division is between whole numbers and gives the kind, 0 to 15. The radius grows from 3
      // to 6.75 px, which stays inside the half width of 8, so a ball never touches its neighbour
      // on the sheet.
      const double radius = 3 + x / KindSize * 0.25;
      const double distance = std::hypot(x % KindSize + 0.5 - KindSize / 2.0, y + 0.5 - KindSize / 2.0);
      // Alpha falls from full to nothing over one pixel. With a radius of 3.5 and a distance of 3
      // it is 127. The half added above measures from the middle of the pixel.
      const auto alpha = static_cast<std::uint32_t>(std::clamp(radius - distance, 0.0, 1.0) * 255);
      // Copies the alpha into all four bytes, which is white already multiplied by alpha: 127
      // becomes 0x7F7F7F7F.
      sheet->row(y)[x] = alpha * 0x01010101U;
    }
  }
  return sheet;
}

// The scene's half of the comparison. It offers the same four calls as SdlSide, so the templates
// below can drive either: beginTurn, then draw, then show or picture.
class SceneSide {
 public:
  explicit SceneSide(const std::shared_ptr<Bitmap>& sheet) : _context(SDL_GL_GetCurrentContext()) {
    _gpu->run();
    const auto atlas = make<VortTextureAtlas>(make<BitmapTextureSource>(sheet, 1));
    std::vector<std::shared_ptr<VortTexture>> kinds;
    for (int kind = 0; kind < Kinds; ++kind) {
      kinds.push_back(atlas->addTexture(std::to_string(kind), kind * KindSize, 0, KindSize, KindSize));
    }
    for (int i = 0; i < Pictures; ++i) {
      // The kinds repeat every 16 pictures, as in SdlSide, so picture 20 shows kind 4. Centring
      // makes x and y mean the middle of the picture, which lookOf expects.
      _images.push_back(_stage->getLayerBase()->addImage(kinds[static_cast<std::size_t>(i % Kinds)]));
      _images.back()->center();
    }
  }

  // Both sides live on one thread, which has one current context at a time. Without this call the
  // GL commands would land in the other side's window.
  void beginTurn() { SDL_GL_MakeCurrent(_window->sdl(), _context); }
  void draw(int frame) {
    for (int i = 0; i < Pictures; ++i) {
      const Look look = lookOf(i, frame);
      VortImage& image = *_images[static_cast<std::size_t>(i)];
      image.setX(look.x);
      image.setY(look.y);
      image.setRotation(look.degrees);
      image.setTintMult(look.color);
    }
    _stage->draw();
  }
  void show() { _window->swap(); }
  std::shared_ptr<Bitmap> picture() { return _gpu->context()->readBack(); }

 private:
  // The window must stay the first member. Creating it leaves a GL context current, which the
  // constructor then stores, and the GPU and the stage are built on it in the order of
  // declaration.
  std::shared_ptr<GlWindow> _window = std::make_shared<GlWindow>(
      GlWindow::Options{.title = "", .width = Width, .height = Height, .headless = true});
  SDL_GLContext _context;
  std::shared_ptr<GpuSurface> _gpu = makeGlGpu(_window);
  std::shared_ptr<VortStage> _stage =
      make<VortStage>(std::make_shared<Display>(Width, Height), _gpu, nullptr);
  std::vector<std::shared_ptr<VortImage>> _images;
};

class SdlSide {
 public:
  // The hints have to be set before the renderer is created, as SDL reads them at that point.
  explicit SdlSide(const Bitmap& sheet) {
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");  // naming a driver would switch it off
    _window = SDL_CreateWindow("", 0, 0, Width, Height, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    _renderer = SDL_CreateRenderer(_window, -1, SDL_RENDERER_ACCELERATED);
    if (!_renderer) throw std::runtime_error(SDL_GetError());
    // The renderer made its own context and left it current, so it can be picked up here for
    // beginTurn.
    _context = SDL_GL_GetCurrentContext();
    _sheet = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, sheet.width(),
                               sheet.height());
    // The pitch is in bytes, four to a pixel.
    SDL_UpdateTexture(_sheet, nullptr, sheet.data(), sheet.width() * 4);
    SDL_SetTextureScaleMode(_sheet, SDL_ScaleModeLinear);
    // The sheet is already multiplied by alpha, so the source is added as it is and only the
    // target is weakened. SDL's usual blending would multiply a second time and darken the soft
    // edges, 127 to about 63.
    const SDL_BlendMode multiplied = SDL_ComposeCustomBlendMode(
        SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
        SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    // A renderer may refuse a composed blend mode, so the answer is checked.
    if (SDL_SetTextureBlendMode(_sheet, multiplied) != 0) throw std::runtime_error(SDL_GetError());
  }
  ~SdlSide() {
    // Destroying the renderer frees its textures too, so the sheet needs no call of its own. The
    // window goes last because the renderer draws into it.
    SDL_DestroyRenderer(_renderer);
    SDL_DestroyWindow(_window);
  }
  // A copy would destroy the same window and renderer a second time.
  SdlSide(const SdlSide&) = delete;
  SdlSide& operator=(const SdlSide&) = delete;

  void beginTurn() { SDL_GL_MakeCurrent(_window, _context); }
  void draw(int frame) {
    SDL_SetRenderDrawColor(_renderer, 0, 0, 0, 255);
    SDL_RenderClear(_renderer);
    for (int i = 0; i < Pictures; ++i) {
      const Look look = lookOf(i, frame);
      // The tint is a state of the texture, not of the single copy, so it must be set anew before
      // each picture.
      SDL_SetTextureColorMod(_sheet, look.color >> 16 & 255, look.color >> 8 & 255, look.color & 255);
      const SDL_Rect kind{i % Kinds * KindSize, 0, KindSize, KindSize};
      // SDL wants the upper left corner, so half a picture is taken off: a middle at 98, 62 gives
      // 90, 54. The null passed for the centre below turns the picture about its middle, as in the
      // scene.
      const SDL_FRect place{static_cast<float>(look.x - KindSize / 2.0),
                            static_cast<float>(look.y - KindSize / 2.0), KindSize, KindSize};
      SDL_RenderCopyExF(_renderer, _sheet, &kind, &place, look.degrees, nullptr, SDL_FLIP_NONE);
    }
    // SDL only queues the copies while it batches. Flushing hands them to GL within draw, as the
    // scene does with its own.
    SDL_RenderFlush(_renderer);
  }
  void show() { SDL_RenderPresent(_renderer); }
  // Has to be called before show, since the contents of the back buffer are not kept for certain
  // after a swap.
  std::shared_ptr<Bitmap> picture() {
    auto picture = std::make_shared<Bitmap>(Width, Height, false);
    SDL_RenderReadPixels(_renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, picture->data(), Width * 4);
    return picture;
  }

 private:
  SDL_Window* _window = nullptr;
  SDL_GLContext _context = nullptr;
  SDL_Renderer* _renderer = nullptr;
  SDL_Texture* _sheet = nullptr;
};

// Turned edges may fall on the other side of a pixel's middle; anything else is a fault of this program.
void requireSamePicture(const Bitmap& first, const Bitmap& second) {
  // A pixel counts as different when red, green or blue is more than 24 steps apart; alpha is not
  // compared. One percent of 1024 x 768 allows 7,864 such pixels, and one more stops the program.
  constexpr int Tolerance = 24;
  constexpr double MostDifferent = 0.01;
  int different = 0;
  for (int y = 0; y < Height; ++y) {
    for (int x = 0; x < Width; ++x) {
      const std::uint32_t a = first.row(y)[x], b = second.row(y)[x];
      bool same = true;
      for (const int shift : {0, 8, 16}) {
        same &=
            std::abs(static_cast<int>(a >> shift & 255) - static_cast<int>(b >> shift & 255)) <= Tolerance;
      }
      different += !same;
    }
  }
  if (different > MostDifferent * Width * Height) {
    throw std::runtime_error("Two pictures: " + std::to_string(different) + " px differ");
  }
}

// Draws frame 0 and reads it back without showing it. Both sides use the same frame, so the
// pictures can be compared.
template <class Side>
std::shared_ptr<Bitmap> firstPicture(Side& side) {
  side.beginTurn();
  side.draw(0);
  return side.picture();
}

// Milliseconds of a frame. Without rasterising, the driver drops every triangle before it sets it up.
template <class Side>
double takeTurn(Side& side, int firstFrame, bool rasterises) {
  // The culling state belongs to the context, so the right one must be current before it is set.
  // It is set in every turn, as the same contexts serve both comparisons.
  side.beginTurn();
  glCullFace(GL_FRONT_AND_BACK);
  rasterises ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
  // Counts all threads, because the software rasteriser works on threads of its own.
  return measureMs(Threads::All,
                   [&] {
                     for (int frame = 0; frame < FramesPerTurn; ++frame) {
                       side.draw(firstFrame + frame);
                       side.show();
                     }
                     // Waits inside the measurement until the driver has finished. Work still
                     // under way would otherwise be charged to the other side's next turn.
                     glFinish();
                   }) /
         FramesPerTurn;
}

// The sides swap the first place from turn to turn, so neither gains from always coming second.
// Both draw the same frames: turn 3 covers 12 to 15. The result is the median of the ratios of
// single turns, whose halves ran close together, and not the ratio of the two medians.
void compareTimes(SceneSide& scene, SdlSide& sdl, bool rasterises) {
  std::vector<double> sceneMs, sdlMs, ratios;
  for (int turn = 0; turn < Turns; ++turn) {
    const int frame = turn * FramesPerTurn;
    const bool sceneFirst = turn % 2 == 0;
    if (sceneFirst) sceneMs.push_back(takeTurn(scene, frame, rasterises));
    sdlMs.push_back(takeTurn(sdl, frame, rasterises));
    if (!sceneFirst) sceneMs.push_back(takeTurn(scene, frame, rasterises));
    ratios.push_back(sceneMs.back() / sdlMs.back());
  }
  std::printf("scene  %.2f ms a frame\n", median(sceneMs));
  std::printf("SDL    %.2f ms a frame\n", median(sdlMs));
  std::printf("ratio  %.2f (goal: at most %.1f)\n", median(ratios), GoalRatio);
}

// The platform is installed before either side is built. The pictures are compared before any
// timing, as times would mean little if the two sides drew different things.
void compare() {
  Platform services;
  services.clock = std::make_shared<SteppedClock>();
  services.timers = std::make_shared<Timers>(services.clock);
  Platform::install(services);
  const auto sheet = makeSheet();
  SceneSide scene(sheet);
  SdlSide sdl(*sheet);
  requireSamePicture(*firstPicture(scene), *firstPicture(sdl));

  std::puts("Without the rasteriser");
  compareTimes(scene, sdl, false);
  std::puts("In all");
  compareTimes(scene, sdl, true);
}

}  // namespace

// Turns a failed setup or differing pictures into a message and exit code 1.
int main() {
  try {
    compare();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "bench: %s\n", error.what());
    return 1;
  }
}
