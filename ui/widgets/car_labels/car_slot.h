#pragma once

#include <string>

#include "foundation/localization/label_localizator.h"
#include "server/cars/car_info.h"

namespace zr {

struct DropRewardItemData;
struct RewardItemCarData;

// A car's tier on a plate in the tier's colour.
class UICarTierLabel : public Component {
 public:
  void Set(schema::CarTier tier);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _bg;
  Ref<Label> _tier;
  std::string _tierTemplate = "T{0}";  // a text key
};

class UICarClassIcon : public Component {
 public:
  // An icon of the loading screen is there at once and outlasts the change of scenes.
  void Set(schema::CarClass carClass, bool loadingIcon = false);
  void Set(const DropRewardItemData* item);
  void SetColor(const Color& color) { _icon->color = color; }
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
};

// A car on a card: its picture, and whichever of name, tier, rarity, level and stars the template has.
class UICarSlot : public Component {
 public:
  void Set(const CarInfo::DataPtr& car, bool loadingIcon = false, int stars = 0);  // does nothing for null
  void Set(const RewardItemCarData& reward, int stars);
  void Set(const DropRewardItemData* item);
  void Set(schema::CarModel model) { Set(CarInfo::GetDataByModel(model)); }
  void Set(schema::CarBaseId baseId) { Set(CarInfo::GetDataById(baseId)); }
  void Set(const std::string& carId) { Set(CarInfo::GetDataById(carId)); }
  void Set(const std::string& name, schema::CarBaseId baseId, schema::CarTier tier, bool isRare);
  void Set(const std::string& name, schema::CarBaseId baseId, schema::CarTier tier, bool isRare, int stars);
  void LoadCarIcon(schema::CarBaseId baseId, bool loadingIcon = false);
  void SetLevel(int level);
  void SetIcon(std::shared_ptr<Sprite> sprite);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void SetStars(int stars);

  Ref<Label> _name, _levelLabel;
  Ref<Image> _carIcon, _rarity;
  Ref<UICarTierLabel> _tier;
  Ref<SceneObject> _carLevel;  // holds the level's label
  Ref<FormatLabel> _stars;
  bool _hasLevel = false;  // one was set, perhaps before the slot was first shown
};

// Fills the format label on its object with the title of the car that is being upgraded, or else of the selected one.
class CarTitleLabel : public Component {
 public:
  void OnEnabled() override;
};

}  // namespace zr
