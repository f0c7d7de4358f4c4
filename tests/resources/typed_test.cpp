// Textures, shaders and fonts from bundles that are made here, and the table of animations.
#include "components/animation/AnimationClipData.h"
#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "core/tables/ShaderindexCsv.h"
#include "graphics/ShaderManager.h"
#include "graphics/TextureManager.h"
#include "platform/assets/bundle.h"
#include "platform/base/image.h"
#include "platform/base/pack.h"
#include "platform/classes.h"
#include "platform/gfx/anim/clip.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/text/font.h"
#include "platform/media/video.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "resources/tables/AnimationCsv.h"
#include "resources/types/AnimationResource.h"
#include "resources/types/CustomFontManager.h"
#include "resources/types/ErrorTex.h"
#include "resources/types/FontConfigResource.h"
#include "resources/types/FontResource.h"
#include "resources/types/ResinfoResource.h"
#include "resources/types/TextureResource.h"
#include "tests/resources/resource_world.h"

using namespace client;

namespace {

// They end after the resources.
struct Managers {
  TextureManager textures;
  ShaderManager shaders;
  CustomFontManager fonts;
};

// Managers is named before ResourceWorld, so it is built first and ends last. Resources that are
// let go in ResourceWorld's destructor can thus still reach the texture, shader and font managers;
// swapping the two bases would take that away.
class TypedResources : protected Managers, public ResourceWorld {
 protected:
  static void SetUpTestSuite() { registerPlatformClasses(); }

  // A resource whose file is a bundle of these files.
  void addBundle(int32_t id, eResType type, const std::vector<std::pair<std::string, Bytes>>& files) {
    addFile(id, type, bundle(files));
  }
  static Bytes bundle(const std::vector<std::pair<std::string, Bytes>>& files) {
    ZipWriter zip;
    for (const auto& [name, content] : files) zip.add(name, content);
    return zip.finish();
  }
  // Unlike add(), this writes the content as it is, uncompressed, and an empty content still makes
  // an empty file instead of none.
  void addFile(int32_t id, eResType type, const Bytes& content) {
    const auto row = std::make_shared<ResInfo>("res" + std::to_string(id), "typed/", 1, type, 0, id);
    table.AddRes(row);
    replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), content);
  }
  // 2 by 2 pixels of 4 bytes make 16; every channel has the shade, so reading r back tells which
  // picture it was.
  static Bytes picture(uint8_t shade) { return encodePng({2, 2, Bytes(16, shade)}); }
  ResourcePtr loadNow(int32_t id) {
    const ResourcePtr res = load(id);
    // A failed load ends too, so the caller has to look at the state or the instance.
    EXPECT_TRUE(framesUntil([&] { return res->IsLoadEnd(); }));
    return res;
  }
  template <class T>
  static T* instance(const ResourcePtr& res) {
    return InstanceAs<T>(res->InstantiateGameObjectAndCombine(0));
  }
};

