#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/screens/unlock/unlock_observer.h"

// The observers of content that no feature lock guards.
namespace zr {

// Keeps what it has found until the player has answered the announcement, because a race may take that away.
class ContentObserver : public IUnlockContentObserver, public Living {
 protected:
  void Announce(UnlockScreen::Mode mode, std::string param, std::function<void()> onClose);

  bool _isUnlocked = false;
};

// Reports when a higher league slot has become available.
class UnlockLeagueSlotObserver : public ContentObserver {
 public:
  static constexpr int noSlot = -1;

  UnlockLeagueSlotObserver() { UnlockLeagueSlotObserver::Init(); }

  bool IsNewContentUnlocked() override;
  std::string Turn() const override { return "LeagueSlot"; }
  void ShowNotification(std::function<void()> onClose) override;
  void Init() override;

  static int GetAvailableSlot();  // the highest

 private:
  int _unlockedSlotIndex = noSlot;  // at the last look
};

// Reports new chapters of unlocked tiers, one for each announcement.
class UnlockCampaignChapterObserver : public ContentObserver {
 public:
  bool IsNewContentUnlocked() override;
  std::string Turn() const override { return "Chapter"; }
  void ShowNotification(std::function<void()> onClose) override;
  void Init() override { *this = {}; }

 private:
  void TryInitialize();
  void ProcessNewUnlocks();
  static bool IsChapterUnlocked(const std::string& chapterId);

  std::optional<std::vector<std::string>> _unlockedChapters;  // that are known; taken at the first look
  std::string _unlockedChapter;
};

// Reports a new tier as soon as one of its chapters can be played. Of several that unlock together only the first is
// announced.
class UnlockCampaignBlockObserver : public ContentObserver {
 public:
  bool IsNewContentUnlocked() override;
  std::string Turn() const override { return "Tier"; }
  void ShowNotification(std::function<void()> onClose) override;
  void Init() override { *this = {}; }

 private:
  std::optional<std::vector<std::string>> _unlockedBlocks;  // that are known; taken at the first look
  std::string _unlockedBlock;
};

// Reports the race pass until the player has answered its announcement or completed its lesson.
class UnlockSeasonPassPopupObserver : public IUnlockContentObserver {
 public:
  bool IsNewContentUnlocked() override;
  std::string Turn() const override { return "RacePass"; }
  void ShowNotification(std::function<void()> onClose) override;
  void Init() override {}

 private:
  static bool IsTutorialBlockComplete();
};

}  // namespace zr
