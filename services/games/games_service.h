#pragma once

#include <string>
#include <vector>

#include "foundation/time/late_callback.h"

namespace zr {

// The achievements of the platform's games service. Reached as Outside<GamesService>::Get().
class GamesService {
 public:
  class Local;
  struct Achievement {
    std::string id;
    double percentCompleted = 0;  // 0 to 100
  };
  virtual ~GamesService() = default;

  virtual bool IsSignedIn() const = 0;
  virtual void LoadAchievements(LateCallback<const std::vector<Achievement>&> onLoaded) = 0;
  virtual void ReportProgress(const std::string& id, double percent,
                              LateCallback<bool /*success*/> onDone) = 0;
};

// Keeps the achievements in a file of the data folder, one id and its percentage a line. The player counts as signed in
// while that file exists.
class GamesService::Local : public GamesService {
 public:
  static constexpr std::string_view fileName = "platform_achievements.txt";

  bool IsSignedIn() const override;
  void LoadAchievements(LateCallback<const std::vector<Achievement>&> onLoaded) override;
  void ReportProgress(const std::string& id, double percent, LateCallback<bool> onDone) override;

 private:
  static std::vector<Achievement> Read();
};

}  // namespace zr
