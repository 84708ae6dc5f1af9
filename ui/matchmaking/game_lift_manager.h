#pragma once

#include "foundation/startup/singletons.h"
#include "foundation/upward/network_launcher.h"
#include "server/upward/race_servers.h"
#include "services/upward/online_race_facts.h"

namespace zr {

// Stands for the service that hosts the race servers. It has their regions measured when the game starts, and answers
// the lower layers' questions about online races with NetworkGame and UNetwork.
class GameLiftManager : public SingletonDontdestroy<GameLiftManager>,
                        public NetworkLauncher,
                        public RaceServers,
                        public OnlineRaceFacts {
 public:
  static void StartServer(int port);  // the hook for a hosted race server's start

  void Shutdown() override;
  bool CreateServer(int port, bool withLocalClient) override;
  void LoadLevel(SceneName scene) override;
  void JoinServer(const std::string& ip, int port) override;
  void StartMatching() override;

  schema::Map<std::string, int32_t> Pings() const override;
  void JoinToServer(const std::string& host, int port, const std::string& playerSessionId,
                    const std::string& playerId) override;
  bool IsSearching() const override;
  void CancelMatching(std::function<void(bool isCancelled)> onDone) override;

  std::string GameSessionId() const override;
  std::string GameServerIP() const override;
  std::string ServerRegion() const override;
  int RTT() const override;

  void Init() override;
  void LateInit() override;

 private:
  void OnFirstLogin();
};

}  // namespace zr
