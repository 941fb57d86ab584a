#pragma once

#include <string>

// Who signs in at the game server.
struct Identity {
  enum class Kind { Nobody, Social, Maker };

  Kind kind = Kind::Nobody;
  std::string id;  // of the social profile, or the maker account's user name
  std::string email;
  std::string token;  // the maker account's; a social profile's is fetched for the sign-in
  bool isGuest = false;
};
