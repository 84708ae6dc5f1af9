#include "race/car/controller/car_controller.h"
#include "race/session/participants/player_context.h"
#include "sound/upward/device_player.h"

namespace zr {

// Tells the sound layer which car is the local player's.
class DevicePlayerLink : public Component, public DevicePlayer {
 public:
  void OnCreated() override { Upward<DevicePlayer>::Offer(this); }
  bool Drives(const Component& car) const override { return &car == PlayerContext::Car().Get(); }
};
template struct Registered<DevicePlayerLink>;

}  // namespace zr
