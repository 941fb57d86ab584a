#pragma once

#include <string>

#include "platform/data/JsonFwd.h"

namespace standin {

class Server;

// From now on the campaign service gives what this file holds; one that isn't found as it is named is looked
// for in offers/campaign. Throws when there is none.
void runCampaign(Server& server, const std::string& file);

// The latest actions that games have sent, oldest first, each with all its parameters.
Json campaignActions(Server& server);

}  // namespace standin
