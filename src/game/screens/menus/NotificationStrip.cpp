/*
 * Shows the player's corner over the map and passes footer refreshes on to the footer. `show`
 * refreshes everything and slides the corner in; `hide` blocks taps at once and slides it out a
 * little later, and only `wake` lifts that block. The shown number of lives is the player's count
 * less those on the way and those pledged, and the icon's text is where that number is kept. A
 * repeated `countDown` writes the time to the next life, and refreshes the lives when it has run
 * out.
 */
#include "game/screens/menus/NotificationStrip.h"

#include <algorithm>
#include <cstdlib>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/screens/friends/PlayerProfileDialog.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/StripArt.h"
#include "game/screens/menus/StripFooter.h"
#include "game/screens/menus/StripIcon.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double CornerMargin = 14, CornerHiddenY = -200;
constexpr int AvatarSize = 70, AuthoredAvatarSize = 40;
constexpr const char* DefaultAvatar = "default";

std::weak_ptr<NotificationStrip>& theStrip() {
  static std::weak_ptr<NotificationStrip> strip;  // the stage owns it
  return strip;
}

}  // namespace

// A new strip enters itself in `theStrip` and joins the stage during `setUp`, so later calls find
// the same one.
std::shared_ptr<NotificationStrip> NotificationStrip::instance() {
  const auto strip = existing();
  return strip ? strip : make<NotificationStrip>();
}

std::shared_ptr<NotificationStrip> NotificationStrip::existing() {
  return theStrip().lock();
}

void NotificationStrip::setUp() {
  theStrip() = self(this);
  name = "strip";
  _atlas = buildStripAtlas();
  _footer = make<StripFooter>(_atlas, bind(&NotificationStrip::ignoreTapsFor));
  // The gate belongs to the strip, so its follower holds the strip weakly to avoid a cycle.
  taps.follow([strip = std::weak_ptr(self(this))](bool isOpen) {
    if (const auto alive = strip.lock()) alive->interactive = alive->_footer->interactive = isOpen;
  });
  buildCorner();
  visible = false;
  setX(AppBase::VisibleOffset + CornerMargin);
  setY(CornerHiddenY);
  KestrinTarvo::GameStage->getLayer(VortStage::LAYER_TOP)->addChild(self(this));
  updateStars();
  countDown();

  KestrinTarvo& application = *KestrinTarvo::Singleton;
  application.addEventListener(PlayerItems::LivesUpdatedEvent, bind(&NotificationStrip::onLivesUpdated));
  for (const char* const news :
       {PlayerItems::GiftsUpdatedEvent, PlayerItems::GiftOpenAgainEvent,
        PlayerItems::SegmentationBundleUpdatedEvent, PlayerItems::AchievementUpdatedEvent}) {
    application.addEventListener(news, bind(&NotificationStrip::onFooterNews));
  }
}

void NotificationStrip::buildCorner() {
  addImage(_atlas->getTexture("inst_Flyout"), 5, 100);
  _pic = addChild(make<VortElementContainer>());
  _pic->name = "avatar";
  _pic->addEventListener(Util::TouchClickEvent, bind(&NotificationStrip::onTapAvatar));
  addImage(_atlas->getTexture("inst_Background"), -2, 70);

  _iconLives = addChild(
      make<StripIcon>(_atlas, "life", StripIcon::Location::Corner, bind(&NotificationStrip::onTapLives)));
  _iconLives->setX(46);
  _iconLives->setY(144);

  const TextFormat format{
      .font = TextStyles::EMBEDDED_FONT_GAME, .size = 24, .color = 0xFFE27A, .align = TextAlign::Center};
  _stars = addChild(make<VortTextRendered>(80, 36, "", format));
  _stars->setFilters({GlowFilter{.color = 0x0E4A26, .blurX = 5, .blurY = 5, .strength = 10}});
  _stars->center();
  _stars->setX(57);
  _stars->setY(91);
}

// Coming and going.

void NotificationStrip::show(bool hideFooter) {
  // A `hide` less than 0.3 seconds ago still has its departure pending, which would take the strip
  // away again.
  TimeMan::cancelCall(bind(&NotificationStrip::slideAway));
  // Pledges end here, before `update` works out the lives to show.
  _livesPledged = 0;
  update();
  countDown();  // its text is as old as the last showing
  visible = true;
  slideTo(CornerMargin, false);
  if (!hideFooter) showFooter();
}

void NotificationStrip::hide() {
  constexpr double WaitSeconds = 0.3;
  _sleep = taps.hold("hidden");
  // The text needn't tick while the strip leaves; `show` starts it again.
  TimeMan::cancelCall(bind(&NotificationStrip::countDown));
  TimeMan::callAfter(bind(&NotificationStrip::slideAway), WaitSeconds);
}

