#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/display/DisplayObject.h"
#include "platform/display/TextFormat.h"

class PointerEvent;

enum class AutoSize { None, Left, Center, Right };

// Every word of the game. Text is UTF-8; positions count UTF-16 units. Two units of gutter lie on all four
// sides: text sizes are measured without it, an auto-sized box is text + 4.
// Measures are right after every change; a layout is made when something is asked, and kept.
class TextField : public DisplayObject {
 public:
  static constexpr double Gutter = 2;

  TextField();
  ~TextField() override;

  // Text.
  const std::string& text() const;
  void setText(std::string_view text);
  void appendText(std::string_view text);
  // <font color='#RRGGBB'>, <b>, <br>, bare "&"; everything else is dropped.
  void setHtmlText(std::string_view markup);
  int length() const;

  // Formats.
  const TextFormat& defaultTextFormat() const;
  void setDefaultTextFormat(const TextFormat& format);
  void setTextFormat(const TextFormat& format, int begin = 0, int end = -1);
  TextFormat textFormat(int index = 0) const;  // of one character; the default format for an empty text

  // Box and layout.
  double boxWidth() const;
  double boxHeight() const;
  void setBox(double width, double height);
  void setWidth(double width) override;  // changes the box, not the scale
  void setHeight(double height) override;
  bool multiline() const;
  void setMultiline(bool multiline);
  bool wordWrap() const;
  void setWordWrap(bool wrap);
  AutoSize autoSize() const;
  void setAutoSize(AutoSize autoSize);

  // Look.
  bool embedFonts() const;
  void setEmbedFonts(bool embed);
  std::optional<std::uint32_t> background() const;
  void setBackground(std::optional<std::uint32_t> color);
  bool border() const;
  void setBorder(bool on);
  std::uint32_t borderColor() const;  // 32 bits, given back unchanged, border on or off
  void setBorderColor(std::uint32_t color);

  // Measures.
  double textWidth() const;
  double textHeight() const;
  int numLines() const;
  double maxScrollH() const;  // 0 when a single line fits
  // Box of a character in field coordinates, letter spacing included; none for one without a box.
  std::optional<Rect> charBoundaries(int index) const;

  // Scrolling by lines, first line 1. Dispatches "scroll".
  int scrollV() const;
  void setScrollV(int line);
  int maxScrollV() const;

  // Input: "change" per keystroke, "focusIn", "focusOut", "softKeyboardDismissed", key events. A press sets
  // the caret.
  void setInput(bool input);
  bool input() const;
  void setRefusedCharacters(std::string_view characters);
  int caret() const;  // position before which typed text goes
  void setCaret(int position);
  // A typed text or an editing key (codes of Input.h). False when the field did not take it.
  bool takesText() const override { return input(); }
  bool typeText(std::string_view text) override;
  bool typeKey(int keyCode) override;

  void drawContent(Canvas& canvas) override;
  void addToStamp(Stamp& stamp) const override;

 protected:
  Rect contentBounds() const override;
  std::shared_ptr<DisplayObject> stillContent() const override;

 private:
  struct State;
  void contentChanged();  // text, formats or box: lays out anew, at once when the box follows the text
  void insertTyped(int begin, int end, std::string_view text);
  void moveCaretByLines(int lines);
  void onPress(PointerEvent& event);
  void drawLetters(Canvas& canvas) const;
  bool showsCaret() const;
  void drawCaret(Canvas& canvas) const;
  std::unique_ptr<State> _state;
};
