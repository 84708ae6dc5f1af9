/*
 * Decides on each enabling, from the tutorial's progress, whether its button is seen and can be
 * pressed, and ties a press to the popup with the comic from its settings.
 */
#include "ui/tutorial/comics/comics_button.h"

#include "meta/tutorial/tutorial_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/tutorial/comics/comics_tutorial_popup.h"

namespace zr {

template struct Registered<DynamicTutorialComicsButton>;

void DynamicTutorialComicsButton::OnEnabled() {
  const bool isOffered = TutorialManager::IsBlockComplete(_blockType);
  // Nothing else updates this, so a lesson that ends meanwhile shows at the next enabling.
  _canvasGroup->alpha = isOffered ? 1 : 0;
  _btn->interactable = isOffered;
  if (isOffered) UIHelper::SetAction(_btn, this, [this] { ComicsTutorialPopup::Show(_comicsType); });
}

void DynamicTutorialComicsButton::Describe(FieldTable& table) {
  using Self = DynamicTutorialComicsButton;
  table.Field("blockType", &Self::_blockType).Field("comicsType", &Self::_comicsType);
  table.Field("canvasGroup", &Self::_canvasGroup).Field("btn", &Self::_btn);
}

}  // namespace zr
