#pragma once

#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class WaysToEarnResourcePopupView;

enum class WaysToEarnResourcePurpose { None, LevelUp, StarUp, WaysToGet };

struct WaysToEarnResourceViewModel {
  std::string resourceId;
  int resourceCount = 0;
  std::string resourceTitle, resourceDescription;
  WaysToEarnResourcePurpose resourcePurpose = WaysToEarnResourcePurpose::None;
};

struct WaysToEarnResourcePopupViewModel : ScreenViewModel {
  std::vector<WaysToEarnResourceViewModel> waysToEarnResourceViewModels;
  std::string title;
};

// For each resource that an upgrade needs, the places at which it can be won now, with buttons that lead there. It always
// stands above the upgrade screen, and brings that back when it is shown without it.
class WaysToEarnResourcePopup : public SimpleScreen<WaysToEarnResourcePopup> {
 public:
  static Ref<WaysToEarnResourcePopup> Open(WaysToEarnResourcePurpose purpose,
                                           std::vector<std::string> resourceIdCount);
  static std::string ResourceId();  // of the first resource; empty without any
  static void ResetSelectedData();

  void OnShow(bool backNavigation) override;
  void OnHide() override;
  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  void OnDestroyed() override { ResetSelectedData(); }
  static void Describe(FieldTable& table);

 private:
  void UpdateView();
  static void ReopenAboveUpgradeScreen();

  Ref<WaysToEarnResourcePopupView> _view;

  WaysToEarnResourcePopupViewModel _model;
};

}  // namespace zr
