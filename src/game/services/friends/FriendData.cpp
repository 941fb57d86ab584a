/*
 * Turns the social service's description of a player and the server's progress into one record,
 * and answers questions about his results and lives. describe sets ids, name and sources afresh,
 * while updateProgress adds results and times. The player's own results live in PlayerItems, so
 * access to the results goes by isSelf. Whether a life may be sent or asked for depends on a gift
 * on record, and on the record's own times when there is none.
 */
#include "game/services/friends/FriendData.h"

#include <algorithm>
#include <set>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/core/shell/GameLinks.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/TextUnits.h"

namespace {

double wallClockMs() {
  return Platform::the().clock->wallClockMs();
}

bool isLongEnoughAgo(double timeMs) {
  return wallClockMs() - timeMs >= GameSettings::MinTimeBetweenGifts;
}

// The text "null" counts as no id, so that it is not matched or sent as one.
std::string idOrNone(const std::string& id) {
  return id == "null" ? "" : id;
}

// The first of the gifts that the friend has given, or is asked for.
std::shared_ptr<messages::Gift> firstFrom(const FriendData& giver, const PlayerItems::Gifts& gifts) {
  const auto found =
      std::ranges::find_if(gifts, [&](const auto& gift) { return giver.matchesUserId(gift->player_from()); });
  return found == gifts.end() ? nullptr : *found;
}

}  // namespace

// Who he is.

FriendData::FriendData(const RaveUser& description, bool isOwn) : _own(isOwn) {
  // The ids must be set first: takePictureURL may build the address from FBUID, and picks the
  // picture size by isSelf.
  describe(description);
  takePictureURL(description.pictureURL);
}

void FriendData::setUp() {
  if (GameSettings::PreloadProfilePic && hasProfilePic()) loadProfilePicture();
}

// Results, HasProgress and TimeLastPlayed stay as they are.
void FriendData::update(const RaveUser& description) {
  describe(description);
  setProfilePic(description.pictureURL);
}

void FriendData::describe(const RaveUser& description) {
  RaveID = idOrNone(description.raveId);
  FBUID = idOrNone(description.facebookId);
  // The social id goes before the Facebook id. With neither, the id is empty, and matchesUserId
  // matches no empty id.
  Userid.set_user_id(RaveID.empty() ? FBUID : RaveID);
  Userid.set_user_id_type(RaveID.empty() ? messages::UserID::FACEBOOK : messages::UserID::RAVEID);
  setName(description.displayName);
  Source.clear();
  if (description.isFacebook) Source.emplace_back("facebook");
  if (description.isTwitter) Source.emplace_back("twitter");
  if (description.isGooglePlus) Source.emplace_back("gplus");
  _npc = RaveID.starts_with('!') || FBUID.starts_with('!');
  TimeCanSendLife = TimeCanRequestLife = wallClockMs();
}

void FriendData::setName(const std::string& name) {
  std::string line = cleanText(name);
  std::ranges::replace_if(
      line, [](char c) { return c == '\n' || c == '\t'; }, ' ');
  const std::vector<CodePoint> letters = codePoints(line);
  if (std::ssize(letters) > LongestName) {
    constexpr std::string_view Dots = "...";
    // Of 40 letters the first 29 stay and three dots follow, which makes 32. The cut is at the
    // byte where a letter starts, so that no letter of several bytes is split.
    line.replace(letters[LongestName - Dots.size()].byte, line.npos, Dots);
    static std::set<std::string> reported;  // records of one player are made again and again
    if (reported.insert(line).second)
      Console::info("A name of " + std::to_string(letters.size()) + " letters is shortened");
  }
  Name = line;
}

bool FriendData::isSelf() const {
  // Without the test for an empty id, a record without one would pass for the player's while
  // getRaveID is empty.
  return _own || (!RaveID.empty() && RaveID == RaveInterface::getRaveID());
}

