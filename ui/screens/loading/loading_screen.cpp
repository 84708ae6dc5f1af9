/*
 * Runs the loading screen from its first frame to its own destruction. Enabling it sets up
 * picture, hints, title and music and subscribes DestroyImpl to onLoadFinish; after that, OnFrame
 * drives two small state machines, one for the hints and one for the loading. DestroyImpl gets the
 * loaded scene activated, for a race only after its cars and HUD have been loaded, while the
 * screen object itself is destroyed by a routine or by the loading states. Time scale and the
 * covered flag reach beyond this screen, so OnDisabled resets both.
 */
#include "ui/screens/loading/loading_screen.h"

#include <malloc.h>

#include <algorithm>
#include <map>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/car_factory/paint_map.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/animation/tween.h"
#include "platform/canvas/text/label.h"
#include "platform/content/resources.h"
#include "platform/core/time.h"
#include "platform/drawing/device.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_ref.h"
#include "race/net/session/u_network_players.h"
#include "race/net/u_network.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "server/calls/matchmaking_calls.h"
#include "server/cars/car_info.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "sound/music_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/screens/loading/league_panels.h"
#include "ui/screens/loading/loading_background.h"
#include "ui/screens/loading/race_panels.h"
#include "ui/screens/results/common/gameplay_hint.h"
#include "ui/screens/startup/front_layers.h"

namespace zr {

using schema::TRaceMode;

void LoadingScreen::SurfaceIcon::Describe(FieldTable& table) {
  table.Field("name", &SurfaceIcon::name);
  table.Field("surface", &SurfaceIcon::surface);
  table.Field("color", &SurfaceIcon::color);
}

void LoadingScreen::StartGameScreen::Describe(FieldTable& table) {
  table.Field("parent", &StartGameScreen::parent);
  table.Field("carInfo", &StartGameScreen::carInfo);
  table.Field("events", &StartGameScreen::events);
  table.Field("multiplayerV2", &StartGameScreen::multiplayerV2);
  table.Field("lastCoilerV2", &StartGameScreen::lastCoilerV2);
  table.Field("campaign", &StartGameScreen::campaign);
  table.Field("loadingSpinner", &StartGameScreen::loadingSpinner);
}

void LoadingScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("ignoreMusic", &LoadingScreen::_ignoreMusic);
  table.Field("hintTexts", &LoadingScreen::_hintTexts);
  table.Field("hintData", &LoadingScreen::_hintData);
  table.Field("updateTime", &LoadingScreen::_updateTime);
  table.Field("fadeDuration", &LoadingScreen::_fadeDuration);
  table.Field("backImage", &LoadingScreen::_backImage);
  table.Field("fadeImage", &LoadingScreen::_fadeImage);
  table.Field("titleLabel", &LoadingScreen::_titleLabel);
  table.Field("startGameScreen", &LoadingScreen::_startGameScreen);
  table.Field("iconsForSurfaces", &LoadingScreen::_iconsForSurfaces);
}
template struct Registered<LoadingScreen>;

// --- what it shows ---

void LoadingScreen::StartGameScreen::Init(LoadingScreen& screen) const {
  // All panels are hidden first, since the branches below only switch one on. A load that isn't
  // for a race returns with just the spinner showing.
  SetActiveSafe(std::vector<Ref<Component>>{multiplayerV2, lastCoilerV2, events, campaign}, false);
  loadingSpinner->SetActive(true);
  if (!LoadingSceneManager::loadingRace) return;
  const TRaceMode mode = RaceEndController::CurrentMode();
  // A non-null panel means a multiplayer race and settles the choice, so the modes are compared
  // only for other races.
  if (const Ref<BaseLoadingScreenLeagueV2> panel =
          TryInitLeagueScreen(screen, *multiplayerV2, *lastCoilerV2)) {
    panel->InitCancelButton(true, false);
    panel->Repaint();
    SetActiveSafe(screen._hintTexts, false);  // the panel has its own
  } else if (mode == TRaceMode::Event || mode == TRaceMode::DailyChallenge) {
    events->Object().SetActive(true);
    screen.SetRoadSurface(*events->RoadText(), events->RoadIcon());
  } else if (mode == TRaceMode::Campaign) {
    campaign->Object().SetActive(true);
    screen.UpdateCanvasScaler(true);
    SetActiveSafe(screen._hintTexts, false);
  }
}

