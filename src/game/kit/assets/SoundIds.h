/*
 * Spells out the keys of the sound table. SoundEffects inherits these constants, and
 * SoundEffects.cpp uses them both to fill the table and to look sounds up, so the two agree as
 * long as the constants are used. A new name needs a row in SoundFiles before it can be heard.
 * Keys are compared by their characters, upper and lower case included, and two names with the
 * same key would end up with one sound.
 */
#pragma once

// The names under which the game plays its short sounds. Their files are listed in SoundEffects.cpp; some
// names are silent on purpose.
struct SoundIds {
  // Buttons, menus, the strip under the map.
  static constexpr const char* Button = "button";
  // One of the sounds whose pitch play shifts at random, by up to half a semitone.
  static constexpr const char* BackButton = "backbutton";
  // Key and file name are separate things: this key leads to cant_connect.
  static constexpr const char* CantConnect = "cantConnect";
  static constexpr const char* NotificationStripSlide = "notificationStripSlide";
  static constexpr const char* GetHeart = "getHeart";
  static constexpr const char* CardbackEnter = "cardbackEnter";
  static constexpr const char* CardbackSelect = "cardbackSelect";

  // Cards.
  static constexpr const char* Deal = "deal";
  // PlayCard1 to PlayCard3 also serve playCardHit when streaks have no sounds of their own.
  static constexpr const char* PlayCard1 = "playcard1";  // one of three, see playRandomCardHit
  static constexpr const char* PlayCard2 = "playcard2";
  static constexpr const char* PlayCard3 = "playcard3";
  static constexpr const char* Invalid = "invalid";
  // Despite the name, played at fewer than five cards: 4 or less in drawPileCount.
  static constexpr const char* CardFlip5Cards = "cardTurn5Cards";  // a draw with few cards left
  // Its file is powerup_click_reverse, though PowerupClickReverse below has none.
  static constexpr const char* CardFlip = "cardflip";              // any other draw
  static constexpr const char* Count = "count";
  static constexpr const char* Timeup = "timeup";
  static constexpr const char* BlowAwayCards = "blowAwayCards";
  static constexpr const char* UseMulligan = "useMulligan";
  // Without a row in SoundFiles, play returns no channel and logs a warning unless the sound is
  // off; callers must cope with the null.
  static constexpr const char* ScreenCleared = "cleared";  // silent
  static constexpr const char* FlawlessOff = "flawlessoff";
  static constexpr const char* Explosion = "explosion";
  static constexpr const char* HoleChallengeComplete = "holechallengecomplete";

  // Clock, stars, modes.
  static constexpr const char* TenSeconds = "tenseconds";
  static constexpr const char* TimedCountdown = "timedcountdown";
  static constexpr const char* TimedCountdownLast = "timedcountdownlast";
  // Stars have three sets of sounds with files of their own: these, Star1 to Star3 and
  // HoleScoreStar1 to HoleScoreStar3.
  static constexpr const char* ScoreUIGetStar1 = "scoreUIGetStar1";
  static constexpr const char* ScoreUIGetStar2 = "scoreUIGetStar2";
  static constexpr const char* ScoreUIGetStar3 = "scoreUIGetStar3";
  static constexpr const char* Star1 = "star1";
  static constexpr const char* Star2 = "star2";
  static constexpr const char* Star3 = "star3";
  static constexpr const char* Flawless = "flawless";
  static constexpr const char* FlawlessVoice = "flawlessvoice";  // silent
  static constexpr const char* SuperFlawless = "superflawless";
  static constexpr const char* SuperFlawlessVoice = "superflawlessvoice";  // silent
  static constexpr const char* FireMode = "firemode";
  static constexpr const char* FireModeVoice = "firemodevoice";  // silent
  // play counts repeats after the first time, so 255 repeats mean 256 runs; the caller must keep
  // the channel to end it sooner.
  static constexpr const char* Fire = "fire";                    // played with 255 repeats

  // Streak meter.
  static constexpr const char* Greatshot = "greatshot";  // also the sample of the volume sliders
  // The caller chooses by the number of cards; play only looks the key up.
  static constexpr const char* GreatShotFlourish_1to2 = "greatShotFlourish_1to2";  // one or two cards fly off
  // The key ends in 3greater, not 3plus, which matters to code that writes it by hand.
  static constexpr const char* GreatShotFlourish_3plus = "greatShotFlourish_3greater";
  static constexpr const char* GreatShotStreakEnd = "greatShotStreakEnd";

