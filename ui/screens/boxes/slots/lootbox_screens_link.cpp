/*
 * Forwards calls made through the LootboxScreens and CarUnpacking interfaces to the concrete
 * screens, so that callers depend on the interfaces alone. Init has to run before such calls,
 * because it registers the object with Upward. The object keeps no state of its own; the screens
 * hold it.
 */
#include "foundation/startup/singletons.h"
#include "server/upward/car_unpacking.h"
#include "ui/screens/boxes/info/lootbox_info_popup.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/purchase/lootbox_popup_manager.h"
#include "ui/screens/boxes/slots/lootbox_garage_buttons.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/upward/lootbox_screens.h"

namespace zr {

// Answers what the lower layers and the shared widgets ask of the screens of boxes and new cars.
class LootboxScreensLink : public SingletonDontdestroy<LootboxScreensLink>,
                           public LootboxScreens,
                           public CarUnpacking {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<LootboxScreens>::Offer(this);
    Upward<CarUnpacking>::Offer(this);
    // The popups are answered by their own manager, not by this object.
    Upward<LootboxPopups>::Offer(&LootboxPopupManager::Instance());
  }

 private:
  void OpenIfHaveInstantBox(bool canBuyMore) override {
    // The flag is turned round: a canBuyMore of true reaches the opening screen as false.
    LootboxOpeningScreen::OpenIfHaveInstantBox(!canBuyMore);
  }
  void OpenScene(bool selectNonEmptySlot) override { LootboxSceneScreen::Open(selectNonEmptySlot); }
  void OpenOpening(int slot, schema::TLootboxSlotType slotType, bool disableBuyMore) override {
    LootboxOpeningScreen::Open(slot, slotType, disableBuyMore);
  }
  void OpenInfo(const std::string& lootboxId, bool hideMvp, bool disableSwitchMvp) override {
    LootboxInfoPopup::Open(lootboxId, hideMvp, disableSwitchMvp);
  }
  void ShowLeagueNewLootbox(SceneObject& lootboxButton) override {
    // The object passed in must carry a LootboxGarageButtonV2, which is looked up on it here.
    lootboxButton.Get<LootboxGarageButtonV2>()->ShowLeagueNewLootbox();
  }
  void SpeedUp(int slot, std::function<void()> onSuccess, std::function<void()> onFail) override {
    LootboxSceneScreen::SpeedUp(slot, std::move(onSuccess), std::move(onFail));
  }

  void AddNewCar(const std::vector<schema::CarBaseId>& cars) override { UnpackScreen::AddNewCar(cars); }
  void ClearQueueCars() override {
    UnpackScreen::ClearQueueCars();
    // The queue is emptied first; then the screen is hidden if it is in the stack, so it doesn't
    // stay open over an empty queue.
    if (UnpackScreen::InStack()) UnpackScreen::Hide();
  }
  bool HasUnpackingCars() const override { return UnpackScreen::HasUnpackingCars(); }
  bool OpenNewCar(std::function<void()> onClose) override {
    return UnpackScreen::OpenNewCar(std::move(onClose));
  }
  void OpenCarReward(const std::string& carReward, const std::vector<std::string>& convertedRewards,
                     std::function<void()> onClose) override {
    UnpackScreen::OpenCarReward(carReward, convertedRewards, std::move(onClose));
  }
};

// The explicit instantiation generates the template's members here, though nothing else in this
// source names them.
template struct Registered<LootboxScreensLink>;

}  // namespace zr
