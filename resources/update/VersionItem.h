// VersionItem: a line of a version list: the way from one version of the resources to another one, in packets.
//
//   1 2 4711 2 0CC175B9C0F1B6A831C399E269772661 4000 92EB5FFEE6AE2FEC3AD71C777531578F 711
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"

namespace client {

struct VersionItem {
  struct Packet {
    std::string md5;
    int32_t kb;
  };
  int32_t src_v = -1, dest_v = 0;
  int32_t size_kb = 0;  // of all packets
  std::vector<Packet> packets;

  // None, with a warning, when the line isn't complete, or has fields left over and may not.
  static std::optional<VersionItem> Parse(std::string_view line, bool mayHaveMore = false);
  // The best way from an installed version: the one that leads furthest, or, when there is none from just there, the
  // one from the lowest version. None in an empty list.
  static std::optional<VersionItem> Choose(std::string_view list, int32_t installed);
};

}  // namespace client
