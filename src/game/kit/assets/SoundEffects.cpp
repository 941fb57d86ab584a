/*
 * Plays the game's short sounds by name and picks the card sound that fits a streak. init must run
 * first: it loads the sources into one shared table, from which the other calls read. play looks
 * up a name, scales the volume by the player's setting and shifts the pitch of some sounds a
 * little. playCardHit takes a path of its own: StreakFills tells whether a streak fills the meter,
 * which leads to a spoken line, a step of a rising ladder or silence. Fades run apart from this,
 * driven frame by frame.
 */
#include "game/kit/assets/SoundEffects.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/GameLinks.h"
#include "game/kit/assets/StreakFills.h"
#include "platform/core/Platform.h"
#include "platform/core/Random.h"
#include "platform/sound/Sound.h"

namespace {

using Source = std::shared_ptr<SoundSource>;
using Channel = SoundEffects::Channel;

// Ids may share a file, as WormburnStart, Rocket and Whoosh do. If an id stood here twice, the
// later row would win. An id without a row makes play warn and return no channel.
constexpr std::pair<const char*, const char*> SoundFiles[] = {
    {SoundIds::Button, "button"},
    {SoundIds::BackButton, "backbutton"},
    {SoundIds::CantConnect, "cant_connect"},
    {SoundIds::NotificationStripSlide, "get_heart_menu_slide_in"},
    {SoundIds::GetHeart, "get_heart"},
    {SoundIds::CardbackEnter, "cardback_enter"},
    {SoundIds::CardbackSelect, "choose_card_design"},
    {SoundIds::Deal, "deal"},
    {SoundIds::PlayCard1, "playcard1"},
    {SoundIds::PlayCard2, "playcard2"},
    {SoundIds::PlayCard3, "playcard3"},
    {SoundIds::Invalid, "invalid"},
    {SoundIds::CardFlip5Cards, "card_turn_5_cards"},
    {SoundIds::CardFlip, "powerup_click_reverse"},
    {SoundIds::Count, "count"},
    {SoundIds::Timeup, "time_up"},
    {SoundIds::BlowAwayCards, "abandon_hole_windgust"},
    {SoundIds::UseMulligan, "use_mulligan"},
    {SoundIds::FlawlessOff, "flawless_off"},
    {SoundIds::Explosion, "explosive_shot"},
    {SoundIds::HoleChallengeComplete, "holechallengecomplete"},
    {SoundIds::TenSeconds, "ten_seconds"},
    {SoundIds::TimedCountdown, "timed_countdown"},
    {SoundIds::TimedCountdownLast, "timed_countdown_last"},
    {SoundIds::ScoreUIGetStar1, "get_star_gameplay_1st"},
    {SoundIds::ScoreUIGetStar2, "get_star_gameplay_2nd"},
    {SoundIds::ScoreUIGetStar3, "get_star_gameplay_3rd"},
    {SoundIds::Star1, "starOne"},
    {SoundIds::Star2, "starTwo"},
    {SoundIds::Star3, "starThree"},
    {SoundIds::Flawless, "flawless_mode"},
    {SoundIds::SuperFlawless, "super_flawless"},
    {SoundIds::FireMode, "powerup_on_fire"},
    {SoundIds::Fire, "fire_loop"},
    {SoundIds::Greatshot, "streak7"},
    {SoundIds::GreatShotFlourish_1to2, "SuperStreak_Flourish_1to2Cards_A"},
    {SoundIds::GreatShotFlourish_3plus, "SuperStreak_Flourish_3plusCards_A"},
    {SoundIds::GreatShotStreakEnd, "superStreakEnd_A"},
    {SoundIds::WormburnStart, "whoosh"},
    {SoundIds::WormBurnPobbinA, "Pobbin_Wormburner_A"},
    {SoundIds::WormBurnPobbinB, "Pobbin_Wormburner_B"},
    {SoundIds::Rocket, "whoosh"},
    {SoundIds::SkyballBramwickA, "Bramwick_Skyball_1"},
    {SoundIds::SkyballBramwickB, "Bramwick_Skyball_3"},
    {SoundIds::SkyballBramwickC, "Bramwick_Skyball_4"},
    {SoundIds::DarezoCry, "darezo_fly2"},
    {SoundIds::WormScream, "wormburner_scream"},
    {SoundIds::Bounce, "horseshoe_bounce1"},
    {SoundIds::Cheer, "cheer"},
    {SoundIds::PowerupBullseye, "use_special_card_bullet"},
    {SoundIds::PowerupShuffleSmall, "use_special_card_shuffle_1_5_cards"},
    {SoundIds::PowerupShuffleMedium, "use_special_card_shuffle_6_20_cards"},
    {SoundIds::PowerupShuffleLarge, "use_special_card_shuffle_21_more_cards"},
    {SoundIds::PowerupFlipside, "use_special_card_flipside"},
    {SoundIds::PowerupFlipsideCardFlip, "use_special_card_flipside_cards_flip"},
    {SoundIds::PowerupJokerActivated, "use_special_card_joker_activated"},
    {SoundIds::PowerupJokerUse, "use_special_card_joker_use"},
    {SoundIds::PowerupJokerLand, "use_special_card_joker_lands"},
    {SoundIds::PowerupAntihazardRough, "use_special_card_anti_hazard_Grass_A"},
    {SoundIds::PowerupAntihazardSand, "use_special_card_anti_hazard_Sand_A"},
    {SoundIds::PowerupAntihazardWater, "use_special_card_anti_hazard_Water_A"},
    {SoundIds::PowerupDefuser, "use_special_card_defuser_C"},
    {SoundIds::CardsGoneWild, "cards_gone_wild_start"},
    {SoundIds::CardsGoneWildEnd, "cards_gone_wild_explosion"},
    {SoundIds::DarezoRampageMusic, "Kestrin_HotLineSpecial"},
    {SoundIds::BlasterLoopStart, "hotline_special_sfxonly_start"},
    {SoundIds::BlasterLoop, "hotline_special_sfxonly_loop"},
    {SoundIds::BlasterLoopEnd, "hotline_special_sfxonly_end"},
    {SoundIds::BlasterIdleLoop, "blaster_idle_loop"},
    {SoundIds::FreePowerupReceived, "get_special_card"},
    {SoundIds::FreePowerupLost, "get_special_card_bounce_off"},
    {SoundIds::FreePowerupDiscard, "use_special_card_flyaway"},
    {SoundIds::ShopSelect, "shopselect"},
    {SoundIds::HoleChallengeUIOpen, "shade_down"},
    {SoundIds::HoleChallengeUIClose, "shade_up"},
    {SoundIds::ChallengeMet, "complete_achievement"},
    {SoundIds::ChallengeCompleteDropdown, "challengeCompleteDropdown"},
    {SoundIds::MapAppear, "mapappear"},
    {SoundIds::IntroSignSpin, "introsignspin"},
    {SoundIds::GolfCartMoveOnMap, "golf_cart_move_on_map"},
    {SoundIds::MapSignScrollLoop, "course_map_scroll_loop"},
    {SoundIds::MapSignScrollFling, "course_map_scroll_oneshot"},
    {SoundIds::PlayNowBramwick, "play_now_bramwick"},
    {SoundIds::HoleScoreDialogDrop, "score_board_dropdown"},
    {SoundIds::HoleScoreCardBonus, "score_bonus"},
    {SoundIds::HoleScoreStar1, "score_star_land_1"},
    {SoundIds::HoleScoreStar2, "score_star_land_2"},
    {SoundIds::HoleScoreStar3, "score_star_land_3"},
    {SoundIds::HoleTutorialDrop, "short_on_cards"},
    {SoundIds::FillUpCards, "fill_up_cards"},
    {SoundIds::CritterCardReveal, "critterCardReveal"},
    {SoundIds::HeartSpend, "heartSpend"},
    {SoundIds::OutOfLivesDialogOpen, "out_of_lives_down"},
    {SoundIds::OutOfLivesDialogClose, "out_of_lives_up"},
    {SoundIds::AddFiveCardsPopUp, "add_five_cards_pop_up"},
    {SoundIds::UseFiveCards, "add_five_cards_use"},
    {SoundIds::AbandonHoleBramwickA, "abandon_hole_bramwick_A"},
    {SoundIds::AbandonHoleBramwickNoLives, "abandon_hole_bramwick_B"},
    {SoundIds::AbandonHoleBramwickC, "abandon_hole_bramwick_C"},
    {SoundIds::AbandonHoleBramwickD, "abandon_hole_bramwick_D"},
    {SoundIds::AbandonHoleBramwickE, "abandon_hole_bramwick_E"},
    {SoundIds::AbandonHoleBramwickF, "abandon_hole_bramwick_F"},
    {SoundIds::AbandonHoleSting, "abandon_hole_stinger_C"},
    {SoundIds::LogoDrop, "vellix_logo_drop"},
    {SoundIds::CaveLand, "cave_land"},
    {SoundIds::Whoosh, "whoosh"},
    {SoundIds::TitleLand, "title_land"},
    {SoundIds::HoleScoreCountLoop, "score_tabulation_loop"},
    {SoundIds::HoleScoreCountFinish, "score_tabulation_stop"},
    {SoundIds::HoleProgressStart, "stroke_1of3"},
    {SoundIds::HoleProgressMid, "stroke_2of3"},
    {SoundIds::HoleProgressHoleComplete, "hole_complete"},
    {SoundIds::Mistake, "mistake"},
    {SoundIds::WormBurn, "wormburner_impact"},
    {SoundIds::HitPinata, "cards_gone_wild_hit_pinata"},
    {SoundIds::BuyCoins, "buy_coins"},
    {SoundIds::AddCoins, "coinsadd_loop"},
    {SoundIds::AddPoints, "addpoints_loop"},
    {SoundIds::ScoreBoing, "score_boing"},
    {SoundIds::ScoreScreenChallengeMet, "score_achievement_stamp"},
    {SoundIds::DailyReward, "levelup_dialog"},
    {SoundIds::Error, "error"},
    // The rampage asks for its sounds under these names, too.
    {"zindererStart", "hotline_special_sfxonly_start"},
    {"zindererLoop", "hotline_special_sfxonly_loop"},
    {"zindererEnd", "hotline_special_sfxonly_end"},
    {"zindererIdle", "blaster_idle_loop"},
};

// A streak climbs this ladder, one step a card.
constexpr int FirstLadderSound = 7, LastLadderSound = 21;  // "streak7" ...

// Bramwick's lines when the streak meter is full: the first, the second, the third time, and so on in turn.
const std::vector<const char*> FillVoices[] = {
    {"Bramwick_Superstreak_L_d", "Bramwick_Superstreak_M_a", "Bramwick_Superstreak_M_b"},
    {"Bramwick_Superstreak_S_a", "Bramwick_Superstreak_S_b", "Bramwick_Superstreak_S_c",
     "Bramwick_Superstreak_S_d", "Bramwick_Superstreak_S_e"},
    {"Bramwick_Superstreak_L_a", "Bramwick_Superstreak_M_c", "Bramwick_Superstreak_M_d",
     "Bramwick_Superstreak_M_e", "Bramwick_Superstreak_M_f"}};

constexpr std::array CardHits = {SoundIds::PlayCard1, SoundIds::PlayCard2, SoundIds::PlayCard3};
constexpr std::array FailVoices = {SoundIds::AbandonHoleBramwickA, SoundIds::AbandonHoleBramwickNoLives,
                                   SoundIds::AbandonHoleBramwickC, SoundIds::AbandonHoleBramwickD,
                                   SoundIds::AbandonHoleBramwickE, SoundIds::AbandonHoleBramwickF};

// Heard so often that no two times may be quite alike.
constexpr std::array Varied = {SoundIds::Button,        SoundIds::BackButton, SoundIds::PlayCard1,
                               SoundIds::PlayCard2,     SoundIds::PlayCard3,  SoundIds::CardFlip,
                               SoundIds::CardFlip5Cards};

// The test is strict: a count of 4 plays CardFlip5Cards, a count of 5 still plays CardFlip.
constexpr int FewCards = 5;  // left in the draw pile: drawing sounds different

struct Table {
  // std::less<> lets getSound search by string_view without building a std::string.
  std::map<std::string, Source, std::less<>> byId;
  // Index 0 holds "streak7" and index 14 "streak21", so a step from ladderStep is an index here.
  std::vector<Source> ladder;
  std::array<std::vector<Source>, std::size(FillVoices)> fillVoices;
};

// Built at its first use and empty until init has run; getSound then finds nothing, and
// playCardHit checks for the empty ladder.
Table& table() {
  static Table table;
  return table;
}

// The list must not be empty, as there would be no element to return. The result is a reference
// into the list, so the list must outlive it.
template <class List>
const auto& anyOf(const List& list) {
  return list[Util::randUint(static_cast<std::uint32_t>(list.size()))];
}

// Up to half a semitone up or down. The platform's random source decides deals: this takes nothing from it.
double pitchOf(std::string_view id) {
  // The fixed seed gives the same run of pitches after every start.
  static SeededRandom random(1);
  constexpr double StepsPerOctave = 24;
  // The comparison is by characters, not by pointer, so a name written out by hand matches too.
  if (std::find(Varied.begin(), Varied.end(), id) == Varied.end()) return 1;
  // A random value of 0 gives 2^(-1/24), about 0.972; 0.5 gives exactly 1; values near 1 approach
  // 1.029.
  return std::exp2((2 * random.next() - 1) / StepsPerOctave);
}

bool isSilent() {
  return Settings::Mute || Settings::EffectsVolume == 0;
}

// For the ladder and the voices, which bypass play: no random pitch is passed, so the steps of the
// ladder keep their distances.
Channel playAtPlayersVolume(const Source& sound) {
  return sound && !isSilent() ? sound->play(0, 0, Settings::EffectsVolume) : nullptr;
}

// False outside a hole, without a streak bonus in the settings, or while the bonus is locked for
// this hole. The hole is tested first because its id is read last.
bool streaksSound() {
  const auto hole = GameLinks::the().hole();
  return hole && GameSettings::GreatShotBonusType() != GameSettings::GREAT_SHOT_NONE &&
         !PremiumItems::isLockedFromHole(PremiumItems::ITEMID_GREATSHOT, hole->id);
}

// A step for every card since the meter was first full; the cards that fill it again take none.
int ladderStep(int streak) {
  // With tiers of 7 and then 5 cards, streak 8 gives step 0 and streak 11 step 3. Streak 12 fills
  // the meter and is not asked for. At 13 the loop books the whole second tier, cards = 12 and
  // step = 4, and the result is 4 + 13 - 12 - 1 = 4: the ladder goes on without a gap.
  int cards = StreakFills::requirement(0), step = 0;
  for (int tier = 1; streak > cards + StreakFills::requirement(tier); ++tier) {
    step += StreakFills::requirement(tier) - 1;
    cards += StreakFills::requirement(tier);
  }
  return step + streak - cards - 1;
}

// Lowers a channel's volume frame by frame.
class Fade : public Object {
 public:
  Fade(Channel channel, double seconds) : _channel(std::move(channel)), _seconds(seconds) {}
  void setUp() override { TimeMan::frameListen(bind(&Fade::update)); }

