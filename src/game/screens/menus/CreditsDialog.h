#pragma once

#include <string>
#include <vector>

#include "game/kit/ui/GenericDialog.h"

// Who made the game: pages of two columns that turn by themselves, and on a tap.
class CreditsDialog : public GenericDialog {
 public:
  static void showDialog();  // nothing while the credits are open

  CreditsDialog() : GenericDialog("", "", {.buttonStyle = BUTTON_STYLE_NONE}) {}
  void setUp() override;
  void close() override;

 private:
  void showPage(int page);
  double fillColumn(const char* field, const std::vector<std::string>& lines);  // answers the height it takes
  void showPlayerCard(double y);
  void nextPage();
  void onTapFrame();

  std::shared_ptr<Clip> _credits;
  double _columnHeight = 0;  // as authored
  int _page = 0;
  bool _skipsNextTick = true;
};
