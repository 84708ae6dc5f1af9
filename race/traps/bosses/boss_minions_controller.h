#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Animator;
class BossMinionControllerV2;

// Keeps a swarm of minions around the boss of a boss trial, one for each follow point. They guard their points, and in the
// attack phase each point sends one of them at a racer.
class BossMinionsController : public Component {
 public:
  struct SpawnPoint {
    struct FollowPointSettings {
      Ref<SceneObject> followPoint;
      float attackAngle = 0;  // degrees, the full width of the cone
      static void Describe(FieldTable& table);
    };
    Ref<SceneObject> point;   // from which the minions emerge
    Ref<Animator> animation;  // plays that
    float attackRange = 0;    // metres
    std::vector<FollowPointSettings> followPoints;
    static void Describe(FieldTable& table);
  };

  // The slot of one follow point.
  struct MinionAttachController {
    Ref<SceneObject> followPoint, spawnSource;
    Ref<Animator> spawnAnim;
    Vec3 attackDirection;  // in the world, as it was when the slot was made
    float attackDistance = 0, attackAngle = 0;
    Ref<BossMinionControllerV2> follower;
    bool isBusy = false;  // stays so once it has attacked

    void Spawn(BossMinionsController& swarm);
    bool HaveFollower() const { return static_cast<bool>(follower); }
    bool IsFollowerReady() const;
    void FindVictim();
  };

  // --- settings ---
  std::vector<SpawnPoint> spawnPoints;
  Ref<BossMinionControllerV2> minionPrefab;
  int countDesired = 10;                               // busy slots
  float spawnPeriodDefend = 2, spawnPeriodAttack = 2;  // seconds

  void SpawnIfNeeded();
  void ProcessAttack();
  int GetBusyControllerCount();                       // frees the slots whose minions are gone
  MinionAttachController* GetFreeAttachController();  // null when all are busy
  BossMinionControllerV2& SpawnMethod(SceneObject& spawnSource, SceneObject& followPoint, Animator& animator);

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Routine SpawnMethodRoutine(Ref<BossMinionControllerV2> minion, Ref<SceneObject> followPoint,
                             Ref<Animator> animator);
  void SwapTwoAtRandom();

  std::vector<MinionAttachController> _attachControllers;
  float _spawnCountDownTimer = 0;  // seconds
};

}  // namespace zr
