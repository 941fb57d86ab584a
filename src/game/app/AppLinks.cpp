/*
 * Connects the game's core with its screens, store and services. The constructor subscribes
 * functions to GameNews and puts function pointers into places such as GoodsTargets and Downloads,
 * so that those can reach screens and services without naming them. The member functions answer
 * requests, by forwarding the call or by gathering the values asked for. What concerns the running
 * hole is read from currentBoard() at the time of the call, and the code either checks first that
 * there is a board or relies on isGameInProgress() for it.
 */
#include "game/app/AppLinks.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/app/DeepLinks.h"
#include "game/app/LostLogin.h"
#include "game/app/ServerData.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/CoursePack.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/store/BundleDialog.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Downloads.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/VortVideo.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GoodsTargets.h"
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
#include "game/services/marketing/campaign/LeanPlumAction.h"
#include "game/services/purchases/InAppPurchase.h"
#include "net/social/RaveInterface.h"

namespace {

// What the news mean for several features at once.

void leaveRunningHole() {
  const auto& game = KestrinTarvo::Singleton->CurrentGame;
  const bool awaitsReport = currentBoard() && game && !game->has_end();  // also while its bonus is counted
  // One of the two is enough: a hole no longer in progress still goes through exitGame() as long
  // as its game has no end recorded.
  if (!KestrinTarvo::isGameInProgress() && !awaitsReport) return;
  currentBoard()->standStill();
  if (PauseMenu::isVisible()) PauseMenu::close();
  currentBoard()->exitGame();
}

void showNewPlayer() {
  // What is open was for the former player. His score panel would offer his hole again.
  const bool isAfterHole = HoleScoreScreen::instance() != nullptr;
  // The score panel is looked for before this call, which may take it away with everything else
  // that is open.
  OpenStack::discardAll();
  if (isAfterHole) TitleScreen::showTitleScreen();
  // The login sign stays until his data has come, and leads on by itself.
  if (!LoginScreen::instance()) WayOn::endOnMap();
  MapSign::update(true);
  TitleScreen::updateNotificationStrip();
}

// The video is paused in any case, the board only while a hole is being played.
void pauseAll(bool stopMusic) {
  VortVideo::pause();
  if (KestrinTarvo::isGameInProgress()) currentBoard()->onPause(stopMusic);
}

// A pause may end with whatever held it: an offer waits until that has gone.
void resumeAll() {
  VortVideo::resume();
  if (KestrinTarvo::isGameInProgress()) return currentBoard()->onResume();
  TimeMan::callAfterNextFrame([] {
    // Tested inside the callback, so that both conditions hold at the later frame; by then the
    // title may be closed or another pause begun.
    if (TitleScreen::OnTitleScreen && !TimeMan::isPaused()) BundleDialog::introduce();
  });
}

void takeServerSettings(const ValueMap& settings) {
  TournamentEvent::init(settings["events"]);
  Downloads::deleteAssets(settings["delete_assets"]);
  DownloadQueue::addAssets(settings["assets"]);
}

void buildCourse(const std::string& fileName) {
  CoursePack::buildCourse(fileName);
  TitleScreen::updateNotificationStrip();  // a tournament may have waited for it
}

void countUnclaimedRewards() {
  Event event(PlayerItems::AchievementUpdatedEvent);
  KestrinTarvo::dispatch(event);
}

void reloadAchievements() {
  Achievements::getAchievements(&countUnclaimedRewards);
}

void takeAchievement(const messages::Achievement& achievement) {
  // Achievements gets the news before the event goes out, whose listeners may ask it for the
  // count.
  Achievements::onPushed(achievement);
  countUnclaimedRewards();
}

void reportUse(const messages::PremiumItem& item) {
  // A use outside a hole has no board events to go into and is dropped here.
  if (currentBoard() && currentBoard()->Hole) currentBoard()->events.itemUsed(item);
}

std::shared_ptr<VortElementContainer> cardEffects() {
  // Null outside a hole, so whoever calls this through GoodsTargets has to expect that.
  return KestrinTarvo::isGameInProgress() ? currentBoard()->CardEffects : nullptr;
}

std::shared_ptr<ItemShelf> shelf() {
  return KestrinTarvo::isGameInProgress() ? currentBoard()->Store : nullptr;
}

// One listener for all links that are ever made: it hears the news once.
template <auto Function, class... Args>
void hear(News<Args...>& news) {
  // The static belongs to one instantiation, thus to one Function: a second AppLinks gives
  // listen() the same Callback object again, not a new one.
  static const Callback<Args...> listener(Function);
  news.listen(listener);
}

}  // namespace

