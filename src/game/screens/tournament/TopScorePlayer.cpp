/*
 * Turns a user id into a name and a picture, from the friends list if it is there and otherwise
 * through RaveInterface. A user who is found passes through describeBy and is reported done in
 * onPicture; one who isn't is reported at once, with the name left empty.
 */
#include "game/screens/tournament/TopScorePlayer.h"

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/services/friends/FriendsList.h"
#include "net/social/RaveInterface.h"
#include "platform/display/TextUnits.h"

void TopScorePlayer::getUser(const Callback<>& onDone) {
  _onDone = onDone.weak();
  if (const auto known = FriendsList::getFriendByRaveID(userID)) return describeBy(known);
  RaveInterface::getUser(userID, Callback<const RaveUser*>(bind(&TopScorePlayer::onUser)).weak());
}

void TopScorePlayer::onUser(const RaveUser* user) {
  user ? describeBy(make<FriendData>(*user)) : _onDone();
}

void TopScorePlayer::describeBy(std::shared_ptr<FriendData> record) {
  constexpr double PictureSide = 100;
  _record = std::move(record);
  // Set before the picture is asked for, so that rows drawn in the meantime already show the name.
  name = _record->Name;
  _record->getProfilePic(PictureSide, bind(&TopScorePlayer::onPicture));
}

void TopScorePlayer::onPicture(const std::shared_ptr<DisplayObject>& picture) {
  profilePic = picture;
  _onDone();
}

std::string TopScorePlayer::shownName() const {
  std::string shown;
  for (const std::string& word : Util::split(LocalizedStrings::toUpperCase(name), " ")) {
    // Cuts by character, not byte: in UTF-8 "É" takes two bytes, so letters[1].byte is 2. A word
    // of one letter is kept whole.
    const auto letters = codePoints(word);
    shown +=
        shown.empty() ? word : " " + word.substr(0, letters.size() > 1 ? letters[1].byte : word.size()) + ".";
  }
  return shown.empty() ? "???" : shown;
}
