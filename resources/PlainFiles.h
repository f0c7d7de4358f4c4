// PlainFiles: resources from files that lie on the disk: the downloaded copy when there is one, else the path of the
// installation. For tools and tests, and as long as there are no downloads.
#pragma once

#include <deque>

#include "resources/ResourceSource.h"

namespace client {

class PlainFiles final : public ResourceSource {
 public:
  // Takes that many requests at a time and reads them at the end of the frame.
  explicit PlainFiles(size_t atATime = 8) : m_atATime(atATime) {}

  bool HelpMe(const std::shared_ptr<Resource>& res) override;
  void Update() override;

 private:
  const size_t m_atATime;
  std::deque<std::shared_ptr<Resource>> m_requests;
};

}  // namespace client