  // Critter cards.
  static constexpr const char* WormburnStart = "wormburnstart";
  static constexpr const char* WormBurnPobbinA = "wormBurnPobbinA";
  static constexpr const char* WormBurnPobbinB = "wormBurnPobbinB";
  // Shares the file whoosh with WormburnStart and Whoosh. Its own key lets it be given another
  // file without changing those two.
  static constexpr const char* Rocket = "rocket";
  // The files of the three calls are numbered 1, 3 and 4, so the letter does not tell the number.
  static constexpr const char* SkyballBramwickA = "skyballBramwickA";
  static constexpr const char* SkyballBramwickB = "skyballBramwickB";
  static constexpr const char* SkyballBramwickC = "skyballBramwickC";
  static constexpr const char* DarezoCry = "darezoCry";
  static constexpr const char* WormScream = "wormscream";
  static constexpr const char* Bounce = "bounce";
  static constexpr const char* Cheer = "cheer";  // at double volume for a card that multiplies

  // Power-ups.
  static constexpr const char* PowerupBullseye = "powerupBullseye";
  // The files for the three sizes are named for 1 to 5, 6 to 20 and 21 or more cards. play does
  // not check the number: the caller picks the key.
  static constexpr const char* PowerupShuffleSmall = "powerupShuffleSmall";
  static constexpr const char* PowerupShuffleMedium = "powerupShuffleMedium";
  static constexpr const char* PowerupShuffleLarge = "powerupShuffleLarge";
  static constexpr const char* PowerupFlipside = "powerupFlipside";
  static constexpr const char* PowerupFlipsideCardFlip = "powerupFlipsideCardFlip";
  static constexpr const char* PowerupJokerActivated = "powerupJokerActivated";
  static constexpr const char* PowerupJokerUse = "powerupJokerUse";
  static constexpr const char* PowerupJokerLand = "powerupJokerLand";
  static constexpr const char* PowerupAntihazardRough = "powerupAntihazardRough";
  static constexpr const char* PowerupAntihazardSand = "powerupAntihazardSand";
  static constexpr const char* PowerupAntihazardWater = "powerupAntihazardWater";
  static constexpr const char* PowerupDefuser = "powerupDefuser";
  static constexpr const char* CardsGoneWild = "cardsgonewild";
  static constexpr const char* CardsGoneWildEnd = "cardsgonewildend";
  // Listed in SoundFiles like the effects, so play scales it by the effects volume.
  static constexpr const char* DarezoRampageMusic = "darezoRampageMusic";  // the music's interlude
  // The four blaster files are also listed under zindererStart, zindererLoop, zindererEnd and
  // zindererIdle. A change of file has to be made in both groups of rows.
  static constexpr const char* BlasterLoopStart = "blasterStart";
  static constexpr const char* BlasterLoop = "blasterLoop";  // 100 repeats
  static constexpr const char* BlasterLoopEnd = "blasterEnd";
  static constexpr const char* BlasterIdleLoop = "blasterIdle";  // 100 repeats

  // Store within a hole, challenge bar.
  static constexpr const char* FreePowerupReceived = "freePowerupReceived";
  static constexpr const char* FreePowerupLost = "freePowerupLost";
  static constexpr const char* FreePowerupDiscard = "freePowerupDiscard";
  static constexpr const char* ShopSelect = "shopselect";
  static constexpr const char* HoleChallengeUIOpen = "holeChallengeUIOpen";
  static constexpr const char* HoleChallengeUIClose = "holeChallengeUIClose";
  static constexpr const char* ChallengeMet = "challengeMet";
  static constexpr const char* ChallengeCompleteDropdown = "challengeCompleteDropdown";

