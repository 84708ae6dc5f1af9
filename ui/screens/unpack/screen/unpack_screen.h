#pragma once

#include <string>
#include <vector>

#include "meta/shop/shop_item_cost.h"
#include "ui/screens/unpack/screen/unpack_lootbox_helper.h"
#include "ui/screens/unpack/screen/unpack_screen_scene_loader.h"

namespace zr {

class NewCarUnlockedShareLogic;
class UnpackScreenStep1View;
class UnpackScreenStep2View;
class UnpackScreenStep3View;

// Presents new cars and bought boxes over the unboxing scene, in three steps: the box, the car, the rewards. The server
// has granted all of it before. New cars wait in a queue, which opens the screen by itself over the main menus.
class UnpackScreen : public SimpleScreen<UnpackScreen> {
 public:
  enum class TypeUnpacking { NewCars, Boxes, CarReward };

  // Both lists have an entry for each box.
  static void OpenBox(ShopItemPtr shopItem, int count, const ShopItemCost::Drops& rewards,
                      const ShopItemCost::Drops& unconvertedRewards);

  // `convertedRewards` is what the player got instead of a car that was owned already.
  static void OpenCarReward(const std::string& carReward, const ItemList& convertedRewards,
                            OnComplete onClose);

  // --- the queue of new cars ---
  static void AddNewCar(schema::CarBaseId car) { AddNewCar(std::vector{car}); }
  static void AddNewCar(const std::vector<schema::CarBaseId>& cars);
  static bool OpenNewCar(OnComplete onClose);  // false when no car waits, or the first is being shown
  static void OpenTutorialUnpack();            // the player's first car
  static void TryOpen();
  static void ClearQueueCars();
  static bool HasUnpackingCars();

  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  void OnShow(bool backNavigation) override;
  void OnHide() override;
  void HandleBackPressed(OnComplete onComplete) override;  // stays open: the back key goes to the steps
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static void Present(TypeUnpacking type);
  void Repaint();
  void BuildViewModel();
  void InitScene();
  std::string UnpackingResourceName() const;

  void OnTapBox();
  void OnBoxOpened();
  void OnUnpackBoxComplete();

  void NextBox();
  void RepaintRewards();
  void ShowStep3();
  void OnSkipOpenBoxes();
  void OnCollectBox();
  bool HeldOnlyThisCar() const;
  void OnBuyBox();
  void OnBackKey();
  void CloseUnpacking();

  // --- settings ---
  std::string _unpackingPrefabName = "CarGift/Unpacking",
              _unpackingMaterialsPrefabName = "CarGift/Unpacking_Supplies";
  Ref<SceneObject> _newSkinText;
  Ref<UnpackScreenStep1View> _step1View;
  Ref<UnpackScreenStep2View> _step2View;
  Ref<UnpackScreenStep3View> _step3View;
  Ref<NewCarUnlockedShareLogic> _shareLogic;

  // --- state ---
  TypeUnpacking _typeUnpacking = TypeUnpacking::NewCars;
  schema::CarBaseId _carBaseId = schema::CarBaseId::None;  // that is shown
  bool _isDue = false;                                     // something new is to be presented
  OnComplete _onClose;
  UnpackScreenSceneLoader _sceneLoader;
  UnpackLootboxHelper::UnpackLootboxInfo _boxInfo;
  ItemList _carReward, _carRewardConverted;
  UnpackScreenViewModel _viewModel;
  bool _playCoinsVfx = false;  // Gear was left out of a long list
};

}  // namespace zr
