#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/offers.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseOfferPack;
class Image;
class Offer;
class RGStateCtrlScene;

// Presents one offer over a blurred still of the screen before it, with the pack that belongs to the offer's type.
//
// It also keeps the rules by which offers open by themselves: each at most once a day, and none while
// the player has seen an offer and has not visited one of the main sections since.
class OfferSceneScreen : public SimpleScreen<OfferSceneScreen> {
 public:
  struct OfferTab {
    schema::TOfferType type = {};
    Ref<BaseOfferPack> content;
    bool isOfferPopUp = false;  // it stands in the popup's frame

    static void Describe(FieldTable& table);
  };

  struct SuperOfferTab {
    std::string offerTemplate;
    OfferTab tab;

    static void Describe(FieldTable& table);
  };

  // Nothing opens while a box waits to be opened at once.
  static void Open(std::shared_ptr<Offer> offer);
  static void Open(schema::TOfferType type);     // the first current offer of that type, if there is one
  static std::shared_ptr<Offer> CurrentOffer();  // that is shown, or was shown last; may be null

  // --- opening by itself: offer_auto_opening.cpp ---
  static bool IsAutoOpenedPerAppStart(const Offer* offer);  // the player's own openings count too
  static bool WasOpenedToday(const Offer& offer);           // then it doesn't open by itself
  // For the caller to run. `onEnd` may be empty. It learns whether the offer has opened, and is not called when the
  // offer has gone during the wait.
  static Routine TryAutoOpenCoroutine(std::shared_ptr<Offer> offer, std::function<void(bool)> onEnd);
  static void ClearPendingFlag();

  void OnShow(bool backNavigation) override;
  void OnHide() override { SetSceneCtrlOfferSceneActive(false); }
  void OnDisabled() override;
  void OnDestroyed() override { ClearPendingFlag(); }
  static void Describe(FieldTable& table);

 private:
  static void InitOfferTab(const Offer& offer, OfferSceneScreen& screen);
  static void TakeBackGroundScreenShot(bool blur);
  static Ref<RGStateCtrlScene> GetRaceGarageStateCtrlScene();
  static void SetSceneCtrlOfferSceneActive(bool active);
  void SetupScene();

  static void NoteOpened(const Offer& offer);
  static void OnScreenStackChanged();
  static Routine WaitConditionsToAutoOpen(std::shared_ptr<Offer> offer, Ref<RGStateCtrlScene> controller);

  // --- settings ---
  Ref<Image> _backgroundScreenShot;
  std::vector<OfferTab> _offersTab;
  std::vector<SuperOfferTab> _superOffersTab;
  Ref<SceneObject> _offerPopUpParentGo;

  // --- state ---
  OfferTab _currentOfferTab;  // without content while the offer has no tab
  std::shared_ptr<Offer> _currentOffer;
};

}  // namespace zr
