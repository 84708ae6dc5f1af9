#pragma once

#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "platform/core/notification.h"

namespace zr {

class Button;
class Dropdown;

// Players don't type their names: they pick two words of the server's list and a number, as in "BraveComet7". The truth
// is the name in the server half of the profile; a choice that wasn't applied is lost when the widget is hidden.
class GeneratedNameConstructor : public Component {
 public:
  static inline Notification<> onNameChange;  // the game server has accepted a new name

  void Init();
  std::string GetNewName() const;                                   // as selected
  std::string GetNewName(int first, int second, int number) const;  // by the indexes of the three lists
  bool NameNotChanged() const { return NameNotChanged(GetNewName()); }
  static bool NameNotChanged(const std::string& name);
  void ApplyNewName();
  void ResetName();
  void RandomizeName();
  void ChangeName(int first, int second, int number);
  void Message(const std::string& text, bool isError = false);

  void OnEnabled() override { Init(); }
  static void Describe(FieldTable& table);

 private:
  static constexpr int highestNumber = 99;

  void Select(Dropdown& list, const std::string& word);
  void UpdateMessageAndButtons();
  bool IsComplete() const;

  // --- settings ---
  Ref<Dropdown> accountName1, accountName2, accountName3;
  Ref<Button> applyNameBtn, cancelBtn, randomizeBtn;
  std::string renameMessageOk, renameMessageError_AlreadyExist;  // localisation keys
  std::string renameMessageError_AlreadyExistSuggested;          // {0}: numbers with which the name is free
  Ref<Label> errorMessage;
  Color errorColor, messageColor;

  std::vector<std::string> nameParts;  // a list whose current word isn't among them ends with an empty entry
};

}  // namespace zr
