// The part that writer and reader are measured with: points in one geometrical set.
#pragma once

#include <benchmark/benchmark.h>

#include <stdexcept>
#include <string>

#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"

namespace norvlumo::bench {

// Of a call that writes a part.
inline int Check(int result) {
  if (result < 0) throw std::runtime_error("writing a part gives " + std::to_string(result));
  return result;
}

// The first and the last release, one for each form of the spec streams.
inline void ByPointsAndRelease(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgNames({"points", "release"})
      ->ArgsProduct({{1'000, 10'000, 100'000}, {10, 32}})
      ->Unit(benchmark::kMillisecond);
}

// Writes it as a host does, in a session of its own.
inline void WritePointPart(const std::string& path, Release release, int points) {
  Check(CCatiaV5Session::InitializeV5Session());
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();

  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(IndexOf(release));
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = 0;
  CKvWCATPart* part = nullptr;
  Check(module.CreateV5CATPart(&options, part));

  constexpr int kPoint = 0;
  constexpr int kSet = 2;  // every part begins with a part body
  for (int i = 0; i < points; ++i) {
    CKvWEntity* handle = nullptr;
    Check(part->CreateKvWEntity(kPoint, handle, kSet));
    Check(static_cast<CKvWPoint3D*>(handle)->CreateEntity({0.5 * i, 0.25 * i, -1.0 * i}, nullptr));
    part->RemoveEntity(handle);
  }
  Check(module.CloseV5CATPart(part));
  Check(CCatiaV5Session::TerminateV5Session());
}

}  // namespace norvlumo::bench
