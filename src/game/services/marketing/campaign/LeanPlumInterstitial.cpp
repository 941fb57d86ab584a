/*
 * Turns the variables of a campaign message into a page over the screen. The constructor reads
 * texts, colours and the accept action once; display() then builds the page at once or first takes
 * the picture through download and decoding, with a spinner held meanwhile. Both ways meet in
 * build(), which stacks ground, picture, texts and buttons from back to front. A picture that
 * fails ends in error() and no page.
 */
#include "game/services/marketing/campaign/LeanPlumInterstitial.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/settings/ValueConversion.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/campaign/LeanPlumAction.h"
#include "game/services/marketing/campaign/MessageBody.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

namespace {

constexpr std::uint32_t OpaqueWhite = 0xFFFFFFFF, OpaqueBlack = 0xFF000000, OpaqueBlue = 0xFF0079FF;

constexpr double PageTextWidth = 400, PageTitleTop = 60, PageButtonAboveBottom = 60;
constexpr double PageTitleSize = 32, PageTextSize = 24;
constexpr double AcceptLabelWidth = 200, AcceptPadding = 32, AcceptLeastWidth = 100, AcceptCorner = 12;
constexpr double CloseReach = 40, CloseRadius = 16;
constexpr double CloseInsetOnPage = 40, CloseLeastInset = 30;

std::shared_ptr<TextField> addMessageField(DisplayContainer& parent, const Rect& area, double size,
                                           std::uint32_t color, double alpha) {
  const auto field = make<TextField>();
  field->setDefaultTextFormat(
      {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = size, .color = color, .align = TextAlign::Center});
  field->setBox(area.width, area.height);
  field->setX(area.x);
  field->setY(area.y);
  field->setAlpha(alpha);
  parent.addChild(field);
  return field;
}

// A black ring of one unit around a disc that lets the page shine through, and a cross.
std::shared_ptr<Shape> drawCloseSign() {
  constexpr int RingPieces = 48;
  // Each piece spans 360 / 48 = 7.5 degrees; piece 48 falls on piece 0 again, which closes the
  // ring.
  const auto onRing = [](int piece) {
    const double angle = piece * 360.0 / RingPieces * Util::DegreeToRadian;
    return Point{CloseRadius * std::cos(angle), CloseRadius * std::sin(angle)};
  };
  const auto sign = make<Shape>();
  // Nothing is seen of this square of 80 units a side; it gives the sign an area to tap well
  // beyond the disc, which is 32 across.
  sign->rectangle({-CloseReach, -CloseReach, 2 * CloseReach, 2 * CloseReach}, {.alpha = 0});
  sign->circle({0, 0}, CloseRadius, {.color = 0xFFFFFF, .alpha = 0.5});
  for (int piece = 0; piece < RingPieces; ++piece) sign->line(onRing(piece), onRing(piece + 1), {});
  sign->line({-5, -6}, {5, 6}, {.thickness = 3});
  sign->line({-5, 6}, {5, -6}, {.thickness = 3});
  return sign;
}

}  // namespace

LeanPlumInterstitial::LeanPlumInterstitial(const ValueMap& vars) {
  const ValueMap& title = vars["Title"].map();
  const ValueMap& body = vars["Message"].map();
  const ValueMap& button = vars["Accept button"].map();
  _backgroundColor = paintIn(vars, "Background color", OpaqueWhite);
  _backgroundImage = textIn(vars, "Background image");
  _title = textIn(title, "Text");
  _titleColor = paintIn(title, "Color", OpaqueBlack);
  _message = textIn(body, "Text");
  _messageColor = paintIn(body, "Color", OpaqueBlack);
  _buttonText = textIn(button, "Text");
  _buttonColor = paintIn(button, "Background color", OpaqueWhite);
  _buttonTextColor = paintIn(button, "Text color", OpaqueBlue);
  _acceptAction = LeanPlumAction::fromJSON(vars["Accept action"]);
}

// The 32 bits of a colour come as a signed or an unsigned number.
LeanPlumInterstitial::Paint LeanPlumInterstitial::paintIn(const ValueMap& fields, std::string_view key,
                                                          std::uint32_t fallbackArgb) {
  // The fallback serves for a missing key alone: a colour given as 0 stays 0, black and wholly
  // transparent.
  const Value* const given = fields.find(key);
  const auto argb = given ? static_cast<std::uint32_t>(toWholeNumber(numberOf(*given))) : fallbackArgb;
  // For -2130771968, which is 0x80FF0000 in 32 bits, this gives the colour 0xFF0000 and an alpha
  // of 128 / 255, about 0.5.
  return {.color = argb & 0xFFFFFF, .alpha = (argb >> 24) / 255.0};
}

// The picture.

void LeanPlumInterstitial::display() {
  if (_backgroundImage.empty()) return open(build(nullptr));
  _spinner = RefreshingData::show();
  LeanPlum::downloadFile(_backgroundImage, bind(&LeanPlumInterstitial::onImageBytes));
}

