// The whole configuration, about 2 MB, read and written by our records and by those of the stock compiler in turns.
// "faster" is how many times as fast ours are, by the best run of each.

#include <benchmark/benchmark.h>
#include <thrift/protocol/TCompactProtocol.h>
#include <thrift/transport/TBufferTransports.h>

#include <chrono>

#include "peer/prefabs_types.h"
#include "schema/records.h"
#include "schema/tests/sample.h"
#include "schema/types/prefabs.h"

namespace {

using apache::thrift::protocol::TCompactProtocol;
using apache::thrift::transport::TMemoryBuffer;

// Encoded once, at the first call, and then kept, so both libraries read the very same bytes in
// each run.
const std::string& Bytes() {
  static const std::string bytes = [] {
    zr::schema::Prefabs prefabs;
    zr::schema::Sample(1, 160, 3).Fill(prefabs);
    return Encode(prefabs);
  }();
  return bytes;
}

// The memory buffer only observes the bytes by default and copies nothing. Its constructor takes a
// plain pointer, hence the const_cast; the string is static and outlives the protocol.
peer::Prefabs ReadPeer() {
  TCompactProtocol protocol(std::make_shared<TMemoryBuffer>(
      reinterpret_cast<uint8_t*>(const_cast<char*>(Bytes().data())), static_cast<uint32_t>(Bytes().size())));
  peer::Prefabs prefabs;
  prefabs.read(&protocol);
  return prefabs;
}

template <class Ours, class Stock>
void Compare(benchmark::State& state, const Ours& ours, const Stock& stock) {
  // Results are temporaries inside the action, so the time for destroying them counts on both
  // sides.
  auto seconds = [](const auto& action) {
    auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  double bestOurs = 1e9, bestStock = 1e9;
  // Each round runs ours and then stock, so both meet similar conditions. Only our time goes to
  // the benchmark as the iteration's time; the stock time shows up in the counters alone.
  for (auto _ : state) {
    double time = seconds(ours);
    state.SetIterationTime(time);
    bestOurs = std::min(bestOurs, time);
    bestStock = std::min(bestStock, seconds(stock));
  }
  state.counters["ours_ms"] = bestOurs * 1000;
  state.counters["stock_ms"] = bestStock * 1000;
  // With best runs of 4 ms and 10 ms this gives 2.5.
  state.counters["faster"] = bestStock / bestOurs;
}

void Read(benchmark::State& state) {
  Compare(
      state, [] { benchmark::DoNotOptimize(zr::schema::Decode<zr::schema::Prefabs>(Bytes())); },
      [] { benchmark::DoNotOptimize(ReadPeer()); });
}

// Both record trees are made before the timing starts, so only the writing is measured.
void Write(benchmark::State& state) {
  auto prefabs = zr::schema::Decode<zr::schema::Prefabs>(Bytes());
  auto stock = ReadPeer();
  Compare(
      state, [&] { benchmark::DoNotOptimize(Encode(prefabs)); },
      [&] {
        // A new buffer for each run, since writes append to what a buffer holds. Taking the string
        // at the end gives both sides the same kind of result.
        auto buffer = std::make_shared<TMemoryBuffer>();
        TCompactProtocol protocol(buffer);
        stock.write(&protocol);
        benchmark::DoNotOptimize(buffer->getBufferAsString());
      });
}

BENCHMARK(Read)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(Write)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
