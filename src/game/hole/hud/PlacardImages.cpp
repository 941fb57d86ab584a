/*
 * Prepares the lettered pictures that are shown over a hole and puts them on the board's effects
 * layer. init comes before the rest: it writes the localized texts into the art, measures them and
 * cuts the fixed placards from one shared atlas. buildPlacard and getStarPlacard use those cuts,
 * while free texts and time placards are drawn anew at each call from art kept in State. These
 * drawn ones share a single slot, so a new one removes the last. Showing anything needs a current
 * CardBoard.
 */
#include "game/hole/hud/PlacardImages.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/cards/CardBoard.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/LowerCase.h"
#include "platform/core/Platform.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/CustomTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

// Drawing the placards. PlacardMotions.cpp moves them.

namespace {

using Texture = PlacardImages::Texture;

constexpr int AtlasSize = 1024;  // units
constexpr double DynamicFontSize = 120;

struct State {
  std::shared_ptr<VortTextureAtlas> placardAtlas;
  // Measured without the glow that the cut textures include, so getStarPlacard can space the word
  // and the number by what is seen.
  double starMessageWidth = 0, starNumWidth = 0;  // units; of the letters

  // Time placards and free texts, and the element that shows one now.
  std::shared_ptr<Clip> timerSource;
  std::shared_ptr<DisplayContainer> dynamicPlacardSource;
  PlacardImages::Image currentBonusPlacard;
};
State& state() {
  static State state;
  return state;
}

// Rounds up so that no part of a unit is lost: 301 units at density 1.5 are 451.5 pixels and
// become 452. The cap keeps the result within the largest texture.
int pixels(int units, int most) {
  return std::min(static_cast<int>(std::ceil(units * VortUtils::ScreenPixelDensity)), most);
}

// A placard's art as it is now, in the box of a free text. Another thread draws it.
class PlacardSource : public VortTextureSource {
 public:
  // Keeps a still of the art, so the caller may change the text or font right after. The place is
  // a shift in units followed by the scale to pixels: with left 100 and density 2, the art's
  // origin lands at pixel 200.
  PlacardSource(const DisplayObject& art, double left, double top)
      : VortTextureSource(pixels(PlacardImages::DynamicPlacardWidth, VortTextureAtlas::MaxTextureWidth),
                          pixels(PlacardImages::DynamicPlacardHeight, VortTextureAtlas::MaxTextureHeight),
                          true, VortUtils::ScreenPixelDensity),
        _art(art.still()),
        _place(Matrix::translation(left, top).then(Matrix::scaling(pixelDensity(), pixelDensity()))) {}

  void getBitmapData(const PixelsCallback& callback) override { callback(takeDrawing()()); }
  std::string toString() const override { return "PlacardSource " + sizeText(); }

 protected:
  // The returned function owns its own still and copies of the numbers, so it does not reach back
  // into this source while it runs elsewhere. The bitmap's scale factor is applied last, on top of
  // the pixel density.
  AsideDrawing::Draw takeDrawing() override {
    return
        [art = _art->still(), place = _place.then(Matrix::scaling(bitmapScaleFactor(), bitmapScaleFactor())),
         width = textureWidth(), height = textureHeight()] {
          auto drawn = std::make_shared<Bitmap>(width, height);
          drawn->draw(*art, place);
          return drawn;
        };
  }

