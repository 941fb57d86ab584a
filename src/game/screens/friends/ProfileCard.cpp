/*
 * Lays a card out by the places in an authored layout, with pictures from an atlas that the
 * dialog's cards share. Name, hole and stars appear at once; the achievements replace a spinner
 * when their request is answered. The heart is the part with state: a tap leads to a motion and a
 * request side by side, and either may end first. _isSentMotionRunning and _isRefused let the one
 * that ends last decide whether the heart stays dim or is offered again.
 */
#include "game/screens/friends/ProfileCard.h"

#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/ShortText.h"
#include "game/screens/map/FriendOnMap.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double CardPictureSize = 102;

// Text too wide for the box is shortened before it is drawn. The box is in the card's own
// coordinates.
std::shared_ptr<VortTextRendered> styledText(const std::string& text, Rect box, int style, double size,
                                             TextAlign align) {
  const TextFormat format = TextStyles::getTextFormat(style, size, align);
  const auto line = make<VortTextRendered>(static_cast<int>(box.width), static_cast<int>(box.height),
                                           shortenedToFit(text, format, box.width), format);
  line->setFilters(TextStyles::getTextFilters(style, size));
  line->setX(box.x);
  line->setY(box.y);
  return line;
}

}  // namespace

ProfileCard::Art ProfileCard::Art::make() {
  constexpr int SheetWidth = 1024, SheetHeight = 512, WidestPiece = 850;
  const auto layout = Platform::the().symbols->create("link_profile_card_new");
  // addPiece takes its textures from this sheet, so a piece it is to show must be named here. The
  // cards share the atlas and leave its disposal to the dialog.
  return {layout,
          VortUtils::buildTextureAtlas(layout,
                                       {"profile_base", "profile_lifeRequest", "profile_speechBubble",
                                        "inst_Green_Circle", "link_green_check", "inst_star", "inst_Spinner"},
                                       SheetWidth, SheetHeight, WidestPiece)};
}

ProfileCard::ProfileCard(Art art, std::shared_ptr<FriendData> player)
    : _art(std::move(art)), _player(std::move(player)) {}

void ProfileCard::setUp() {
  name = "card";
  addPiece("profile_base");
  const auto picture = addChild(make<FriendOnMap>(_player, CardPictureSize));
  picture->setX(placeOf("inst_playerPic").x);
  picture->setY(placeOf("inst_playerPic").y);
  addTexts();
  if (isOfFriend()) addHeart();
  // The spinner is there before the request goes out, so that even an immediate answer finds it to
  // remove.
  _spinner = addPiece("inst_Spinner");
  addEventListener("addedToStage", bind(&ProfileCard::turnSpinner));
  Achievements::getFriendAchievements(_player, bind(&ProfileCard::updatedAchievements));
}

bool ProfileCard::isOfFriend() const {
  return !_player->isSelf() && LoginHelper::isLoggedIn();
}

Point ProfileCard::placeOf(const char* piece) const {
  const auto authored = _art.layout->find(piece);
  return {authored->x(), authored->y()};
}

std::shared_ptr<VortImage> ProfileCard::addPiece(const char* piece) {
  const auto image = addChild(make<VortImage>(_art.atlas->getTexture(piece)));
  image->name = piece;
  image->setX(placeOf(piece).x);
  image->setY(placeOf(piece).y);
  return image;
}

std::shared_ptr<VortElement> ProfileCard::addBubble() {
  return addPiece("profile_speechBubble");
}

void ProfileCard::addTexts() {
  constexpr double Size = 34;
  const Point place = placeOf("inst_PlayerName");
  addChild(styledText(LocalizedStrings::toUpperCase(_player->Name), {place.x, place.y, 240, 50},
                      TextStyles::YELLOW_GAME, Size, TextAlign::Left));
  addPiece("inst_star");
  // The changing texts have a container of their own, which showFigures can empty without touching
  // the name or the star.
  _figures = addChild(make<VortElementContainer>());
  showFigures();
  KestrinTarvo::Singleton->addEventListener(PlayerItems::HolesPlayedUpdatedEvent,
                                            bind(&ProfileCard::showFigures));
}

void ProfileCard::showFigures() {
  constexpr double Size = 26;
  const Point holePlace = placeOf("inst_holeNumText"), starsPlace = placeOf("inst_stars");
  _figures->removeChildren();
  // Without a known hole this text is left out, and the stars are shown all the same.
  if (const auto hole = MapCourses::getHoleByID(_player->getCurrentHole())) {
    const std::string text =
        LocalizedStrings::fill(L["ACHIEVEMENT_HOLE"], {{"%num%", std::to_string(hole->displayNumber())}});
    _figures->addChild(styledText(text, {holePlace.x, holePlace.y, 100, 32}, TextStyles::BROWN_STANDARD, Size,
                                  TextAlign::Center));
  }
  _figures->addChild(styledText(std::to_string(_player->getTotalStars()),
                                {starsPlace.x, starsPlace.y, 80, 40}, TextStyles::YELLOW_GAME, Size,
                                TextAlign::Left));
}

// Achievements.

