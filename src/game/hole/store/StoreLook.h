#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Geometry.h"
#include "platform/display/TextFormat.h"

class VortElement;
class VortElementContainer;
class VortImage;
class VortTextRendered;
class VortTexture;

// Pictures, texts and places, as every piece of the store makes them.
struct StoreLook {
  static constexpr double DoubleDealShift = 24;  // of the store to the right, which clears the second pile

  using Texture = std::shared_ptr<VortTexture>;

  // A picture that its sheet lacks is a clear card: a hole can be played without it.
  static Texture piece(const std::string& name);  // of Textures::Store
  static Texture card(const std::string& name);   // of Textures::Cards
  static Texture itemCard(int itemId);
  static Texture itemPicture(int itemId);  // large, on a sheet of its own that the caller disposes
  static Texture orClear(const Texture& texture);

  // With its middle on the place.
  static std::shared_ptr<VortImage> addCentered(VortElementContainer& parent, const Texture& texture,
                                                Point place = {}, double scale = 1);

  struct Lettering {
    int style;  // of TextStyles
    double size;
    TextAlign align = TextAlign::Center;
    bool multiline = false;
  };
  // A centred text has its middle on the place, any other its top left corner.
  static std::shared_ptr<VortTextRendered> addText(VortElementContainer& parent, std::string_view text,
                                                   const Lettering& lettering, double width, double height,
                                                   Point place = {});

  static void place(VortElement& element, Point place);
  static void scale(VortElement& element, double scale);
  static Point convert(Point point, const VortElement& from, const VortElement& to);
  // Into another container, at the same place of the screen. Index below 0: on top.
  static void lift(const std::shared_ptr<VortElement>& element, VortElementContainer& layer, int index = -1);

  // Cards of the sheets grow with the board on wide displays; at this scale they keep their size.
  static double cardScale();
  static bool isWide();
};