void LoadingScreen::InitBackgroundImage(Ref<Image> image) {
  if (!image) return;
  // While the logo is visible the image stays disabled and no sprite is fetched. OnFrame calls
  // this again until the image is enabled.
  image->SetEnabled(!LogoScreen::IsVisible());
  if (image->IsEnabled())
    image->sprite = IconManager::GetLoadingBack(LoadingScreenBackground::GetBackgroundId());
}

void LoadingScreen::SetRoadSurface(Label& text, Ref<Image> image) const {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race) return;
  const RoadSurface::Type surface = SceneTracksStorage::Shipped().SurfaceBySceneAndTrack(
      race->trackLocation.sceneName, race->trackLocation.trackCodeName);
  // The icon stays hidden until its callback delivers a sprite. For a surface without an entry in
  // _iconsForSurfaces it stays hidden for good, and the text reads "None" in white.
  if (image) image->SetEnabled(false);
  const auto entry = std::ranges::find(_iconsForSurfaces, surface, &SurfaceIcon::surface);
  const bool isKnown = entry != _iconsForSurfaces.end();
  text.text = isKnown ? Localize(entry->name) : "None";
  text.color = isKnown ? entry->color : Color{1, 1, 1, 1};
  if (!isKnown || !image) return;
  IconManager::GetSurfaceIconAsync(ToText(surface), OnIcon(image.Get(), [image](const Icon& icon) {
                                     image->sprite = icon;
                                     image->SetEnabled(true);
                                   }));
}

void LoadingScreen::OnStarted() {
  // During matchmaking there may be no target race yet, so waiting for a match is enough to set up
  // the panels.
  if (RaceEndController::TargetRaceEvent() || server::IsWaitingMatch()) _startGameScreen.Init(*this);
}

void LoadingScreen::OnEnabled() {
  _state = LoadingState::StartLoading;
  _isNetworkLoading = UNetwork::IsClient();
  // The first hint stands for _updateTime seconds, 5 by default, before HintFsm begins to fade it.
  _nextUpdateTime = Time::Now() + _updateTime;
  LoadingSceneManager::onLoadFinish.Add(this, &LoadingScreen::DestroyImpl);
  InitBackgroundImage(_backImage);

  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  const Ref<TutorialProcessor> tutorial = TutorialProcessor::Instance();
  SetActiveSafe(_fadeImage, race && tutorial && race == tutorial->IntroRace());
  // An event or daily challenge race has its own background, and these hints are hidden over it.
  const bool showsHints = LoadingScreenBackground::IsCommonBackgroundImageUsed();
  SetActiveSafe(_hintTexts, showsHints);
  if (showsHints) ShowNewHint();

  const bool isOwnRace =
      LoadingSceneManager::loadingRace && RaceEndController::CurrentMode() != TRaceMode::League;
  const bool hasTitle =
      isOwnRace && race &&
      LoadingScreenBackground::CheckIfSceneHaveCustomBackground(LoadingSceneManager::LoadingScene());
  SetActiveSafe(_titleLabel, hasTitle);
  if (hasTitle) _titleLabel->text = Localize(race->trackLocation.trackCodeName);
  if (!_ignoreMusic) MusicManager::Switch(MusicType::LoadingTheme);

  // True between two tutorial steps: the first race has been launched, but Step1PrepareRace isn't
  // complete. The car panel then stays hidden and gets no car.
  const bool isFirstLesson = Tutorial().EnableTutorial() &&
                             Tutorial().IsStepComplete(TutorialStepName::Step1LaunchFirstRace) &&
                             !Tutorial().IsStepComplete(TutorialStepName::Step1PrepareRace);
  updateView = isOwnRace && !isFirstLesson;
  SetActiveSafe(_startGameScreen.carInfo, updateView);
}

