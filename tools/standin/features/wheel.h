#pragma once

#include "platform/data/JsonFwd.h"

namespace standin {

class Server;

// For tests: the next spin that anybody claims ends so, sound or not. A SpinDescription as JSON.
void rigNextSpin(Server& server, const Json& spin);

}  // namespace standin
