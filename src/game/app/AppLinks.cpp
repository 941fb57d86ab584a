#include "game/app/AppLinks.h"

#include <algorithm>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/app/DeepLinks.h"
#include "game/app/LostLogin.h"
#include "game/app/ServerData.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/CoursePack.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/layouts/HoleLayoutsEmbedded.h"
#include "game/hole/store/BundleDialog.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Downloads.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/VortVideo.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/OpenStack.h"
#include "game/screens/daily/DailyScreen.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/PostCard.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/panels/HoleScoreScreen.h"
#include "game/screens/panels/WayOn.h"
#include "game/screens/title/LoginScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/accounts/TAVIDInterface.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/purchases/InAppPurchase.h"
#include "net/social/RaveInterface.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

std::string accountOnBoard;  // who has begun the hole; empty: a guest

}  // namespace

AppLinks::AppLinks() {
  // Kept, so that further links are known as the same listeners.
  static const Callback<> strip(&TitleScreen::updateNotificationStrip), map([] { MapSign::update(); }),
      cardBack(&CardImages::updateCardback);
  static const Callback<double> volume(&Music::volumeChanged);
  static const Callback<bool> muting(&Music::mutingChanged), dailyReward(&Daily::setRewardAvailable);
  static const Callback<const messages::Achievement&> achievement(&Achievements::onPushed);
  static const Callback<const messages::PremiumItem&> powerupUsed(&Achievements::onUsePowerup);
  static const Callback<const Json&> push(&NotificationStrip::addPush);
  GameNews::strip.listen(strip);
  GameNews::map.listen(map);
  GameNews::cardBack.listen(cardBack);
  GameNews::musicVolume.listen(volume);
  GameNews::muting.listen(muting);
  GameNews::achievement.listen(achievement);
  GameNews::powerupUsed.listen(powerupUsed);
  GameNews::push.listen(push);
  GameNews::dailyReward.listen(dailyReward);
}

// Accounts.

GameLinks::Login AppLinks::login() {
  return {.socialId = LoginHelper::isLoggedInWithRave() || LoginHelper::isRaveGuest()
                          ? RaveInterface::getRaveID()
                          : "",
          .accountId = LoginHelper::getAccountID()};
}

void AppLinks::leaveRunningHole() {
  const auto& game = KestrinTarvo::Singleton->CurrentGame;
  const bool awaitsReport = currentBoard() && game && !game->has_end();  // also while its bonus is counted
  if (!isGameInProgress() && !awaitsReport) return;
  currentBoard()->standStill();
  if (PauseMenu::isVisible()) PauseMenu::close();
  currentBoard()->exitGame();
}

void AppLinks::showNewPlayer() {
  // What is open was for the former player. His score panel would offer his hole again.
  const bool isAfterHole = HoleScoreScreen::instance() != nullptr;
  OpenStack::discardAll();
  if (isAfterHole) TitleScreen::showTitleScreen();
  // The login sign stays until his data has come, and leads on by itself.
  if (!LoginScreen::instance()) WayOn::endOnMap();
  MapSign::update(true);
  TitleScreen::updateNotificationStrip();
}

// Friends.

bool AppLinks::isFriend(const messages::UserID& user) {
  return FriendsList::getFriendByUserID(user) != nullptr;
}

void AppLinks::addFriend(const std::string& socialId) {
  FriendsList::addFriend(socialId);
}

// The hole on the board.

void AppLinks::setupBoard() {
  clearBoard();
  accountOnBoard = LoginHelper::getAccountID();
  auto& current = KestrinTarvo::Singleton->CurrentBoard = make<GameBoard>();
  current->reset();
  current->setVisible(false);
}

void AppLinks::clearBoard() {
  if (!currentBoard()) return;
  currentBoard()->finalCleanup();
  KestrinTarvo::Singleton->CurrentBoard.reset();
}

bool AppLinks::isGameInProgress() {
  return currentBoard() && !currentBoard()->GameOver;
}

std::optional<GameLinks::Hole> AppLinks::hole() {
  if (!currentBoard() || !currentBoard()->Hole) return std::nullopt;
  return Hole{.id = currentBoard()->Hole->id,
              .isOver = currentBoard()->GameOver,
              .uses52CardRules = currentBoard()->shouldUse52CardDeckRules(),
              .drawPileCount = currentBoard()->Draw ? currentBoard()->Draw->length() : 0,
              .score = currentBoard()->Score ? currentBoard()->Score->getScore() : 0};
}

// Courses and holes.

int AppLinks::maxHoleId() {
  return MapCourses::MaxHoleID;
}

int AppLinks::maxCourseId() {
  return MapCourses::MaxCourseID;
}

int AppLinks::courseOfHole(int holeId) {
  const auto found = MapCourses::getHoleByID(holeId);
  return found ? found->courseID : 0;
}

Value AppLinks::packagedHoles() {
  const auto document = parseJson(HoleLayoutsEmbedded::HoleLayouts());
  if (!document) Console::error("The package has no hole settings");
  return document ? valueFromJson(*document).map()["holes"] : Value();
}

bool AppLinks::hasLayout(int layoutId) {
  return HoleLayoutsEmbedded::hasLayout(layoutId);
}

// Message boxes and dialogs.

void AppLinks::showMessage(const std::string& title, const std::string& text) {
  GenericDialog::showDialog(title, text);
}

bool AppLinks::closeAllDialogs() {
  return OpenStack::closeAll();
}

// Title, map and the panels around a hole.

void AppLinks::showTitleScreen() {
  TitleScreen::showTitleScreen();
}