TEST_F(TypedResources, TexturesAreSharedAndEndWithTheirResource) {
  // 2000 has another file before its pictures, 2002 no picture, 2003 no bundle and 2004 no file.
  // Shade 30 marks the error texture.
  addBundle(2000, eResType::eTex, {{"note.txt", ByteView("x").copy()}, {"a.png", picture(10)}, {"b.png", picture(20)}});
  addBundle(2001, eResType::eUITex, {{"a.png", picture(10)}});
  addBundle(2002, eResType::eTex, {{"note.txt", ByteView("no texture").copy()}});
  addFile(2003, eResType::eTex, ByteView("no bundle").copy());
  add(2004, eResType::eTex, "");
  addBundle(2005, eResType::eTex, {{"a.png", picture(10)}});
  addBundle(DataConfig::s_ErrorTexID, eResType::eTex, {{"pink.png", picture(30)}});
  loadTable();
  resources.OnEngineInitedAndProLoadResLoaded();

  const ResourcePtr res = loadNow(2000), ui = loadNow(2001);
  // A Ref does not keep its object alive; it turns empty when the object is destroyed, which the
  // last check relies on.
  const Ref<Texture2D> texture = instance<Texture2D>(res);
  ASSERT_TRUE(texture);
  EXPECT_EQ(texture->name(), "a") << "the first of its bundle";
  EXPECT_EQ(texture, instance<Texture2D>(res));
  bool isGone = false;
  // 2005 is given up inside its own callback and asked for again right after, and its bundle still
  // has to close.
  load(2005, [&](const ResourcePtr& loaded) { resources.UnLoadResource(loaded), isGone = true; });
  EXPECT_TRUE(framesUntil([&] { return isGone; }));
  load(2005);
  // Without the delay the bundles can close within the frames run here. The value is static, so it
  // is set back before the test goes on.
  Resource::s_fDelayUnloadAB = 0;
  EXPECT_TRUE(framesUntil([] { return !Bundle::withId("res2000") && !Bundle::withId("res2005"); }));
  Resource::s_fDelayUnloadAB = 2;
  EXPECT_TRUE(texture);
  EXPECT_NE(Bundle::withId("res2001"), nullptr) << "the interface's bundles stay open";

  EXPECT_EQ(loadNow(2002)->GetResState(), eResourceState::eNoFile);
  const ResourcePtr lost = loadNow(2003);
  const Ref<Texture2D> pink = instance<Texture2D>(lost), missing = instance<Texture2D>(loadNow(2004));
  for (const Ref<Texture2D>& one : {pink, missing}) {
    ASSERT_TRUE(one);
    EXPECT_EQ(one->getPixels32().at(0).r, 30);
  }
  // When the file comes, those who hold it already see it.
  replaceFile(ResInfo::s_readonlyPath + resources.GetResInfo(2004)->GetChangedShortPath(),
              bundle({{"a.png", picture(10)}}));
  // The missing file is tried again after a while. missing is still the object that had shade 30,
  // so the picture is exchanged inside it and its holders need no new pointer.
  pass(60);
  EXPECT_TRUE(framesUntil([&] { return missing->getPixels32().at(0).r == 10; }));

  resources.UnLoadResource(lost);
  resources.UnLoadResource(res);
  pass(1);
  pass(61);
  EXPECT_TRUE(lost->IsDestroyed() && res->IsDestroyed());
  EXPECT_FALSE(texture || pink);
}

// Its old address need not be there any more.
TEST_F(TypedResources, AMissingTextureIsAskedForAsTheLatestTableTells) {
  add(2000, eResType::eTex, "");
  loadTable();
  const ResourcePtr texture = loadNow(2000);
  ASSERT_TRUE(texture->IsStandIn());
  const auto updated = std::make_shared<ResInfo>("newer", "typed/", 2, eResType::eTex, 0, 2000);
  resources.GetResinfoMgr()->GetCsv()->AddRes(updated);
  // The file is there only under the new row's name and version, so a retry with the old row would
  // find nothing.
  replaceFile(ResInfo::s_readonlyPath + updated->GetChangedShortPath(), bundle({{"t.png", picture(9)}}));
  pass(60);
  EXPECT_TRUE(framesUntil([&] { return !texture->IsStandIn(); }));
}

TEST_F(TypedResources, ShadersComeFromTheirBundle) {
  tables.AddCSVCreate(eAllCSV::eShaderIndex, "shaderindex", ShaderindexCsv::CreateCSV);
  const auto index = tables.GetOrCreateCsv<ShaderindexCsv>(eAllCSV::eShaderIndex);
  // Links the number 33 to the name that shaders.tsv gives in the bundle. GetShader needs both, so
  // it answers null until the bundle is loaded.
  index->AddShaderCSV(std::make_shared<SHADERIND>(SHADERIND{"typed/plain", 33, 0, "typed/plain"}));
  shaders.PreLoadShader();
  addBundle(DataConfig::s_LoadShaderID, eResType::eShader,
            {{"shaders.tsv", ByteView("family\tplain\t\t\t\t\tO\n-\ttyped/plain\t\tplain\n").copy()},
             {"common.glsl", {}},
             {"plain.glsl", {}}});
  loadTable();
  EXPECT_EQ(shaders.GetShader(33), nullptr);
  const ResourcePtr res = loadNow(DataConfig::s_LoadShaderID);
  EXPECT_TRUE(res->IsLoaded());
  ASSERT_NE(shaders.GetShader(33), nullptr);
  EXPECT_EQ(shaders.GetShader(33)->name(), "typed/plain");
}

