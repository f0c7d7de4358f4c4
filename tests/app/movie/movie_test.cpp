#include "app/movie/MovieSingleton.h"
#include "app/movie/MovieView.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/object/find.h"
#include "tests/app/stage_world.h"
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
  ~Movies() override { BuildConfig::isMicroend = false; }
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
  for (int i = 0; i < 2000 && !fileExists(copy); ++i) frame(), sleepFor(0.002);
  EXPECT_TRUE(readFile(copy) == mp4());

  const auto movie = std::make_shared<ResInfo>("intro", "movie/", 3, eResType::eOriginMovie, 0, 11000001);
  const auto model = std::make_shared<ResInfo>("hero", "models/", 3, eResType::eModel, 0, 20000001);
  CsvWrapperManager& tables = *CsvWrapperManager::Inst();
  tables.AddCSVCreate(eAllCSV::eFeatureInfo, "featureinfo", FeatureCsv::CreateCSV);
  const auto features = tables.GetOrCreateCsv<FeatureCsv>(eAllCSV::eFeatureInfo);
  features->Csv().LoadStreamByString(TableTitles({"ResName:string", "ResID:int", "Color:string"}) +
                                     ",intro,11000001,\n,hero,20000001,\n");
  features->_Load();
  const Bytes newer = makeMovie(".mp4", 0.5);
  for (const ResInfoPtr& row : {movie, model}) {
    tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo)->AddRes(row);
    replaceFile(row->GetWritablePath(), newer, false);
  }
  run("movies.PlayVideo('hero', tell 'hero', true, false) movies.PlayVideo('intro', tell 'intro', true, false)"
      "movies.SkipMovie()");
  EXPECT_EQ(told(2), "hero,intro");
  EXPECT_TRUE(readFile(copy) == newer);
  EXPECT_TRUE(fileExists(model->GetWritablePath())) << "it is no movie";
  errors.clear();
}

TEST_F(Movies, AViewShowsOne) {
  open("view", "cinema");
  run("movies.PlayPlumaVideo(view.findId, 0, 'intro') movies.SetVidoVolume(0.5, view.findId, view.screen.id)"
      "movies.PlayPlumaVideo(view.findId, view.screen.id, 'intro')");
  UITexture& screen = *findActiveComponents<UITexture>().at(0);
  for (int i = 0; i < 2000 && !screen.GetMainTexture(); ++i) frame(), sleepFor(0.002);
  const MediaPlayer& player = *screen.object().get<MediaPlayer>();
  EXPECT_TRUE(screen.GetMainTexture() && screen.GetMainTexture() == player.texture());
  EXPECT_EQ(player.volume(), 0.5f);
  errors.clear();
}

}  // namespace
}  // namespace client
