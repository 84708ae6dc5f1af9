#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "graphics/cameras/car_camera.h"
#include "race/session/definitions/race_event.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

class CarDisolve;
class PlayableDirector;
struct DissolveSettings;
struct Timeline;

// The intro that plays an authored timeline, timed to end three seconds before the start. It finds out which team stands
// at which of two markers, so that the timeline's clips can frame each team and dissolve its cars in.
//
// The root of its rig stands where the grid does, whichever place the player has on it. The markers and the director are
// children of that root.
class CarCameraFlyAroundTeamStatic : public CarCamera {
 public:
  enum class DisolveFallbackBehaviour {
    ShowImmediately,
    StartDisolve
  };  // of the cars, when the timeline is stopped

  // The intro of one track.
  struct LocalSettings {
    std::string name;  // for people
    TrackLocation trackLocation;
    std::shared_ptr<Timeline> timeline;
    std::vector<int> team1Tracks, team2Tracks;  // of the timeline: muted when our team stands at that marker
    Ref<SceneObject> team1Position, team2Position;

    bool HaveTheSame(const TrackLocation& other) const;
    static void Describe(FieldTable& table);
  };

  struct Team {
    Ref<SceneObject> position;
    std::vector<Ref<CarDisolve>> disolves;  // one for each car
    std::vector<Ref<CarController>> controllers;
  };

  int wireframeQueue = 4000;

  static Ref<CarCameraFlyAroundTeamStatic> Instance() { return _instance; }
  static int& OurTeamNumber();  // the slot, 1 or 2, of the competition's first team; 0 before any team race
  static void Skip();           // when it is the current camera; the caller selects the next one

  DisolveFallbackBehaviour DisolveBehaviourOnSkip() const { return _disolveBehaviourOnSkip; }
  const std::shared_ptr<DissolveSettings>& CarDisolveSettings() const { return _carDisolveSettings; }
  const Team* GetTeam(int slot) const;  // null until the teams are placed
  void OverrideDirectorTransform(const Vec3& position, const Quat& rotation, bool enable);  // for this frame
  void NextCamera(TypeCarCamera type, bool fade);                                           // only once

  static float CalculateTime(float duration);  // seconds into a timeline of that length at which it begins
  void Play(std::shared_ptr<Timeline> timeline, float time);
  void EnableDisableTracks(std::shared_ptr<Timeline> timeline, std::span<const int> enable,
                           std::span<const int> disable) const;
  void InitTeams(Ref<SceneObject> marker1, Ref<SceneObject> marker2);  // throws for a team without cars
  static bool OurTeamIsFirst(const Vec3& marker1, const Vec3& marker2);
  std::vector<Ref<CarDisolve>> GetDisolves(std::span<const Ref<CarController>> cars) const;
  static void TurnOffDisolves(const Team* team);
  static void ShowCarDisolve();

  void OnCreated() override;
  void OnEnabled() override { StartRoutine(Run()); }
  void OnLateFrame() override;
  void OnDisabled() override { StopPlaying(); }
  static void Describe(FieldTable& table);

 protected:
  void UpdateCamera(float dt, float dtUnscaled) override;
  void OnCarAttach() override {}
  void OnCarSwitch() override {}
  void OnCarDetach() override {}

 private:
  Routine Run();
  Routine HandOverAfter(float seconds, TypeCarCamera type);
  void StopPlaying();
  void TurnOffTeamDisolves() const;

  static inline Ref<CarCameraFlyAroundTeamStatic> _instance;

  // --- settings ---
  Ref<PlayableDirector> _playableDirector;
  Ref<SceneObject> _versus;  // the caption between the teams' shots
  TypeCarCamera _nextCamera = TypeCarCamera::CountDown;
  std::vector<LocalSettings> _localSettings;
  TypeCarCamera _ifNoLocalSettingsFoundFallback = TypeCarCamera::FlyAround;
  std::shared_ptr<DissolveSettings> _carDisolveSettings;
  DisolveFallbackBehaviour _disolveBehaviourOnSkip = DisolveFallbackBehaviour::ShowImmediately;
  bool _debugAnimation = false;  // for working on a timeline: it loops, and never hands over

  // --- state ---
  bool _isFinished = false;
  std::optional<Team> _team1, _team2;
  bool _overrideTransform = false;
  Vec3 _overridePosition;
  Quat _overrideRotation;
};

}  // namespace zr