// A texture as platforms without bundles have it: four white pixels.
void writeTexture(KerrowStream& out) {
  out.WriteInt(ResourceToken::FLAG_TEXTURE_PARAM_TOKEN);
  out.WriteString("raw");
  for (const int32_t side : {2, 2}) out.WriteInt(side);
  out.WriteBool(false);
  for (const int32_t setting : {1, 0, int32_t(TextureFormat::RGBA32), 1}) out.WriteInt(setting);
  out.WriteInt(ResourceToken::FLAG_TEXTURE_DATA_TOKEN);
  // The length of the data that follows: 2 by 2 pixels of 4 bytes.
  out.WriteInt(16);
  out.Write(Bytes(16, 255));
  out.WriteInt(ResourceToken::FLAG_TEXTURE_END_TOKEN);
}

TEST_F(TypedResources, TexturesAreReadFromRawData) {
  resources.UnRegManager(eResType::eTex);
  resources.RegManager<RawTextureResource>(eResType::eTex, "tex", 1);
  KerrowStream out;
  writeTexture(out);
  const Bytes file = out.PopBuffer();
  addFile(2000, eResType::eTex, file);
  // Cut by 8 bytes, so the end token and the last pixels are missing.
  addFile(2001, eResType::eTex, Bytes(file.begin(), file.end() - 8));
  addFile(2002, eResType::eTex, {});
  loadTable();
  const ResourcePtr res = loadNow(2000);
  const Ref<Texture2D> texture = instance<Texture2D>(res);
  ASSERT_TRUE(texture);
  EXPECT_EQ(texture->getPixels32()[3].g, 255);
  EXPECT_EQ(instance<Texture2D>(res), texture.get());
  EXPECT_EQ(loadNow(2001)->GetResState(), eResourceState::eNoFile);
  EXPECT_EQ(loadNow(2002)->GetResState(), eResourceState::eNoFile);
  res->Destroy();
  EXPECT_FALSE(texture);
}

// A resource of class T with what `write` puts into its file.
template <class T>
std::shared_ptr<T> parsed(eResType type, const std::function<void(KerrowStream&)>& write) {
  // The resource is made and parsed directly, without a manager or a file on the disk. write has
  // to fill in exactly what T reads between the two tokens, and T has to be constructible from a
  // row.
  KerrowStream out;
  out.WriteInt(ResourceToken::FLAG_CUSTOMFONT_BEGGIN_TOKETN);
  write(out);
  out.WriteInt(ResourceToken::FLAG_CUSTOMFONT_END_TOKETN);
  const auto res = std::make_shared<T>(std::make_shared<ResInfo>("pixels", "font/", 1, type, 0, 62));
  res->SetStream(std::make_shared<KerrowStream>(UtilCompress::CompressInZlib(out.GetBuffer())));
  EXPECT_TRUE(res->LoadCustom());
  return res;
}

TEST_F(TypedResources, BitmapFontsHaveTheirSizes) {
  const auto res = parsed<VarnelFontResource>(eResType::eFont, [](KerrowStream& out) {
    out.WriteInt(2);
    for (const int32_t size : {6, 8}) {
      out.WriteString("Pixels");
      out.WriteInt(size);
      out.WriteString("");
      out.WriteInt(0);  // other names
      out.WriteInt(0);  // glyphs
    }
    writeTexture(out);
  });
  // Chooses the size of the next instance. 8 is in the file; 7 is not and gets a font of its own,
  // which is then kept.
  res->FontSize(8);
  Font* eight = instance<Font>(res);
  ASSERT_TRUE(eight);
  EXPECT_EQ(fonts.GetFontByFontName("pixels", 8), eight);
  res->FontSize(7);
  Font* seven = instance<Font>(res);
  EXPECT_NE(seven, eight);
  EXPECT_EQ(instance<Font>(res), seven) << "made once";
  const Ref<Material> material = &eight->material();
  res->Destroy();
  sweepDestroyed();
  EXPECT_TRUE(material == nullptr) << "it ends with its font";
  EXPECT_EQ(fonts.GetFontByFontName("pixels", 8), nullptr);
}