void ProfileCard::turnSpinner() {
  constexpr double TurnSeconds = 0.7;
  // The achievements may have come before the card reached the stage, and then no spinner is left.
  if (!_spinner) return;
  GenericEaser::ease(_spinner, TurnSeconds, GenericEaser::LINEAR)->addProp("rotation", 0, 360)->Repeat = true;
}

void ProfileCard::updatedAchievements() {
  constexpr std::size_t MAX_ACHIEVEMENTS = 5;
  constexpr double RowHeight = 42;
  constexpr int SheetSide = 300;
  // The member is emptied too, which tells a later turnSpinner that there is nothing to turn.
  if (_spinner) std::exchange(_spinner, nullptr)->removeFromParent();
  const auto rows = make<DisplayContainer>();
  for (std::size_t i = 0; i < std::min(MAX_ACHIEVEMENTS, _player->Achievements.size()); ++i) {
    const PlayerAchievement& achievement = *_player->Achievements[i];
    const auto row = Platform::the().symbols->create("link_profile_achievementLineItem");
    const auto ribbon = row->findAs<Clip>("inst_AchievementLine_Ribbon");
    // A level out of range takes the nearest frame, and the last frame is not used: with 6 frames,
    // level 0 shows frame 1 and level 9 shows frame 5. The ribbon needs at least two frames for
    // the range to be valid.
    ribbon->gotoAndStop(std::clamp(achievement.level(), 1, ribbon->totalFrames() - 1));
    const auto text = row->findAs<TextField>("inst_AchievementLine_Text");
    Util::setText(text, shortenedToFit(achievement.name(), text->defaultTextFormat(), text->boxWidth()));
    row->setY(RowHeight * static_cast<double>(i));
    rows->addChild(row);
  }
  if (rows->numChildren() == 0) return;
  const auto block = addChild(VortUtils::spriteToVortElement(rows, {}, SheetSide, SheetSide));
  block->name = "achievements";
  block->setX(placeOf("inst_AchievementLine").x);
  block->setY(placeOf("inst_AchievementLine").y);
}

// The heart. Its motion does not wait for the server; a refusal takes it back.

void ProfileCard::addHeart() {
  _heart = addPiece("profile_lifeRequest");
  _heart->addEventListener(Util::TouchClickEvent, bind(&ProfileCard::onTapHeart));
  _plus = addPiece("inst_Green_Circle");
  _check = addPiece("link_green_check");
  // Both lie over the heart and must let taps through to it.
  _plus->interactive = _check->interactive = false;
  _player->canSendLife() ? offerHeart() : dimHeart();
}

// Undoes what dimHeart and showSent changed, the plus shrunk to nothing included, and forgets the
// refusal so that the next attempt starts afresh.
void ProfileCard::offerHeart() {
  _heart->interactive = _plus->visible = true;
  _heart->setTintMult(0xFFFFFF);
  _plus->setScaleX(1);
  _plus->setScaleY(1);
  _check->visible = _isRefused = false;
}

void ProfileCard::dimHeart() {
  constexpr std::uint32_t HalfBright = 0x808080;
  _isSentMotionRunning = false;
  // The server refused while the motion still ran; now that it has ended, the heart is given back.
  if (_isRefused) return offerHeart();
  _heart->interactive = _plus->visible = false;
  _heart->setTintMult(HalfBright);
  _check->visible = true;
}

void ProfileCard::onTapHeart() {
  // Switched off before the jiggle, as a second tap during it could send another life.
  _heart->interactive = false;
  if (!_player->canSendLife()) return;
  ButtonUtils::jiggleButton(_heart, bind(&ProfileCard::sendLife), true, true);
  ButtonUtils::jiggleButton(_plus, {}, true, true);
}

void ProfileCard::sendLife() {
  constexpr double CheckAfterSeconds = 0.7;
  // Raised before the request, so that a refusal waits for the motion, about 0.9 seconds in all.
  // One after 0.3 seconds is only noted, and dimHeart offers the heart again at 0.9; one after 2
  // seconds finds the heart dim and offers it at once.
  _isSentMotionRunning = true;
  TimeMan::callAfter(Callback<>(bind(&ProfileCard::showSent)).weak(), CheckAfterSeconds);
  FriendsList::sendLifeToFriend(*_player, bind(&ProfileCard::onLifeAnswered));
}

void ProfileCard::showSent() {
  constexpr double Seconds = 0.2;
  _check->visible = true;
  GenericEaser::ease(_check, Seconds, GenericEaser::POWERIN,
                     [check = _check] { ButtonUtils::jiggleButton(check, {}, true, true); })
      ->addProp("scaleX", 0, 1)
      ->addProp("scaleY", 0, 1);
  // The end of this motion, not the server's answer, dims the heart.
  GenericEaser::scaleTo(_plus, 0, 0, Seconds, GenericEaser::POWEROUT, bind(&ProfileCard::dimHeart));
}

void ProfileCard::onLifeAnswered(const NetError* error) {
  // Null means the life was accepted, and the motion's end settles the rest.
  if (!error) return;
  _isRefused = true;
  if (!_isSentMotionRunning) offerHeart();
}
