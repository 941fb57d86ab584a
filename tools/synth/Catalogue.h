// Every sound that the project knows: effects from recipes/*.json and music from scores/*.txt.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "synth/Layer.h"
#include "synth/Score.h"
#include "synth/SoundFile.h"

namespace synth {

struct Piece {
  std::string name;
  std::string source;                 // the file that describes it, such as "cards.json"
  std::variant<Json, Score> content;  // a recipe or a score

  bool endless() const;
  Format format() const;
};

class Catalogue {
 public:
  // Throws std::runtime_error naming the file or sound at fault.
  explicit Catalogue(const std::string& folder);

  // The long ones first, so that none is left to the end.
  const std::vector<Piece>& pieces() const { return _pieces; }
  Stereo render(const Piece& piece) const;
  const Instruments& instruments() const { return _instruments; }

 private:
  void add(Piece piece);

  Instruments _instruments;
  std::vector<Piece> _pieces;
};

}  // namespace synth
