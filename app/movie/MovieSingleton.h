// MovieSingleton: plays movies by their names, over the whole screen or in a view. Main thread.
//
//   MovieSingleton::Instance().PlayVideo("intro", callbackId, true, false);
//
// A movie is its copy in the write path, which a newer download replaces; without a copy it is movie/NAME.mp4 of the
// installation, or in micro-clients the content server's file. A name that leads out of these folders throws BadData.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/object/object.h"
#include "platform/object/ref.h"

namespace client {

class MovieView;

class MovieSingleton {
 public:
  static MovieSingleton& Instance();

  static std::string GetMovieWritePath(const std::string& name);
  // Begins to make the copy, unless it is there.
  static void InitVideo(const std::string& name);

  // The scripts hear of its end under this id, also when it is skipped or fails, but not when another takes its place.
  void PlayVideo(const std::string& name, int32_t callbackId, bool canSkip, bool showBtn);
  void SkipMovie();

  // In the MovieDisplay of that part of a view; nothing happens without one.
  static void PlayPlumaVideo(int32_t fid, int32_t cid, const std::string& name);
  static void PlayPlumaVideoFullPath(int32_t fid, int32_t cid, const std::string& fullPath);
  // For one that has to be fetched first: the answer plays it, unless another one was asked for there meanwhile.
  static Delegate<void(const std::string& fullPath)> PlayPlumaVideoLater(int32_t fid, int32_t cid);

  // Of the movie over the screen and, with a find id above 0, of that part's.
  void SetVidoVolume(float volume, int32_t fid, int32_t cid);

  static void describe(ClassOf<MovieSingleton>& c);

 private:
  void finish();

  Ref<MovieView> movieView;
  int32_t m_callbackId = 0;
};

}  // namespace client
