// The whole configuration, about 2 MB, read and written by our records and by those of the stock compiler.

#include <benchmark/benchmark.h>
#include <thrift/protocol/TCompactProtocol.h>
#include <thrift/transport/TBufferTransports.h>

#include "peer/prefabs_types.h"
#include "schema/records.h"
#include "schema/tests/sample.h"
#include "schema/types/prefabs.h"

namespace {

using apache::thrift::protocol::TCompactProtocol;
using apache::thrift::transport::TMemoryBuffer;

const std::string& Bytes() {
  static const std::string bytes = [] {
    zr::schema::Prefabs prefabs;
    zr::schema::Sample(1, 160, 3).Fill(prefabs);
    return Encode(prefabs);
  }();
  return bytes;
}

std::shared_ptr<TMemoryBuffer> Input() {
  return std::make_shared<TMemoryBuffer>(reinterpret_cast<uint8_t*>(const_cast<char*>(Bytes().data())),
                                         static_cast<uint32_t>(Bytes().size()));
}

void Read(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(zr::schema::Decode<zr::schema::Prefabs>(Bytes()));
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Bytes().size()));
}

void ReadStock(benchmark::State& state) {
  for (auto _ : state) {
    TCompactProtocol protocol(Input());
    peer::Prefabs prefabs;
    prefabs.read(&protocol);
    benchmark::DoNotOptimize(prefabs);
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Bytes().size()));
}

void Write(benchmark::State& state) {
  auto prefabs = zr::schema::Decode<zr::schema::Prefabs>(Bytes());
  for (auto _ : state) benchmark::DoNotOptimize(Encode(prefabs));
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Bytes().size()));
}

void WriteStock(benchmark::State& state) {
  TCompactProtocol reader(Input());
  peer::Prefabs prefabs;
  prefabs.read(&reader);
  for (auto _ : state) {
    auto buffer = std::make_shared<TMemoryBuffer>();
    TCompactProtocol protocol(buffer);
    prefabs.write(&protocol);
    benchmark::DoNotOptimize(buffer->getBufferAsString());
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Bytes().size()));
}

BENCHMARK(Read)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadStock)->Unit(benchmark::kMillisecond);
BENCHMARK(Write)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteStock)->Unit(benchmark::kMillisecond);

}  // namespace
