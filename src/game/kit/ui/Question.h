#pragma once

#include <string_view>

#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GenericDialog2.h"

// The message box that is answered with YES or NO. The back key and the next box mean no.
//
//   Question::ask(L["LOG_OUT"], LoginHelper::getLoginName(), &LoginHelper::logout);
class Question : public Object, public MessageBox {
 public:
  // One of the two is called, once; its object is held weakly.
  static void ask(std::string_view title, std::string_view text, const Callback<>& onYes,
                  const Callback<>& onNo = nullptr);

  Question(std::string_view title, std::string_view text, const Callback<>& onYes, const Callback<>& onNo);
  void setUp() override;
  void close() override { answer(_onNo); }

 private:
  void answer(const Callback<>& given);

  const std::string _title, _text;
  const Callback<> _onYes, _onNo;
  std::shared_ptr<Dimmer> _dimmer;
  std::shared_ptr<GenericDialog2> _box;
};
