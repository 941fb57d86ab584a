/*
 * Lays a form out from top to bottom and hands back what was entered. _bottom is the running edge:
 * each add method places its nodes below it and moves it on, and the paper is drawn last, when the
 * height is known. Visible fields get an Input, in the form's order, and submit relies on that
 * order to join them with the hidden ones. A click on a button and the Enter key both end in
 * submit, which calls the handler; Tab moves the focus around the inputs.
 */
#include "platform/web/FormPanel.h"

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

namespace {

// In units, of which the display is 768 high.
constexpr double UnitsHigh = 768;
constexpr double CardWidth = 580, Padding = 36, InnerWidth = CardWidth - 2 * Padding;
constexpr double Gap = 14, RowHeight = 54, Corner = 20;
constexpr std::uint32_t Ink = 0x1F2A37, PaleInk = 0x5B6777, Edge = 0xC3CCD8, Accent = 0x2563C9,
                        White = 0xFFFFFF;

// The edge is a full box under a smaller one, of which a rim of 2 units stays in sight. The face's
// corner measure shrinks by 4, from 20 to 16, just as its width and height do.
void addBox(Shape& shape, const Rect& area, std::uint32_t edge, std::uint32_t face) {
  constexpr double Line = 2;
  shape.roundedRectangle(area, Corner, Corner, {.color = edge});
  shape.roundedRectangle({area.x + Line, area.y + Line, area.width - 2 * Line, area.height - 2 * Line},
                         Corner - 2 * Line, Corner - 2 * Line, {.color = face});
}

// One line in the middle of a row's height.
void placeInRow(TextField& text, const Rect& row, const TextFormat& format) {
  constexpr double Size = 22, LineHeight = 30, Inset = 12;
  text.setDefaultTextFormat(TextFormat{.font = "_sans", .size = Size}.with(format));
  text.setBox(row.width - 2 * Inset, LineHeight);
  text.setX(row.x + Inset);
  // With a row of 54 and a line of 30 the text begins 12 below the row's top.
  text.setY(row.y + (row.height - LineHeight) / 2);
}

}  // namespace

struct FormPanel::Lettering {
  double size;
  std::uint32_t color;
  bool isBold = false;
};

// A secret shows as dots, and is edited at its end only.
class FormPanel::Input : public TextField {
 public:
  explicit Input(bool isSecret) : _isSecret(isSecret) {}

  // For a secret, text() holds only the dots, so values must be read through here.
  const std::string& value() const { return _isSecret ? _secret : text(); }

  bool typeText(std::string_view typed) override {
    if (!_isSecret) return TextField::typeText(typed);
    _secret += typed;
    showDots();
    return true;
  }

  bool typeKey(int keyCode) override {
    if (!_isSecret) return TextField::typeKey(keyCode);
    // Any other key is left unhandled for a secret. Backspace takes a whole UTF-8 letter: for "é",
    // the bytes C3 A9, the loop drops A9 and the line behind it C3.
    if (keyCode != key::Backspace) return false;
    while (!_secret.empty() && !beginsLetter(_secret.back())) _secret.pop_back();
    if (!_secret.empty()) _secret.pop_back();
    showDots();
    return true;
  }

 private:
  // In UTF-8 the bytes that continue a letter have the form 10xxxxxx, and no first byte has.
  static bool beginsLetter(char byte) { return (byte & 0xC0) != 0x80; }

  void showDots() {
    std::string dots;
    for (const char byte : _secret) dots += beginsLetter(byte) ? "•" : "";
    setText(dots);
    setCaret(length());
  }

  bool _isSecret;
  std::string _secret;
};

FormPanel::FormPanel(Form form, const Handler& onButton)
    : _form(std::move(form)), _onButton(onButton.weak()) {}

void FormPanel::setUp() {
  // The paper joins first, to lie behind everything, but is drawn at the end of this method. The
  // card comes next, so that the field boxes lie under labels and inputs.
  const auto paper = make<Shape>();
  addChild(paper);
  addChild(_card = make<Shape>());
  // 36 - 14 = 22: the first line adds Gap again and so begins exactly at Padding.
  _bottom = Padding - Gap;
  addLine(_form.title, {32, Ink, true});
  for (const std::string& line : _form.lines) addLine(line, {21, Ink});
  for (const Form::Field& field : _form.fields) addField(field);
  addButtons();
  addLine(_form.smallPrint, {18, PaleInk});

  const Rect area = {0, 0, CardWidth, _bottom + Padding - Gap / 2};
  // A faint shadow, 7 units lower than the white sheet that covers the rest of it.
  paper->roundedRectangle({0, Gap / 2, area.width, area.height}, 2 * Corner, 2 * Corner, {.alpha = 0.2});
  paper->roundedRectangle(area, 2 * Corner, 2 * Corner, {.color = White});
  addEventListener("keyDown", bind(&FormPanel::onKey));
}

void FormPanel::addLine(const std::string& text, const Lettering& lettering) {
  // An absent title, label or small print leaves no gap.
  if (text.empty()) return;
  const auto line = make<TextField>();
  line->setDefaultTextFormat({.font = "_sans",
                              .size = lettering.size,
                              .color = lettering.color,
                              .bold = lettering.isBold,
                              .leading = 3});
  line->setMultiline(true);
  line->setWordWrap(true);
  line->setBox(InnerWidth, lettering.size);
  // The given height is only a start; the field grows with its wrapped text. That is why _bottom
  // reads the height after setText.
  line->setAutoSize(AutoSize::Left);
  line->setText(text);
  line->setX(Padding);
  line->setY(_bottom + Gap);
  addChild(line);
  _bottom = line->y() + line->height();
}

