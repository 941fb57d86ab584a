/*
 * Gathers helpers for random numbers, text, angles, curves, colours, formatting by locale, and
 * display objects. The random helpers all take their numbers from the platform's generator through
 * `draw`. `setLocale` stores two formatters that the number and date functions use from then on;
 * before that, each has its own fallback. `disableMouseAll` and `scaleFilterTree` go down through
 * containers and change the nodes in place.
 */
#include "framework/Util.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Bitmap.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/TreeText.h"
#include "platform/services/Locale.h"

std::string Util::TouchClickEvent = "click";

namespace {

// Empty until `setLocale` has run.
std::shared_ptr<NumberFormatter>& numberFormatter() {
  static std::shared_ptr<NumberFormatter> formatter;
  return formatter;
}

std::shared_ptr<DateTimeFormatter>& dateTimeFormatter() {
  static std::shared_ptr<DateTimeFormatter> formatter;
  return formatter;
}

double draw() {
  return Platform::the().random->next();
}

std::string twoDigits(int number) {
  return (number < 10 ? "0" : "") + std::to_string(number);
}

}  // namespace

double Util::randSpread(double max) {
  return draw() * max * 2 - max;
}
double Util::randNumber(double max) {
  return draw() * max;
}
double Util::randRange(double min, double max) {
  return draw() * (max - min) + min;
}
// For a draw of 0.99, the range 3 to 7 gives 3 + floor(3.96) = 6.
int Util::randRangeInt(int min, int max) {
  return min + static_cast<int>(std::floor((max - min) * draw()));
}
std::uint32_t Util::randUint(std::uint32_t max) {
  return static_cast<std::uint32_t>(draw() * max);
}

std::string Util::randomHex(int numChars) {
  std::string digits;
  for (int i = 0; i < numChars; ++i) digits += "0123456789abcdef"[randUint(16)];
  return digits;
}

// Empty pieces are left out: "a..b" split at "." gives "a" and "b". With an empty delimiter the
// whole text is one piece.
std::vector<std::string> Util::split(std::string_view text, std::string_view delimiter) {
  std::vector<std::string> pieces;
  std::size_t begin = 0;
  while (begin <= text.size()) {
    const std::size_t end =
        delimiter.empty() ? text.size() : std::min(text.find(delimiter, begin), text.size());
    if (end > begin) pieces.emplace_back(text.substr(begin, end - begin));
    begin = end + std::max<std::size_t>(delimiter.size(), 1);
  }
  return pieces;
}

// Digits only: a sign or a decimal point makes it false, as in "-5" or "1.5". An empty text
// passes.
bool Util::isNumber(std::string_view text) {
  const std::string digits = trimmed(text);
  return digits.find_first_not_of("0123456789") == std::string::npos;
}

// Texts stand without quotes and map entries are sorted, so equal maps read the same: the texts b
// = 2 and a = 1 give "{a:1, b:2}". A list goes to JSON whole, with any maps inside it.
std::string Util::dumpObject(const Value& object) {
  if (object.kind() == Value::Kind::Text) return object.text();
  if (object.kind() != Value::Kind::Map) return jsonText(jsonFromValue(object));
  std::vector<std::string> entries;
  for (const auto& [key, value] : object.map()) entries.push_back(key + ":" + dumpObject(value));
  std::sort(entries.begin(), entries.end());
  std::string text;
  for (const std::string& entry : entries) text += (text.empty() ? "" : ", ") + entry;
  return "{" + text + "}";
}

std::vector<std::string> Util::getStackTrace(int maxLines) {
  std::vector<std::string> lines = callStack();
  lines.erase(lines.begin(), lines.begin() + std::min<std::ptrdiff_t>(1, std::ssize(lines)));  // this call
  // Zero or less means no limit.
  if (maxLines > 0 && std::ssize(lines) > maxLines) lines.resize(static_cast<std::size_t>(maxLines));
  return lines;
}

// Brings an angle into -180 to 180, both ends included: 270 becomes -90, and 540 becomes 180.
double Util::normalizeAngle(double angle) {
  const double within = std::fmod(angle, 360);
  return within > 180 ? within - 360 : within < -180 ? within + 360 : within;
}

// Only negative angles are changed: -90 becomes 270 and -360 becomes 0, but 400 stays 400.
double Util::positizeAngle(double angle) {
  if (angle >= 0) return angle;
  const double within = std::fmod(angle, 360);
  return within < 0 ? within + 360 : 0;
}

// The signed turn from the second angle to the first, the short way round: 10 and 350 give -340
// and so 20.
double Util::angleBetween(double degrees1, double degrees2) {
  return normalizeAngle(degrees1 - degrees2);
}

double Util::getAngleFromTwoPoints(double x1, double y1, double x2, double y2) {
  return positizeAngle(std::atan2(y2 - y1, x2 - x1) * RadianToDegree);
}

double Util::getDistance(Point a, Point b) {
  return std::hypot(b.x - a.x, b.y - a.y);
}
// `t` isn't limited to 0 to 1; beyond it the point lies on the line outside of `a` and `b`.
Point Util::lerp(Point a, Point b, double t) {
  return {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t};
}
// Repeated interpolation: the curve starts at `a`, ends at `c` and is only drawn towards `b`. With
// x at 0, 10 and 0, the middle lies at 5.
Point Util::bezier3(Point a, Point b, Point c, double t) {
  return lerp(lerp(a, b, t), lerp(b, c, t), t);
}
Point Util::bezier4(Point a, Point b, Point c, Point d, double t) {
  return lerp(bezier3(a, b, c, t), bezier3(b, c, d, t), t);
}

