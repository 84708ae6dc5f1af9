/*
 * Shows an offer's pack over a still of what was on screen, with a picture rendered from a
 * separate set. Open picks the tab, takes the still and opens the screen; OnShow gives the pack
 * its offer, and SetupScene connects the set's picture and the still to their images. The still is
 * kept in the world state: OnShow also uses it to tell a plain return from a showing that must be
 * built up, and OnDisabled drops it.
 */
#include "ui/screens/offers/scene/offer_scene_screen.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/offers/offers_helper.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "rendering/quality/gpu_info.h"
#include "rendering/screen_effects/graphics_helper.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/scene/state_controllers.h"
#include "ui/screens/offers/packs/base_offer_pack.h"
#include "ui/screens/offers/scene/offer_scenes.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<OfferSceneScreen>;

namespace {

struct OfferBackground {
  std::shared_ptr<RenderTexture> texture;  // from an opening until the screen is hidden
};

void ShowTexture(Ref<Image> image, const std::shared_ptr<RenderTexture>& texture, bool isUpsideDown) {
  // A null texture gives a null sprite, but the image itself must exist, as its scale is set in
  // either case.
  ShowIcon(image, texture ? std::make_shared<Sprite>(texture) : nullptr);
  image->Object().SetLocalScale({1, isUpsideDown ? -1.0f : 1.0f, 1});
}

}  // namespace

// --- opening ---

void OfferSceneScreen::Open(schema::TOfferType type) {
  if (OfferPtr offer = OffersHelper::GetOfferByType(type)) Open(std::move(offer));
}

void OfferSceneScreen::Open(OfferPtr offer) {
  if (LootboxService::IsHaveInstantLootbox()) return;
  if (!offer) return LogError("Can`t open 'null' offer!");
  OfferSceneScreen& screen = *ScreenController::Instance().GetScreen<OfferSceneScreen>();
  InitOfferTab(*offer, screen);
  // Checked before Hide, so that an offer without a pack is refused without closing anything.
  if (!screen._currentOfferTab.content)
    return LogError("Can`t open '{0}' {1} offer without offer tab!", offer->Id(), offer->Type());

  // Set before the screen opens, because OnShow hands it to the pack and the car on the set asks
  // for it through CurrentOffer.
  screen._currentOffer = offer;
  Hide();  // An offer that opens over another takes its place.
  // Taken after Hide, to keep the previous offer out of the still, and before the opening, to keep
  // this one out.
  TakeBackGroundScreenShot(true);
  SimpleScreen::Open();
  try {
    // A pack that throws is only logged. The screen stays open and the opening is still noted, so
    // it counts for the daily limit.
    screen._currentOfferTab.content->Repaint();
  } catch (const std::exception& error) {
    LogError("Exception occured while processing '{0}' tab => incorrect content\n{1}\n{2}", offer->Name(),
             error.what(), screen._currentOfferTab.content->Type().name);
  }
  NoteOpened(*offer);
}

void OfferSceneScreen::InitOfferTab(const Offer& offer, OfferSceneScreen& screen) {
  // Super offers are matched by template, the others by type. Without a match an empty tab
  // replaces the former one, so that the pack of an earlier offer isn't taken for this one.
  const OfferTab* tab = nullptr;
  if (!offer.IsSuperOffer())
    tab = FindEntry(screen._offersTab, &OfferTab::type, offer.Type());
  else if (const auto* entry =
               FindEntry(screen._superOffersTab, &SuperOfferTab::offerTemplate, offer.Template()))
    tab = &entry->tab;
  screen._currentOfferTab = tab ? *tab : OfferTab();
}

OfferPtr OfferSceneScreen::CurrentOffer() {
  const Ref<OfferSceneScreen> screen = ScreenController::Instance().GetScreen<OfferSceneScreen>(false);
  return screen ? screen->_currentOffer : nullptr;
}

void OfferSceneScreen::TakeBackGroundScreenShot(bool blur) {
  constexpr int blurredShrink = 8;
  const int shrink = blur ? blurredShrink : 1;
  std::shared_ptr<RenderTexture>& texture = WorldState<OfferBackground>().texture;
  // An existing texture is drawn over again. The blurred still needs only an eighth of each side:
  // 1920 by 1080 becomes 240 by 135, a 64th of the pixels.
  if (!texture)
    texture = std::make_shared<RenderTexture>(Screen::Width() / shrink, Screen::Height() / shrink, false);
  GraphicsHelper::TakeBackGroundScreenShot(texture, blur);
}

