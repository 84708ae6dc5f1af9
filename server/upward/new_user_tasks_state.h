#pragma once

#include <memory>

#include "foundation/upward.h"

namespace zr::schema {
struct TNewUserTasksState;
}

namespace zr {

// What synchronisations and developer calls tell the tasks of new players.
class NewUserTasksState {
 public:
  class Absent;
  virtual ~NewUserTasksState() = default;

  virtual void GetStateFromServer() = 0;
  virtual void SetStateFromServer(std::shared_ptr<schema::TNewUserTasksState> state) = 0;
};

class NewUserTasksState::Absent : public NewUserTasksState {
  void GetStateFromServer() override {}
  void SetStateFromServer(std::shared_ptr<schema::TNewUserTasksState>) override {}
};

}  // namespace zr
