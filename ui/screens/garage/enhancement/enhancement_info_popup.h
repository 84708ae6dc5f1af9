#pragma once

#include <memory>
#include <string>

#include "server/cars/car_info.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/enhancement/enhancement_view_models.h"

namespace zr {

class EnhancementInfoPopUpView;

// Keys of the text table.
class EnhancementInfoPopUpLocalization : public Asset {
 public:
  std::string titleFormat = "{0} bonuses", titleEconomy = "Economy bonuses";

  static void Describe(FieldTable& table);
};

// The collections' bonuses for a car, a city or the economy: how much of each the player has, and how to get more.
class EnhancementInfoPopUp : public SimpleScreen<EnhancementInfoPopUp> {
 public:
  static void ShowCarInfo(const OwnedCar& car);  // keeps the selection for the model that was shown last
  static void ShowEconomyInfo();
  static void ShowCityInfo(const std::string& sceneName);
  static bool AreEnhanceButtonsEnabled();  // not in a race or during the first lessons

  const EnhancementInfoPopUpViewModel& GetDescription() const { return _model; }

  void OnShow(bool backNavigation) override;
  Routine RepaintAsync() override;
  void OnDisabled() override { _model = {}; }
  static void Describe(FieldTable& table);

 private:
  using Type = EnhancementInfoPopUpViewModel::TypeEnhancementPopUp;

  static void ShowInfo(Type type, CarInfo::DataPtr car, const std::string& sceneName);
  void OnSelectBonus(int group, int subGroup);

  Ref<EnhancementInfoPopUpView> _view;
  std::shared_ptr<EnhancementInfoPopUpLocalization> _localization;

  Type _typeOfPopup = Type::Vehicles;
  CarInfo::DataPtr _carData;
  std::string _sceneName;
  int _selectedGroup = 0, _selectedSubGroup = 0;
  EnhancementInfoPopUpViewModel _model;
};

// Makes the button on its object open the economy's bonuses.
class EnhancementInfoPopUpButton : public Component {
 public:
  void OnCreated() override;
};

}  // namespace zr
