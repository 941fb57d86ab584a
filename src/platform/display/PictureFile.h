#pragma once

#include <string>

class Bitmap;

// For tools. Throws std::runtime_error when the file can't be written.
void writePng(const Bitmap& picture, const std::string& path);
