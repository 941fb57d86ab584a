#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/display/Filter.h"
#include "platform/display/TextFormat.h"
#include "renderer/elements/VortImage.h"

class TextField;

// A text in the game's letters: laid out with the language's fonts, shrunk until it fits its box, and drawn
// into a texture. That happens right before it is first shown or measured after a change, so changes are
// cheap. It never takes taps: those go to the button below.
//
//   auto title = make<VortTextRendered>(300, 60, "HOLE 7", format);
//   title->setFilters({GlowFilter{...}});
//   title->center();
class VortTextRendered : public VortImage {
 public:
  // A box of whole units.
  VortTextRendered(int width, int height, std::string_view text, const TextFormat& format,
                   bool multiline = false, bool useLocale = true);
  ~VortTextRendered() override;

  // Stands in for an authored text field: the same box, text, look and place.
  static std::shared_ptr<VortTextRendered> fromTextField(const TextField& field);

  const std::string& text() const { return _text; }
  void setText(std::string_view text);
  const Filters& filters() const { return _filters; }  // lengths in units
  void setFilters(Filters filters);
  // After changing it, call `forceRedraw`.
  TextFormat& textFormat() { return _format; }
  void forceRedraw() { _redrawPending = true; }

  // The laid-out text, in units.
  double textWidth();
  double textHeight();
  // Around all visible pixels of the texture, and its size in units.
  Rect getPixelBounds();
  double pixelWidth();
  double pixelHeight();

  // For things that are placed between the letters: the field with the text as it will be drawn, good until
  // another text is drawn or measured, and the units by which the drawing moves it to the right.
  const TextField& layOut();
  double fieldX() const;

  // Keeps the pivot in the middle of the text; of the box, sideways, if the text is centred in it.
  void center() override;

  // False: the texture is kept while the text is on no stage.
  void setDisposable(bool disposable) { _disposable = disposable; }

  void render(const Matrix& toClip, double parentAlpha) override;
  VortElement* hitTest(double, double) override { return nullptr; }

 protected:
  void detach() override;

 private:
  void redrawIfPending();
  void redraw();
  void drawField(TextField& field);
  void placePivot();

  TextFormat _format;
  std::string _text;
  int _boxWidth, _boxHeight;
  bool _multiline, _useLocale;
  Filters _filters;
  bool _redrawPending = true;
  bool _centered = false;
  bool _disposable = true;
  double _textWidth = 0, _textHeight = 0;
  std::shared_ptr<Bitmap> _bitmap;
};
