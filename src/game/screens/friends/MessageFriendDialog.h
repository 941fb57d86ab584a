#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "framework/easing/Motion.h"
#include "game/kit/ui/PopUpDialog.h"

class Clip;
class FriendData;
class WhereAsked;

// Three ready-made lines that suit how the player and a friend stand; he picks one, and it goes to the friend
// as a push message. Who has not accepted push messages himself is asked to first. The profile card that
// leads here stays open beneath, and so does the panel beneath the card.
class MessageFriendDialog : public PopUpDialog {
 public:
  // Where the friend is on the map; how he did on a hole; and brags, which only close the dialog.
  static constexpr int FRIEND_MESSAGE_AHEAD = 1, FRIEND_MESSAGE_BEHIND = 2, FRIEND_MESSAGE_SAME = 3;
  static constexpr int FRIEND_MESSAGE_LEADER_NOT_COMPLETED = 4, FRIEND_MESSAGE_LEADER_HIGHER = 5,
                       FRIEND_MESSAGE_LEADER_LOWER = 6;
  static constexpr int FRIEND_MESSAGE_BRAG_AHEAD = 7, FRIEND_MESSAGE_BRAG_BEHIND = 8,
                       FRIEND_MESSAGE_BRAG_SAME = 9, FRIEND_MESSAGE_SELF_BRAG = 10;

  using Players = std::vector<std::shared_ptr<FriendData>>;

  // To the first of the players. An unknown type counts as FRIEND_MESSAGE_AHEAD, hole 0 as the player's
  // current one. The closure runs when the dialog has gone, or at once when there is none to answer.
  static std::shared_ptr<MessageFriendDialog> showDialog(int messageType, const Players& players, int holeId,
                                                         const Callback<>& closure = nullptr);

  MessageFriendDialog(int messageType, std::shared_ptr<FriendData> recipient, int holeId,
                      const Callback<>& closure);

 protected:
  void initDialog() override;

 private:
  struct Line {
    std::string text;
    std::shared_ptr<VortElement> target, check;
    Motion checkMotion;
  };

  void chooseTexts();
  void addLine(Line& line, int index, const Clip& art);
  void addButtons(const Clip& art);
  void onPickLine(Event& press);
  void onAction();
  void send(bool isSignedIn, const WhereAsked& asked);

  int _messageType;
  std::shared_ptr<FriendData> _recipient;
  int _holeId;
  std::array<Line, 3> _lines;
  Line* _picked = nullptr;
  std::shared_ptr<Button> _actionButton;
};
