/*
 * Compiles every shader of the pack in each pass and keyword set, then draws with small shaders
 * written in the tests themselves. ProbeTest::load swaps the manifest for one with a single family
 * and loads it beside the shaders that are already there, so a test calls it first, finds its
 * shader by name and reads the drawn pixels back. The probes check how material values reach a
 * program, what a failed shader looks like and how many textures one may read.
 */
#include <set>

#include "platform/gfx/material/shader_program.h"
#include "platform/gfx/material/shader_tables.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

// Every program that the manifest can ask for; the driver's complaints go to the log.
TEST(ShadersTest, AllCompileAndLink) {
  const ShaderPack::Files files = ShaderPack::readFolder("assets/shaders");
  ShaderManifest manifest = readShaderManifest(files.at("shaders.tsv"));
  EXPECT_EQ(manifest.faults, std::vector<std::string>());
  numberShaders(manifest);  // throws when two share a number
  const std::vector<Shader*> all = ShaderPack::load(files);
  EXPECT_FALSE(all.empty());
  for (Shader* shader : all)
    for (int pass = 0; pass < int(shader->passes().size()); ++pass)
      for (uint64_t keywords = 0; keywords < uint64_t(1) << shader->keywords().size(); ++keywords) {
        EXPECT_TRUE(shader->programs().get(pass, keywords))
            << shader->name() << ", pass " << pass << ", keywords " << keywords;
      }
  // Any shader may be put on a figure. Skinning is the same for all of a source.
  std::set<std::string> skinned;
  // insert().second is true just for the first shader of a source, so each source is tried once.
  for (Shader* shader : all)
    if (skinned.insert(*shader->programs().source).second)
      EXPECT_TRUE(shader->programs().get(0, 0, 4)) << shader->name();
}

class ProbeTest : public SceneTest {
 protected:
  // Adds shaders of a source of their own to the program's.
  static void load(const std::string& rows, const std::string& fragment) {
    ShaderPack::Files files = ShaderPack::readFolder("assets/shaders");
    files["shaders.tsv"] = "family\tprobe\t" + rows;
    files["probe.glsl"] =
        "#ifdef VERTEX\nvoid main() { place(position); }\n#else\nvoid main() { " + fragment + " }\n#endif\n";
    ShaderPack::load(files);
  }
};

TEST_F(ProbeTest, ValuesArriveWhereTheProgramReadsThem) {
  load(
      "\t\t?SWAP\t\tO\t\t\t_One=0.25 _Vec=0,0.25,0,0 _Two=0.25 _M=matrix _F[3]=float _V[2] _Ms[2]=matrix _Cull=2\n"
      "-\tprobe/values\t\tprobe\n",
      "vec3 c = vec3(_One + _F[2], _Vec.y + _V[1].y + _M[2][1], _Two + _Ms[1][3].z);\n"
      "#ifdef SWAP\nc = c.zyx;\n#endif\nfinish(vec4(c, 1.0));");
  addCamera();
  MeshRenderer& quad = addQuad({}, {2, 2}, kWhite, "probe/values");
  Material& m = *quad.sharedMaterial();
  m.values.setFloatArray(propertyId("_F"), std::vector<float>{0, 0, 0.75f});
  // The nines sit where the program doesn't read; a mixed-up component would push green to full.
  m.values.setVectorArray(propertyId("_V"), std::vector<Vec4>{{}, {9, 0.125f, 9, 9}});
  Mat4 matrix(0.0f);
  matrix[2][1] = 0.125f;
  m.setMatrix(propertyId("_M"), matrix);
  matrix[3][2] = 0.5f;
  m.values.setMatrixArray(propertyId("_Ms"), std::vector<Mat4>{Mat4(0.0f), matrix});
  // Red is 0.25 + 0.75 = 1, green 0.25 + 0.125 + 0.125 = 0.5 and blue 0.25 + 0.5 = 0.75, which
  // makes 255, 128 and 191.
  expectPixels(drawFrame(), {{"red, green, blue", 32, 32, {255, 128, 191}}});
  m.enableKeyword("SWAP");
  expectPixels(drawFrame(), {{"with the keyword", 32, 32, {191, 128, 255}}});
  // The material says what is culled: 2 back sides, 1 fronts, 0 none.
  m.setFloat("_Cull", 1);
  expectPixels(drawFrame(), {{"fronts culled", 32, 32, kBlack}});
}

TEST_F(ProbeTest, ABrokenShaderIsMagentaAndTheRestIsDrawn) {
  load("\t\t\t\tO\n-\tprobe/broken\t\tprobe\n", "finish(nothing);");
  EXPECT_FALSE(Shader::find("probe/broken")->supported());
  addCamera();
  addQuad({-2, 0, 0}, {2, 2}, kWhite, "probe/broken");
  addQuad({2, 0, 0}, {2, 2}, kGreen);
  expectPixels(drawFrame(), {{"broken", 16, 32, kMagenta}, {"whole", 48, 32, kGreen}});
}

// Some drivers take more, but the phones don't.
TEST_F(ProbeTest, AShaderMayRead16Textures) {
  std::string textures, sum = "vec4(0.0)";
  const auto isDrawn = [&] {
    load("\t\t\t\tO\t\t\t" + textures + "\n-\tprobe/textures\t\tprobe\n", "finish(" + sum + ");");
    return Shader::find("probe/textures")->supported();
  };
  for (int i = 0; i < 17; ++i) {
    const std::string name = "_T" + std::to_string(i);
    textures += name + "=white ";
    // Each texture is really sampled, as a compiler may drop a sampler that nothing reads, and it
    // would then take no unit.
    sum += " + texture(" + name + ", vec2(0.5)) / 16.0";
    // Sixteen textures at this point, seventeen after the loop: isDrawn holds both strings by
    // reference and loads what they have grown to.
    if (i == 15) EXPECT_TRUE(isDrawn());
  }
  EXPECT_FALSE(isDrawn());
  addCamera();
  addQuad({}, {2, 2}, kWhite, "probe/textures");
  expectPixels(drawFrame(), {{"broken", 32, 32, kMagenta}});
}

}  // namespace
}  // namespace platform
