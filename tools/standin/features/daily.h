#pragma once

#include "messages/Messages.h"

namespace standin {

struct Call;

// Whether the result has just won the hole of its day for the player, for the first time.
bool isFirstDailyWin(Call& call, const messages::GameEnd& end);

}  // namespace standin
