#pragma once

#include <cstdint>

#include "framework/Gate.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "platform/core/Geometry.h"

class Bitmap;
class DisplayContainer;

// A campaign message that covers the screen, in the service's colours and with its picture, which is fetched
// first. A tap anywhere accepts it, except on its close button.
class LeanPlumInterstitial : public LeanPlumMessage {
 public:
  explicit LeanPlumInterstitial(const ValueMap& vars);

 protected:
  struct Paint {
    std::uint32_t color;
    double alpha;
  };

  void display() override;
  virtual std::shared_ptr<DisplayContainer> build(const std::shared_ptr<Bitmap>& image);  // which may be none

  // Each adds its piece to a page, centred across it; a piece without a text is left out.
  void addTitle(DisplayContainer& page, const Rect& area, Paint paint) const;
  void addBody(DisplayContainer& page, const Rect& area, Paint paint) const;  // in the middle of the area
  void addAcceptButton(DisplayContainer& page, Point center);
  void addCloseButton(DisplayContainer& page, Point center);

  static constexpr double TitleHeight = 48, ButtonHeight = 48;

  Paint _backgroundColor, _titleColor, _messageColor;
  std::string _buttonText;

 private:
  static Paint paintIn(const ValueMap& fields, std::string_view key, std::uint32_t fallbackArgb);
  void onImageBytes(const Bytes* bytes);
  void onImage(std::shared_ptr<Bitmap> image);

  std::string _backgroundImage;  // the service's name of the file
  Paint _buttonColor, _buttonTextColor;
  Gate::Hold _spinner;  // until the picture has come
};
