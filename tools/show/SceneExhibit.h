#pragma once

#include "Exhibit.h"

class VortElementContainer;

// Something of the GPU scene that moves, on the game's screen of 1024 x 768 units. Any frame of it looks the
// same each time: the scene is built anew and runs up to there.
class SceneExhibit : public Exhibit {
 public:
  SceneExhibit();
  ~SceneExhibit() override;

  Rect area() const override { return {0, 0, 1024, 768}; }
  void draw(Bitmap& target, double pixelsPerUnit) override;

  int frame() const override { return _frame; }
  void showFrame(const std::string& number) override;
  void setPlaying(bool playing) override { _playing = playing; }
  void advance() override;

 protected:
  virtual void build(VortElementContainer& screen) = 0;
  virtual void enterFrame(int /*frame*/) {}

 private:
  struct Scene;
  std::unique_ptr<Scene> _scene;
  int _frame = 1;
  bool _playing = true;
};
