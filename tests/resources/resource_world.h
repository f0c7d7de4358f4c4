// A small installation on the disk and the managers that load from it.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "core/config/GlobalConfig.h"
#include "core/frame/SingletonManager.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "resources/DependResources.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"
#include "resources/ResourceSource.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/ResinfoWriter.h"
#include "resources/tables/ResourceRelationshipCsv.h"

namespace client {

// A text file; "damaged" can't be parsed. The types differ in where they are.
class TextResource : public Resource {
 public:
  // AtOnce answers no to both IsSupport questions, Worker is parsed through LoadCustomByParallel
  // and Slices through repeated calls of _LoadByCustomByTimeOut.
  enum Where { AtOnce, Worker, Slices };
  TextResource(const ResInfoPtr& row, Where where) : Resource(row), where(where) {}
  std::string text;
  std::string needs;  // the texts that were there when it was parsed

  bool IsLoadBytes() const override { return true; }
  bool IsLoadAssetBundle() const override { return false; }
  bool IsLoaded() const override { return !text.empty(); }
  bool IsSupportParallel() const override { return where == Worker; }
  bool IsSupportTimeOutLoad() const override { return where == Slices; }
  void LoadCustomByParallel() override { _LoadByCustom(); }

 protected:
  bool _LoadByCustom() override {
    const std::string all(GetStream() ? GetStream()->GetBuffer().text() : "");
    if (all == "damaged") throw BadData("it says so");
    text = all;
    // needs records the order and state of the needs: "a - " is a loaded "a" and then one not
    // loaded. A loaded need has to be a TextResource, as the cast does not check.
    for (const ResourcePtr& need : DependResource().m_listNeedResource)
      needs += need->IsLoaded() ? static_cast<TextResource&>(*need).text + " " : "- ";
    return !text.empty();
  }
  // The first two calls do nothing, the third parses and answers true even if the text came out
  // empty. steps is not set back, so a further load parses at its first call.
  bool _LoadByCustomByTimeOut(float, float) override { return ++steps < 3 ? false : (_LoadByCustom(), true); }
  void _DestoryRes() override { text.clear(); }
  Value InstantiateGameObject(int32_t layer) override {
    Resource::InstantiateGameObject(layer);
    return text;
  }
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  const Where where;
  int steps = 0;
};

class TextManager : public ResourceManager {
 public:
  TextManager(eResType type, TextResource::Where where) : ResourceManager(type, "text"), where(where) {
    m_bCanAutoUnload = true;
  }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& row) override { return std::make_shared<TextResource>(row, where); }
  const TextResource::Where where;
};

// The usual way through: add() collects rows and writes their files, loadTable() puts the rows
// into the table file and loads it, load() asks for a resource, and framesUntil() runs frames
// until it is there.
class ResourceWorld : public testing::Test {
 protected:
  // The constructor gives these three types a TextManager each, so their files hold plain text
  // here rather than what the type says.
  static constexpr eResType atOnce = eResType::eMaterial, worker = eResType::eMesh, slices = eResType::eModel;

