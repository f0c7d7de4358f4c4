/*
 * Runs a parse in slices. ProceedParsing is called until it gives true and resumes Parse, which
 * hands each token to the subclass's _Parse until the end token comes.
 */
#include "resources/loaders/ResourceLoaderBase.h"

#include "core/GF.h"

namespace client {

bool ResourceLoaderBase::ProceedParsing(double lastFrameTime, float timeout) {
  if (!m_steps) m_steps = Parse();
  try {
    // The clock is looked at after a step, so each call gets on even with a timeout of 0.
    while (!m_steps.Go())
      if (GF::Seconds() - lastFrameTime >= timeout) return false;
  } catch (const Failed&) {
    m_bIsVaild = false;
  } catch (const std::exception&) {
    m_bIsVaild = false;
    throw;
  }
  // Over, but not necessarily well: Failed also ends here, with m_bIsVaild false.
  return true;
}

Steps ResourceLoaderBase::Parse() {
  for (int32_t token; (token = ReadToken()) != EndToken();) {
    // Something must follow a token that isn't the end token.
    if (m_stream->GetRest() == 0) SendEOFError();
    if (token == FLAG_VERSION_TOKEN)
      m_version = m_stream->ReadInt();
    else
      co_await _Parse(token);
    co_await Pause();
  }
  // If this throws, the loader doesn't count as finished.
  ParseFinish();
  m_bParseFinished = true;
}

// A number that was cut short reads as something else, so this must be known before the token is looked at.
int32_t ResourceLoaderBase::ReadToken() {
  const int32_t token = m_stream->ReadInt();
  if (m_stream->Overrun()) SendEOFError();
  return token;
}

KerrowStream ResourceLoaderBase::ReadInner() {
  const int32_t size = m_stream->ReadCount(1);
  return KerrowStream::Over(m_stream->ReadView(uint32_t(size)));
}

void ResourceLoaderBase::SendEOFError() { throw BadData("Unexpected end of file"); }

void ResourceLoaderBase::Fail(const std::string& why) {
  LDebug::Error(why);
  throw Failed(why);
}

void ResourceLoaderBase::UnknownToken(int32_t token) const {
  Fail("未知Token" + toText(token) + " 资源" + m_sResourceName);
}

}  // namespace client
