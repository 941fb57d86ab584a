#pragma once

#include <memory>
#include <string_view>

#include "platform/display/Clip.h"

// Authored art on the overlay, as the menu and its boxes use it.
class MenuArt {
 public:
  MenuArt() = delete;

  // A symbol that stands still on that frame, with outlines as thick as the display needs them.
  static std::shared_ptr<Clip> create(std::string_view symbol, int frame = 1);
  // Fills the first text field of that name.
  static void write(const DisplayContainer& art, std::string_view field, std::string_view text);
  // Makes a button of a piece: a tap goes no further, bounces the piece on real time, and calls `onPressed` a
  // moment later; `onTouched` at once. Both are held weakly. Nothing comes of a press whose menu has closed.
  static void makeButton(const std::shared_ptr<DisplayObject>& piece, const Callback<>& onPressed,
                         const Callback<>& onTouched = nullptr);
};
