/*
 * Moves single values between records and the two kinds of stream, and gives records their loading
 * and saving. Each of those four functions makes a short-lived reader or writer and hands it to
 * the record's fields(), which calls it back for the values.
 */
#include "effects/records/ElementFields.h"

#include <cmath>

#include "core/streams/KerrowStream.h"
#include "core/text/ElementKerrowText.h"

namespace client {

template <class Stream>
constexpr ElementFields::Form kForm =
    std::is_same_v<Stream, KerrowStream> ? ElementFields::Form::Binary : ElementFields::Form::Text;

template <class Stream>
ElementReader<Stream>::ElementReader(Stream& stream)
    : ElementFields(kForm<Stream>, true, ELEMENT_GLOBAL_DATA::s_dataVersion), m_stream(stream) {}

// The value has been read by the time this runs, so the check follows the read, and a throw leaves
// the member unchanged. Only the binary stream is asked.
template <class Stream>
template <class T>
T ElementReader<Stream>::whole(T value) const {
  if constexpr (kForm<Stream> == Form::Binary)
    if (m_stream.Overrun() || m_stream.IsInvalild()) throw BadData("the data ends too early");
  return value;
}

template <class Stream>
void ElementReader<Stream>::operator()(const char* name, bool& value) {
  value = whole(m_stream.ReadBool());
}
template <class Stream>
void ElementReader<Stream>::operator()(const char* name, int32_t& value) {
  value = whole(m_stream.ReadInt());
}
template <class Stream>
void ElementReader<Stream>::operator()(const char* name, uint32_t& value) {
  value = whole(m_stream.ReadUInt());
}
template <class Stream>
void ElementReader<Stream>::operator()(const char* name, float& value) {
  value = whole(m_stream.ReadFloat());
  // Infinity passes. The parts of a vector or colour carry the member's name and are checked as
  // well; values without a name aren't.
  if (std::isnan(value) && *name) throw BadData(std::string(name) + " is no number");
}
template <class Stream>
void ElementReader<Stream>::operator()(const char* name, std::string& value) {
  value = whole(m_stream.ReadString());
}

// The version is 39 whatever was loaded, so a condition such as f.version >= 31 holds and the
// newer fields go out.
template <class Stream>
ElementWriter<Stream>::ElementWriter(Stream& stream)
    : ElementFields(kForm<Stream>, false, ELEMENT_GLOBAL_DATA::s_curVersion), m_stream(stream) {}

// The members are defined in this file, so another type of stream needs lines of its own here.
template class ElementReader<KerrowStream>;
template class ElementReader<ElementKerrowText>;
template class ElementWriter<KerrowStream>;
template class ElementWriter<ElementKerrowText>;

// Takes a temporary, which couldn't bind to the plain reference that fields() wants; the named f
// can.
static void visit(ELEMENTSTREAMDATA& record, ElementFields&& f) { record.fields(f); }

// For an element, marker and type must have been taken off the stream before, as LoadAndNew does.
void ELEMENTSTREAMDATA::Load(KerrowStream& stream) { visit(*this, ElementReader(stream)); }
void ELEMENTSTREAMDATA::LoadFromTxt(ElementKerrowText& text) { visit(*this, ElementReader(text)); }
void ELEMENTSTREAMDATA::Save(KerrowStream& stream) { visit(*this, ElementWriter(stream)); }
void ELEMENTSTREAMDATA::SaveToTxt(ElementKerrowText& text) { visit(*this, ElementWriter(text)); }

}  // namespace client
