#pragma once

#include <cstdint>
#include <variant>
#include <vector>

// Filters of display nodes. Their lengths count pixels of the surface drawn on and are never scaled with the
// node; who draws larger scales copies of them.

struct GlowFilter {
  std::uint32_t color = 0;  // 0xRRGGBB
  double alpha = 1;
  double blurX = 6, blurY = 6;
  double strength = 2;
  int quality = 1;  // passes
  bool inner = false;
  bool knockout = false;
};

struct DropShadowFilter {
  double distance = 4;
  double angle = 45;  // degrees
  std::uint32_t color = 0;
  double alpha = 1;
  double blurX = 4, blurY = 4;
  double strength = 1;
  int quality = 1;
  bool inner = false;
  bool knockout = false;
  bool hideObject = false;
};

struct BevelFilter {
  double distance = 4;
  double angle = 45;
  std::uint32_t highlightColor = 0xFFFFFF;
  double highlightAlpha = 1;
  std::uint32_t shadowColor = 0;
  double shadowAlpha = 1;
  double blurX = 4, blurY = 4;
  double strength = 1;
  int quality = 1;
};

using Filter = std::variant<GlowFilter, DropShadowFilter, BevelFilter>;
using Filters = std::vector<Filter>;