 private:
  void update(UpdateEvent& event) {
    // A share of the starting volume, not of the current one, so the fall is linear: a frame of
    // 0.05 s in a fade of 0.5 s takes off a tenth.
    const double step = _startVolume * event.UpdateActualDelta / _seconds;
    const double volume = _channel->volume();
    // Once the rest is no larger than a step, the channel stops, so the volume is never set below
    // 0. A channel that starts at volume 0 stops at the first frame.
    if (step < volume) return _channel->setVolume(volume - step);
    _channel->stop();
    // Must name the same method as setUp, or the listener would stay and update would go on with a
    // stopped channel.
    TimeMan::stopFrameListen(bind(&Fade::update));
  }

  Channel _channel;
  double _seconds;
  // Must stay declared after _channel: members are initialized in the order of declaration, and
  // this one reads the channel just stored.
  double _startVolume = _channel->volume();
};

}  // namespace

void SoundEffects::init() {
  const auto packaged = [](const std::string& file) { return Platform::the().sound->packaged(file); };
  // Emptied first, since the ladder and the voices are appended to; a second init would otherwise
  // double them.
  table() = {};
  for (const auto& [id, file] : SoundFiles) table().byId[id] = packaged(file);
  for (int i = FirstLadderSound; i <= LastLadderSound; ++i) {
    table().ladder.push_back(packaged("streak" + std::to_string(i)));
  }
  for (std::size_t group = 0; group < std::size(FillVoices); ++group) {
    for (const char* file : FillVoices[group]) table().fillVoices[group].push_back(packaged(file));
  }
  // Comes after the loading because play looks Button up in the table.
  play(Button, 0);  // wakes the device before the first sound that counts
}

