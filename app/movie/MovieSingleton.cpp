/*
 * Finds where a named movie is to be played from and hands that place to a player, either the
 * MovieView over the screen or the MovieDisplay in a part of a view. Both ways go through fileOf,
 * which first moves a finished download onto the copy and then picks the copy, the server's
 * address or the installed file. The view over the screen is cloned from its template when needed
 * and destroyed by finish, which then tells the scripts. Only this way keeps state here: the view
 * and the callback id of the latest PlayVideo.
 */
#include "app/movie/MovieSingleton.h"

#include "app/movie/MovieView.h"
#include "app/util/CommonUtil.h"
#include "app/util/HttpUtils.h"
#include "core/Classes.h"
#include "core/config/BuildConfig.h"
#include "engine/lua/CallBackManager.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/app/paths.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/object/clone.h"
#include "resources/ResourceSingleton.h"
#include "resources/ResourceSource.h"
#include "resources/tables/ResInfo.h"
#include "ui/views/UIResFacade.h"

namespace client {

namespace {

// None for a name that is no movie's: what is moved must not be another resource's file.
ResInfoPtr rowOf(const std::string& name) {
  const int32_t id = FeatureCsv::Table()->GetFeatureIdByName(name);
  ResourceSingleton* const resources = ResourceSingleton::Inst();
  // An id of 0 counts as an unknown name, and without a ResourceSingleton there is no row either.
  const ResInfoPtr row = id != 0 && resources ? resources->GetResInfo(id) : nullptr;
  return row && row->m_Type == eResType::eOriginMovie ? row : nullptr;
}

// The file is moved, not copied, so a download is taken over once. When the move fails, fileOf
// goes on with whatever copy there is.
void takeDownload(ResInfo& row, const std::string& copy) {
  try {
    if (const std::string& download = row.GetWritablePath(); fileExists(download)) moveFile(download, copy);
  } catch (const IoError& e) {
    logError(std::string("The downloaded movie is not used: ") + e.what());
  }
}

// For a movie "intro" of version 3 the file is "intro_v3" and the type's extension, placed behind
// the CDN address, "StreamingAssets" and the row's own m_Url.
std::string serverUrl(const ResInfo& row) {
  const std::string file = row.name() + "_v" + toText(row.m_Version) + ResType::Type2ExtString(row.m_Type);
  return CommonUtil::CombimePath({BuildConfig::CdnUrl, "StreamingAssets", row.m_Url, file});
}

struct MovieFile {
  std::string path;  // may be empty
  bool absolute;
};

// The download has to be taken before the copy is looked for, or an older copy would play once
// more and a first download would be missed.
MovieFile fileOf(const std::string& name) {
  const std::string copy = MovieSingleton::GetMovieWritePath(name);
  const ResInfoPtr row = rowOf(name);
  if (row) takeDownload(*row, copy);
  if (fileExists(copy)) return {copy, true};
  // A known movie that isn't among the first resources comes from the server in any client. In a
  // micro-client a name without a row gives an empty path, which MovieView::PlayMovie logs and
  // treats as the end.
  if (BuildConfig::isMicroend || (row && !ResourceSource::Inst().IsFirstRes(*row)))
    return {row ? serverUrl(*row) : "", true};
  return {"movie/" + name + ".mp4", false};
}

MovieDisplay* displayOf(int32_t fid, int32_t cid) {
  const SceneObject* const part = UIResFacade::GetObjByFindIdAndComponentID(fid, cid);
  return part ? part->get<MovieDisplay>() : nullptr;
}

MovieSingleton* instance() { return &MovieSingleton::Instance(); }

}  // namespace

MovieSingleton& MovieSingleton::Instance() {
  // Never deleted, so the `this` that PlayVideo puts into its callback stays valid until the
  // process ends.
  static auto* const one = new MovieSingleton;
  return *one;
}

// The "_v0" is fixed, whatever version the row has: "intro" always gives movie/intro_v0.mp4. A
// newer download therefore lands on the same file.
std::string MovieSingleton::GetMovieWritePath(const std::string& name) {
  return under(BuildConfig::GetWritePath(), "movie", name + "_v0.mp4");
}

void MovieSingleton::InitVideo(const std::string& name) {
  if (const std::string copy = GetMovieWritePath(name); !fileExists(copy))
    HttpUtils::Inst().DownloadFile(under(assetsFolder(), "movie", name + ".mp4"), copy, nullptr, false);
}

// --- Over the screen

void MovieSingleton::PlayVideo(const std::string& name, int32_t callbackId, bool canSkip, bool showBtn) {
  // The file is settled first, so a name that throws leaves the callback id of the running movie
  // as it was.
  const MovieFile file = fileOf(name);
  m_callbackId = callbackId;
  // A view that is still open is used again. Nothing here resets movieView after destroyNow, so
  // this counts on the Ref testing false once its object is gone.
  if (!movieView)
    if (const MovieView* original = builtIn().load<MovieView>("MovieView"))
      movieView = clone(original->object())->get<MovieView>();
  if (!movieView) return finish();
  // The movie can end within this call, when its path is empty or won't open, and finish then
  // destroys the view. Don't touch movieView after it.
  movieView->PlayMovie(file.path, file.absolute, [this] { finish(); }, canSkip, showBtn);
}

void MovieSingleton::SkipMovie() {
  if (movieView) movieView->SkipMovie();
}

// The view goes before the scripts are told. A script that answers by starting the next movie then
// gets a new view; in the other order that new movie would be destroyed here.
void MovieSingleton::finish() {
  if (movieView) destroyNow(movieView->owner());
  CallBackManager::CallOnVoiceDelegate(m_callbackId, VoiceDelegateVo{});
}

// --- In views

void MovieSingleton::PlayPlumaVideo(int32_t fid, int32_t cid, const std::string& name) {
  // The display is looked up first, so without one no download is moved either.
  if (MovieDisplay* display = displayOf(fid, cid)) {
    const MovieFile file = fileOf(name);
    display->play(file.path, file.absolute);
  }
}

void MovieSingleton::PlayPlumaVideoFullPath(int32_t fid, int32_t cid, const std::string& fullPath) {
  if (MovieDisplay* display = displayOf(fid, cid)) display->play(fullPath, true);
}

Delegate<void(const std::string& fullPath)> MovieSingleton::PlayPlumaVideoLater(int32_t fid, int32_t cid) {
  // Each request raises the display's counter and the answer remembers its own number. If two
  // requests get 1 and 2, the answer to the first finds 2 and does nothing, however late it comes.
  // The Ref is tested again in the answer because the display may be gone by then.
  const Ref<MovieDisplay> display = displayOf(fid, cid);
  return [display, turn = display ? ++display->asked : 0](const std::string& fullPath) {
    if (display && display->asked == turn) display->play(fullPath, true);
  };
}

void MovieSingleton::SetVidoVolume(float volume, int32_t fid, int32_t cid) {
  if (movieView) movieView->_player->setVolume(volume);
  // A display without a player of its own yet has the volume set on the MediaPlayer of its object,
  // which is added if need be.
  if (MovieDisplay* display = fid >= 1 ? displayOf(fid, cid) : nullptr)
    (display->player ? *display->player : display->object().findOrAdd<MediaPlayer>()).setVolume(volume);
}

void MovieSingleton::describe(ClassOf<MovieSingleton>& c) {
  using M = MovieSingleton;
  c.name("MovieSingleton").open("Inst", &instance).open("Instance", &instance);
  c.fn("GetMovieWritePath", &GetMovieWritePath).msg("SkipMovie", &M::SkipMovie);
  FOR_SCRIPTS(InitVideo, PlayVideo, PlayPlumaVideo, PlayPlumaVideoFullPath, SetVidoVolume);
}

}  // namespace client