 private:
  std::shared_ptr<DisplayObject> _art;
  Matrix _place;
};

std::string numbered(const char* key, int number) {
  return LocalizedStrings::fill(L[key], {{"%num%", std::to_string(number)}});
}

// A placard whose art is missing stays blank.
std::shared_ptr<Clip> placardArt(const char* symbol) {
  const auto art = Platform::the().symbols->create(symbol);
  return art ? art : make<Clip>();
}

// A placard is either a container with a child "inst_text" or the text field itself. Null means
// that it has no letters, and cutPlacards relies on that to pass over other children.
std::shared_ptr<TextField> findLetters(const std::shared_ptr<DisplayObject>& placard) {
  const auto clip = std::dynamic_pointer_cast<DisplayContainer>(placard);
  return std::dynamic_pointer_cast<TextField>(clip ? clip->childByName("inst_text") : placard);
}

std::shared_ptr<TextField> letters(const std::shared_ptr<DisplayObject>& placard) {
  if (const auto field = findLetters(placard)) return field;
  reportMissingArt("the letters of a placard");
  // A loose field stands in, so callers can write to it and measure it without a null check.
  return make<TextField>();
}

// Forgets the size that earlier texts were fitted from.
void setFontSize(TextField& field, double size) {
  const TextFormat format{.size = size, .url = ""};
  // The default format serves text that is set later, and setTextFormat changes the letters
  // already there.
  field.setDefaultTextFormat(field.defaultTextFormat().with(format));
  field.setTextFormat(format);
}

void setPlacard(const Clip& art, const char* name, const std::string& text) {
  Util::setMaskText(std::dynamic_pointer_cast<DisplayContainer>(art.childByName(name)), text);
}

// The word is written first, because the numbers take over its resulting font size. The width of
// the 2 is kept for all three numbers.
void setStarPlacards(const Clip& art) {
  constexpr int WidestNumber = 2;
  setPlacard(art, "inst_Star", L["STAR_MESSAGE"]);
  const auto word = letters(art.childByName("inst_Star"));
  state().starMessageWidth = word->textWidth();
  for (int star = 1; star <= 3; ++star) {
    const std::string name = "inst_Star" + std::to_string(star);
    const auto number = letters(art.childByName(name));
    setFontSize(*number, word->textFormat(0).size.value_or(DynamicFontSize));
    setPlacard(art, name.c_str(), numbered("STAR_MESSAGE_NUM", star));
    if (star == WidestNumber) state().starNumWidth = number->textWidth();
  }
}

void setSubtexts(const Clip& art) {
  const auto set = [&](const char* name, int multiplier) {
    Util::setText(letters(art.childByName(name)), numbered("CARDS_WORTH", multiplier));
  };
  set("inst_subtext_yellow", GameSettings::FireScoreMultiplier);
  set("inst_subtext_blue", GameSettings::FlawlessScoreMultiplier);
  set("inst_subtext_purple", GameSettings::TarvoScoreMultiplier);
  // Read after the text is set, since it is the width of the translated words.
  PlacardImages::CardsWorthWidth =
      static_cast<int>(letters(art.childByName("inst_subtext_blue"))->textWidth());
}

// The middle part of each child, as wide as its letters and their glow.
void cutPlacards(VortTextureAtlas& atlas, const Clip& art) {
  constexpr int PlacardHeight = 130, SubtextHeight = 50;
  constexpr double GlowRoom = 0.8;  // of the height
  for (const auto& child : art.children()) {
    const auto field = findLetters(child);
    if (!field) continue;
    // A bare text field is a subtext, and a container is a full placard.
    const int height = field == child ? SubtextHeight : PlacardHeight;
    // With a child 600 wide and letters 300 wide in a placard 130 high, the cut is 300 + 104 = 404
    // wide and starts 98 right of the child's left side.
    const double width = std::min(child->width(), field->textWidth() + GlowRoom * height);
    const double left = child->x() + (child->width() - width) / 2;
    // "inst_HoleCleared" becomes "holecleared", the form that buildFixedPlacards looks up. The
    // name must be at least as long as the prefix, or substr throws.
    const std::string id = lowerCase(child->name.substr(std::string_view("inst_").size()));
    // The width stops at the atlas's right edge: a cut that starts at 900 gets at most 124.
    atlas.addTexture(id, static_cast<int>(left), static_cast<int>(child->y()),
                     static_cast<int>(std::min(width, AtlasSize - left)), height);
  }
}

std::shared_ptr<VortTextureAtlas> drawnFrom(const std::shared_ptr<Clip>& art) {
  // The function holds the art, which therefore lives as long as it may still be drawn. A density
  // of 0.5 gives a bitmap of 512 pixels, and one above 1 stays at 1024. The source is declared
  // with AtlasSize either way.
  const auto draw = [art] {
    const double scale = std::min(1.0, VortUtils::drawingDensity());
    const int size = static_cast<int>(std::ceil(AtlasSize * scale));
    auto bitmap = std::make_shared<Bitmap>(size, size);
    bitmap->draw(*art, Matrix::scaling(scale, scale));
    return bitmap;
  };
  return make<VortTextureAtlas>(make<CustomTextureSource>(draw, AtlasSize, AtlasSize, true, 1));
}

void buildFixedPlacards() {
  const auto art = placardArt("TextAtlas");
  const double contentScale = KestrinTarvo::Singleton->scaleX();
  if (contentScale < 1) Util::scaleFilterTree(*art, contentScale);
  setPlacard(*art, "inst_HoleCleared", L["ALL_CARDS_CLEARED"]);
  setPlacard(*art, "inst_ChallengeComplete", L["CHALLENGE_COMPLETE_PLACARD"]);
  setPlacard(*art, "inst_Flawless", L["FLAWLESS"]);
  setPlacard(*art, "inst_FireMode", L["FIRE_MODE"]);
  setPlacard(*art, "inst_Tarvo", L["TARVO_MODE"]);
  setPlacard(*art, "inst_SuperStreak", L["SUPER_STREAK"]);
  setStarPlacards(*art);
  setSubtexts(*art);

  state().placardAtlas = drawnFrom(art);
  // Comes after the texts are set, because the cuts are measured from the letters.
  cutPlacards(*state().placardAtlas, *art);
  // Holds references, so the loop below writes straight into the public textures. The ids have to
  // match the lowered child names from cutPlacards.
  struct {
    Texture& texture;
    const char* id;
  } const textures[] = {{PlacardImages::HoleCleared, "holecleared"},
                        {PlacardImages::ChallengeComplete, "challengecomplete"},
                        {PlacardImages::Flawless, "flawless"},
                        {PlacardImages::FireMode, "firemode"},
                        {PlacardImages::TarvoMode, "tarvo"},
                        {PlacardImages::SuperStreak, "superstreak"},
                        {PlacardImages::StarMessage, "star"},
                        {PlacardImages::Star1, "star1"},
                        {PlacardImages::Star2, "star2"},
                        {PlacardImages::Star3, "star3"},
                        {PlacardImages::FireSubtext, "subtext_yellow"},
                        {PlacardImages::FlawlessSubtext, "subtext_blue"},
                        {PlacardImages::TarvoSubtext, "subtext_purple"}};
  for (const auto& [texture, id] : textures) texture = state().placardAtlas->getTexture(id);
}

void initMultiplierPlacard() {
  const auto art = state().timerSource = placardArt("timeplacard");
  Util::scaleFilterTree(*art, VortUtils::ScreenPixelDensity);
  // This word stays as set here, while showTimePlacard changes the number beside it.
  setPlacard(*art, "inst_seconds", L["SECONDS"]);
}

void initDynamicPlacard() {
  constexpr double FilterScale = 0.5;
  const auto art = placardArt("DynamicPlacard");
  state().dynamicPlacardSource =
      std::dynamic_pointer_cast<DisplayContainer>(art->childByName("inst_DynamicPlacard"));
  // Without the inner clip the whole art is used, so the pointer is not null after init.
  if (!state().dynamicPlacardSource) state().dynamicPlacardSource = art;
  Util::scaleFilterTree(*state().dynamicPlacardSource, FilterScale * VortUtils::ScreenPixelDensity);
}

// The one before gives way.
PlacardImages::Image showDrawn(const std::shared_ptr<VortTextureSource>& source, double x, double y) {
  // A reference to the shared slot, so the new image stored below is the one that the next call
  // removes.
  auto& shown = state().currentBonusPlacard;
  if (shown) shown->removeFromParent();
  const int width = source->width(), height = source->height();
  // The offsets of minus half the size put the picture's middle on the x and y given: a picture
  // 300 wide reaches from x - 150 to x + 150.
  shown = make<VortImage>(
      make<VortTextureAtlas>(source)->addTexture("placard", 0, 0, width, height, -width / 2, -height / 2));
  shown->interactive = false;
  shown->setX(x);
  shown->setY(y);
  return CardBoard::current()->StageEffects->addChild(shown);
}

}  // namespace

