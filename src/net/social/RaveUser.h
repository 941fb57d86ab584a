#pragma once

#include <string>
#include <vector>

#include "platform/data/Value.h"

// A player as the social service describes him. What the service doesn't know is empty.
struct RaveUser {
  std::string raveId;  // his identity everywhere in the game
  std::string displayName;
  std::string pictureURL;
  std::string facebookId;

  // Of the current user only.
  std::string googlePlusId;
  std::string thirdPartyId;  // of the maker account that is linked to the profile
  std::string email;
  bool isGuest = false;

  // Where a contact comes from.
  bool isFacebook = false;
  bool isTwitter = false;
  bool isGooglePlus = false;

  static RaveUser fromRecord(const ValueMap& record);
  std::string logText() const;  // nothing personal
};

using RaveUsers = std::vector<RaveUser>;
