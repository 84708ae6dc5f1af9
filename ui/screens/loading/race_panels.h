#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"

// What the loading screen shows of a race that the player drives alone.
namespace zr {

class CampaignGoalView;
class CarRankView;
class Image;
class Label;
class OwnedCar;
class UICarClassIcon;
class UICarSlot;
class UICarTierLabel;
class UIGrayscale;
class UIStarsView;
class View3DToRawImage;
struct ActiveCampaignRaceGoal;
struct CampaignGoalViewModel;

// The player's car as a still picture. It borrows the scene's result set for one frame; without one it hides itself.
class LoadingScreenCarInfo : public Component {
 public:
  void Setup3DCar(std::shared_ptr<OwnedCar> car);
  static void DestroyCarView();
  static void PositionCameraToFitCar();
  static Bounds GetCarBounds();                  // of its body, in the car's own space
  static Vec2 GetCarSize(const Bounds& bounds);  // metres, as the set's camera sees it
  void Repaint();

  void OnLateFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<View3DToRawImage> _view3DCar;
  Ref<SceneObject> _parent;
  Ref<Label> _carNameLabel;
  Ref<UICarClassIcon> _carClassWidget;
  Ref<CarRankView> rank;
  Ref<UICarTierLabel> tier;

  std::shared_ptr<OwnedCar> _car;  // while it stands on the set
};

// A campaign race with its goals and the player's car.
class LoadingScreenCampaign : public Component {
 public:
  void Repaint();
  static CampaignGoalViewModel GetGoalViewModel(const ActiveCampaignRaceGoal& goal);

  void OnEnabled() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _carSlot;
  Ref<UIStarsView> _carStars;
  Ref<CarRankView> _carRank;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<Label> _titleText, _specialGoalDesc, _hiddenObjectGoalDesc, _hintsLabel, _iconRoadTxt;
  Ref<CampaignGoalView> _oneStarGoalView, _twoStarGoalView, _threeStarGoalView, _addGoalView;
  std::vector<Ref<SceneObject>> _starGoalsHolders;
  Ref<SceneObject> _addGoalHolder;
  Ref<UIGrayscale> _specialGoalGrayscale, _hiddenObjectGoalGrayscale;
  Ref<Image> _iconRoad;
};

// The name of a game event and a hint. The loading screen fills in the road's surface.
class LoadingScreenEvent : public Component {
 public:
  void Repaint();
  Ref<Label> RoadText() const { return _iconRoadTxt; }
  Ref<Image> RoadIcon() const { return _iconRoad; }

  void OnEnabled() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _raceText, _loadingText, _hintsLabel, _namePartsText, _countPartsText, _iconRoadTxt;
  std::string _defaultLoadingText = "Loading...";
  Ref<Image> _iconRoad;
};

void ShowRandomHint(Label& label);  // of the text service

}  // namespace zr