void PlacardImages::init() {
  buildFixedPlacards();
  initMultiplierPlacard();
  initDynamicPlacard();
}

void PlacardImages::bind(const VortStage& stage) {
  // The atlas exists once init has run, so this must not be called earlier.
  state().placardAtlas->bind(stage);
}

PlacardImages::Image PlacardImages::buildPlacard(const Texture& texture) {
  constexpr double Height = 0.2;  // of the screen
  const auto placard = make<VortImage>(texture);
  placard->center();
  placard->interactive = false;
  placard->setX(AppBase::ScreenWidth / 2.0);
  placard->setY(AppBase::ScreenHeight * Height);
  return CardBoard::current()->StageEffects->addChild(placard);
}

// At scaleFont 0.8 the font is 96, and the art is moved down by 120 * 0.2 / 2 = 12. The width is
// read after the text is set, so the art is centred as it will be drawn.
PlacardImages::Image PlacardImages::buildDynamicPlacard(std::string_view text, double scaleFont) {
  auto& art = state().dynamicPlacardSource;
  const auto field = letters(art);
  setFontSize(*field, DynamicFontSize * scaleFont);
  Util::setMaskText(art, text);
  // Smaller letters keep the middle of the picture, which leaves room for their accents.
  const auto source = make<PlacardSource>(*art, (DynamicPlacardWidth - art->width()) / 2,
                                          DynamicFontSize * (1 - scaleFont) / 2);
  // The field is shared by later texts, so its full size is put back. The source already has its
  // still and is not affected.
  setFontSize(*field, DynamicFontSize);
  return showDrawn(source, AppBase::ScreenWidth / 2.0, AppBase::ScreenHeight / 2.0);
}

