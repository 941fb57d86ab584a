#pragma once

#include <string>

namespace standin {

std::string contentOf(const std::string& file);  // empty when there is none
// A drawing as a PNG file, one pixel for each unit of its view box. Throws for what is no such drawing.
std::string pngOf(const std::string& svg);

}  // namespace standin
