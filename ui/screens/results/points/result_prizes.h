#pragma once

#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "foundation/localization/label_localizator.h"
#include "platform/animation/animator.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/scroll_view.h"
#include "platform/scene/object.h"
#include "ui/widgets/reward_data/prize.h"

namespace zr {

using Prizes = std::vector<std::shared_ptr<IPrize>>;

// A box that presents prizes of one kind.
class IResultPrize : public Component {
 public:
  virtual std::type_index PrizeType() const = 0;
  virtual Routine Setup(std::shared_ptr<IPrize> prize) = 0;  // ends when the box has played
};

template <class T>
class ResultPrize : public IResultPrize {
 public:
  static constexpr float pause = 2, shortPause = 1;  // seconds

  std::type_index PrizeType() const override { return typeid(T); }
  void StartFx() {
    if (_animator) _animator->SetTrigger("fx");
  }
  static void Describe(FieldTable& table) { table.Field("animator", &ResultPrize::_animator, "none"); }

 private:
  Ref<Animator> _animator;
};

class ResultPrizeGears : public ResultPrize<PrizeGears> {
 public:
  Routine Setup(std::shared_ptr<IPrize> prize) override;
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _coinsCountLabel;
};

class ResultPrizeLootBox : public ResultPrize<PrizeLootBox> {
 public:
  Routine Setup(std::shared_ptr<IPrize> prize) override;
};

// A strip that presents prizes one after the other and collects each once its box has played. What is left when the
// strip is destroyed is collected then, so that leaving early loses nothing.
class ResultPrizeList : public Component {
 public:
  void SetupPrizes(Prizes prizes);
  void ShowPrizeAnim();                                         // of those that aren't collected yet
  Ref<IResultPrize> GetNewPrizeBox(std::type_index prizeType);  // none for a kind without a box
  Routine SelectItem(Ref<IResultPrize> item);

  void OnCreated() override;
  void OnEnabled() override { ShowPrizeAnim(); }
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  Routine Present(Prizes prizes);

  // --- settings ---
  Ref<AnchoredRect> _content;  // its active children are the templates of the boxes
  Ref<ScrollView> _scroll;

  // --- state ---
  std::map<std::type_index, Ref<IResultPrize>> _prizesPrototypeBoxes;
  Prizes _prizesList;
  Routine _presentation;
};

void CollectRemainingPrizes(const Prizes& prizes);

}  // namespace zr