// --- showing and hiding ---

void OfferSceneScreen::OnShow(bool backNavigation) {
  const Ref<BaseOfferPack> pack = _currentOfferTab.content;
  if (!pack) return;
  // Coming back from a popup that lay on top changes nothing.
  if (backNavigation && WorldState<OfferBackground>().texture) return;

  for (const OfferTab& tab : _offersTab) SetActiveSafe(tab.content, false);
  for (const SuperOfferTab& entry : _superOffersTab) SetActiveSafe(entry.tab.content, false);
  // Init comes before the activation, so that the pack has its offer by the time it is enabled.
  pack->Init(_currentOffer);
  SetActiveSafe(pack, true);
  pack->OnShow();
  SetActiveSafe(_offerPopUpParentGo, _currentOfferTab.isOfferPopUp);
  SetupScene();
}

void OfferSceneScreen::SetupScene() {
  SetSceneCtrlOfferSceneActive(true);
  const Ref<OfferScenes> scenes = OfferScenes::Instance();
  if (!scenes) return;

  if (const Ref<Image> view = _currentOfferTab.content->SceneView()) {
    const auto [width, height] = view->Area().Size();
    const auto picture = _currentOffer->IsSuperOffer()
                             ? scenes->OpenSceneAndGetTexture(_currentOffer->Template(), width, height)
                             : scenes->OpenSceneAndGetTexture(_currentOfferTab.type, width, height);
    // Render textures have their origin at the bottom in OpenGL and at the top in other graphics
    // APIs, so the picture is turned over by a negative vertical scale where needed. The still
    // below has a condition of its own.
    ShowTexture(view, picture, !GpuInfo::IsOpenGlCoords());
  }
  ShowTexture(_backgroundScreenShot, WorldState<OfferBackground>().texture, GpuInfo::IsMetalApi());
}

void OfferSceneScreen::OnDisabled() {
  WorldState<OfferBackground>().texture = nullptr;
  ShowIcon(_backgroundScreenShot, nullptr);
  // A deep link clears the stack without telling its screens.
  if (const Ref<OfferScenes> scenes = OfferScenes::Instance()) scenes->DisableAllScenes();
}

Ref<RGStateCtrlScene> OfferSceneScreen::GetRaceGarageStateCtrlScene() {
  const Ref<RaceGarageManager> garage = RaceGarageManager::Instance();
  // The cast gives null when the state has a controller of another type.
  // SetSceneCtrlOfferSceneActive then does nothing, and TryAutoOpenCoroutine reports that the
  // offer hasn't opened.
  return garage ? dynamic_cast<RGStateCtrlScene*>(garage->GetControllerByState(GarageState::OfferScene).Get())
                : nullptr;
}

void OfferSceneScreen::SetSceneCtrlOfferSceneActive(bool active) {
  if (const Ref<RGStateCtrlScene> controller = GetRaceGarageStateCtrlScene()) controller->SetActive(active);
}

void OfferSceneScreen::OfferTab::Describe(FieldTable& table) {
  table.Field("type", &OfferTab::type)
      .Field("content", &OfferTab::content)
      .Field("isOfferPopUp", &OfferTab::isOfferPopUp);
}

void OfferSceneScreen::SuperOfferTab::Describe(FieldTable& table) {
  // The key and the member differ because "template" is a C++ keyword.
  table.Field("template", &SuperOfferTab::offerTemplate).Field("tab", &SuperOfferTab::tab);
}

void OfferSceneScreen::Describe(FieldTable& table) {
  using Self = OfferSceneScreen;
  BaseScreen::Describe(table);
  table.Field("backgroundScreenShot", &Self::_backgroundScreenShot).Field("offersTab", &Self::_offersTab);
  table.Field("superOffersTab", &Self::_superOffersTab)
      .Field("offerPopUpParentGo", &Self::_offerPopUpParentGo);
}

}  // namespace zr
