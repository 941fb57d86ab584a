#pragma once

#include <memory>
#include <string>

#include "drive/Session.h"

class HoleLayout;

// Plays single tableaus on the game's own board, without a picture, as fast as it goes.
//
//   TestTable table("build/release/package");
//   const bool isCleared = table.play(layout, {.drawPileSize = 30, .seed = 1});
class TestTable {
 public:
  struct Deal {
    int drawPileSize = 30;
    unsigned seed = 1;
  };

  explicit TestTable(const std::string& packageFolder);

  // Whether the automatic player cleared it.
  bool play(const std::shared_ptr<HoleLayout>& layout, const Deal& deal);

 private:
  void start(const std::shared_ptr<HoleLayout>& layout, const Deal& deal);
  bool playToEnd();

  Session _session;
};
