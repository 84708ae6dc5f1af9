#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// The extra elements that a race definition can switch on beside its goal, with the settings of each.
struct RaceAdditionalEffectsSettingsContainer {
  enum class ElementsMask {
    RushHour = 2,
    LastCarStanding = 4,
    SpeedRush = 8,
    Traps = 16,
    Nemesis = 32,
    Survival = 64,
    DriftTrucks = 128
  };

  struct RushHourSettings {
    enum class Selection { Random, EveryN, Particular };
    int activePercentage = 1;
    Selection selection = Selection::Random;
    std::string indexes;  // as typed: every run of digits is a number, anything else separates

    std::vector<int> IndexesSaved() const;
    void Normalise();  // rewrites `indexes` as the numbers with single spaces between them
    static void Describe(FieldTable& table);
  };

  struct LastCarStandingSettings {
    float expulsionTime = 10;  // seconds
    static void Describe(FieldTable& table);
  };

  int elementsBitMask = 0;
  RushHourSettings rushHour;
  LastCarStandingSettings lastCarStanding;

  bool IsEffectActive(ElementsMask element) const {
    return (static_cast<int>(element) & elementsBitMask) > 0;
  }
  static void Describe(FieldTable& table);
};

template <>
struct EnumRange<RaceAdditionalEffectsSettingsContainer::ElementsMask> {
  static constexpr int first = 0, last = 128;
};

// Marks an object of a race scene as belonging to one extra element. The race shows it only when its definition switches
// that element on.
class AdditionalRaceElement : public Component {
 public:
  using ElementsMask = RaceAdditionalEffectsSettingsContainer::ElementsMask;
  ElementsMask elementType = ElementsMask::Traps;

  static void ApplyToScene(const RaceAdditionalEffectsSettingsContainer& effects);
  static void Describe(FieldTable& table);
};

// Flags of the next race that are no part of its definition. They end with the race.
struct AdditionalRaceSettings {
  bool isTutorial = false;  // the HUD hides its pause button
  void Reset() { *this = {}; }
};

}  // namespace zr
