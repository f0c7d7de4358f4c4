// What the world costs, as ratios. A function for each.
#include <queue>
#include <random>

#include "core/config/EngineQualitySet.h"
#include "scene/blocks/QuadTreeDataBlock.h"
#include "scene/paths/AStarSearch.h"
#include "scene/streaming/SceneQuadTreeCuller.h"
#include "tests/bench.h"
#include "tests/effects/combines/effect_world.h"
#include "tests/objects/object_world.h"

using namespace client;

namespace {

// Weighs the costs of objects against a plainer way of doing the same work, so the figures are
// ratios and not times. Each method prepares its scene outside the measured part and hands the
// bench two closures, the engine's work and the yardstick. The fixture is used without the test
// runner: main creates a new one for each method and calls it directly.
class BenchWorld final : public ObjectWorld {
 public:
  BenchWorld() : ObjectWorld(40) { EngineQualitySet::s_InitObjectSpeed = EngineQualitySet::s_InstObjectSpeed = 1000; }
  // The test library leaves this pure virtual; the empty body lets main create the fixture itself.
  void TestBody() override {}
  using ObjectWorld::SetUpTestSuite;

  void revival(Bench& bench);
  void crowd(Bench& bench);
  void streaming(Bench& bench);
};

// From the record to the figure that stands, and away again.
void BenchWorld::revival(Bench& bench) {
  auto& holder = makeReady<AnimationObject>(kModel);  // of model and clip
  // Waits until model and clip are loaded and playing, so that the rounds below measure making
  // figures and not reading files.
  runUntil([&] { return holder.IsPlayAnimation(kStand); });
  const auto comeAndGo = [&](bool cache) {
    std::vector<DynamicObject*> figures;
    for (int i = 0; i < 50; ++i) figures.push_back(&make(kModel));
    GlobalConfig::s_fInstGameObjectElsp = -1;  // however long it takes
    objects.PrepareRender();
    objects.SingletonUpdate(0, 0);
    for (const DynamicObject* figure : figures) {
      // An unfinished figure would make the round look cheap, so the bench stops instead of
      // reporting a wrong ratio.
      if (!figure->IsInited()) std::abort();
      remove(*figure, cache);
    }
    // Whatever removal leaves for the next frame is paid within the same round.
    runFrame();
  };
  ObjectFactory& factory = *objects.GetObjectFactory(eObjectType::eModelObject);
  bench.atLeast(
      "a revived figure with 40 bones, against a new one", 3,
      [&] {
        // Room for 128 is more than the 50 figures of a round, so none is turned away. Each
        // closure sets its own limit and so doesn't depend on which ran before.
        factory.setcacheMax(128);
        comeAndGo(true);
      },
      [&] {
        factory.setcacheMax(0);
        comeAndGo(false);
      });
}

// Nothing is drawn, and the crowd that isn't measured stands still.
void BenchWorld::crowd(Bench& bench) {
  constexpr int kFigures = 200;
  // Static, so it is switched back on at the end for the benches that follow.
  ObjectSingleton::s_bUseShieldStrategy = false;
  std::vector<SceneObject*> dressed, bare;
  std::vector<uint32_t> handles;
  for (int i = 0; i < kFigures; ++i) handles.push_back(addDisplay());
  runUntilDisplaysAreThere();
  for (const uint32_t handle : handles) {
    DisplayObjectVx& figure = display(handle);
    figure.PlayAnim(kRun, 0, true, 0);
    // Nothing is drawn here, and figures that are posed only when seen would cost nothing. The
    // bare ones copy this setting below.
    figure.animation().SetAniCullingAlwaysType();
    runUntil([&] { return figure.animation().IsPlayAnim(kRun); });
    dressed.push_back(figure.node());
  }

  // The bare figures come from the same model and get the clip of the first display, so both
  // crowds pose the same bones with the same motion. The wait above guarantees that the clip is
  // there.
  const ResourcePtr model = display(handles[0])._GetInnerObject()->GetRes();
  const Animation& player = *dressed[0]->get<Animation>();
  for (int i = 0; i < kFigures; ++i) {
    SceneObject& figure = *bare.emplace_back(InstanceAs<SceneObject>(model->InstantiateGameObjectAndCombine(0)));
    figure.get<Animation>()->addClip(*player.state("run")->clip);
    figure.get<Animation>()->culling = player.culling;
  }

  // Stops one crowd and starts the other, since animate() poses whatever is playing. Only the
  // displays get the manager's update; for the bare crowd the posing alone is the yardstick.
  const auto frames = [&](const std::vector<SceneObject*>& on, const std::vector<SceneObject*>& off, bool update) {
    for (SceneObject* figure : off) figure->get<Animation>()->stop();
    for (SceneObject* figure : on) {
      figure->setActive(true);
      figure->get<Animation>()->play("run");
    }
    for (int i = 0; i < 10; ++i) {
      frameSlots().animate();
      if (update) objects.SingletonUpdate(0, 1 / 60.f);
    }
  };
  bench.atMost(
      "200 displays with 40 bones, against posing as many bare instances", 1.5, [&] { frames(dressed, bare, true); },
      [&] { frames(bare, dressed, false); });
  // The instances were made by the model and go back through it.
  for (SceneObject* figure : bare) model->DestroyGameObject(figure);
  ObjectSingleton::s_bUseShieldStrategy = true;
}

// A map of so many tiles a side, each a leaf with ten entities; the camera sees the same corner of it.
class BenchMap {
 public:
  // Building the tree fills the entities as well. The culler comes last, when both are complete,
  // and its callbacks only set a handle to 1 or 0, so that the time measured goes into the
  // culling.
  explicit BenchMap(int side) : root_(tree({0, 0}, side)) {
    culler_.emplace(
        root_, entities_, [](int32_t, bool, SceneEntity& entity) { return entity.m_handle = 1; },
        [](SceneEntity& entity) { return entity.m_handle = 0; });
  }
  void stream() {
    for (int i = 0; i < 500; ++i) culler_->Update();
  }

