/*
 * Plays holes and layouts that the map doesn't have and prints what came of it. Each survey puts
 * its holes into the rules in the places of map holes, has playMany fill the trials, and reads the
 * results by their position, since a trial only knows the place it was played in. Daily holes and
 * tournaments share playGuests; layouts fill their own batches.
 */
#include "autoplay/Surveys.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>

#include "autoplay/Tuning.h"
#include "game/core/settings/HoleLayoutsEmbedded.h"
#include "standin/Server.h"

namespace {

// Plays holes that are on no map in the places of some that are. The trials are three a hole, from the worst
// skill to the best.
std::vector<Trial> playGuests(HoleRules rules, const Json& guests, const Practice& practice) {
  constexpr int FirstPlace = 23, Places = 7;  // holes without a lesson
  std::vector<Trial> all;
  // A batch holds at most as many guests as there are places: 16 guests are played as 7, 7 and 2.
  // The next batch overwrites the places, so each is played to its end before that.
  for (std::size_t next = 0; next < guests.size();) {
    std::vector<Trial> trials;
    for (int place = FirstPlace; place < FirstPlace + Places && next < guests.size(); ++place, ++next) {
      Json guest = guests[next];
      // The guest's own id would not match the place it is played in.
      guest["id"] = place;
      // The rules came by value, so the caller's map stays as it was.
      rules.hole(place) = guest;
      for (std::size_t skill = 0; skill < Skill::All.size(); ++skill)
        trials.push_back({.hole = place, .skill = skill});
    }
    playMany(trials, practice, rules.document());
    all.insert(all.end(), trials.begin(), trials.end());
  }
  return all;
}

// Of winning every hole once; none if one was never won.
std::vector<double> totalsOfFirstWins(const std::vector<Trial>& holes, int tries) {
  std::vector<double> totals;
  // For each hole, where to look for its next win. Results that run lost, 300, lost, 500 give 300
  // to the first total, 500 to the second and 300 again to the third.
  std::vector<std::size_t> next(holes.size());
  for (int i = 0; i < tries; ++i) {
    double total = 0;
    for (std::size_t hole = 0; hole < holes.size(); ++hole) {
      const auto& results = holes[hole].results;
      // Without this a hole that was never won would keep the search below going forever.
      if (std::ranges::none_of(results, &HoleResult::isWon)) return {};
      while (!results[next[hole] % results.size()].isWon) ++next[hole];
      total += results[next[hole]++ % results.size()].score;
    }
    totals.push_back(total);
  }
  return totals;
}

}  // namespace

void surveyDailyHoles(const HoleRules& rules, const Practice& practice) {
  const Json offer = standin::Server::offer("daily");
  Json holes = Json::array();
  for (const Json& daily : offer["holes"]) {
    // The common settings come first, so that those of the day override them.
    holes.push_back(offer["everyHole"]);
    holes.back().update(daily);
  }
  const auto trials = playGuests(rules, holes, practice);
  for (std::size_t i = 0; i < trials.size(); ++i) {
    const Trial& trial = trials[i];
    // There are three trials a day, so index 4 belongs to day 4 / 3 + 1 = 2. Printing name.data()
    // relies on the names being literals, which end in a zero.
    std::printf("day %d, %s: wins %.0f %%, scores %d\n", static_cast<int>(i / Skill::All.size()) + 1,
                Skill::All[trial.skill].name.data(), 100 * trial.winRate(), trial.winningScore(0.5));
  }
}

void surveyTournaments(const HoleRules& rules, const Practice& practice) {
  const Json offer = standin::Server::offer("tournaments");
  for (const Json& event : offer["events"]) {
    const std::string course = event["course"];
    const auto trials = playGuests(rules, standin::Server::offer("courses/" + course)["holes"], practice);
    const Json& rivals = event["rivals"];
    const double lowest = rivals["lowest"], highest = rivals["highest"];
    for (std::size_t skill = 0; skill < Skill::All.size(); ++skill) {
      std::vector<Trial> own = trials;
      // Leaves one trial a hole, so that a total counts each hole once.
      std::erase_if(own, [skill](const Trial& trial) { return trial.skill != skill; });
      double sum = 0, firstPlaces = 0;
      const auto totals = totalsOfFirstWins(own, practice.plays);
      for (const double total : totals) {
        sum += total;
        // Takes the rivals' scores as spread evenly from lowest to highest, which makes this the
        // chance to beat one of them; the power below is the chance to beat all. With 1000 to 3000
        // a total of 2500 gives 0.75, and against 4 rivals about 0.32.
        const double aboveOne = std::clamp((total - lowest) / (highest - lowest), 0.0, 1.0);
        firstPlaces += std::pow(aboveOne, rivals["count"].get<int>());
      }
      // With no totals this prints zeros instead of dividing by zero.
      const double tries = std::max<double>(1, static_cast<double>(totals.size()));
      std::printf("%s, %s: comes first in %.0f %%, scores %.0f\n", course.c_str(),
                  Skill::All[skill].name.data(), 100 * firstPlaces / tries, sum / tries);
    }
  }
}

void surveyLayouts(HoleRules rules, const Practice& practice) {
  constexpr int LastLayout = 999, MoreThanEnough = 90;
  constexpr int FirstPlace = 3;  // before it the draw pile never ends
  std::vector<int> layouts;
  for (int id = 0; id <= LastLayout; ++id) {
    // The file is only opened to see whether it exists; numbers without a layout are skipped.
    if (std::ifstream(practice.packageFolder + "/data/" + HoleLayoutsEmbedded::generatePath(id)))
      layouts.push_back(id);
  }
  for (std::size_t next = 0; next < layouts.size();) {
    // Trial i of the batch played layout first + i, whatever hole it stood in.
    const std::size_t first = next;
    std::vector<Trial> trials;
    for (int hole = FirstPlace; hole <= LastHole && next < layouts.size(); ++hole, ++next) {
      rules.hole(hole) = {{"id", hole}, {"layouts", {layouts[next]}}, {"draw_pile_count", MoreThanEnough}};
      trials.push_back({.hole = hole, .skill = Skill::Beginner});
    }
    playMany(trials, practice, rules.document());
    for (std::size_t i = 0; i < trials.size(); ++i) {
      std::vector<int> draws;
      // A play that wasn't cleared counts as the whole pile, so failures push the quantiles up
      // instead of dropping out.
      for (const HoleResult& result : trials[i].results)
        draws.push_back(result.isCleared ? result.cardsDrawn : MoreThanEnough);
      std::printf("%d %d %d\n", layouts[first + i], quantile(draws, 0.5), quantile(draws, 0.9));
    }
  }
}
