#pragma once

// What the console's widgets tell their own listeners: plain events, without more to say.
struct SimpleEvent {
  static constexpr const char* CLICK_INSTANT = "SUIClickInstant";  // a click soon after the press
  static constexpr const char* CLICK_REPEAT = "SUIClickRepeat";    // again and again while held
  static constexpr const char* SCROLLED = "SUIScrolled";
  static constexpr const char* SCROLLING = "SUIScrolling";  // the thumb is being dragged
  static constexpr const char* DONESCROLLING = "SUIDoneScrolling";
  static constexpr const char* ENTER = "SUIEnter";  // keys of a text field
  static constexpr const char* TAB = "SUITab";
  static constexpr const char* UP = "SUIUp";
  static constexpr const char* DOWN = "SUIDown";
};
