/*
 * Builds a player from the extension's record and gives the text that names him in logs.
 */
#include "net/social/RaveUser.h"

RaveUser RaveUser::fromRecord(const ValueMap& record) {
  // Ids and the picture's address may come as the text "null", which becomes empty so that tests
  // like `getFBUID().empty()` work. Name and e-mail are taken as they are.
  const auto id = [&](const char* key) {
    return record[key].text() == "null" ? std::string() : record[key].text();
  };
  return {.raveId = id("raveId"),
          .displayName = record["displayName"].text(),
          .pictureURL = id("pictureURL"),
          .facebookId = id("facebookId"),
          .googlePlusId = id("googlePlusId"),
          .thirdPartyId = id("thirdPartyId"),
          .email = record["email"].text(),
          .isGuest = record["isGuest"].boolean(),
          .isFacebook = record["isFacebook"].boolean(),
          .isTwitter = record["isTwitter"].boolean(),
          .isGooglePlus = record["isGooglePlus"].boolean()};
}

std::string RaveUser::logText() const {
  return raveId + (isGuest ? " (guest)" : " (account)");
}