void LoadingScreen::OnDisabled() {
  // The image lets go of its sprite before the icons are cleared. They are kept while a
  // LoadingBackgroundScreen is visible.
  if (_backImage) _backImage->sprite = nullptr;
  if (!LoadingBackgroundScreen::IsVisible()) IconManager::ClearLoadingIcons();
  LoadingSceneManager::onLoadFinish.Remove(this, &LoadingScreen::DestroyImpl);
  Device::SetCovered(false);
  // The screen can go away while ActivateStart holds the scale at 0; without this, the game's time
  // could stay stopped.
  Time::SetScale(1);
  if (!_ignoreMusic && MusicManager::Instance())
    MusicManager::Switch(Race::Instance() ? MusicType::RaceTheme : MusicType::MenuTheme);
  SetActiveSafe(_hintTexts, false);
  HandOverPaint();
  malloc_trim(0);  // a hundred megabytes and more of the last scene, in pieces that the heap would keep
}

void LoadingScreen::OnFrame() {
  if (!_backImage->IsEnabled()) InitBackgroundImage(_backImage);  // the picture takes over when the logo goes
  HintFsm();
  ProcessLoadingState();
}

void LoadingScreen::OnLateFrame() {
  // The exchange clears the flag even when there is no profile, so the car is set up at most once
  // for each OnEnabled.
  if (!std::exchange(updateView, false) || !Profile::Instance()) return;
  _startGameScreen.carInfo->Setup3DCar(Profile::Instance()->Fleets().CurrentFleet().CurrentCar());
}

void LoadingScreen::ShowNewHint() {
  const std::string hint = _hintData->GetHintText();
  for (const Ref<Label>& label : _hintTexts) {
    label->text = hint;
    // Undoes the fade, which has brought the labels down to about 0 by the time a new hint is due.
    label->SetAlpha(1);
  }
}

void LoadingScreen::HintFsm() {
  const double now = Time::Now();
  // During a fade _nextUpdateTime is the moment it ends, so the remaining time gives the alpha:
  // with a fade of 0.4 seconds and 0.1 left, it is 0.25. In the Wait state the labels aren't
  // touched.
  if (_hintState == HintState::UpdateText)
    for (const Ref<Label>& label : _hintTexts)
      label->SetAlpha(InverseLerp(0, _fadeDuration, float(_nextUpdateTime - now)));
  if (now < _nextUpdateTime) return;
  const bool hasFaded = _hintState == HintState::UpdateText;
  // The state flips at each deadline. With the default settings a hint stands for 5 seconds, fades
  // for 0.4, and is replaced at full alpha as the next 5 seconds begin. The clock is scaled, so
  // the cycle pauses while ActivateStart holds time at 0.
  _hintState = hasFaded ? HintState::Wait : HintState::UpdateText;
  _nextUpdateTime = now + (hasFaded ? _updateTime : _fadeDuration);
  if (hasFaded) ShowNewHint();
}

// --- when it leaves ---

void LoadingScreen::ProcessLoadingState() {
  // Each case tests its own condition and moves on by at most one state per frame, so even a scene
  // that is already loaded takes several frames to reach FinishLoading.
  switch (_state) {
    case LoadingState::StartLoading:
      // Holds here while the panels' parent is inactive or a match is still being searched for.
      if (_startGameScreen.parent->IsActive() && !server::IsWaitingMatch())
        _state = LoadingState::SceneLoading;
      break;
    case LoadingState::SceneLoading:
      if (LoadingSceneManager::IsLoaded()) _state = LoadingState::BundleLoading;
      break;
    case LoadingState::BundleLoading:
      if (Race::IsBundleLoaded()) _state = LoadingState::FinishLoading;
      break;
    case LoadingState::FinishLoading:
      // An offline race, or an online one whose connection is gone, leaves through the timed
      // routine. ReleaseLoading then keeps the next frame from starting that routine again. With a
      // live connection the state stays as it is, and IsAuth() is asked again every frame.
      if (!_isNetworkLoading || !UNetwork::IsConnected()) {
        StartRoutine(ActivateStart());
        _state = LoadingState::ReleaseLoading;
      } else if (UNetworkPlayers::IsAuth()) {
        Time::SetScale(1);
        Destroy(Ref<SceneObject>(Object()));
        DestroyImpl();
      }
      break;
    case LoadingState::ReleaseLoading: break;
  }
}

