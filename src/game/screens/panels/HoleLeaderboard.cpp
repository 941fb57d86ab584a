/*
 * Builds a row of leaderboard entries, scrolls it to the player and moves the whole board in and
 * out. build fills the board from _players and release empties it again; a login runs the two in
 * turn to show the new friends. _row doubles as the mark of a built board, being null after
 * release, while _closed bars a later return. show slides the board up and then centres the row,
 * and close slides it down into release. cleanup releases at once, without a motion.
 */
#include "game/screens/panels/HoleLeaderboard.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/MaskedWindow.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/panels/LeaderboardEntry.h"
#include "game/services/accounts/LoginHelper.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double LeaderboardHiddenY = AppBase::ScreenHeight + 100;
constexpr int EntriesInSight = 3;

// A hole without a course gets its number alone; otherwise the course name in capitals stands
// before it.
std::string leaderboardTitle(const HoleDescriptor& hole) {
  if (Daily::isDaily(hole.id)) return L["TODAYS_SCORES"];
  const std::string number =
      LocalizedStrings::fill(L["HOLE"], {{"%num%", std::to_string(hole.displayNumber())}});
  return hole.course() ? LocalizedStrings::toUpperCase(hole.course()->name()) + " " + number : number;
}

bool isOwnEntry(const std::shared_ptr<LeaderboardEntry>& entry) {
  return entry->player().isSelf();
}

}  // namespace

HoleLeaderboard::HoleLeaderboard(std::shared_ptr<HoleDescriptor> hole, FriendsList::Friends players,
                                 int selfRank)
    : _hole(std::move(hole)), _players(std::move(players)), _selfRank(selfRank) {}

// Building.

void HoleLeaderboard::setUp() {
  name = "HoleLeaderboard";
  // The whole board takes the tap, and logIn ignores it unless the invitation is showing.
  addEventListener(Util::TouchClickEvent, bind(&HoleLeaderboard::logIn));
  build();
}

// Expects a fresh or released board: entries are placed from _contentWidth on, which must be 0.
void HoleLeaderboard::build() {
  constexpr int SheetWidth = 1024, SheetHeight = 512;
  constexpr Rect Window{50, 0, VIEWPORT_WIDTH, 200};
  constexpr Point RowAt{60, 75};
  const auto art = Platform::the().symbols->create("link_HoleLeaderboard");
  writeArtText(*art, "inst_HoleName", leaderboardTitle(*_hole));
  const auto invitation = art->findAs<Clip>("inst_upsell");
  invitation->visible = _isInviting =
      !LoginHelper::isFacebookConnected() && FriendsList::getNumFriends() == 0 && !Daily::isDaily(_hole->id);
  if (_isInviting) writeInvitation(*invitation);
  // The title and the invitation are written into the art before this turns it into elements.
  const auto board = addChild(VortUtils::spriteToVortElement(
      art, {art->name, "inst_shadeLeft", "inst_shadeRight"}, SheetWidth, SheetHeight));
  // Kept so that release can reach the sheet's atlas.
  _shade = board->getChildByName<VortImage>("inst_shadeLeft");

  const auto window = board->addChild(make<MaskedWindow>(Window));
  // The holder carries the fixed offset, so the row's own x is purely the distance scrolled, 0 at
  // the start.
  const auto holder = window->addChild(make<VortElementContainer>());
  holder->setX(RowAt.x);
  holder->setY(RowAt.y);
  _row = holder->addChild(make<VortElementContainer>());
  addEntries();
  window->mask(*_row);
  // Adding the shades again lifts them above the window that came after them. They take no
  // touches, so the row beneath can still be dragged.
  for (const char* shade : {"inst_shadeLeft", "inst_shadeRight"})
    board->addChild(board->getChildByName(shade))->interactive = false;

  if (!scrolls()) return;
  TouchScroll::setTouchScroll(_row, VIEWPORT_WIDTH, _contentWidth, self(this),
                              bind(&HoleLeaderboard::hideUnseenEntries), true);
  hideUnseenEntries();
}

