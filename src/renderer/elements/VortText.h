#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "renderer/elements/VortElementContainer.h"

class VortFont;
class VortImage;
class VortImageCollection;

// A text in a bitmap font: numbers that change while the game runs. A new text only swaps and moves pictures.
// Lengths are units.
class VortText : public VortElementContainer {
 public:
  // Throws std::invalid_argument for a font without characters.
  explicit VortText(std::shared_ptr<VortFont> font, bool smoothing = true);
  ~VortText() override;

  // "\n" begins a new line; characters that the font lacks are left out.
  void setText(std::string_view text);
  const std::string& getText() const { return _text; }

  // Centred on x. `center` centres on y, too.
  void setCentered(bool centered);
  bool getCentered() const { return _centered; }
  void center();

  // Wider texts are shrunk, and the size stays for those that follow. 0: no limit.
  void setMaxWidth(double maxWidth);
  double getMaxWidth() const { return _maxWidth; }

  // Of the characters before any shrinking: spaces don't count, the lines of a text add up.
  double getWidth() const;
  double textHeight() const;  // of a line
  double lineEnd() const {
    return _lineEnd;
  }  // right end of the last line as it is shown, from the first letter

  double LetterSpacing;  // takes effect with the next text

  // A copy that follows the text, in one colour (0xRRGGBB). It is not shrunk with it.
  std::shared_ptr<VortText> addDropShadow(std::uint32_t color = 0, double alpha = 0.5, double distX = 5,
                                          double distY = 5);

  const std::shared_ptr<VortImage>& mask() const;
  void setMask(const std::shared_ptr<VortImage>& mask);

  void setTintMult(std::uint32_t color) override;
  void setTintAdd(std::uint32_t color) override;
  // Its alpha acts on the text and on the letters: it fades twice.
  void setColorTransform(const ColorTransform& transform) override;

 private:
  void layOut();

  std::shared_ptr<VortFont> _font;
  std::string _text;
  bool _smoothing;
  bool _centered = false;
  double _maxWidth = 0, _lineEnd = 0;
  std::shared_ptr<VortImageCollection> _letters;
  std::shared_ptr<VortText> _dropShadow;
};
