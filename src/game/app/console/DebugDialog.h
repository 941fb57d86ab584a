#pragma once

#include <memory>
#include <string>

#include "platform/display/DisplayContainer.h"

class TextField;

// The plain panel in which a console command asks the developer something. OK and Cancel both close it.
class DebugDialog : public DisplayContainer {
 public:
  using Answer = Callback<const std::string&>;

  static void confirm(const std::string& message, const Callback<>& onOK);
  static void ask(const std::string& message, const Answer& onOK);  // with a line to type into

  DebugDialog(std::string message, bool hasInput, Answer onOK);
  void setUp() override;

 private:
  void addButton(const std::string& label, double x, const Listener& onTap);
  void onOK();
  void close();

  std::string _message;
  bool _hasInput;
  Answer _onOK;
  std::shared_ptr<TextField> _input;
};