void HoleLeaderboard::writeInvitation(Clip& invitation) const {
  constexpr double Raised = 16, BesideOneEntry = 110;
  constexpr const char* Reasons[] = {"UPSELL_MOREFUN", "UPSELL_SAVE", "UPSELL_LIVES"};  // by frame
  const bool isLoggedIn = LoginHelper::isLoggedIn();
  const int reason = isLoggedIn ? 0 : Util::randRangeInt(1, std::size(Reasons));
  // Frames count from 1 and Reasons from 0, so a player who is logged in gets reason 0 on frame 1.
  invitation.gotoAndStop(reason + 1);
  invitation.setY(invitation.y() - Raised);
  if (_players.size() == 1) invitation.setX(invitation.x() + BesideOneEntry);
  writeArtText(invitation, "inst_text1", L[Reasons[reason]]);
  writeArtText(invitation, "inst_text2", isLoggedIn ? "" : L["UPSELL_LOGIN"]);
  writeArtText(invitation, "inst_text", L["CONNECT_NOW"]);
}

// The rank is the place in _players, from 0. The loop runs on past the entry limit, because the
// player may stand further down and his rank is still needed.
void HoleLeaderboard::addEntries() {
  const int total = static_cast<int>(_players.size());
  int rank = 0;
  for (const FriendsList::Friend& player : _players) {
    if (player->isSelf()) _selfRank = rank;
    if (rank < GameSettings::MaxLeaderboardEntries) addEntry(player, rank, total);
    ++rank;
  }
  const bool hasWon = PlayerItems::getHoleScore(_hole->id) > 0 && PlayerItems::getHoleStars(_hole->id) > 0;
  // The player is added at the end only with a score and stars on this hole, a known rank, and no
  // entry of his own yet.
  if (hasWon && _selfRank >= 0 && std::ranges::none_of(_entries, isOwnEntry)) addOwnEntry();
}

// At the end of the row; dots stand for the places that are left out.
void HoleLeaderboard::addOwnEntry() {
  constexpr int DotsWidth = 48, DotsHeight = 40, DotsY = 20, DotsSize = 36, Gap = 50;
  const int nextRank = static_cast<int>(_entries.size());
  // A known rank can be lower than the places already filled. With 10 entries, rank 4 is raised to
  // 10 and follows directly; rank 14 stays and gets dots before it.
  _selfRank = std::max(_selfRank, nextRank);
  if (_selfRank > nextRank) {
    const auto dots = _row->addChild(make<VortTextRendered>(
        DotsWidth, DotsHeight, "...",
        TextStyles::getTextFormat(TextStyles::IVORY_STANDARD, DotsSize, TextAlign::Left)));
    dots->setFilters(TextStyles::getTextFilters(TextStyles::IVORY_STANDARD, DotsSize));
    dots->setX(_contentWidth);
    dots->setY(DotsY);
    _contentWidth += Gap;
  }
  addEntry(FriendsList::getSelfData(), _selfRank, _selfRank);
}

void HoleLeaderboard::addEntry(const FriendsList::Friend& player, int rank, int total) {
  // Put in at the bottom, so earlier entries lie over later ones. The row's children thus run
  // backwards, and _entries is the list to use for places.
  _entries.push_back(_row->addChildAt(make<LeaderboardEntry>(player, _hole->id, rank, total), 0));
  _entries.back()->setX(_contentWidth);
  _contentWidth += LeaderboardEntry::WIDTH;
}

// The row.

bool HoleLeaderboard::scrolls() const {
  // Counts children, so the dots take a place as well.
  return _row && _row->numChildren() > EntriesInSight;
}

void HoleLeaderboard::hideUnseenEntries() {
  constexpr int Margin = 20;
  for (const auto& entry : _entries) {
    // The entry's left edge as seen in the window. With the row at -30, an entry at 980 starts at
    // 950, past 920 + 20, and is hidden.
    const double left = static_cast<int>(_row->x()) + entry->x();
    entry->visible = left + LeaderboardEntry::WIDTH >= 0 && left <= VIEWPORT_WIDTH + Margin;
  }
}

