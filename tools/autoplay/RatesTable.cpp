/*
 * Turns finished trials into Markdown: a table of the gates between courses and a table with a row
 * for each hole. The gate figures come from simulated careers, which draw plays at random from the
 * trials' results, win the holes in order and replay old ones until a gate opens. The hole rows
 * are read straight from the trials and the rules. Rates are fractions up to the moment they are
 * printed, when percent makes whole numbers of them. Trial::among has to find a trial for each
 * hole and skill asked for.
 */
#include "autoplay/RatesTable.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numeric>
#include <stdexcept>

#include "autoplay/Tuning.h"
#include "game/core/settings/HoleSettings.h"
#include "platform/core/Random.h"
#include "platform/data/ValueCodec.h"

namespace {

// Rounds halves away from zero, so 0.125 gives 13; a negative relief keeps its sign.
long percent(double rate) {
  return std::lround(rate * 100);
}

std::vector<int> starScores(HoleRules& rules, int hole) {
  return rules.hole(hole).at("star_criteria").get<std::vector<int>>();
}

// HoleSettings parses the entry here, so the table shows the number that the game's own class
// holds for the hole.
int starsToEnter(HoleRules& rules, int hole) {
  HoleSettings settings(hole);
  settings.initFromJSONObject(valueFromJson(rules.hole(hole)).map());
  return settings.unlockStars;
}

// A player's way over the map, made of plays picked by chance from the trials.
class Career {
 public:
  Career(HoleRules& rules, const std::vector<Trial>& trials, std::size_t skill, std::uint64_t seed)
      : _rules(rules), _trials(trials), _skill(skill), _random(seed) {}

  // Goes on from the holes already won, so a career can be led from gate to gate. A win below the
  // lowest star score brings no star and is tried again like a loss. After MostTries the hole is
  // entered with 0 stars, which keeps a hopeless one from looping forever.
  void winHolesUpTo(int last) {
    while (static_cast<int>(_stars.size()) < last) {
      const int hole = static_cast<int>(_stars.size()) + 1;
      int stars = 0;
      for (int tries = 0; stars == 0 && tries < MostTries; ++tries) stars = play(hole);
      _stars.push_back(stars);
    }
  }

  // Goes round the holes that lack a star. How many plays that took.
  int replayUntil(int wanted) {
    int plays = 0;
    // Wants at least one hole won before, since the index wraps at the number of holes. Each call
    // starts again at hole 1.
    for (std::size_t i = 0; stars() < wanted && plays < MostTries; i = (i + 1) % _stars.size()) {
      // A hole with all its stars is passed over and doesn't count as a play.
      if (_stars[i] == AllStars) continue;
      // A worse replay takes no stars away.
      _stars[i] = std::max(_stars[i], play(static_cast<int>(i) + 1));
      ++plays;
    }
    return plays;
  }

  int stars() const { return std::accumulate(_stars.begin(), _stars.end(), 0); }

 private:
  static constexpr int AllStars = 3, MostTries = 999;

  // The stars of one play drawn at random: 0 for a loss, else the number of star scores reached.
  // With scores of 1000, 2000 and 3000, a win with 2500 gives 2. The trial must have results, and
  // a draw of 0.5 among 400 of them takes the one at index 200.
  int play(int hole) {
    const auto& results = Trial::among(_trials, hole, _skill).results;
    const HoleResult& result =
        results[static_cast<std::size_t>(_random.next() * static_cast<double>(results.size()))];
    const auto isReached = [&](int score) { return result.isWon && result.score >= score; };
    return static_cast<int>(std::ranges::count_if(starScores(_rules, hole), isReached));
  }

