#pragma once

#include <string>

#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "server/rules/currencies.h"
#include "ui/widgets/reward_cells/base_reward.h"

namespace zr {

class CommonTooltipView;
class OwnedCar;
class UICarClassIcon;

// A reward of parts for one car model, with a bar of the parts that the player has against those that the car's next
// step needs: unlocking it, or its next upgrade. A colour is "#RRGGBB", or empty.
class UICarUpgradePart : public BaseUIReward {
 public:
  void RepaintReward(const std::string& itemId, int count, bool isAlreadyInInventory);
  void Repaint();                                                // the same reward again
  void RepaintLootboxTemplate(schema::CarTier tier, int count);  // None: a random tier
  void AnimateCounter(int from, int to, const std::string& hexColor = {}) override;
  void SetForceSimpleProgressText(bool force) { _forceSimpleProgressText = force; }
  void SetCountText(int count, const std::string& hexColor = {});
  void SetTierBackColor(schema::CarTier tier);

  // --- the bar ---
  int GetNeededParts() const;
  void RepaintCurrentProgress() { RepaintProgressOnGainParts(0, 0); }
  void RepaintProgressOnGainParts(float added, int count);
  void RepaintProgressIndicator(float owned, int needed);
  void SetProgressColor(bool done);
  static void Describe(FieldTable& table);

 private:
  static Routine RepaintProgressAsync(Ref<UICarUpgradePart> self);
  void ShowTier(schema::CarTier tier);
  void ShowNoCar();

  // --- settings ---
  Ref<Label> _tierText, _nameText, _countText;
  Ref<Image> _tier, _tierIcon, _carImage, _carRarity;
  Ref<UICarClassIcon> _carClass;
  Ref<SceneObject> _newIcon, _upgradeIcon;  // the player lacks the car, or has it
  Ref<CommonTooltipView> _resourceTooltip;
  bool _showProgressBar = true, _animateProgressBar = false;
  Ref<SceneObject> _progressBarRoot;
  Ref<Image> _progressBar;
  Ref<Label> _progressLabel;
  std::string _progressText, _progressDoneText;                   // {0} owned, {1} needed; empty: "3/10"
  std::string _progressRegular = "fill", _progressDone = "gain";  // the theme's boxes
  Color _txtColorDone{1, 1, 1, 1}, _txtColorRegular{1, 1, 1, 1};
  Ref<AnchoredRect> _flare;
  Vec2 _flareRange;  // of its travel, canvas units

  // --- state ---
  schema::CarModel _model = schema::CarModel::None;
  std::string _itemId;
  int _count = 0;
  bool _isAlreadyInInventory = false, _forceSimpleProgressText = false;
  Routine _gain;
};

// A reward of parts for a class of cars, with how many the player then has.
class UIClassUpgradePart : public Component {
 public:
  void RepaintReward(const std::string& itemId, int count);
  void RepaintLootboxTemplate(const std::string& itemId, int count);  // an empty id: a random class
  void RepaintProgress(int added);
  static void Describe(FieldTable& table);

 private:
  Routine RepaintProgressAsync();

  Ref<Label> _nameText, _countText, _totalCountText;
  Ref<Image> _classImage;
  bool _animateCounter = false;

  std::string _itemId;
  int _count = 0;
};

// One of the two cells above. Rewards of parts are always for a car model.
class UIUpgradePart : public Component {
 public:
  void RepaintReward(const std::string& itemId, int count);
  static void Describe(FieldTable& table);

 private:
  Ref<UICarUpgradePart> carUpgradePart;
  Ref<UIClassUpgradePart> classUpgradePart;
};

// The first upgrade part among some rewards.
class UIRewardCard : public Component {
 public:
  void Repaint(const std::string& missionId);  // of what the campaign mission gives the first time
  void RepaintReward(const ItemList& rewards);
  void RepaintEmpty() {}
  // Null, with an error, for a mission that the configuration lacks.
  static std::optional<ItemList> FirstTimeRewardOf(const std::string& missionId);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _tierText, _nameText, _countText;
  Ref<Image> _classImage, _carImage;
};

int OwnedUpgradeParts(std::string_view id);  // 0 in a scene without the inventory
// The model parts that an owned car's next level costs or, where levels cost none, its next star. 0 when neither does.
int PartsForNextUpgrade(const OwnedCar& car);

}  // namespace zr
