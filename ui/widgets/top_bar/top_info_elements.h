#pragma once

#include "foundation/localization/label_localizator.h"
#include "platform/controls/button.h"
#include "server/rules/car_limitation.h"

namespace zr {

// What stands in the top bar on some screens only. Each element fills itself when it is shown.

class ActiveCampaignChapter;
class ActiveGameEvent;
class CarRankView;
class UICarClassIcon;
class UICarTierLabel;

// The class and tier that the selected race admits.
class TopInfoRequiredCar : public Component {
 public:
  void RepaintForEvent(const ActiveGameEvent& event);
  void RepaintForCampaign(const ActiveCampaignChapter& chapter);

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void Show(const std::vector<InternalCarLimitation>& limitations);

  Ref<SceneObject> _label, _requiredClassContainer, _requiredTierContainer;
  Ref<UICarClassIcon> _classIcon;
  Ref<UICarTierLabel> _tierLabel;
};

// The class and rank that suit the selected race.
class TopInfoRecommendedCar : public Component {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void Show(schema::CarClass carClass, int rank);

  Ref<SceneObject> _label, _recommendedClassContainer, _recommendedRankContainer;
  Ref<UICarClassIcon> _carClass;
  Ref<CarRankView> _carRank;
};

// How many of the daily challenge's triple rewards are left.
class TopInfoTripleBonus : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<FormatLabel> _format;  // {0} left, {1} the maximum
};

class TopInfoTotalWeeklyScore : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<FormatLabel> _format;
};

// Opens the support's questions and answers. Children don't get it.
class TopInfoHelpShiftButton : public Component {
 public:
  void OnCreated() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _button;
};

// A further back button, anywhere inside the bar.
class WidgetsTopInfoBack : public Component {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _button;
};

}  // namespace zr
