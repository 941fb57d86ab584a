/*
 * Asks in a box over a dimmer; YES, NO and a close from outside all end in answer, which takes
 * everything down before it calls back.
 */
#include "game/kit/ui/Question.h"

#include <utility>

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/Dimmer.h"

void Question::ask(std::string_view title, std::string_view text, const Callback<>& onYes,
                   const Callback<>& onNo) {
  GenericDialog::closeOpenDialog();
  OpenStack::push(make<Question>(title, text, onYes, onNo));
}

Question::Question(std::string_view title, std::string_view text, const Callback<>& onYes,
                   const Callback<>& onNo)
    : _title(title), _text(text), _onYes(onYes.weak()), _onNo(onNo.weak()) {}

void Question::setUp() {
  // The buttons hold the question, as the player sees it until it is answered.
  const auto yes =
      GenericDialog2::buildButton(L["YES"], [question = self(this)] { question->answer(question->_onYes); });
  const auto no = GenericDialog2::buildButton(L["NO"], [question = self(this)] { question->close(); });
  yes->name = "yes";
  no->name = "no";
  _dimmer = Dimmer::addDimmer();
  _box = make<GenericDialog2>(_title, _text, GenericDialog2::Buttons{yes, no});
  _box->show();
}

void Question::answer(const Callback<>& given) {
  // Leaving the stack may drop the last hold on the question, and `given` still refers to one of
  // its members.
  const auto keepAlive = self(this);
  if (!_box) return;
  OpenStack::remove(*this);
  // Emptied before the box closes, so that a second answer finds no box and returns.
  std::exchange(_box, nullptr)->close();
  _dimmer->clear();
  given();
}
