#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "ui/framework/lists/base_list_ui.h"

namespace zr::schema {
struct TChapterProgress;
}

namespace zr {

class Animator;
class Button;
class ChalengeAbstract;
class FormatLabel;
class Label;

struct HUDChallengeLine {
  std::string text;
  bool isNew = false, isComplete = false;
  int progress = 0, progressMax = 0;
};

class HUDCampaignChallengeListItem : public Component, public IBaseListUIItem<HUDChallengeLine> {
 public:
  enum class State { UnComplete, Completing, Completed };

  Ref<Animator> animator;
  Ref<Label> label;
  Ref<FormatLabel> progressLabel;

  SceneObject& ItemObject() override { return Object(); }
  void Setup(const HUDChallengeLine& data, int index) override;
  void SetVisible(bool visible) const;
  void Collapse() const;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  State _state = State::UnComplete;
};

class HUDCampaignChallengeList : public BaseListUI<HUDChallengeLine> {
 public:
  void SetVisible(bool visible) const;
};

// Passes on the events of the panel's clips, from the animator on its object.
class HUDCampaignAnimationEvents : public Component {
 public:
  Notification<> onAnimationEnd, onShowTasks, onHideTasks;

  void OnCreated() override;
};

// The challenges of a city chapter. The panel stops the game to present them before the race and whenever the player
// opens it; while it is collapsed, a challenge that advances shows its line for a moment.
class HUDCampaignInfo : public SingletonDestructible<HUDCampaignInfo> {
 public:
  Ref<HUDCampaignAnimationEvents> campaignAnimationEvents;
  Ref<SceneObject> container;
  Ref<Animator> animator;  // in real time, with the flag "collapsed"
  Ref<Button> collapseButton, exitButton;
  Ref<Label> countDownText;
  Ref<HUDCampaignChallengeList> campaignChallengeList;
  Ref<HUDCampaignChallengeListItem> chalengeTitle;

  void Setup(std::vector<Ref<ChalengeAbstract>> chalenges,
             std::shared_ptr<schema::TChapterProgress> chapterProgress);
  void OnChalengeCompleted(ChalengeAbstract& chalenge);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  bool IsCompleted(const ChalengeAbstract& chalenge) const;
  HUDChallengeLine LineOf(const ChalengeAbstract& chalenge);
  void Repaint();
  void SetCollapsed(bool collapsed);
  void OnCollapseButtonClick();
  void OnAnimationEnd();
  void OnChalengeProgress(ChalengeAbstract& chalenge);
  Routine Open();
  Routine ShowLinesLater(bool visible, float realSeconds);
  Routine ShowTitle(HUDChallengeLine line);
  Routine PresentCompleted();

  std::vector<Ref<ChalengeAbstract>> _chalenges;
  std::shared_ptr<schema::TChapterProgress> _chapterProgress;
  std::set<std::string> _newCompleteTasks;  // ids that were presented as new
  Routine _title;
  bool _collapsed = true, _countDownInProgress = false;
};

}  // namespace zr
