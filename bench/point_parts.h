// The part that writer and reader are measured with: points in one geometrical set.
#pragma once

#include <stdexcept>
#include <string>

#include "norvlumo/norvlumo.h"

namespace norvlumo::bench {

// Writes it as a host does, in a session of its own.
inline void WritePointPart(const std::string& path, int releaseIndex, int points) {
  const auto check = [](int result) {
    if (result < 0) throw std::runtime_error("writing a part gives " + std::to_string(result));
  };
  check(CCatiaV5Session::InitializeV5Session());
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();

  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(releaseIndex);
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = 0;
  CKvWCATPart* part = nullptr;
  check(module.CreateV5CATPart(&options, part));

  constexpr int kPoint = 0;
  constexpr int kSet = 2;  // every part begins with a part body
  for (int i = 0; i < points; ++i) {
    CKvWEntity* handle = nullptr;
    check(part->CreateKvWEntity(kPoint, handle, kSet));
    check(static_cast<CKvWPoint3D*>(handle)->CreateEntity({0.5 * i, 0.25 * i, -1.0 * i}, nullptr));
    part->RemoveEntity(handle);
  }
  check(module.CloseV5CATPart(part));
  check(CCatiaV5Session::TerminateV5Session());
}

}  // namespace norvlumo::bench
