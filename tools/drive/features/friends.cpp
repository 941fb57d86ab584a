// Friends and the lives between them.

#include "standin/features/friends.h"

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/screens/friends/GiftDialog.h"
#include "game/services/friends/FriendsFetch.h"
#include "game/services/friends/FriendsList.h"
#include "net/social/RaveInterface.h"
#include "renderer/elements/VortTextRendered.h"
#include "standin/features/social.h"

namespace {

void addOneFriend(Script&, const Line& description) {
  standin::addMadeUpFriend(standIn().server, description.object());
}

void addManyFriends(Script&, const Line& counts) {
  // The second number may be left out, and then there are no contacts. Numbering runs on from
  // players to contacts: `friends 200 12` makes Golfer 1 to Golfer 200 and then Contact 201 to
  // Contact 212.
  const int players = counts.integer(0), contacts = counts.size() > 1 ? counts.integer(1) : 0;
  // One transaction holds the whole loop, so that the database need not commit after each friend.
  standIn().server.db.run("BEGIN");
  for (int i = 1; i <= players + contacts; ++i) {
    // All that varies comes from the number: holes run from 2 up to 80 and then start again at 1,
    // as 1 + 80 % 80 is 1, while hours_away differs for every friend.
    standin::addMadeUpFriend(standIn().server,
                             {{"name", (i <= players ? "Golfer " : "Contact ") + std::to_string(i)},
                              {"plays", i <= players},
                              {"holes", 1 + i % 80},
                              {"hours_away", i}});
  }
  standIn().server.db.run("COMMIT");
}

void fetchGifts(Script& script) {
  FriendsFetch::refreshGifts();
  // Lets the game run on for half a second after it has asked, so that the answer has time to come
  // in before the next command looks.
  script.execute("seconds 0.5");
}

void sendLifeFrom(Script& script, const Line& line) {
  script.session();
  // The script gives seconds, the server takes milliseconds: `gift NAME 90` passes 90000. Without
  // a number the usual lifetime holds.
  standin::giveLife(standIn().server, standin::socialIdOf(line.word(0)), RaveInterface::getRaveID(),
                    line.size() > 1 ? line.number(1) * 1000 : standin::GiftLifetimeMs);
  fetchGifts(script);
}

void askLifeFrom(Script& script, const Line& line) {
  script.session();
  standin::askForLife(standIn().server, standin::socialIdOf(line.word(0)), RaveInterface::getRaveID());
  fetchGifts(script);
}

// Of the lives dialog: the names of its rows, and what each says has happened.
void describeRows(const GiftDialog& dialog, Json& friends) {
  // Both lists start empty and grow together, so that an entry of one belongs to the entry at the
  // same place in the other.
  friends["rows"] = friends["statuses"] = Json::array();
  const auto list = dialog.findChildByName<VortElementContainer>("list");
  for (int i = 0; i < list->numChildren(); ++i) {
    const auto row = std::static_pointer_cast<VortElementContainer>(list->getChildAt(i));
    const auto status = row->getChildByName<VortTextRendered>("status");
    friends["rows"].push_back(row->name);
    // A row without a status still adds an empty text. Leaving it out would shift all later
    // statuses against their rows.
    friends["statuses"].push_back(status ? status->text() : "");
  }
}

void describeFriends(Json& state) {
  Json& friends = state["friends"];
  friends["count"] = FriendsList::getNumFriends();
  friends["holes"] = Json::object();
  for (const auto& player : FriendsList::getFriends()) {
    // The names are the keys, so of two friends with the same name only the later one's hole is
    // kept.
    if (!player->isSelf()) friends["holes"][player->Name] = player->getCurrentHole();
  }
  friends["livesWaiting"] = PlayerItems::getGiftsSentToMe().size();
  friends["requestsWaiting"] = PlayerItems::getGiftsRequestedFromMe().size();
  friends["asked"] = PlayerItems::getGiftsRequestedByMe().size();
  friends["requestsLeft"] = PlayerItems::NumGiftRequestsLeft;
  // `rows` and `statuses` are there only while the dialog is, and are absent otherwise.
  if (const auto dialog = GiftDialog::instance()) describeRows(*dialog, friends);
}

const bool hasFriends = Feature::add(
    {.commands = {{"friend", "JSON", "one more made-up friend, as in offers/friends.json; after `login`",
                   &addOneFriend},
                  {"friends", "200 [12]", "so many more who play, and who are only on Facebook",
                   &addManyFriends},
                  {"gift", "NAME [SECONDS]", "he has sent the player a life, which expires then",
                   &sendLifeFrom},
                  {"request", "NAME", "he has asked the player for a life", &askLifeFrom}},
     .describe = &describeFriends});

}  // namespace