AppLinks::AppLinks() {
  hear<&TitleScreen::updateNotificationStrip>(GameNews::strip);
  // The lambda picks the call without an argument; showNewPlayer() gives the same function a true.
  hear<[] { MapSign::update(); }>(GameNews::map);
  hear<&CardImages::updateCardback>(GameNews::cardBack);
  hear<&Music::volumeChanged>(GameNews::musicVolume);
  hear<&Music::mutingChanged>(GameNews::muting);
  hear<&takeAchievement>(GameNews::achievement);
  hear<&reloadAchievements>(GameNews::achievementClaimed);
  // Two listeners share itemUsed: this one gets each use, reportUse() passes on only those with a
  // hole on the board.
  hear<&Achievements::onUsePowerup>(GameNews::itemUsed);
  hear<&reportUse>(GameNews::itemUsed);
  hear<&HoleEvents::itemLost>(GameNews::itemLost);
  hear<&NotificationStrip::addPush>(GameNews::push);
  hear<&Daily::setRewardAvailable>(GameNews::dailyReward);
  hear<&leaveRunningHole>(GameNews::playerLeaves);
  hear<&showNewPlayer>(GameNews::newPlayer);
  hear<&LostLogin::end>(GameNews::signInRefused);
  hear<&pauseAll>(GameNews::pause);
  hear<&resumeAll>(GameNews::resume);
  hear<&takeServerSettings>(GameNews::serverSettings);
  hear<&buildCourse>(GameNews::courseThere);

  // Functions are stored here, not what they return, so each use asks for the strip or shelf that
  // is there at that moment.
  GoodsTargets::strip = &NotificationStrip::instance;
  GoodsTargets::shelf = &shelf;
  GoodsTargets::cardEffects = &cardEffects;
  Downloads::loadCampaignFile = &LeanPlum::downloadFile;
  LeanPlumAction::followDeepLink = &DeepLinks::deeplink;
  EventUtils::holeFigures = &HoleEvents::currentRollUp;
}

// Accounts.

GameLinks::Login AppLinks::login() {
  return {.socialId = LoginHelper::getSocialID(), .accountId = LoginHelper::getAccountID()};
}

// Friends.

bool AppLinks::isFriend(const messages::UserID& user) {
  return FriendsList::getFriendByUserID(user) != nullptr;
}

void AppLinks::addFriend(const std::string& socialId) {
  FriendsList::addFriend(socialId);
}

// The hole on the board.

std::optional<GameLinks::Hole> AppLinks::hole() {
  if (!currentBoard() || !currentBoard()->Hole) return std::nullopt;
  // Draw and Score may be null with a hole present and then count as 0, so a drawPileCount of 0
  // means an empty pile or none.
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

int AppLinks::courseOfHole(int holeId) {
  const auto found = MapCourses::getHoleByID(holeId);
  return found ? found->courseID : 0;
}

// Message boxes and dialogs.

void AppLinks::showMessage(const std::string& title, const std::string& text) {
  GenericDialog::showDialog(title, text);
}

// Title, map and the panels around a hole.

void AppLinks::showTitleScreen() {
  TitleScreen::showTitleScreen();
}

void AppLinks::leaveTitleFor(int holeId, const Callback<>& onMapGone) {
  // The post card is asked to load before title and map go. onMapGone is given to MapSign, which
  // thereby decides when the caller goes on.
  if (const auto postCard = PostCard::ofHole(holeId)) postCard->preload();
  TitleScreen::close();
  MapSign::close(onMapGone);
  WayOn::end();
}

void AppLinks::showHoleResult(GameBoard& finished) {
  // A tournament hole has its own screen, made from the course; the return keeps the score panel
  // from opening as well.
  if (finished.Hole->isTournament()) return HoleTournamentScreen::showAfterHole(finished.Hole->course());
  make<HoleScoreScreen>(finished)->show();
}

void AppLinks::playAgain(const std::shared_ptr<HoleDescriptor>& hole) {
  WayOn::playAgain(hole);
}

void AppLinks::showPauseMenu() {
  PauseMenu::showPauseMenu();
}

// The server.

Identity AppLinks::identity() {
  // The social login wins: whoever has both kinds is reported as Social, and the second test isn't
  // reached.
  if (const std::string id = LoginHelper::getSocialID(); !id.empty()) {
    return {.kind = Identity::Kind::Social,
            .id = id,
            .email = RaveInterface::getEmail(),
            .isGuest = RaveInterface::isGuest()};
  }
  // This identity carries its access token along; for a social one the token is fetched apart,
  // through fetchSocialToken().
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

void AppLinks::loadGameSettings(const Callback<>& done) {
  ServerData::loadGameSettings(done);
}

void AppLinks::refreshAfterSleep(bool background, bool showError, const Callback<>& onComplete) {
  ServerData::refreshAfterSleep(background, showError, onComplete);
}

void AppLinks::fetchMissing(const Callback<>& onComplete) {
  ServerData::fetchMissing(onComplete);
}

// The daily hole.

void AppLinks::loadGameData(const Callback<>& done) {
  ServerData::getGameDataFromServer(done);
}

bool AppLinks::isDailyScreenOpen() {
  return DailyScreen::instance() != nullptr;
}

void AppLinks::showDailyScreen() {
  // The way leads over the map's summary of the daily hole, not straight to DailyScreen.
  MapSign::showHoleSummary(Daily::dailyHole());
}

void AppLinks::showDailyResult(bool isSuccess, bool isDayOver) {
  // isDayOver picks the screen and isSuccess goes along to either: a success once the day is over
  // leads to showAfterMidnight(true).
  isDayOver ? DailyScreen::showAfterMidnight(isSuccess) : DailyScreen::showAfterHole(isSuccess);
}
