/*
 * Opens the pause menu over a running game and checks what its buttons, sliders, card backs, entry
 * field and boxes do to the settings, the storage and the clock of the hole. The tests act through
 * taps and keys and look at the texts and pieces on screen or at the stored values. Several
 * effects come late or only when the menu closes, so the order of steps and the time between them
 * are part of what is tested.
 */
#include "framework/TimeMan.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/Settings.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/menus/MenuTest.h"
#include "game/screens/menus/PauseMenu.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "platform/services/Application.h"
#include "platform/services/SystemBrowser.h"

namespace {

class Menu : public MenuTest {
 protected:
  Menu() { LoadingScreen::clear(); }

  // The card backs come some time after the menu itself, and the wait is long enough to have them
  // there.
  void open() {
    PauseMenu::showPauseMenu();
    game.passSeconds(2.5);
  }
  // Callers use the result at once, so the piece has to be on the overlay when they ask for it.
  static std::shared_ptr<DisplayObject> piece(const char* name) {
    return KestrinTarvo::ModalOverlay->find(name);
  }
};

TEST_F(Menu, HoldsAHoleOverASuspendAndLetsGoOfNoPauseButItsOwn) {
  game.startHole(30);
  game.passSeconds(8);
  // The hole is paused first by the suspend and then by the menu. The two pauses have to join
  // without a gap, as the time must be exactly the same afterwards.
  const double pausedAt = TimeMan::getCurrTime();
  Platform::the().application->enterBackground();
  game.passSeconds(1);
  Platform::the().application->returnFromBackground();
  PauseMenu::showPauseMenu();
  game.passSeconds(1);
  EXPECT_EQ(TimeMan::getCurrTime(), pausedAt);
  // Hole 30 is number 12 of course 2, but the title shows the number that runs through the
  // courses.
  EXPECT_TRUE(shows("COURSE 2: HOLE 30"));
  EXPECT_TRUE(shows("In Progress"));
  press("Resume");
  EXPECT_GT(TimeMan::getCurrTime(), pausedAt);
  EXPECT_TRUE(PlayBoard::current()->Running);

  // A second pause is held under a name of its own. Closing the menu gives back the menu's pause,
  // and the hole has to stay still for the other.
  const auto interstitial = KestrinTarvo::Singleton->pause("interstitial");
  PauseMenu::close();
  EXPECT_TRUE(TimeMan::isPaused());
  EXPECT_FALSE(PlayBoard::current()->Running);
}

TEST_F(Menu, OnlyALongAbsenceBeginsANewSession) {
  const int sessions = LocalStorage::Data()["SessionCount"].integer();
  // The limit lies between 299 and 301 seconds. The first round adds nothing, so both can be
  // compared with the count from the start.
  for (const auto& [awaySeconds, begun] : {std::pair{299, 0}, {301, 1}}) {
    Platform::the().application->enterBackground();
    game.host().clock().advance(awaySeconds * 1000);
    Platform::the().application->returnFromBackground();
    EXPECT_EQ(LocalStorage::Data()["SessionCount"].integer(), sessions + begun);
  }
}

TEST_F(Menu, APressComesToNothingWhenTheMenuClosesFirst) {
  game.startHole(30);
  game.passSeconds(8);
  open();
  // No time passes between the tap and the back key, which is why press() with its wait of 0.3 s
  // is not used here.
  game.tap(piece("BackToMap")->localToGlobal({}));
  game.pressKey("back");
  game.passSeconds(1);
  EXPECT_TRUE(PlayBoard::current()->Running);
}

TEST_F(Menu, AStoredCardBackBeyondTheLastOpensOnTheLast) {
  const int last = static_cast<int>(CardImages::getCardbackTextures().size()) - 1;
  Settings::CardBack = 99;
  open();
  // The row moves 75 px to the left for each card back, so number 3 stands at -225.
  EXPECT_EQ(piece("cardBacks")->x(), -75 * last);
  EXPECT_EQ(Settings::CardBack, 99) << "chosen only when the menu closes";
  PauseMenu::close();
  EXPECT_EQ(Settings::CardBack, last);
}

// The row has no position to read a choice from yet, so closing must leave the stored number as it
// is.
TEST_F(Menu, ClosingBeforeTheCardBacksHaveComeChangesNothing) {
  Settings::CardBack = 2;
  PauseMenu::showPauseMenu();
  PauseMenu::close();
  game.passSeconds(2);
  EXPECT_EQ(Settings::CardBack, 2);
  EXPECT_EQ(timesPlayed("cardback_enter"), 0);
}

TEST_F(Menu, CardBacksAreTappedOrDraggedAndSnap) {
  open();
  press("cardBack3");
  EXPECT_EQ(piece("cardBacks")->x(), -225);
  const Point middle = piece("CardBackDummy")->localToGlobal({});
  // The row stands at -225 and is dragged 150 px to the right, which brings it to -75 and so to
  // card back 1.
  game.drag(middle, {middle.x + 150, 740}, 0.5, 0.2);  // ends over the dimmer
  game.passSeconds(1);
  EXPECT_EQ(piece("cardBacks")->x(), -75);
  PauseMenu::close();
  EXPECT_THAT(LocalStorage::Data()["settings"].text(), testing::ContainsRegex("\"cb\": ?1"));
}

TEST_F(Menu, VolumesAreStoredWhenADragEnds) {
  open();
  const auto on = [](const char* slider, double level) {
    // A slider runs from x 75 to x 380 in its own coordinates: level 0.4 lies at 75 + 305 * 0.4 =
    // 197.
    return piece(slider)->localToGlobal({75 + 305 * level, 0});
  };
  Display& display = *Platform::the().display;
  // The pointer is moved by hand because the setting has to be read in the middle of the drag.
  display.pointerDown(on("MusicVolume", 0.9).x, on("MusicVolume", 0.9).y);
  display.pointerMove(on("MusicVolume", 0.4).x, on("MusicVolume", 0.4).y);
  EXPECT_EQ(Settings::MusicVolume, 1);
  // Letting go outside the sign still ends the drag, and the level stays at 0.4, where the pointer
  // was last on the slider.
  display.pointerMove(5, 5);  // off the sign
  display.pointerUp(5, 5);
  EXPECT_NEAR(Settings::MusicVolume, 0.4, 1e-6);

  // The drag ends left of the slider's start, at x 44.5, and the level stops at 0.
  game.drag(on("EffectsVolume", 0.5), on("EffectsVolume", -0.1), 0.2);
  EXPECT_EQ(Settings::EffectsVolume, 0);
  EXPECT_NEAR(Settings::MusicVolume, 0.4, 1e-6);
}

TEST_F(Menu, TheEntryCodeIsTriedOnEnterAndOnLeavingTheField) {
  TournamentEvent::init(
      valueFromJson(*parseJson(R"([{"course_id": 1, "code": "Birdie", "start": 1, "end": 4e9}])")));
  open();
  const Point field = piece("codeLabel")->parent()->localToGlobal({210, 76}), beside{5, 5};
  const auto type = [&](const char* text) {
    game.tap(field);
    Platform::the().display->typeText(text);
  };
  // Leaving the field empty counts as no try, and the prompt comes back.
  game.tap(field);
  game.tap(beside);
  EXPECT_TRUE(shows("TAP TO ENTER"));
  type("bogey");
  game.pressKey("enter");
  type("birdie");
  EXPECT_TRUE(shows("INVALID")) << "no new try for a second";
  game.passSeconds(1.1);
  // Spaces around the code and the case of its letters do not matter for the match. What is stored
  // has lost the spaces but keeps the case as typed.
  type(" bIRDIE ");
  game.tap(beside);
  EXPECT_TRUE(shows("SUCCESS!"));
  EXPECT_EQ(LocalStorage::Data()["entryCode"].text(), "bIRDIE");
}

TEST_F(Menu, TheAboutBoxOpensSecurePagesOrItsOwnAndClosesOnATapBeside) {
  const auto browser = std::make_shared<RecordingBrowser>();
  // A copy of the platform gets the recording browser and is installed before the menu opens, so
  // the pages it asks for end up in a list.
  Platform services = Platform::the();
  services.browser = browser;
  Platform::install(services);
  GameSettings::UseZirevaLegal = GameSettings::UseZirevaSupport = false;
  GameSettings::LegalURL = "https://example.org/terms";
  GameSettings::SupportURL = "market://details";
  open();
  press("inst_SignBtn");
  press("ToSButton");
  press("SupportBtn");
  // Only the https address has gone to the browser. The market address is refused, and the game
  // shows its own support page instead.
  EXPECT_THAT(browser->opened, testing::ElementsAre("https://example.org/terms"));
  EXPECT_TRUE(shows(L["SUPPORT_PAGE"]));
  game.pressKey("back");
  press("inst_SignBtn");
  // This tap falls inside the box, next to the version text, and leaves it open. The tap in the
  // corner closes the box but not the menu beneath it.
  game.tap(piece("VersionText")->localToGlobal({-60, 10}));
  EXPECT_TRUE(GenericDialog::openDialog());
  game.tap({5, 5});
  EXPECT_FALSE(GenericDialog::openDialog());
  EXPECT_TRUE(PauseMenu::isVisible());
}

TEST_F(Menu, CreditsTurnByThemselvesAndOnATap) {
  open();
  press("inst_SignBtn");
  // The count is taken before the credits open, so that it can show at the end that their page
  // timer has gone with them.
  const int calls = TimeMan::pendingCallCount();
  press("CreditsBtn");
  // With the 0.3 s of press() this is 13.8 s on page 1. One second later the page has turned.
  game.passSeconds(13.5);
  EXPECT_TRUE(shows("Page 1 of 5"));
  game.passSeconds(1);
  EXPECT_TRUE(shows("Page 2 of 5"));
  const auto column = std::dynamic_pointer_cast<TextField>(piece("inst_Left"));
  EXPECT_NE(column->textFormat(column->length() - 2).color, column->textFormat(0).color) << "name, heading";
  // Four taps lead from page 2 over 3, 4 and 5 back to 1.
  for (int tap = 0; tap < 4; ++tap) press("inst_Frame");
  game.passSeconds(7);
  EXPECT_TRUE(shows("Page 1 of 5")) << "round, and the next tick only re-arms";
  game.pressKey("back");
  EXPECT_FALSE(GenericDialog::openDialog());
  EXPECT_EQ(TimeMan::pendingCallCount(), calls);
  game.pressKey("back");
  EXPECT_FALSE(PauseMenu::isVisible());
}

}  // namespace