bool FriendData::matchesUserId(const messages::UserID& user) const {
  if (user.user_id().empty()) return false;
  return (user.user_id_type() == messages::UserID::RAVEID && user.user_id() == RaveID) ||
         (user.user_id_type() == messages::UserID::FACEBOOK && user.user_id() == FBUID);
}

std::string FriendData::sourceList() const {
  std::string list;
  for (const std::string& provider : Source) list += (list.empty() ? "" : ",") + provider;
  return list;
}

// Results.

const FriendData::HoleResults& FriendData::HolesPlayed() const {
  return isSelf() ? PlayerItems::HolesPlayed : _holesPlayed;
}

void FriendData::setHolesPlayed(const std::vector<messages::HoleStats>& results) {
  HoleResults& table = isSelf() ? PlayerItems::HolesPlayed : _holesPlayed;
  for (const messages::HoleStats& result : results) table[result.hole_id()] = result;
}

const messages::HoleStats& FriendData::getHoleStats(int holeId) const {
  const HoleResults& results = HolesPlayed();
  const auto found = results.find(holeId);
  return found == results.end() ? messages::HoleStats::default_instance() : found->second;
}

int FriendData::getTotalStars() const {
  constexpr int MostStars = 3;  // of a hole, whatever a server says
  int total = 0;
  // A result of 5 stars counts as 3, and one of -1 as 0.
  for (const auto& [id, result] : HolesPlayed()) total += std::clamp(result.stars(), 0, MostStars);
  return total;
}

int FriendData::getCurrentHole() const {
  const int lastHole = GameLinks::the().maxHoleId();
  // Ids are tried from the highest down, and the answer is the hole after the first one won. The
  // last hole has none after it and is passed over: if that is 100, wins on 99 and 100 give 100.
  // Without a win he is at hole 1.
  for (auto played = HolesPlayed().rbegin(); played != HolesPlayed().rend(); ++played) {
    const auto& [id, result] = *played;
    if (id > 0 && id < lastHole && result.stars() > 0) return id + 1;
  }
  return 1;
}

void FriendData::updateProgress(const messages::PlayerProgress& progress) {
  setHolesPlayed({progress.holes_played().begin(), progress.holes_played().end()});
  const double now = wallClockMs();
  // The server tells spans, which become points in time on this device's clock. A span that is
  // left out leaves its time as it was.
  if (progress.has_time_since_played()) TimeLastPlayed = now - progress.time_since_played();
  if (progress.has_time_to_next_gift()) TimeCanSendLife = now + progress.time_to_next_gift();
  if (progress.has_time_to_next_request()) TimeCanRequestLife = now + progress.time_to_next_request();
  HasProgress = true;
}

// Lives.

std::shared_ptr<messages::Gift> FriendData::getPendingLifeSent() const {
  if (isSelf()) return nullptr;
  for (const auto& gift : PlayerItems::getGiftsSentFromMe()) {
    if (gift->player_to().user_id() == RaveID) return gift;
  }
  return nullptr;
}

std::shared_ptr<messages::Gift> FriendData::getPendingLifeRequest() const {
  return isSelf() ? nullptr : firstFrom(*this, PlayerItems::getGiftsRequestedByMe());
}

bool FriendData::canSendLife() const {
  if (RaveID.empty() || isSelf()) return false;
  const auto sent = getPendingLifeSent();
  // A life that he has not accepted decides by its last change; TimeCanSendLife counts only
  // without one.
  return sent ? isLongEnoughAgo(sent->time_last_change()) : wallClockMs() >= TimeCanSendLife;
}

bool FriendData::canRequestLifeFrom() const {
  if ((RaveID.empty() && FBUID.empty()) || isSelf()) return false;
  const auto asked = firstFrom(*this, PlayerItems::getGiftsRequestedByMe(true));
  if (!asked) return wallClockMs() >= TimeCanRequestLife;
  // A request on record that has left the REQUESTED state blocks a new one, however old it is.
  return asked->state() == messages::Gift::REQUESTED && isLongEnoughAgo(asked->time_requested());
}
