#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"

class VortFont;
class VortMovieDef;
class VortTexture;
class VortTextureAtlas;

// The catalogue of the art that the whole game draws from, and the way to make further textures from files.
//
//   addImage(Textures::MiscGame->getTexture("pail"), x, y);
//
// Pictures are read when they are first drawn. A sheet without a file has no pictures to give: its look-ups
// answer none. Everything here lives as long as the program.
class Textures {
 public:
  using Texture = std::shared_ptr<VortTexture>;
  using Atlas = std::shared_ptr<VortTextureAtlas>;
  using Movie = std::shared_ptr<VortMovieDef>;
  using Font = std::shared_ptr<VortFont>;

  Textures() = delete;

  // From `init`.
  static inline Texture Sky;

  // Of the prize wheel; none while it is closed.
  static inline Texture Underground, UndergroundTransition;
  static inline Atlas SpinWheel1, SpinWheel2, SpinChars;

  // From `createGameTextures`.
  static inline Atlas Cards, Cardbacks, MiscGame, Megas, Map, CampaignSign, Powerups;
  static inline Atlas Store;         // pieces of the store within a hole, named after the authored instances
  static inline Texture SquareMask;  // 32 x 32, white
  static inline Movie FlameBall, WormCrawl, BirdDrop;

  // From `setupFonts`. They hold digits and the marks around them.
  static inline Font ScoreFont, HoleNumberFont, CardsLeftFont, ChallengeProgressFont, FloatingScoreFont,
      FloatingClearStackFont;
  static inline Font CardValueFont;  // digits, A, J, Q and K

  static void init();
  // onComplete is called once every sheet knows its pictures: at once, or later.
  static void createGameTextures(const Callback<>& onComplete);
  static void setupFonts();

  // Sheets whose description is still being read, and who is told when there is none left.
  static inline int LoadCount = 0;
  static inline Callback<> OnComplete;

  // Sizes in pixels of the picture; density in its pixels per layout unit.
  struct FileOptions {
    bool transparent = true;
    double pixelDensity = 1;
    bool compressed = false;
    double scale = 1;  // of the described sizes and places
    Callback<VortTextureAtlas&> onDescribed = nullptr;
  };
  // A sheet with the description that lies beside the picture (.xml). It is answered at once and gets its
  // pictures later; without a description one, "default".
  static Atlas addAtlasFromFile(const std::string& image, int width, int height, const FileOptions& options);
  // A whole picture.
  static Texture addTextureFromFile(const std::string& image, int width, int height,
                                    const FileOptions& options);
  // Scenery: the middle of the picture, as much as covers the display.
  static Texture addBackgroundTexture(const std::string& image, int width, int height,
                                      bool compressed = false);

  // The card of an item of the store.
  static Texture getPremiumItemIconSmallTexture(int itemId) { return getPremiumItemIconLargeTexture(itemId); }
  static Texture getPremiumItemIconLargeTexture(int itemId);
};
