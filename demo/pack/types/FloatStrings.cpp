// The clips of floating numbers: by name, each with the keys [seconds, value] of what it changes.
//
//   {"rise": {"y": [[0, 0], [0.8, 1]], "alpha": [[0, 1], [0.5, 1], [0.8, 0]]}}
#include <algorithm>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/WrittenJson.h"
#include "demo/pack/types/Types.h"
#include "objects/floating/FloatStringResource.h"
#include "objects/floating/Image3DFloatStringEffect.h"

namespace client {

// In the order of s_PropNames.
static constexpr std::string_view kWords[] = {"x",     "y",   "z",     "width", "height",
                                              "depth", "red", "green", "blue",  "alpha"};

static AnimationCurveData curveOf(const WrittenJson& written) {
  // The position of the word is also the position of the property's name, so kWords and
  // s_PropNames must change together.
  const auto word = std::ranges::find(kWords, written.key);
  if (word == std::end(kWords))
    throw written.wrong("a clip has no \"" + written.key + "\", but x, y, z, width, height, red, green, blue, alpha");
  AnimationCurveData curve;
  curve._propertyName = Image3DFloatStringEffect::s_PropNames[size_t(word - kWords)];
  for (const WrittenJson& key : written.as(Json::Kind::Array).parts) {
    if (key.parts.size() != 2) throw key.wrong("a key is [seconds, value]");
    const auto number = [&](size_t i) { return float(key.parts[i].as(Json::Kind::Double).value.number()); };
    // Equal times are refused as well. The very first key has nothing to be compared with.
    if (!curve._keyFrame.empty() && number(0) <= curve._keyFrame.back().time)
      throw key.wrong("a key must be later than the one before it");
    // Before the first key clients take the value of the last one.
    if (curve._keyFrame.empty() && number(0) > 0) curve._keyFrame.push_back({0, number(1)});
    // With a first key of [0.5, 1] the curve starts with two keys, (0, 1) and (0.5, 1), so the
    // value holds until then. A first key at 0 is stored once.
    curve._keyFrame.push_back({number(0), number(1)});
  }
  return curve;
}

// The outer members of the file are clips and the inner ones their curves, both kept in the order
// in which they are read. An error in any key throws before anything is saved.
Bytes PackFloatStrings(PackJob& job) {
  const WrittenJson all = WrittenJson::read(job.source);
  FloatStringClipData clips;
  for (const WrittenJson& written : all.as(Json::Kind::Object).parts) {
    // The reference stays valid while the curves are added, because the list grows only with the
    // next clip.
    AnimationClipData& clip = clips.m_ListData.emplace_back();
    clip._name = written.key;
    for (const WrittenJson& curve : written.as(Json::Kind::Object).parts) clip._curves.push_back(curveOf(curve));
  }
  KerrowStream out;
  clips.Save(out);
  return UtilCompress::CompressInZlib(out.PopBuffer());
}

}  // namespace client
