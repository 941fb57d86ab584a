/*
 * Collects the registered features and lets those that can describe themselves write into one JSON
 * object.
 */
#include "drive/Feature.h"

#include "platform/data/Json.h"

namespace {

std::vector<Feature>& features() {
  // Made on first use, as registrations in other files may run earlier in static initialization.
  static std::vector<Feature> added;
  return added;
}

}  // namespace

bool Feature::add(Feature feature) {
  features().push_back(std::move(feature));
  return true;
}

const std::vector<Feature>& Feature::all() {
  return features();
}

Json describeGame() {
  Json state = Json::object();
  for (const Feature& feature : features()) {
    if (feature.describe) feature.describe(state);
  }
  return state;
}
