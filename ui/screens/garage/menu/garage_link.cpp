/*
 * Connects the garage to code that knows it only through small interfaces. Init offers this object
 * under each of them and subscribes to two events: a change of the garage's state, which puts the
 * fleet back on the platforms, and the locking of a feature, which resets the offers. The calls
 * are then handed on to the starter, the offer unlocker or the garage screen.
 */
#include "foundation/startup/singletons.h"
#include "graphics/cameras/menu/camera_state.h"
#include "meta/features/features_locker.h"
#include "meta/upward/garage_offer_gate.h"
#include "meta/upward/garage_repaint.h"
#include "platform/drawing/camera.h"
#include "server/profile/fleet.h"
#include "services/upward/garage_start.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/menu/garage_offer_unlocker.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/menu/garage_starter.h"
#include "ui/screens/garage/menu/garage_view.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/upward/garage_fog.h"

namespace zr {

// Answers what the lower layers and the shared widgets ask of the garage, also before its scene has loaded.
class GarageLink : public SingletonDontdestroy<GarageLink>,
                   public GarageStart,
                   public GarageOfferGate,
                   public GarageRepaint,
                   public GarageFog {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<GarageStart>::Offer(this);
    Upward<GarageOfferGate>::Offer(this);
    Upward<GarageRepaint>::Offer(this);
    Upward<GarageFog>::Offer(this);
    // The car list's updates are answered by its own service; it is only offered from here.
    Upward<CarListUpdates>::Offer(&CarListService::Instance());
    RaceGarageManager::onStateChange.Add(this, &PutCarsBack);
    FeaturesLocker::onLock.Add(this, [](Feature feature) {
      if (feature == Feature::Offers) GarageOfferUnlocker::OnOffersLocked();
    });
  }

 private:
  // Elsewhere the platforms are hidden. An unboxing takes their car away, and a look at one that isn't the player's leaves
  // that there.
  static void PutCarsBack(GarageState state) {
    // The state can change while no main platform exists, and then there is nothing to fill.
    if (state == GarageState::Garage && GarageMainPlatform::Current())
      GarageMainPlatform::Current()->ShowCurrentFleet();
  }

  bool IsFirstLoaded() const override { return GarageStarter::IsFirstLoaded(); }
  bool CanShowOffers() const override { return GarageOfferUnlocker::CanShowOffers(); }

  void StartRepaintAsync() override {
    // A request is dropped while the garage isn't active; GarageScreen::OnShow sees to a repaint
    // when it comes up.
    if (GarageScreen::IsActive()) ScreenController::Instance().GetScreen<GarageScreen>()->StartRepaintAsync();
  }
  void ClearFogOfMainCamera() override {
    // The screen may be absent, and then there is no camera state to clear.
    if (const Ref<GarageScreen> garage = ScreenController::Instance().GetScreen<GarageScreen>(false))
      garage->Get<GarageView>()->GetCameraState()->ClearFog(Camera::Main());
  }
};

template struct Registered<GarageLink>;

}  // namespace zr
