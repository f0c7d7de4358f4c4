// A movie is its .mp4 file as it is. Scripts find it by the row's name, in the folder "movie".
#include "demo/pack/types/Types.h"
#include "platform/io/file.h"

namespace client {

Bytes PackMovie(PackJob& job) {
  if (job.row.m_Url != "movie/") throw job.wrong("the folder of a movie's row is \"movie\"");
  Bytes file = readFile(job.source);
  if (file.size() < 8 || ByteView(file).text().substr(4, 4) != "ftyp") throw job.wrong("a movie is an .mp4 file");
  return file;
}

}  // namespace client
