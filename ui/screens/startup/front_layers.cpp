/*
 * Keeps a picture on the display across scene changes. The logo and the loading picture survive
 * scene loads, compare the active scene with their own list in each frame, and destroy themselves
 * once it isn't listed. Each has one static instance, which a newer object replaces, but the
 * loading picture gives way to a logo that is present.
 */
#include "ui/screens/startup/front_layers.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/scene/world.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/loading/loading_screen.h"

namespace zr {

template struct Registered<LogoScreen>;
template struct Registered<LoadingBackgroundScreen>;
template struct Registered<VersionLabel>;

namespace {

// Names must match exactly. An empty list matches no scene, so its layer goes at its first frame.
bool IsActiveSceneOneOf(const std::vector<std::string>& scenes) {
  return std::ranges::count(scenes, World::Current().ActiveScene().Name()) > 0;
}

}  // namespace

void LogoScreen::OnCreated() {
  if (_instance) DestroyNow(Ref<SceneObject>(_instance->Object()));
  _instance = this;
  // Read before OnFrame changes the order, since this is the value it returns to. With 10 in the
  // template, a popup on top gives -1, and its closing gives 10 again.
  _frontOrder = Get<Canvas>()->sortingOrder;
  Upward<LogoBackdrop>::Offer(this);
  Object().SurviveSceneLoads();
  ShowNetworkIssueBackground(false);
}

void LogoScreen::ShowNetworkIssueBackground(bool show) { SetActiveSafe(_networkIssueBackground, show); }

void LogoScreen::OnFrame() {
  const bool isSeasonal = SeasonsManager::IsSeasonsArtUsed();
  SetActiveSafe(_seasonsBkg, isSeasonal);
  SetActiveSafe(_defaultBkg, !isSeasonal);
  // It steps behind the popups with which the start-up asks the player something.
  constexpr int behindAllScreens = -1;
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  Get<Canvas>()->sortingOrder = top && top->IsPopUp() ? behindAllScreens : _frontOrder;
  // Repeated in each frame, so a request to show this background doesn't last in that scene.
  if (World::Current().ActiveScene().Name() == _sceneToSwitchOffNetBkg) ShowNetworkIssueBackground(false);
  if (IsActiveSceneOneOf(_scenes)) return;
  Destroy(Ref<SceneObject>(Object()));
  _instance = {};
}

void LogoScreen::Describe(FieldTable& table) {
  table.Field("scenes", &LogoScreen::_scenes);
  table.Field("sceneToSwitchOffNetBkg", &LogoScreen::_sceneToSwitchOffNetBkg);
  table.Field("defaultBkg", &LogoScreen::_defaultBkg);
  table.Field("seasonsBkg", &LogoScreen::_seasonsBkg);
  table.Field("networkIssueBackground", &LogoScreen::_networkIssueBackground);
}

void LoadingBackgroundScreen::OnCreated() {
  if (_instance) _instance->DestroyImpl();
  // Leaves before taking the instance or surviving scene loads, so IsVisible stays false and the
  // object goes with its scene.
  if (LogoScreen::IsVisible()) return Object().SetActive(false);
  _instance = this;
  LoadingScreen::InitBackgroundImage(_backImage);
  Object().SurviveSceneLoads();
}

void LoadingBackgroundScreen::OnFrame() {
  if (!IsActiveSceneOneOf(_dontDestroyOnScenes)) DestroyImpl();
}

void LoadingBackgroundScreen::DestroyImpl() {
  Destroy(Ref<SceneObject>(Object()));
  IconManager::ClearLoadingIcons();
  // A layer that has already been replaced must not clear the reference to its successor.
  if (_instance.Get() == this) _instance = {};
}

void LoadingBackgroundScreen::Describe(FieldTable& table) {
  table.Field("dontDestroyOnScenes", &LoadingBackgroundScreen::_dontDestroyOnScenes);
  table.Field("backImage", &LoadingBackgroundScreen::_backImage);
}

void VersionLabel::OnStarted() { Get<Label>()->text = "Version: 54090"; }

}  // namespace zr
