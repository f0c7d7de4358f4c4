/*
 * Finds the number of the shader that replaces a given one for another way of drawing, such as
 * shadows, transparency or grey. Irregular pairs stand in constant tables that find searches; the
 * transparent families are computed by adding an offset to the numbers 1 to 8. A number without a
 * replacement mostly gives 0, but the shadow texture index and the distortion shader have
 * fallbacks of their own. RenderConfig::s_bUsePSSM is read at each call, so switching it doesn't
 * change numbers already handed out.
 */
#include "core/ShaderIds.h"

#include <span>
#include <utility>

#include "core/RenderConfig.h"

namespace client {

namespace {

using Variant = std::pair<int32_t, int32_t>;

// The first match wins, so a second pair with the same first number would have no effect.
int32_t find(std::span<const Variant> variants, int32_t id, int32_t otherwise = 0) {
  for (const auto& [from, to] : variants)
    if (from == id) return to;
  return otherwise;
}
bool within(int32_t id, int32_t first, int32_t last) { return id >= first && id <= last; }

constexpr Variant kShadow[] = {{1, 9}, {2, 10}, {8, 11}};
// Has the same first numbers as kShadow, so switching s_bUsePSSM leaves no shader without its
// counterpart.
constexpr Variant kPssm[] = {{1, 13}, {2, 14}, {8, 15}};
// The first numbers here are the results of kShadow and kPssm. A shader added to those needs a
// pair here too, or its index falls back to 5.
constexpr Variant kShadowTexture[] = {{9, 0}, {10, 1}, {11, 1}, {13, 0}, {14, 1}, {15, 1}};
constexpr Variant kVertexColored[] = {{1, 14001}, {4, 14002}, {5, 14003}, {8, 14004}};
constexpr Variant kDistortion[] = {{1, 17004},     {10001, 17004}, {6, 17002},     {7, 17002},
                                   {8, 17002},     {10005, 17002}, {10006, 17002}, {10007, 17002},
                                   {10008, 17002}, {14002, 17003}, {14005, 17003}, {14004, 17001}};
constexpr Variant kXRay[] = {{2, 13004},     {4, 13004}, {10002, 13004}, {10003, 13004}, {10004, 13004},
                             {21002, 13004}, {6, 13003}, {8, 13003},     {10006, 13003}, {21001, 13003}};
constexpr Variant kGray[] = {{2, 21002},     {4, 21002},     {10002, 21002}, {10003, 21002},
                             {10004, 21002}, {6, 21001},     {8, 21001},     {10006, 21001},
                             {16001, 21007}, {16002, 21009}, {16003, 21008}, {16004, 21010},
                             {16005, 21003}, {16006, 21004}, {16007, 21005}, {16008, 21006}};
constexpr Variant kOutline[] = {{22017, 30525}, {30002, 30502}, {30005, 30503}, {30006, 30504}, {30008, 30512},
                                {30101, 30505}, {30103, 30506}, {30104, 30507}, {30201, 30508}, {30202, 30509},
                                {30301, 30511}, {30305, 30501}, {30307, 30510}, {30312, 30526}, {37001, 37010},
                                {37002, 37007}, {37004, 37008}, {37006, 37009}};
// No single offset would do: 16001 gives 22005, but 16005 gives 22001.
constexpr Variant kMerger[] = {{16001, 22005}, {16002, 22007}, {16003, 22006}, {16004, 22008},
                               {16005, 22001}, {16006, 22002}, {16007, 22003}, {16008, 22004}};
constexpr Variant kSpriteOutline[] = {{40001, 40003}, {40002, 40004}};

}  // namespace

int32_t ShaderIds::NomalShader2ShadowMapShader(int32_t id) {
  if (!within(id, 1, 8)) return 0;
  // 1 to 4 take the plain shader and 5 to 8 the skinned one.
  const bool skinned = id > 4;
  if (RenderConfig::s_bUsePSSM) return skinned ? SHADER_SKINNED_PSSM : SHADER_PSSM;
  return skinned ? SHADER_SKINNED_SHADOWMAP : SHADER_SHADOWMAP;
}
int32_t ShaderIds::NomalShader2AcceptShadowShader(int32_t id) {
  return RenderConfig::s_bUsePSSM ? find(kPssm, id) : find(kShadow, id);
}
// Expects a result of NomalShader2AcceptShadowShader, not the normal number: 10 gives 1, while 2
// gives 5.
int32_t ShaderIds::NomalShader2ShadowTexIndex(int32_t id) { return find(kShadowTexture, id, 5); }
int32_t ShaderIds::NomalShader2TransparentShader(int32_t id) {
  return within(id, 1, 8) ? id + SHADER_TRANSPARENT_BEGIN : 0;
}
// Number 1 gives the mark that begins the family, not the first shader in it.
int32_t ShaderIds::NomalShader2TransparentAlphaTestShader(int32_t id) {
  if (id == 1) return SHADER_TRANSPARENT_CUTOUT_BEGIN;
  return within(id, 2, 8) ? id + SHADER_TRANSPARENT_CUTOUT_BEGIN : 0;
}
int32_t ShaderIds::NomalShader2VertexColoredShader(int32_t id) { return find(kVertexColored, id); }
int32_t ShaderIds::GetDistortionMapShaderIdByNormalShader(int32_t id) {
  return find(kDistortion, id, SHADER_TEXTURED_DISTORTION_MAP);
}
// The bool becomes 1 from 17001 to 17005, both ends included, and 0 elsewhere.
int32_t ShaderIds::DistortionMapTexIndex(int32_t id) { return within(id, 17001, 17005); }
int32_t ShaderIds::NormalShader2XRayShader(int32_t id) { return find(kXRay, id); }
int32_t ShaderIds::NormalShader2GrayShader(int32_t id) { return find(kGray, id); }
int32_t ShaderIds::DisplayShader2OutlineShader(int32_t id) { return find(kOutline, id); }
int32_t ShaderIds::ParticleShader2MergerShader(int32_t id) { return find(kMerger, id); }
int32_t ShaderIds::SpriteShader2OutlineShader(int32_t id) { return find(kSpriteOutline, id); }

}  // namespace client