  // The process id keeps test programs that run side by side out of each other's folder.
  ResourceWorld() : folder(temporaryFolder() + "/resource_world" + std::to_string(getpid())) {
    emptyFolder(folder);
    ResInfo::s_readonlyPath = folder + "/installed/";
    ResInfo::s_writablePath = folder + "/downloads/";
    GlobalConfig::setUseDevelop(false);
    GlobalConfig::s_bOpenFastCsvRead = true;
    GlobalConfig::s_IsMiniClient = GlobalConfig::s_bHasExtraPack = GlobalConfig::s_bExtraPackDownloaded = false;
    logged().add([this](const std::string& text, const std::string&, LogKind kind) {
      if (kind == LogKind::Error || kind == LogKind::Exception) errors.push_back(text);
    });
    table.ReCreateCSVTitle();
    needs.ReCreateCSVTitle();
    for (Singleton* one : std::initializer_list<Singleton*>{&tables, &pool, &resources}) managers.RegSingleton(one);
    managers.InitSingleton();
    for (const auto& [type, where] : {std::pair(atOnce, TextResource::AtOnce), std::pair(worker, TextResource::Worker),
                                      std::pair(slices, TextResource::Slices)}) {
      resources.UnRegManager(type);
      resources.RegManager(type, std::make_unique<TextManager>(type, where));
    }
  }
  ~ResourceWorld() override {
    managers.UnInitSingleton();
    ResourceSource::SetInst(nullptr);
    // The listener added in the constructor captures this, so it has to go before errors does.
    logged().clear();
    GlobalConfig::setUseDevelop(true);
    GlobalConfig::s_bOpenFastCsvRead = false;
    deleteFolder(folder);
    // The test's own pointers are gone by now and the managers are shut down, so a count above 0
    // means that something still holds a resource.
    EXPECT_EQ(Resource::s_uTotalNums, 0);
    EXPECT_EQ(Resource::s_uTotalSize, 0);
  }

  // Before the table is loaded: a resource with its file, unless it has no text, and what it needs.
  ResInfoPtr add(int32_t id, eResType type, const std::string& text, const std::string& needIds = "") {
    // The size is that of the text, not of the compressed file: "text" gives 4.
    const auto row = std::make_shared<ResInfo>("res" + std::to_string(id), "text/", 1, type, int32_t(text.size()), id);
    table.AddRes(row);
    if (!text.empty())
      replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), UtilCompress::CompressInZlib(text));
    if (needIds.empty()) return row;
    const auto relations = std::make_shared<RESOURCERELATIONSHIP>();
    relations->m_perfResId = id;
    // All ids go into column 0 whatever their kind; several are joined with underscores, as in
    // "2001_2002".
    relations->SetIdColData(0, needIds);
    needs.AddRelationship(relations);
    return row;
  }
  void writeTable(const std::vector<std::pair<std::string, Bytes>>& others = {}) {
    ResInfo row("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1);
    replaceFile(ResInfo::s_readonlyPath + row.GetChangedShortPath(),
                WriteResinfoFile({{"resinfo", &table}, {"resourcereleaseship", &needs}}, others));
  }
  void loadTable() {
    writeTable();
    LoadProcess process;
    process.QuestResFileDown("table");
    // GetPercent is called each round and its value dropped; m_bDone decides. A failed ASSERT_TRUE
    // leaves just this function, and the test goes on.
    ASSERT_TRUE(framesUntil([&] { return process.GetPercent(), process.m_bDone; }));
  }
  ResourcePtr load(int32_t id, const OnResourceLoaded& loaded = {}, int32_t weight = 2) {
    return resources.LoadResourceByID(id, loaded, weight);
  }

  template <class F>
  bool framesUntil(F done) {
    // Up to 3000 rounds, each passing 0.001 seconds to resources, so this moves their timers by 3
    // seconds at most. The first 21 rounds do not sleep; the later ones give worker threads about
    // a millisecond each. done is asked again at the end, so it must bear a further call after it
    // was true.
    for (int i = 0; i < 3000 && !done(); ++i) {
      runMainQueue();
      managers.OnFrame();
      pass(0.001f);  // the clock stands still here
      if (i > 20) sleepFor(0.001);
    }
    return done();
  }
  void frames(int n) {
    while (n-- > 0) managers.OnFrame();
  }
  // Moves the timers of resources without waiting, so pass(60) is a minute at once.
  void pass(float seconds) { resources.SingletonUpdate(0, seconds); }
  int errorsWith(const std::string& text) const {
    return int(std::count_if(errors.begin(), errors.end(), [&](auto& line) { return line.find(text) != line.npos; }));
  }

  const std::string folder;
  std::vector<std::string> errors;
  AllResinfo_Csv table;
  ResourceRelationshipCsv needs;
  SingletonManager managers;
  CsvWrapperManager tables;
  ThreadPoolSingleton pool;
  ResourceSingleton resources;
};

}  // namespace client
