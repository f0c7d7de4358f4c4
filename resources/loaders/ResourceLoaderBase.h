// ResourceLoaderBase: reads one asset from a token file: a number, what belongs to it, the next number, up to the
// loader's end token.
//
//   MeshLoader loader(name, stream, true);
//   loader.ProceedParsing(0, 0);                        // all of it
//   if (loader.IsVaild()) ...
//
// Without "at once" it stops when the frame's time is up, and is called again in the next frame until it answers true.
//
// A loader says what an asset is made of:
//
//   Steps SoundLoader::_Parse(int32_t token) {
//     if (token != FLAG_SOUND_TOKEN) UnknownToken(token);
//     const int32_t count = m_stream->ReadCount(kSmallest);
//     for (int32_t i = 0; i < count; ++i) {
//       ...
//       co_await Pause();
//     }
//   }
//
// It checks every number before it uses it. What must be called on the main thread says so.
#pragma once

#include <string>

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/number.h"
#include "resources/Resource.h"
#include "resources/loaders/ResourceToken.h"
#include "resources/loaders/Steps.h"

namespace client {

class ResourceLoaderBase : public ResourceToken {
 public:
  // The stream stays as it is; a loader within another one shares it.
  ResourceLoaderBase(std::string sResourceName, StreamPtr stream, bool bParseAtOnce)
      : m_sResourceName(std::move(sResourceName)), m_stream(std::move(stream)), m_bParseAtOnce(bParseAtOnce) {}

  // Reads on. True when it has finished or failed; false when `timeout` seconds have passed since lastFrameTime, which
  // it looks at after each step. A fault of the asset is logged. Data that end too soon or can't be throw an error,
  // too.
  bool ProceedParsing(double lastFrameTime, float timeout);
  bool IsVaild() const { return m_bIsVaild; }
  bool IsFinifshed() const { return m_bParseFinished; }

  // For a loader that comes upon this asset within its own.
  Steps Parse();

 protected:
  virtual int32_t EndToken() const = 0;
  // Reads what belongs to a token.
  virtual Steps _Parse(int32_t token) = 0;
  // At the end token: fails when the parts don't fit together.
  virtual void ParseFinish() {}

  int32_t ReadToken();
  // A place to stop, unless all is read at once.
  Steps::Pause Pause(bool needed = true) const { return Steps::Pause(needed && !m_bParseAtOnce); }
  // A stream within this one, without a copy: it lives as long as this one is open.
  KerrowStream ReadInner();

  // The asset is no good.
  struct Failed : BadData {
    using BadData::BadData;
  };
  [[noreturn]] static void Fail(const std::string& why);
  [[noreturn]] void UnknownToken(int32_t token) const;

  const std::string m_sResourceName;  // for messages
  const StreamPtr m_stream;
  const bool m_bParseAtOnce;
  int32_t m_version = 0;  // of the format, as the file last said

 private:
  [[noreturn]] static void SendEOFError();

  Steps m_steps;
  bool m_bIsVaild = true, m_bParseFinished = false;
};

}  // namespace client
