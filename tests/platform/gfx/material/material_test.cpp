/*
 * Checks how a text manifest becomes shaders and how materials keep values on top of them.
 * Manifest rows inherit from families, can be multiplied into variants and are numbered for the
 * tables written from them. Materials read their own values first and the shader's defaults after,
 * and carry queue, keywords and disabled passes through shader changes and copies. The shaders are
 * shared by the tests, while each test gets a material of its own.
 */
#include "platform/gfx/material/material.h"

#include <gtest/gtest.h>

#include "platform/gfx/material/shader_tables.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"

namespace platform {
namespace {

// Two sides of the drawing order, with a pass and a keyword of one name in both.
const ShaderPack::Files kPack = {
    {"common.glsl", ""},
    {"thing.glsl", ""},
    {"shaders.tsv",
     "id\tname\ttwin\tfamily\tswitches\tqueue\tstate\ttags\tpasses\tproperties\n"
     "family\tthing\t\t\t?WET\t\tO\t\tbase SHADOW@Vertex:A\t_MainTex=white _Power=0.5 _Glow=#ff8000ff _Many[4]\n"
     "1\ttest/solid\t2\tthing\n"
     "2\ttest/cut\t\tthing\t\t\tC\n"
     "3\ttest/glass\t\tthing\t\t\tA\tRenderType=Glass nocull\t\t_Power=2\n"
     "4\ttest/broken\t\tthing\t\t\tX\n"
     "5\ttest/solid\t\tthing\n"
     "6\ttest/lost\t\tnowhere\n"}};

class MaterialTest : public testing::Test {
 protected:
  static Shader* shader(const char* name) {
    // Loaded on the first call and kept for the whole run, so a test that changes a shader has to
    // put it back.
    static const auto all = ShaderPack::load(kPack);
    return Shader::find(name);
  }
  Ref<Material> solid = create<Material>(shader("test/solid"));
};

TEST_F(MaterialTest, ManifestRowsInheritFromTheirFamilyAndFailAlone) {
  const ShaderManifest manifest = readShaderManifest(kPack.at("shaders.tsv"));
  // Solid, cut and glass. The family isn't a row, and a faulty line drops only itself.
  EXPECT_EQ(manifest.rows.size(), 3u);
  EXPECT_EQ(manifest.faults, (std::vector<std::string>{
                                 "shaders.tsv:6: test/broken: unknown state \"X\"",
                                 "shaders.tsv:7: test/solid: the name is taken by line 3",
                                 "shaders.tsv:8: test/lost: unknown family \"nowhere\"",
                             }));
  Shader& glass = *shader("test/glass");
  // The row gives no queue; 3000 comes from its state A.
  EXPECT_EQ(glass.renderQueue(), 3000);
  EXPECT_EQ(glass.tag("RenderType"), "Glass");
  // This tag isn't written in the row either; it comes from state C.
  EXPECT_EQ(shader("test/cut")->tag("RenderType"), "Cutout");
  EXPECT_EQ(glass.property(propertyId("_Power"))->value.x, 2);
  EXPECT_EQ(glass.findPass("SHADOW"), 1);
  // One pass answers to its name and to the light mode after the @.
  EXPECT_EQ(glass.findPass("Vertex"), 1);
  EXPECT_EQ(glass.findPass(""), -1);
  EXPECT_EQ(Shader::find("Test/Glass"), nullptr);
  // A newer pack changes what a shader is, not which object it is.
  auto files = kPack;
  // The heading may be left out. The queue given here wins over the one the state implies.
  files["shaders.tsv"] = "family\tthing\t\t\t\t\tO\n3\ttest/glass\t\tthing\t\t3100\n";
  EXPECT_EQ(ShaderPack::load(files).at(0), &glass);
  EXPECT_EQ(glass.renderQueue(), 3100);
  // Other tests count on glass having queue 3000 again.
  ShaderPack::load(kPack);
}

TEST_F(MaterialTest, OneLineOfTheManifestMakesManyVariants) {
  // A line with "each" makes one row for every original it picks, and * stands for what the
  // original has. The pairs give new ids, so 1>11 turns solid into solid/lined with id 11. Other
  // has no id in the pairs and gets no lined variant. Glass is reached through part, which
  // inherits from thing.
  const ShaderManifest manifest = readShaderManifest(
      "family\tthing\t\t\tDRY\t\tO\t\t\t_A=1\n"
      "family\tpart\t\tthing\t\t\t\t\tbase SHADOW:A\n"
      "1\tsolid\t2\tthing\n"
      "2\tglass\t\tpart\t\t2800\tA\n"
      "-\tother\t\tthing\n"
      "each 1>11 2>12\t*/lined\t\tthing\tLINED\t\t*w\t\t* LINE:Ob\t_B=2\n"
      "each\tHidden/* 1\t\tpart\n"
      "each 3>13\t*/lost\t\tthing\n"
      "family\tthing\t\tpart\n"
      "family\trest\t\t\t\t\tO\n"
      "each\t*/rest\t\trest\n");
  // An "each" line fails when an id in its pairs has no row, as 3 here, or when its family has no
  // rows at all.
  EXPECT_EQ(manifest.faults, (std::vector<std::string>{
                                 "shaders.tsv:8: */lost: some of its originals are missing",
                                 "shaders.tsv:9: thing: there is such a family already",
                                 "shaders.tsv:11: */rest: some of its originals are missing",
                             }));
  std::string rows;
  // Writes name:id>twin@queue/ and then the numbers of passes, switches and properties.
  for (const ShaderRow& row : manifest.rows)
    rows += row.name + ":" + std::to_string(row.id) + ">" + std::to_string(row.twin) + "@" + std::to_string(row.queue) +
            "/" + std::to_string(row.passes.size()) + std::to_string(row.switches.size()) +
            std::to_string(row.properties.size()) + " ";
  // The twin is translated with the pairs: solid has twin 2, so solid/lined gets 12. Glass/lined
  // has the two passes of glass and LINE, which makes three.
  EXPECT_EQ(rows,
            "solid:1>2@2000/111 glass:2>0@2800/211 other:0>0@2000/111 "
            "solid/lined:11>12@2000/222 glass/lined:12>0@2800/322 Hidden/glass 1:0>0@2800/211 ");
  const ShaderRow& lined = manifest.rows.at(4);
  // Alpha blending comes from the original's state A, and the w after the * adds depth writing to
  // it.
  EXPECT_EQ(lined.states.at(0).blend, Blend::Alpha);
  EXPECT_TRUE(lined.states.at(0).depthWrite);
  EXPECT_EQ(lined.passes.at(2).name, "LINE");
}

TEST_F(MaterialTest, ManifestGivesTheTablesThatNameShaders) {
  ShaderManifest manifest = readShaderManifest(
      "family\tthing\t\t\t\t\tO\t\t\t_B=1 _A=white\n"
      "-\tours\t\tthing\n"
      "7\tsolid\t60000\tthing\n"
      "60000\tglass\t\tthing\n");
  // Gives ids to rows marked "-", so it must run before the table is made. The highest id in use
  // is 60000, so ours becomes 60001.
  numberShaders(manifest);
  const std::string table = shaderTable(manifest);
  EXPECT_EQ(table.substr(table.find(",ours")), ",ours,60001,0,ours\n,solid,7,60000,solid\n,glass,60000,0,glass\n");
  EXPECT_EQ(propertyFile(manifest),
            ByteView(std::string_view("\3\0\0\0\2\0_A\1\0\0\0\5\0_A_ST\2\0\0\0\2\0_B\3\0\0\0", 31)).copy());
  // All three can be read without an exception; numbering is what refuses them. The second repeats
  // the id 7, and the third names a twin 11 that no row has.
  for (const char* bad : {"8\tforced\t\tthing", "7\ttaken\t\tthing", "9\talone\t11\tthing"}) {
    ShaderManifest faulty = readShaderManifest("family\tthing\t\t\t\t\tO\n7\tfirst\t\tthing\n" + std::string(bad));
    EXPECT_THROW(numberShaders(faulty), BadData) << bad;
  }
}

TEST_F(MaterialTest, ReadsWhatWasSetThenTheShadersDefault) {
  EXPECT_EQ(solid->getFloat("_Power"), 0.5f);
  // The default is written as #ff8000ff, and 0x80 is 128 of 255.
  EXPECT_EQ(solid->getColor("_Glow"), (Color{1, 128 / 255.f, 0, 1}));
  // The manifest's default "white" isn't reported as a texture of the material.
  EXPECT_EQ(solid->getTexture("_MainTex"), nullptr);
  solid->setFloat("_Power", 3);
  EXPECT_EQ(solid->getFloat("_Power"), 3);
  // A single number read as a vector fills all four parts.
  EXPECT_EQ(solid->getVector("_Power"), Vec4(3));

  // Setting what the shader lacks is harmless, and shows when a shader has it.
  EXPECT_FALSE(solid->hasProperty("_Rim"));
  solid->setVector("_Rim", {1, 2, 3, 4});
  EXPECT_FALSE(solid->hasProperty("_Rim"));
  EXPECT_EQ(solid->getVector("_Rim"), Vec4(1, 2, 3, 4));

  solid->setTextureOffset(propertyId("_MainTex"), {0.25f, 0.5f});
  // The offset goes into the last two parts and leaves the scale in the first two at 1.
  EXPECT_EQ(solid->getVector("_MainTex_ST"), Vec4(1, 1, 0.25f, 0.5f));

  Ref<Texture> picture = create<Texture2D>(2, 2);
  solid->setMainTexture(picture.get());
  EXPECT_EQ(solid->mainTexture(), picture.get());
  destroyNow(picture);
  // The material doesn't keep a destroyed texture alive and reads as having none.
  EXPECT_EQ(solid->mainTexture(), nullptr);
}

TEST_F(MaterialTest, SingleValuesAndArraysOfOneNameAreSeparate) {
  const int id = propertyId("_Color");
  std::vector<Vec4> read;
  solid->setColor(Color{1, 0, 0, 1});
  solid->values.setVectorArray(id, std::vector<Vec4>{Vec4(1), Vec4(2), Vec4(3)});
  EXPECT_EQ(solid->color(), (Color{1, 0, 0, 1}));
  // The first upload fixed the length.
  solid->values.setVectorArray(id, std::vector<Vec4>{Vec4(7)});
  ASSERT_TRUE(solid->values.getArray(id, read));
  // A shorter array is filled up with zeros to the fixed three, and the nine below are cut to
  // three.
  EXPECT_EQ(read, (std::vector<Vec4>{Vec4(7), Vec4(0), Vec4(0)}));
  solid->values.setVectorArray(id, std::vector<Vec4>(9, Vec4(5)));
  solid->values.getArray(id, read);
  EXPECT_EQ(read, std::vector<Vec4>(3, Vec4(5)));

  // Writing the same again changes nothing that would have to be uploaded.
  const uint64_t before = solid->values.version();
  solid->setColor(Color{1, 0, 0, 1});
  EXPECT_EQ(solid->values.version(), before);
  solid->setColor(Color{0, 0, 0, 1});
  EXPECT_NE(solid->values.version(), before);
}

// A queue set by hand is kept while old and new shader lie on the same side of the order. Going
// from solid to glass drops 1999 for glass's own 3000, and the way back drops 3100 for 2000.
// Keywords stay in either case.
TEST_F(MaterialTest, QueueSurvivesAShaderChangeOnOneSideOfTheOrder) {
  const struct {
    const char *from, *to;
    int queue, after;
  } cases[] = {
      {"test/solid", "test/cut", 1999, 1999},
      {"test/solid", "test/glass", 1999, 3000},
      {"test/glass", "test/solid", 3100, 2000},
      {"test/glass", "test/glass", 3100, 3100},
  };
  for (const auto& c : cases) {
    Ref<Material> m = create<Material>(shader(c.from));
    m->setRenderQueue(c.queue);
    m->enableKeyword("WET");
    m->setShader(shader(c.to));
    EXPECT_EQ(m->renderQueue(), c.after) << c.from << " to " << c.to;
    EXPECT_TRUE(m->keywordEnabled("WET"));
    destroyNow(m);
  }
}

TEST_F(MaterialTest, PassesAreSwitchedByNameOrLightMode) {
  EXPECT_EQ(solid->disabledPasses(), 0u);
  solid->setPassEnabled("SHADOW", false);
  EXPECT_FALSE(solid->passEnabled("Vertex"));
  // A mask with one bit for each pass: pass 1 is off, so the value is 1 << 1. The name and the
  // light mode reach the same bit.
  EXPECT_EQ(solid->disabledPasses(), 2u);
  solid->setShader(shader("test/glass"));
  EXPECT_EQ(solid->disabledPasses(), 2u);
  solid->setPassEnabled("Vertex", true);
  EXPECT_TRUE(solid->passEnabled("SHADOW"));
  EXPECT_EQ(solid->disabledPasses(), 0u);
}

TEST_F(MaterialTest, CopiesTakeEverythingCopiedPropertiesOnlyValues) {
  solid->setName("door");
  solid->setFloat("_Power", 9);
  solid->setRenderQueue(1998);
  solid->enableKeyword("WET");
  solid->setPassEnabled("Vertex", false);
  // The copy constructor and cloneAsset must give the same result. Changing the copy to 1 then
  // shows that its values aren't shared with the original.
  for (Ref<Material> copy :
       {Ref<Material>(create<Material>(*solid)), Ref<Material>(static_cast<Material*>(cloneAsset(*solid)))}) {
    EXPECT_EQ(copy->name(), "door");
    EXPECT_EQ(copy->getFloat("_Power"), 9);
    EXPECT_EQ(copy->renderQueue(), 1998);
    EXPECT_EQ(copy->keywords(), solid->keywords());
    EXPECT_EQ(copy->disabledPasses(), 2u);
    copy->setFloat("_Power", 1);
    EXPECT_EQ(solid->getFloat("_Power"), 9);
    destroyNow(copy);
  }
  Ref<Material> glass = create<Material>(shader("test/glass"));
  glass->setFloat("_Other", 4);
  // Values are merged in: _Power is overwritten and _Other, which solid lacks, stays. Queue and
  // keywords remain those of glass.
  glass->copyPropertiesFrom(*solid);
  EXPECT_EQ(glass->getFloat("_Power"), 9);
  EXPECT_EQ(glass->getFloat("_Other"), 4);
  EXPECT_EQ(glass->renderQueue(), 3000);
  EXPECT_TRUE(glass->keywords().empty());
  destroyNow(glass);
}

TEST_F(MaterialTest, WithoutShaderItGetsTheErrorShader) {
  // A material's shader is handed out as a reference, so there must be one even when null was
  // given.
  Ref<Material> broken = create<Material>(static_cast<Shader*>(nullptr));
  EXPECT_EQ(&broken->shader(), &Shader::error());
  destroyNow(broken);
}

}  // namespace
}  // namespace platform
