/*
 * Runs the game server from the command line until a signal ends it. The main thread blocks the
 * ending signals, reads the options, prepares the data folder and creates the GameServer, with
 * --stand-by trying again while the port is taken. Then it waits for a signal and gives running
 * races time to end. Exceptions on the way, wrong options included, reach main's handler, which
 * prints them and returns 1.
 */
#include <arpa/inet.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>

#include "gameserver/core/game_server.h"
#include "platform/core/format.h"
#include "platform/network/web_server.h"

namespace {

constexpr std::string_view help = R"(The game server for one machine.
  --port NUMBER      to listen on, 8080 when not given
  --listen ADDRESS   of a network interface of this machine, or 0.0.0.0 for all of them, which the host's own game needs
                     to meet the others; when not given, only this machine can connect
  --certificate FILE with which games connect to a wss:// address of this port, in the PEM format; ws:// still works
  --key FILE         of the certificate, in the same format
  --data FOLDER      for the players' accounts. While a file "maintenance" lies there, the server refuses every call:
                     nobody gets in, and games leave the garage for the start screen, which says why. An offline race
                     that ends meanwhile counts afterwards. A number in the file, the minutes that it is to take, only
                     goes into the games' logs
  --content FOLDER   with the game's configuration, "content" when not given
  --stand-by         waits while another one listens on the port, and takes over when it ends
  --days-ahead DAYS  moves the server's clock
  --clock FILE       stops the server's clock at the Unix time in the file, in milliseconds, which tests then move
  --without-events   leaves the limited-time events out of the schedule, so that nothing depends on the date
  --seed NUMBER      makes the draws of boxes, tasks and deals repeatable
  --developer        answers the cheat and test calls

Online races. Each is a process of its own on this machine. They use IPv4 only: whoever comes by an IPv6 address races
offline unless --race-host is given, and so do all if the server listens on an IPv6 address other than ::, which stands for
all interfaces.
  --race-servers NUMBER  that may run at one time; further races are offline, and all are when it is not given
  --race-port NUMBER     the first of their UDP ports, as many as there are race servers; any free ones when not given
  --race-host ADDRESS    under which players from outside find the races, if not under that of the game server
  --race-program FILE    the game, when it doesn't lie beside this program
  --search-time SECONDS  for which a race waits for more players, at most 10, and 5 when not given
)";

std::string DataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  if (data && *data) return std::string(data) + "/zoomrails/gameserver";
  return home ? std::string(home) + "/.local/share/zoomrails/gameserver" : "data/gameserver";
}

// While the file is being rewritten or is missing, the clock stays where it was.
std::function<zr::DateTime()> ClockInFile(std::string file) {
  // The file is opened anew at each call, so a change shows at the next look at the clock. The
  // last time read is kept in the function object itself; until a first read succeeds, it is a
  // default DateTime.
  return [file, now = zr::DateTime()]() mutable {
    if (int64_t milliseconds = 0; std::ifstream(file) >> milliseconds)
      now = zr::FromUnixTimeStampMilliseconds(milliseconds);
    return now;
  };
}

struct Options : zr::GameServer::Settings {
  bool standBy = false;
};

Options ReadOptions(int count, char** arguments) {
  constexpr int mostDaysAhead = 3650;  // timestamps end in 2038
  Options options;
  constexpr int mostRaceServers = 1000;
  // Games give up after the 15 seconds of content/prefabs/start.json, in which the race server has to start too.
  constexpr int longestSearch = 10;
  options.dataFolder = DataFolder();
  // The link leads to the running program, so the game is sought beside it and not in the working
  // directory. Set before the loop, so that --race-program can replace it.
  options.raceHosting.program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("game");
  for (int i = 1; i < count; i++) {
    std::string_view name = arguments[i];
    // Moves `i` on to the value, which the loop then skips: for "--port 9000" in places 1 and 2,
    // the next name is read from place 3. An empty value counts as missing.
    auto text = [&]() -> std::string {
      if (++i == count || !*arguments[i]) throw std::invalid_argument(zr::Format("{0} needs a value", name));
      return arguments[i];
    };
    // Text that isn't a number becomes -1 and fails the same test as one out of range: "--port
    // 70000" reports a number from 0 to 65535.
    auto number = [&](int64_t highest) {
      int64_t value = zr::ParseInteger(text()).value_or(-1);
      if (value < 0 || value > highest)
        throw std::invalid_argument(zr::Format("{0} takes a number from 0 to {1}", name, highest));
      return value;
    };
    if (name == "--port") {
      options.port = uint16_t(number(UINT16_MAX));
    } else if (name == "--listen") {
      options.raceHosting.listenAddress = options.address = text();
      in6_addr parsed;
      if (inet_pton(AF_INET6, options.address.c_str(), &parsed) == 1)
        options.raceHosting.listenAddress = IN6_IS_ADDR_UNSPECIFIED(&parsed) ? "0.0.0.0" : "";
      else if (inet_pton(AF_INET, options.address.c_str(), &parsed) != 1)
        throw std::invalid_argument(zr::Format(
            "--listen takes the IP address of a network interface of this machine, or 0.0.0.0 for all, not {0}",
            options.address));
    } else if (name == "--certificate") {
      options.certificateFile = text();
    } else if (name == "--key") {
      options.keyFile = text();
    } else if (name == "--data") {
      options.dataFolder = text();
    } else if (name == "--content") {
      options.contentFolder = text();
    } else if (name == "--stand-by") {
      options.standBy = true;
    } else if (name == "--days-ahead") {
      options.clock = [ahead = std::chrono::days(number(mostDaysAhead))] {
        return std::chrono::time_point_cast<zr::TimeSpan>(std::chrono::system_clock::now()) + ahead;
      };
    } else if (name == "--clock") {
      options.clock = ClockInFile(text());
    } else if (name == "--without-events") {
      options.hasLimitedTimeEvents = false;
    } else if (name == "--seed") {
      options.seed = uint64_t(number(INT64_MAX));
    } else if (name == "--race-servers") {
      options.raceHosting.mostRaceServers = int(number(mostRaceServers));
    } else if (name == "--race-port") {
      // Leaves room above the first port for the largest number of servers: 1000 of them from
      // 64535 on end at 64534 + 1000 = 65534.
      options.raceHosting.firstPort = int(number(UINT16_MAX - mostRaceServers));
    } else if (name == "--race-host") {
      options.raceHosting.publicAddress = text();
    } else if (name == "--race-program") {
      options.raceHosting.program = text();
    } else if (name == "--search-time") {
      options.raceHosting.searchTime = std::chrono::seconds(number(longestSearch));
    } else if (name == "--developer") {
      options.developer = true;
    } else if (name == "--help") {
      std::fputs(help.data(), stdout);
      std::exit(0);
    } else {
      throw std::invalid_argument(std::string(help));
    }
  }
  // Done after the loop, so that the order of --listen and --race-servers doesn't matter.
  if (options.raceHosting.listenAddress.empty()) options.raceHosting.mostRaceServers = 0;
  if (options.certificateFile.empty() != options.keyFile.empty())
    throw std::invalid_argument("A certificate needs its key, and a key its certificate");
  return options;
}

