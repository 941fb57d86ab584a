/*
 * Builds a tall layer of sky, two cloud banks and scattered clouds, and later dissolves it.
 * setUp() stacks the parts from back to front and remembers the low clouds; depart() sets these
 * drifting, fades the bottom bank, then the whole layer, and at the end takes it off the stage and
 * calls back. The places are fixed lists, while size, mirroring and opacity come from a generator
 * with a fixed seed, so the order of its calls decides the look.
 */
#include "game/kit/assets/Clouds.h"

#include <algorithm>
#include <utility>

#include "framework/TimeMan.h"
#include "framework/easing/GenericEaser.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr std::uint32_t SkyTop = 0xD0E0FF, SkyBottom = 0x61F0EE;
// The gradient only changes downwards, so a narrow strip is enough and is stretched to the full
// width.
constexpr int SkyWidthPx = 8, TallestSkyPx = 2048;

constexpr double BankWidth = 1024, BankHeight = 512;  // of the authored bank; it is stretched to the display
constexpr double TopBankY = -200, BelowLayer = 120;

// Heights count downwards from the upper edge of the layer, so these clouds rise above it, by up
// to 620 units.
const std::vector<Point> HighClouds = {{-200, -400}, {15, -570},  {200, -320}, {550, -270},
                                       {600, -500},  {800, -620}, {1000, -380}};
const std::vector<Point> MiddleClouds = {{0, 300},     {550, 400},  {500, 450},  {300, 600},   {800, 800},
                                         {100, 820},   {1000, 900}, {650, 1100}, {-100, 1200}, {0, 1350},
                                         {1100, 1400}, {500, 1700}, {50, 1600},  {900, 0}};
// Heights above the lower edge of the layer.
const std::vector<Point> LowClouds = {{-50, 240}, {50, 120},  {5, 20},    {-100, 40}, {200, 60},  {300, 250},
                                      {400, 300}, {200, 310}, {600, 50},  {800, 70},  {1100, 40}, {550, 100},
                                      {700, 300}, {660, 330}, {900, 270}, {750, 240}};

// Units a frame: the first half of the low clouds goes left, the others right, each faster than the one
// before.
constexpr double SlowestLeft = 2, SlowestRight = 1, FasterByCloud = 0.25;

// One after the other: the layer is gone seven seconds after depart().
constexpr double BottomFadeSeconds = 2, LayerFadeSeconds = 5;

}  // namespace

void Clouds::setUp() {
  VortElementContainer::setUp();
  interactive = false;
  setY(AppBase::ScreenHeight);
  addSky();
  addBanks();

  // Without the symbol there are just sky and banks. _lowClouds then stays empty, and drift() has
  // nothing to move.
  const auto cloud = Platform::the().symbols->create("link_cloud");
  if (!cloud) return;
  const auto texture = VortUtils::displayObjectToTexture(cloud);
  addClouds(HighClouds, texture);
  addClouds(MiddleClouds, texture);
  std::vector<Point> low = LowClouds;
  for (Point& place : low) place.y = Height - place.y;
  // The low clouds are added last, so the children from this index on are exactly those that
  // drift.
  const int firstLow = numChildren();
  addClouds(low, texture);
  for (int i = firstLow; i < numChildren(); ++i) {
    _lowClouds.push_back(std::static_pointer_cast<VortImage>(getChildAt(i)));
  }
}

void Clouds::addSky() {
  // Pixels for two screens at most, though the layer is three high; the scale below stretches the
  // texture to the full height whatever its size.
  const double height =
      std::min<double>(TallestSkyPx, AppBase::ScreenHeight * 2 * VortUtils::ScreenPixelDensity);
  const auto gradient = make<Shape>();
  gradient->rectangle({0, 0, SkyWidthPx, height},
                      {.color = SkyTop, .bottomColor = SkyBottom, .gradient = true});
  const auto texture =
      VortUtils::anythingToTexture(std::static_pointer_cast<DisplayObject>(gradient), SkyWidthPx,
                                   static_cast<int>(height), false, VortUtils::ScreenPixelDensity);
  const Rect screen = AppBase::fullScreen();
  addImage(texture, screen.x - AppBase::VisibleOffset, 0, screen.width / texture->Width(),
           Height / texture->Height());
}

