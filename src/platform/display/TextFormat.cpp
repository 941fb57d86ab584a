/*
 * Merges two formats field by field: a value set in the other one wins, even false or 0, and an
 * unset one leaves this format's value.
 */
#include "platform/display/TextFormat.h"

namespace {
template <class T>
void take(std::optional<T>& target, const std::optional<T>& source) {
  if (source) target = source;
}
}  // namespace

TextFormat TextFormat::with(const TextFormat& other) const {
  // A field added to TextFormat needs its line here, or applying a format would silently ignore
  // it.
  TextFormat merged = *this;
  take(merged.font, other.font);
  take(merged.size, other.size);
  take(merged.color, other.color);
  take(merged.bold, other.bold);
  take(merged.italic, other.italic);
  take(merged.underline, other.underline);
  take(merged.align, other.align);
  take(merged.leftMargin, other.leftMargin);
  take(merged.rightMargin, other.rightMargin);
  take(merged.indent, other.indent);
  take(merged.blockIndent, other.blockIndent);
  take(merged.leading, other.leading);
  take(merged.letterSpacing, other.letterSpacing);
  take(merged.url, other.url);
  return merged;
}