std::string AdviceForTakenPort(uint16_t port) {
  std::string advice;
  if (port == zr::GameServer::Settings().port)
    advice = " If the game is open on this machine, close it first: it has a game server of its own.";
  return advice + " If another program has the port, end that one, or choose another port with --port.";
}

// Whether friends come to this server while the host's own game, which looks only at the usual address, starts another one.
bool IsMissedByHost(const Options& options) {
  const zr::GameServer::Settings usual;
  const bool hasAllInterfaces = options.address == "0.0.0.0" || options.address == "::";
  return options.address != usual.address && !(hasAllInterfaces && options.port == usual.port);
}

// Each player takes one file descriptor.
void AllowManyConnections() {
  // A process may raise its soft limit up to the hard one without privileges. If that fails, the
  // server still starts, with the old limit.
  rlimit limit{};
  if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    // Before any other thread starts, so that all leave these signals to this one.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    struct sigaction hangUp {};
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler != SIG_IGN) sigaddset(&signals, SIGHUP);  // nohup asks to ignore it
    // Blocked signals stay pending until sigwait or sigtimedwait takes them, so one that comes
    // during the start isn't lost and doesn't kill the process halfway.
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    std::signal(SIGPIPE, SIG_IGN);  // Ctrl+C may end the program that reads this one's output

    Options options = ReadOptions(count, arguments);
    AllowManyConnections();
    // True only if the folder was created just now; one that existed keeps its permissions.
    if (std::filesystem::create_directories(options.dataFolder))
      std::filesystem::permissions(options.dataFolder, std::filesystem::perms::owner_all);
    umask(S_IRWXG | S_IRWXO);  // the accounts stay private also in a folder that others can read

    const timespec second{1, 0};
    // Repeats only while the port is taken. The pass that gets a server stays in the body until
    // the end; then the condition stops the loop and the pointer destroys the server.
    for (std::unique_ptr<zr::GameServer> server; !server;) {
      try {
        server = std::make_unique<zr::GameServer>(options);
      } catch (const zr::PortTaken& taken) {
        if (!options.standBy)
          throw std::runtime_error(taken.what() + ("." + AdviceForTakenPort(options.port)));
        // Serves as the pause between two tries and as the way to stop waiting: a signal gives its
        // positive number, and a second without one gives -1.
        if (sigtimedwait(&signals, nullptr, &second) > 0) return 0;
        continue;
      }
      std::printf("Listening on port %d\n", server->Port());
      if (IsMissedByHost(options))
        std::puts(
            "A game that ./play starts on this machine won't meet the others here: it looks for a game server at "
            "127.0.0.1:8080. Leave out --port and use --listen 0.0.0.0 to play with them.");
      // Output to a pipe or a file is buffered, so its reader would otherwise not see these lines
      // while the server runs.
      std::fflush(stdout);
      // The first signal begins the end. From then on EndRaces is asked about once a second until
      // it returns true, and a further SIGINT or SIGTERM breaks off the wait.
      int signal = 0;
      sigwait(&signals, &signal);
      // It stays blocked but is no longer waited for, so repeated ones don't count as the second
      // signal that cuts races short.
      sigdelset(&signals, SIGHUP);  // a terminal that closes sends several
      // Others on this machine may be in a race.
      if (!server->EndRaces())
        std::puts("Ends after the running races, or at once with a second signal"), std::fflush(stdout);
      while (!server->EndRaces() && sigtimedwait(&signals, nullptr, &second) < 0) continue;
    }
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