// The frozen frames let the new scene's first, slow ones pass behind the screen.
Routine LoadingScreen::ActivateStart() {
  constexpr float frozenSeconds = 2;
  Time::SetScale(0);
  // The wait has to count real seconds: with the time scale at 0, a wait in scaled time would
  // never end.
  co_await RealSeconds(frozenSeconds);
  Time::SetScale(1);
  while (!LoadingSceneManager::IsLoaded()) co_await NextFrame();
  Destroy(Ref<SceneObject>(Object()));
}

void LoadingScreen::DestroyImpl() {
  // For a race the scene is activated at the end of StartRaceScene, so this branch must return
  // before the activation below.
  if (LoadingSceneManager::loadingRace) {
    StartRoutine(StartRaceScene());
    return;
  }
  // A deep link opens a screen of its own, and this one stays until that has painted. The listener
  // is added before the scene is activated, so a signal raised during the activation isn't missed.
  if (DeepLinkManager::IsLoading())
    DeepLinkManager::onScreenLoaded.Add(this, &LoadingScreen::OnScreenLoaded);
  else
    StartRoutine(DestroyAfterFreezingIndicator());
  LoadingSceneManager::ActivateLoadedScene();
}

// Loads one by one what the race would otherwise load all in its first frame. Racers in equal cars wear its paints in turn.
Routine LoadingScreen::StartRaceScene() {
  // The names are gathered before the first wait, because the line-up may change between frames.
  // Repeats stay in the list on purpose, as each one loads a further paint of the same car.
  std::vector<std::string> cars;
  if (RaceEndController::IsMultiplayer()) {
    for (const auto& racer : TeamCompetitionManager::Instance()->Players())
      if (const CarInfo::DataPtr car = CarInfo::GetDataById(racer->carBaseId)) cars.push_back(car->prefab);
  } else if (const Profile::CarPtr own = RaceStarter::PlayersCar()) {
    cars.push_back(own->data->prefab);
  }
  std::map<std::string, size_t> painted;
  for (const std::string& car : cars) {
    const Ref<CarController> made = CarControllerRef(car).Prefab();
    // A car without a prefab or without a CarPaint has no paints to prepare, yet it still takes
    // its frame.
    if (const Ref<CarPaint> look = made ? made->Object().GetInChildren<CarPaint>(true) : nullptr) {
      const std::vector<CarPaintDesc>& paints = look->SettingsShared()->paints;
      // The map counts how often a prefab has come up so far. With three racers in one car that
      // has two paints, the first two load paints 0 and 1, and the third finds next at 2 and loads
      // nothing.
      if (const size_t next = painted[car]++; next < paints.size()) paints[next].DecalsMap();
    }
    co_await NextFrame();
  }
  Resources::LoadTemplate("ui/screens/" + ScreenController::TryGetScreenNameByType(TypeOf<HUDScreen>()));
  co_await NextFrame();
  // OnDisabled takes the cover away again when this screen goes.
  Device::SetCovered(true);  // not for a menu, which draws some pictures only once
  LoadingSceneManager::ActivateLoadedScene();
}

void LoadingScreen::OnScreenLoaded() { StartRoutine(OnScreenLoadedAndInited()); }

// Until the opened screen has painted itself, only the bare scene would be seen.
Routine LoadingScreen::OnScreenLoadedAndInited() {
  const Ref<BaseScreen> opened = ScreenController::Instance().Top();
  // The wait comes before the test, so the opened screen gets at least one frame to start its
  // repaint. If there is no screen on top, the loop ends after that frame.
  do co_await NextFrame();
  while (opened && opened->IsRepaint());
  Destroy(Ref<SceneObject>(Object()));
}

// The scene's start takes a long frame, in which a turning indicator would jump.
Routine LoadingScreen::DestroyAfterFreezingIndicator() {
  constexpr int settleFrames = 3;
  LoadingIndicator::SetFreezeRotation(true);
  // Waits three frames at least, and longer while the scene isn't loaded: a scene that is ready at
  // once gives three frames, one that needs five gives five.
  for (int i = 0; i < settleFrames || !LoadingSceneManager::IsLoaded(); i++) co_await NextFrame();
  Destroy(Ref<SceneObject>(Object()));
}

}  // namespace zr
