#pragma once

#include <string>

#include "ui/screens/profile/road/roadmap.h"

namespace zr {

class Button;
class Image;
class UICarParts;
class UIIconCurrency;
class UIResourcesIcon;
class UISkinSlot;

// A milestone of the trophy road as a small picture: its league, or its first reward.
class LeaguesScreenRoadReward : public Component {
 public:
  // It looks the same whether the milestone is reached or not.
  void Repaint(const Roadmap::Milestone& milestone, bool reached = false, bool playEffect = false);
  void Hide();
  void RepaintUpgradeParts(const std::string& rewardId);

  static void Describe(FieldTable& table);

 private:
  void RepaintCurrency(const std::string& item);
  void RepaintLootbox(const std::vector<std::string>& items);

  Ref<SceneObject> _currencyHolder, _lootboxHolder, _carHolder, _carPartsHolder, _leagueHolder;
  Ref<Image> _leagueIcon, _lootboxIcon;
  Ref<UICarParts> _carParts;
  Ref<UIResourcesIcon> _classMaterial, _tierBlueprint, _tool;
  Ref<UISkinSlot> _skinSlot;
  Ref<UIIconCurrency> _currency;
};

// A kind of box that league races give. A tap tells what is in it.
class LeagueScreenRewardItem : public Component {
 public:
  void Repaint(const std::string& lootboxId);
  void OpenInfoPopup();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<Button> _button;

  std::string _lootboxId;
};

}  // namespace zr
