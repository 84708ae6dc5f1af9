/*
 * Turns three dropdowns, two for words and one for a number, into a new account name and asks the
 * game server to accept it. Init fills the lists from the remote configuration and puts them on
 * the profile's current name. Each later selection goes through UpdateMessageAndButtons, which
 * compares the composed name with the profile's. ApplyNewName sends the dropdown indexes through
 * ChangeName, and the reply updates the profile before the widget reads it again. The word
 * dropdowns share the indexes of nameParts, so that vector and their options have to be built
 * together.
 */
#include "ui/screens/settings/generated_name_constructor.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "platform/controls/dropdown.h"
#include "platform/maths/random.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "schema/types/account.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

void GeneratedNameConstructor::Describe(FieldTable& table) {
  table.Field("accountName1", &GeneratedNameConstructor::accountName1);
  table.Field("accountName2", &GeneratedNameConstructor::accountName2);
  table.Field("accountName3", &GeneratedNameConstructor::accountName3);
  table.Field("applyNameBtn", &GeneratedNameConstructor::applyNameBtn);
  table.Field("cancelBtn", &GeneratedNameConstructor::cancelBtn);
  table.Field("randomizeBtn", &GeneratedNameConstructor::randomizeBtn);
  table.Field("renameMessageOk", &GeneratedNameConstructor::renameMessageOk);
  table.Field("renameMessageError_AlreadyExist", &GeneratedNameConstructor::renameMessageError_AlreadyExist);
  table.Field("renameMessageError_AlreadyExistSuggested",
              &GeneratedNameConstructor::renameMessageError_AlreadyExistSuggested);
  table.Field("errorMessage", &GeneratedNameConstructor::errorMessage);
  table.Field("errorColor", &GeneratedNameConstructor::errorColor);
  table.Field("messageColor", &GeneratedNameConstructor::messageColor);
}
template struct Registered<GeneratedNameConstructor>;

void GeneratedNameConstructor::Init() {
  UIHelper::SetAction(applyNameBtn, this, [this] { ApplyNewName(); });
  UIHelper::SetAction(cancelBtn, this, [this] { ResetName(); });
  UIHelper::SetAction(randomizeBtn, this, [this] { RandomizeName(); });

  // Init runs each time the widget is enabled, so the words are collected anew instead of being
  // appended to those of the last time.
  nameParts.clear();
  for (const auto& part : *RemotePrefabsManager::Prefabs().namePrefabs) nameParts.push_back(part->id);
  std::vector<Dropdown::Option> numbers;
  // Entry i stands for the number i + 1: entry 0 is 1 and entry 98 is 99. The code that reads or
  // sets this list shifts by one accordingly.
  for (int number = 1; number <= highestNumber; number++) numbers.push_back({std::to_string(number)});
  accountName3->SetOptions(std::move(numbers));
  ResetName();

  // Old handlers go first, or each enabling would add one more. RemoveAll also drops handlers that
  // other code put on these lists.
  for (const Ref<Dropdown>& list : {accountName1, accountName2, accountName3}) {
    list->onValueChanged.RemoveAll();
    list->onValueChanged.Add(this, [this](int) { UpdateMessageAndButtons(); });
  }
}

// Puts the lists back on the name in the profile. The silent setters leave the handlers out, so
// the buttons are updated once at the end, when the three lists agree. Number 7 selects entry 6.
void GeneratedNameConstructor::ResetName() {
  const schema::GeneratedName& name = *Profile::Server().generatedName;
  Select(*accountName1, name.first);
  Select(*accountName2, name.second);
  accountName3->SetValueSilently(name.number - 1);
  UpdateMessageAndButtons();
}

void GeneratedNameConstructor::Select(Dropdown& list, const std::string& word) {
  std::vector<Dropdown::Option> options;
  for (const std::string& part : nameParts) options.push_back({part});
  // A word that isn't found gives the index nameParts.size(). With 40 words that is 40, exactly
  // the position of the empty entry added below, so the list shows a blank instead of a wrong
  // word.
  const auto index = size_t(std::ranges::find(nameParts, word) - nameParts.begin());
  if (index == nameParts.size()) options.emplace_back();
  list.SetOptions(std::move(options));
  list.SetValueSilently(int(index));
}

