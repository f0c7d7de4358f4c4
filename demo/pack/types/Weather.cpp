// The types environment and terrainelement: the weather of maps, and the things that scripts place on the ground of 2D
// games. Both are one JSON file; demo/MORE.md tells their members.
#include "core/streams/UtilCompress.h"
#include "demo/pack/SourceJson.h"
#include "demo/pack/maps/JsonFields.h"
#include "demo/pack/types/Types.h"
#include "scene/blocks/BlockIO.h"
#include "scene/environment/EnvironmentFile.h"
#include "scene/environment/TerrainElementResource.h"

namespace client {
namespace {

// The number of the resource that this member names.
int32_t numberOf(PackJob& job, JsonFields& f, const char* member, std::string& name,
                 std::initializer_list<eResType> types) {
  // The loop below searches for this name under each type in the order given, and the first row
  // found wins: for {eEffect, eModel} an effect hides a model of the same name.
  f.need(member, name);
  for (const eResType type : types)
    if (const SourceRow* found = job.find(type, name)) return found->row->m_ResID;
  f.check(false, member, "is no row of resources.csv that fits");
  return 0;
}

EnvironmentWorldWeather particles(PackJob& job, JsonFields& f) {
  EnvironmentWorldWeather weather;
  weather.PrefabResId = numberOf(job, f, "particles", weather.PrefabResName, {eResType::eEffect, eResType::eModel});
  f("rate", weather.ParticleStrength)("height", weather.HeightOffset)("turn", weather.WeatherRotation);
  f("scattered", weather.RandomPosition)("size", weather.ObjectSize);
  // Both ends are allowed: 0 and 110 pass, 111 doesn't.
  f.check(weather.ParticleStrength >= 0 && weather.ParticleStrength <= 110, "rate", "is from 0 to 110");
  return weather;
}

// The file's places are those of a square in the middle of a screen of 3 : 2.
EnvironmentScreenWeather picture(PackJob& job, JsonFields& f) {
  constexpr float kWider = 1.5f;
  EnvironmentScreenWeather weather{.eScreenType = eEnvScreenType::eScroll};
  weather.ScreenResId = numberOf(job, f, "picture", weather.ScreenResName, {eResType::eTex});
  Vec2 at, size(1), frames;
  f("at", at)("size", size)("moves", weather.ScrollSpeed)("frames", frames)("seconds", weather.UVAnimateSpeed);
  // The flag is derived, so a file gives only the speed. One axis is enough: [0, 0.1] turns
  // scrolling on.
  weather.NeedScroll = weather.ScrollSpeed != Vec2();
  // The width is stretched for the wider screen, the height is not: a size of [1, 1] becomes 1.5
  // by 1. With frames, this value is replaced below.
  weather.UVData = {at, kWider * size.x, size.y};
  if (f.has("frames")) {
    // This has to come before the division below, which needs both counts to be at least 1.
    f.check(frames.x >= 1 && frames.y >= 1, "frames", "is [columns, rows]");
    weather.eScreenType = eEnvScreenType::eUVAnimate;
    weather.UVAnimateData = {frames, 1.f / frames};
    // Here the place is stretched too, and the width also grows by columns over rows. With frames
    // [4, 2] and size [1, 1] the width is 1.5 * 4 / 2 = 3, and UVAnimateData holds 4, 2, 0.25 and
    // 0.5.
    weather.UVData = {kWider * at.x, at.y, kWider * size.x * frames.x / frames.y, size.y};
  }
  return weather;
}

EnvironmentCamera camera(JsonFields& f) {
  EnvironmentCamera view;
  f("look", view.CameraLookAngle)("turn", view.CameraRotateAngle)("height", view.CameraHeight);
  return view;
}

// A circle goes before a box, and a box before a triangle. Without one of them the result is
// nullptr, from which PackTerrainElements concludes that the element has no collider.
std::shared_ptr<ColliderShapeParamsBase> shape(JsonFields& f) {
  Vec3 circle;
  Vec4 box;
  std::vector<Vec2> corners;
  f("circle", circle)("box", box)("triangle", corners);
  if (f.has("circle")) {
    const auto shape = std::make_shared<ColliderShapeCircleParams>();
    // The third number is the radius: [2, 3, 0.5] is a circle of radius 0.5 around 2, 3.
    shape->Position = circle, shape->Radius = circle.z;
    return shape;
  }
  if (f.has("box")) {
    const auto shape = std::make_shared<ColliderShapeQuadParams>();
    // The last two numbers are the size: [1, 2, 4, 3] is 4 wide and 3 high, with its offset taken
    // from 1, 2.
    shape->offset = box, shape->size = {box.z, box.w};
    return shape;
  }
  if (!f.has("triangle")) return nullptr;
  // The three corners are taken by index below, so their count is checked first.
  f.check(corners.size() == 3, "triangle", "has three corners");
  const auto shape = std::make_shared<ColliderShapeTriangleParams>();
  shape->Point0 = corners[0], shape->Point1 = corners[1], shape->Point2 = corners[2];
  return shape;
}

}  // namespace

Bytes PackEnvironment(PackJob& job) {
  EnvironmentFile all;
  // Reads a list of effect names and holds each one against the effects collected so far. That is
  // why "effects" is read before "maps" below.
  const auto known = [&](JsonFields& f, EffectNames& effects) {
    f("effects", effects);
    for (const std::string& name : effects)
      f.check(all.m_dEnvironmentEffects.contains(name), "effects", "names \"" + name + "\", which isn't there");
  };
  const SourceJson file(job.source);
  JsonFields::Read(file, [&](JsonFields& root) {
    root.each("effects", [&](JsonFields& f) {
      std::string name;
      f.need("name", name);
      EnvironmentEffect& effect = all.m_dEnvironmentEffects[name];
      // An effect with "particles" is taken for particles even if it has a "picture" as well; one
      // with neither is read as a camera.
      if (f.has("particles"))
        effect = particles(job, f);
      else if (f.has("picture"))
        effect = picture(job, f);
      else
        effect = camera(f);
    });
    root.each("maps", [&](JsonFields& f) {
      std::string name;
      f.need("name", name);
      f.check(job.find(eResType::eSceneCfg, name), "name", "is no map");
      SceneEnvironment& map = all.m_dAllSceneEnvironment[name];
      known(f, map.m_vDefaultEffect);
      f.each("zones", [&](JsonFields& zone) {
        Vec2 at, size;
        zone.need("at", at).need("size", size);
        // A zone is given by its middle, a Rect by its corner: at [10, 4] with size [6, 2] gives
        // the corner 7, 3.
        const Vec2 corner = at - size / 2.f;
        known(zone, map.m_vAreas.emplace_back(Rect{corner.x, corner.y, size.x, size.y}).effects);
      });
    });
  });
  KerrowStream out;
  BlockIO io = BlockIO::Writer(out);
  all.Layout(io);
  return UtilCompress::CompressInZlib(out.PopBuffer());
}

Bytes PackTerrainElements(PackJob& job) {
  OrderedMap<int32_t, TerrainElementData> all;
  const SourceJson file(job.source);
  JsonFields::Read(file, [&](JsonFields& root) {
    root.each("elements", [&](JsonFields& f) {
      TerrainElementData data;
      f.need("id", data.m_ID);
      // The id is the key of the map, so a second element with it is refused before anything is
      // stored.
      f.check(!all.find(data.m_ID), "id", "is another one's, too");
      // Models are searched before effects here, the other way round than for the particles of the
      // weather.
      data._uResID = numberOf(job, f, "model", data._sResName, {eResType::eModel, eResType::eEffect});
      bool isFog = false;
      f("fog", isFog);
      if (isFog) data.mType = eTerrainElementType::eTET_Fog;
      data.m_ColliderParam = shape(f);
      data.b_HasCollider = data.m_ColliderParam != nullptr;
      all.set(data.m_ID, data);
    });
  });
  KerrowStream out;
  out.WriteInt(TerrainElementData::s_curVersion);
  out.WriteString("npc");
  // The count stands ahead of the elements, so they are written only after the whole file has been
  // read.
  out.WriteInt(int32_t(all.size()));
  for (const auto& [id, data] : all) data.Save(out);
  return UtilCompress::CompressInZlib(out.PopBuffer());
}

}  // namespace client
