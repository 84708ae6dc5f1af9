#pragma once

#include <functional>
#include <string>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class FormatLabel;
class SeasonsInfoPopUpView;
class UICarSlot;

// Explains what the pass gives: the cars of its first and last level, and that of the VIP pass.
class SeasonsInfoPopUp : public SimpleScreen<SeasonsInfoPopUp> {
 public:
  struct SeasonInfoModel : ScreenViewModel {
    schema::CarBaseId firstPremCar = schema::CarBaseId::None, lastPremCar = schema::CarBaseId::None,
                      vipPremCar = schema::CarBaseId::None;
    std::string firstCarName, vipCarName;
  };

  static void Open() { OpenAsync(); }

  using SimpleScreen::OnShow;
  void OnShow() override;
  void OnHide() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewMode; }
  static void Describe(FieldTable& table);

 private:
  Ref<SeasonsInfoPopUpView> _view;
  SeasonInfoModel _viewMode;
};

// It leaves out the cars that the season lacks.
class SeasonsInfoPopUpView : public Component {
 public:
  void Init(const std::function<void()>& onClose);  // only the first call after ResetView counts
  void ResetView() { _isInitialized = false; }
  void Repaint(const SeasonsInfoPopUp::SeasonInfoModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _firstPremiumCar, _lastPremiumCar, _vipPremiumCar;
  Ref<FormatLabel> _firstTextPremCar, _vipTextPremCar;
  Ref<Button> _selectOk, _close;
  bool _isInitialized = false;
};

}  // namespace zr
