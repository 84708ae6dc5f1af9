/*
 * Puts an inactive object on the lip of each ramp, gives it a launch spline and a trigger box that
 * share its pose, and switches it on once both are filled in.
 */
#include "race/track/track_jumps.h"

#include "platform/format.h"
#include "platform/physics.h"
#include "race/car/car_jump_volume.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {

void TrackJumps::OnCreated() {
  const Track& track = *Get<Road>()->track;
  std::vector<TrackPlaces::Place> places = TrackPlaces::Find(track).ramps;
  constexpr float depth = 3, height = 3;  // metres
  for (size_t i = 0; i < places.size(); ++i) {
    // Pairs by index, so the places have to come in the order of the track's ramps.
    const Track::Ramp& ramp = track.ramps[i];
    SceneObject& lip = SceneObject::Create(Format("jump {0}", i + 1), Object());
    lip.SetActive(false);
    lip.layer = Layers::Find("JumpVolumes");
    // A ramp 14 m long and 1.6 m high gets its lip 14 m ahead and 2 m up.
    lip.SetPose(places[i].position + places[i].rotation * Vec3{0, ramp.height + 0.4f, ramp.length},
                places[i].rotation);
    JumpSpline& spline = lip.Add<JumpSpline>();
    spline.angleToHorizonMin = spline.angleToHorizonMax = pitch;
    spline.startSpeedMinKmph = minSpeedKmph;
    spline.startSpeedMaxKmph = maxSpeedKmph;
    spline.jumpDurationEstimate = 1.1f;
    CarJumpVolume& volume = lip.Add<CarJumpVolume>();
    volume.id = static_cast<int>(i) + 1;
    volume.spline = spline;
    volume.isScoringJumpCollider = true;
    BoxCollider& box = lip.Add<BoxCollider>();
    box.isTrigger = true;
    // Spans from 3 m before the lip up to it, and from 0.5 m below to 2.5 m above.
    box.center = {0, height / 2 - 0.5f, -depth / 2};
    box.size = {ramp.width, height, depth};
    lip.SetActive(true);
  }
}

void TrackJumps::Describe(FieldTable& table) {
  table.Field("minSpeedKmph", &TrackJumps::minSpeedKmph).Field("maxSpeedKmph", &TrackJumps::maxSpeedKmph);
  table.Field("pitch", &TrackJumps::pitch);
}
template struct Registered<TrackJumps>;

}  // namespace zr