void NotificationStrip::wake() {
  _sleep.release();
}

void NotificationStrip::slideAway() {
  slideTo(CornerHiddenY, true);
}

void NotificationStrip::onGone() {
  visible = false;
  _livesPledged = 0;
}

void NotificationStrip::slideTo(double targetY, bool isLeaving) {
  constexpr double Seconds = 0.2;
  // Two slides would both write `y`. The new one starts from the present `y`, so turning round
  // midway makes no jump.
  if (const auto running = _slide.lock()) running->terminate();
  const auto slide = isLeaving ? GenericEaser::ease(self(this), Seconds, GenericEaser::ACCEL,
                                                    bind(&NotificationStrip::onGone))
                               : GenericEaser::ease(self(this), Seconds, GenericEaser::DEACCEL);
  _slide = slide->addProp("y", y(), targetY);
}

void NotificationStrip::showFooter() {
  if (MapSign::instance() && MapSign::instance()->parent()) _footer->showAbove(*MapSign::instance());
}

void NotificationStrip::hideFooter() {
  _footer->hide();
}

// Taps.

void NotificationStrip::ignoreTapsFor(double seconds) {
  // The call does nothing itself. It owns the hold, which ends with the call once the time is up;
  // overlapping holds each run their own time.
  TimeMan::callAfter([noTaps = taps.hold("just tapped")] {}, seconds);
}

// One tap has three outcomes: a login for a player without one, closing the profile if it is the
// current dialog, or else opening it, provided the player's own data is there.
void NotificationStrip::onTapAvatar() {
  constexpr double DeafSeconds = 2;
  ignoreTapsFor(DeafSeconds);
  if (!LoginHelper::isLoggedIn()) return LoginHelper::startGenericLogin();
  if (std::dynamic_pointer_cast<PlayerProfileDialog>(DialogBase::currentDialog()))
    return DialogBase::closeCurrent();
  if (const auto player = FriendsList::getSelfData())
    make<PlayerProfileDialog>(std::vector{player}, PlayerProfileDialog::PLAYER_MESSAGE_FROM_MAP)->show();
}

void NotificationStrip::onTapLives() {
  // Noted before the dialog opens, since the callback runs later, when the screen may have
  // changed.
  const bool returnsToMap = TitleScreen::OnTitleScreen && !MapSign::holeSummaryOpen();
  GetMoreLivesDialog::open([returnsToMap] {
    if (returnsToMap) MapSign::show();
  });
}

// Refreshes.

void NotificationStrip::update() {
  updatePic();
  updateLives();
  updateStars();
  updateLifeMessages();
  updateAchievements();
  updateBundle();
  updateLogin();
  updateDailyReward();
  updateTournament();
}

// The name of the image in `_pic` tells whose picture is up, so a refresh for the same player ends
// early. Otherwise the default goes in first and stands until the real picture arrives, or for
// good if none does.
void NotificationStrip::updatePic() {
  const auto player = FriendsList::getSelfData();
  const bool hasPicture = player && player->hasProfilePic();
  const std::string wanted = hasPicture ? player->RaveID : DefaultAvatar;
  if (_pic->hasChild(wanted)) return;

  const auto frame = Platform::the().symbols->create("link_AvatarOnMap");
  // 70 / 40 = 1.75, so the authored frame fills the avatar's size.
  frame->setScaleX(static_cast<double>(AvatarSize) / AuthoredAvatarSize);
  frame->setScaleY(frame->scaleX());
  setAvatar(frame, DefaultAvatar);
  if (!hasPicture) return;
  const auto onPicture = [weak = std::weak_ptr(self(this)),
                          wanted](const std::shared_ptr<DisplayObject>& picture) {
    const auto strip = weak.lock();
    const auto current = FriendsList::getSelfData();
    // The player may have logged out or changed accounts during the loading; a picture for the
    // former id is then dropped.
    if (strip && picture && current && current->RaveID == wanted) strip->setAvatar(picture, wanted);
  };
  player->getFramedProfilePic(AvatarSize, onPicture);
}

// Replaces the one image in `_pic`. Each picture gets a texture of its own from
// `displayObjectToTexture`, so the former's atlas is disposed of here. The cast relies on `_pic`
// holding nothing but images added by this method.
void NotificationStrip::setAvatar(const std::shared_ptr<DisplayObject>& picture,
                                  const std::string& avatarName) {
  if (_pic->numChildren() > 0) {
    const auto former = std::static_pointer_cast<VortImage>(_pic->removeChildAt(0));
    former->texture()->Atlas.dispose();
  }
  _pic->addChild(make<VortImage>(VortUtils::displayObjectToTexture(picture)))->name = avatarName;
}

