#include "meta/registry/text_service.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/upward/text_tags.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<GameplayHintsText>;

void GameplayHintsText::Describe(FieldTable& table) {
  table.Field("hintTitle", &GameplayHintsText::hintTitle);
  table.Field("hints", &GameplayHintsText::hints);
}

void TextService::Init() { _hintsText = Resources::Load<GameplayHintsText>("settings/GameplayHintsText"); }

std::string TextService::GetRandomHint() const {
  if (!_hintsText || _hintsText->hints.empty()) {
    LogError("There are no gameplay hints");
    return {};
  }
  return Upward<TextTags>::Get().GetLightBlueString(Localize(_hintsText->hintTitle)) + " " +
         Localize(AtRandom(_hintsText->hints));
}

}  // namespace zr
