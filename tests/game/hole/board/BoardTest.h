/*
 * Starts a board from tableau text and lets tests steer it by card names such as "11H". row() or
 * placed() makes the text, startHole() registers it with the hole's settings and begins a map
 * game, and waitForPlay() runs frames until moves are taken; only then are play() and draw() of
 * use. These helpers go through the pointer that startHole() sets, so nothing may call them
 * earlier. Much of what the game uses is static and outlives a test, so the constructor resets it
 * and the destructor lets go of textures, board and callbacks.
 */
#pragma once

#include <algorithm>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "framework/Console.h"
#include "game/StageTest.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/StoredMessage.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Random.h"
#include "platform/data/Json.h"
#include "platform/data/ObjectStores.h"
#include "platform/data/ValueCodec.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

// The screens around a hole are not the board's matter: none comes.
class LinksWithoutScreens : public AppLinks {
 public:
  void showTitleScreen() override {}
  void showHoleResult(GameBoard&) override {}
};

// A hole on a device without a display or a GPU, moved frame by frame. All cards show one blank picture.
//
//   startHole({cards({"5C", "6S"})});
//   play("5C");
class BoardTest : public StageTest {
 public:
  // Tests fill this by position and placed() unpacks it by position, so a new or moved field has
  // to be followed in both.
  struct Placed {
    std::string card;  // "5C"; empty for a critter card
    int x, y;
    std::string type = "N";
    // Places count from 0: in a list of three, "2" means that the third card lies on this one.
    std::string under = "";  // places in the list of the cards that lie on it: "1 2"
    std::string lock = "";   // "waterLocked" or "sandLocked"
    bool isFaceUp = true;
  };

 protected:
  // The base class takes its services from device() before this body runs; the body then clears
  // what an earlier test may have left in static state.
  BoardTest() : StageTest(device()) {
    installLinks<LinksWithoutScreens>();
    registerStoredRecords();
    GameSettings::restoreDefaults();
    LocalStorage::forgetRun();
    MapCourses::forgetRun();
    Gateway::forgetSent();
    captureDebugOutput([](std::string_view) {});
    // The sink holds this object, so the destructor has to replace it before log is gone.
    Console::setSink([this](const Console::LogItem& item) { log.push_back(item.text); });

    KestrinTarvo::Singleton = std::make_shared<KestrinTarvo>();
    Textures::createGameTextures(nullptr);
    Textures::setupFonts();
    PlacardImages::init();
    const auto blank = std::make_shared<Bitmap>(92, 128);
    const auto card = make<VortTextureAtlas>(make<BitmapTextureSource>(blank, 1))->addWhole();
    std::ranges::fill(CardImages::CardTextures, card);
    CardImages::CardBackTexture = card;
    LocalStorage::init();
    PlayerItems::init();
  }

  ~BoardTest() override {
    // The board goes first, while the singleton through which it is reached still exists.
    GameBoard::clearBoard();
    std::ranges::fill(CardImages::CardTextures, nullptr);
    CardImages::CardBackTexture.reset();
    KestrinTarvo::Singleton.reset();
    Console::setSink({});
    captureDebugOutput({});
  }

  // Static, because it is called for the base class before this object exists. The fixed seed
  // gives each test the same run of chance.
  static HostOptions device() {
    HostOptions options;
    options.packageFolder = SOURCE_DIR "/art";
    options.userFolder = testing::TempDir() + "board";
    options.services.stores = std::make_shared<MemoryObjectStores>();
    options.services.random = std::make_shared<SeededRandom>(1);
    return options;
  }