void PlacardImages::showTimePlacard(std::string_view text, double sourceX, double sourceY) {
  constexpr double RightOfMiddle = 300;
  const auto& art = state().timerSource;
  Util::setMaskText(std::dynamic_pointer_cast<DisplayContainer>(art->childByName("inst_multiplier")), text,
                    false);
  // An x of -1 stands for the middle of the screen, and sourceY is then ignored too.
  const bool isFromMiddle = sourceX == -1;
  flyInFloatUpFadeOut(
      showDrawn(make<PlacardSource>(*art, 0, 0), isFromMiddle ? AppBase::ScreenWidth / 2.0 : sourceX,
                isFromMiddle ? AppBase::ScreenHeight / 2.0 : sourceY),
      RightOfMiddle);
}

std::shared_ptr<VortElementContainer> PlacardImages::getStarPlacard(int numStars) {
  constexpr double Gap = 20, GapOfTwo = 40;
  // Zero or less counts as one star, and the upper bound is at least 1 so that the clamp's range
  // is valid.
  const int stars = std::clamp(numStars, 1, std::max(1, GameSettings::HoleStars));
  const Texture numbers[] = {Star1, Star2, Star3};
  const double wordWidth = state().starMessageWidth, numberWidth = state().starNumWidth;

  const auto placard = make<VortElementContainer>();
  const auto word = placard->addChild(buildPlacard(StarMessage));
  // buildPlacard places its image for the whole screen, so both parts are moved to the container's
  // own origin. The caller still has to place the container and add it to a parent.
  word->setX(0);
  word->setY(0);
  // There are pictures for three numbers, so a higher count shows the word alone.
  if (stars > static_cast<int>(std::size(numbers))) return placard;

  const double gap = stars == 2 ? GapOfTwo : Gap;
  const auto number = placard->addChild(buildPlacard(numbers[stars - 1]));
  number->setY(0);
  // Centres the pair on 0. With a word 200 wide, a number 40 wide and a gap of 20, the word's
  // middle is at -30 and the number's at 110, and together they reach from -130 to 130.
  word->setX(-(wordWidth + numberWidth + gap) / 2 + wordWidth / 2);
  number->setX(word->x() + wordWidth / 2 + gap + numberWidth / 2);
  return placard;
}