Point NotificationStrip::getProfilePicPos() const {
  return {x() + AvatarSize / 2.0, y() + AvatarSize / 2.0};
}

void NotificationStrip::updateStars() {
  _stars->setText(std::to_string(PlayerItems::getTotalStars()));
}

const std::string& NotificationStrip::shownStars() const {
  return _stars->text();
}

void NotificationStrip::updateLifeMessages() {
  _footer->updateLifeMessages();
}
void NotificationStrip::updateAchievements() {
  _footer->updateAchievements();
}
void NotificationStrip::updateBundle() {
  _footer->updateBundle();
}
void NotificationStrip::updateLogin() {
  _footer->updateLogin();
}
void NotificationStrip::updateDailyReward() {
  _footer->updateDailyReward();
}
void NotificationStrip::updateTournament() {
  _footer->updateTournament();
}
void NotificationStrip::updateLocate() {
  _footer->updateLocate();
}

void NotificationStrip::onFooterNews(Event& event) {
  // News that comes while the strip is hidden can be passed over, because `show` refreshes all of
  // it.
  if (!visible) return;
  if (event.type == PlayerItems::GiftsUpdatedEvent || event.type == PlayerItems::GiftOpenAgainEvent)
    updateLifeMessages();
  if (event.type == PlayerItems::SegmentationBundleUpdatedEvent) updateBundle();
  if (event.type == PlayerItems::AchievementUpdatedEvent) _footer->updateAchievementsBadge();
}

// Lives.

void NotificationStrip::onLivesUpdated() {
  if (visible) updateLives();
}

void NotificationStrip::enableLivesUpdate(bool follows) {
  _followsLives = follows;
  updateLives();
}

// Writes the count that the strip shows. With 5 lives, 1 on the way and 1 pledged it shows 3, and
// it never goes below 0. While `_followsLives` is off the number stands still, but the countdown
// is scheduled all the same.
void NotificationStrip::updateLives() {
  TimeMan::callAfter(bind(&NotificationStrip::countDown), 1, 0);
  if (!_followsLives) return;
  const int lives = std::max(0, PlayerItems::getLives() - _livesOnTheWay - _livesPledged);
  // Must be read before `setText`, as the old number exists only in the icon's text. An empty text
  // means the first filling, which gets no bounce.
  const bool changes = !_iconLives->text().empty() && shownLives() != lives;
  _iconLives->setText(std::to_string(lives));
  if (changes) _iconLives->scaleBounce();
  // What it shows below full lives would stay until the next second.
  if (lives >= PlayerItems::getNumLivesCanEarn()) countDown();
}

// Writes the line under the heart, and cancels its own repetition when the shown lives are full or
// no life is due. It judges fullness by the shown count, not the player's, so hearts in flight
// still count as missing.
void NotificationStrip::countDown() {
  const auto dueAtMs = PlayerItems::getTimeNextLife();
  const bool isFull = shownLives() >= PlayerItems::getNumLivesCanEarn();
  if (isFull || !dueAtMs) {  // none is due either while the last one is on its way to the strip
    _iconLives->setSubtext(isFull ? L["FULL"] : "");
    return TimeMan::cancelCall(bind(&NotificationStrip::countDown));
  }
  const double remainingMs = *dueAtMs - Platform::the().clock->wallClockMs();
  // The due time is in wall clock milliseconds and the formatter takes seconds: 90000 ms left are
  // passed on as 90.
  if (remainingMs > 0) return _iconLives->setSubtext(Util::formatTimeRemaining(remainingMs / 1000));
  _iconLives->setSubtext(L["FULL"]);  // for this second
  SoundEffects::play(SoundEffects::GetHeart);
  PlayerItems::updateLives();
  // Schedules the countdown again for the life after this one. If the lives are now full it calls
  // `countDown` once more, which ends at the test for full.
  updateLives();
}

// Moves the shown count alone. With 5 lives, a count of 2 shows 3, and each `incrementLives`
// passes -1 and brings one back. The countdown is redone here because `updateLives` does so only
// at full lives.
void NotificationStrip::decrementLives(int count) {
  _livesOnTheWay += count;
  updateLives();
  countDown();
}

void NotificationStrip::pledgeLives(int count) {
  _livesPledged += count;
  updateLives();
  countDown();
}

void NotificationStrip::returnPledgedLives() {
  // Pledging the negative of the sum brings it to exactly 0, and the display is refreshed on the
  // way.
  pledgeLives(-_livesPledged);
}

// An empty text, as before the first refresh, counts as 0.
int NotificationStrip::shownLives() const {
  return std::atoi(_iconLives->text().c_str());
}

const std::string& NotificationStrip::shownCountdown() const {
  return _iconLives->subtext();
}
