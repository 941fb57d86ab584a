/*
 * Lays out a campaign popup: a rounded panel, filled with the picture or a plain colour, then
 * title, text, accept button and close button on top of it. The constructor takes the wanted size
 * as it was sent, and build fits it to the screen when the popup is made. The pieces are placed in
 * the popup's own coordinates, with 0, 0 at its upper left corner.
 */
#include "game/services/marketing/campaign/LeanPlumCenterPopup.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/ValueConversion.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Shape.h"

namespace {

constexpr int PopupWidth = 300, PopupHeight = 250;
constexpr int PopupLeastSide = 100;
constexpr int PopupScreenMargin = 20;  // keeps the close button on the screen
constexpr double PopupCorner = 20;
constexpr double PopupSideMargin = 10, PopupEndMargin = 20;

// A missing side takes the fallback. A given 0 is kept here and raised to PopupLeastSide in build.
int popupSide(const Value& given, int fallback) {
  return given.isNone() ? fallback : toWholeNumber(numberOf(given));
}

// The picture covers the panel; what stands out is cut off, as much on either side.
Shape::Fill coveringFill(const std::shared_ptr<Bitmap>& image, double width, double height) {
  // The larger scale wins, so neither side falls short. A picture of 600 by 250 on a panel of 300
  // by 250 has scales 0.5 and 1; with 1 its left is -150, and 150 is cut off at either side.
  const double scale = std::max(width / image->width(), height / image->height());
  const double left = (width - image->width() * scale) / 2, top = (height - image->height() * scale) / 2;
  return {
      .picture = image, .pictureMatrix = {scale, 0, 0, scale, left, top}, .repeat = false, .smooth = true};
}

}  // namespace

LeanPlumCenterPopup::LeanPlumCenterPopup(const ValueMap& vars)
    : LeanPlumInterstitial(vars),
      _width(popupSide(vars["Layout"].map()["Width"], PopupWidth)),
      _height(popupSide(vars["Layout"].map()["Height"], PopupHeight)) {
  // Unlike a page, a popup has no way of hiding its texts.
  if (_titleColor.alpha == 0) _titleColor.alpha = 1;
  if (_messageColor.alpha == 0) _messageColor.alpha = 1;
}

std::shared_ptr<DisplayContainer> LeanPlumCenterPopup::build(const std::shared_ptr<Bitmap>& image) {
  // The lower limit is applied last and so wins on a very narrow screen. With 320 visible, a
  // wanted 300 becomes 280.
  const double width =
      std::max(PopupLeastSide, std::min(_width, AppBase::VisibleWidth - 2 * PopupScreenMargin));
  // std::clamp needs its lower bound not to exceed the upper one, which holds from a ScreenHeight
  // of 140 on.
  const double height = std::clamp(_height, PopupLeastSide, AppBase::ScreenHeight - 2 * PopupScreenMargin);
  const auto popup = make<DisplayContainer>();
  popup->name = "campaignPopup";
  popup->setX((AppBase::ScreenWidth - width) / 2);
  popup->setY((AppBase::ScreenHeight - height) / 2);
  if (_buttonText.empty())
    popup->addEventListener(Util::TouchClickEvent, bind(&LeanPlumCenterPopup::onClickAccept));

  const auto panel = make<Shape>();
  const Shape::Fill plain = {.color = _backgroundColor.color, .alpha = _backgroundColor.alpha};
  panel->roundedRectangle({0, 0, width, height}, PopupCorner, PopupCorner,
                          image ? coveringFill(image, width, height) : plain);
  popup->addChild(panel);

  const double textWidth = width - 2 * PopupSideMargin;
  const bool isBodyAlone = _title.empty() && _buttonText.empty();
  // The text keeps this distance above and below, which leaves the lower strip to the button.
  // Alone on a panel 250 high it starts at 20 and is 210 high. The cap of a third guarantees it at
  // least a third of a low panel.
  const double bodyTop = std::min(PopupEndMargin + (isBodyAlone ? 0 : TitleHeight), height / 3);
  addTitle(*popup, {PopupSideMargin, PopupEndMargin, textWidth, TitleHeight}, _titleColor);
  addBody(*popup, {PopupSideMargin, bodyTop, textWidth, height - 2 * bodyTop}, _messageColor);
  // The point lies half a button above the end margin, so a button centred on it ends 20 above the
  // panel's edge.
  addAcceptButton(*popup, {width / 2, height - PopupEndMargin - ButtonHeight / 2});
  // On the panel's upper right corner, so part of it may stand out; PopupScreenMargin leaves the
  // room.
  addCloseButton(*popup, {width, 0});
  return popup;
}
