#pragma once

#include <functional>
#include <string>

#include "foundation/settings/race_settings.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class Button;
class CarCardPartsView;
class CarRankView;
class FormatLabel;
class Label;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;
struct CarListConditionDesc;

struct RaceInfoPlayerCarViewModel {
  std::string name;
  schema::CarBaseId baseId = schema::CarBaseId::None;
  schema::CarClass carClass = schema::CarClass::None, requiredClass = schema::CarClass::None;
  schema::CarTier requiredTier = schema::CarTier::None;
  bool isAvailable = false;  // the car may enter the race
  schema::CarTier tier = schema::CarTier::None;
  bool isRare = false;
  int rank = 0, recommendedRank = -1;
  RankDeltaSettings::RaceType recommendedCarRankRaceType = RankDeltaSettings::RaceType::None;
  int partsHave = 0, partsStarTarget = 0;
  int stars = 0;
  bool canUpgradeStar = false, canUpgrade = false;
};

struct RaceInfoPlayerCarViewModelHelper {
  static void Set(RaceInfoPlayerCarViewModel& model,
                  const CarListConditionDesc& condition);  // the current car
  static void Reset(RaceInfoPlayerCarViewModel& model) { model = {.requiredTier = model.requiredTier}; }
};

// The car that the player is about to race, against what the race asks for: ui/campaign/player_car. The challenges'
// screens show it too.
class RaceInfoPlayerCarView : public Component {
 public:
  // Opens the choice of a car, or the workshop with the current one.
  using GoToCars = std::function<void(bool toWorkshop)>;

  void Init(GoToCars goToCars);  // only the first call after ResetView counts
  void Repaint(const RaceInfoPlayerCarViewModel& model);
  void ResetView();

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintClass(const RaceInfoPlayerCarViewModel& model);
  void Go(bool toWorkshop);

  // --- settings ---
  Ref<UICarSlot> _uiCarSlot;
  Ref<CarRankView> _carRankView;
  Ref<Label> _recommendedCarRankLabel;
  Ref<UICarClassIcon> _uiCarClassIcon;
  Color _validCarClassColor, _invalidCarClassColor;
  Ref<SceneObject> _requiredCarClassHolder;
  Ref<FormatLabel> _requiredCarClassLabel;
  Ref<CarCardPartsView> _carCardPartsView;
  Ref<UIStarsView> _starsView;
  Ref<Button> _changeCarButton, _upgradeButton;
  Ref<SceneObject> _changeCarButtonVisual;

  // --- state ---
  bool _isInitialized = false;
  GoToCars _goToCars;
};

}  // namespace zr
