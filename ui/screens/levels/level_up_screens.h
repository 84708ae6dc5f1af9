#pragma once

#include <functional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class FormatLabel;
class Label;
class LevelUpCarItem;
class LevelUpTierItem;
class UICarUpgradePart;
class UICurrencyReward;
class UILootbox;

// A new player level with a card for each of its rewards. Its opener shows it and then calls Repaint.
class LevelUpScreenV2 : public SimpleScreen<LevelUpScreenV2> {
 public:
  void Repaint(int level, std::function<void()> onCollect);
  void Accept();  // a car among the rewards is unboxed afterwards

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void AddReward(const std::string& id, int count);
  template <class Cell>
  Ref<Cell> AddToList(Ref<Cell> prototype);

  // --- settings ---
  Ref<Button> _btnAccept;
  Ref<Label> _levelLabel;
  Ref<LevelUpTierItem> _tierItem;
  Ref<SceneObject> _eventsItem;
  Ref<UICarUpgradePart> carUpgradePartProto;
  Ref<UICurrencyReward> currencyProto;
  Ref<LevelUpCarItem> carItem, skinItem;
  Ref<UILootbox> lootboxProto;
  Ref<SceneObject> grid;

  // --- state ---
  schema::CarBaseId _car = schema::CarBaseId::None;
  std::vector<Ref<SceneObject>> children;
  int _level = 0;
  std::function<void()> _onCollect;
};

// Announces the level for which the player has the experience. PlayerLevelSystem asks for it.
class LevelUpScreen : public SimpleScreen<LevelUpScreen> {
 public:
  void Repaint();
  void OnCollect();

  using SimpleScreen::OnShow;
  void OnShow() override { Repaint(); }
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _label;
  Ref<Button> _collectButton;
};

}  // namespace zr