 private:
  QuadTreeNode tree(Vec2 corner, int side) {
    // A tile is 16 units wide: with 32 tiles a side the half is 256 and the map 512 wide.
    const float half = 8.f * float(side);
    QuadTreeNode node{
        .m_minNode = side == 1, .m_center = {corner.x + half, 0, corner.y + half}, .m_extends = {half, 4, half}};
    // The four children start at the corner plus (0,0), (1,0), (0,1) and (1,1) times half. The
    // side is halved down to 1, so it has to be a power of two for the leaves to cover the map.
    for (int i = 0; side > 1 && i < 4; ++i) node.m_childs.push_back(tree(corner + half * Vec2(i % 2, i / 2), side / 2));
    // The entity's number is the size before it is added. Indices have 16 bits: 32 tiles a side
    // give 10240 entities, which fits, but 128 would give 163840.
    for (int i = 0; side == 1 && i < 10; ++i)
      node.m_indecies.push_back(uint16_t(entities_.emplace_back(int32_t(entities_.size()), nullptr).m_index));
    return node;
  }
  // Must stay declared before the root, whose initializer already adds entities here.
  std::vector<SceneEntity> entities_;
  QuadTreeNode root_;
  std::optional<SceneQuadTreeCuller> culler_;
};

void BenchWorld::streaming(Bench& bench) {
  render.GetMainCamera()->fieldOfView = 45;
  render.GetMainCamera()->farPlane = 60;
  // The small map is 128 units wide, so this point lies within both.
  render.SetLookAtPos({64, 0, 40});
  render.UpdateMainCameraPos();
  run();
  DynamicLoadControl::Initialization();
  BenchMap large(32), small(8);
  // 10240 entities against 640, but a bound of 2: the cost should follow the view and not the size
  // of the map.
  bench.atMost(
      "a step of streaming with 16 times the entities and the same view", 2, [&] { large.stream(); },
      [&] { small.stream(); });
}

// The same steps, costs and estimate by the book; it too keeps its memory and ends when it touches the goal.
class PlainAStar {
 public:
  bool run(const PathGrid& grid, Cell from, Cell to) {
    const std::span<const uint8_t> blocked = grid.blocks();
    // Infinity marks a cell that hasn't been reached. Assigning keeps the memory of the previous
    // run.
    cost_.assign(blocked.size(), INFINITY);
    parent_.resize(blocked.size());
    std::priority_queue<Open, std::vector<Open>, std::greater<>> open;
    cost_[grid.Index(from)] = 0;
    for (open.emplace(0, grid.Index(from)); !open.empty();) {
      const uint32_t index = open.top().second;
      open.pop();
      const Cell cell = grid.CellOf(index);
      // Goes through the 3 x 3 block around the cell. Its middle, i = 4, is the cell itself and
      // drops out below because its cost can't fall.
      for (int i = 0; i < 9; ++i) {
        const Cell at = cell + Cell(i % 3 - 1, i / 3 - 1);
        const uint32_t next = grid.Index(at);
        // The two extra cells forbid cutting corners: a diagonal step needs both cells beside it
        // free. There is no check of range, so the search must not get to expand a cell on the
        // grid's rim.
        if (blocked[next] || blocked[grid.Index({at.x, cell.y})] || blocked[grid.Index({cell.x, at.y})]) continue;
        // Odd numbers are the straight steps, even ones the diagonals, which cost hardly more.
        const float cost = cost_[index] + (i % 2 ? 1 : 1.001f);
        if (cost >= cost_[next]) continue;
        parent_[next] = index;
        if (at == to) return true;
        // A cell enters the heap only when first reached. If a cheaper way turns up later its cost
        // changes, but its place in the heap stays.
        if (std::exchange(cost_[next], cost) == INFINITY) open.emplace(cost + glm::length(Vec2(at - to)), next);
      }
    }
    return false;
  }

