#pragma once

#include <array>

#include "graphics/cameras/cinematics/car_camera_fly_around_team_static.h"
#include "platform/timeline/timeline.h"

namespace zr {

// The clips and tracks that work with the CarCameraFlyAroundTeamStatic whose director plays them.

// Ends the intro.
struct ChangeCameraPlayableAsset : PlayableAsset {
  TypeCarCamera nextCamera = TypeCarCamera::CountDown;
  bool fade = true;

  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

class TeamShotPlayableBehaviour : public PlayableBehaviour {
 public:
  enum class Team { None, First, Second, Our, Opponent };

  explicit TeamShotPlayableBehaviour(Team shown) : _shown(shown) {}
  static const CarCameraFlyAroundTeamStatic::Team* GetTeam(Team team);

  const CarCameraFlyAroundTeamStatic::Team* team = nullptr;
  bool enabled = false;

  void OnPlay(const Moment&) override;
  void OnPause() override { enabled = false; }

 private:
  Team _shown;
};

// While it lasts the director stands at a team's marker. It belongs on a TeamShotTrack, whose last active clip wins.
struct TeamShotPlayableAsset : PlayableAsset {
  TeamShotPlayableBehaviour::Team team = TeamShotPlayableBehaviour::Team::None;

  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

struct TeamShotTrack : TrackAsset {
  std::unique_ptr<TrackMixer> CreateTrackMixer() const override;
};

// Dissolves the cars of a team in, one after the other. It acts only in a team race.
struct DisolveCarPlayableAsset : PlayableAsset {
  int team = 1;                 // the slot
  float timeRandomization = 1;  // seconds by which a car may be late
  int timeRandomizationSeed = 0;
  float timeOffset = 0;  // seconds for which the cars have been dissolving when the clip begins

  std::array<float, 4> TimeOffsets() const;  // of each car
  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
