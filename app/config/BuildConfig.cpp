#include "app/config/BuildConfig.h"

#include "platform/base/text.h"

namespace client {

std::string BuildConfig::ReplaceNextResUrl(const std::string& url) {
  const auto& hosts = cdnIpAddressList;
  for (size_t i = 0; i < hosts.size(); ++i)
    if (!hosts[i].empty() && url.find(hosts[i]) != url.npos)
      return replaceAll(url, hosts[i], hosts[(i + 1) % hosts.size()]);
  return url;
}

}  // namespace client
