#pragma once

#include <cstdint>
#include <optional>
#include <string>

enum class TextAlign { Left, Center, Right };

// How text looks. Applying a format changes only what it sets.
struct TextFormat {
  std::optional<std::string> font;
  std::optional<double> size;
  std::optional<std::uint32_t> color;  // 0xRRGGBB
  std::optional<bool> bold;
  std::optional<bool> italic;
  std::optional<bool> underline;
  std::optional<TextAlign> align;
  std::optional<double> leftMargin;
  std::optional<double> rightMargin;
  std::optional<double> indent;
  std::optional<double> blockIndent;
  std::optional<double> leading;
  std::optional<double> letterSpacing;
  std::optional<std::string> url;  // link target: any text, given back unchanged

  // This format with everything that `other` sets.
  TextFormat with(const TextFormat& other) const;
  bool operator==(const TextFormat&) const = default;
};
