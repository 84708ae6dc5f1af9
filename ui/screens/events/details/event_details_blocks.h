#pragma once

#include <string>
#include <vector>

#include "meta/events/active_game_event.h"
#include "platform/scene/object.h"

namespace zr {

class ActiveGameEvent;
class Image;
class Label;
class UICarClassIcon;

// The head of an event's details: its kind and name, the player's progress, the price and the time that is left.
class EventDetailsTitle : public Component {
 public:
  void Repaint(const GameEventPtr& event);  // may be none
  std::string GetEventLabelText(const ActiveGameEvent& event) const;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::string ProgressText(const GameEventPtr& event) const;
  void RepaintRecommendedClass(const ActiveGameEvent& event);
  void UpdateTime();  // closes the screen when the event is over

  // --- settings ---
  Ref<Label> _eventTypeLabel, _eventNameLabel, _percentLabel, _endsInLabel, _infinityLabel, _priceLabel,
      _recommendedCarClassLabel;
  Ref<Label> _descriptionLabel;  // of a championship: what decides the place
  Color _championshipColor, _regularColor;
  std::string _championshipText = "Championship", _regularText = "Regular event",
              _specialEventText = "Special event";
  std::string _topText = "Top", _positionText = "Position", _rewardCollectedText = "Rewards collected";
  std::string _endsInText = "Ends in:", _dText = "d", _hText = "h", _mText = "m";
  std::string _priceText = "Price", _recommendedCarClassText = "Suggested {0} class";
  float _updateTimeInterval = 1;  // seconds

  // --- state ---
  float _updateElapsedTime = 0;  // seconds
};

// Which cars the selected event admits; red while the player's car isn't one of them.
class EventDetailsLimits : public Component {
 public:
  void Repaint(bool carAllowed);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _frame, _tierLimitIcon;
  Ref<SceneObject> _carListLimitHolder, _classLimitHolder, _tierLimitHolder, _carLimitHolder;
  std::vector<Ref<Image>> _carListLimitIcons;
  Ref<UICarClassIcon> _classLimitIcon;
  Ref<Label> _carListLimitDescription, _classLimitDescription, _carLimitDescription, _tierLimitDescription;
  std::string _classRequireMsg = "class car is required to participate in the event";
  std::string _tierEqualRequireMsg = "tier car is required to participate in the event";
  std::string _tierEqualOrMoreRequireMsg = "minimum tier car is required to participate in the event";
  std::string _carFromListRequireMsg = "Car from the list is required to participate in the event";
  std::string _carRequireMsg = "is required to participate in the event";  // only stored
};

}  // namespace zr