 private:
  using Open = std::pair<float, uint32_t>;
  std::vector<float> cost_;
  std::vector<uint32_t> parent_;
};

// Among rocks, and round three long walls.
void paths(Bench& bench) {
  constexpr int kSide = 192;
  // A fixed seed, so each run of the bench searches the same rocks.
  std::mt19937 random(1);
  std::vector<uint8_t> cells(kSide * kSide);
  // Four rows at the top and bottom stay free of rocks and walls, which keeps start (1,1) and goal
  // (190,190) open.
  for (int y = 4; y < kSide - 4; ++y)
    for (int x = 0; x < kSide; ++x) {
      // Walls stand at y = 48, 96 and 144. The middle one is open on the left, up to x = 12, the
      // others on the right, from x = 180, so the way has to wind from side to side.
      const bool wall = y % 48 == 0 && (y % 96 == 0 ? x > 12 : x < kSide - 12);
      cells[size_t(y * kSide + x)] = wall || random() % 10 == 0 ? PathGrid::kWall : 0;
    }
  const PathGrid grid(Cell(kSide), Vec2(0.5f), cells);
  const Cell from(1), to(kSide - 2);
  // Kept across runs, as the plain search keeps its vectors, so neither side pays for fresh memory
  // each time.
  AStarCache cache;
  std::vector<Cell> way;
  PlainAStar plain;
  // One failed search in any round leaves this false for good.
  bool found = true;
  bench.atMost(
      "a way across 192 x 192 cells, against a plain A* with a heap", 2,
      [&] { found &= AStarSearch{grid, from, to}.Run(cache, way); }, [&] { found &= plain.run(grid, from, to); });
  bench.check("both find it", found);
}

class BenchEffects final : public EffectWorld {
 public:
  void TestBody() override {}
  void combines(Bench& bench);
};

// Half a second of 60 flights, from their start to their deletion.
void BenchEffects::combines(Bench& bench) {
  constexpr int kCount = 60, kFrames = 30;
  EngineQualitySet::s_InitObjectSpeed = EngineQualitySet::s_InstObjectSpeed = 1000;
  addDisplays();
  const int32_t id = define(R"({"_eType": "eFly", "_sResName": "sparks"})");
  bench.atMost(
      "60 effect combines, against their bare effect objects", 1.5,
      [&] {
        for (int i = 0; i < kCount; ++i) play(id);
        run(kFrames);
        // Makes sure that the flights are still there and really moved before their time counts.
        if (effectObjects().size() != kCount || effectObjects().back()->GetPos().x <= 0) std::abort();
        effects._ClearAllElementCombine(true, true);
      },
      [&] {
        std::vector<DynamicObject*> all;
        for (int i = 0; i < kCount; ++i) all.push_back(&make(kEffect));
        for (int frame = 0; frame < kFrames; ++frame) {
          // The bare effects are moved by hand, 8 units a second at 60 frames, so that they too
          // have a changing position to follow.
          for (DynamicObject* one : all) one->SetPos({float(frame) * 8 / 60, 0, 0});
          run();
        }
        for (const DynamicObject* one : all) remove(*one, true);
      });
}

}  // namespace

// The test runner isn't started, so the shared set-up is called by hand. Each world is a temporary
// and is gone before the next begins. The bench's result becomes the exit code.
int main() {
  testing::InitGoogleTest();
  BenchWorld::SetUpTestSuite();
  Bench bench;
  BenchWorld().revival(bench);
  BenchWorld().crowd(bench);
  BenchWorld().streaming(bench);
  paths(bench);
  BenchEffects().combines(bench);
  return bench.result();
}
