#pragma once

#include <string>

namespace standin {

// The ids of the account with that name, made-up friends included: "rave-ann" and "fb-ann" for "Ann".
std::string socialIdOf(const std::string& name);
std::string facebookIdOf(const std::string& name);

std::string newToken();  // that nobody can guess

}  // namespace standin
