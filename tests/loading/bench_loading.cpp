// What loading costs: parsing a mesh against unpacking its file, and an instance of a figure against making the same
// objects and components in code.
#include "resources/loaders/CombinePrefabLoader.h"
#include "resources/templates/MasterCopy.h"
#include "tests/bench.h"
#include "tests/loading/figure.h"

using namespace client;

namespace {

// A test fixture used without the test runner: it calls SetUpTestSuite itself, and the empty
// TestBody is there because an abstract class could not be created.
class BenchWorld final : public TemplateWorld {
 public:
  BenchWorld() { SetUpTestSuite(); }
  void TestBody() override {}
  void run(Bench& bench);
};

// A bumpy sheet with all that a figure's mesh has.
Bytes meshFile() {
  // This gives 22500 vertices and 149 * 149 * 2 = 44402 triangles.
  constexpr int kSide = 150;
  Mesh& mesh = *create<Mesh>();
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<BoneWeight> weights;
  std::vector<int32_t> triangles;
  for (int i = 0; i < kSide * kSide; ++i) {
    const float x = float(i % kSide) / kSide, y = float(i / kSide) / kSide;
    positions.push_back({x, y, std::sin(x * 20) * std::cos(y * 17)});
    normals.push_back(normalized(Vec3(std::cos(x * 20), std::sin(y * 17), 1)));
    uvs.push_back({x, y});
    // Bone numbers stay below 7, which matches the seven bind poses set further down, and the two
    // weights add up to 1.
    weights.push_back({{i % 7, i % 5}, {x, 1 - x}});
    // Vertices in the first column and row have no neighbour at i - 1 or i - kSide, so a square is
    // made just where both exist.
    if (x > 0 && y > 0)
      for (const int corner : {i, i - 1, i - kSide, i - kSide, i - 1, i - kSide - 1}) triangles.push_back(corner);
  }
  mesh.setPositions(positions);
  mesh.setNormals(normals);
  mesh.setUVs(0, uvs);
  mesh.setBoneWeights(weights);
  mesh.setBindPoses(std::vector<Mat4>(7, Mat4(1.0f)));
  mesh.setTriangles(triangles);
  KerrowStream out;
  WriteMesh(out, mesh);
  return out.PopBuffer();
}

void BenchWorld::run(Bench& bench) {
  const Bytes mesh = meshFile(), packed = UtilCompress::CompressInZlib(mesh);
  const auto stream = std::make_shared<KerrowStream>(mesh);
  bench.atLeast(
      "parsing and making a mesh, against unpacking its bytes", 8,
      [&] {
        // The stream is shared by all runs and stands at its end after a parse, so it is wound
        // back first.
        stream->Seek(0);
        MeshLoader loader("mesh", stream, true);
        loader.ProceedParsing(0, 0);
        // A parse that fails early would look fast, so it ends the program instead of being
        // measured.
        if (!loader.GetResult()) std::abort();
      },
      [&] {
        // The yardstick starts from the packed bytes in each run and does nothing but unpack them.
        KerrowStream file(packed);
        file.UncompressFromFunctionNameNew();
      });

  const Figure source = makeFigure(60);
  const Bytes file = WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source));
  CombinePrefabLoader loader("figure", std::make_shared<KerrowStream>(file), true);
  loader.ProceedParsing(0, 0);
  MasterCopy master(loader.GetResult());
  // Build is repeated until it reports that it is done, so that no building is left over for the
  // timed part.
  while (!master.Build(0, 1e9f)) {
  }
  // The same tree, with the same values.
  const auto copyInCode = [](const SceneObject& from, SceneObject& to) {
    std::vector<std::pair<const Transform*, Transform*>> nodes{{&from.transform(), &to.transform()}};
    // The list grows while it is walked, parents before children. That is why the loop goes by
    // index and the pair is copied out: emplace_back may move the storage and would leave a
    // reference dangling.
    for (size_t i = 0; i < nodes.size(); ++i) {
      const auto [old, made] = nodes[i];
      made->setLocalPosition(old->localPosition());
      made->setLocalRotation(old->localRotation());
      made->setLocalScale(old->localScale());
      for (const Transform* child : old->children())
        nodes.emplace_back(child, &TemplateWorld::child(made->object(), child->name()).transform());
    }
    // Components come in a second pass, since a renderer's bones can be found just when the whole
    // tree has been made.
    for (const auto& [old, made] : nodes) {
      SceneObject& object = made->object();
      for (Component* component : old->object().components()) {
        if (auto* skinned = as<SkinnedMeshRenderer>(component)) {
          auto& renderer = object.add<SkinnedMeshRenderer>();
          renderer.setSharedMesh(skinned->sharedMesh());
          renderer.setSharedMaterial(skinned->sharedMaterial());
          // Each old bone is looked up among the pairs to find its counterpart. The order must be
          // kept, because the mesh's weights refer to bones by index, and so all bones have to lie
          // within the copied tree.
          std::vector<Ref<Transform>> bones;
          for (const Ref<Transform>& bone : skinned->bones())
            for (const auto& [was, is] : nodes)
              if (was == bone.get()) bones.push_back(is);
          renderer.setBones(std::move(bones));
        } else if (auto* animation = as<Animation>(component)) {
          auto& copy = object.add<Animation>();
          for (const Animation::State& state : animation->states()) copy.addClip(*state->clip);
        } else if (auto* particles = as<ParticleSystem>(component)) {
          auto& copy = object.add<ParticleSystem>();
          copy.main = particles->main;
          copy.emission = particles->emission;
          copy.shape = particles->shape;
          copy.colorOverLifetime = particles->colorOverLifetime;
          copy.renderer().setSharedMaterial(particles->renderer().sharedMaterial());
        } else if (auto* trail = as<TrailBehaviour>(component)) {
          auto& copy = object.add<TrailBehaviour>();
          copy.material = trail->material;
          copy.width = trail->width;
          copy.colors = trail->colors;
        }
      }
    }
  };
  constexpr int kFigures = 20;
  // Both sides pay for this clean-up within their timing, so figures do not pile up from run to
  // run and the comparison stays even.
  const auto end = [](std::vector<SceneObject*>& figures) {
    for (SceneObject* figure : figures) destroyNow(figure);
    figures.clear();
    freeDeadMemory();
  };
  std::vector<SceneObject*> figures;
  bench.atMost(
      "an instance of a figure with 60 bones, against making it in code", 3,
      [&] {
        for (int i = 0; i < kFigures; ++i) figures.push_back(master.Clone(0));
        end(figures);
      },
      [&] {
        for (int i = 0; i < kFigures; ++i) {
          SceneObject* figure = SceneObject::make("figure");
          figure->setActive(false);
          // The copy is taken from the master's own root, so both sides reproduce the same tree.
          copyInCode(*master.Root(), *figure);
          figures.push_back(figure);
        }
        end(figures);
      });
}

}  // namespace

int main() {
  testing::InitGoogleTest();
  Bench bench;
  // The temporary world is destroyed at the end of this statement, so its clean-up is over before
  // the result is returned.
  BenchWorld().run(bench);
  return bench.result();
}
