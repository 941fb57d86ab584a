#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/kit/ui/DialogBase.h"

class Clip;
class HoleDescriptor;

// The sign at a course's star gate, whether the gate holds or has just opened: the course's name between
// three lines of text, one big button, and the way back to the map.
class CourseGateDialog : public DialogBase {
 public:
  using Hole = std::shared_ptr<HoleDescriptor>;

  explicit CourseGateDialog(Hole firstHole);

 protected:
  struct Wording {
    std::string above, below, question;  // of the course's name
  };
  std::shared_ptr<Clip> makeArt(int frame, const Wording& wording) const;
  // Answers the big button.
  std::shared_ptr<Button> convertArt(const std::shared_ptr<Clip>& art, std::vector<std::string> movingPieces,
                                     const ButtonStyle& style, const std::string& label,
                                     const Listener& onTap);

  Hole _hole;
  std::shared_ptr<VortElementContainer> _content;
};
