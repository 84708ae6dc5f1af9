#pragma once

#include <memory>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/skins/skin_select_view_model.h"

namespace zr {

class SkinSelectLocalization;
class SkinSelectView;

// The skins of one car model. A tap shows a skin on the main platform; the player then wears it, or buys it.
class SkinSelectScreen : public SimpleScreen<SkinSelectScreen> {
 public:
  static void Open(std::shared_ptr<OwnedCar> profileCar);
  static void ResetOpenedData();

  void OnShow(bool backNavigation) override;
  void OnHide() override;
  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  void OnDestroyed() override { ResetOpenedData(); }
  static void Describe(FieldTable& table);

 private:
  void OnClickSkin(schema::CarBaseId skin);
  void OnClickSelect();
  void OnClickBuy();
  void OnBuySuccess();
  static void MakeSkinSelected();

  Ref<SkinSelectView> _view;
  std::shared_ptr<SkinSelectLocalization> _localication;

  bool _isSkinSuccessBought = false;  // the next repaint celebrates it
  SkinSelectViewModelHelper _viewModelHelper;
  SkinSelectViewModel _model;
};

}  // namespace zr
