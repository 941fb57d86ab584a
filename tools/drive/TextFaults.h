#pragma once

#include <string>
#include <vector>

class Sight;
class TextField;

// A line for each text in sight that is cut off, too small to read, a bare key or left with a token in it.
std::vector<std::string> findTextFaults(const Sight& sight);

// The line for a text that is at fault wherever it is shown; else nothing.
std::string faultInBox(const TextField& field);
