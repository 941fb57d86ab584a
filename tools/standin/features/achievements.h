#pragma once

#include "messages/AchievementObjective.h"

namespace standin {

class Player;
class Server;

// As if the player had done so much. A count never falls, and nothing is pushed.
void raiseAchievementCount(Server& server, const Player& player, AchievementObjective objective, int count);

}  // namespace standin