void FormPanel::addField(const Form::Field& field) {
  // A hidden field has no entry in _inputs. submit must skip the same kind, or values would go to
  // the wrong names.
  if (field.kind == Form::Field::Kind::Hidden) return;
  addLine(field.label, {18, PaleInk, true});
  const Rect row = {Padding, _bottom + Gap / 4, InnerWidth, RowHeight};
  addBox(*_card, row, Edge, 0xF5F7FA);
  const auto input = _inputs.emplace_back(make<Input>(field.kind == Form::Field::Kind::Secret));
  input->name = field.name;
  placeInRow(*input, row, {.color = Ink});
  input->setInput(true);
  // Goes through typeText, not setText, so that a secret given by the page is kept in _secret and
  // shown as dots.
  if (!field.value.empty()) input->typeText(field.value);
  addChild(input);
  _bottom = row.bottom();
}

// Two side by side, the main one on the right; more of them one below the other.
void FormPanel::addButtons() {
  // For a pair each width is (508 - 14) / 2 = 247. The main button starts at 36 + 247 + 14 = 297
  // and ends at 544, which leaves Padding on the right.
  const bool isPair = _form.buttons.size() == 2;
  const double width = isPair ? (InnerWidth - Gap) / 2 : InnerWidth;
  _bottom += Gap;
  for (const Form::Button& description : _form.buttons) {
    // Compares addresses, so the loop has to run over the form's own buttons by reference, not
    // over copies.
    const bool isMain = &description == &_form.buttons.front();
    // In a pair only the main button, which comes first, opens a row; the other one uses the same
    // row.
    if (isMain || !isPair) _bottom += Gap + RowHeight;
    const Rect row = {Padding + (isPair && isMain ? width + Gap : 0), _bottom - RowHeight, width, RowHeight};
    const auto face = make<Shape>();
    addBox(*face, row, isMain ? Accent : Edge, isMain ? Accent : White);
    const auto label = make<TextField>();
    placeInRow(*label, row, {.color = isMain ? White : Ink, .bold = true, .align = TextAlign::Center});
    label->setText(description.label);

    const auto button = make<DisplayContainer>();
    button->name = description.name;
    button->mouseChildren = false;
    button->handCursor = true;
    button->addChild(face);
    button->addChild(label);
    button->addEventListener("click", bind(&FormPanel::onButton));
    addChild(button);
  }
  _bottom += Gap / 2;
}

void FormPanel::centerIn(const Rect& px) {
  // Measures what setUp has laid out, shadow included. The position below counts on these bounds
  // beginning at 0, 0, where the paper does.
  const Rect card = localBounds();
  // The first limit, height / 696, keeps a small card from being blown up; the other two make a
  // large one fit with some room around it. In 1024 x 768 a card of 580 x 400 gets the least of
  // 1.10, 1.66 and 1.76, and one 900 high gets 768 / 936 = 0.82.
  const double scale = std::min({px.height / (UnitsHigh - 2 * Padding), px.width / (card.width + Padding),
                                 px.height / (card.height + Padding)});
  setScaleX(scale);
  setScaleY(scale);
  setX(px.x + (px.width - card.width * scale) / 2);
  setY(px.y + (px.height - card.height * scale) / 2);
}

void FormPanel::stageChanged(bool onStage) {
  DisplayContainer::stageChanged(onStage);
  // Without inputs the panel itself takes the focus, so that Enter still reaches onKey.
  if (onStage)
    display()->setFocus(_inputs.empty() ? static_cast<DisplayObject*>(this) : _inputs.front().get());
}

void FormPanel::onButton(Event& click) {
  // currentTarget is the node that listens, the button, whose name tells which it is.
  submit(static_cast<DisplayObject*>(click.currentTarget)->name);
}

void FormPanel::onKey(KeyEvent& event) {
  if (event.keyCode == key::Enter && !_form.buttons.empty()) return submit(_form.buttons.front().name);
  if (event.keyCode != key::Tab || _inputs.empty()) return;
  auto next = std::ranges::find(_inputs, display()->focus(), &std::shared_ptr<Input>::get);
  // If the focus is on none of the inputs, Tab goes to the first one; from the last it wraps
  // around. The end is tested before the step, as an end iterator must not be advanced.
  if (next == _inputs.end() || ++next == _inputs.end()) next = _inputs.begin();
  display()->setFocus(next->get());
}

void FormPanel::submit(const std::string& button) {
  FormFields values;
  auto input = _inputs.begin();
  for (const Form::Field& field : _form.fields) {
    // The iterator moves on for visible fields only, in step with addField. Values keep the order
    // of the form.
    values.emplace_back(field.name,
                        field.kind == Form::Field::Kind::Hidden ? field.value : (*input++)->value());
  }
  // The handler may let go of the panel, whose members are still in use during the call.
  const auto keepAlive = shared_from_this();
  _onButton(std::string(button), values);
}
