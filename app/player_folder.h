#pragma once

#include <memory>
#include <string>
#include <vector>

namespace zr {

struct Options;

// The folder of the player's files, which this process keeps to itself: two games in one would lock each other out of its
// account. Each game server but this machine's has accounts of its own, and so a folder named after its address in `servers`
// of the usual one. Home routers give new addresses by themselves, so an account can come along to the next one. The old folder
// stays as it was, since the new address may be mistyped or another server's.
class PlayerFolder {
 public:
  // Throws std::runtime_error, with a text for the player, when it can't be written or another game has it. It begins with what
  // he has set on this device.
  explicit PlayerFolder(const Options& options);

  const std::string& Path() const { return _path; }  // empty for a race on its own

  // Where the player has an account on other game servers, the one that he used last first, and each account once. None when he
  // has one here.
  std::vector<std::string> KnownServers() const;
  // Copies all that lies there; false when another game plays there. The copy is on trial until the game server here has let the
  // player in: before that it counts as no account, neither here nor for another address.
  bool TakeOver(const std::string& server);
  bool IsOnTrial() const;
  void Keep();       // ends the trial
  void StartAnew();  // drops a copy on trial

  std::string Server() const { return _server; }     // empty for this machine's
  static std::string AddressOf(std::string server);  // for the player

 private:
  void Clear();

  std::string _path;
  std::string _server;  // the folder's name
  std::shared_ptr<const void> _lock;
};

}  // namespace zr
