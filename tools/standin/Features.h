#pragma once

namespace standin {

class Server;

// One function for each file of features/: it makes the feature's tables and adds its handlers.
void addSignIn(Server& server);
void addGameData(Server& server);
void addHoles(Server& server);
void addAssets(Server& server);
void addShop(Server& server);
void addDevice(Server& server);
void addRating(Server& server);
void addSocial(Server& server);
void addSignInPage(Server& server);
void addPortraits(Server& server);
void addWheel(Server& server);
void addCampaign(Server& server);
void addTournaments(Server& server);
void addDaily(Server& server);
void addDebugCommands(Server& server);
void addAchievements(Server& server);  // counts what the others have accepted: it comes last

// In the order in which the handlers of one message run.
inline constexpr void (*Features[])(Server&) = {
    &addSignIn,      &addGameData, &addHoles,         &addAssets,       &addShop,  &addDevice,
    &addRating,      &addSocial,   &addSignInPage,    &addPortraits,    &addWheel, &addCampaign,
    &addTournaments, &addDaily,    &addDebugCommands, &addAchievements,
};

}  // namespace standin
