#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/canvas/text/label.h"
#include "platform/content/resources.h"
#include "schema/enumerations/common.h"

// The small pieces with which screens show a car: its picture, class, stars and level.

namespace zr {

class Animator;
class OwnedCar;

class UICarIcon : public Component {
 public:
  // A loading icon stays in memory while scenes change.
  void Repaint(schema::CarBaseId car, bool isLoadingIcon = false);
  void SetColor(const Color& tint);  // multiplies the image's own colour; white takes the tint back
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  bool _useSmallIcon = false;
  std::optional<Color> _ownColor;  // from before the first tint
};

// Stands for a wireframe picture of a car. The game has none, so a repaint leaves the image as it is.
class UICarWireframeIcon : public Component {
 public:
  void Repaint(const OwnedCar&) {}
  static void Describe(FieldTable&) {}
};

class UICarClass : public Component {
 public:
  Ref<Label> classLetter, className, classLevel;  // each may be missing

  void SetView(schema::CarClass carClass, int level);
  static void Describe(FieldTable& table);
};

// The colour of a car's lit stars, by their number.
struct StarColors : Asset {
  std::vector<Color> activeColors = DefaultColors();  // for 1, 2, ... stars

  static std::vector<Color> DefaultColors();
  static void Describe(FieldTable& table);
};

class UICarStars : public Component {
 public:
  std::shared_ptr<StarColors> starColors;  // null: the default colours

  // `disableInactive` hides the unlit stars instead of only dimming them.
  void Set(int count, bool disableInactive);
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Image>> _stars;
  Color _negativeColor{0, 0, 0, 0.45f};  // of unlit stars
};

// The badge with a car's level, which reacts while a level-up is offered and when it happens.
class UICarTechLevelProgress : public Component {
 public:
  enum class State { Idle, PotentiallyLevelUp, LevelUp };

  void Repaint(const OwnedCar& car);
  void ActivateAnimation(State state);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _xpLabel, _levelLabel;
  Ref<Animator> _animator;
};

}  // namespace zr
