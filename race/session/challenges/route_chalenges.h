#pragma once

#include <string>
#include <vector>

#include "race/session/challenges/chalenge_abstract.h"

// The challenges that are about where the player drives.
namespace zr {

class CarController;
class TrackCertainPathDetector;

class CoverCertainRouteChalengeController : public ChalengeAbstract {
 public:
  Ref<TrackCertainPathDetector> certainPathDetector;

  ChalengeType GetChalengeType() const override { return ChalengeType::CoverACertainRoute; }
  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// The player has to reach a speed within the section of the detector on the same object. It has no time limit: it fails
// at the section's end.
class ReachSpeedMarkerInSectionChalengeController : public ChalengeAbstract {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::ReachSpeedMarkerInSection; }
  void OnCreated() override;
  void OnFrame() override;

 private:
  bool _isPathStarted = false;
};

// One of the places that a challenge wants visited. It stands on a trigger, and plays its animation for every car.
class CertainPointController : public Component {
 public:
  std::string animatorPlayerVisitKey = "PlayerVisit";
  std::string animatorOpponentVisitKey = "OpponentVisit";  // without effect

  Notification<CarController&, CertainPointController&> onPointVisit;

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);
};

// The player has to visit every point below this object, in any order.
class VisitCertainPointsChallengeController : public ChalengeAbstract {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::VisitCertainPoints; }
  void OnCreated() override;

 private:
  void OnPointVisit(CarController& car, CertainPointController& point);

  std::vector<Ref<CertainPointController>> _pointsLeft;
};

}  // namespace zr
