// CutSceneStore: the cuts that are loaded or on their way, for a play or ahead of one.
#pragma once

#include <map>
#include <vector>

#include "cutscenes/CutSceneContext.h"
#include "resources/Resource.h"

namespace client {

class CutScenes;

class CutSceneStore {
 public:
  // 0, with an error, for a name that the table lacks.
  static int32_t IdOf(const std::string& cutName);

  struct Found {
    std::shared_ptr<CutScenes> cut;  // none while its file loads
    bool lost = false;               // it can't be played
  };
  // Asks for its file when nobody has. The context, if there is one, is told how what it shows is loaded.
  Found Get(int32_t id, int32_t weight = 2, const CutSceneContextPtr& context = nullptr);
  // One that has failed before is tried again.
  void DropLost(int32_t id);
  // It is released once nobody else holds it; whoever waits for it isn't called.
  void Drop(int32_t id);
  void Clear();
  size_t size() const { return m_entries.size(); }

  // The callback may be none. It is called when all that the cut shows is there, perhaps within the call; never when
  // something of it fails. A list is reported once, with an empty name.
  void Preload(const std::string& cutName, int32_t callbackID, const OnCutSceneResLoaded& onResLoaded,
               bool ofList = false);
  void PreloadList(const std::vector<std::string>& cutNames, int32_t callbackID,
                   const OnCutSceneResLoaded& onAllLoaded);
  // Takes one preload of that name back and answers its cut; 0 when there was none.
  int32_t TakePreload(const std::string& cutName);

 private:
  struct Entry {
    ResourcePtr file;  // until it is a cut
    CutSceneContextPtr context;
    std::shared_ptr<CutScenes> cut;
    std::multimap<bool, Delegate<void()>> waiting;  // true: for a list, which is told last
    bool isLost() const;
  };
  void OnRequestCutRes(const ResourcePtr& res);
  void tellWaiting(int32_t id);

  std::map<int32_t, Entry> m_entries;  // by resource
  std::map<std::string, int32_t> mPreloadCutNames;
};

}  // namespace client
