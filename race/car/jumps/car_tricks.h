#pragma once

namespace zr {

class RigidbodyModel;
struct CarTricksQueue;

// Rolls the car for one step of its jump off the given volume. True while a trick is on.
bool ProcessTricks(CarTricksQueue& queue, RigidbodyModel& model, float dt, int jumpVolumeId);

}  // namespace zr