  // Map, hole panels, lives.
  static constexpr const char* MapAppear = "mapappear";
  static constexpr const char* IntroSignSpin = "introsignspin";
  static constexpr const char* GolfCartMoveOnMap = "golfCartMoveOnMap";
  // Half volume is the factor given to play: at a player's volume of 0.6 it sounds at 0.3.
  static constexpr const char* MapSignScrollLoop = "mapSignScrollLoop";    // half volume, 1000 repeats
  static constexpr const char* MapSignScrollFling = "mapSignScrollFling";  // at 0.3 of the volume
  static constexpr const char* PlayNowBramwick = "playNowBramwick";
  static constexpr const char* HoleScoreDialogDrop = "holeScoreDialogDrop";
  static constexpr const char* HoleScoreCardBonus = "holeScoreCardBonus";
  static constexpr const char* HoleScoreStar1 = "holeScoreStar1";
  static constexpr const char* HoleScoreStar2 = "holeScoreStar2";
  static constexpr const char* HoleScoreStar3 = "holeScoreStar3";
  static constexpr const char* HoleTutorialDrop = "holeTutorialDrop";
  static constexpr const char* FillUpCards = "fillUpCards";
  static constexpr const char* CritterCardReveal = "critterCardReveal";
  static constexpr const char* HeartSpend = "heartSpend";
  static constexpr const char* OutOfLivesDialogOpen = "outOfLivesDialogOpen";
  static constexpr const char* OutOfLivesDialogClose = "outOfLivesDialogClose";

  // Out of cards, giving up.
  static constexpr const char* AddFiveCardsPopUp = "addFiveCardsPopUp";
  static constexpr const char* UseFiveCards = "useFiveCards";
  static constexpr const char* AbandonHoleBramwickA = "abandonHoleBramwickA";
  // Also an ordinary entry, one of six, in the random choice of playRandomBramwickFailSounds.
  static constexpr const char* AbandonHoleBramwickNoLives =
      "abandonHoleBramwickNoLives";  // also when no life is left
  static constexpr const char* AbandonHoleBramwickC = "abandonHoleBramwickC";
  static constexpr const char* AbandonHoleBramwickD = "abandonHoleBramwickD";
  static constexpr const char* AbandonHoleBramwickE = "abandonHoleBramwickE";
  static constexpr const char* AbandonHoleBramwickF = "abandonHoleBramwickF";
  // Not in that random choice; it has to be played by its key.
  static constexpr const char* AbandonHoleSting = "abandonHoleSting";

  // Scenery, daily spin.
  static constexpr const char* LogoDrop = "LogoDrop";
  static constexpr const char* CaveLand = "caveland";
  static constexpr const char* Whoosh = "whoosh";
  static constexpr const char* UndergroundTransition = "ugroundtr";  // silent, like the three below
  static constexpr const char* AbovegroundTransition = "agroundtr";
  static constexpr const char* WheelSpin = "wheelspin";
  static constexpr const char* WheelStop = "wheelstop";

  // Spare.
  static constexpr const char* TitleLand = "titleland";
  static constexpr const char* HoleScoreCountLoop = "holeScoreCountLoop";
  static constexpr const char* HoleScoreCountFinish = "holeScoreCountFinish";
  static constexpr const char* HoleProgressStart = "holeProgressStart";
  static constexpr const char* HoleProgressMid = "holeProgressMid";
  // The key leaves out the second Hole: holeProgressComplete.
  static constexpr const char* HoleProgressHoleComplete = "holeProgressComplete";
  static constexpr const char* Mistake = "mistake";
  // Differs from WormburnStart in more than the ending: this one plays wormburner_impact, that one
  // whoosh.
  static constexpr const char* WormBurn = "wormburn";
  static constexpr const char* HitPinata = "hitpinata";
  static constexpr const char* BuyCoins = "buycoins";
  static constexpr const char* AddCoins = "addcoins";
  static constexpr const char* AddPoints = "addpoints";
  static constexpr const char* ScoreBoing = "boing";
  // Not the same sound as ChallengeMet: that one plays complete_achievement, this one
  // score_achievement_stamp.
  static constexpr const char* ScoreScreenChallengeMet = "scoreScreenChallengeMet";
  static constexpr const char* DailyReward = "dailyReward";
  static constexpr const char* Error = "error";
  static constexpr const char* PlusTime = "plustime";  // silent, like the two below
  static constexpr const char* PowerupClick = "powerupclick";
  static constexpr const char* PowerupClickReverse = "powerupclickreverse";
};