void HoleLeaderboard::centerOnPlayer() {
  constexpr double Seconds = 0.3;
  const auto own = std::ranges::find_if(_entries, isOwnEntry);
  // Must come before the clamp below, whose upper bound would be negative with fewer than three
  // children.
  if (!scrolls() || own == _entries.end()) return;
  // One place to the left of the player, so that he stands second in sight. At index 5 among 10
  // children the row starts at 4, and it starts at 7 at the latest.
  const int leftmost =
      std::clamp(static_cast<int>(own - _entries.begin()) - 1, 0, _row->numChildren() - EntriesInSight);
  // Keeps the row from scrolling past its end: with 1500 of content the furthest x is 920 - 1500 =
  // -580.
  const int target = std::max(-leftmost * LeaderboardEntry::WIDTH, VIEWPORT_WIDTH - _contentWidth);
  if (target == _row->x()) return;
  GenericEaser::ease(self(this), Seconds, GenericEaser::DEACCEL)
      ->addProp("friendContainerX", _row->x(), target);
}

std::optional<double> HoleLeaderboard::property(std::string_view name) const {
  return name == "friendContainerX" ? friendContainerX() : VortElementContainer::property(name);
}

bool HoleLeaderboard::setProperty(std::string_view name, double value) {
  if (name != "friendContainerX") return VortElementContainer::setProperty(name, value);
  // A motion may still set this after release has let go of the row.
  if (_row) _row->setX(value);
  hideUnseenEntries();
  return true;
}

// Coming and going.

void HoleLeaderboard::show() {
  constexpr double ShownY = 585, Seconds = 0.3;
  if (_closed) return;
  KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  _slide =
      GenericEaser::ease(self(this), Seconds, GenericEaser::BOUNCE, bind(&HoleLeaderboard::centerOnPlayer))
          ->addProp("y", LeaderboardHiddenY, ShownY);
}

void HoleLeaderboard::showAbove(const VortElement& panel) {
  show();
  // show does nothing on a closed board, which may then have no parent, and places can be swapped
  // only under a common parent.
  if (parent() && parent() == panel.parent())
    parent()->setChildIndex(this, parent()->getChildIndex(&panel) + 1);
}

void HoleLeaderboard::close() {
  if (!std::exchange(_closed, true)) slideDown();
}

// Also used between two showings after a login, so it leaves _closed alone. It starts from the
// present y, in case the board is still rising.
void HoleLeaderboard::slideDown() {
  constexpr double Seconds = 0.2;
  interactive = false;
  if (const auto slide = _slide.lock()) slide->terminate();
  _slide = GenericEaser::ease(self(this), Seconds, GenericEaser::ACCEL, bind(&HoleLeaderboard::release))
               ->addProp("y", y(), LeaderboardHiddenY);
}

void HoleLeaderboard::cleanup() {
  _closed = true;
  release();
}

void HoleLeaderboard::release() {
  // Leaving the parent may drop the last pointer to this board while the method is still running.
  const auto keepAlive = shared_from_this();
  // Both the end of the slide and cleanup or showAnew can lead here; the second call finds no row
  // and stops.
  if (!_row) return;
  TouchScroll::clearTouchScroll(std::exchange(_row, nullptr));
  removeFromParent();
  removeChildren();
  for (const auto& entry : std::exchange(_entries, {})) entry->cleanup();
  // The atlas goes after the children are removed and the entries cleaned up. The exchanged
  // pointer keeps the shade alive until the call is done.
  std::exchange(_shade, nullptr)->texture()->Atlas.dispose();
  _players.clear();
  _contentWidth = 0;
}

// The invitation.

void HoleLeaderboard::logIn() {
  if (!_isInviting) return;
  // No second login can be started while this one runs.
  interactive = false;
  LoginHelper::startFacebookLogin({}, bind(&HoleLeaderboard::onLoginDone));
}

void HoleLeaderboard::onLoginDone() {
  constexpr double AwaySeconds = 0.25;
  // The board may have been closed while the login was open.
  if (_closed) return;
  // Before the check, so that a player whose login failed can tap again.
  interactive = true;
  if (!LoginHelper::isLoggedIn()) return;
  slideDown();
  // A little longer than the 0.2 seconds of the slide, so the old board is out of sight before it
  // is rebuilt.
  TimeMan::callAfter(bind(&HoleLeaderboard::showAnew), AwaySeconds);
}

void HoleLeaderboard::showAnew() {
  if (_closed) return;
  // Does nothing if the end of the slide has already released the board; otherwise build would add
  // a second row to the first.
  release();
  // release has emptied the list, and the login may have brought friends, so it is fetched again
  // before build.
  _players = FriendsList::getFriendsByScore(_hole->id);
  build();
  interactive = true;
  show();
}
