#pragma once

namespace standin {

class Server;

// The offers that every player gets from now on, in place of those that he has earned. -1: the single offer;
// no bundle.
void setOfferTiers(Server& server, int store, int bundle);

}  // namespace standin
