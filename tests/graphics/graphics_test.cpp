/*
 * Checks the managers and tables that stand between the game and the renderer: who ends a texture,
 * which lights are awake, how many objects of a category may show, and which shader an index or
 * material leads to. The last tests write small records to a stream and read them back, and take a
 * transform from a matrix. Much of the state is static, such as the develop setting, the list of
 * active lights and the visibility counts, so a test sets what it depends on and works through its
 * steps in order.
 */
#include <gtest/gtest.h>

#include "core/config/GlobalConfig.h"
#include "graphics/LightSingleton.h"
#include "graphics/LightmapInfo.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "graphics/StaticMeshShaderConfig.h"
#include "graphics/TextureManager.h"
#include "platform/base/log.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"
#include "shelf/graphics/SHADERPROPERTY.h"
#include "shelf/graphics/TransformHelper.h"

using namespace client;

namespace {

TEST(TextureManager, EndsEachTextureOnce) {
  // The setting decides whether removing a texture also destroys it, so it is set before anything
  // is made.
  GlobalConfig::setUseDevelop(false);
  TextureManager textures;
  const auto make = [&](int32_t id) {
    const Ref<Texture2D> texture = create<Texture2D>(2, 2);
    texture->setName("t" + std::to_string(id));
    EXPECT_EQ(textures.CreateEngineTexture(texture.get(), id, ""), texture.get());
    return texture;
  };
  const Ref<Texture2D> first = make(1), second = make(2), third = make(3);
  // A material is no texture, so nothing is taken in.
  EXPECT_EQ(textures.CreateEngineTexture(create<Material>(&Shader::error()), 4, ""), nullptr);
  textures.RemoveInnerTexture(1);
  EXPECT_EQ(first, nullptr);
  GlobalConfig::setUseDevelop(true);
  // In development the texture survives its removal. It still leaves the manager, as the warnings
  // at the end don't name t2.
  textures.RemoveInnerTexture(2);
  EXPECT_NE(second, nullptr) << "a source asset";

  const Ref<RenderTexture> stage = textures.CreateRenderTexture(8, 8, 0, 1, 1, "stage");
  // The third argument is 0, and still the texture has 24 bits of depth.
  EXPECT_EQ(stage->depthBits(), 24);
  // A name can be used once at a time. The refused call leaves the count at 1.
  EXPECT_THROW(textures.CreateRenderTexture(8, 8, 0, 1, 1, "stage"), Error);
  EXPECT_EQ(textures.RenderTexCount(), 1);
  const Ref<RenderTexture> other = textures.CreateRenderTexture(8, 8, 0, 1, 1, "other");
  textures.RemoveInnerTexture(other.get());
  EXPECT_EQ(other, nullptr);

  RenderTexture* borrowed = textures.CreateTempRenderTexture(16, 16, 0);
  textures.ReleaseTempRenderTexture(borrowed);
  // If the second return were taken, the pool would hold the same texture twice and give it to
  // both of the next two callers.
  textures.ReleaseTempRenderTexture(borrowed);
  RenderTexture* again = textures.CreateTempRenderTexture(16, 16, 0);
  EXPECT_NE(again, textures.CreateTempRenderTexture(16, 16, 0)) << "given back twice";

  std::vector<std::string> warnings;
  const LogEvent::Handler listen = [&](const std::string& text, const std::string&, LogKind) {
    warnings.push_back(text);
  };
  logged().add(listen);
  // Shutting down warns of each named texture still held and then ends it. That is t3 and stage;
  // t1, t2 and other were removed before, and the borrowed ones aren't reported.
  textures.UnInitSingleton();
  // The handler refers to a local vector, so it has to be off the log before the test returns.
  logged().remove(listen);
  EXPECT_EQ(warnings, (std::vector<std::string>{"游戏退出未释放贴图--t3", "游戏退出未释放贴图--stage"}));
  EXPECT_TRUE(third == nullptr && stage == nullptr);
}

TEST(LightSingleton, KeepsItsLightsAsleep) {
  // The static call has to do nothing while there is no instance.
  LightSingleton::CloseAllPoints();  // without one
  LightSingleton lights;
  lights.InitSingleton();
  // Indices are clamped to the 128 lights when one is fetched: 200 gives the last and -5 the
  // first. Setting a light is stricter, and 128 is refused below.
  EXPECT_EQ(lights.GetPointLight(200)->name(), "plight127");
  EXPECT_EQ(lights.GetPointLight(-5)->name(), "plight0");
  // A sleeping light is parked far off with an empty mask, and isn't in the list of active ones.
  EXPECT_EQ(lights.GetPointLight(3)->transform().localPosition(), Vec3(-1000, 0, 0));
  EXPECT_EQ(lights.GetPointLight(3)->mask, 0u);
  EXPECT_EQ(lights.GetModelDLight()->mask, 275u);
  EXPECT_TRUE(Light::all().empty());

  // A sleeping light refuses new values; the same call succeeds once the light is awake.
  EXPECT_FALSE(lights.SetPointLightInfo(3, {1, 2, 3}, 4, 5, Color::white()));
  lights.ActivePointLight(3, true);
  EXPECT_TRUE(lights.SetPointLightInfo(3, {1, 2, 3}, 4, 5, Color::white()));
  EXPECT_FALSE(lights.SetPointLightInfo(128, {1, 2, 3}, 4, 5, Color::white()));
  EXPECT_EQ(lights.GetPointLight(3)->range, 4);
  LightSingleton::CloseAllPoints();
  EXPECT_TRUE(Light::all().empty());
  // The point lights were closed just before, so the custom world light is the one that is left
  // active.
  lights.SetUseCustomWorldDLight(7, {0, -1, 0}, Color::white(), 2, 131344);
  ASSERT_EQ(Light::all().size(), 1u);
  EXPECT_EQ(Light::all()[0]->name(), "cutsceneworldlight");
  lights.UnInitSingleton();
}

TEST(RenderObjectVisiableMask, HidesAndCounts) {
  using Mask = RenderObjectVisiableMask;
  // Category 7 may show two objects, so the third is turned away. Category 6 has no limit and
  // isn't affected.
  Mask::SetROVCount(7, 2);
  EXPECT_TRUE(Mask::Admit(7) && Mask::Admit(7));
  EXPECT_FALSE(Mask::Admit(7));
  EXPECT_TRUE(Mask::Admit(6)) << "another category";
  // The mask is matched by bits: 6 is 4 + 2 and so is hidden by 2, while 4 and 0 don't have that
  // bit. A hidden category isn't admitted either.
  Mask::OpenMask(2);
  EXPECT_TRUE(Mask::IsHidden(6) && !Mask::Admit(6) && !Mask::IsHidden(4) && !Mask::IsHidden(0));
  Mask::CloseMask(2);
  // Clearing the counts makes room again, and the limit itself is taken away further down. After
  // that three are admitted where two were the most.
  Mask::ClearROVCurCount();
  EXPECT_TRUE(Mask::Admit(7));
  Mask::DelROVCount(7);
  EXPECT_TRUE(Mask::Admit(7) && Mask::Admit(7) && Mask::Admit(7));
  // A limit for category 0 isn't stored. The empty map also shows that the one for 7 is gone.
  Mask::SetROVCount(0, 5);
  EXPECT_TRUE(Mask::s_ROVCount.empty());
}

TEST(StaticMeshShaderConfig, NamesExistingShaders) {
  using Config = StaticMeshShaderConfig;
  // Ids and names must agree: each id below ShaderNum has a shader that exists, and its name is
  // recognized as a target.
  for (int32_t i = 0; i < Config::ShaderNum; ++i) {
    EXPECT_NE(Config::IdToShader(i), nullptr) << i;
    EXPECT_TRUE(Config::IsTargetShader(*Config::IdToShaderName(i)));
  }
  for (int32_t i = 0; i < Config::s_EffectShaderNum; ++i) {
    EXPECT_NE(Config::IdToEffectShader(i), nullptr) << i;
    EXPECT_NE(Config::IdToStaticEffectShader(i, false), nullptr) << i;
    // With true, a static shader is there for indices 0 and 4 alone; the others give null.
    EXPECT_EQ(Config::IdToStaticEffectShader(i, true) != nullptr, i == 0 || i == 4) << i;
    EXPECT_EQ(Config::MaterialIsUVShader(i), i == 2 || i == 3 || i == 6 || i == 7) << i;
  }
  // An id past the table gives null, as an unknown or empty name gives -1 below, so callers have
  // to check both.
  EXPECT_EQ(Config::IdToShader(10), nullptr);
  EXPECT_EQ(Config::IdToStaticEffectShader(2, false), Config::IdToStaticEffectShader(1, false));
  EXPECT_EQ(Config::ShaderNameToIndex("varnel/scenelight/surface_cutout_spark"), 8);
  EXPECT_EQ(Config::ShaderNameToIndex("varnel/surface/Cutoff"), -1);
  EXPECT_EQ(Config::ShaderNameToIndex(""), -1);
  EXPECT_EQ(Config::EffectShaderToIndex("varnel/particle/particle_uv_alpha"), 7);
  EXPECT_TRUE(Config::HaveFilterTexture("Hidden/merge/particle/particle_uv_add_vectex_colored"));
  EXPECT_FALSE(Config::HaveFilterTexture("varnel/particle/particle_add_color"));

  Material* material = create<Material>(Shader::find("varnel/scenelight/surface_cutout_spark_dark"));
  // The branch is chosen from the material's present values: the same material leads to 5, and to
  // 6 once _transparent is 1.
  EXPECT_EQ(Config::ShaderNameToIndex(*Config::GetBranchShader(material)), 5);
  material->setFloat("_transparent", 1);
  EXPECT_EQ(Config::ShaderNameToIndex(*Config::GetBranchShader(material)), 6);
  EXPECT_FALSE(Config::GetBranchShader(nullptr));
}

TEST(SHADERPROPERTY, ReadsWhatItsTypeHolds) {
  struct Case {
    const char* type;
    std::vector<float> values;
    decltype(SHADERPROPERTY::_defaultValue) expected;
  };
  // A single number fills all four parts, while float2 leaves the rest 0. A range has three
  // numbers, of which the first is kept. The matrix and the sampler have no numbers in the stream.
  const Case cases[] = {{"float", {3}, Vec4(3)},       {"float2", {1, 2}, Vec4(1, 2, 0, 0)},
                        {"range", {4, 0, 9}, Vec4(4)}, {"color", {1, 2, 3, 4}, Vec4(1, 2, 3, 4)},
                        {"float4x4", {}, Mat4(0)},     {"sampler", {}, std::monostate()}};
  for (const Case& c : cases) {
    KerrowStream out;
    out.WriteString(c.type);
    out.WriteInt(1);
    out.WriteInt(8);
    for (float f : c.values) out.WriteFloat(f);
    KerrowStream in(out.PopBuffer());
    SHADERPROPERTY property;
    property.Load(in);
    EXPECT_TRUE(property._defaultValue == c.expected) << c.type;
    EXPECT_EQ(property._vFlags, std::vector<int32_t>{8});
    // Nothing may be left over, even of numbers that aren't kept, or whatever is read next from
    // the stream would start in the wrong place.
    EXPECT_EQ(in.GetRest(), 0u) << c.type;
  }
}

TEST(SmallRecords, KeepTheirValues) {
  LightmapInfo info, copy;
  info.m_idx = 3;
  info.m_scaleoffset = {1, 2, 3, 4};
  KerrowStream out;
  info.Save(out);
  // Length is a fixed number apart from Save, so a new field has to be added to both.
  EXPECT_EQ(out.Length(), uint32_t(LightmapInfo::Length()));
  KerrowStream in(out.PopBuffer());
  copy.Read(in);
  EXPECT_EQ(copy.m_idx, 3);
  EXPECT_EQ(copy.m_scaleoffset, info.m_scaleoffset);

  const Ref<SceneObject> object = SceneObject::make("placed"), model = SceneObject::make("model");
  model->transform().setLocalPosition({1, 2, 3});
  model->transform().setLocalEuler({20, 30, 40});
  // One negative factor mirrors the model. A matrix doesn't tell which axis was mirrored, so the
  // test compares where a point ends up, not the angles and sizes.
  model->transform().setLocalScale({2, 3, -4});
  TransformHelper::SetLocalTransform(object->transform(), model->transform().localToWorld());
  const Vec3 point(5, 6, 7);
  EXPECT_LT(glm::distance(object->transform().toWorld(point), model->transform().toWorld(point)), 1e-3f);
}

}  // namespace