TEST_F(TypedResources, FontsSayWhatTheyPrepare) {
  const auto res = parsed<FontConfigResource>(eResType::eFontConfig, [](KerrowStream& out) {
    out.WriteInt(1);
    out.WriteString("brush");
    out.WriteInt(24);
    out.WriteInt(0);
    out.WriteString("你好");
  });
  const auto configs = res->InstantiateGameObjectAndCombine(0).shared<FontConfigs>();
  ASSERT_TRUE(configs && configs->size() == 1);
  (*configs)[0].CacheFont(Font::builtIn());
  // The entry names brush, but CacheFont works on the font it is given and takes size and
  // characters from the entry. Asking for the second character shows that more than the first was
  // prepared.
  CharacterInfo info;
  EXPECT_TRUE(Font::builtIn().characterInfo(U'好', info, 24));
}

TEST_F(TypedResources, FontsAreFoundByName) {
  // Needs the Noto CJK collection at this path on the machine. In the bundle it is Brush.ttc, and
  // the font is then found as brush in upper or lower case.
  addBundle(DataConfig::s_Font0, eResType::eFont,
            {{"Brush.ttc", readFile("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc")}});
  addBundle(DataConfig::s_Font1, eResType::eFont, {{"note.txt", ByteView("no font").copy()}});
  loadTable();
  const ResourcePtr res = loadNow(DataConfig::s_Font0);
  Font* font = instance<Font>(res);
  ASSERT_TRUE(font);
  // For a font from a bundle the size changes nothing: it is kept under size 0, and asking for 12
  // finds nothing.
  static_cast<FontResource&>(*res).FontSize(40);
  EXPECT_EQ(instance<Font>(res), font) << "one for all sizes";
  EXPECT_EQ(fonts.GetFontByFontName("BRUSH", 0), font);
  EXPECT_EQ(fonts.GetFontByFontName("brush", 12), nullptr);
  // Removes the name but not the font, so LoadFontByID can enter the same object again.
  fonts.UnloadFontByFontName("brush");
  EXPECT_EQ(fonts.GetFontByFontName("brush", 0), nullptr);
  EXPECT_TRUE(fonts.LoadFontByID(DataConfig::s_Font0, {}));
  EXPECT_EQ(fonts.GetFontByFontName("brush", 0), font) << "whoever asks again has it again";
  EXPECT_EQ(loadNow(DataConfig::s_Font1)->GetResState(), eResourceState::eNoFile);
  fonts.AddFont("other", 0, &Font::builtIn(), res);

  const auto updated = std::make_shared<ResInfo>(*res->GetResInfo());
  updated->m_Version = 2;
  // The row is handed over directly, with version 2, and the manager makes a second resource
  // beside the old one of the same id.
  const ResourcePtr newer = resources.GetManager(eResType::eFont)->LoadResource(updated, false);
  EXPECT_NE(newer, res) << "it counts at once";
  fonts.AddFont("brush", 0, &Font::builtIn(), newer);
  // brush has passed to newer by now, so the entry that res still has is other, and that one goes.
  res->Destroy();
  EXPECT_EQ(fonts.GetFontByFontName("brush", 0), &Font::builtIn()) << "the name is the newer one's";
  EXPECT_EQ(fonts.GetFontByFontName("other", 0), nullptr);
  // Now newer has both names. Its end removes brush and leaves other, so a further name can
  // outlive its resource.
  fonts.AddFont("other", 0, &Font::builtIn(), newer);
  newer->Destroy();
  EXPECT_EQ(fonts.GetFontByFontName("brush", 0), nullptr);
  EXPECT_EQ(fonts.GetFontByFontName("other", 0), &Font::builtIn()) << "only its first name goes with it";
}

