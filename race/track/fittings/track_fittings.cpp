/*
 * Implements four independent components that share no state: one places its object on the road,
 * one turns it, one sets a body's centre of mass and one keeps a list of cars. Each does its setup
 * in OnCreated, from settings that must be filled by then.
 */
#include "race/track/fittings/track_fittings.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/track/track_places.h"

namespace zr {

template struct Registered<OnTrack>;
template struct Registered<RotationAnimation>;
template struct Registered<CenterOfMass>;
template struct Registered<Waterfall>;

void OnTrack::OnCreated() {
  const TrackPlaces::Place place = TrackPlaces::On(Name(), segment, distance, side);
  Object().SetPose(place.position, place.rotation);
}

void OnTrack::Describe(FieldTable& table) {
  table.Priority(-10);  // Those who read the place are created later.
  table.Field("segment", &OnTrack::segment)
      .Field("distance", &OnTrack::distance)
      .Field("side", &OnTrack::side);
}

// --- RotationAnimation ---

void RotationAnimation::OnFrame() {
  // In a network race this only bridges the time between steps, as OnStep overwrites it. The
  // server leaves the turning to OnStep altogether.
  _timeAnimation += Time::Delta();
  if (!UNetwork::IsServer()) UpdateRotation();
}

void RotationAnimation::OnStep() {
  if (!UNetwork::IsConnected()) return;
  // Set from the tick count rather than added up, so a peer's frame times can't make its angle
  // drift.
  _timeAnimation = Time::Step() * static_cast<float>(UNetwork::Ticks().fixedTicks);
  UpdateRotation();
}

// Works from the start rotation and the whole time, so calling it twice turns nothing further.
// With a frameVal of 2 about one axis, half a second gives 2 * (0.5 * 60) = 60 degrees.
void RotationAnimation::UpdateRotation() {
  Object().SetLocalRotation(Quat::Euler(_startRotation + frameVal * (_timeAnimation * framesPerSecond)));
}

void RotationAnimation::Describe(FieldTable& table) { table.Field("frameVal", &RotationAnimation::frameVal); }

// --- CenterOfMass ---

void CenterOfMass::OnCreated() { Get<Body>()->SetCenterOfMass(centerMass); }

void CenterOfMass::Reset() {
  Body& body = *Get<Body>();
  // The reset has to come before the read, which would otherwise return the centre set earlier.
  body.ResetCenterOfMass();
  centerMass = body.CenterOfMass();
}

void CenterOfMass::Describe(FieldTable& table) { table.Field("centerMass", &CenterOfMass::centerMass); }

// --- Waterfall ---

void Waterfall::OnCreated() { _offsetPerStep = offset * Time::Step(); }
void Waterfall::OnEnabled() { CarController::onCarDisabled.Add(this, &Waterfall::Remove); }
void Waterfall::OnDisabled() { CarController::onCarDisabled.Remove(this, &Waterfall::Remove); }

void Waterfall::OnTriggerEnter(Collider& other) {
  if (const Ref<CarController> car = other.Get<CarController>()) _cars.push_back(car);
}

void Waterfall::OnTriggerExit(Collider& other) {
  if (const Ref<CarController> car = other.Get<CarController>()) Remove(*car);
}

// Takes out one entry at most, to match the one that each enter adds: after two enters and one
// exit the car is still listed. A car that isn't listed is ignored, as when its exit follows its
// removal on being disabled.
void Waterfall::Remove(CarController& car) {
  if (const auto found = std::ranges::find(_cars, Ref(car)); found != _cars.end()) _cars.erase(found);
}

void Waterfall::Describe(FieldTable& table) { table.Field("offset", &Waterfall::offset); }

}  // namespace zr
