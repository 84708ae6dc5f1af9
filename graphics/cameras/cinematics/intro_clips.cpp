/*
 * Lets the timeline of an intro cut between the teams' markers, dissolve a team's cars in and hand
 * over to the next camera. The behaviours that the assets create reach the running intro through
 * IntroCamera::Instance() and take the teams from it. A team shot clip only records its team; the
 * mixer of its track picks one clip and moves the director. A dissolve clip fetches its cars when
 * the graph starts, so the teams have to be placed before that.
 */
#include "graphics/cameras/cinematics/intro_clips.h"

#include "graphics/car_fx/shaders/car_disolve.h"
#include "platform/maths/random.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {

// Explicit instantiation makes the compiler emit the members of Registered for these types, static
// ones included, though nothing here calls them.
template struct Registered<ChangeCameraPlayableAsset>;
template struct Registered<TeamShotPlayableAsset>;
template struct Registered<TeamShotTrack>;
template struct Registered<DisolveCarPlayableAsset>;

namespace {

using IntroCamera = CarCameraFlyAroundTeamStatic;

class ChangeCameraPlayableBehaviour : public PlayableBehaviour {
 public:
  explicit ChangeCameraPlayableBehaviour(const ChangeCameraPlayableAsset& asset)
      : _nextCamera(asset.nextCamera), _fade(asset.fade) {}
  void OnPlay(const Moment&) override { IntroCamera::Instance()->NextCamera(_nextCamera, _fade); }

 private:
  TypeCarCamera _nextCamera;
  bool _fade;
};

class TeamShotBehaviour : public TrackMixer {
 public:
  void ProcessFrame(std::span<const Input> inputs) override {
    const IntroCamera::Team* team = nullptr;
    // A later input overwrites an earlier one, even with a null team, and then the director isn't
    // moved.
    for (const Input& input : inputs)
      if (const auto* shot = dynamic_cast<TeamShotPlayableBehaviour*>(input.behaviour); shot && shot->enabled)
        team = shot->team;
    // The override holds for one frame, so it is renewed at each call. Marker and director share a
    // parent, which is why the local pose can be handed over as it is.
    if (team && team->position)
      IntroCamera::Instance()->OverrideDirectorTransform(team->position->LocalPosition(),
                                                         team->position->LocalRotation(), true);
  }
};

class DisolveCarPlayableBehaviour : public PlayableBehaviour {
 public:
  explicit DisolveCarPlayableBehaviour(const DisolveCarPlayableAsset& asset)
      : _team(asset.team), _timeOffsets(asset.TimeOffsets()) {}

  static bool CanPlay() { return IntroCamera::Instance() && RaceEndController::IsTeamRace(); }

  void OnGraphStart() override {
    // Without a team the list stays empty, and the loops below do nothing.
    if (const IntroCamera::Team* team = CanPlay() ? IntroCamera::Instance()->GetTeam(_team) : nullptr)
      _carDisolves = team->disolves;
    ForCars([](CarDisolve& car, float) { car.InitializeManualControl(); });
  }

  void OnPlay(const Moment&) override {
    constexpr float untilTheClockIsSet = 100;  // seconds
    // ProcessFrame then sets the time of each car from the clip.
    ForCars([](CarDisolve& car, float) { car.EnableEffect(untilTheClockIsSet); });
  }

  void ProcessFrame(const Moment& moment) override {
    // A car with an offset of -0.4 stands at -0.4 when the clip begins and reaches 0 after 0.4
    // seconds, which makes it late.
    ForCars([&](CarDisolve& car, float offset) { car.SetTime(offset + moment.time, false); });
  }

  void OnGraphStop() override {
    // ForCars has checked the instance before each call, so it can be used here directly.
    // StartDisolve puts a car back to its own offset; otherwise its effect is switched off.
    ForCars([](CarDisolve& car, float offset) {
      if (IntroCamera::Instance()->DisolveBehaviourOnSkip() ==
          IntroCamera::DisolveFallbackBehaviour::StartDisolve)
        car.SetTime(offset, true);
      else
        car.SetEnabled(false);
    });
  }

 private:
  // Cars beyond the fourth share the offsets of the first ones.
  void ForCars(const std::function<void(CarDisolve&, float)>& act) const {
    // CanPlay is asked again for each car, so the loop ends as soon as the intro is gone. The
    // fifth car has index 4 and takes offset 4 % 4 = 0.
    for (size_t i = 0; CanPlay() && i < _carDisolves.size(); ++i)
      if (_carDisolves[i]) act(*_carDisolves[i], _timeOffsets[i % _timeOffsets.size()]);
  }

  int _team;
  std::array<float, 4> _timeOffsets;
  std::vector<Ref<CarDisolve>> _carDisolves;
};

}  // namespace

const IntroCamera::Team* TeamShotPlayableBehaviour::GetTeam(Team team) {
  const int ours = IntroCamera::OurTeamNumber();
  // The order must match the enum. If ours is 2, the table reads 0, 1, 2, 2, 1: Our gives slot 2
  // and Opponent slot 1.
  const int slots[] = {0, 1, 2, ours, ours == 1 ? 2 : 1};  // by Team
  return IntroCamera::Instance()->GetTeam(slots[static_cast<size_t>(team)]);
}

void TeamShotPlayableBehaviour::OnPlay(const Moment&) {
  // Looked up when the clip starts rather than when it is created, so teams placed in between are
  // found.
  team = GetTeam(_shown);
  enabled = true;
}

std::array<float, 4> DisolveCarPlayableAsset::TimeOffsets() const {
  // The fixed seed gives the same four offsets at each call. With a timeOffset of 0 and a
  // timeRandomization of 1 they lie between -1 and 0.
  Random random(static_cast<uint64_t>(timeRandomizationSeed));
  std::array<float, 4> offsets{};
  for (float& offset : offsets) offset = timeOffset - random.Range(0.0f, timeRandomization);
  return offsets;
}

std::unique_ptr<PlayableBehaviour> ChangeCameraPlayableAsset::CreatePlayable(PlayableDirector&) const {
  return std::make_unique<ChangeCameraPlayableBehaviour>(*this);
}

std::unique_ptr<PlayableBehaviour> TeamShotPlayableAsset::CreatePlayable(PlayableDirector&) const {
  return std::make_unique<TeamShotPlayableBehaviour>(team);
}

std::unique_ptr<TrackMixer> TeamShotTrack::CreateTrackMixer() const {
  return std::make_unique<TeamShotBehaviour>();
}

std::unique_ptr<PlayableBehaviour> DisolveCarPlayableAsset::CreatePlayable(PlayableDirector&) const {
  return std::make_unique<DisolveCarPlayableBehaviour>(*this);
}

void ChangeCameraPlayableAsset::Describe(FieldTable& table) {
  using T = ChangeCameraPlayableAsset;
  table.Field("nextCamera", &T::nextCamera);
  table.Field("fade", &T::fade);
}

void TeamShotPlayableAsset::Describe(FieldTable& table) { table.Field("team", &TeamShotPlayableAsset::team); }

void DisolveCarPlayableAsset::Describe(FieldTable& table) {
  using T = DisolveCarPlayableAsset;
  table.Field("team", &T::team);
  table.Field("timeRandomization", &T::timeRandomization);
  table.Field("timeRandomizationSeed", &T::timeRandomizationSeed);
  table.Field("timeOffset", &T::timeOffset);
}

}  // namespace zr
