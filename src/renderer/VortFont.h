#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Callback.h"
#include "platform/display/Filter.h"
#include "platform/display/TextFormat.h"

class VortTexture;
class VortTextureAtlas;

// A picture for each character, for texts that change while the game runs (VortText). It is drawn once from a
// text format, or put together from pictures of one sheet:
//
//   auto score = VortFont::buildFont("0123456789,", format, true, {GlowFilter{...}});
//   auto cards = make<VortFont>(-2);
//   cards->addCharacter("7", sheet->getTexture("seven"));
class VortFont : public Object {
 public:
  explicit VortFont(double spacing = 0) : DefaultSpacing(spacing) {}

  // Lengths of the format and the filters are units. Throws std::runtime_error when the characters exceed the
  // largest texture.
  static std::shared_ptr<VortFont> buildFont(std::string_view chars, const TextFormat& format,
                                             bool embedFont = true, const Filters& filters = {});

  // All characters of a font lie on one sheet.
  void addCharacter(std::string_view character, std::shared_ptr<VortTexture> texture);
  std::shared_ptr<VortTexture> character(std::string_view character) const;  // or none

  // The sheet of the characters; none without any.
  std::shared_ptr<VortTextureAtlas> getAtlas() const;

  // Frees the sheet that buildFont made, and forgets all characters.
  void dispose();

  std::map<std::string, std::shared_ptr<VortTexture>, std::less<>> Characters;
  double DefaultSpacing;  // units; letter spacing of new texts
  double Height = 0;      // units; of the tallest character

 private:
  std::shared_ptr<VortTextureAtlas> _ownAtlas;
};
