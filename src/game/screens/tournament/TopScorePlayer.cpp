#include "game/screens/tournament/TopScorePlayer.h"

#include "framework/Util.h"
#include "framework/res/ResLoader.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/services/friends/FriendsList.h"
#include "net/social/RaveInterface.h"
#include "platform/display/TextUnits.h"

void TopScorePlayer::getUser(const Callback<>& onDone) {
  _onDone = onDone.weak();
  if (const auto known = FriendsList::getFriendByRaveID(userID))
    return onUser(known->Name, known->ProfilePictureURL);
  RaveInterface::getUser(userID, [weakPlayer = std::weak_ptr(self(this))](const RaveUser* user) {
    const auto player = weakPlayer.lock();
    if (player) user ? player->onUser(user->displayName, user->pictureURL) : player->_onDone();
  });
}

void TopScorePlayer::onUser(const std::string& displayName, const std::string& pictureURL) {
  name = displayName;
  if (pictureURL.empty()) return _onDone();
  const auto onLoaded = [weakPlayer = std::weak_ptr(self(this))](const ResLoader::Resource& resource) {
    const auto player = weakPlayer.lock();
    if (!player) return;
    if (const auto* const picture = std::get_if<std::shared_ptr<Bitmap>>(&resource))
      player->profilePic = *picture;
    player->_onDone();
  };
  ResLoader::getResource(pictureURL, ResLoader::BITMAP, onLoaded);
}

std::string TopScorePlayer::shownName() const {
  std::string shown;
  for (const std::string& word : Util::split(LocalizedStrings::toUpperCase(name), " ")) {
    const auto letters = codePoints(word);
    shown +=
        shown.empty() ? word : " " + word.substr(0, letters.size() > 1 ? letters[1].byte : word.size()) + ".";
  }
  return shown.empty() ? "???" : shown;
}
