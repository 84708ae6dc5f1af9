#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "schema/enumerations/cars.h"

namespace zr {

class OwnedCar;

// Tells what a car's next level, or the next step of one parameter, costs, and has the server raise the level.
class WidgetUpgradePopup : public Component {
 public:
  enum class UpgradeTypes { Level, Parameter };
  struct UpgradeParameterText {
    schema::UpgradeParameter upgradeType = {};
    std::string upgradeInfo, upgradeName;  // text keys
    static void Describe(FieldTable& table);
  };

  static inline Notification<> onUpgrade;

  void Repaint(std::shared_ptr<OwnedCar> car, schema::UpgradeParameter parameter);
  schema::UpgradeParameter UpgradeParameter() const { return _upgradeParameter; }
  void Upgrade();
  void WhereGet();
  void Exit() { UpdateUi(); }
  void UpdateUi();  // hides it

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintLevel(int gears, int parts);
  void RepaintParameter(int gears, int parts);
  bool ShowCosts(int gears, int parts, int ownedParts);  // true when the player has both

  // --- settings ---
  UpgradeTypes _upgradeType = UpgradeTypes::Level;
  Ref<Button> _upgradeBtn, _whereGetBtn, _exitBtn;
  Ref<Image> _icon, _elementsIcon;
  std::vector<Ref<Image>> _classIcons;
  Ref<Label> _count, _upgradeInfo, _upgradeParameterName, _coinsCount, _elementsCount;
  std::string _levelUpText = "Level ";  // a text key
  std::shared_ptr<Sprite> _upgradeParameterSprite;
  std::vector<UpgradeParameterText> _upgradeParameterTexts;
  Color _greenColor, _redColor;

  // --- state ---
  std::shared_ptr<OwnedCar> _car;
  schema::UpgradeParameter _upgradeParameter = {};
};

}  // namespace zr
