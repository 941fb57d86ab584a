// What opening a screen costs at 1920 x 1080: a packed symbol of 1000 x 700 units, read from its file, and 40
// texts never shown before, half of them with glows, until the first frame is drawn. To reach: 60 ms on the
// processor. The software rasteriser works on threads of its own and doesn't count.

#include <cstdio>
#include <filesystem>

#include "bench/Measure.h"
#include "framework/Util.h"
#include "platform/core/DebugOutput.h"
#include "platform/display/Display.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int Texts = 40, Openings = 15;
constexpr double GoalMs = 60;
constexpr double SymbolWidth = 1000, SymbolHeight = 700;  // units

HostOptions displayOptions() {
  HostOptions options;
  options.width = 1920;
  options.height = 1080;
  options.packageFolder = ART_FOLDER;
  options.userFolder = std::filesystem::temp_directory_path() / "bench_opening";
  return options;
}

// The library is made anew in every call, so reading the symbol is part of each opening and not
// just of the first.
std::shared_ptr<VortElementContainer> makePanel() {
  const auto symbol = makeSymbolLibrary(std::string(ART_FOLDER) + "/symbols")->create("link_HoleLaunch");
  symbol->setWidth(SymbolWidth);
  symbol->setHeight(SymbolHeight);
  const auto panel = VortUtils::spriteToVortElement(
      symbol, {symbol->name, "inst_Star", "inst_heart", "inst_heartPaper"}, 2048, 1024);
  // Taking the bounds off the position brings the symbol's upper left corner to the origin. Bounds
  // that begin at -500, for instance, move the panel 500 to the right.
  const Rect bounds = symbol->boundsIn(symbol->parent());
  panel->setX(panel->x() - bounds.x);
  panel->setY(panel->y() - bounds.y);
  return panel;
}

// The number picks the wording, the font, the size and the glow, and it also stands in the text,
// which makes each text a new one. Number 7 gives "7,250" in Futura Std at size 26, without
// filters.
std::shared_ptr<VortTextRendered> makeText(int number) {
  const char* const words[] = {"CLEAR %d HEARTS", "Player %d", "%d,250", "BUY %d COINS", "%d lives left"};
  char text[40];
  std::snprintf(text, sizeof text, words[number % 5], number);
  const bool glows = number % 2 == 0;
  const TextFormat format{.font = glows ? "CCZoinks_TAV" : "Futura Std",
                          .size = 20 + number % 3 * 6,
                          .color = glows ? 0xFFF0C0 : 0x402000,
                          .align = TextAlign::Center};
  const auto made = make<VortTextRendered>(180, 40, text, format);
  if (glows) {
    made->setFilters({GlowFilter{.color = 0x402000, .blurX = 5, .blurY = 5, .strength = 10},
                      DropShadowFilter{.distance = 3, .angle = 90, .alpha = 0.5}});
  }
  return made;
}

// Opening 2 writes the texts 80 to 119, so no number comes twice in a run. The panel must be added
// before the texts, because closeScreen looks for it as the layer's first child.
void openScreen(VortElementContainer& layer, int opening) {
  const auto panel = layer.addChild(makePanel());
  for (int i = 0; i < Texts; ++i) {
    const auto text = layer.addChild(makeText(opening * Texts + i));
    text->setX(30 + i % 5 * 190);
    text->setY(200 + i / 5 * 45);
  }
}

// Disposes of the atlas so that the next opening has to make its own. The atlas is reached through
// the first image of the panel, so this must happen before the children are removed. It relies on
// the order in which openScreen added them.
void closeScreen(VortElementContainer& layer) {
  const auto panel = std::dynamic_pointer_cast<VortElementContainer>(layer.getChildAt(0));
  std::dynamic_pointer_cast<VortImage>(panel->getChildAt(0))->texture()->Atlas.dispose();
  layer.removeChildren();
}

}  // namespace

int main() {
  captureDebugOutput([](std::string_view) {});
  StepHost host(displayOptions());
  const auto stage = make<VortStage>(Platform::the().display, Platform::the().gpu, nullptr);
  // This step brings the GPU context, which has to be there before the first drawing.
  host.step();
  Util::initValidSystemFonts();
  // The layout is 768 units high, so one unit is about 1.41 px here. The divisor is a double
  // because a whole-number division would give 1.
  VortUtils::ScreenPixelDensity = 1080 / 768.0;
  stage->setScaleX(VortUtils::ScreenPixelDensity);
  stage->setScaleY(VortUtils::ScreenPixelDensity);
  VortElementContainer& layer = *stage->getLayerBase();

  std::vector<double> openingMs;
  // The loop makes 16 passes and keeps the last 15, whose median is the eighth in order of size.
  for (int opening = 0; opening <= Openings; ++opening) {
    const double ms = measureMs(Threads::ThisOne, [&] {
      openScreen(layer, opening);
      layer.finishDrawing();  // another thread's part counts, too
      stage->draw();
    });
    if (opening > 0) openingMs.push_back(ms);  // fonts and programs were read by the first
    // Closing is left out of the measured time.
    closeScreen(layer);
  }
  std::printf("opening  %.1f ms (goal %.0f)\n", median(openingMs), GoalMs);
}
