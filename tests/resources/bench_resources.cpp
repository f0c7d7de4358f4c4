/*
 * Measures two costs of the resource managers and holds each below a multiple of a baseline:
 * finding a loaded resource against a bare hash look-up, and a frame with 10,000 waiting requests
 * against one with 100. A Client sets up its own managers and table, but the download source is
 * shared by all clients. Since that source refuses every request, nothing is ever fetched:
 * resources either wait or are marked as loaded by hand. The limits are ratios of two timings, and
 * bench's result becomes the exit code.
 */
#include "core/config/GlobalConfig.h"
#include "core/frame/SingletonManager.h"
#include "core/tables/CsvWrapperManager.h"
#include "resources/ResourceSingleton.h"
#include "resources/ResourceSource.h"
#include "resources/types/ResinfoResource.h"
#include "tests/bench.h"

using namespace client;

namespace {

class Thing final : public Resource {
 public:
  using Resource::Resource;
  bool loaded = false;
  bool IsLoaded() const override { return loaded; }

 protected:
  void _DestoryRes() override {}
};

struct Things final : ResourceManager {
  explicit Things(eResType type) : ResourceManager(type, "thing") { m_bCanAutoUnload = true; }
  ResourcePtr CreateResource(const ResInfoPtr& row) override { return std::make_shared<Thing>(row); }
};

// Every download is busy.
struct Busy final : ResourceSource {
  bool HelpMe(const ResourcePtr&) override { return false; }
};

// A client with a table of 50,000 resources.
struct Client {
  SingletonManager managers;
  CsvWrapperManager tables;
  ResourceSingleton resources;
  std::shared_ptr<AllResinfo_Csv> table;

  Client() {
    managers.RegSingleton(&tables);
    managers.RegSingleton(&resources);
    managers.InitSingleton();
    // The manager that was there for meshes has to go first, so that mesh rows become Things
    // instead.
    resources.UnRegManager(eResType::eMesh);
    resources.RegManager(eResType::eMesh, std::make_unique<Things>(eResType::eMesh));
    ResourceSource::SetInst(std::make_unique<Busy>());
    table = tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
    // 7919 shares no factor with 50,000, so id gives 50,000 different numbers and no row replaces
    // another: 7 gives 120,005,433.
    for (int32_t i = 0; i < 50000; ++i)
      table->Replace(std::make_shared<ResInfo>("mesh" + std::to_string(i), "mesh/", 1, eResType::eMesh, 100, id(i)));
    // The table counts as loaded once its file was read.
    KerrowStream empty;
    empty.WriteInt(0);
    empty.WriteInt(0);
    empty.CompressToZip();
    const ResourcePtr base =
        resources.LoadResource(std::make_shared<ResInfo>("resinfo", "bytes/", 1, eResType::eResInfo, 0, 1), {});
    base->SetStream(std::make_shared<KerrowStream>(empty.PopBuffer()));
    base->LoadCustom();
  }
  ~Client() {
    // Has to happen here: the managers were given pointers to tables and resources, which are
    // destroyed before them as they are declared later.
    managers.UnInitSingleton();
    ResourceSource::SetInst(nullptr);
  }
  // In no order that a cache could follow.
  static int32_t id(int32_t i) { return 120000000 + int32_t(uint32_t(i) * 7919u % 50000u); }
};

}  // namespace

int main() {
  GlobalConfig::setUseDevelop(false);
  GlobalConfig::s_bOpenFastCsvRead = true;
  Bench bench;
  constexpr int32_t kLoaded = 10000;
  {
    Client client;
    for (int32_t i = 0; i < kLoaded; ++i)
      static_cast<Thing&>(*client.resources.LoadResourceByID(Client::id(i), {}, 2)).loaded = true;
    bench.check("a loaded resource is found", client.resources.LoadResourceByID(Client::id(7), {}, 2)->IsLoaded());
    bench.atMost(
        "asking for a loaded resource, in hash look-ups", 5,
        [&] {
          for (int32_t i = 0; i < kLoaded; ++i)
            benchmark::DoNotOptimize(client.resources.LoadResourceByID(Client::id(i), {}, 2));
        },
        [&] {
          for (int32_t i = 0; i < kLoaded; ++i) benchmark::DoNotOptimize(client.table->GetAll().find(Client::id(i)));
        });
  }
  Client few, many;  // the last one is the instance that resources ask for
  const auto wait = [](Client& client, int32_t n) {
    // The last argument runs from 0 to 5 in turn, so the waiting requests are mixed.
    for (int32_t i = 0; i < n; ++i) client.resources.LoadResourceByID(Client::id(i), {}, i % 6);
  };
  wait(few, 100);
  wait(many, 10000);
  const auto frames = [](Client& client) {
    for (int i = 0; i < 300; ++i) client.resources.SingletonUpdate(0, 0.03f);
  };
  bench.atMost(
      "a frame with 10,000 waiting requests, in frames with 100", 1.25, [&] { frames(many); }, [&] { frames(few); });
  return bench.result();
}
