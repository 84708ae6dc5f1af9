/*
 * Copies parts of the drawn screen into textures and takes settings files over a local socket. A
 * delayed screenshot waits in a coroutine for the end of the frame and then goes through the
 * immediate one. For settings, a second thread accepts one connection after another and leaves the
 * newest file in a slot guarded by a mutex. OnFrame empties that slot, builds the asset and
 * notifies the listeners, so none of this happens on the socket thread. OnDestroyed has to stop
 * and join the thread before the shared state goes away.
 */
#include "foundation/dev/dev_tools.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "foundation/time/coroutine_starter.h"
#include "platform/content/field_io.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/device.h"

namespace zr {

namespace {

// The owner is kept as a LifeId because the coroutine resumes later, when a pointer to it might no
// longer be valid.
Routine CaptureAtEndOfFrame(Rect area, LifeId owner, std::function<void(std::shared_ptr<Texture>)> onTaken) {
  co_await EndOfFrame();
  if (IsAlive(owner)) onTaken(Screenshot::TakeScreenshotImmediate(area));
}

}  // namespace

std::shared_ptr<Texture> Screenshot::TakeScreenshotImmediate(const Rect& area) {
  std::shared_ptr<Texture> screen = Device::ReadScreen();
  if (!screen) return nullptr;
  const int width = ToInt(std::ceil(area.width)), height = ToInt(std::ceil(area.height));
  auto picture = std::make_shared<Texture>(width, height);
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      const int fromX = ToInt(area.x) + x, fromY = ToInt(area.y) + y;
      // Pixels outside the screen are skipped, yet the picture keeps the requested size. On a
      // screen 800 wide, an area with x 790 and width 20 fills columns 0 to 9 and leaves 10 to 19
      // as the new texture had them.
      if (fromX >= 0 && fromY >= 0 && fromX < screen->Width() && fromY < screen->Height())
        picture->pixels[static_cast<size_t>(y * width + x)] =
            screen->pixels[static_cast<size_t>(fromY * screen->Width() + fromX)];
    }
  picture->Changed();
  return picture;
}

void Screenshot::TakeScreenshot(const Rect& area, const Living* owner,
                                std::function<void(std::shared_ptr<Texture>)> onTaken) {
  CoroutineStarter::StartCoroutine(CaptureAtEndOfFrame(area, LifeOf(owner), std::move(onTaken)));
}

// --- settings from outside ---

Notification<Asset&> AssetReceiver::onAssetReceived;

// What the component shares with its thread, which ends in OnDestroyed.
struct AssetReceiver::Listener {
  std::atomic<bool> stop = false;
  std::mutex lock;
  std::optional<std::string> file;  // the latest that was received
  std::thread thread;

  void Run(int port) {
    const int server = socket(AF_INET, SOCK_STREAM, 0), on = 1;
    // Lets a restarted game bind the port again while old connections still linger in the system.
    setsockopt(server, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (bind(server, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 ||
        ::listen(server, 1) != 0) {
      LogError("SocketException {0}", std::strerror(errno));
    } else {
      LogInfo("Server is listening");
      while (!stop)
        if (WaitFor(server)) Receive(accept(server, nullptr, nullptr));
    }
    close(server);
  }

  // True when there is something to read; looks up now and then whether to stop.
  bool WaitFor(int socket) const {
    pollfd ready{socket, POLLIN, 0};
    // The limit of 100 ms lets the loops look at the stop flag regularly, which keeps the join in
    // OnDestroyed short.
    return poll(&ready, 1, 100) > 0;
  }

  void Receive(int client) {
    if (client < 0) return;  // gave up before it was let in
    std::string received;
    char buffer[65536];
    // The sender marks the end of the file by closing, which makes read return 0. The last read
    // can carry the size past the limit, so it is tested again below.
    while (!stop && received.size() <= largestFile) {
      if (!WaitFor(client)) continue;
      const ssize_t count = read(client, buffer, sizeof buffer);
      if (count < 0) LogError("SocketException {0}", std::strerror(errno));
      if (count <= 0) break;
      received.append(buffer, static_cast<size_t>(count));
    }
    close(client);
    if (received.size() > largestFile) return;
    std::lock_guard guard(lock);
    // Replaces a file that OnFrame has not fetched yet.
    file = std::move(received);
  }
};

AssetReceiver::AssetReceiver() = default;
AssetReceiver::~AssetReceiver() = default;

void AssetReceiver::OnCreated() {
  if (!listen) return;
  Object().SurviveSceneLoads();
  _listener = std::make_shared<Listener>();
  // The thread gets a bare pointer and a copy of the port, so changing the port later has no
  // effect on it.
  _listener->thread = std::thread(&Listener::Run, _listener.get(), port);
}

void AssetReceiver::OnDestroyed() {
  if (!_listener) return;
  // Must come before the join, which would otherwise wait for a loop that does not end.
  _listener->stop = true;
  _listener->thread.join();
}

void AssetReceiver::OnFrame() {
  if (!_listener) return;
  std::optional<std::string> file;
  {
    // Only the swap is done under the lock, so parsing does not hold up the socket thread.
    std::lock_guard guard(_listener->lock);
    std::swap(file, _listener->file);
  }
  if (!file) return;
  try {
    const Json json = Json::Parse(*file);
    const TypeInfo* type = json.Members().size() == 1 ? FindType(json.Members()[0].first) : nullptr;
    // Owned at once, so an object that turns out not to be an Asset is freed when the exception
    // leaves this block.
    std::shared_ptr<Living> made(type && type->living && type->create ? static_cast<Living*>(type->create())
                                                                      : nullptr);
    auto asset = std::dynamic_pointer_cast<Asset>(made);
    if (!asset) throw std::runtime_error("it names no type of settings");
    FieldReader("received settings").Read(*type, json.Members()[0].second, asset.get());
    onAssetReceived.SafetyInvoke(*asset);
  } catch (const std::exception& error) {
    LogError("Damaged settings received: {0}", error.what());
  }
}

void AssetReceiver::Describe(FieldTable& table) {
  table.Field("listen", &AssetReceiver::listen).Field("port", &AssetReceiver::port);
}
template struct Registered<AssetReceiver>;

}  // namespace zr
