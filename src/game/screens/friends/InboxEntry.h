#pragma once

#include <string>

#include "game/screens/friends/GiftRow.h"

// A message in the inbox of the lives dialog, with a button that shows all of it.
class InboxEntry : public GiftRow {
 public:
  struct Message {
    std::string title, body;
    bool hasBeenRead = false;
    Callback<> show;
  };
  // What the campaign service and the server have for the player, and pushes that came while the game ran.
  static std::vector<Message> allMessages();

  InboxEntry(Sheet sheet, Message message)
      : GiftRow(std::move(sheet), Paper::Message), _message(std::move(message)) {}
  void setUp() override;

  // The beginning of a long text: its whole words within fifty letters, and "...".
  static std::string preview(const std::string& body);

 private:
  Message _message;
};
