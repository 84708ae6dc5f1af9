#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;
class MailWrapper;
class Sprite;
class Toggle;
class UILetterContent;

// One row of the list of letters. Selecting it marks its letter as read and shows it.
class UILetterTitle : public Component {
 public:
  using Letter = std::shared_ptr<MailWrapper>;

  const Letter& GetLetter() const { return _letter; }
  void Setup(Letter letter);

  bool Selected() const;
  void SetSelected(bool selected);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnSelect(bool selected);
  void UpdateMarks();

  // --- settings ---
  Ref<Label> _title, _createdAt;
  Ref<Image> _readIcon;
  std::shared_ptr<Sprite> _letterSprite, _readLetterSprite;
  Ref<SceneObject> _attachIcon, _notification;
  Ref<Toggle> _toggle;
  Ref<UILetterContent> _uiContent;

  // --- state ---
  Letter _letter;
};

// The inbox's list of letters. It takes the mail service's letters whenever it is shown; from then on it only grows, so
// that no row moves away under the player's finger.
class UILetterList : public Component {
 public:
  using Letter = std::shared_ptr<MailWrapper>;

  // Unopened ones first, then those with something to claim, and the newest first among each.
  static bool SortLetters(const Letter& a, const Letter& b);

  void Repaint();

  void OnEnabled() override;
  void OnStarted() override { Repaint(); }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnNewLetters(const std::vector<Letter>& arrived);
  void SelectByLetter(const Letter& letter);

  // --- settings ---
  Ref<SceneObject> _listLetters;  // holds the rows
  Ref<UILetterTitle> _protoLetter;
  Ref<SceneObject> _notLetters;
  Ref<UILetterContent> _letterContent;

  // --- state ---
  std::vector<Letter> _letters;
  std::vector<Ref<UILetterTitle>> _views;  // the surplus is hidden
};

}  // namespace zr
