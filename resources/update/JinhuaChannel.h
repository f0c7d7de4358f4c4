// JinhuaChannel: single resources that are patched to a version of their own, between the updates of everything.
#pragma once

#include <string>
#include <vector>

#include "platform/base/ordered_map.h"
#include "resources/update/ServerFile.h"

namespace client {

class JinhuaChannel {
 public:
  // Each text is a resource's number and its version: "2_3004"; without a version the file has none in its name. A text
  // that is no such thing ends the list with an error; a resource that isn't in the table is left out.
  void ParseResNames(const std::vector<std::string>& vResIDAndVersion);
  bool NeedJinhua() const { return m_jinhuaResSize > 0; }
  int32_t GetJinHuaKb() const { return int32_t(m_jinhuaResSize / 1024); }

  void StartUpdate();
  void Update() { m_file.Update(); }
  bool IsDone() const { return m_bDone; }
  const std::string& GetError() const { return m_strError; }
  float GetDownloaded() const;  // kilobytes
  float GetSpeed() const;
  // What StartUpdate brings.
  const OrderedMap<int32_t, int32_t>& GetMapResID2Version() const { return m_mapResID2Version; }

  void Clear();

 private:
  struct Patch {
    ResInfoPtr row;
    int32_t version;
  };
  void Download();
  void OnDownLoaded(const std::string& md5);

  std::vector<Patch> m_jinhuaResList;
  OrderedMap<int32_t, int32_t> m_mapResID2Version;
  int64_t m_jinhuaResSize = 0;  // bytes of all
  int32_t m_currentSize = 0;    // whole kilobytes of those that are complete
  size_t m_jinhuaIndex = 0;
  ServerFile m_file;
  bool m_bDone = false;
  std::string m_strError;
  double m_beginTimer = 0;
};

}  // namespace client
