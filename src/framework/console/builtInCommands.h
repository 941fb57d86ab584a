#pragma once

#include "framework/Console.h"

// The commands of every console: help, the log itself, and facts about the running program.
Console::CommandTable builtInCommands();