void Clouds::addBanks() {
  const auto art = Platform::the().symbols->create("link_cloudBank");
  if (!art) return;
  // A display 2048 pixels wide gives 2 and a picture of 2048 by 1024; one of 800 is raised to 1,
  // and beyond 4096 the picture grows no more.
  const double pixelsPerUnit = std::clamp(Platform::the().display->width() / BankWidth, 1.0, 4.0);
  const auto picture = std::make_shared<Bitmap>(static_cast<int>(BankWidth * pixelsPerUnit),
                                                static_cast<int>(BankHeight * pixelsPerUnit));
  const Rect bounds = art->localBounds();
  // Centres the art in the width, in units, before scaling to pixels. Bounds from -100 with a
  // width of 824 are shifted by 200 and then reach from 100 to 924.
  picture->draw(*art, Matrix::translation((BankWidth - bounds.width) / 2 - bounds.x, 0)
                          .then(Matrix::scaling(pixelsPerUnit, pixelsPerUnit)));
  const auto texture = VortUtils::anythingToTexture(picture);
  const Rect screen = AppBase::fullScreen();
  const double left = screen.x - AppBase::VisibleOffset, scale = screen.width / texture->Width();
  addImage(texture, left, TopBankY, scale, scale)->name = "top";
  // Turned by 180 degrees, the picture extends to the left and upwards from its origin, which is
  // why it is placed at the right edge. depart() finds it by its name.
  addImage(texture, left + screen.width, Height + BelowLayer, scale, scale, 180)->name = "bottom";
}

void Clouds::addClouds(const std::vector<Point>& places, const std::shared_ptr<VortTexture>& texture) {
  for (const Point place : places) {
    // Three numbers are drawn for each cloud: size from 0.6 to 1.2, mirroring, opacity from 0.2 to
    // 0.8. One more draw, or a cloud added in the middle of a list, changes all clouds after it.
    const double scale = 0.6 + 0.6 * _random.random();
    const bool mirrored = _random.random() < 0.5;
    // A negative scale draws to the left of x. For place 300, width 200 and scale 0.9 the origin
    // moves to 480, and the cloud still covers 300 to 480.
    const double x = mirrored ? place.x + texture->Width() * scale : place.x;
    addImage(texture, x, place.y, mirrored ? -scale : scale, scale)->setAlpha(0.2 + 0.6 * _random.random());
  }
}

// The way out.

void Clouds::depart(const Callback<>& onGone) {
  _onGone = onGone;
  TimeMan::frameListen(bind(&Clouds::drift));
  if (const auto bottom = getChildByName("bottom")) GenericEaser::fadeOut(bottom, BottomFadeSeconds);
  TimeMan::callAfter(bind(&Clouds::fadeAway), BottomFadeSeconds);
}

void Clouds::drift(UpdateEvent&) {
  // The order of LowClouds matters here: its first eight stand on the left and go left, by 2 to
  // 3.75 units a frame, the other eight go right, by 1 to 2.75, so the layer opens in the middle.
  const std::size_t half = _lowClouds.size() / 2;
  for (std::size_t i = 0; i < _lowClouds.size(); ++i) {
    VortImage& cloud = *_lowClouds[i];
    const double step = i < half ? -(SlowestLeft + FasterByCloud * static_cast<double>(i))
                                 : SlowestRight + FasterByCloud * static_cast<double>(i - half);
    cloud.setX(cloud.x() + step);
  }
}

void Clouds::fadeAway() {
  GenericEaser::fadeOut(self(this), LayerFadeSeconds, bind(&Clouds::leave));
}

void Clouds::leave() {
  // Ends what depart() began; otherwise the clouds would go on being moved off the stage.
  TimeMan::stopFrameListen(bind(&Clouds::drift));
  removeFromParent();
  // Comes last because the callback may release this layer, as Background::cloudsHaveGone() drops
  // its reference. Taking it out of the member first keeps it alive while it runs.
  std::exchange(_onGone, nullptr)();
}
