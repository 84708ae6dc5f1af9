#pragma once

#include <string>
#include <vector>

#include "foundation/upward/tutorial_state.h"
#include "services/analytics/base_analytic_event.h"

namespace zr {

// Measures the steps of both tutorials and sends "onboarding_step" when one ends. The start of a step is kept in the
// profile, so a step that was left by closing the game counts as failed once.
class AnalyticEventOnboardingStep : public BaseAnalyticEvent<AnalyticEventOnboardingStep> {
 public:
  // clang-format off
  // The members' names are the texts of "onboarding_category".
  enum class Category {
    Tutorial_race, Garage_intro, League_screen, League_race, Lootboxes, Trophy_road, Car_upgrade, Events, End_tutorial,
    Daily_tasks, Lootbox_check, League_reward,
  };
  // clang-format on

  // How one step of the scripted tutorial, or one part of it, is reported.
  struct TutorialStepData {
    int uid = -1;
    TutorialStepName step = TutorialStepName::None;
    int stepPart = 1;
    Category category = Category::Tutorial_race;
    int stepIndex = 0;
    std::string stepName;
    static void Describe(FieldTable& table);
  };
  // The same for a step of the block tutorial.
  struct AnalyticsData {
    std::string onboardingCategory, name;
    int id = 0, uid = 0;
  };

  std::vector<TutorialStepData> stepToCategory;  // steps without an entry are not measured

  static void StartStep(TutorialStepName step, int stepPart = 1);
  static void StartStep(Category category, const std::string& name, int stepIndex, int uid);
  static void StartStep(const AnalyticsData& data);
  static void EndStep(TutorialStepName step, bool fail, int stepPart = 1);
  static void EndStep(Category category, const std::string& name, int stepIndex, int uid, bool fail);
  static void EndStep(const AnalyticsData& data, bool fail);

  static void Describe(FieldTable& table);

 private:
  static const TutorialStepData* Find(TutorialStepName step, int stepPart);
};

}  // namespace zr
