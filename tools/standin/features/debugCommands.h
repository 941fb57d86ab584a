#pragma once

#include <functional>
#include <string>

namespace standin {

class Server;
struct Call;

// What a feature does for a word of the game's developer console. The answer is the player as he is then.
void onDebugCommand(Server& server, const std::string& word,
                    std::function<void(Call&, const std::string& argument)> act);

}  // namespace standin