// With isUpdate one static table is read again, for which ForceReload is needed once it has been
// loaded. Without it a second table is parsed beside the first.
void loadAnimations(const std::string& more = "", bool isUpdate = true) {
  static AnimationCsv installed;  // which an update reads again
  AnimationCsv another, &csv = isUpdate ? installed : another;
  if (isUpdate) csv.ForceReload();
  // Number 9 has no name and is passed over, so the numbers end at 3 and the count, with 0
  // included, is 4. The loop column takes TRUE as well as 1.
  ASSERT_EQ(csv.LoadByString("c\n控制列,动作ID,动作名,循环\n,AnimID,AniName,Loop\n,int,string,bool\n\n"
                             ",1,stand,TRUE\n,9,,1\n,2,run,1\n,3,attack,0\n" +
                             more),
            eCsvErrorInfo::eNone);
}

// A clip in which the object moves along x for half a second.
AnimationClipData slide() {
  AnimationClipData clip;
  clip._name = "slide";
  // From 0 to 1 in 0.5 seconds is a slope of 2, which is also each key's tangent, so the curve is
  // a straight line: at 0.25 seconds x is 0.5.
  clip._curves.push_back({._mainName = "transform",
                          ._propertyName = "m_LocalPosition.x",
                          ._keyFrame = {{0, 0, 2, 2}, {0.5f, 1, 2, 2}},
                          ._mainType = 1});
  return clip;
}

TEST_F(TypedResources, AnimationsKnowTheirLengthBeforeTheyLoad) {
  loadAnimations();
  constexpr int32_t stand = 50000001, run = 50000002, attack = 50000003, damaged = 50000004;
  KerrowStream file;
  slide().Save(file);
  const std::string bytes(file.GetBuffer().text());
  // m_ResExr carries the animation's number in its top byte and the length in milliseconds below:
  // attack is 3 << 24 | 500, read as number 3 and 0.5 seconds.
  for (const auto& [id, animation] : {std::pair(stand, 1), std::pair(run, 2), std::pair(attack, 3)})
    add(id, eResType::eAnim, bytes)->m_ResExr = animation << 24 | 500;
  add(damaged, eResType::eAnim, bytes.substr(0, 70));
  loadTable();

  // Nothing but the table has been loaded, so the lengths come from the rows. A looping animation
  // has 10000000 as its life, while its clip still has 0.5; an unknown id gives 0.
  EXPECT_EQ(AnimationResource::GetAnimationLife(attack), 0.5f);
  EXPECT_EQ(AnimationResource::GetAnimationLife(run), 10000000) << "it repeats";
  EXPECT_EQ(AnimationResource::GetAnimationClipLife(run), 0.5f);
  EXPECT_EQ(AnimationResource::GetAnimationLife(7), 0);

  // The last argument names the stand animation, which becomes a need of attack and is loaded by
  // the time attack has ended loading.
  const ResourcePtr res = resources.LoadResourceByID(attack, {}, 2, 0, stand);
  ASSERT_TRUE(framesUntil([&] { return res->IsLoadEnd(); }));
  EXPECT_EQ(static_cast<AnimationResource&>(*res).GetAnimationIndex(), 3);
  ASSERT_TRUE(res->GetNeedResource(stand)) << "what a figure does when it does nothing comes first";
  EXPECT_TRUE(res->GetNeedResource(stand)->IsLoaded());
  auto* clip = instance<AnimationClip>(res);
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip, instance<AnimationClip>(res));
  const Ref<SceneObject> figure = SceneObject::make("figure");
  clip->sample(*figure, 0.25f);
  EXPECT_FLOAT_EQ(figure->transform().localPosition().x, 0.5f);
  EXPECT_EQ(loadNow(damaged)->GetResState(), eResourceState::eNoFile);
}