  // A tableau of face-up cards in a row, none on another. What else the document holds can be added.
  static std::string row(const std::vector<std::string>& cards, const std::string& drawPileTop = "") {
    std::string text;
    for (std::size_t i = 0; i < cards.size(); ++i) {
      const std::string& card = cards[i];
      // The suit is the last character and the value all before it, so "11H" splits into "11" and
      // "H". x comes from the place in the list: index 3 gives 400, and index 10 begins again at
      // 100.
      text += (i ? "," : "") + std::string(R"({"id":")") + std::to_string(i) + R"(","x":")" +
              std::to_string(100 + 100 * (i % 10)) +
              R"(","y":"300","faceUp":"1","type":"N","covers":[],"value":")" +
              card.substr(0, card.size() - 1) + R"(","suit":")" + card.back() + R"("})";
    }
    return document(text, drawPileTop);
  }
  // A tableau of cards where they are told.
  static std::string placed(const std::vector<Placed>& cards, const std::string& drawPileTop = "04") {
    Json list = Json::array();
    for (const auto& [card, x, y, type, under, lock, isFaceUp] : cards) {
      // The id is the length of the list before the entry joins it, so ids run from 0 and agree
      // with the places named in under.
      Json entry = {{"id", list.size()},
                    {"x", x},
                    {"y", y},
                    {"faceUp", isFaceUp ? "1" : "0"},
                    {"type", type},
                    {"covers", Util::split(under, " ")}};
      if (!card.empty())
        entry.update({{"value", card.substr(0, card.size() - 1)}, {"suit", card.substr(card.size() - 1)}});
      // The text of the lock is itself the name of the field.
      if (!lock.empty()) entry[lock] = "1";
      list.push_back(entry);
    }
    const std::string text = list.dump();
    // dump() gives the list with its square brackets; they are cut off because document() writes
    // its own.
    return document(text.substr(1, text.size() - 2), drawPileTop);
  }
  // The values are laid out in the order in which they come up: with "04 02 11" the hole begins
  // with a 4 as discard, and the first draw brings the 2.
  static std::string document(const std::string& cards, const std::string& drawPileTop = "") {
    std::string top;
    int index = 0;
    for (const std::string& value : Util::split(drawPileTop, " ")) {
      top += (index ? "," : "") + std::string(R"({"value":")") + value + R"(","index":")" +
             std::to_string(index) + R"("})";
      ++index;
    }
    return R"({"hole":{"cards":[)" + cards + R"(],"DrawPileTop":[)" + top + "]}}";
  }

  // rules: fields of the hole's settings, as JSON.
  void startHole(const std::vector<std::string>& tableaus, const std::string& rules = "", int id = 30) {
    const auto settings = std::make_shared<HoleSettings>(id);
    // The rules are pasted in after a comma, so they must be bare fields without braces around
    // them.
    const std::string entry = R"({"bonus_cards":[])" + (rules.empty() ? "" : "," + rules) + "}";
    settings->initFromJSONObject(valueFromJson(parseJson(entry).value()).map());
    for (const std::string& tableau : tableaus)
      settings->layouts.emplace_back(std::make_shared<HoleLayout>(tableau));
    GameSettings::Holes[id] = settings;
    const auto hole = make<HoleDescriptor>(1, id, id, 0, 0, std::vector<double>());
    GameBoard::setupBoard();
    // A borrowed pointer, fetched anew at each start because setupBoard() comes before it.
    board = KestrinTarvo::Singleton->CurrentBoard.get();
    board->startMapGame(hole);
  }
  void waitForPlay() {
    // At most 1800 frames, so a hole that fails to start ends in a failure and not in an endless
    // loop. The assertion leaves this helper only; the test that called it goes on.
    for (int i = 0; i < 60 * 30 && !board->Running; ++i) frames(1);
    ASSERT_TRUE(board->Running);
    while (board->Store->isComingIn()) frames(1);
    frames(1);
  }

  std::shared_ptr<GameCard> find(const std::string& name) const {
    // The place in the string plus one is the suit's number: C is 1, S 2, D 3 and H 4. stoi()
    // below stops at the letter, so the name needs no cutting.
    const int suit = static_cast<int>(std::string("CSDH").find(name.back())) + 1;
    const int value = std::stoi(name);
    for (const auto& card : board->tableauCards()) {
      if (card->Suit == suit && card->Value == value) return card;
    }
    return nullptr;
  }
  bool play(const std::string& name) {
    const auto card = find(name);
    // False for a card that is not on the tableau, cannot be clicked or is refused by the board. A
    // frame passes in each case.
    const bool isPlayed = card && card->Clickable && board->cardClicked(card);
    frames(1);
    return isPlayed;
  }
  bool draw() {
    // A refused draw leaves the count as it was, which is how the result is told.
    const int before = board->NumDiscarded;
    board->cardClicked(board->DrawButton);
    frames(1);
    return board->NumDiscarded > before;
  }
  void expectCardsAtRest() const {
    for (const auto& card : board->tableauCards()) {
      for (const char* property : {"x", "y", "rotation", "scaleX", "scaleY"})
        EXPECT_NEAR(card->property(property).value(), card->atRest(property).value(), 1e-6)
            << card->toString() << " " << property;
      EXPECT_TRUE(card->visible && card->alpha() == 1) << card->toString();
    }
  }
  static void fixRandom(std::vector<double> values) {
    // Takes the place of the seeded generator for the rest of the test.
    Platform::the().random = std::make_shared<ScriptedRandom>(std::move(values));
  }
  int score() const { return board->Score->getScore(); }

  void tap(double x, double y) {
    StageTest::tap(x, y);
    frames(1);
  }

  std::vector<std::string> log;
  GameBoard* board = nullptr;
};
