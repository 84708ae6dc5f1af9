#pragma once

#include <memory>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "meta/tutorial/blocks/tutorial_initializer.h"

namespace zr {

// The block tutorial, which teaches one feature at a time and unlocks it on the way. It lists the lessons that can still
// run, starts at most one and drives it. A synchronisation or a lost connection fails the running lesson and builds the
// list anew. Other features ask it whether a lesson is running, to hold their popups back, and whether one is over; its
// static questions are safe to ask without a manager.
class TutorialManager : public SingletonDontdestroy<TutorialManager>, public IDynamicTutorialManager {
 public:
  using BlockPtr = std::shared_ptr<IDynamicTutorialBlock>;

  // Until the tick after the lesson has stopped.
  static bool IsRunning() { return _instance && _instance->_currentBlock; }
  static bool IsBlockComplete(DynamicTutorialBlockType type);  // or skipped
  static bool IsBlockSkipped(DynamicTutorialBlockType type);
  // False for anything but a block's exact name.
  static bool IsTutorialBlokCompleted(std::string_view blockName);
  static bool IsCampaignBlockComplete() { return IsBlockComplete(DynamicTutorialBlockType::CampaignSimple); }
  static bool IsCarUpgradeBlockCompleted() {
    return IsBlockComplete(DynamicTutorialBlockType::CarUpgradeOnCampaignRaceInfoPopup);
  }
  static bool IsCanLaunchCampaignTutorial();

  static void InitActiveBlocks();  // fails the running lesson and lists those that are still to come
  static void StartBlock(DynamicTutorialBlockType type);  // whatever its conditions say
  static void SkipBlock(DynamicTutorialBlockType type);
  static void SkipCurrentBlock();
  static void SkipLeaguesTutorialSteps(DynamicTutorialBlockType type);
  static void SkipAll();

  const BlockPtr& CurrentBlock() const { return _currentBlock; }
  BlockPtr TryGetBlock(DynamicTutorialBlockType type) const;  // among those that can still run
  void TryStartNextBlock();

  IDynamicTutorialUIItemService& UIItemService() const override { return *_serviceProvider.UIItemService(); }
  IDynamicTutorialSaveService& SaveService() const override { return *_serviceProvider.SaveService(); }
  IDynamicTutorialRemoteSettingsService& RemoteSettingsService() const override {
    return *_serviceProvider.RemoteSettingsService();
  }
  IDynamicTutorialAnalyticsService& AnalyticsService() const override {
    return *_serviceProvider.AnalyticsService();
  }
  DynamicTutorialBlockType CurrentBlockType() const override {
    return _currentBlock ? _currentBlock->Type() : DynamicTutorialBlockType::None;
  }

  void Init() override;
  void LateInit() override;  // runs again after the account was erased
  void OnFrame() override { Tick(&IDynamicTutorialBlock::Update); }
  void OnStep() override { Tick(&IDynamicTutorialBlock::FixedUpdate); }
  static void Describe(FieldTable& table);

 private:
  void InitInGameServices();
  void InitInGameBlocks();
  void ResetCurrentBlockIfNotNull();
  void ReleaseCurrentBlock();
  void CheckDisconnect();
  void Tick(void (IDynamicTutorialBlock::*update)());
  BlockPtr FindAvailableBlockWithHighestPriority() const;
  void OnSyncSuccess() { InitActiveBlocks(); }

  std::shared_ptr<DynamicTutorialAnalyticsData> _analyticsDataStorage;

  DynamicTutorialServiceProvider _serviceProvider;
  DynamicTutorialBlocks _blocks;
  BlockPtr _currentBlock;
  DynamicTutorialBlocks
      _released;  // kept until the next tick, because a step's own action may have ended its block
};

}  // namespace zr
