#include "meta/tutorial/tutorial_manager.h"

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/upward/game_server_link.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/tutorial/tutorial_unlocker.h"
#include "meta/upward/tutorial_lessons.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"

namespace zr {

template struct Registered<TutorialManager>;

namespace {

// The other lessons follow the player: to a screen that he has opened, into a race, or on from a lesson.
bool StartsByItself(DynamicTutorialBlockType type) {
  using enum DynamicTutorialBlockType;
  static constexpr DynamicTutorialBlockType types[] = {
      CarUpgradeOnCampaignRaceInfoPopup, CollectionsUnlock, Leagues, LeaguesBox, LeaguesTrophies, VehicleBox};
  return std::ranges::find(types, type) != std::end(types);
}

// Cars can't be improved before the upgrade's lesson, and the leagues' has to come before the player's own league races
// have filled the places for boxes, so these two never wait for their turn.
bool MustWait(DynamicTutorialBlockType type) {
  using enum DynamicTutorialBlockType;
  return StartsByItself(type) && type != CarUpgradeOnCampaignRaceInfoPopup && type != Leagues &&
         !AutomaticPopups::MayTakeTurn(ToText(type));
}

// At whose end a lesson would begin anew.
bool IsSynchronising() {
  return NetworkServiceManager::IsAwaitingServer() && NetworkServiceManager::Instance()->SyncInProgress();
}

DynamicTutorialBlocks BlocksStillToCome() {
  using Initializer = DynamicTutorialInitializer;
  return Initializer::NotSkipped(Initializer::Enabled(Initializer::InComplete(Initializer::CreateBlocks())));
}

TutorialManager::BlockPtr FindBlock(const DynamicTutorialBlocks& blocks, DynamicTutorialBlockType type) {
  const auto found = std::ranges::find(blocks, type, &IDynamicTutorialBlock::Type);
  return found == blocks.end() ? nullptr : *found;
}

}  // namespace

void TutorialManager::Describe(FieldTable& table) {
  table.Field("analyticsDataStorage", &TutorialManager::_analyticsDataStorage);
}

// The services are there from the first pass on, because other singletons ask about lessons in their second.
void TutorialManager::Init() {
  SingletonDontdestroy::Init();
  Upward<TutorialBlocks>::Offer(&WorldState<TutorialUnlocker>());
  FeaturesLocker::AnswerLowerLayers();
  InitInGameServices();
}

void TutorialManager::LateInit() {
  // After the account was erased there is no progress in which the running lesson could record its end.
  if (_currentBlock && _currentBlock->CurrentStep()) _currentBlock->CurrentStep()->Abandon();
  ReleaseCurrentBlock();
  _blocks.clear();
  TutorialUnlocker::FinishIfSkipped();
  GameServerLink::onSyncSuccess.Remove(this, &TutorialManager::OnSyncSuccess);
  GameServerLink::onSyncSuccess.Add(this, &TutorialManager::OnSyncSuccess);
}

// Only the settings are ever replaced, with the configuration. The registry keeps the items of the living screens.
void TutorialManager::InitInGameServices() {
  DynamicTutorialServiceProvider& services = _serviceProvider;
  if (!services.UIItemService()) services.SetService(std::make_unique<DynamicTutorialUIItemService>());
  if (!services.SaveService()) services.SetService(std::make_unique<DynamicTutorialSaveService>());
  services.DropRemoteSettingsService();
  services.SetService(std::make_unique<DynamicTutorialRemoteSettingsService>(
      *RemotePrefabsManager::Prefabs().tutorialSettings));
  if (!services.AnalyticsService())
    services.SetService(std::make_unique<DynamicTutorialAnalyticsService>(_analyticsDataStorage));
}

// --- the list ---

void TutorialManager::InitActiveBlocks() {
  _instance->ResetCurrentBlockIfNotNull();
  _instance->InitInGameServices();
  _instance->InitInGameBlocks();
}

void TutorialManager::InitInGameBlocks() {
  _blocks = BlocksStillToCome();
  std::vector<DynamicTutorialBlockType> types;
  for (const BlockPtr& block : _blocks) types.push_back(block->Type());
  LogInfo("TUTOR: InitInGameBlocks: {0}", Join(types, ", "));

  // A lesson that was broken off goes on before news and offers come up.
  const auto isBrokenOff = [this](DynamicTutorialBlockType type) {
    return StartsByItself(type) && SaveService().IsHaveProgress(type) &&
           AutomaticPopups::MayTakeTurn(ToText(type));
  };
  const auto brokenOff = std::ranges::find_if(types, isBrokenOff);
  if (brokenOff != types.end()) AutomaticPopups::TakeTurn(ToText(*brokenOff));
}

// A lesson that has just ended stays as it ended.
void TutorialManager::ResetCurrentBlockIfNotNull() {
  if (const BlockPtr block = _currentBlock; block && block->IsRunning()) block->Complete(false);
  ReleaseCurrentBlock();
}

void TutorialManager::ReleaseCurrentBlock() {
  if (!_currentBlock) return;
  std::erase(_blocks, _currentBlock);
  _released.push_back(std::exchange(_currentBlock, nullptr));
}

TutorialManager::BlockPtr TutorialManager::TryGetBlock(DynamicTutorialBlockType type) const {
  return FindBlock(_blocks, type);
}

// --- running ---

void TutorialManager::Tick(void (IDynamicTutorialBlock::*update)()) {
  _released.clear();
  if (_blocks.empty() && !_currentBlock) return;
  CheckDisconnect();
  TryStartNextBlock();
  if (const BlockPtr block = _currentBlock; block && block->IsRunning()) (*block.*update)();
}

void TutorialManager::CheckDisconnect() {
  if (!_currentBlock || !Upward<GameServerLink>::Get().IsDisconnected()) return;
  ResetCurrentBlockIfNotNull();
  InitInGameBlocks();
}

// Without a connection a lesson would be failed in the next tick, and its popup would cover the reconnect window.
void TutorialManager::TryStartNextBlock() {
  if (_currentBlock && !_currentBlock->IsRunning()) ReleaseCurrentBlock();
  if (_currentBlock || Upward<GameServerLink>::Get().IsDisconnected() || IsSynchronising()) return;
  const BlockPtr next = _currentBlock = FindAvailableBlockWithHighestPriority();
  if (!next) return;
  LogInfo("TUTOR: TryStartNextBlock. Block = {0}", next->Type());
  if (StartsByItself(next->Type())) AutomaticPopups::TakeTurn(ToText(next->Type()));
  next->Activate();
}

TutorialManager::BlockPtr TutorialManager::FindAvailableBlockWithHighestPriority() const {
  BlockPtr best;
  for (const BlockPtr& block : _blocks) {
    if (!block->IsEnabled() || !block->CanRun() || !block->CanComplete() ||
        !block->IsRequiredBlocksComplete() || MustWait(block->Type()))
      continue;
    if (!best || block->Priority() < best->Priority()) best = block;
  }
  return best;
}

void TutorialManager::StartBlock(DynamicTutorialBlockType type) {
  TutorialManager& manager = *_instance;
  if (manager._currentBlock && manager._currentBlock->IsRunning()) SkipBlock(manager.CurrentBlockType());
  manager.ReleaseCurrentBlock();
  BlockPtr block = manager.TryGetBlock(type);
  if (!block) {
    block = FindBlock(DynamicTutorialInitializer::Enabled(DynamicTutorialInitializer::CreateBlocks()), type);
    if (!block) return LogInfo("TUTOR: StartBlock ({0}: block not found (wrong type)", type);
    manager._blocks.push_back(block);
  }
  manager._currentBlock = block;
  LogInfo("TUTOR: TryStartNextBlock. Block = {0}", type);
  manager.SaveService().Clear(type);
  block->Activate();
}

// --- skipping ---

void TutorialManager::SkipBlock(DynamicTutorialBlockType type) {
  TutorialManager& manager = *_instance;
  if (const BlockPtr current = manager._currentBlock; current && current->Type() == type) {
    if (!current->IsRunning()) return;
    SetInitialStateAll(manager.UIItemService().GetItems(type, {}));
    current->Skip();
    Upward<TutorialLessons>::Get().HidePopup();
  } else if (const BlockPtr block = manager.TryGetBlock(type)) {
    if (!block->IsHaveProgress() && !block->IsComplete()) manager.SaveService().Start(type);
    block->Skip();
  } else {
    LogInfo("TUTOR: SkipBlock ({0}: block not found (wrong type or block already complete/skipped?", type);
  }
}

void TutorialManager::SkipCurrentBlock() {
  if (!IsRunning()) return;
  const DynamicTutorialBlockType type = _instance->CurrentBlockType();
  SkipBlock(type);
  SkipLeaguesTutorialSteps(type);
}

void TutorialManager::SkipLeaguesTutorialSteps(DynamicTutorialBlockType type) {
  using enum DynamicTutorialBlockType;
  if (type != LeaguesBox && type != Leagues) return;
  SkipBlock(LeaguesBox);
  SkipBlock(LeaguesTrophies);
  LeagueManager::Instance()->SetTutorial(false);
}

void TutorialManager::SkipAll() {
  SkipCurrentBlock();
  for (const BlockPtr& block : BlocksStillToCome()) SkipBlock(block->Type());
}

// --- questions ---

bool TutorialManager::IsBlockComplete(DynamicTutorialBlockType type) {
  return !_instance || _instance->SaveService().IsCompleteOrSkipped(type);
}

bool TutorialManager::IsBlockSkipped(DynamicTutorialBlockType type) {
  return _instance && _instance->SaveService().IsSkipped(type);
}

bool TutorialManager::IsTutorialBlokCompleted(std::string_view blockName) {
  const auto type = ParseEnum<DynamicTutorialBlockType>(blockName);
  return type && type != DynamicTutorialBlockType::None && IsBlockComplete(*type);
}

bool TutorialManager::IsCanLaunchCampaignTutorial() {
  const BlockPtr block =
      _instance ? _instance->TryGetBlock(DynamicTutorialBlockType::CampaignSimple) : nullptr;
  return block && block->IsEnabled() && block->CanComplete() && block->IsRequiredBlocksComplete();
}

}  // namespace zr
