#pragma once

#include <memory>
#include <string>
#include <vector>

#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

namespace schema {
struct Mail;
}
class Button;
class EventImageBack;
class EventImageCar;
class EventImageClass;
class EventImageIcon;
class Image;
class Label;
class UICarCardHolder;
class UICarPartsHolder;
class UICarSkinHolder;
class UICurrencyCardHolder;
class UILootboxCardHolder;
class UIResourcesHolder;
struct RewardItemData;

// The pictures of a finished championship, with the player's place in it.
class MailingScreenEventTitle : public Component {
 public:
  void Repaint(const schema::Mail& mail);

  static void Describe(FieldTable& table);

 private:
  Ref<EventImageBack> _imageBack;
  Ref<EventImageCar> _imageCar;
  Ref<EventImageIcon> _imageIcon;
  Ref<EventImageClass> _imageClass;
  Ref<Label> _placeLabel;
  std::string _placeText = "Your place:";  // a text key
};

// No kind of mail fills these two titles, so the screen keeps them hidden.

class MailingScreenLeagueTitle : public Component {
 public:
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _leagueIcon;
  Ref<Label> _descriptionLabel;
};

class MailingScreenMessageTitle : public Component {
 public:
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _titleLabel, _descriptionLabel;
};

// One mail's rewards on a full screen, with the button that collects them. It also presents what promo codes have
// brought, which the player owns already.
class MailingScreen : public SimpleScreen<MailingScreen> {
 public:
  static Ref<MailingScreen> Open(
      std::shared_ptr<schema::Mail> mail);  // null for the mail that was collected last
  static Ref<MailingScreen> OpenAndroidPreRegistrationPromo(const ItemList& rewards);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static void FillNewCarBaseIds(const ItemList& rewards);
  void Clear();
  void Repaint(std::shared_ptr<schema::Mail> mail);
  void Repaint(const ItemList& rewards);
  void RepaintLeague();
  void PopulateRewardItems(const std::vector<std::shared_ptr<RewardItemData>>& rewards);
  template <class Card>
  void AddCard(Ref<Card> prototype, const RewardItemData& reward);
  void Collect();

  // --- settings ---
  Ref<Button> _collectBtn;
  Ref<Image> _leagueIcon;
  Ref<Label> _cupsLabel;
  Ref<MailingScreenEventTitle> _eventTitle;
  Ref<MailingScreenLeagueTitle> _leagueTitle;
  Ref<MailingScreenMessageTitle> _messageTitle;
  Ref<SceneObject> _anroidPreregTitle;
  Ref<UICurrencyCardHolder> _itemCurrency;
  Ref<UICarCardHolder> _itemCar;
  Ref<UILootboxCardHolder> _itemLootbox;
  Ref<UICarPartsHolder> _itemCarParts;
  Ref<UIResourcesHolder> _itemMaterial;  // of the upgrade parts that belong to no car
  Ref<UICarSkinHolder> _itemCarSkin;

  // --- state ---
  std::shared_ptr<schema::Mail> _mail;  // null for the promo
  std::vector<Ref<SceneObject>> _items;
};

}  // namespace zr
