#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/ui/DialogBase.h"

class ButtonBase;
class Clip;
class DisplayObject;
class RisingSign;
class VortTextRendered;
class VortTextureAtlas;

// What scorecard and leaderboard share: the board with the event's name and a countdown, the way back to the
// map, the button for the prizes, and the sign that leads on. While one is open the map is down.
class TournamentDialog : public DialogBase {
 public:
  explicit TournamentDialog(TournamentEvent::Ptr event) : _event(std::move(event)) {}

  const TournamentEvent::Ptr& event() const { return _event; }

  void leave();  // closes for another screen: the map stays down

 protected:
  static constexpr Point RestingPlace{140, 120};
  static constexpr double SignDelay = 0.8;  // seconds after `show`

  static std::string endsInText(int seconds);
  static void returnToMap();

  // The steps of `initDialog`: the art, then whatever stands in for its pieces, then the conversion.
  std::shared_ptr<Clip> makeArt(int frame);
  std::shared_ptr<VortTextRendered> addLiveText(const Clip& art, std::string_view field);
  std::shared_ptr<Button> addButton(const std::string& name, const Clip& art, DisplayObject& placeholder,
                                    const ButtonStyle& style, std::optional<std::string> label,
                                    const Listener& onTap);
  void makeSign(const Clip& art, int look, const std::string& labelKey, const Listener& onTap);
  void convertArt(const std::shared_ptr<Clip>& art, std::vector<std::string> movingPieces);
  std::shared_ptr<ButtonBase> pieceToButton(const std::string& piece, const Listener& onTap);

  void addToScene() override;
  void setInput(bool takesTaps);  // none until the board has arrived
  void onLeaving() override;
  void cleanup() override;

  TournamentEvent::Ptr _event;
  std::shared_ptr<VortElementContainer> _content;
  std::shared_ptr<VortTextRendered> _countdown;
  std::shared_ptr<RisingSign> _sign;  // or none
  Gate::Hold _noStripTaps;            // on the way to a hole or another screen

 private:
  void onClickPrizes();

  std::shared_ptr<VortTextureAtlas> _atlas;
  bool _returnsToMap = true;  // when it closes
};
