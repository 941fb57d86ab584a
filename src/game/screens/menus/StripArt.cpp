/*
 * Lays the strip's pictures out on one off-screen container and has a texture atlas built from it.
 * Each picture is a named child, and the same names go into the list handed to the builder, so the
 * two must agree.
 */
#include "game/screens/menus/StripArt.h"

#include <string>
#include <vector>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

namespace {

// One picture: its name in the atlas, and the symbol, frame and scale that it is drawn from.
struct StripPicture {
  const char* name;
  const char* symbol;
  int frame;
  double scale;
};

constexpr StripPicture StripPictures[] = {
    {"bundle", "link_hudArray", 1, 0.88},  {"achievements", "link_hudArray", 2, 0.88},
    {"prize", "link_hudArray", 3, 0.88},   {"tournament", "link_hudArray", 4, 0.88},
    {"message", "link_hudArray", 5, 0.88}, {"daily", "link_hudArray", 6, 0.88},
    {"login", "link_hudArray", 8, 0.88},   {"life", "link_LifeMeter", 1, 0.65},
    {"map", "link_MapLocate", 1, 0.75},    {"footer", "link_mapFooter", 1, 1},
};

// Symbols can have several frames, so the clip is stopped at the one wanted.
std::shared_ptr<Clip> addStripArt(DisplayContainer& sheet, const char* symbol, int frame, double scale) {
  const auto art = Platform::the().symbols->create(symbol);
  art->gotoAndStop(frame);
  art->setScaleX(scale);
  art->setScaleY(scale);
  sheet.addChild(art);
  return art;
}

}  // namespace

std::shared_ptr<VortTextureAtlas> buildStripAtlas() {
  constexpr int SheetWidth = 1024, SheetHeight = 256;
  constexpr double CornerScale = 0.5;
  const auto sheet = make<DisplayContainer>();
  // These four are pieces inside the notificationStrip symbol, which is why that symbol gets no
  // name of its own below.
  std::vector<std::string> names = {"inst_Flyout", "inst_Background", "inst_check", "inst_badge"};
  addStripArt(*sheet, "notificationStrip", 1, CornerScale);
  for (const StripPicture& picture : StripPictures) {
    addStripArt(*sheet, picture.symbol, picture.frame, picture.scale)->name = picture.name;
    names.emplace_back(picture.name);
  }
  // Must come before the atlas is built: the label becomes part of the picture, in the language of
  // that moment.
  Util::setText(sheet->findAs<DisplayContainer>("bundle")->findAs<TextField>("inst_text"),
                L["MAP_BUNDLE_ICON_DEFAULT"]);
  return VortUtils::buildTextureAtlas(sheet, names, SheetWidth, SheetHeight, SheetWidth);
}
