/*
 * Paints a chapter's tile and reports taps on it. Repaint copies the parts of the model that
 * OnClick needs, sets labels and marks, then waits for the background sprite before it settles the
 * notification mark. OnClick sends the chapter's id with a text that is empty when the chapter is
 * unlocked and otherwise says how to unlock it.
 */
#include "ui/screens/campaign/tiers/campaign_chapter_view.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"

namespace zr {

template struct Registered<CampaignChapterView>;

void CampaignChapterView::Init(OnSelectCampaignChapter onSelectSmallChapter) {
  _onSelectSmallChapter = std::move(onSelectSmallChapter);
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
}

Routine CampaignChapterView::Repaint(CampaignMainScreenViewModel::Chapter model) {
  _carClassIcon->Set(model.carClass);
  _unlocked = model.unlocked;
  _carTier = model.chapterCarTier;
  _id = model.id;
  _chapterNum = model.chapterNum;
  _chapterCarClass = model.carClass;
  _titleLabel->text = Format(Localize(_titleText), _chapterNum);

  // A fade left from an earlier repaint would go on writing its amount over the one set below.
  _grayscaleOff.Kill();
  // The fade goes from 1 to 0 at an even pace. Without the effect the amount is set at once: 1 for
  // a locked chapter, 0 for an unlocked one.
  if (model.unlockEffect)
    _grayscaleOff = Tween::Run(this, 1.0f, 0.0f, _grayscaleOffDuration, [this](float amount) {
                      _grayscale->SetGrayscale(amount);
                    }).SetEase(Ease::Linear);
  else
    _grayscale->SetGrayscale(!_unlocked);

  SetActiveSafe(_lockMark, !_unlocked);
  SetActiveSafe(_statisticHolder, _unlocked);
  _starsLabel->text = Format(_countStarsText, model.starsCount, model.maxStarsCount);
  _hiddenObjectLabel->text =
      Format(_countHiddenObjectText, model.hiddenObjectCount, model.maxHiddenObjectCount);
  _tricksLabel->text = Format(_countTricksText, model.tricksCount, model.maxTricksCount);
  SetActiveSafe(_unlockVfx, model.unlockEffect);

  co_await WaitForCallback([&](std::function<void()> done) {
    // The callback holds its own copy of _back and checks it, so it doesn't reach through the
    // tile. It calls done even when there is no icon to set, since the routine stays suspended
    // until then.
    IconManager::GetCampaignBackAsync(model.backSprite, OnIcon([back = _back, done](const Icon& icon) {
                                        if (back && icon) back->sprite = icon;
                                        done();
                                      }));
  });
  SetActiveSafe(_notification, model.notification);
}

void CampaignChapterView::OnClick() {
  std::string message;
  // In Tier1 the text names the car class and the chapter number, in other tiers the number alone.
  // The text is localized before formatting, so translations must keep the placeholders.
  if (!_unlocked)
    message = _carTier == schema::CarTier::Tier1
                  ? Format(Localize(_lockedText), Localize(ToText(_chapterCarClass)), _chapterNum)
                  : Format(Localize(_lockedNextText), _chapterNum);
  if (_onSelectSmallChapter) _onSelectSmallChapter(_id, message);
}

// No field here is given "none", and Repaint uses the class icon, the labels and the grayscale
// without a null check.
void CampaignChapterView::Describe(FieldTable& table) {
  using Self = CampaignChapterView;
  table.Field("carClassIcon", &Self::_carClassIcon).Field("back", &Self::_back);
  table.Field("titleLabel", &Self::_titleLabel).Field("starsLabel", &Self::_starsLabel);
  table.Field("hiddenObjectLabel", &Self::_hiddenObjectLabel).Field("tricksLabel", &Self::_tricksLabel);
  table.Field("grayscale", &Self::_grayscale).Field("button", &Self::_button);
  table.Field("unlockVfx", &Self::_unlockVfx).Field("statisticHolder", &Self::_statisticHolder);
  table.Field("lockMark", &Self::_lockMark).Field("notification", &Self::_notification);
  table.Field("grayscaleOffDuration", &Self::_grayscaleOffDuration);
  table.Field("countStarsText", &Self::_countStarsText).Field("countTricksText", &Self::_countTricksText);
  table.Field("countHiddenObjectText", &Self::_countHiddenObjectText).Field("titleText", &Self::_titleText);
  table.Field("lockedText", &Self::_lockedText).Field("lockedNextText", &Self::_lockedNextText);
}

}  // namespace zr
