#pragma once

#include <vector>

#include "platform/canvas/graphic.h"
#include "server/cars/car_info.h"

namespace zr {

struct DropRewardItemData;

// One star of a UIStarsView.
class UIStarView : public Component {
 public:
  void Repaint(std::shared_ptr<Sprite> sprite, bool blinkFX, bool getFX);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
  Ref<SceneObject> _blinkFXGo, _getFXGo;
};

// A car's stars in a row.
class UIStarsView : public Component {
 public:
  // The next star to gain can glow and blink; the get effect plays on the star that was gained last.
  void Repaint(int starsCount, bool glow = false, bool blinkFX = false, bool getFX = false);
  // The stars that a new car of that tier has.
  void Repaint(const CarInfo::DataPtr& car);
  void Repaint(schema::CarModel model) { Repaint(CarInfo::GetDataByModel(model)); }
  void Set(const DropRewardItemData* item);
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Sprite> _emptyStar, _defaultStar, _glowStar;
  std::vector<Ref<UIStarView>> _starViews;
};

}  // namespace zr
