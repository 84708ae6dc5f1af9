#pragma once

#include <string>

#include "platform/scene/object.h"
#include "server/rules/currencies.h"

namespace zr {

class Image;
class Label;
class UIGrayscale;
class UIRewardCurrency;
struct ActiveCampaignRaceGoal;

struct CampaignGoalViewModel {
  bool isCompleted = false;
  std::string iconName, description;
  ItemList rewards;
};

struct CampaignGoalViewModelHelper {
  // Resets the model, with an error, when the goal is null.
  static void InitModel(const ActiveCampaignRaceGoal* goal, CampaignGoalViewModel& model);
  static void ResetModel(CampaignGoalViewModel& model) { model = {}; }
};

// One goal of a campaign race as a line of icon and text: ui/campaign/star_goal or ui/campaign/extra_goal. With
// `isLoading` its icon outlasts the change of scenes, as the loading screen needs it.
class CampaignGoalView : public Component {
 public:
  // How the line shows completion.
  enum class EnableTypes {
    Icon,      // not at all; the icon is that of the goal's type
    Enable,    // the icon appears
    Color,     // the line is grey until then
    IconColor  // both the goal's icon and the grey
  };

  virtual void Repaint(const CampaignGoalViewModel& model, bool isLoading = false);
  // Without an icon name, the icon is the mark of completion.
  void Repaint(bool isCompleted, const std::string& description, const std::string& iconName = {},
               bool isLoading = false);
  void SetIcon(const std::string& iconName, bool isLoading);
  void SetGrayscale(bool isCompleted);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _goalIcon;
  Ref<Label> _goalLabel;
  EnableTypes _enableIcon = EnableTypes::Icon;
  Ref<UIGrayscale> _grayscale;  // may be missing
};

// A goal line with the goal's currency reward, which stays a mystery until the goal is completed.
class CampaignExtraGoalWithRewardView : public CampaignGoalView {
 public:
  using CampaignGoalView::Repaint;
  void Repaint(const CampaignGoalViewModel& model, bool isLoading = false) override;

  static void Describe(FieldTable& table);

 private:
  Ref<UIRewardCurrency> _uiRewardCurrency;
  Ref<SceneObject> _mysteriousReawardView;
};

}  // namespace zr