Source SoundEffects::getSound(std::string_view id) {
  const auto found = table().byId.find(id);
  return found == table().byId.end() ? nullptr : found->second;
}

Channel SoundEffects::play(std::string_view id, double volume, int extraRepeats, double startMs) {
  // Tested before the lookup, so an unknown name goes unreported while the sound is off.
  if (isSilent()) return nullptr;
  if (const Source sound = getSound(id))
    return sound->play(startMs, extraRepeats, Settings::EffectsVolume * volume, pitchOf(id));
  Console::warning("Unknown sound effect: " + std::string(id));
  return nullptr;
}

// A null channel is accepted, so the result of play can be passed on unchecked.
void SoundEffects::fadeOut(const Channel& channel, double seconds) {
  if (channel) make<Fade>(channel, seconds);
}

Channel SoundEffects::playRandomCardHit() {
  return play(anyOf(CardHits));
}

// Without streak sounds a random card hit will do. With them, a streak shorter than the first tier
// gets no channel: with a first tier of 7, streaks 1 to 6 return null.
Channel SoundEffects::playCardHit(int streak) {
  if (!streaksSound()) return playRandomCardHit();
  if (isSilent() || table().ladder.empty() || streak < StreakFills::requirement(0)) return nullptr;
  // Fills are taken out before the ladder is asked, because ladderStep counts no step for them.
  if (StreakFills::isFill(streak)) {
    const int groups = static_cast<int>(std::size(FillVoices));
    // count is at least 1 here, so the index cannot be negative. Fills 1, 2 and 3 use groups 0, 1
    // and 2, and fill 4 returns to group 0.
    const int group = (StreakFills::count(streak) - 1) % groups;
    return playAtPlayersVolume(anyOf(table().fillVoices[static_cast<std::size_t>(group)]));
  }
  // This is 14, the ladder's last index; longer streaks repeat the top sound. The lower bound
  // matters as well: isFill takes the tier sizes as set, while ladderStep uses at least 5. With
  // every tier set to 3, streak 5 is no fill and gives 5 - 5 - 1 = -1, which becomes 0.
  const int highest = LastLadderSound - FirstLadderSound;
  return playAtPlayersVolume(
      table().ladder.at(static_cast<std::size_t>(std::clamp(ladderStep(streak), 0, highest))));
}

// Outside a hole there is no pile to count, and nothing is played.
void SoundEffects::playCardDrawSound() {
  const auto hole = GameLinks::the().hole();
  if (hole) play(hole->drawPileCount < FewCards ? CardFlip5Cards : CardFlip);
}

void SoundEffects::playRandomBramwickFailSounds() {
  play(anyOf(FailVoices));
}
