/*
 * Shared groundwork of the tournament dialogs: it splits the scorecard art into live elements and
 * a baked picture, and handles coming and going. Texts and buttons are lifted out after makeArt
 * and before convertArt, which renders what is left and puts it beneath them. The sign lives
 * outside the dialog, so input and leaving have to be passed on to it separately. cleanup frees
 * the atlas that convertArt stored.
 */
#include "game/screens/tournament/TournamentDialog.h"

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/assets/Background.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/tournament/RisingSign.h"
#include "game/screens/tournament/TournamentRewards.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

std::string TournamentDialog::endsInText(int seconds) {
  return L["ENDS_IN"] + " " + Util::formatTimeRemaining(seconds, L["DAYS"]);
}

void TournamentDialog::returnToMap() {
  if (!TitleScreen::OnTitleScreen) return TitleScreen::showTitleScreen();
  MapSign::show();
}

// Building.

std::shared_ptr<Clip> TournamentDialog::makeArt(int frame) {
  const auto art = Platform::the().symbols->create("link_TournamentScorecard");
  art->gotoAndStop(frame);
  art->find("inst_continue")->visible = false;  // the sign is a picture of its own
  writeOutsideText(*art, "inst_EventName", LocalizedStrings::toUpperCase(_event->name()));
  writeArtText(*art, "inst_prizes", L["PRIZES"]);
  _countdown = addLiveText(*art, "inst_ends");
  addButton("back", *art, *art->find("inst_closeButton"), ButtonStyle::BackToMap, std::nullopt,
            bind(&TournamentDialog::onClickClose));
  return art;
}

// Replaces a field of the art by a text that can change after the art is baked. It starts empty,
// and the caller fills it.
std::shared_ptr<VortTextRendered> TournamentDialog::addLiveText(const Clip& art, std::string_view field) {
  const auto own = std::dynamic_pointer_cast<TextField>(art.childByName(field));  // the holes have such, too
  // The direct child goes first, because a search through the whole art could find a field of the
  // same name inside a hole.
  const auto authored = own ? own : art.findAs<TextField>(field);
  const auto text = addChild(VortTextRendered::fromTextField(*authored));
  text->name = field;
  text->setText("");
  // Left in, the authored text would be baked into the picture behind the live one.
  authored->removeFromParent();
  return text;
}

// Puts a button where the placeholder stands, centre on centre, so that rotation and scale turn
// about the middle. For a place at x 100 that is 60 wide and a button 50 wide, x is 130 and the
// offset 25, so the unscaled button spans 105 to 155. The place is measured in the art's
// coordinates, as the placeholder may be nested deeper.
std::shared_ptr<Button> TournamentDialog::addButton(const std::string& name, const Clip& art,
                                                    DisplayObject& placeholder, const ButtonStyle& style,
                                                    std::optional<std::string> label, const Listener& onTap) {
  const auto button = addChild(make<Button>(style, std::move(label), onTap));
  const Rect place = placeholder.boundsIn(&art);
  button->name = name;
  button->setOffsetX(button->width() / 2);
  button->setOffsetY(button->height() / 2);
  button->setX(place.x + place.width / 2);
  button->setY(place.y + place.height / 2);
  button->setRotation(placeholder.rotation());
  button->setScaleX(placeholder.scaleX());
  button->setScaleY(placeholder.scaleY());
  placeholder.visible = false;
  return button;
}

void TournamentDialog::makeSign(const Clip& art, int look, const std::string& labelKey,
                                const Listener& onTap) {
  const auto sign = art.findAs<Clip>("inst_continue");
  sign->visible = true;
  sign->gotoAndStop(look);
  writeArtText(*sign, "inst_text", L[labelKey]);
  // Must be read before the RisingSign is made, which resets the sign's x to 0. RestingPlace.x is
  // added because the sign will stand in the dialog's parent.
  const double left = RestingPlace.x + sign->x();
  _sign = make<RisingSign>(sign, left, onTap);
  _sign->background()->name = labelKey;
}

// Bakes the art, keeping each named piece as an image that can be found and moved. The art itself
// and the prize button are always among them, so callers name only their own.
void TournamentDialog::convertArt(const std::shared_ptr<Clip>& art, std::vector<std::string> movingPieces) {
  movingPieces.insert(movingPieces.begin(), {art->name, "inst_prizeBtn"});
  _content = addChildAt(VortUtils::spriteToVortElement(art, movingPieces), 0);
  VortTextureAtlas& atlas = _content->getChildByName<VortImage>("inst_prizeBtn")->texture()->Atlas;
  // Shared ownership keeps the atlas object alive until cleanup disposes of it.
  _atlas = std::static_pointer_cast<VortTextureAtlas>(atlas.shared_from_this());
  pieceToButton("inst_prizeBtn", bind(&TournamentDialog::onClickPrizes))->name = "prizes";
  setX(RestingPlace.x);
  setY(RestingPlace.y);
}

std::shared_ptr<ButtonBase> TournamentDialog::pieceToButton(const std::string& piece, const Listener& onTap) {
  return ButtonUtils::vortImageToButton(_content->getChildByName<VortImage>(piece), onTap);
}

// Coming and going.

void TournamentDialog::addToScene() {
  // Taps stay off during the entrance, until setInput allows them.
  interactive = false;
  DialogBase::addToScene();
  Background::Singleton->darken();
  TitleScreen::showNotificationStrip(true);  // after a hole, and before the first map, it isn't there
}

void TournamentDialog::setInput(bool takesTaps) {
  // Closing wins: setInput(true) on a dialog that is closing still leaves both it and the sign
  // without taps.
  interactive = takesTaps && !_closing;
  if (_sign) _sign->interactive = interactive;
}

void TournamentDialog::onClickPrizes() {
  TournamentRewards::show(*_event);
}

void TournamentDialog::onLeaving() {
  // The sign cleans itself up after sinking. Emptying _sign first keeps a later setInput from
  // touching it on the way down.
  if (const auto sign = std::exchange(_sign, nullptr)) sign->sink();
  TournamentRewards::closeOpenDialog();
  if (!_returnsToMap) return;
  _noStripTaps.release();
  returnToMap();
}

// Closes without going back to the map, for when something else follows. The flag has to be
// cleared before close, as onLeaving reads it.
void TournamentDialog::leave() {
  _returnsToMap = false;
  close();
}

// Relies on convertArt having run, since that is where _atlas is set.
void TournamentDialog::cleanup() {
  _atlas->dispose();
  DialogBase::cleanup();
}
