// An installation with its content server, and the managers that download from it.
#pragma once

#include "demo/pack/UpdateFiles.h"
#include "platform/base/crypto.h"
#include "resources/download/DownLoadHelperManager.h"
#include "resources/download/PackageManager.h"
#include "resources/update/VersionManager.h"
#include "tests/local_server.h"
#include "tests/resources/resource_world.h"

namespace client {

// The server is declared before the managers, so its port is known when the constructor body runs,
// and it is destroyed after them.
class UpdateWorld : public ResourceWorld {
 protected:
  // These settings are static and outlive a test, so each is set anew here. That has to happen
  // before begin(), whose managers start up in InitSingleton().
  UpdateWorld() {
    GlobalConfigIP::s_vIPAddress = {"127.0.0.1"};
    GlobalConfigIP::s_vIPPort = {std::to_string(server.port())};
    Resource::s_FilePath = "http://127.0.0.1:" + std::to_string(server.port());
    GlobalConfig::s_nResVersion = GlobalConfig::s_nResVersionB = 1;
    GlobalConfig::s_bHasExtraPack = GlobalConfig::s_bExtraPackDownloaded = false;
    GlobalConfig::s_bNeedDiffExtraPackDownloaded = false;
    GlobalConfig::s_mapResID2Version.reset();
    PackageManager::LocalFileError = false;
    begin();
  }
  ~UpdateWorld() override { end(); }

  // The download managers, as they are when the game starts and ends.
  void begin() {
    downloads = std::make_unique<DownLoadHelperManager>();
    packages = std::make_unique<PackageManager>();
    versions = std::make_unique<VersionManager>();
    for (Singleton* one : std::initializer_list<Singleton*>{downloads.get(), packages.get(), versions.get()}) {
      managers.RegSingleton(one);
      one->InitSingleton();
    }
  }
  // Does nothing when the managers are already gone, so a test may end them itself, call begin()
  // again for a second start, and still leave the rest to the destructor. They are unregistered
  // first, while the pointers that were registered still point to living objects.
  void end() {
    if (!downloads) return;
    for (Singleton* one : std::initializer_list<Singleton*>{downloads.get(), packages.get(), versions.get()})
      managers.UnRegSingleton(one);
    downloads = nullptr;
    packages = nullptr;
    versions = nullptr;
  }

  // Drives the main queue and the frames by hand until `done` holds or the real time is up.
  // Downloads come in over a socket, so the limit is in seconds and not in frames.
  template <class F>
  bool soon(F done, double seconds = 20) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!done() && std::chrono::steady_clock::now() < end) {
      runMainQueue();
      managers.OnFrame();
      sleepFor(0.001);
    }
    // Asked once more, so a condition that came true in the last frame before the limit still
    // counts.
    return done();
  }

  // The text of a resource; "-" when it can't be had.
  std::string textOf(int32_t id) {
    const ResourcePtr res = load(id);
    if (!res) return "-";
    EXPECT_TRUE(soon([&] { return res->IsLoadEnd(); })) << id;
    // The cast is unchecked: the id must belong to a text resource.
    const std::string text = res->IsLoaded() ? static_cast<TextResource&>(*res).text : "-";
    resources.UnLoadResource(res);
    return text;
  }

  static Bytes packed(const std::string& text) { return UtilCompress::CompressInZlib(text); }
  void serve(const std::string& path, const Bytes& file) { server.serve(path, std::string(ByteView(file).text())); }
  // What the server heard of that path.
  std::vector<LocalServer::Request> asked(const std::string& path) const {
    std::vector<LocalServer::Request> found;
    for (const auto& request : server.requests())
      if (request.path == path) found.push_back(request);
    return found;
  }

  std::string installed(const std::string& name) const { return ResInfo::s_readonlyPath + name; }
  std::string downloaded(const std::string& name) const { return ResInfo::s_writablePath + name; }

  LocalServer server;
  std::unique_ptr<DownLoadHelperManager> downloads;
  std::unique_ptr<PackageManager> packages;
  std::unique_ptr<VersionManager> versions;
};

}  // namespace client