  HoleRules& _rules;
  const std::vector<Trial>& _trials;
  const std::size_t _skill;
  SeededRandom _random;
  std::vector<int> _stars;  // of holes 1, 2 ...
};

// How much easier the hole is for a fair player than the last three before it.
double reliefAt(int hole, const std::vector<Trial>& trials) {
  constexpr int Before = 3;
  double sum = 0;
  for (int i = 1; i <= Before; ++i) sum += Trial::among(trials, hole - i, Skill::Fair).winRate();
  return Trial::among(trials, hole, Skill::Fair).winRate() - sum / Before;
}

void writeGates(std::ostream& output, HoleRules& rules, const std::vector<Trial>& trials) {
  constexpr int Careers = 200;
  output
      << "## The gates\n\nThe stars with which a player comes to a gate, having won each hole once and "
         "replayed only for earlier gates,\nand the plays of old holes that he needs to pass it: the means "
         "of "
      << Careers
      << " such ways over the map. Relief: how many more of a\nhundred plays a fair player wins behind "
         "the gate than in the three holes before it.\n\n"
         "| Before hole | Asks for | Stars of beginner | Replays | Stars of fair | Replays | Stars of "
         "good | Replays | Relief |\n"
         "|--:|--:|--:|--:|--:|--:|--:|--:|--:|\n";
  // The careers outlive the loop over the gates, so stars from replays at one gate still count at
  // the next.
  std::vector<std::vector<Career>> careers(Skill::All.size());
  for (std::size_t skill = 0; skill < careers.size(); ++skill) {
    // The seeds are the same for each skill and each run, so the same trials give the same table.
    for (int seed = 1; seed <= Careers; ++seed) careers[skill].emplace_back(rules, trials, skill, seed);
  }
  // A gate is the first hole of a course after the first: with ten holes to a course, 11, 21 and
  // so on.
  for (int gate = HolesPerCourse + 1; gate <= LastHole; gate += HolesPerCourse) {
    const int wanted = starsToEnter(rules, gate);
    output << "| " << gate << " | " << wanted;
    for (auto& ofSkill : careers) {
      double stars = 0, replays = 0;
      for (Career& career : ofSkill) {
        career.winHolesUpTo(gate - 1);
        // Read before the replays, because the column tells with how many stars the player
        // arrives.
        stars += career.stars();
        replays += career.replayUntil(wanted);
      }
      output << " | " << std::lround(stars / Careers) << " | " << std::lround(replays / Careers);
    }
    output << " | " << percent(reliefAt(gate, trials)) << " |\n";
  }
}

void writeHole(std::ostream& output, HoleRules& rules, const std::vector<Trial>& trials,
               const std::vector<Trial>& unaware, int hole) {
  const Json& entry = rules.hole(hole);
  // The return type is spelled out because plain auto would copy the trial with all its results at
  // each call.
  const auto trial = [&](std::size_t skill) -> const Trial& { return Trial::among(trials, hole, skill); };
  const Trial& fair = trial(Skill::Fair);
  output << "| " << hole << " | " << entry.at("layouts").size() << " | "
         << entry.value("draw_pile_count", DefaultPile) << " | " << entry.value("challenge", "clearTab");
  if (entry.contains("challenge_param")) output << " " << entry.at("challenge_param");
  output << " | ";
  // Both branches must fill two cells. Without a trial of the unaware player the single bar closes
  // the first cell and leaves the second empty, so the later columns stay in place.
  if (const auto found = std::ranges::find(unaware, hole, &Trial::hole); found != unaware.end())
    output << percent(found->metRate()) << " | " << percent(fair.meanOfWins(&HoleResult::partWhenMet));
  else
    output << "|";
  output << " | " << Skill::All[aimOf(hole).skill].name << " " << percent(aimOf(hole).winRate);
  for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
    output << " | " << percent(trial(skill).winRate());
  for (const auto mode : {&HoleResult::fires, &HoleResult::flawlessRuns, &HoleResult::tarvos})
    output << " | " << percent(fair.partOfPlaysWith(mode));
  output << " | " << std::lround(fair.meanOfWins(&HoleResult::seconds));
  const auto stars = starScores(rules, hole);
  // The heading has three columns for these, so each hole needs just three star scores. The last
  // of them is taken as the one for three stars below.
  for (const int score : stars) output << " | " << score;
  for (const std::size_t skill : {Skill::Fair, Skill::Good})
    output << " | " << percent(trial(skill).partOfWinsWith(stars.back()));
  output << " |\n";
}

}  // namespace

void writeHoles(std::ostream& output, HoleRules& rules, const std::vector<Trial>& trials,
                const std::vector<Trial>& unaware) {
  output << "| Hole | Tableaus | Draw pile | Challenge | By accident | Met after | Aim | Won by beginner | "
            "fair | good | Fire | Flawless | Tarvo | Seconds | Stars at | | | Three stars: fair | good |\n"
            "|--:|--:|--:|:--|--:|--:|:--|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|\n";
  // Picking the fair trials alone gives each hole one row, in the order of the trials.
  for (const Trial& trial : trials) {
    if (trial.skill == Skill::Fair) writeHole(output, rules, trials, unaware, trial.hole);
  }
}

void writeTable(HoleRules& rules, const std::vector<Trial>& trials, const std::vector<Trial>& unaware,
                const std::string& file) {
  // Counted over all skills together: 60 gifts in 400 plays are printed as 15 in a hundred.
  double gifts = 0, plays = 0;
  for (const Trial& trial : trials) {
    for (const HoleResult& result : trial.results) gifts += result.giftsSpent;
    plays += static_cast<double>(trial.results.size());
  }
  std::ofstream output(file);
  // The number of plays is that of the first trial and stands for all of them, so the trials must
  // not be empty and should be equally long.
  output << "# How the holes play\n\nMade by `autoplay tune`: a beginner, a fair and a good player "
            "(`tools/autoplay/Skill.h`) play each hole "
         << trials.front().results.size()
         << " times, with\ncritters, hazards and streak cards, and pursue its challenge. They buy nothing, "
            "and spend "
         << percent(gifts / plays)
         << " free power-ups in a hundred plays.\nThese are other deals than those to which the rules were "
            "fitted.\n\n";
  writeGates(output, rules, trials);
  output << "\n## The holes\n\nOf a hundred:\n\n"
            "- By accident: tries of a fair player who doesn't look at the challenge, and yet meets it.\n"
            "- Met after: the hole's cards that are gone when a fair player meets the challenge.\n"
            "- Won: tries, cleared with the challenge met.\n"
            "- Fire, Flawless, Tarvo: a fair player's tries that enter the mode.\n"
            "- Three stars: wins.\n\n"
            "Seconds are those of a fair player's win.\n\n";
  writeHoles(output, rules, trials, unaware);
  // The stream keeps quiet about errors until asked. This one check catches a file that didn't
  // open as well as a write that failed.
  if (!output.flush()) throw std::runtime_error("can't write " + file);
}
