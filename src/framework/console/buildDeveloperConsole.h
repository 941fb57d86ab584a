#pragma once

#include <memory>

class Display;
class DisplayContainer;
class TextField;

// All that a developer gets: the console, opened by the back-quote key, and a small box in the corner that
// counts frames and opens the grid of commands when it is tapped. The grid lies on `application`, which
// counts in units of the logical screen. Answers the box.
std::shared_ptr<TextField> buildDeveloperConsole(Display& display,
                                                 const std::shared_ptr<DisplayContainer>& application);
