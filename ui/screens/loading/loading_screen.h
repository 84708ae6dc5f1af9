#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "race/track/road_surface.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseLoadingScreenLeagueV2;
class GameplayHint;
class Label;
class LoadingScreenCampaign;
class LoadingScreenCarInfo;
class LoadingScreenEvent;
class LoadingScreenMultiplayerV2;
class LoadingScreenSingle;

// Covers every change of scenes with a picture, hints and a spinner, and before a race shows what is about to be raced.
// It lives in the loading scene, lets the loaded scene start, and destroys itself: before a menu as soon as that is
// there, before an offline race after two frozen seconds, before an online race once the race server has accepted us.
class LoadingScreen : public SimpleScreen<LoadingScreen> {
 public:
  // The panels about the race.
  struct StartGameScreen {
    Ref<SceneObject> parent;
    Ref<LoadingScreenCarInfo> carInfo;
    Ref<LoadingScreenEvent> events;
    Ref<LoadingScreenMultiplayerV2> multiplayerV2;
    Ref<LoadingScreenSingle> lastCoilerV2;
    Ref<LoadingScreenCampaign> campaign;
    Ref<SceneObject> loadingSpinner;

    void Init(LoadingScreen& screen) const;
    // Shows and returns the one of the two panels that fits the race; null unless it is a multiplayer race.
    static Ref<BaseLoadingScreenLeagueV2> TryInitLeagueScreen(BaseScreen& root,
                                                              LoadingScreenMultiplayerV2& teams,
                                                              LoadingScreenSingle& field);
    static void Describe(FieldTable& table);
  };

  struct SurfaceIcon {
    std::string name;  // a localisation key
    RoadSurface::Type surface = RoadSurface::Type::None;
    Color color;

    static void Describe(FieldTable& table);
  };

  static void InitBackgroundImage(Ref<Image> image);
  void SetRoadSurface(Label& text, Ref<Image> image) const;

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  enum class LoadingState { StartLoading, SceneLoading, BundleLoading, FinishLoading, ReleaseLoading };
  enum class HintState { Wait, UpdateText };

  void ShowNewHint();
  void HintFsm();
  void ProcessLoadingState();
  void DestroyImpl();
  static Routine StartRaceScene();
  void OnScreenLoaded();
  Routine ActivateStart();
  Routine DestroyAfterFreezingIndicator();
  Routine OnScreenLoadedAndInited();

  // --- settings ---
  bool _ignoreMusic = false;
  std::vector<Ref<Label>> _hintTexts;  // all show the same hint
  Ref<GameplayHint> _hintData;
  float _updateTime = 5, _fadeDuration = 0.4f;  // seconds for which a hint stays, and fades
  Ref<Image> _backImage, _fadeImage;
  Ref<Label> _titleLabel;
  StartGameScreen _startGameScreen;
  std::vector<SurfaceIcon> _iconsForSurfaces;

  // --- state ---
  LoadingState _state = LoadingState::StartLoading;
  HintState _hintState = HintState::Wait;
  double _nextUpdateTime = 0;  // scaled time
  bool _isNetworkLoading = false;
  bool updateView = false;  // the car panel gets its car in the next late frame
};

}  // namespace zr
