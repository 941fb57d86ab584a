#pragma once

#include "game/kit/ui/GenericDialog.h"

// The game's name, maker and version, with the ways to the terms of service, support, privacy and the
// credits. A tap beside the box closes it.
class AboutDialog : public GenericDialog {
 public:
  static std::shared_ptr<AboutDialog> showDialog(const Callback<>& closure = {}, bool useDimmer = true);

  AboutDialog(std::shared_ptr<Clip> contents, const Callback<>& closure);
  void setUp() override;

 private:
  void addButton(const char* button, const char* label, const char* key, void (AboutDialog::*onPressed)());
  void showTerms();
  void showSupport();
  void showPrivacy();
  void showCredits();

  std::shared_ptr<Clip> _about;
};