void LeanPlumInterstitial::onImageBytes(const Bytes* bytes) {
  // A failed download or an empty file skips the decoder and goes on as a missing picture, so that
  // the spinner is released there too.
  if (!bytes || bytes->empty()) return onImage(nullptr);
  GameAssets::decodeImage(*bytes, bind(&LeanPlumInterstitial::onImage));
}

void LeanPlumInterstitial::onImage(std::shared_ptr<Bitmap> image) {
  _spinner.release();
  if (image) return open(build(image));
  Console::warning("LeanPlum: no picture in " + _backgroundImage);
  error();
}

// The page.

std::shared_ptr<DisplayContainer> LeanPlumInterstitial::build(const std::shared_ptr<Bitmap>& image) {
  const double width = AppBase::VisibleWidth, height = AppBase::ScreenHeight;
  const auto page = make<DisplayContainer>();
  page->name = "campaignPage";
  page->setX(AppBase::VisibleOffset);
  page->addEventListener(Util::TouchClickEvent, bind(&LeanPlumInterstitial::onClickAccept));

  const auto ground = make<Shape>();
  ground->rectangle(AppBase::fullScreen(),
                    {.color = _backgroundColor.color, .alpha = _backgroundColor.alpha});
  // The page is shifted by VisibleOffset; the ground goes back by as much, so that it also covers
  // the screen beside the visible part.
  ground->setX(-page->x());
  page->addChild(ground);

  Point closePlace = {width - CloseInsetOnPage, CloseInsetOnPage};
  if (image) {
    const auto picture = make<Picture>(image);
    picture->setX((width - image->width()) / 2);
    picture->setY((height - image->height()) / 2);
    page->addChild(picture);
    // The sign sits on the picture's upper right corner but stays 30 units inside the page. With a
    // width of 600, a picture of 500 ends at 550 and the sign goes there; one of 640 ends at 620,
    // and the sign stops at 570.
    closePlace = {std::min(picture->x() + image->width(), width - CloseLeastInset),
                  std::max(picture->y(), CloseLeastInset)};
  }

  const double left = (width - PageTextWidth) / 2, bodyTop = PageTitleTop + TitleHeight;
  // A wholly transparent colour leaves the text out, even if there is one.
  if (_titleColor.alpha > 0) addTitle(*page, {left, PageTitleTop, PageTextWidth, TitleHeight}, _titleColor);
  if (_messageColor.alpha > 0)
    addBody(*page, {left, bodyTop, PageTextWidth, height - 2 * bodyTop}, _messageColor);
  addAcceptButton(*page, {width / 2, height - PageButtonAboveBottom});
  addCloseButton(*page, closePlace);
  return page;
}

void LeanPlumInterstitial::addTitle(DisplayContainer& page, const Rect& area, Paint paint) const {
  if (!_title.empty())
    Util::setText(addMessageField(page, area, PageTitleSize, paint.color, paint.alpha), _title);
}

void LeanPlumInterstitial::addBody(DisplayContainer& page, const Rect& area, Paint paint) const {
  if (_message.empty()) return;
  const auto body = addMessageField(page, area, PageTextSize, paint.color, paint.alpha);
  writeMessageBody(body, _message, area.height);
  // The field's height follows its text only after the writing above: in an area of 400 a body of
  // 100 moves down by 150.
  body->setY(area.y + (area.height - body->height()) / 2);
}

void LeanPlumInterstitial::addAcceptButton(DisplayContainer& page, Point center) {
  if (_buttonText.empty()) return;
  const auto button = make<DisplayContainer>();
  const auto label = addMessageField(*button, {-AcceptLabelWidth / 2, 0, AcceptLabelWidth, ButtonHeight},
                                     PageTextSize, _buttonTextColor.color, _buttonTextColor.alpha);
  Util::setText(label, _buttonText);
  // The text begins one gutter below the field's top, so the field goes up by half the text and
  // that gutter to centre the text on the button's own zero.
  label->setY(-label->textHeight() / 2 - TextField::Gutter);

  // A label of 150 makes a face of 182; one of 60 would make 92 and gets 100.
  const double width = std::max(AcceptLeastWidth, label->textWidth() + AcceptPadding);
  const auto face = make<Shape>();
  face->roundedRectangle({-width / 2, -ButtonHeight / 2, width, ButtonHeight}, AcceptCorner, AcceptCorner,
                         {.color = _buttonColor.color, .alpha = _buttonColor.alpha});
  // The face can be drawn only once the label is measured, so it is put in beneath it afterwards.
  button->addChildAt(face, 0);

  button->name = "campaignAccept";
  button->handCursor = true;
  button->setX(center.x);
  button->setY(center.y);
  button->addEventListener(Util::TouchClickEvent, bind(&LeanPlumInterstitial::onClickAccept));
  page.addChild(button);
}

void LeanPlumInterstitial::addCloseButton(DisplayContainer& page, Point center) {
  const auto button = make<DisplayContainer>();
  button->addChild(drawCloseSign());
  button->name = "campaignClose";
  button->handCursor = true;
  button->setX(center.x);
  button->setY(center.y);
  button->addEventListener(Util::TouchClickEvent, bind(&LeanPlumInterstitial::onClickClose));
  page.addChild(button);
}
