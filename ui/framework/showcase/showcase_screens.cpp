/*
 * Fills two demonstration screens with sample content, one with single controls and one with a
 * long list. Each Describe ties members to named fields, some with a hint for the template.
 * OnCreated then uses those members without looking for null, so they have to be set before it
 * runs. The list screen makes plain entries and hands them to its scroll controller, and a row
 * gets its content through Repaint.
 */
#include "ui/framework/showcase/showcase_screens.h"

#include "platform/core/format.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<ShowcaseCard>;
template struct Registered<ControlsShowcaseScreen>;
template struct Registered<ShowcaseRow>;
template struct Registered<ListShowcaseScreen>;

void ShowcaseCard::Describe(FieldTable& table) {
  table.Field("icon", &ShowcaseCard::icon);
  table.Field("titleLabel", &ShowcaseCard::titleLabel, "title");
  table.Field("picture", &ShowcaseCard::picture);
  table.Field("priceLabel", &ShowcaseCard::priceLabel, "number");
  table.Field("buyBtn", &ShowcaseCard::buyBtn, "go");
}

void ShowcaseCard::OnCreated() {
  static constexpr std::pair<const char*, const char*> goods[] = {{"Icons/CarIcons/Gillrider", "gear"},
                                                                  {"Icons/Lootboxes/Epic", "coin"},
                                                                  {"Icons/Tier/Tier3", "tarnelToken"}};
  // The place among the siblings picks the sample, so neighbouring cards differ. Sibling 4 takes 4
  // % 3 = 1, the lootbox priced in coins, and costs 1250 * 5 = 6250.
  auto& [path, currency] = goods[Object().SiblingIndex() % 3];
  picture->sprite = Resources::Load<Sprite>(path);
  picture->preserveAspect = true;
  // Keeps what follows the last slash: "Icons/Tier/Tier3" gives "Tier3".
  titleLabel->text = std::string(path).substr(std::string(path).rfind('/') + 1);
  priceLabel->text = UIFontSprite::CurrencyString(currency, 1250 * (Object().SiblingIndex() + 1));
}

void ControlsShowcaseScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("cards", &ControlsShowcaseScreen::cards, "x3");
  table.Field("volumeSlider", &ControlsShowcaseScreen::volumeSlider);
  table.Field("soundToggle", &ControlsShowcaseScreen::soundToggle);
  table.Field("qualityDropdown", &ControlsShowcaseScreen::qualityDropdown);
  table.Field("playerNameInput", &ControlsShowcaseScreen::playerNameInput);
  table.Field("noteLabel", &ControlsShowcaseScreen::noteLabel, "small");
  table.Field("backBtn", &ControlsShowcaseScreen::backBtn);
  table.Field("lockedBtn", &ControlsShowcaseScreen::lockedBtn);
  table.Field("offerBtn", &ControlsShowcaseScreen::offerBtn, "accent");
  // Two hints with a comma between them. Without the "=" part the field's name would give the text
  // "Race".
  table.Field("raceBtn", &ControlsShowcaseScreen::raceBtn, "go, = Race!");
}

void ControlsShowcaseScreen::OnCreated() {
  qualityDropdown->SetOptions({{"Low", {}}, {"Medium", {}}, {"High", {}}});
  // Index 2 is "High", so the options have to be there first.
  qualityDropdown->SetValueSilently(2);
  soundToggle->SetIsOn(true);
  lockedBtn->interactable = false;
  noteLabel->text = "Win <b>3 races</b> with a " + UIFontSprite::GetSpriteTag(UIFontSprite::ClassSport) +
                    " sport car " + UIColor::GetColoredString("before midnight", UIColor::Orange);
  UIHelper::SetAction(backBtn, this, [] { Close(); });
}

void ShowcaseRow::Describe(FieldTable& table) {
  table.Field("placeLabel", &ShowcaseRow::placeLabel, "number");
  table.Field("helmet", &ShowcaseRow::helmet);
  table.Field("nameLabel", &ShowcaseRow::nameLabel, "wide");
  table.Field("trophiesLabel", &ShowcaseRow::trophiesLabel);
}

void ShowcaseRow::Repaint(const UIScrollItemData& data) {
  // A cast to a reference throws std::bad_cast on another type, so a list with these rows may hold
  // nothing but ShowcaseEntry.
  int place = dynamic_cast<const ShowcaseEntry&>(data).place;
  placeLabel->text = Format("{0}", place);
  // Scatters the numbers: place 1 gives 7919, place 2 gives 15838 - 10007 = 5831. As 10007 is
  // prime, no two of the thousand places share a name.
  nameLabel->text = Format("Player {0}", 7919 * place % 10007);
  // Falls by 17 with each place, from 19983 at the first to 3000 at the thousandth, so the list
  // looks sorted.
  trophiesLabel->text = UIFontSprite::CupString(Format("{0}", 20000 - 17 * place));
  // The remainder runs from 0 to 7: place 8 shows Helmet0.
  helmet->sprite = Resources::Load<Sprite>(Format("Icons/AvatarHelmets/Helmet{0}", place % 8));
}

void ListShowcaseScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("friendsToggle", &ListShowcaseScreen::friendsToggle, "tabs");
  table.Field("worldToggle", &ListShowcaseScreen::worldToggle, "tabs");
  table.Field("leagueToggle", &ListShowcaseScreen::leagueToggle, "tabs");
  table.Field("list", &ListShowcaseScreen::list, "list of ShowcaseRow");
  table.Field("backBtn", &ListShowcaseScreen::backBtn);
  table.Field("topBtn", &ListShowcaseScreen::topBtn, "go");
}

void ListShowcaseScreen::OnCreated() {
  auto& group = Object().Add<ToggleGroup>();
  // All three join the group before one of them is switched on.
  for (const Ref<Toggle>& toggle : {friendsToggle, worldToggle, leagueToggle}) toggle->group = group;
  worldToggle->SetIsOn(true);
  UIScrollController& controller = *list->Get<UIScrollController>();
  std::vector<UIScrollController::Entry> entries;
  for (int place = 1; place <= 1000; ++place) {
    auto entry = std::make_shared<ShowcaseEntry>();
    entry->place = place;
    entries.push_back(entry);
  }
  controller.AddRange(entries);
  UIHelper::SetAction(backBtn, this, [] { Close(); });
  // Capturing a reference by reference binds the object behind it, so the action outlives this
  // method and holds as long as the controller does.
  UIHelper::SetAction(topBtn, this, [&controller] { controller.ScrollToTop(); });
}

}  // namespace zr
