#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"
#include "platform/display/TextFormat.h"

class VortElementContainer;
class VortImage;
class VortMovie;
class VortTextRendered;
class VortTexture;

// The pictures of the prize wheel and its cave. They are large, and in memory only from `load` to `release`.
class WheelArt {
 public:
  WheelArt() = delete;

  // onReady is called when all of them can be drawn, or have failed.
  static void load(const Callback<>& onReady);
  static void release();

  // Of the sheet of wheels, prizes and signs.
  static std::shared_ptr<VortTexture> picture(std::string_view name);
  // With its middle on a place, about which it turns.
  static std::shared_ptr<VortImage> addCentered(VortElementContainer& parent, std::string_view name,
                                                Point place = {});
  // One line, fitted to the width, with its middle on a place.
  static std::shared_ptr<VortTextRendered> addLabel(VortElementContainer& parent, std::string_view text,
                                                    TextFormat format, int width, Point place,
                                                    double rotation = 0);

  static std::shared_ptr<VortTexture> characterPicture(const std::string& name);
  // Frames of a character, from the first to the last.
  enum class Plays { Once, Looping };
  static std::shared_ptr<VortMovie> movie(const std::string& character, int first, int last, Plays plays);
};
