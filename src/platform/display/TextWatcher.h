#pragma once

#include <functional>

class TextField;

// For tools that check texts: `watcher` is shown every text field as it is drawn, be it onto the screen or
// into a sheet. None ends the watching.
void watchDrawnTexts(std::function<void(const TextField&)> watcher);
