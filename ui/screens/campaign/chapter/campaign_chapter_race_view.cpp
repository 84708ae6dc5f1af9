/*
 * Draws one node of a chapter's map from its race model and reports taps on it with the race's id.
 * Repaint sets the parts that follow directly from flags, switches off what an earlier race may
 * have left on, and only then lets one path switch parts on again: locked, unlocked, or a road
 * that grows towards the node. Main races get a further pass for rings, stars, goal icons and the
 * reward. The map calls Init before Repaint, and both may run again on the same node.
 */
#include "ui/screens/campaign/chapter/campaign_chapter_race_view.h"

#include <algorithm>

#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<CampaignChapterRaceView>;

void CampaignChapterRaceView::Init(OnSelect onSelect) {
  // The id is read at the tap and not captured here, so a node that has since been repainted for
  // another race reports the one it shows now.
  UIHelper::SetAction(_button, this, [this, onSelect = std::move(onSelect)] {
    if (onSelect) onSelect(_raceId);
  });
}

void CampaignChapterRaceView::Repaint(const Model& model, bool isDefaultRace) {
  _raceId = model.raceId;
  _numberLabel->text = model.chapter;
  _lockStateLabel->text = model.chapter;
  SetActiveSafe(_button, model.isUnlocked);
  SetActiveSafe(_newVfxHolder, model.newVfx);
  SetActiveSafe(_lockStateLabel, !model.isUnlocked);
  SetActiveSafe(_mainRaceHolder, model.isMainRace);
  SetActiveSafe(_optionalRaceHolder, !model.isMainRace);
  // An optional race that is unlocked and no longer new has been won, and its mark takes the place
  // of the number. A main race keeps its number, since rings and stars show its result.
  const bool isDone = !model.isMainRace && model.isUnlocked && !model.isNew;
  SetActiveSafe(_doneMark, isDone);
  SetActiveSafe(_numberLabel, !isDone);

  // The map is reused for other chapters, so nothing may stay from the race that this node showed before.
  SetActiveSafe(
      std::vector{_newState, _activeBack, _unlockVfxHolder, _tricksVfxHolder, _hiddenObjectVfxHolder}, false);
  SetActiveSafe(_starVfxHolders, false);
  SetActiveSafe(_rings, false);

  // This has to follow the resets above, which would hide what is switched on here. The default
  // race skips the locked look and the road, and passes false so that the star effects don't play
  // on it.
  isDefaultRace ? RepaintUnlocked(model.isNew, false) : RepaintNonDefault(model);
  if (model.isMainRace) RepaintMainRace(model);
}

void CampaignChapterRaceView::RepaintNonDefault(const Model& model) {
  // A race that has just been unlocked can have isUnlocked set as well, so this test goes first;
  // the next branch would show the node at once and skip the road.
  if (model.newVfx)
    PlayNewRoadEffect();
  else if (model.isUnlocked)
    RepaintUnlocked(model.isNew, model.unlockVfx);
  else
    SetTrigger("Locked");
}

void CampaignChapterRaceView::RepaintUnlocked(bool isNew, bool unlockVfx) {
  SetActiveSafe(isNew ? _newState : _activeBack, true);
  SetTrigger(isNew ? "New" : "Unlocked");
  if (isNew) return;

  SetActiveSafe(_unlockVfxHolder, unlockVfx);
  SetActiveSafe(_starVfxHolders, unlockVfx);
}

void CampaignChapterRaceView::PlayNewRoadEffect() {
  const auto fill = [this](float amount) {
    if (_roadForNewEffect) _roadForNewEffect->fillAmount = amount;
  };
  // RepaintMap may already have filled this road. The tween starts only after its delay, so
  // without this the road would stand full for that time and then jump back to empty.
  fill(0);
  Tween::Run(this, 0.0f, 1.0f, _roadNewEffectDuration, fill)
      .SetDelay(_newVfxDelay)
      .SetEase(_roadNewEffectEase)
      .OnComplete([this] {
        SetActiveSafe(_newState,
                      true);  // not by the animator, which takes back what its earlier state has shown
        if (_animation) _animation->Play();
        SetTrigger("Unlocking");
      });
}

