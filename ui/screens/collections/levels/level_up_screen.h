#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/collections/common/bonus_views.h"

namespace zr {

class Button;
class CollectionsProfileShieldView;
class UICurrencyCardHolder;

struct CollectionsProfileLevelUpViewModel {
  int level = 0;  // that is being claimed
  int rank = 0;   // what it adds to every car's
  std::vector<BonusViewModel> bonuses;
  std::vector<std::string> rewards, subscriptionRewards;
};

// A place for one of the level's bonuses.
class CollectionsScreenBonusRewardView : public Component {
 public:
  void Repaint(const BonusViewModel* bonus);  // hides it for null

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsProfileShieldView> _shieldView;
  Ref<FormatLabel> _bonuseLabel;  // {0} is the name, {1} the value
  Ref<SceneObject> _newBonusVfx;
};

class CollectionsProfileLevelUpView : public Component {
 public:
  void Init(std::function<void()> onClickNext) { _onClickNext = std::move(onClickNext); }
  void ResetView() { _onClickNext = {}; }
  Routine Repaint(CollectionsProfileLevelUpViewModel model);
  void CreateRewardCards(const CollectionsProfileLevelUpViewModel& model);
  void CreateRewardCard(Ref<UICurrencyCardHolder> prototype, const std::string& reward,
                        size_t cardsInFirstLine);
  void OnClickNext();

  void OnEnabled() override;
  void OnDisabled() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  std::vector<Ref<CollectionsScreenBonusRewardView>> _bonusRewards;  // further bonuses are not shown
  Ref<Label> _rankLabel, _levelLabel;
  Ref<Button> _button;
  Ref<SceneObject> _firstLineRewardsHolder, _secondLineRewardsHolder;
  Ref<UICurrencyCardHolder> _commonCardPrototype, _subscriberCardPrototype;
  std::string _rankText = "Car rank +{0}";

  // --- state ---
  std::function<void()> _onClickNext;
  std::vector<Ref<UICurrencyCardHolder>> _items;
};

// Presents the collector level that the player is about to claim. Its button is the only way on: whoever has opened it
// sends the claim and closes it.
class CollectionsProfileLevelUpScreen : public SimpleScreen<CollectionsProfileLevelUpScreen> {
 public:
  static void Open(std::function<void()> onClickNext);
  static CollectionsProfileLevelUpViewModel GetDescription();
  void OnClickNext();

  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;
  void OnHide() override;

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsProfileLevelUpView> _view;
  std::function<void()> _onClickNext;
};

}  // namespace zr
