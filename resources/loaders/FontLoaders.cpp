/*
 * Turns a binary stream into font descriptions. CustomFontLoader reads fonts with their glyphs and
 * then the one texture they share; FontConfigLoader reads names, sizes and characters without a
 * texture. The order of the reads is the file's layout, so unused values must be read as well.
 */
#include "resources/loaders/FontLoaders.h"

#include "resources/loaders/TextureLoader.h"

namespace client {

namespace {

// Bytes of an entry whose strings and lists are empty, for ReadCount(). A glyph has 2 for its
// name, 40 for ten integers, 1 for the flag and 32 for eight floats, together 75.
constexpr uint32_t kSmallestGlyph = 75, kSmallestFont = 16, kSmallestConfig = 12;

std::vector<std::string> ReadNames(KerrowStream& in) {
  std::vector<std::string> names(size_t(in.ReadCount(2, KerrowStream::kIsNone)));
  for (std::string& name : names) name = in.ReadString();
  return names;
}

CharacterInfo ReadCharacter(KerrowStream& in) {
  CharacterInfo info;
  info.index = in.ReadInt();
  const int32_t style = in.ReadInt();
  info.style = style >= 1 && style <= 3 ? FontStyle(style) : FontStyle::Normal;
  info.advance = float(in.ReadInt());
  for (int unused = 0; unused < 3; ++unused) in.ReadInt();  // the corners tell the same
  for (float* edge : {&info.maxX, &info.maxY, &info.minX, &info.minY}) *edge = float(in.ReadInt());
  const bool flipped = in.ReadBool();
  const Vec2 low = info.uvBottomLeft = in.ReadVector2(), high = info.uvTopRight = in.ReadVector2();
  // With low (0.1, 0.2) and high (0.3, 0.6) the bottom right is (0.3, 0.2) and the top left (0.1,
  // 0.6).
  info.uvBottomRight = {high.x, low.y};
  info.uvTopLeft = {low.x, high.y};
  if (flipped) std::swap(info.uvBottomRight, info.uvTopLeft);  // lies turned in the texture
  in.ReadVector4();
  return info;
}

}  // namespace

Steps CustomFontLoader::_Parse(int32_t) {
  for (int32_t left = m_stream->ReadCount(kSmallestFont); left > 0; --left) {
    FontData& font = *m_vFont.emplace_back(std::make_shared<FontData>());
    font.fontName = m_stream->ReadString();
    font.fontSize = m_stream->ReadInt();
    font.texName = m_stream->ReadString();
    font.fontNames = ReadNames(*m_stream);
    for (int32_t glyphs = m_stream->ReadCount(kSmallestGlyph, KerrowStream::kIsNone); glyphs > 0; --glyphs) {
      font.vName.push_back(m_stream->ReadString());
      font.vInfo.push_back(ReadCharacter(*m_stream));
    }
  }
  TextureLoader texture(m_sResourceName, m_stream, m_nHandle);
  co_await texture.Parse();
  // Taken out of the loader, which ends with this function, while the fonts go on pointing to the
  // texture.
  Texture2D* glyphs = texture.Release();
  if (!glyphs) Fail("Load texture fail in font(" + m_sResourceName + ")");
  for (const auto& font : m_vFont) font->tex = glyphs;
}

Steps FontConfigLoader::_Parse(int32_t) {
  m_vConfigData.clear();
  for (int32_t left = m_stream->ReadCount(kSmallestConfig); left > 0; --left) {
    FontConfigData& config = m_vConfigData.emplace_back();
    config.fontName = m_stream->ReadString();
    config.fontSize = m_stream->ReadInt();
    config.fontNames = ReadNames(*m_stream);
    config.chars = m_stream->ReadString();
  }
  // Nothing above waits, and without this line the function would be no coroutine.
  co_return;
}

}  // namespace client