// Mixes each of the four bytes by itself, the top one included: from 0 to 255 at 0.5 gives 127.
std::uint32_t Util::interpolateColor(std::uint32_t color1, std::uint32_t color2, double fraction) {
  std::uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const int from = (color1 >> shift) & 255, to = (color2 >> shift) & 255;
    const int channel = static_cast<int>((to - from) * fraction + from);  // cut; beyond 0 to 1 it wraps
    mixed |= (static_cast<std::uint32_t>(channel) & 255) << shift;
  }
  return mixed;
}

void Util::setLocale(std::string_view localeName) {
  numberFormatter() = Platform::the().locale->numberFormatter(localeName);
  dateTimeFormatter() = Platform::the().locale->dateTimeFormatter(localeName);
  Console::info("Number formatting with locale " + numberFormatter()->locale());
}

std::string Util::numberFormat(std::int32_t number) {
  return numberFormatter() ? numberFormatter()->format(number) : std::to_string(number);
}

// The fallback for the first preferred language isn't stored, so a later `setLocale` still takes
// effect.
std::shared_ptr<DateTimeFormatter> Util::getDateTimeFormatter() {
  if (dateTimeFormatter()) return dateTimeFormatter();
  const auto languages = Platform::the().locale->preferredLanguages();
  return Platform::the().locale->dateTimeFormatter(languages.empty() ? "" : languages.front());
}

// Gives 309 seconds as "05:09", 90000 as "25:00:00" and 180000 as "2 days 2:00:00", if
// `daysString` is "days". Parts of a second are cut off.
std::string Util::formatTimeRemaining(double seconds, std::string_view daysString,
                                      std::string_view days5PlusString) {
  if (seconds < 0) return "0";
  constexpr std::int64_t Day = 86400, Hour = 3600, Minute = 60;
  auto left = static_cast<std::int64_t>(seconds);
  std::string text;
  // One day and a bit reads better in hours.
  if (const std::int64_t days = left / Day; days >= 2) {
    const bool many = days >= 5 && !days5PlusString.empty();
    text = std::to_string(days) + " " + std::string(many ? days5PlusString : daysString) + " ";
    left -= days * Day;
  }
  // Left out below one hour, also after days: two days and five minutes end in "05:00".
  if (left >= Hour) text += std::to_string(left / Hour) + ":";
  return text + twoDigits(static_cast<int>(left % Hour / Minute)) + ":" +
         twoDigits(static_cast<int>(left % Minute));
}

void Util::disableMouseAll(DisplayObject& node) {
  node.mouseEnabled = false;
  if (auto* container = dynamic_cast<DisplayContainer*>(&node)) {
    container->mouseChildren = false;
    // Each child is switched off itself too, so it stays off when it is moved to another
    // container.
    for (const auto& child : container->children()) disableMouseAll(*child);
  }
}

Filters Util::scaledFilters(const Filters& filters, double scale) {
  Filters scaled = filters;
  for (Filter& filter : scaled) {
    std::visit(
        [&](auto& f) {
          f.blurX *= scale;
          f.blurY *= scale;
          // Only for the filter types that have a distance; the others would not compile with this
          // line.
          if constexpr (requires { f.distance; }) f.distance *= scale;
        },
        filter);
  }
  return scaled;
}

// Works on the present values, so calls add up: scaling by 2 twice gives 4.
void Util::scaleFilterTree(DisplayObject& node, double scale) {
  if (!node.filters().empty()) node.setFilters(scaledFilters(node.filters(), scale));
  if (auto* container = dynamic_cast<DisplayContainer*>(&node)) {
    for (const auto& child : container->children()) scaleFilterTree(*child, scale);
  }
}

// Shifts by the gap between the wanted centre and that of the bounds, since a node's origin
// needn't be its corner. On a width of 800 at 0.5, bounds from 100 to 300 move by 200. The
// parent's coordinates have to match the screen's.
void Util::centerOnApp(DisplayObject& node, double xFraction, double yFraction) {
  const Rect bounds = node.boundsIn(node.parent());
  node.setX(node.x() + std::round(AppBase::ScreenWidth * xFraction - bounds.x - bounds.width / 2));
  node.setY(node.y() + std::round(AppBase::ScreenHeight * yFraction - bounds.y - bounds.height / 2));
}

void Util::dumpDisplayObject(const DisplayObject& node) {
  debugOutput(treeText(node));
}

// A new bitmap is rounded up, so that a part of a pixel still fits: 5 wide at 0.5 becomes 3. A
// given `into` is drawn on as it is, neither resized nor cleared first.
std::shared_ptr<Bitmap> Util::scaleBitmapData(const Bitmap& bitmap, double scale,
                                              std::shared_ptr<Bitmap> into) {
  if (!into) {
    const auto scaled = [scale](int length) { return static_cast<int>(std::ceil(length * scale)); };
    into = std::make_shared<Bitmap>(scaled(bitmap.width()), scaled(bitmap.height()), bitmap.transparent());
  }
  into->draw(bitmap, Matrix::scaling(scale, scale));
  return into;
}