// The blank entry's index equals nameParts.size(), so the larger of the two word indexes tells
// whether either list is still on it. The number can't be blank.
bool GeneratedNameConstructor::IsComplete() const {
  return std::max(accountName1->Value(), accountName2->Value()) < int(nameParts.size());
}

void GeneratedNameConstructor::UpdateMessageAndButtons() {
  // Clearing the message also recomputes whether the apply button can be pressed. The loop then
  // hides apply and cancel while the selection equals the current name.
  Message("");
  for (const Ref<Button>& button : {applyNameBtn, cancelBtn}) button->Object().SetActive(!NameNotChanged());
}

std::string GeneratedNameConstructor::GetNewName() const {
  return GetNewName(accountName1->Value(), accountName2->Value(), accountName3->Value());
}

std::string GeneratedNameConstructor::GetNewName(int first, int second, int number) const {
  // An index past the words, such as that of the blank entry, gives an empty word instead of
  // reading outside the vector. A negative one becomes a huge size_t and ends the same way.
  const auto word = [this](size_t index) { return index < nameParts.size() ? nameParts[index] : ""; };
  return word(first) + word(second) + std::to_string(number + 1);
}

bool GeneratedNameConstructor::NameNotChanged(const std::string& name) {
  return name == Profile::GeneratedName();
}

void GeneratedNameConstructor::RandomizeName() {
  // These bounds count on Range leaving out its upper end: with 99 the entries are 0 to 98, and
  // with the word count the blank entry can't be drawn. The result is just a selection until it is
  // applied.
  accountName1->SetValue(Random::Shared().Range(0, int(nameParts.size())));
  accountName2->SetValue(Random::Shared().Range(0, int(nameParts.size())));
  accountName3->SetValue(Random::Shared().Range(0, highestNumber));
}

void GeneratedNameConstructor::ApplyNewName() {
  // The check for completeness protects ChangeName, whose at() throws for the index of a blank
  // entry.
  if (NameNotChanged() || !IsComplete()) return;
  Message("");
  ChangeName(accountName1->Value(), accountName2->Value(), accountName3->Value());
}

void GeneratedNameConstructor::ChangeName(int first, int second, int number) {
  // The first result handler has no owner because the profile and the player's name in
  // PlayerContext must follow the server whatever becomes of the widget. The second one is tied to
  // the widget and paints the outcome. It relies on the profile being updated already, so that the
  // accepted name counts as unchanged.
  server::SetGeneratedName(
      {.first = nameParts.at(first), .second = nameParts.at(second), .number = number + 1})
      .OnResult([](const schema::TGeneratedNameResponse& reply) {
        if (!reply.ok) return;
        Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
        PlayerContext::Player().name = *Profile::Server().name;
      })
      .OnResult(this, [this](const schema::TGeneratedNameResponse& reply) {
        if (!reply.ok && !reply.availableNumbers.empty())
          return Message(
              Format(Localize(renameMessageError_AlreadyExistSuggested), Join(*reply.availableNumbers, ", ")),
              true);
        if (!reply.ok) return Message(Localize(renameMessageError_AlreadyExist), true);
        // This clears the message, so the confirmation has to be set after it. Apply and cancel
        // disappear, since the selection now matches the profile.
        UpdateMessageAndButtons();
        Message(Localize(renameMessageOk));
        onNameChange.SafetyInvoke();
      });
}

void GeneratedNameConstructor::Message(const std::string& text, bool isError) {
  errorMessage->text = text;
  errorMessage->color = isError ? errorColor : messageColor;
  // After an error the apply button stays disabled until another selection clears the message, so
  // the refused name isn't simply sent again.
  applyNameBtn->interactable = !isError && IsComplete();
}

}  // namespace zr
