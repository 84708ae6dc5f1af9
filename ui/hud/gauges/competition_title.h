#pragma once

#include <memory>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "foundation/startup/singletons.h"
#include "platform/scene/object.h"

namespace zr {

class Animator;
class Image;
class Label;
class Sprite;

// The pictures of the kinds of contest.
class HUDCompetitionImagesMatcher : public SingletonDestructible<HUDCompetitionImagesMatcher> {
 public:
  struct CompetitionImages {
    CompetitionType competitionType = CompetitionType::None;
    std::shared_ptr<Sprite> icon, background;
    static void Describe(FieldTable& table);
  };

  std::vector<CompetitionImages> data;

  void OnCreated() override { Init(); }

  static void Describe(FieldTable& table);
};

// Names the running contest, or the next one while it is waited for, and blinks in the last seconds of either.
class HUDCompetitionTitle : public Component {
 public:
  struct CompetitionColor {
    CompetitionType competitionType = CompetitionType::None;
    Color color;
    static void Describe(FieldTable& table);
  };

  Ref<Animator> titleAnimator;
  float blinkingTime = 5;  // seconds
  Ref<Label> startInLabel, startInYellowBlinkLabel;
  Ref<Image> startInIconBack, startInIconFront, startInYellowBlinkIconBack, startInYellowBlinkIconFront;
  Ref<Label> endInLabel, endInTimerLabel, endInRedBlinkLabel;
  Ref<Image> endInIcon, endInRedBlinkIcon;
  std::vector<CompetitionColor> competitionsColors;

  // Empty when not listed.
  static HUDCompetitionImagesMatcher::CompetitionImages GetCompetitionImages(CompetitionType type);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnCompetitionStart();
  void OnCompetitionFinish();
  void SetOnlyTrigger(std::string_view trigger) const;

  bool _isCompetitionActive = false, _wasBlinkingEnabled = false;
};

}  // namespace zr
