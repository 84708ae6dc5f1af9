#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "schema/types/leagues.h"
#include "schema/types/progress.h"

namespace zr::schema {
struct TGetTrophyRoadRewardResponse;
}

namespace zr {

class Image;
class Label;
class UICarUpgradePart;
class UIResourcesIcon;

// The effects around a reward: still ahead, ready, and just claimed.
class RoadmapRewardFX : public Component {
 public:
  void ShowIdleFX(bool on) { _idleFX->SetActive(on); }
  void ShowReadyFX(bool on) { _readyFX->SetActive(on); }
  void ShowCollectFX() { _collectFX->SetActive(true); }

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _idleFX, _readyFX, _collectFX;
};

// Shows a milestone's reward, or a league, and claims the reward from the game server. Whether it is claimed stands in
// the server half of the profile.
class RoadmapReward : public Component {
 public:
  static inline Notification<> onTakeReward;

  static bool RewardWasTaken(int trophies);
  // The milestone's first award, if that is a car which the player owns already.
  static std::optional<schema::CarBaseId> IsHaveRewardCar(const schema::TTrophyRoadMilestone& milestone);
  static void SetGrayscale(Ref<Component> component, float level);

  void Setup(std::shared_ptr<schema::TTrophyRoadMilestone> milestone);
  void Repaint(const std::string& item);
  void RepaintLeague(const schema::League& league);
  void RepaintAvailability();
  void RepaintAmount(int amount);
  bool RewardWasTaken() const { return data && RewardWasTaken(data->trophy); }
  bool CanTake() const;
  void TakeReward();

  Ref<Image> Icon() const { return icon; }
  Ref<SceneObject> ReadyFX() const { return _readyFx; }
  Ref<SceneObject> RewardTakenIcon() const { return rewardTakenIcon; }

  static void Describe(FieldTable& table);

 private:
  void ShowPicture(const std::string& item, const std::string& id, int count);
  void OnClaimed(const schema::TGetTrophyRoadRewardResponse& reply);

  // --- settings; which of them a kind of segment has is up to its layout ---
  Ref<Image> icon;
  Ref<Label> label;  // the amount, or the league's name
  Ref<SceneObject> rewardTakenIcon, _readyFx, _rewardBkgIcon;
  Ref<UICarUpgradePart> upgradePart;
  Ref<UIResourcesIcon> resourceIcon;
  Ref<RoadmapRewardFX> _rewardFX;

  // --- state ---
  std::shared_ptr<schema::TTrophyRoadMilestone> data;  // null for a league
  bool _waiting = false;                               // for the answer to a claim
};

}  // namespace zr
