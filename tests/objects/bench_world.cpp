// What the world costs, as ratios. A function for each.
#include "core/config/EngineQualitySet.h"
#include "tests/bench.h"
#include "tests/objects/object_world.h"

using namespace client;

namespace {

class BenchWorld final : public ObjectWorld {
 public:
  BenchWorld() : ObjectWorld(40) { EngineQualitySet::s_InitObjectSpeed = EngineQualitySet::s_InstObjectSpeed = 1000; }
  void TestBody() override {}
  using ObjectWorld::SetUpTestSuite;

  void revival(Bench& bench);
};

// From the record to the figure that stands, and away again.
void BenchWorld::revival(Bench& bench) {
  auto& holder = makeReady<AnimationObject>(kModel);  // of model and clip
  runUntil([&] { return holder.IsPlayAnimation(kStand); });
  const auto comeAndGo = [&](bool cache) {
    std::vector<DynamicObject*> figures;
    for (int i = 0; i < 50; ++i) figures.push_back(&make(kModel));
    GlobalConfig::s_fInstGameObjectElsp = -1;  // however long it takes
    objects.PrepareRender();
    objects.SingletonUpdate(0, 0);
    for (const DynamicObject* figure : figures) {
      if (!figure->IsInited()) std::abort();
      remove(*figure, cache);
    }
    runFrame();
  };
  ObjectFactory& factory = *objects.GetObjectFactory(eObjectType::eModelObject);
  bench.atLeast(
      "a revived figure with 40 bones, against a new one", 3,
      [&] {
        factory.setcacheMax(128);
        comeAndGo(true);
      },
      [&] {
        factory.setcacheMax(0);
        comeAndGo(false);
      });
}

}  // namespace

int main() {
  testing::InitGoogleTest();
  BenchWorld::SetUpTestSuite();
  Bench bench;
  BenchWorld().revival(bench);
  return bench.result();
}
