#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/settings/score_settings.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/car/controller/road_position.h"

namespace zr {

class AnchoredRect;
class GateScoreTrigger;
class Label;
class Material;
class Participant;
class VFXParticlesController;
struct FullScreenFX;

// Two posts across the road. A car that drives between them earns seconds in a gate-time race and points in any other.
// Each collection, by anybody, pays the next entry of the gate's reward table and lets the gate grow towards its full
// width; gates taken in their linked order make a combo. Every program detects collections itself, and clients also
// take over the race server's count. The gate's forward axis points from the first post to the second.
class GateScore : public Component {
 public:
  // --- settings ---
  GateType gateType = GateType::Default;
  std::vector<Ref<GateScore>> prevGates;  // collected just before this one, they continue a combo
  bool dontCheckPathToStart = false;      // stays even when no road leads here from the start
  Ref<GateScoreTrigger> gateTrigger;
  std::vector<Ref<SceneObject>> pointsStaff;        // the posts
  std::vector<Vec3> points{{1, 0, 0}, {-1, 0, 0}};  // their local positions at scale 1
  float gateScale = 1;
  float animationScale = 0.0025f;  // growth of the scale in one frame
  Ref<SceneObject> canvas;         // holds the label, between the first two posts
  Ref<Label> label;                // shows the next reward
  Ref<AnchoredRect> pointsBack, canvasBack;
  Vec2 minMaxPointsBackSize;  // width of both backgrounds at scale 0 and at scale 1, canvas units
  std::shared_ptr<Material> stripesMaterial;       // shared by all gates
  float stripesScrollingSpeed = 0.1f;              // texture heights per second
  Ref<VFXParticlesController> vfxOnGateEnter;      // template of the effect on the collecting car
  std::shared_ptr<FullScreenFX> cameraFXSettings;  // full-screen effect when the player collects

  static const std::vector<GateScore*>& ActiveGates();       // those that can be reached in this race
  static inline Notification<int /*comboCount*/> onPassed;   // by the player, with each step of a combo
  static bool IsGateTime();                                  // the race's gates pay seconds
  static void CollectGate(int id, int count);                // on a client: the race server's count
  static std::string RewardText(int points, float seconds);  // the one of the two that this race pays

  int GetId() const { return _id; }
  void SetId(int id) { _id = id; }
  int CollectedCount() const { return _collectedCount; }
  const RoadPosition& GetRoadPosition() const { return _roadPosition; }
  Vec3 GetClosestPoint(const Vec3& point) const;  // of its trigger

  Vec3 GetPoint(int index) const;  // where a post stands in the world at scale 1
  void SetPoint(int index, const Vec3& worldPosition, bool revalidate);
  void SetScale(float scale);  // grows from there to the size that its collections have earned
  void Revalidate();           // lays out posts, trigger and label

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void CheckReachability();
  bool IsReachable() const;
  void OnCollected(Participant& participant);
  void CollectByPlayer(Participant& participant);
  void SetCollectedCount(int count);
  static void AddRaceTime(const Participant& participant, float seconds);
  void Vfx(Participant& participant) const;
  void Combo(Participant& participant);
  Routine Grow();
  void RevalidatePosts();
  void RevalidateTrigger();
  void RevalidateLabel();

  int _id = 0;  // names it in packets
  int _collectedCount = 0;
  float _startScale = 1, _needScale = 1;
  RoadPosition _roadPosition;
  Routine _growth;
};

// Switches gates off that the scene doesn't use.
class GateDisable : public Component {
 public:
  std::vector<Ref<GateScore>> gates;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
