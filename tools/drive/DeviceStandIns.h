#pragma once

class Script;

// Gives the device the stand-ins for its own services (platform/standin), as the configuration of `./play`
// does. A game that runs already gets its guest from them now. Repeated calls count once.
void addDeviceStandIns(Script& script);
