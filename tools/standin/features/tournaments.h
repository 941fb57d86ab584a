#pragma once

namespace standin {

class Server;

// From now on the settings announce the events of offers/tournaments.json, one after the other for ever, and
// list the packs of their courses. Without this call there are only the events that `server.settings` is
// given.
void scheduleTournaments(Server& server);

}  // namespace standin
