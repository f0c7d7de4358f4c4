// URLLoaderHttp: downloads one file after the other from servers that offer the same, straight into a local file. A
// partial file is continued; a server that fails is left for the next one, again and again, until the file is complete,
// a stop is requested, the requester's patience ends or he drops it, the disk is full, or all servers say that they
// don't have it or send more than it may have. The next file is asked first from the server that sent the last one
// (DataConfig::s_nCurUseHttpUrl).
//
// It serves the dynamic resources with addresses (ResourceSingleton::DownHttpDyResource). Their m_strMD5 tells whether
// the file is complete.
#pragma once

#include <memory>

#include "resources/Resource.h"

namespace client {

class URLLoaderHttp {
 public:
  ~URLLoaderHttp();

  bool IsFree() const { return !m_dyRes; }
  void Load(const ResourcePtr& res);
  // Each frame. The resource in the frame after it is over, well or not.
  ResourcePtr Update();

 private:
  struct Job;
  ResourcePtr m_dyRes;
  std::shared_ptr<Job> m_job;
};

}  // namespace client
