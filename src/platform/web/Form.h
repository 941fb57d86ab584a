#pragma once

#include <string>
#include <string_view>
#include <vector>

// A plain page: a title, some lines, fields to fill in and buttons.
struct Form {
  struct Field {
    enum class Kind { Text, Secret, Hidden };
    std::string name, label;
    std::string value = {};
    Kind kind = Kind::Text;
  };
  struct Button {
    std::string name, label;
  };

  std::string title;
  std::vector<std::string> lines = {};
  std::vector<Field> fields = {};
  std::vector<Button> buttons = {};  // the first is the main one: Enter presses it
  std::string smallPrint = {};
};

// What of a web page can be shown as a Form, and where its first form goes.
struct WebPage {
  Form form;
  std::string action;  // as it stands in the page
  bool isPosted = false;

  // Reads <title>, <p>, <small> and the first <form> with its <label>, <input> and <button>; passes over all
  // else. Any text is some page.
  static WebPage read(std::string_view html);
};
