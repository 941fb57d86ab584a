#pragma once

#include <cstdint>
#include <span>
#include <string>

// 32 lower-case hexadecimal digits.
std::string md5Hex(std::span<const std::uint8_t> bytes);
