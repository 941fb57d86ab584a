#include "game/services/marketing/EventUtils.h"

#include "game/services/purchases/InAppProduct.h"
#include "platform/data/Json.h"

namespace {

constexpr std::size_t MaxLines = 1000;

std::vector<std::string>& lines() {
  static std::vector<std::string> lines;
  return lines;
}

void write(std::string line) {
  if (lines().size() == MaxLines) lines().erase(lines().begin());
  lines().push_back(std::move(line));
}

std::string describe(const Value& value) {
  return value.kind() == Value::Kind::Text ? value.text() : Json(value.number()).dump();
}

}  // namespace

void EventUtils::customEvent(const std::string& name, int value, int level,
                             const std::array<std::string, 3>& details, const ValueMap& figures) {
  std::string line = name + " " + std::to_string(value) + " level " + std::to_string(level);
  for (const std::string& detail : details) {
    if (!detail.empty()) line += " [" + detail + "]";
  }
  for (const auto& figure : figures) line += " " + figure.key + "=" + describe(figure.value);
  write(std::move(line));
}

void EventUtils::logLevelStart(const std::string& hole) {
  write("level start " + hole);
}

void EventUtils::logLevelFinished(const std::string& hole) {
  write("level finished " + hole);
}

void EventUtils::logPurchaseAttempt(const InAppProduct& product, const std::string& interstitial) {
  write("purchase attempt " + product.SKU + " [" + interstitial + "]");
}

void EventUtils::logPurchaseComplete(const InAppProduct& product, const std::string& interstitial) {
  write("purchase complete " + product.SKU + " [" + interstitial + "]");
}

void EventUtils::logPurchaseFailed(const InAppProduct& product) {
  write("purchase failed " + product.SKU);
}

std::string EventUtils::powerupNameToEventName(const std::string& name) {
  if (name == "plus5") return "5_card";
  if (name == "xray") return "x_ray_vision";
  if (name == "antihazard") return "anti_hazard";
  return name;
}

const std::vector<std::string>& EventUtils::log() {
  return lines();
}
