/*
 * Runs through five pages of credits in two columns, one every seven seconds, and turns the page
 * early on a tap on the frame. showDialog() fills the first page and starts the repeating tick,
 * which calls nextPage() until close() cancels it. showPage() serves both ways: it fills each
 * column, shrunk if need be to the height measured in setUp(), and adds the player's card below
 * the right one where the page asks for it.
 */
#include "game/screens/menus/CreditsDialog.h"

#include <algorithm>
#include <utility>

#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/Dimmer.h"
#include "game/screens/menus/MenuArt.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

namespace {

constexpr int CreditsPages = 5;
constexpr double CreditsPageSeconds = 7;
// Not text to show: this line in a page asks for the player's card, and fillColumn() leaves it
// out.
constexpr std::string_view PlayerCardLine = "<INTREPID_GOLFER>";

bool asksForPlayerCard(const CreditsPage& page) {
  return std::ranges::any_of(page,
                             [](const auto& lines) { return std::ranges::count(lines, PlayerCardLine) > 0; });
}

}  // namespace

void CreditsDialog::showDialog() {
  constexpr double AboveTheMiddle = 50;
  if (OpenStack::find<CreditsDialog>()) return;
  closeOpenDialog();
  const auto credits = make<CreditsDialog>();
  credits->_myDimmer = Dimmer::addDimmer();
  KestrinTarvo::ModalOverlay->addChild(credits);
  center(*credits);
  credits->setY(credits->y() - AboveTheMiddle);
  credits->showPage(0);
  TimeMan::callAfter(credits->bind(&CreditsDialog::nextPage), CreditsPageSeconds, 0, true);
  OpenStack::push(credits);
}

// The art brings its own frame: nothing of the plain box is built.
void CreditsDialog::setUp() {
  _credits = MenuArt::create("link_CreditsDialog");
  addChild(_credits);
  // Measured before the first page scales and refits the field.
  _columnHeight = _credits->find("inst_Left")->height();
  Util::setText(std::dynamic_pointer_cast<TextField>(_credits->childByName("inst_Title")),
                LocalizedStrings::toUpperCase(L["CREDITS"]));
  // Taps on the text fall through to the frame and turn the page.
  Util::disableMouseAll(*_credits->find("inst_Contents"));
  MenuArt::makeButton(_credits->find("inst_Close"), bind(&CreditsDialog::close));
  _credits->find("inst_Frame")->addEventListener(Util::TouchClickEvent, bind(&CreditsDialog::onTapFrame));
}

void CreditsDialog::close() {
  // Closing may drop the last reference to the dialog while this method still runs.
  const auto keepAlive = shared_from_this();
  TimeMan::cancelCall(bind(&CreditsDialog::nextPage), true);
  GenericDialog::close();
}

void CreditsDialog::nextPage() {
  // After a tap the next tick passes unused: a tap 5 s into a tick is followed by the next page
  // after 2 + 7 = 9 s.
  if (!std::exchange(_skipsNextTick, false)) showPage((_page + 1) % CreditsPages);
}

// The page stays for at least one whole tick.
void CreditsDialog::onTapFrame() {
  showPage((_page + 1) % CreditsPages);
  _skipsNextTick = true;
}

void CreditsDialog::showPage(int page) {
  _page = page;
  const CreditsPage columns = L.creditsPage("CREDITS_PAGE_" + std::to_string(page));
  fillColumn("inst_Left", columns[0]);
  const double rightHeight = fillColumn("inst_Right", columns[1]);
  // Hidden first, as the page before may have shown it.
  _credits->find("inst_IntrepidGolfer")->visible = false;
  // Columns are centred on y = 0, so half its height is where the right one ends.
  if (asksForPlayerCard(columns) && !LoginHelper::getSocialID().empty()) showPlayerCard(rightHeight / 2);
  MenuArt::write(*_credits, "inst_Page",
                 LocalizedStrings::fill(L["CREDITS_PAGE"], {{"%current%", std::to_string(page + 1)},
                                                            {"%total%", std::to_string(CreditsPages)}}));
}

double CreditsDialog::fillColumn(const char* fieldName, const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) {
    if (line != PlayerCardLine) text += line + "\n";
  }
  const auto field = _credits->findAs<TextField>(fieldName);
  // Taken before the automatic sizing changes the width; the new text is centred on it again
  // below.
  const double middleX = field->x() + field->width() / 2;
  field->setAutoSize(AutoSize::Center);
  field->setText("");  // or the new page would take the colour of the old one's first heading
  Util::checkForValidFontWithText(field, text);
  field->setHtmlText(text);

  // Shrinks but never enlarges: a column 300 high with text of 400, gutters included, gives 0.75.
  const double scale = std::min(1.0, _columnHeight / (field->textHeight() + 2 * TextField::Gutter));
  field->setScaleX(scale);
  field->setScaleY(scale);
  field->setX(middleX - field->width() / 2);
  field->setY(-field->textHeight() * scale / 2);
  return field->textHeight() * scale;
}

// Under the right column, as far as the frame has room.
void CreditsDialog::showPlayerCard(double y) {
  const auto card = _credits->findAs<DisplayContainer>("inst_IntrepidGolfer");
  const auto player = FriendsList::getSelfData();
  card->visible = true;
  // The card may go down until it ends at the column's bottom: height 400 and a card of 120 give
  // at most 80.
  card->setY(std::min(y, _columnHeight / 2 - card->height()));
  MenuArt::write(*card, "inst_Title", L["INTREPID_GOLFER"]);
  MenuArt::write(*card, "inst_Name", player ? player->Name : "");

  const auto photo = card->findAs<DisplayContainer>("inst_Picture");
  const auto surface = photo->findAs<DisplayContainer>("inst_Picture");
  surface->setMask(photo->find("inst_Mask"));
  surface->removeChildren();
  if (!player || !player->ProfileBitmap) return;
  const Rect area = surface->mask()->boundsIn(surface.get());
  const Bitmap& pixels = *player->ProfileBitmap;
  const auto picture = make<Shape>();
  // The matrix stretches the bitmap over the masked area, each way by itself: 100 pixels on 50
  // units give 0.5.
  picture->rectangle(area, {.picture = player->ProfileBitmap,
                            .pictureMatrix = {area.width / pixels.width(), 0, 0,
                                              area.height / pixels.height(), area.x, area.y},
                            .repeat = false,
                            .smooth = true});
  surface->addChild(picture);
}
