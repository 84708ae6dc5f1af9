/*
 * Paints a car's picture, class, stars and level into images and labels that are listed in
 * Describe. Callers push the values in through the paint methods; nothing here listens for
 * changes, so a changed car has to be painted again. The star row takes its lit colour from a
 * StarColors asset or, without one, from the built-in list.
 */
#include "ui/widgets/kit/car_badges.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/canvas/text/text_layout.h"
#include "platform/drawing/meshes/mesh.h"
#include "server/profile/owned_car.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {

void UICarIcon::Repaint(schema::CarBaseId car, bool isLoadingIcon) {
  _icon->sprite = IconManager::GetCarIcon(ToText(car), isLoadingIcon, _useSmallIcon);
  _icon->SetEnabled(true);
}

// The untinted colour is saved on the first call and each tint starts from it, so tints don't pile
// up: 0.5 set twice gives 0.5 of the own colour, not 0.25.
void UICarIcon::SetColor(const Color& tint) {
  if (!_ownColor) _ownColor = _icon->color;
  _icon->color = Tinted(*_ownColor, tint);
}

void UICarClass::SetView(schema::CarClass carClass, int level) {
  if (classLetter) classLetter->text = CarInfo::GetClassName(carClass);
  if (className) className->text = ToText(carClass);
  if (classLevel) classLevel->text = std::to_string(level);
}

std::vector<Color> StarColors::DefaultColors() {
  std::vector<Color> colors;
  for (const char* code : {"#FFFFFF", "#B17A7B", "#9EA8B6", "#D7AF47", "#B23D46"})
    colors.push_back(*ParseColor(code));
  return colors;
}

// All lit stars share one colour, chosen by the count: with the five default colours, 3 takes the
// third and 7 the fifth. A count of 0 is clamped to 1 for the lookup, but then no star is lit.
void UICarStars::Set(int count, bool disableInactive) {
  const std::vector<Color> colors = starColors ? starColors->activeColors : StarColors::DefaultColors();
  // More stars than colours take the last one.
  const Color lit = colors.empty() ? Color() : colors[std::clamp<int>(count, 1, std::ssize(colors)) - 1];
  for (int i = 0; i < std::ssize(_stars); i++) {
    _stars[i]->color = i < count ? lit : _negativeColor;
    // Without the flag the active state isn't touched, so stars hidden by an earlier call stay
    // hidden.
    if (disableInactive) _stars[i]->Object().SetActive(i < count);
  }
}

void UICarTechLevelProgress::Repaint(const OwnedCar& car) {
  _levelLabel->text = std::to_string(car.Level() + 1);
  _xpLabel->text = "0";
}

void UICarTechLevelProgress::ActivateAnimation(State state) {
  constexpr std::string_view triggers[] = {"Drop", "Drag", "Up"};  // by state
  // Clears triggers that the animator hasn't used yet, so that an older state can't play after the
  // new one.
  for (std::string_view trigger : triggers) _animator->ResetTrigger(trigger);
  _animator->SetTrigger(triggers[static_cast<int>(state)]);
}

template struct Registered<UICarWireframeIcon>;
void UICarIcon::Describe(FieldTable& table) {
  table.Field("icon", &UICarIcon::_icon);
  table.Field("useSmallIcon", &UICarIcon::_useSmallIcon);
}
template struct Registered<UICarIcon>;

void UICarClass::Describe(FieldTable& table) {
  table.Field("classLetter", &UICarClass::classLetter, "none");
  table.Field("className", &UICarClass::className, "none");
  table.Field("classLevel", &UICarClass::classLevel, "none");
}
template struct Registered<UICarClass>;

void StarColors::Describe(FieldTable& table) { table.Field("activeColors", &StarColors::activeColors); }
template struct Registered<StarColors>;

void UICarStars::Describe(FieldTable& table) {
  table.Field("stars", &UICarStars::_stars);
  table.Field("negativeColor", &UICarStars::_negativeColor);
  table.Field("starColors", &UICarStars::starColors);
}
template struct Registered<UICarStars>;

void UICarTechLevelProgress::Describe(FieldTable& table) {
  table.Field("xpLabel", &UICarTechLevelProgress::_xpLabel);
  table.Field("levelLabel", &UICarTechLevelProgress::_levelLabel);
  table.Field("animator", &UICarTechLevelProgress::_animator);
}
template struct Registered<UICarTechLevelProgress>;

}  // namespace zr
