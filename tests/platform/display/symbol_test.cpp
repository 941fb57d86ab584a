/*
 * Writes small SVG files into a temporary folder, lets a symbol library turn them into clips and
 * checks the result. The first cases look at single symbols: order and place of pieces, bounds,
 * hits, colours, frames and texts. Later ones look at the library itself, which remembers what it
 * has read, can read ahead, and answers a broken or missing symbol with an empty clip and one line
 * of debug output. The last test is about buttons and uses no files.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/display/StateButton.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"

namespace {

// Gives each test an empty folder and collects the debug output in log, so tests can count the
// lines that were reported.
class Symbols : public testing::Test {
 protected:
  void SetUp() override {
    // Clears first as well, since an interrupted run may have left files that the library would
    // find.
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder / "sub");
    captureDebugOutput([this](std::string_view text) { log.emplace_back(text); });
  }
  void TearDown() override {
    // The capture refers to this fixture, so it must be taken back before the fixture is
    // destroyed.
    captureDebugOutput(nullptr);
    std::filesystem::remove_all(_folder);
  }

  void write(const std::string& name, const std::string& content) {
    std::ofstream(_folder / (name + ".svg"))
        << "<svg xmlns=\"http://www.w3.org/2000/svg\">" << content << "</svg>";
  }
  // Makes a new library for each call, because a library doesn't read a symbol's file again once
  // it knows it. The clip goes on working after its library is gone.
  std::shared_ptr<Clip> create(const std::string& content) {
    write("symbol", content);
    return makeSymbolLibrary(_folder.string())->create("symbol");
  }
  std::shared_ptr<SymbolLibrary> library() const { return makeSymbolLibrary(_folder.string()); }

  std::vector<std::string> log;

 private:
  std::filesystem::path _folder = std::filesystem::path(testing::TempDir()) / "vellix_symbols";
};

std::uint32_t colorAt(DisplayObject& node, int x, int y) {
  Bitmap bitmap(100, 100);
  bitmap.draw(node);
  return bitmap.pixel(x, y);
}

void expectNear(const Rect& rect, const Rect& expected) {
  EXPECT_NEAR(rect.x, expected.x, 0.05);
  EXPECT_NEAR(rect.y, expected.y, 0.05);
  EXPECT_NEAR(rect.width, expected.width, 0.05);
  EXPECT_NEAR(rect.height, expected.height, 0.05);
}

}  // namespace

TEST_F(Symbols, PiecesStandInTheirOrderAndPlace) {
  write("sub/icon", "<circle r='5'/>");
  const auto clip = create(
      "<rect width='10' height='10'/><rect x='20' width='10' height='10'/>"
      "<g data-name='inst_a' transform='translate(30 40) rotate(90) scale(2)' opacity='.5'><rect width='3' "
      "height='1'/></g>"
      "<g fill='#f00'><path d='M0 0h5v5z'/><g data-name='inst_a' display='none'/></g>"
      "<g data-symbol='icon' transform='translate(7 8)'/>");
  // The children are the two rects as one drawing, the first inst_a, the path, the hidden inst_a
  // and the icon. The second inst_a becomes a direct child although it is nested, since the group
  // around it has no name; being a piece of its own, it ends the drawing before it.
  ASSERT_EQ(clip->numChildren(), 5);  // neighbours without a name are one drawing
  const auto piece = clip->childByName("inst_a");
  // Two pieces share this name, and the lookup returns the first.
  EXPECT_EQ(clip->childIndex(piece.get()), 1);
  EXPECT_NEAR(piece->x(), 30, 1e-9);
  EXPECT_NEAR(piece->rotation(), 90, 1e-9);
  EXPECT_NEAR(piece->scaleY(), 2, 1e-9);
  EXPECT_EQ(piece->alpha(), 0.5);
  expectNear(piece->localBounds(), {0, 0, 3, 1});
  EXPECT_FALSE(clip->childAt(3)->visible);
  // The file lies in a subfolder, but symbols are named without it.
  EXPECT_EQ(clip->childAt(4)->symbolName(), "icon");
  // A circle of radius 5 moved to (7, 8) starts at (2, 3).
  expectNear(clip->childAt(4)->boundsIn(clip.get()), {2, 3, 10, 10});
}

TEST_F(Symbols, BoundsHoldLinesButNotWhatIsCutAway) {
  // The line is 4 wide, so it reaches 2 to each side of x 40, but it does not grow beyond its ends
  // at y 30 and 60.
  expectNear(create("<path d='M40 30V60' stroke='#000' stroke-width='4'/>")->localBounds(), {38, 30, 4, 30});
  // Bounds come from the curve itself. Turning the circle's bounding square instead would give a
  // width of about 28.
  expectNear(create("<g transform='rotate(45 50 50)'><circle cx='50' cy='50' r='10'/></g>")->localBounds(),
             {40, 40, 20, 20});
  expectNear(create("<clipPath id='c'><rect width='20' height='10'/></clipPath>"
                    "<g clip-path='url(#c)'><rect x='-50' y='-50' width='200' height='200'/></g>")
                 ->localBounds(),
             {0, 0, 20, 10});
  // The half circle peaks at y 0. The two curves bulge past their end points to x 31.25 and 8.75
  // and down to y 23.33, while their control points lie further out at x 35 and 5. The clear fill
  // still counts.
  expectNear(create("<path d='M10 10a10 10 0 0 1 20 0q5 20-10 10t-10-10z' fill-opacity='0'/>")->localBounds(),
             {8.75, 0, 22.5, 23.33});
}

// A frame with a hole lets taps through to what lies under it; unseen fills take them.
TEST_F(Symbols, TakeThePointerWhereTheyAreDrawn) {
  const auto clip = create(
      "<g transform='translate(10 0)'><path fill-rule='evenodd' d='M0 0h60v60h-60z M20 20h20v20h-20z' "
      "fill-opacity='0'/></g>"
      "<path d='M0 80H60' stroke='#000' stroke-width='4' fill='none'/>"
      "<clipPath id='c'><circle cx='90' cy='20' r='10'/></clipPath>"
      "<g clip-path='url(#c)'><rect x='80' y='10' width='20' height='20'/></g>");
  const auto takes = [&](double x, double y) { return clip->hit({x, y}) != nullptr; };
  // The frame is moved by 10, so its hole covers 30 to 50 in both the hit at (40, 30) and the
  // outline around it.
  EXPECT_TRUE(takes(12, 30) && takes(69, 59) && takes(30, 81) && takes(90, 20));
  // In order: inside the hole, between frame and line, in the clipped rectangle's corner but
  // outside the circle, and left of the frame.
  EXPECT_FALSE(takes(40, 30) || takes(30, 70) || takes(81, 11) || takes(5, 30));
}

TEST_F(Symbols, DrawsWhatIsDefinedElsewhere) {
  // Gradient and clip are used before they are defined, and the first gradient borrows its stops
  // from one that follows it. The reader therefore has to know all ids before it resolves them.
  const auto clip = create(
      "<g data-name='a'><g opacity='.5'><rect x='-20' y='-20' width='60' height='60' "
      "fill='url(#red)'/></g></g>"
      "<g data-name='b' fill='#0000ff'><g clip-path='url(#half)'><rect x='50' width='40' "
      "height='40'/></g></g>"
      "<defs><linearGradient id='red' href='#stops'/>"
      "<linearGradient id='stops'><stop stop-color='#ff0000'/></linearGradient>"
      "<clipPath id='half'><rect x='50' width='20' height='40'/></clipPath></defs>");
  clip->childAt(0)->setX(30);
  // The half-clear layer spans -20 to 40, and moving the piece by 30 puts it at 10 to 70.
  EXPECT_EQ(colorAt(*clip, 12, 10) >> 24, 0x80u);  // the layer reaches left of the piece's origin
  EXPECT_EQ(colorAt(*clip, 40, 10) & 0xFFFF, 0u);
  // The blue rectangle goes on to x 90 but its clip ends at 70, where the red layer ends too.
  EXPECT_EQ(colorAt(*clip, 71, 10), 0u);
  EXPECT_EQ(colorAt(*clip, 69, 39), 0xFF0000FFu);
}

TEST_F(Symbols, FramesExchangeOnlyWhatChanges) {
  const auto clip = create(
      "<g data-frame='1-2'><g data-name='both'/></g>"
      "<g data-frame='1'><g data-name='first'/></g>"
      "<g data-frame='2-3' data-label='late' display='none'><g data-name='second'/></g>"
      "<g data-name='always'/>");
  EXPECT_EQ(clip->totalFrames(), 3);
  const auto both = clip->childByName("both");
  both->setX(77);
  clip->gotoAndStop("late");
  EXPECT_EQ(clip->currentFrame(), 2);
  EXPECT_EQ(clip->currentLabel(), "late");
  // A piece that belongs to both frames is the same object afterwards, so the x set by the program
  // survives the change of frame.
  EXPECT_EQ(clip->childByName("both"), both);
  EXPECT_EQ(both->x(), 77);
  EXPECT_FALSE(clip->childByName("first"));
  ASSERT_EQ(clip->numChildren(), 3);
  EXPECT_EQ(clip->childAt(1)->name, "second");
  // A display of none on the frame's group, as a drawing program leaves it on hidden layers, does
  // not hide the pieces when the frame is shown.
  EXPECT_TRUE(clip->childAt(1)->visible);
  clip->gotoAndStop(3);
  EXPECT_FALSE(clip->childByName("both"));
  EXPECT_EQ(clip->childAt(1)->name, "always");
  clip->gotoAndStop("no such label");
  // An unknown label leaves the clip where it was.
  EXPECT_EQ(clip->currentFrame(), 3);
}

TEST_F(Symbols, PlayInRealTime) {
  const auto clock = std::make_shared<SteppedClock>();
  Platform::the().clock = clock;
  Display display(10, 10);
  const auto clip =
      create("<g data-name='spinner' data-play='1'><g data-frame='1'/><g data-frame='2-10'/></g>");
  const auto spinner = clip->findAs<Clip>("spinner");
  const auto frameAfter = [&](double ms) {
    // The clip isn't in the display's tree, yet the frame beat moves it. Frames follow elapsed
    // time, not the number of beats.
    clock->advance(ms);
    display.frame();
    return spinner->currentFrame();
  };
  EXPECT_EQ(frameAfter(20), 1);
  EXPECT_EQ(frameAfter(20), 2);
  // The results fit about 33 ms a frame. After 240 ms in all, 7.2 frames have passed, which shows
  // the 8th; after 340 ms it is 10.2, which wraps past the tenth to the first.
  EXPECT_EQ(frameAfter(200), 8);
  EXPECT_EQ(frameAfter(100), 1);
  clip->stopAll();
  EXPECT_EQ(frameAfter(500), 1);
  Platform::the().clock = nullptr;
}

TEST_F(Symbols, TextsBringFormatBoxAndFilters) {
  const auto clip = create(
      "<text data-name='t' data-box='-50 10 100 40' data-align='right' data-multiline='1' font-family='Game "
      "Display' "
      "font-size='30' fill='#D3142F' data-filters='glow(#402000 .5 4 10) shadow(2.5 90 #000000 0.5 3)'> "
      "Words </text>");
  const auto text = clip->findAs<TextField>("t");
  // The spaces around the word in the file are dropped.
  EXPECT_EQ(text->text(), "Words");
  // The family written in the file is translated to another font name, so the two are not expected
  // to match.
  EXPECT_EQ(text->textFormat().font, "CCZoinks_TAV");
  EXPECT_EQ(text->textFormat().color, 0xD3142Fu);
  EXPECT_EQ(text->textFormat().align, TextAlign::Right);
  // Wrapping is expected too, although the file only asks for several lines.
  EXPECT_TRUE(text->embedFonts() && text->multiline() && text->wordWrap());
  EXPECT_EQ(text->boundsIn(clip.get()), (Rect{-50, 10, 100, 40}));
  // The filters keep the order in which the attribute lists them, so the glow is at 0 and the
  // shadow at 1.
  ASSERT_EQ(text->filters().size(), 2u);
  const auto& glow = std::get<GlowFilter>(text->filters()[0]);
  EXPECT_EQ(glow.color, 0x402000u);
  EXPECT_EQ(glow.blurX, 4);
  EXPECT_EQ(glow.strength, 10);
  EXPECT_EQ(std::get<DropShadowFilter>(text->filters()[1]).distance, 2.5);
}

TEST_F(Symbols, GradientShowsThroughTheLettersOfATitle) {
  const auto clip = create(
      "<g data-name='title'><rect data-name='inst_gradient' width='100' height='60' fill='#00ff00' "
      "display='none'/>"
      "<text data-name='inst_text' data-box='0 0 100 60' font-family='Game Display' font-size='50' "
      "fill='#ff0000'>I</text></g>");
  Bitmap bitmap(100, 60);
  bitmap.draw(*clip);
  const Rect letter = bitmap.visibleBounds();
  EXPECT_GT(letter.height, 25);
  EXPECT_LT(letter.width, 30);
  // The text is red and the rectangle is hidden, yet the letter comes out green: the rectangle
  // supplies the colour and the letter the outline. The narrow bounds above show that nothing else
  // of the 100 wide rectangle is drawn.
  EXPECT_EQ(bitmap.pixel(static_cast<int>(letter.x + letter.width / 2), 30), 0xFF00FF00u);
}

TEST_F(Symbols, AreReadAheadByAnotherThread) {
  write("sign", "<rect data-name='board' width='9' height='9'/>");
  write("cut", "<g");
  const auto symbols = library();
  BackgroundWork work(1);
  symbols->readAhead(work);
  while (!work.idle()) work.run();
  EXPECT_TRUE(log.empty());
  // Empties the file after the reading ahead; the board is still found below, so the symbol comes
  // from memory.
  write("sign", "");  // nobody reads it again
  EXPECT_TRUE(symbols->create("sign")->has("board"));
  symbols->create("cut");
  EXPECT_EQ(log.size(), 1u) << "what is broken is reported where it is asked for";
}

TEST_F(Symbols, BrokenOnesAreEmptyAndGiveOneLine) {
  write("self", "<g data-name='a'><g data-symbol='self'/></g>");
  write("first", "<g data-symbol='second'/>");
  write("second", "<g data-symbol='first'/>");
  write("holder", "<rect width='9' height='9'/><g data-name='a' data-symbol='self'/>");
  write("cut", "<g");
  const auto symbols = library();
  // A symbol inside itself, a ring of two, a file cut short and no file at all. Each is asked for
  // twice but may be reported once, so failures have to be remembered like good symbols.
  for (const char* name : {"self", "first", "cut", "unknown"}) {
    log.clear();
    EXPECT_EQ(symbols->create(name)->numChildren(), 0) << name;
    EXPECT_EQ(symbols->create(name)->numChildren(), 0) << name;
    EXPECT_EQ(log.size(), 1u) << name;
  }
  // The other three have files, which makes them broken rather than missing.
  EXPECT_EQ(symbols->missing(), std::set<std::string>{"unknown"});
  const auto holder = symbols->create("holder");  // keeps the place of what it can't show
  EXPECT_TRUE(holder->has("a"));

  log.clear();
  // Neither name exists, yet the calls go through without a null check, so a failed lookup has to
  // return a usable object of the wanted type. The two statements together leave two lines.
  holder->findAs<Clip>("renamed")->findAs<TextField>("inst_text")->setText("");
  holder->findAs<Clip>("renamed")->findAs<TextField>("inst_text")->setText("");
  EXPECT_EQ(log.size(), 2u);
}

TEST(StateButton, ShowsTheLookOfThePointer) {
  const auto look = [](double width) {
    auto shape = make<Shape>();
    shape->rectangle({0, 0, width, 10}, {});
    return shape;
  };
  const auto up = look(10), over = look(10), down = look(10);
  // The fourth shape only marks where the button takes the pointer. It is 50 wide and the looks
  // are 10, so x 40 hits the button without touching a look, and x 60 misses it.
  const auto button = make<StateButton>(up, over, down, look(50));
  Display display(100, 100);
  display.root()->addChild(button);
  EXPECT_EQ(button->childAt(0), up);
  EXPECT_EQ(display.pointerMove(40, 5), button.get());
  EXPECT_EQ(button->childAt(0), over);
  display.pointerDown(40, 5);
  EXPECT_EQ(button->childAt(0), down);
  display.pointerUp(40, 5);
  // After the release the pointer is still over the button, so the look goes back to over and not
  // to up.
  EXPECT_EQ(button->childAt(0), over);
  display.pointerMove(60, 5);
  EXPECT_EQ(button->childAt(0), up);
}
