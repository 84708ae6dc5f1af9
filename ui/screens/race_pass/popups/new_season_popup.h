#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseUIReward;
class Button;
class CarRankView;
class FormatLabel;
class Image;
class Label;

// Cars go by the names of their base ids.
struct SeasonsDescriptionPopupModel : ScreenViewModel {
  std::string nameSeason, timeActiveSeason;
  std::vector<std::string> rewardsCarView;  // the pass's car of the last level, then that of the first
  std::string skinIcon;
  std::string bgImage;  // the season's id
};

struct SeasonsDescriptionPopupHelper {
  static void UpdateModel(SeasonsDescriptionPopupModel& model);
};

// It leaves out the cars that the season lacks.
class SeasonsDescriptionPopupView : public Component {
 public:
  void Init(const std::function<void()>& onClose);
  void Repaint(const SeasonsDescriptionPopupModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _nameSeason;
  Ref<FormatLabel> _timeActiveSeason;
  std::vector<Ref<BaseUIReward>> _rewardsCarView;
  std::vector<Ref<CarRankView>> _carRankView;
  Ref<BaseUIReward> _skinIcon;
  Ref<Image> _bgImage;
  Ref<Button> _selectOk, _close;
};

// Welcomes the player to a new season. Its buttons load the scene anew, so that the season's art takes effect.
class SeasonsDescriptionPopupScreen : public SimpleScreen<SeasonsDescriptionPopupScreen> {
 public:
  static void Open() { OpenAsync(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  static void ReloadScreenBelow();

  Ref<SeasonsDescriptionPopupView> _popupView;
  SeasonsDescriptionPopupModel _viewModel;
};

}  // namespace zr