void CampaignChapterRaceView::RepaintMainRace(const Model& model) {
  SetActiveSafe(_rings, model.isUnlocked && !model.isNew);
  // One star takes colour 0 and three take colour 2; no stars, or more stars than colours, are
  // clamped to the nearest end. For an empty list the upper bound would be -1, below the lower
  // one, which std::clamp doesn't allow.
  if (!_colorByStarsCount.empty())
    SetColorSafe(
        _rings,
        _colorByStarsCount[size_t(std::clamp(model.starsCount - 1, 0, int(_colorByStarsCount.size()) - 1))]);
  SetActiveSafe(_rewardHolder, true);
  if (!model.isUnlocked) return;

  for (size_t i = 0; i < _stars.size(); ++i) SetActiveSafe(_stars[i], int(i) < model.starsCount);
  _tricksIconGrayscale->SetGrayscale(!model.isTricksCompleted);
  _hiddenObjectIconGrayscale->SetGrayscale(!model.isHiddenObjectCompleted);
  SetActiveSafe(_tricksVfxHolder, model.unlockVfx && model.isTricksCompleted);
  SetActiveSafe(_hiddenObjectVfxHolder, model.unlockVfx && model.isHiddenObjectCompleted);
  RepaintReward(model.reward);
}

void CampaignChapterRaceView::RepaintReward(const std::string& reward) {
  const RewardItemData::Ptr item = reward.empty() ? nullptr : RewardItemData::GetRewardItem(reward);
  if (!item) return;

  const auto* carOrPart = dynamic_cast<const RewardItemCarData*>(item.get());
  // Car data whose part type is a material is drawn as a resource, and other car data as a car, so
  // the two are never shown together.
  const bool isResource = carOrPart && ByMaterialKind(carOrPart->partType, true, true, true);
  const bool isCurrency = item->rewardType == DropType::Currency;
  SetActiveSafe(_rewardResource, isResource);
  SetActiveSafe(_rewardCar, carOrPart && !isResource);
  SetActiveSafe(_rewardCurrency, isCurrency);

  if (isResource)
    _rewardResource->Repaint(item->id, item->count);
  else if (carOrPart)
    _rewardCar->Repaint(carOrPart->carBaseId);
  else if (isCurrency)
    _rewardCurrency->Set(reward);
}

void CampaignChapterRaceView::SetTrigger(std::string_view trigger) {
  if (_animator) _animator->SetTrigger(trigger);
}

void CampaignChapterRaceView::Describe(FieldTable& table) {
  using Self = CampaignChapterRaceView;
  table.Field("button", &Self::_button)
      .Field("activeBack", &Self::_activeBack)
      .Field("newState", &Self::_newState);
  table.Field("lockStateLabel", &Self::_lockStateLabel).Field("numberLabel", &Self::_numberLabel);
  table.Field("stars", &Self::_stars).Field("mainRaceHolder", &Self::_mainRaceHolder);
  table.Field("optionalRaceHolder", &Self::_optionalRaceHolder).Field("rewardHolder", &Self::_rewardHolder);
  table.Field("doneMark", &Self::_doneMark, "none");
  table.Field("rewardCar", &Self::_rewardCar).Field("rewardCurrency", &Self::_rewardCurrency);
  table.Field("rewardResource", &Self::_rewardResource)
      .Field("tricksIconGrayscale", &Self::_tricksIconGrayscale);
  table.Field("hiddenObjectIconGrayscale", &Self::_hiddenObjectIconGrayscale);
  table.Field("rings", &Self::_rings, "none").Field("colorByStarsCount", &Self::_colorByStarsCount);
  table.Field("newVfxHolder", &Self::_newVfxHolder).Field("unlockVfxHolder", &Self::_unlockVfxHolder);
  table.Field("starVfxHolders", &Self::_starVfxHolders).Field("tricksVfxHolder", &Self::_tricksVfxHolder);
  table.Field("hiddenObjectVfxHolder", &Self::_hiddenObjectVfxHolder);
  table.Field("roadForNewEffect", &Self::_roadForNewEffect, "none");
  table.Field("roadNewEffectDuration", &Self::_roadNewEffectDuration);
  table.Field("roadNewEffectEase", &Self::_roadNewEffectEase).Field("newVfxDelay", &Self::_newVfxDelay);
  table.Field("animator", &Self::_animator, "none").Field("animation", &Self::_animation, "none");
}

}  // namespace zr
