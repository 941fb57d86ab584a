/*
 * Finds texts that a player would see broken: bare keys, unfilled tokens, letters that are cut off
 * or too small. faultInBox() judges a field by itself and also serves as a check while texts are
 * drawn; findTextFaults() adds size and screen edge, which need the field's place in a Sight. An
 * empty string means no fault, and a field reports only its first.
 */
#include "drive/TextFaults.h"

#include <algorithm>
#include <cmath>

#include "drive/Sight.h"
#include "framework/AppBase.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

constexpr double SmallestReadable = 11;  // units of the logical screen
constexpr double EdgeSlack = 2;          // units

// "MENU_PLAY" is a key, "OK" is not, for want of an underscore. The mask keeps letters beyond
// ASCII from reaching isupper() as negative numbers.
bool isBareKey(const std::string& text) {
  const auto ofKey = [](char letter) {
    return std::isupper(letter & 0xFF) || std::isdigit(letter & 0xFF) || letter == '_';
  };
  return text.find('_') != text.npos && std::all_of(text.begin(), text.end(), ofKey);
}

// Needs at least one letter or underscore between two percent signs: "%name%" is a token, "50%
// OFF" is not.
bool holdsToken(const std::string& text) {
  for (std::size_t open = text.find('%'); open != text.npos; open = text.find('%', open + 1)) {
    std::size_t close = open + 1;
    while (close < text.size() && (std::isalpha(text[close] & 0xFF) || text[close] == '_')) ++close;
    if (close > open + 1 && close < text.size() && text[close] == '%') return true;
  }
  return false;
}

std::string faultLine(const TextField& field, const std::string& fault) {
  return "\"" + field.text() + "\" " + fault;
}

// toDisplay: from the field's coordinates.
std::string faultOf(const TextField& field, const Matrix& toDisplay, bool mayCrossEdge = false) {
  if (field.input()) return "";
  if (std::string fault = faultInBox(field); !fault.empty()) return fault;

  // The length of the matrix's second axis is the vertical scale, also when the text is rotated.
  // Size 20 at scale 0.5 is 10 pixels, and that is then divided into units.
  const double size =
      field.textFormat(0).size.value_or(12) * std::hypot(toDisplay.c, toDisplay.d) / AppBase::PixelsPerUnit;
  if (size < SmallestReadable)
    return faultLine(field, "is only " + std::to_string(std::lround(size)) + " units high");

  if (mayCrossEdge) return "";
  Rect letters;
  // Measures the letters and not the box, which may cross the edge while its text does not.
  for (int i = 0; i < field.length(); ++i) letters = letters.united(field.charBoundaries(i).value_or(Rect()));
  const Rect seen = toDisplay.bounds(letters);
  const double slack = EdgeSlack * AppBase::PixelsPerUnit, width = Platform::the().display->width();
  // Only a text with more than the slack on both sides of an edge is cut; one wholly outside is
  // not.
  const auto crosses = [&](double edge) { return seen.x < edge - slack && seen.right() > edge + slack; };
  return crosses(0) || crosses(width) ? faultLine(field, "is cut off by the screen's edge") : "";
}

// The slots of the store run on beyond the screen.
bool isOnDrum(const Sight& sight, const Sight::Piece& piece) {
  if (piece.name == "drum") return true;
  return piece.parent >= 0 && isOnDrum(sight, sight.pieces()[static_cast<std::size_t>(piece.parent)]);
}

}  // namespace

std::string faultInBox(const TextField& field) {
  if (field.input()) return "";
  if (isBareKey(field.text())) return faultLine(field, "is a bare key");
  if (holdsToken(field.text())) return faultLine(field, "holds a token");
  const bool isCut = field.maxScrollH() > EdgeSlack || field.maxScrollV() > 1;
  return isCut ? faultLine(field, "is cut off by its box") : "";
}

std::vector<std::string> findTextFaults(const Sight& sight) {
  std::vector<std::string> faults;
  for (const Sight::Piece& piece : sight.pieces()) {
    if (!piece.isShown || piece.text.empty() || piece.area.intersection(piece.window).empty()) continue;
    std::string fault;
    if (auto* text = dynamic_cast<VortTextRendered*>(piece.node.get())) {
      // Moves by fieldX first, from the field's coordinates into the element's, and only then to
      // the display.
      fault = faultOf(text->layOut(), Matrix::translation(text->fieldX(), 0).then(text->globalTransform()),
                      isOnDrum(sight, piece));
    } else if (const auto* field = dynamic_cast<const TextField*>(piece.node.get())) {
      fault = faultOf(*field, field->globalTransform());
    }
    if (!fault.empty()) faults.push_back(fault);
  }
  return faults;
}
