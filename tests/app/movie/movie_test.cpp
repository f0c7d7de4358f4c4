#include "app/movie/MovieSingleton.h"
#include "app/movie/MovieView.h"
#include "core/streams/KerrowStream.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/object/find.h"
#include "resources/ResourceSource.h"
#include "tests/app/stage_world.h"
#include "tests/local_server.h"
#include "tests/platform/media/made_files.h"
#include "ui/sprites/UITexture.h"

namespace client {
namespace {

const bool added = ViewSources::more()
                       .emplace("cinema", R"({"UIPanel": {}, "bind": true, "children": [
    {"name": "screen", "bind": "UITexture", "UITexture": {}, "UIMovieDisplay": {}}]})")
                       .second;

class Movies : public StageWorld {
 protected:
  static void SetUpTestSuite() { registerAppClasses(); }
  Movies() {
    replaceFile(installed + "/movie/intro.mp4", mp4(), false);
    run("movies = luaBridge.manager.MovieBridgeManager");
  }
  ~Movies() override {
    BuildConfig::isMicroend = false;
    BuildConfig::CdnUrl.clear();
  }
  template <class Done>
  bool eventually(Done done) {
    for (int i = 0; i < 10'000 && !done(); ++i) frame(), sleepFor(0.002);
    return done();
  }
  // The movie "intro" and the model "hero".
  static std::vector<ResInfoPtr> addRows() {
    const std::vector rows{std::make_shared<ResInfo>("intro", "movie/", 3, eResType::eOriginMovie, 0, 11000001),
                           std::make_shared<ResInfo>("hero", "models/", 3, eResType::eModel, 0, 20000001)};
    CsvWrapperManager& tables = *CsvWrapperManager::Inst();
    tables.AddCSVCreate(eAllCSV::eFeatureInfo, "featureinfo", FeatureCsv::CreateCSV);
    const auto features = tables.GetOrCreateCsv<FeatureCsv>(eAllCSV::eFeatureInfo);
    features->Csv().LoadStreamByString(TableTitles({"ResName:string", "ResID:int", "Color:string"}) +
                                       ",intro,11000001,\n,hero,20000001,\n");
    features->_Load();
    for (const ResInfoPtr& row : rows) tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->AddRes(row);
    return rows;
  }
  static MovieView* view() {
    const auto all = findActiveComponents<MovieView>();
    return all.empty() ? nullptr : all[0];
  }
};

TEST_F(Movies, HoweverItEndsTheScriptsHearOfItOnce) {
  run("movies.PlayVideo('intro', tell 'replaced', true, false) movies.PlayVideo('intro', tell 'seen', false, true)");
  EXPECT_TRUE(!view()->skipBtn->object().active() && view()->btnContainer->active());
  EXPECT_EQ(told(1), "seen");
  EXPECT_FALSE(view());

  run("movies.PlayVideo('intro', tell 'skipped', true, false) movies.SetVidoVolume(0.25, 0, 0)");
  EXPECT_EQ(view()->_player->volume(), 0.25f);
  view()->skipBtn->clicked();
  run("movies.SkipMovie()");
  EXPECT_EQ(told(1), "skipped");

  run("movies.PlayVideo('missing', tell 'missing', true, false)");
  EXPECT_EQ(told(1), "missing");
  BuildConfig::isMicroend = true;
  run("movies.PlayVideo('intro', tell 'unknown', true, false)");
  EXPECT_FALSE(view());
  EXPECT_EQ(told(1), "unknown");
  EXPECT_TRUE(refuses("movies.PlayVideo('../intro', 1, true, false)") && refuses("movies.InitVideo('../../x')"));
  errors.clear();
}

TEST_F(Movies, ADownloadReplacesTheCopy) {
  const std::string copy = MovieSingleton::GetMovieWritePath("intro");
  run("movies.InitVideo('intro')");
  eventually([&] { return fileExists(copy); });
  EXPECT_TRUE(readFile(copy) == mp4());

  const std::vector<ResInfoPtr> rows = addRows();
  const Bytes newer = makeMovie(".mp4", 0.5);
  for (const ResInfoPtr& row : rows) replaceFile(row->GetWritablePath(), newer, false);
  run("movies.PlayVideo('hero', tell 'hero', true, false) movies.PlayVideo('intro', tell 'intro', true, false)"
      "movies.SkipMovie()");
  EXPECT_EQ(told(2), "hero,intro");
  EXPECT_TRUE(readFile(copy) == newer);
  EXPECT_TRUE(fileExists(rows[1]->GetWritablePath())) << "it is no movie";
  errors.clear();
}

TEST_F(Movies, AViewShowsOne) {
  open("view", "cinema");
  run("movies.PlayPlumaVideo(view.findId, 0, 'intro') movies.SetVidoVolume(0.5, view.findId, view.screen.id)"
      "movies.PlayPlumaVideo(view.findId, view.screen.id, 'intro')");
  UITexture& screen = *findActiveComponents<UITexture>().at(0);
  eventually([&] { return screen.GetMainTexture(); });
  const MediaPlayer& player = *screen.object().get<MediaPlayer>();
  EXPECT_TRUE(screen.GetMainTexture() && screen.GetMainTexture() == player.texture());
  EXPECT_EQ(player.volume(), 0.5f);

  // It goes on when the view comes back, and begins on a page that is filled before it is shown.
  run("View.hide(view)");
  frame();
  EXPECT_FALSE(player.playing());
  run("movies.PlayPlumaVideo(view.findId, view.screen.id, 'intro') View.show(view)");
  EXPECT_TRUE(eventually([&] { return player.playing(); }));

  Texture* own = create<Texture2D>(4, 4);
  screen.SetMainTexture(own);
  run("movies.PlayPlumaVideo(view.findId, view.screen.id, 'missing')");
  frame();
  EXPECT_EQ(screen.GetMainTexture(), own);
  errors.clear();
}

TEST_F(Movies, ThePictureAndItsButtonFitEveryResolution) {
  run("movies.PlayVideo('intro', tell 'seen', true, false)");
  ASSERT_TRUE(eventually([] { return view()->_player->texture(); }));
  view()->_player->stop();
  const Vec2 movie(view()->_player->texture()->width(), view()->_player->texture()->height());
  const std::pair<Vec2, Vec2> corners[] = {
      {{1000, 750}, {500, 281.25f}}, {{1700, 720}, {640, 360}}, {{320, 180}, {160, 90}}};
  for (const auto& [screen, corner] : corners) {
    setResolution(int(screen.x), int(screen.y), false);
    frame(), frame();
    const Vec2 shown = view()->_player->object().get<startui::Rectangle>()->extent();
    EXPECT_FLOAT_EQ(std::max(shown.x / screen.x, shown.y / screen.y), 1);
    EXPECT_FLOAT_EQ(shown.x / shown.y, movie.x / movie.y);
    EXPECT_EQ(view()->skipBtn->object().get<startui::Rectangle>()->anchoredPosition(), corner);
  }
  run("movies.SkipMovie()");
  EXPECT_EQ(told(1), "seen");
  errors.clear();
}

TEST_F(Movies, AMicroClientPlaysFromItsServer) {
  LocalServer server;
  BuildConfig::CdnUrl = server.url("");
  BuildConfig::isMicroend = true;
  addRows();
  run("movies.PlayVideo('intro', tell 'not there', true, false)");
  EXPECT_EQ(told(1), "not there");
  EXPECT_TRUE(loggedError("does not play"));
  server.serve("/StreamingAssets/movie/intro_v3.mp4", std::string(ByteView(mp4()).text()));
  run("movies.PlayVideo('intro', tell 'seen', true, false)");
  EXPECT_TRUE(eventually([] { return !view() || view()->_player->texture(); }) && view());
  EXPECT_EQ(told(1), "seen");
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(Movies, OneThatWasNotInstalledPlaysFromTheServer) {
  struct NotInstalled : ResourceSource {
    bool HelpMe(const ResourcePtr&) override { return false; }
    bool IsFirstRes(const ResInfo&) override { return false; }
  };
  LocalServer server;
  BuildConfig::CdnUrl = server.url("");
  addRows();
  server.serve("/StreamingAssets/movie/intro_v3.mp4", std::string(ByteView(mp4()).text()));
  ResourceSource::SetInst(std::make_unique<NotInstalled>());
  run("movies.PlayVideo('intro', tell 'seen', true, false)");
  ResourceSource::SetInst(nullptr);
  EXPECT_TRUE(eventually([] { return !view() || view()->_player->texture(); }) && view());
  EXPECT_EQ(told(1), "seen");
  EXPECT_FALSE(server.requests().empty());
}

TEST_F(Movies, ASkinsMovieIsFetchedAndShownIfItsViewIsStillThere) {
  LocalServer server;
  BuildConfig::CdnUrl = server.url("");
  KerrowStream list(Bytes(), false);
  list.WriteString(""), list.WriteInt(1);
  list.WriteInt(1), list.WriteString("7"), list.WriteString("blue");
  list.WriteInt(3);
  for (const std::string name : {"a", "b", "c"}) {
    list.WriteString("blue/" + name + ".mp4"), list.WriteString("md5"), list.WriteInt(2);
    server.serve("/zoket/blue/" + name + "_2.mp4", std::string(ByteView(mp4()).text()));
  }
  replaceFile(written + "/skin.bytes", list.PopBuffer(), false);
  open("view", "cinema");
  run("common = luaBridge.EngineBridge.CommonBridge common.SkinInit('7')"
      "function play(file) return common.SkinPlayVideo(view.findId, view.screen.id, file) end");
  EXPECT_TRUE(is("play 'a.mp4' and play 'none.mp4'"));
  UITexture& screen = *findActiveComponents<UITexture>().at(0);
  EXPECT_TRUE(eventually([&] { return screen.GetMainTexture(); }));

  run("play 'c.mp4' movies.PlayPlumaVideo(view.findId, view.screen.id, 'intro')");
  const auto& display = *findActiveComponents<UIMovieDisplay>().at(0);
  const int32_t asked = display.asked;
  EXPECT_TRUE(eventually([&] { return fileExists(written + "/zoket/blue/c_2.mp4"); }));
  wait(0.3);
  EXPECT_EQ(display.asked, asked) << "another one plays there by now";

  run("play 'b.mp4' View.close(view)");
  EXPECT_TRUE(eventually([&] { return fileExists(written + "/zoket/blue/b_2.mp4"); }));
  wait(0.3);
  EXPECT_TRUE(findActiveComponents<MediaPlayer>().empty());
  errors.clear();
}

}  // namespace
}  // namespace client
