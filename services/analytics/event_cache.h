#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "platform/core/json.h"
#include "schema/enumerations/common.h"
#include "services/upward/progress_facts.h"

namespace zr {

// Snapshots of the player's belongings from before a server call. Each Fill writes what has been obtained since its
// Save, and uses the snapshot up. Without one, cars and lootboxes log an error and write nothing; the others write a
// neutral value.
class EventCache {
 public:
  void SaveCarModels();
  void FillCarsObtained(Json& event);
  // The model name of the first car that is new, or an empty text. This keeps the snapshot.
  std::string ObtainedCarModel() const;

  void SaveLootboxs();
  void FillLootboxsObtained(Json& event);
  void SaveLootboxSlots();
  void FillLootboxSlotObtained(Json& event);

  void SaveTickets();
  void FillTicketsObtained(Json& event);
  void SaveMaterials();
  void FillMaterialsObtained(Json& event);
  void SaveCarElements();
  void FillCarElementObtained(Json& event);
  void SaveCoilerBonusCategories();
  void FillCoilerBonusCategoriesObtained(Json& event);
  void SaveStartTime();
  void FillTimeSpent(Json& event);

 private:
  std::optional<std::vector<schema::CarBaseId>> _cars;
  std::optional<NamedCounts> _lootboxs, _bonusCategories;
  std::vector<std::string> _lootboxState;  // the types in the timed slots and of the instant boxes
  NamedCounts _materials, _carElements;
  std::optional<int> _tickets;
  std::optional<DateTime> _startTime;
};

std::string MaterialsToJson(const NamedCounts& materials);
void FillMaterialsOwned(Json& event);

}  // namespace zr
