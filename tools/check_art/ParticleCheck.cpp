/*
 * Reads the particle files that the names list and reports what they lack or set out of range. A
 * file that can't be loaded gets one fault and is skipped. Otherwise checkElements looks for the
 * attributes in the table, then checkValues tests limits and blending. Both add to the same faults
 * and neither stops the other, so one file can earn several lines.
 */
#include "ParticleCheck.h"

#include <array>
#include <pugixml.hpp>
#include <span>
#include <utility>

namespace {

// One row for each Kind, in the order of that enum, which serves as the index. Empty strings fill
// up the shorter rows.
constexpr std::array Attributes = {std::array{"value", "", "", ""}, std::array{"x", "y", "", ""},
                                   std::array{"red", "green", "blue", "alpha"}};
enum Kind { Value, Vector, Color };

constexpr std::pair<const char*, Kind> Elements[] = {
    {"emitterType", Value},
    {"maxParticles", Value},
    {"particleLifeSpan", Value},
    {"particleLifespanVariance", Value},
    {"sourcePositionVariance", Vector},
    {"gravity", Vector},
    {"startParticleSize", Value},
    {"startParticleSizeVariance", Value},
    {"finishParticleSize", Value},
    {"FinishParticleSizeVariance", Value},
    {"angle", Value},
    {"angleVariance", Value},
    {"rotationStart", Value},
    {"rotationStartVariance", Value},
    {"rotationEnd", Value},
    {"rotationEndVariance", Value},
    {"speed", Value},
    {"speedVariance", Value},
    {"radialAcceleration", Value},
    {"radialAccelVariance", Value},
    {"tangentialAcceleration", Value},
    {"tangentialAccelVariance", Value},
    {"maxRadius", Value},
    {"maxRadiusVariance", Value},
    {"minRadius", Value},
    {"rotatePerSecond", Value},
    {"rotatePerSecondVariance", Value},
    {"startColor", Color},
    {"startColorVariance", Color},
    {"finishColor", Color},
    {"finishColorVariance", Color},
    {"blendFuncSource", Value},
    {"blendFuncDestination", Value},
};

constexpr double MaxParticles = 8192;
constexpr double ShortestLifeSeconds = 0.034;  // two frames; shorter ones are born dead
constexpr int BlendOne = 1;
constexpr int BlendSourceAlpha = 770;
constexpr int BlendOneMinusSourceAlpha = 771;

void checkElements(const pugi::xml_node& root, const std::string& name, Faults& faults) {
  for (const auto& [element, kind] : Elements) {
    for (const char* attribute : Attributes[kind]) {
      if (!*attribute) continue;
      const pugi::xml_attribute found = root.child(element).attribute(attribute);
      constexpr double None = -1e30;
      // A missing element yields an empty attribute too, so this one test covers both cases.
      if (found.as_double(None) == None || found.empty())
        faults.push_back(name + ": " + element + " has no " + attribute);
    }
  }
}

void checkValues(const pugi::xml_node& root, const std::string& name, Faults& faults) {
  // What is missing reads as 0 here, so a file without maxParticles is reported by checkElements
  // and again below.
  const auto value = [&](const char* element) { return root.child(element).attribute("value").as_double(); };
  if (value("maxParticles") < 1 || value("maxParticles") > MaxParticles)
    faults.push_back(name + ": maxParticles must be 1 to 8192");
  // The variance can shorten a life by its full amount: 0.5 s with a variance of 0.48 s leaves
  // 0.02 s, which is too short.
  if (value("particleLifeSpan") - value("particleLifespanVariance") < ShortestLifeSeconds)
    faults.push_back(name + ": some particles live shorter than 0.034 s and never show");

  const int source = static_cast<int>(value("blendFuncSource"));
  const int destination = static_cast<int>(value("blendFuncDestination"));
  // Light is added to what lies behind it, which stays undimmed because the destination factor is
  // 1.
  const bool light = destination == BlendOne && (source == BlendOne || source == BlendSourceAlpha);
  if (!light && !(source == BlendOne && destination == BlendOneMinusSourceAlpha))
    faults.push_back(name + ": blend factors must be 1 and 771, for light 1 and 1 or 770 and 1");
  // The colour test below matters only where the background is dimmed by the particle's alpha.
  if (destination != BlendOneMinusSourceAlpha) return;
  for (const char* element : {"startColor", "finishColor"}) {
    const pugi::xml_node color = root.child(element);
    const double alpha = color.attribute("alpha").as_double();
    for (const char* channel : {"red", "green", "blue"})
      if (color.attribute(channel).as_double() > alpha + 0.001)
        faults.push_back(name + ": " + element + " isn't multiplied by its alpha (" + channel + ")");
  }
}

}  // namespace

void checkParticles(const Names& names, const std::string& package, Faults& faults) {
  for (const std::string name : names["particles"]) {
    pugi::xml_document document;
    if (!document.load_file((package + "/data/particles/" + name + ".pex").c_str())) {
      faults.push_back("particles: " + name + ".pex is missing or no XML");
      continue;
    }
    checkElements(document.document_element(), name, faults);
    checkValues(document.document_element(), name, faults);
  }
}
