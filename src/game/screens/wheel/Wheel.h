#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/easing/Motion.h"
#include "game/screens/wheel/WheelTable.h"
#include "renderer/elements/VortElementContainer.h"

// One of the two prize wheels, with an icon in every slot. Its origin is its hub.
class Wheel : public VortElementContainer {
 public:
  static constexpr double SLOT_DIST = 180;  // of the icons from the hub

  explicit Wheel(WheelTable table) : _table(std::move(table)) {}
  void setUp() override;

  const WheelTable& table() const { return _table; }
  bool isFree() const { return _table.isFree(); }

  bool rotating() const { return _rotating; }
  void setRotating(bool rotating);
  bool stopping = false;  // it settles after a landing

  std::shared_ptr<VortImage> getPrizeImage(int index) const;  // or none
  // Lifts the icon over everything but the topmost of the wheel's neighbours, until the wheel turns again.
  void animatePrizeIcon(int index);

  // 1: bright; 0: black. Tweens move it as "darken".
  double darken() const { return _darken; }
  void setDarken(double level);

  void destroy();

  // As it was given, however many turns that is.
  double rotation() const override { return _turned; }
  void setRotation(double degrees) override;
  void setTintMult(std::uint32_t color) override;  // of all its pictures
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 private:
  struct Lifted {
    std::shared_ptr<VortImage> icon;
    int childIndex;
    Point place;  // on the wheel
    double rotation, scale;
    Motion sizing = {}, wobbling = {};
  };

  void addWedges();
  void addIcon(const WheelTable::Slot& slot);
  void shrinkLiftedIcon();
  void carryLiftedIcon();
  void putIconBack();

  WheelTable _table;
  std::vector<std::shared_ptr<VortImage>> _icons;
  std::optional<Lifted> _lifted;
  bool _rotating = false;
  double _turned = 0, _darken = 1;
};
