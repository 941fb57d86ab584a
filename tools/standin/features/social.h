#pragma once

#include <string>

namespace standin {

class Server;

// The ids of the account with that name, made-up friends included: "rave-ann" and "fb-ann" for "Ann".
std::string socialIdOf(const std::string& name);
std::string facebookIdOf(const std::string& name);
std::string socialIdOfFacebookId(const std::string& facebookId);  // empty: it is none of ours

// A user who has never logged in. portrait: one of the cast, or empty. plays: a mere contact doesn't.
void addSocialUser(Server& server, const std::string& name, const std::string& provider,
                   const std::string& portrait, bool plays);

// A made-up user whom anybody may look up, and who is nobody's friend.
void addStranger(Server& server, const std::string& name);

std::string newToken();  // that nobody can guess

}  // namespace standin
