#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/saves/local_saves.h"
#include "foundation/time/unbiased_time.h"
#include "server/cars/car_info.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class CarRankView;
class Image;
class Label;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;
class UITimer;

using LootboxData = LocalSavesData::LootboxIndex;

struct LootboxPopupViewModel : ScreenViewModel {
  static constexpr size_t seasonCars = 2, regularCars = 4;

  TimeSpan remainingTime{};
  std::string nameLootbox;
  LootboxData templateIndexByLootbox;  // the index is -1 while the box has no look yet
  std::vector<schema::CarBaseId> listCarsIds;
  std::string seasonBgImage;  // the season's id; empty for other boxes
};

// One featured car.
class LootboxPopupCarView : public Component {
 public:
  void Repaint(schema::CarBaseId baseId);

  static void Describe(FieldTable& table);

 private:
  void RepaintCarSlot() const;
  void RepaintCarClassIcon() const;
  void RepaintStarsView() const;
  void RepaintRankView() const;

  Ref<UICarSlot> _carSlot;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<UIStarsView> _starsView;
  Ref<CarRankView> _carRankView;

  CarInfo::DataPtr _carData;
};

// One look of the reminder: the box's name, its countdown and its featured cars.
class LootboxPopupVehiclesView : public Component {
 public:
  void Init(std::function<void()> onCompleteTimer, std::function<void()> onClickInfo);
  void Reset() { _onCompleteTimer = _onClickInfo = {}; }
  void Repaint(const LootboxPopupViewModel& model);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  static void SafeRepaintCarSlot(Ref<LootboxPopupCarView> slot, size_t position,
                                 const LootboxPopupViewModel& model);
  void RepaintTitle(const std::string& name) const;
  void RepaintSeasonBack(const LootboxPopupViewModel& model) const;

  Ref<Button> _info;
  Ref<UITimer> _timer;
  Ref<Label> _popupLabel;
  Ref<Image> _seasonBgImage;  // this and the slots may be missing
  Ref<LootboxPopupCarView> _firstSlot, _secondSlot, _thirdSlot, _fourthSlot;

  std::function<void()> _onCompleteTimer, _onClickInfo;
};

// Chooses the look. A box keeps the one that it got for as long as it is on sale.
class LootboxPopupView : public Component {
 public:
  struct Actions {
    std::function<void()> onClickGoToShop, onClickClose, onCompleteTimer, onClickInfo;
  };

  void Init(Actions actions);  // only the first call after Reset counts
  void Reset();
  void Repaint(const LootboxPopupViewModel& model);
  std::string CurrentTabName() const;

  void OnCreated() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintVehiclesView(const LootboxPopupViewModel& model);
  Ref<LootboxPopupVehiclesView> GetViewTemplateByModel(const LootboxPopupViewModel& model) const;
  int GetIndexTemplate(const std::string& key, int index) const;
  int GetRandomIndex(const std::string& key) const;  // and saves it
  const std::string& GetTextForShopButton() const;

  // --- settings ---
  Ref<Button> _closePopUp, _goToShop;
  std::vector<Ref<LootboxPopupVehiclesView>> _vehiclesViewTemplates;
  Ref<LootboxPopupVehiclesView> _seasonViewTemplate;
  Ref<Label> _textShopButton;
  std::string _textForShopButtonOnShopScreen = "SHOW ME", _textForShopButtonOnAnotherScreen = "TO THE SHOP";

  // --- state ---
  bool _isInitialized = false;
  Actions _actions;
  Ref<LootboxPopupVehiclesView> _template;
};

}  // namespace zr
