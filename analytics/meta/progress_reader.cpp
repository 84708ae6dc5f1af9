/*
 * Answers questions about materials, bonuses, leagues, offers and the player's name by asking the
 * managers afresh at each call, and keeps no copy of the answers. The object offers itself as
 * ProgressFacts when it is created and subscribes to claimed mail when it is started. Callers get
 * plain counts, texts and ids instead of the managers' own types.
 */
#include "meta/bonuses/bonus_manager.h"
#include "meta/inventory/inventory_collections.h"
#include "meta/leagues/league_manager.h"
#include "meta/mail/mail_service.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "race/upward/player_name.h"
#include "server/items/item_registry.h"
#include "server/profile/profile.h"
#include "services/events/menus/menu_events.h"
#include "services/upward/progress_facts.h"

namespace zr {

// Tells the services what the meta-game's managers know of the player's progress, and passes claimed mail on to the
// offer wall's event.
class ProgressReader : public Component, public ProgressFacts {
 public:
  void OnCreated() override { Upward<ProgressFacts>::Offer(this); }
  void OnStarted() override {
    // Without a mail service there is no subscription, and no later attempt to make one.
    if (const Ref<MailService> mail = ServicesManager::GetMailService())
      mail->onAttachmentClaim.Add(
          this, [](const Letter& letter) { AnalyticEventOfferWall::OnAttachmentClaim(letter->Mail()); });
  }

 private:
  NamedCounts Materials() const override {
    NamedCounts materials;
    UpgradePartsCollection parts;  // the garage's inventory doesn't exist during a race
    parts.Load(Profile::Server());
    // Counts are assigned, not summed as in LevelUpMaterials: an id that came twice would keep its
    // last count.
    for (const InventoryItem& item : parts.Items()) materials[item.id] = item.count;
    return materials;
  }

  NamedCounts BonusCategoryLevels() const override {
    NamedCounts levels;
    for (const std::string& category : BonusManager::GetAllCategoryIds())
      if (category != ToText(BonusCategoryType::None))
        levels[category] = BonusManager::Instance().GetCategoryLevel(category);
    return levels;
  }

  NamedCounts LevelUpMaterials(schema::CarModel model, int level) const override {
    NamedCounts materials;
    // A price may name the same part more than once: 5 and 3 of one id give 8. Resources of other
    // drop types, such as currency, are left out.
    for (const ResourceWithRatio& resource : UpgradeManager::GetLevelUpPrice(model, level))
      if (resource.dropType == DropType::UpgradePart) materials[resource.id] += resource.targetValue;
    return materials;
  }

  std::string CurrentLeagueId() const override { return LeagueManager::CurrentLeagueId(); }
  int LeagueRaceStartTrophies() const override {
    return Upward<LeagueRaces>::Get().LeagueRaceStartTrophies();
  }

  std::optional<std::string> PurchasedOfferProduct(schema::TOfferType type) const override {
    const OfferPtr offer = OffersHelper::GetPurchasedOfferByType(type);
    // No purchased offer of the type gives an empty optional rather than an empty text.
    return offer ? std::optional(offer->ProductId()) : std::nullopt;
  }

  std::string PlayerNameForUI() const override { return Upward<PlayerName>::Get().PlayerNameForUI(); }
};

template struct Registered<ProgressReader>;

}  // namespace zr
