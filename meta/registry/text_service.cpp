#include "meta/registry/text_service.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/upward/text_tags.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<GameplayHintsText>;

bool GameplayHintsText::IsOfUse(std::string_view hint) const {
  const auto topic = std::ranges::find(topics, hint, &Topic::hint);
  return topic == topics.end() || (Profile::IsServerProfileLoaded() && Features().IsUnlocked(topic->feature));
}

void GameplayHintsText::Topic::Describe(FieldTable& table) {
  table.Field("hint", &Topic::hint).Field("feature", &Topic::feature);
}

void GameplayHintsText::Describe(FieldTable& table) {
  table.Field("hintTitle", &GameplayHintsText::hintTitle);
  table.Field("hints", &GameplayHintsText::hints).Field("topics", &GameplayHintsText::topics);
}

void TextService::Init() { _hintsText = Resources::Load<GameplayHintsText>("settings/GameplayHintsText"); }

std::string TextService::GetRandomHint() const {
  std::vector<std::string> hints = _hintsText ? _hintsText->hints : std::vector<std::string>();
  std::erase_if(hints, [this](const std::string& hint) { return !_hintsText->IsOfUse(hint); });
  if (hints.empty()) {
    LogError("There are no gameplay hints");
    return {};
  }
  return Upward<TextTags>::Get().GetLightBlueString(Localize(_hintsText->hintTitle)) + " " +
         Localize(AtRandom(hints));
}

}  // namespace zr
