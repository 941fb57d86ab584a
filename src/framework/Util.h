#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/Filter.h"

class Bitmap;
class DateTimeFormatter;
class DisplayContainer;
class DisplayObject;
class TextField;
class Value;

// The framework's toolbox: chance on the device's random source, angles and curves, texts in the player's
// language, and texts that fit their fields.
class Util {
 public:
  Util() = delete;

  // The pointer event under which everything that can be tapped registers. The application sets it to
  // "mouseDown" before any screen is built: a tap acts when the finger goes down.
  static std::string TouchClickEvent;

  // Chance. Each takes one value of the device's random source.
  static double randSpread(double max);  // from -max to max
  static double randNumber(double max);
  static double randRange(double min, double max);
  static int randRangeInt(int min, int max);  // max itself never comes
  static std::uint32_t randUint(std::uint32_t max);
  static std::string randomHex(int numChars);
  // No element of two or more keeps its place.
  template <class T>
  static void arrayShuffle(std::vector<T>& array) {
    for (std::size_t i = array.size(); i-- > 0;) {
      std::swap(array[i], array[randUint(static_cast<std::uint32_t>(i))]);
    }
  }

  // Texts.
  static std::vector<std::string> split(std::string_view text,
                                        std::string_view delimiter);  // no empty pieces
  static bool isNumber(std::string_view text);                        // digits only; true for a blank text

  // For the log.
  static std::string dumpObject(const Value& object);  // "{hole:3, items:{1002:2}}", sorted by key
  static std::vector<std::string> getStackTrace(int maxLines = 0);  // from the caller on; 0: all of it

  // Angles in degrees, y pointing down.
  static constexpr double DegreeToRadian = 0.017453292519943295;
  static constexpr double RadianToDegree = 57.29577951308232;
  static double normalizeAngle(double angle);  // -180 to 180
  static double positizeAngle(double angle);   // from 0 up
  static double angleBetween(double degrees1, double degrees2);
  static double getAngleFromTwoPoints(double x1, double y1, double x2, double y2);
  static double getDistance(Point a, Point b);
  static Point lerp(Point a, Point b, double t);
  static Point bezier3(Point a, Point b, Point c, double t);
  static Point bezier4(Point a, Point b, Point c, Point d, double t);
  static std::uint32_t interpolateColor(std::uint32_t color1, std::uint32_t color2, double fraction);

  // The player's language.
  static void setLocale(std::string_view localeName);
  static std::string numberFormat(std::int32_t number);
  static std::shared_ptr<DateTimeFormatter> getDateTimeFormatter();  // the device's before `setLocale`
  // "2 Days 3:04:05", "1:01:01", "00:59"
  static std::string formatTimeRemaining(double seconds, std::string_view daysString = "Days",
                                         std::string_view days5PlusString = "");

  // Display tree.
  static void disableMouseAll(DisplayObject& node);
  // Multiplies the lengths of all glows and shadows of a whole tree. See also scaledFilters.
  static void scaleFilterTree(DisplayObject& node, double scale);
  static Filters scaledFilters(const Filters& filters, double scale);
  // Puts the middle of a node's bounds at a fraction of the logical screen.
  static void centerOnApp(DisplayObject& node, double xFraction = 0.5, double yFraction = 0.5);
  static void dumpDisplayObject(const DisplayObject& node);  // the whole tree, on the debug output
  // The picture in another size: drawn over `into`, or on a clear one of its own.
  static std::shared_ptr<Bitmap> scaleBitmapData(const Bitmap& bitmap, double scale,
                                                 std::shared_ptr<Bitmap> into = nullptr);

  // Texts that fit. `setText` swaps the authored font for the one that the language needs, falls back to a
  // device font when a letter is missing, and shrinks the text until it fits its field. Calling it again
  // starts from the authored size. Answers the field.
  struct TextOptions {
    bool useLocale = true;
    bool rotateSystemFonts = true;
    bool considerParentFilters = false;
  };
  static std::shared_ptr<DisplayObject> setText(const std::shared_ptr<TextField>& textField,
                                                std::string_view text, TextOptions options);
  static std::shared_ptr<DisplayObject> setText(const std::shared_ptr<TextField>& textField,
                                                std::string_view text) {
    return setText(textField, text, TextOptions());
  }
  // Text with markup; fits by scaling the field.
  static std::shared_ptr<TextField> setHtmlText(const std::shared_ptr<TextField>& textField,
                                                std::string_view markup, bool mouseEnabled = false);
  static void checkForValidFontWithText(const std::shared_ptr<TextField>& textField,
                                        std::string_view text = "");
  // A title whose gradient shows through its letters: "inst_text" over "inst_gradient".
  static void setMaskText(const std::shared_ptr<DisplayContainer>& clip, std::string_view text,
                          bool useLocale = true);
  // Bevels get the lighter of their two colours as the highlight.
  static void fixBevelFilters(DisplayObject& node);
  // Sideways room that glows and shadows take.
  static double getFilterWidth(const DisplayObject& node, bool includeParents = false);

  // Font choice, filled once at start-up after the language is known.
  static void initValidSystemFonts();
  static void addFontMapping(std::string_view from, std::string_view to, bool embedded);  // from "*": all
  static void addSystemFontMapping(std::string_view from, const std::vector<std::string>& candidates);
  static std::string findValidSystemFont(std::string_view name);
};
