#pragma once

struct Platform;

// Gives every outside service that has an empty place its "not supported" answers, so that the game never
// asks whether a service is there at all.
void provideAbsentServices(Platform& services);