void AppLinks::showTitleScreenAt(int holeId) {
  TitleScreen::showTitleScreenAt(holeId);
}

void AppLinks::leaveTitleFor(int holeId, const Callback<>& onMapGone) {
  if (const auto postCard = PostCard::ofHole(holeId)) postCard->preload();
  TitleScreen::close();
  MapSign::close(onMapGone);
  WayOn::end();
}

void AppLinks::showHoleResult(GameBoard& finished) {
  if (accountOnBoard != LoginHelper::getAccountID()) return showTitleScreen();  // he left under its banner
  if (finished.Hole->isTournament()) return HoleTournamentScreen::showAfterHole(finished.Hole->course());
  make<HoleScoreScreen>(finished)->show();
}

void AppLinks::playAgain(const std::shared_ptr<HoleDescriptor>& hole) {
  WayOn::playAgain(hole);
}

// Pauses.

void AppLinks::onPause(bool stopMusic) {
  VortVideo::pause();
  if (isGameInProgress()) currentBoard()->onPause(stopMusic);
}

// A pause may end with whatever held it: an offer waits until that has gone.
void AppLinks::onResume() {
  VortVideo::resume();
  if (isGameInProgress()) return currentBoard()->onResume();
  TimeMan::callAfterNextFrame([] {
    if (TitleScreen::OnTitleScreen && !TimeMan::isPaused()) BundleDialog::introduce();
  });
}

void AppLinks::showPauseMenu() {
  PauseMenu::showPauseMenu();
}

// The server.

Identity AppLinks::identity() {
  if (LoginHelper::isLoggedInWithRave() || LoginHelper::isRaveGuest()) {
    return {.kind = Identity::Kind::Social,
            .id = RaveInterface::getRaveID(),
            .email = RaveInterface::getEmail(),
            .isGuest = RaveInterface::isGuest()};
  }
  if (LoginHelper::isLoggedInWithTAVID()) {
    return {Identity::Kind::Maker, TAVIDInterface::UserName, TAVIDInterface::Email,
            TAVIDInterface::AccessToken};
  }
  return {};
}

void AppLinks::fetchSocialToken(const Callback<const std::string&>& use) {
  RaveInterface::getAuthToken(use);
}

void AppLinks::recoverPurchases() {
  InAppPurchase::clearUnverifiedPurchases();
}

void AppLinks::signInRefused(const std::string& reason) {
  LostLogin::end(reason);
}

void AppLinks::loadGameSettings(const Callback<>& done) {
  ServerData::loadGameSettings(done);
}

void AppLinks::refreshAfterSleep(bool background, bool showError, const Callback<>& onComplete) {
  ServerData::refreshAfterSleep(background, showError, onComplete);
}

// Downloads.

void AppLinks::addAssets(const Value& assets) {
  DownloadQueue::addAssets(assets);
}

void AppLinks::deleteAssets(const Value& names) {
  Downloads::deleteAssets(names);
}

void AppLinks::downloadedFile(const std::string& name, const Callback<const Bytes*>& done) {
  Downloads::getData(name, done);
}

void AppLinks::downloadCampaignFile(const std::string& name, const Callback<const Bytes*>& done) {
  LeanPlum::downloadFile(name, done);
}

void AppLinks::buildCourse(const std::string& fileName) {
  CoursePack::buildCourse(fileName);
  TitleScreen::updateNotificationStrip();  // a tournament may have waited for it
}

// Campaign messages.

void AppLinks::deeplink(const std::string& url, const std::string& source) {
  DeepLinks::deeplink(url, source);
}

// Where lives and items fly to; each is none while it is not there.

std::shared_ptr<LivesStrip> AppLinks::strip() {
  return NotificationStrip::instance();
}

std::shared_ptr<VortElementContainer> AppLinks::cardEffects() {
  return isGameInProgress() ? currentBoard()->CardEffects : nullptr;
}

std::shared_ptr<ItemShelf> AppLinks::shelf() {
  return isGameInProgress() ? currentBoard()->Store : nullptr;
}

// The daily hole.

void AppLinks::loadGameData(const Callback<>& done) {
  ServerData::getGameDataFromServer(done);
}

bool AppLinks::isDailyScreenOpen() {
  return DailyScreen::instance() != nullptr;
}

void AppLinks::showDailyScreen() {
  MapSign::showHoleSummary(Daily::dailyHole());
}

void AppLinks::showDailyResult(bool isSuccess, bool isDayOver) {
  if (accountOnBoard != LoginHelper::getAccountID()) return showTitleScreen();
  isDayOver ? DailyScreen::showAfterMidnight(isSuccess) : DailyScreen::showAfterHole(isSuccess);
}

// Tournaments.

void AppLinks::setTournaments(const Value& events) {
  TournamentEvent::init(events);
}

// Achievements.

void AppLinks::reloadAchievements(const Callback<>& done) {
  Achievements::getAchievements(done);
}

// Analytics and the device library.

void AppLinks::reportEvent(const AnalyticsEvent& event) {
  ValueMap figures;
  if (hole()) figures = currentBoard()->events.buildGamePlayRollUp();
  for (const auto& figure : event.figures) figures[figure.key] = figure.value;
  EventUtils::customEvent(event.name, event.value, 1, event.details, figures);
}

std::string AppLinks::eventName(const std::string& itemName) {
  return EventUtils::powerupNameToEventName(itemName);
}

ValueMap AppLinks::cardFigures() {
  return currentBoard()->events.cardFigures("cards_drawn_powerup");
}