// Works without the fixture, since the answers come from static lists that loadAnimations fills.
// The reload at the start replaces what earlier tests left there.
TEST(AnimationCsv, KnowsNumbersAndNames) {
  loadAnimations();
  EXPECT_EQ(AnimationCsv::GetAnimationCount(), 4);
  EXPECT_EQ(AnimationCsv::s_MaxAnimationNums, 4);
  EXPECT_EQ(AnimationCsv::GetAnimIndex("run"), 2);
  EXPECT_EQ(AnimationCsv::GetAnimIndex("swim"), 0);
  EXPECT_EQ(AnimationCsv::GetStandAnimIndex(), 1);
  EXPECT_EQ(AnimationCsv::GetAnimNameByIndex(3), "attack");
  // 4 is past the end and falls back to stand, while an unknown name gives 0.
  EXPECT_EQ(AnimationCsv::GetAnimNameByIndex(4), "stand");
  EXPECT_TRUE(AnimationCsv::IsLoop(1) && AnimationCsv::IsLoop("run"));
  EXPECT_FALSE(AnimationCsv::IsLoop(3) || AnimationCsv::IsLoop(-1) || AnimationCsv::IsLoop(4));

  AnimationCsv csv;
  csv.ReCreateCSVTitle();
  csv._Save(true);
  EXPECT_EQ(csv.Csv().GetData(2, AnimationCsv::idx_AniName), "attack");
  EXPECT_FALSE(csv.Csv().GetBoolData(2, AnimationCsv::idx_Loop));

  // A second table does not lengthen the lists, so 4 still falls back to stand. The same row given
  // as an update does count.
  loadAnimations(",4,swim,0\n", false);
  EXPECT_EQ(AnimationCsv::GetAnimNameByIndex(4), "stand") << "figures' lists are no longer";
  loadAnimations(",4,swim,0\n");
  EXPECT_EQ(AnimationCsv::GetAnimNameByIndex(4), "swim");
}

TEST_F(TypedResources, AVideoIsACopyForEachHolder) {
  const auto row = std::make_shared<ResInfo>("logo", "video/", 1, eResType::eVideo, 0, 10000001);
  table.AddRes(row);
  ZipWriter zip;
  zip.add("logo.webm", readFile("assets/resources/start/logo.webm"));
  replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), zip.finish());
  loadTable();
  const ResourcePtr res = loadNow(10000001);
  // Textures hand out one shared object; a video gives a new clip for each request, and each is
  // given back through DestroyGameObject.
  VideoClip *one = instance<VideoClip>(res), *other = instance<VideoClip>(res);
  ASSERT_TRUE(one && other);
  EXPECT_NE(one, other);
  EXPECT_GT(one->width(), 0);
  for (VideoClip* clip : {one, other}) res->DestroyGameObject(clip);
}

TEST_F(TypedResources, SomethingStandsInForMissingTextures) {
  EngineQualitySet::s_OpenRunTimerDistortion = true;
  for (const int32_t id : {DataConfig::s_ErrorTexID, DataConfig::s_TransparentTexID, DataConfig::s_SceneBlackID,
                           DataConfig::s_FootShadowID, DataConfig::s_DefaultTexID, DataConfig::s_DistortionID,
                           DataConfig::s_DistortionAID})
    addBundle(id, eResType::eTex, {{"t.png", picture(uint8_t(id))}});
  loadTable();
  resources.OnEngineInitedAndProLoadResLoaded();
  // The textures arrive over several frames. The wait is for two of them; the checks below expect
  // the others to be there by then.
  EXPECT_TRUE(framesUntil([&] { return ErrorTex::GetErrorTex("white") && textures.AlphaDistortionTexture; }));
  for (const char* key : {"pink", "transparent", "block"}) EXPECT_TRUE(ErrorTex::GetErrorTex(key)) << key;
  EXPECT_TRUE(textures.NormalDistortionTexture);
  EXPECT_EQ(resources.s_gUIFontRootTransform->parent(), &resources.s_gResourceRootGameObject->transform());
  EngineQualitySet::s_OpenRunTimerDistortion = false;
}

}  // namespace
