#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/kit/ui/GenericDialog.h"
#include "renderer/elements/VortElementContainer.h"

class Button;
class VortTexture;

// A message box drawn into the GPU scene; see GenericDialog::showDialogStage3D.
class GenericDialogStage3D : public VortElementContainer, public MessageBox {
 public:
  GenericDialogStage3D(std::string_view title, std::string_view text, const Listener& closure,
                       std::string_view buttonText);
  void setUp() override;

  const Rect& area() const { return _area; }  // of the box and its button, at full size

  void comeIn();
  void close() override;  // flies out, then cleans up
  void cleanup();

 private:
  std::string _title, _message, _buttonText;
  Listener _closure;
  Rect _area;
  std::shared_ptr<VortTexture> _texture;
  std::shared_ptr<Button> _button;
};
