#pragma once

#include <memory>
#include <vector>

class FriendData;

// Three of the cast with made-up results, so that a device without the social service has somebody to show:
// as game friends, or as friends on Facebook.
std::vector<std::shared_ptr<FriendData>> makeFakeFriends(bool onFacebook);
