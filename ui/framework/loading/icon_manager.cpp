/*
 * Finds icons by folder and name, caches them by path, and adds the rules for currencies, flying
 * rewards and textures by id. LoadSprite answers at once; LoadSpriteAsync goes through Load, which
 * queues what isn't cached until LoadDueIcons runs later in the frame. LoadInto also numbers its
 * requests, so that only the newest one sets an image. Marked paths outlive
 * ClearAllButLoadingIcons and leave the cache with ClearLoadingIcons. Icon lookups need the
 * IconManager instance: without it they give none, and no callback is called.
 */
#include "ui/framework/loading/icon_manager.h"

#include <algorithm>
#include <array>

#include "foundation/scenes/scene_name.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "meta/global_events/engine/global_events.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/content/resources.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"
#include "ui/framework/loading/resources_manager.h"

namespace zr {

template struct Registered<IconManager>;
template struct Registered<IconRewardManager>;
template struct Registered<IconIdMatche>;

namespace {

// Marked again at each ClearAllButLoadingIcons and spared by ClearLoadingIcons. "None" is also the
// fallback of the goal lookups.
constexpr std::array<std::pair<const char*, const char*>, 3> persistentIcons{
    {{"Campaign/Goal", "None"}, {"Campaign/Goal", "CollectHiddenObject"}, {"Campaign/Goal", "TimeTrial"}}};

std::string PathOf(std::string_view folder, std::string_view name) {
  return "Icons/" + std::string(folder) + "/" + std::string(name);
}

// False gives Unmark, not Keep: a lookup that passes false here takes away a mark set earlier for
// the same path.
LoadingIcon MarkFor(bool loadingIcon) { return loadingIcon ? LoadingIcon::Mark : LoadingIcon::Unmark; }

// A picture that isn't in the cache yet.
struct IconRequest : WaitObject {
  std::function<void()> load;
  // Set before load runs, so the waiting routine goes on even if load throws.
  bool isDone = false;
  bool KeepWaiting() override { return !isDone; }
};

// The routine in Load holds the request, the list only watches it. When that routine is destroyed,
// lock() finds nothing and the picture is not loaded.
struct DueIcons {
  std::vector<std::weak_ptr<IconRequest>> requests;  // those whose routine was stopped are gone
};

// In the frame in which they were asked for, but after all routines: drawn without them, a page would flash up half empty.
void LoadDueIcons(World&) {
  std::vector<std::weak_ptr<IconRequest>>& due = WorldState<DueIcons>().requests;
  // A callback may ask for more icons and so add to the list during the loop. Each round therefore
  // takes the whole batch out first, and the outer loop repeats until nothing new has come: a goal
  // without an icon asks for "None" in round one and can get it in round two of the same frame.
  while (!due.empty())
    for (const std::weak_ptr<IconRequest>& entry : std::exchange(due, {}))
      if (const std::shared_ptr<IconRequest> request = entry.lock()) {
        request->isDone = true;
        // One icon that fails is logged, and the rest of the batch still loads.
        try {
          request->load();
        } catch (const std::exception& error) {
          LogError("Icon: {0}", error.what());
        }
      }
}

// Exists for its initialiser, which joins the frame at program start; the value itself isn't read.
[[maybe_unused]] const bool loadsDueIcons = JoinFrame(FramePhase::Animators, &LoadDueIcons);

// Slot in the upper 32 bits, generation in the lower: slot 2 with generation 5 gives 2 *
// 4294967296 + 5 = 8589934597. The same slot with another generation is thus another key.
uint64_t KeyOf(LifeId life) { return static_cast<uint64_t>(life.slot) << 32 | life.generation; }

}  // namespace

// --- the cache ---

void IconManager::Describe(FieldTable& table) {
  table.Field("launchCountOverItemCount", &IconManager::_launchCountOverItemCount);
}

// Keeps each path once, however often it is marked.
void IconManager::StoreLoadingIcon(const std::string& path) {
  auto& marked = _loadingScreenImages;
  if (std::find(marked.begin(), marked.end(), path) == marked.end()) marked.push_back(path);
}

void IconManager::RemoveFromLoadingIcons(const std::string& path) { std::erase(_loadingScreenImages, path); }

// Keep falls through both tests and leaves the mark as it was.
void IconManager::Mark(const std::string& path, LoadingIcon mark) {
  if (mark == LoadingIcon::Mark) StoreLoadingIcon(path);
  if (mark == LoadingIcon::Unmark) RemoveFromLoadingIcons(path);
}

Icon IconManager::LoadSprite(std::string_view folder, std::string_view name, LoadingIcon mark) {
  Ref<IconManager> manager = Instance();
  if (!manager) return nullptr;
  std::string path = PathOf(folder, name);
  manager->Mark(path, mark);
  // A new path gets its entry before the load. If nothing is found, the entry stays as none, and
  // the picture isn't searched for again until the entry is cleared.
  auto [place, isNew] = manager->spritesDict.try_emplace(path);
  if (isNew) place->second = ResourcesManager::LoadUI<Sprite>(path);
  return place->second;
}

Routine IconManager::LoadSpriteAsync(std::string_view folder, std::string_view name, OnIcon onIcon,
                                     LoadingIcon mark) {
  Ref<IconManager> manager = Instance();
  if (!manager) return {};
  // Makes a string of its own at once: the views of the caller need not last until the picture is
  // loaded.
  std::string path = PathOf(folder, name);
  manager->Mark(path, mark);
  return manager->StartRoutine(manager->Load(path, std::move(onIcon)));
}

// Calls back at once for a path in the cache, also one known to be missing. Otherwise it queues a
// request and waits until LoadDueIcons has served it.
Routine IconManager::Load(std::string path, OnIcon onIcon) {
  const auto load = [this, path, onIcon] {
    // Looks again, because another request of the same batch may have loaded this path by now. Two
    // images that want the same icon cost one load.
    auto [place, isNew] = spritesDict.try_emplace(path);
    if (isNew) place->second = ResourcesManager::LoadUI<Sprite>(path);
    // Hands out a copy: the callback may clear the cache, and a reference to the entry would then
    // dangle.
    if (onIcon) onIcon(Icon(place->second));
  };
  if (spritesDict.contains(path)) {
    load();
    co_return;
  }
  const auto request = std::make_shared<IconRequest>();
  request->load = load;
  WorldState<DueIcons>().requests.push_back(request);
  co_await For(request);
}

// Shows an icon in an image when it arrives. With alsoNone a missing icon empties the image;
// without it the old picture stays.
Routine IconManager::LoadInto(std::string_view folder, std::string_view id, Ref<Image> image, bool alsoNone,
                              LoadingIcon mark) {
  Ref<IconManager> manager = Instance();
  if (!manager || !image) return {};
  // Must be read before the next line stores the new number, or it would be true for every image.
  const bool isWaiting = manager->_imageRequests.contains(KeyOf(image.Life()));
  int request = manager->_imageRequests[KeyOf(image.Life())] = ++manager->_lastRequest;
  // An image without a picture is a white rectangle. One that an earlier request has hidden stays so until the last.
  const bool hidesMeanwhile = !image->sprite && (image->IsEnabled() || isWaiting);
  // An image that was disabled with no request under way is left alone, and the callback won't
  // enable it either.
  if (hidesMeanwhile) image->SetEnabled(false);
  return LoadSpriteAsync(
      folder, id,
      [=](const Icon& icon) {
        // With requests 7 and 8 for one image the entry says 8. The callback of 7 sees another
        // number and leaves; that of 8 matches, removes the entry and sets the picture. If 8 came
        // first, 7 finds no entry.
        auto newest = manager->_imageRequests.find(KeyOf(image.Life()));
        if (newest == manager->_imageRequests.end() || newest->second != request) return;
        // Removed before the image is tested, so that an image that has gone leaves no entry
        // behind.
        manager->_imageRequests.erase(newest);
        if (!image) return;
        if (icon || alsoNone) image->sprite = icon;
        if (hidesMeanwhile) image->SetEnabled(true);
      },
      mark);
}

void IconManager::ClearAllButLoadingIcons() {
  Ref<IconManager> manager = Instance();
  if (!manager) return;
  // Marks them first, so that the loop below keeps them like any other marked icon.
  for (auto [folder, name] : persistentIcons) manager->StoreLoadingIcon(PathOf(folder, name));
  // Whoever still shows an icon keeps it alive; only the cache lets go.
  std::map<std::string, Icon, std::less<>> kept;
  // Entries that hold none are dropped even when marked, so a missing picture is looked for again
  // after the change.
  for (const std::string& path : manager->_loadingScreenImages)
    if (auto found = manager->spritesDict.find(path); found != manager->spritesDict.end() && found->second)
      kept.insert(*found);
  manager->spritesDict = std::move(kept);
}

void IconManager::ClearLoadingIcons() {
  Ref<IconManager> manager = Instance();
  if (!manager) return;
  // Unmarked before the loop, which erases whatever is still marked. They stay in the cache until
  // another clearing.
  for (auto [folder, name] : persistentIcons) manager->RemoveFromLoadingIcons(PathOf(folder, name));
  for (const std::string& path : manager->_loadingScreenImages) manager->spritesDict.erase(path);
  manager->_loadingScreenImages.clear();
}

// Empties the cache but leaves the marks: a marked path that is loaded again is still kept by the
// next ClearAllButLoadingIcons.
void IconManager::Clear() {
  Ref<IconManager> manager = Instance();
  if (!manager) return;
  LogInfo("Clear icons: {0}", manager->spritesDict.size());
  manager->spritesDict.clear();
}

void IconManager::Init() {
  SingletonDontdestroy::Init();
  // Only the instance in charge offers its art; a second copy must not take its place.
  if (Instance().Get() == this) _metaGameArt.Offer();
}

void IconManager::OnDestroyed() {
  // A surplus copy must not empty the cache of the one in charge. Clear finds the cache through
  // Instance(), so it runs while this is still the instance, before the base class cleans up.
  if (Instance().Get() == this) Clear();
  SingletonDontdestroy::OnDestroyed();
}

int IconManager::GetLaunchCount(int itemCount) const {
  return RoundToInt(_launchCountOverItemCount.Evaluate(static_cast<float>(itemCount)));
}

// --- lookups ---

Icon IconFamily::operator()(std::string_view id, LoadingIcon mark) const {
  return IconManager::LoadSprite(folder, id, mark);
}
Routine IconFamily::operator()(std::string_view id, OnIcon onIcon, LoadingIcon mark) const {
  return IconManager::LoadSpriteAsync(folder, id, std::move(onIcon), mark);
}
// Passes false for alsoNone: a missing icon leaves the old picture. The car icons below pass true,
// so that an image never goes on showing the previous car.
Routine IconFamily::operator()(std::string_view id, Ref<Image> image, LoadingIcon mark) const {
  return IconManager::LoadInto(folder, id, image, false, mark);
}

Icon IconManager::GetCarIcon(std::string_view carId, bool loadingIcon, bool small) {
  return LoadSprite(small ? "CarIconsSmall" : "CarIcons", carId, MarkFor(loadingIcon));
}
Routine IconManager::GetCarIconAsync(std::string_view carId, OnIcon onIcon, bool small) {
  return LoadSpriteAsync(small ? "CarIconsSmall" : "CarIcons", carId, std::move(onIcon));
}
Routine IconManager::GetCarIconAsync(std::string_view carId, Ref<Image> image, bool loadingIcon) {
  return LoadInto("CarIcons", carId, image, true, MarkFor(loadingIcon));
}
// The returned routine can be dropped, since LoadSpriteAsync has already started it on the
// manager.
void IconManager::GetCarIconAsyncLoading(schema::CarBaseId car, Ref<Image> image) {
  LoadInto("CarIcons", ToText(car), image, true, LoadingIcon::Mark);
}
void IconManager::GetCarIconAsyncLoading(schema::CarBaseId car, OnIcon onIcon) {
  LoadSpriteAsync("CarIcons", ToText(car), std::move(onIcon), LoadingIcon::Mark);
}
void IconManager::GetCarTierFlatIconAsync(schema::CarTier tier, OnIcon onIcon) {
  LoadSpriteAsync("Tier", ToText(tier) + "_flat", std::move(onIcon));
}
Icon IconManager::GetSpecialTierIcon(std::string_view id, bool mini) {
  return LoadSprite("Special_Tiers", std::string(id) + (mini ? "_mini" : ""));
}
Icon IconManager::GetSpecialTierIcon(schema::CarTier tier) {
  return LoadSprite("Special_Tiers", ToText(tier) + "Parts");
}
Icon IconManager::GetLoadingBack(std::string_view id) { return LoadSprite("Loading", id, LoadingIcon::Mark); }

// Unlike the other lookups this doesn't hand the routine to the manager's StartRoutine: the caller
// has to run it. The mark is set right away, even so.
Routine IconManager::GetLoadingBackAsync(std::string id, OnIcon onIcon) {
  Ref<IconManager> manager = Instance();
  if (!manager) return {};
  std::string path = PathOf("Loading", id);
  manager->StoreLoadingIcon(path);
  return manager->Load(path, std::move(onIcon));
}

Icon IconManager::GetWelcomeSeasonBack(std::string_view seasonId) {
  return LoadSprite("Seasons/Art", std::string(seasonId) + "_WelcomeArt");
}
Icon IconManager::GetRedirectingSeasonBack(std::string_view seasonId) {
  return LoadSprite("Seasons/Art", std::string(seasonId) + "_Redirecting");
}
void IconManager::GetCityIconAsync(std::string_view cityId, OnIcon onIcon) {
  LoadSpriteAsync("Cities", "icn_" + std::string(cityId), std::move(onIcon));
}
std::string IconManager::CityIconOf(std::string_view scene, std::string_view track) {
  return Format("{0}_{1}", GetSceneNameCity(scene), track);
}
Routine IconManager::GetViewPagerImageAsync(std::string_view folder, std::string_view id, OnIcon onIcon) {
  return LoadSpriteAsync("ViewPager/" + std::string(folder), id, std::move(onIcon));
}

// The fallback keeps the prefix: a mini icon that is missing gives "mini_None", not the large
// "None". If that is missing too, the answer is none.
Icon IconManager::GetGoalIcon(const std::string& prefix, std::string_view goalId) {
  Icon icon = LoadSprite("Campaign/Goal", prefix + std::string(goalId));
  return icon ? icon : LoadSprite("Campaign/Goal", prefix + "None");
}

void IconManager::GetCampaignGoalIconAsync(std::string_view goalId, OnIcon onIcon, bool loadingIcon) {
  LoadSpriteAsync(
      "Campaign/Goal", goalId,
      [=](const Icon& icon) {
        // The second lookup calls onIcon directly, so a missing "None" ends there with none
        // instead of asking again. The cast to void gives both branches the same type.
        icon ? onIcon(icon) : void(LoadSpriteAsync("Campaign/Goal", "None", onIcon, MarkFor(loadingIcon)));
      },
      MarkFor(loadingIcon));
}

void IconManager::GetCampaignGoalMiniIconAsync(std::string_view goalId, OnIcon onIcon) {
  LoadSpriteAsync("Campaign/Goal", "mini_" + std::string(goalId), [=](const Icon& icon) {
    icon ? onIcon(icon) : void(LoadSpriteAsync("Campaign/Goal", "mini_None", onIcon, LoadingIcon::Unmark));
  });
}

// --- currencies ---

std::string IconManager::GetCurrencyIconId(std::string_view currencyId, int amount) {
  // The prefix holds the folder and the start of the name, to which the digits are added; settings
  // is the key of the list of thresholds.
  struct Row {
    schema::TCashType type;
    const char *prefix, *settings;
  };
  static constexpr Row rows[] = {
      {schema::TCashType::Coin, "GlintGold/icn_glintgold_", "coin"},
      {schema::TCashType::Gear, "Vaziruru/icn_vaziruru_", "gear"},
      {schema::TCashType::Ticket, "Tickets/icn_tickets_", "ticket"},
      {schema::TCashType::SteelToken, "Token/icn_steeltoken_", "steel_token"},
      {schema::TCashType::TarnelToken, "Token/icn_tarneltoken_", "tarnel_token"},
      {schema::TCashType::SeasonExp, "Exp/icn_exp_", "season_exp"},
      {schema::TCashType::AutoraceTicket, "Tickets/icn_autotickets_", "autoraceticket"}};
  // Both sides are compared in lower case, so the spelling of the id doesn't matter here. The
  // names built further down use the lower-case key too.
  const std::string key = ToLower(currencyId);
  for (const Row& row : rows) {
    if (key != ToLower(ToText(row.type))) continue;
    const std::vector<int>& thresholds =
        GameplaySettings::CurrencySettings().GetRequiredAmountIcon(row.settings);
    // Finds the first threshold above the amount, which needs an ascending list. With 10, 50 and
    // 100, an amount of 60 stops at index 2 and gives 2 - 1 = 1. Exactly 50 gives 1 as well, since
    // a threshold counts once it is reached; 5 gives -1.
    auto above = std::upper_bound(thresholds.begin(), thresholds.end(), amount);
    // None reached: no digits.
    return row.prefix + GetDigits(static_cast<int>(above - thresholds.begin()) - 1);
  }
  // From here on the amount plays no part: these currencies have one picture each.
  constexpr std::string_view seasonal[] = {"pumpkinticket", "ghostticket", "candy", "pumpkincandy",
                                           "ghostcandy"};
  constexpr std::string_view universal[] = {"tier1parts", "tier2parts", "tier3parts",
                                            "tier4parts", "tier5parts", "uvp"};
  if (std::find(std::begin(seasonal), std::end(seasonal), key) != std::end(seasonal))
    return "Halloween/" + key;
  if (std::find(std::begin(universal), std::end(universal), key) != std::end(universal))
    return "Special_Tiers/" + key;
  // Asked last, for ids that no list above knows. An empty answer means that there is no icon.
  return GlobalEvents::IsCurrency(key) ? "GlobalEvents/" + key : std::string();
}

std::string IconManager::GetCurrencyIconId(std::string_view rewardItem) {
  auto item = TryToParseIdCountString(rewardItem);
  return item ? GetCurrencyIconId(item->id, item->count) : std::string();
}

// A currency without an icon gives an empty id, for which the callback is not called.
void IconManager::GetCurrencyIconAsync(std::string_view currencyId, int amount, OnIcon onIcon) {
  GetShopItemIconAsyn(GetCurrencyIconId(currencyId, amount), std::move(onIcon));
}

void IconManager::GetShopItemIconAsyn(std::string_view iconId, OnIcon onIcon) {
  if (iconId.empty() || !Instance()) return;
  // "Halloween/candy" gives the folder Halloween and the name candy; a backslash works as well.
  // The parts are taken as views and must last only until LoadSpriteAsync has built its path from
  // them.
  std::vector<std::string_view> parts = Split(iconId, "/");
  if (parts.size() == 1) parts = Split(iconId, "\\");
  if (parts.size() < 2) return LogError("Wrong name '{0}'!", iconId);
  LoadSpriteAsync(parts[0], parts[1], std::move(onIcon));
}

// --- flying rewards ---

void IconRewardManager::IconContainer::Describe(FieldTable& table) {
  table.Field("type", &IconContainer::type);
  table.Field("Icon", &IconContainer::Icon);
  table.Field("scale", &IconContainer::scale);
}

void IconRewardManager::Describe(FieldTable& table) {
  table.Field("iconPrefabs", &IconRewardManager::_iconPrefabs);
}

// The garage starts the icons with its scene. Few races need them, so a race makes them when the first reward flies.
const IconRewardManager::IconContainer* IconRewardManager::Find(std::string_view type) {
  // The loop below uses Instance() without a test, so it relies on this Init to have set it.
  if (!Instance()) Copy(Resources::LoadTemplate("ui/widgets/flying_icons"))->Get<IconRewardManager>()->Init();
  // Containers without an object are passed over, so callers can use Icon untested. The pointer
  // returned leads into _iconPrefabs and holds only as long as that list is unchanged.
  for (const IconContainer& container : Instance()->_iconPrefabs)
    if (ToLower(container.type) == ToLower(type) && container.Icon) return &container;
  return nullptr;
}

Ref<SceneObject> IconRewardManager::GetPrefabByType(std::string_view type) {
  const IconContainer* found = Find(type);
  if (!found) return {};
  // Scales the template itself, so that copies made from it start with the right size.
  found->Icon->SetLocalScale({found->scale, found->scale, 1});
  return found->Icon;
}

// Gives a new object for each call, unlike GetPrefabByType, whose result is the shared template.
// Without a template the reference is empty.
Ref<SceneObject> IconRewardManager::GetNewInstanceByType(schema::TCashType type) {
  Ref<SceneObject> prefab = GetPrefabByType(ToText(type));
  return prefab ? Copy(prefab) : Ref<SceneObject>();
}

void IconIdMatche::IconById::Describe(FieldTable& table) {
  table.Field("id", &IconById::id);
  table.Field("icon", &IconById::icon);
}

void IconIdMatche::Describe(FieldTable& table) { table.Field("iconsById", &IconIdMatche::_iconsById); }

// Builds the map from the restored list. Clearing first keeps entries of an earlier restore from
// staying; of two entries with the same id the first one wins, because emplace doesn't overwrite.
void IconIdMatche::OnRestored() {
  IconByIdDictionary.clear();
  for (const IconById& entry : _iconsById) IconByIdDictionary.emplace(entry.id, entry.icon);
}

}  // namespace zr
