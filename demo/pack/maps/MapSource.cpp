/*
 * Reads a map's folder into a MapSource: map.json through JsonFields, and the pictures beside it
 * as grids that can be asked by place. The size comes first because pictures are scaled by it,
 * then the look, the ground and the things standing on it, which use the camera and heights read
 * before. Absent pictures are allowed and read as 0, so a last pass over the folder catches
 * misspelt names that would otherwise go unnoticed. The patch and height functions are also used
 * after loading, for instance when light is baked.
 */
#include "demo/pack/maps/MapSource.h"

#include <algorithm>
#include <cmath>

#include "demo/pack/SourceJson.h"
#include "demo/pack/Sources.h"
#include "demo/pack/maps/JsonFields.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

// Pictures

MapPicture::MapPicture(const std::string& file, Vec2 mapSize) : mapSize_(mapSize) {
  // Without the file the picture stays empty and pixel() answers 0 everywhere.
  if (fileExists(file)) picture_ = Blaming(file, [&] { return decodePicture(readFile(file)); });
}

int MapPicture::pixel(int x, int y, int channel) const {
  const int width = picture_.width, height = picture_.height;
  if (width == 0) return 0;
  // Places outside take the nearest edge pixel. cell() and smooth() depend on this at the far
  // border, where they ask for one pixel too many.
  x = x < 0 ? 0 : x < width ? x : width - 1;
  y = y < 0 ? 0 : y < height ? y : height - 1;
  return picture_.pixels.data()[(y * width + x) * 4 + channel];
}

// The picture is stretched over the map, whatever its resolution: on a map 64 wide with 128
// pixels, x = 10 reads pixel 20.
int MapPicture::cell(Vec2 place, int channel) const {
  return pixel(int(place.x / mapSize_.x * float(picture_.width)), int(place.y / mapSize_.y * float(picture_.height)),
               channel);
}

// Here the first and last pixels lie on the map's borders, hence the width less one: 65 pixels on
// a map 64 wide put one on each whole unit.
float MapPicture::smooth(Vec2 place) const {
  const float x = place.x / mapSize_.x * float(picture_.width - 1),
              y = place.y / mapSize_.y * float(picture_.height - 1);
  // Rounds down rather than towards zero, so that u and v stay between 0 and 1 for negative places
  // too.
  const int left = int(std::floor(x)), low = int(std::floor(y));
  const float u = x - float(left), v = y - float(low);
  const auto row = [&](int at) { return float(pixel(left, at, 0)) * (1 - u) + float(pixel(left + 1, at, 0)) * u; };
  return row(low) * (1 - v) + row(low + 1) * v;
}

// "heigth", "heights" and "heightmap" are like "height".
static bool isLike(const std::string& a, const std::string& b) {
  // Two letters, because a swap of neighbours differs in both: "heigth" and "height" share four at
  // the start and none at the end.
  return a.find(b) != a.npos || b.find(a) != b.npos || IsSlip(a, b, 2);
}

void CheckPictures(const std::string& folder, const std::set<std::string>& known) {
  // Case and ending don't count, so "Height.jpg" is also recognised as a slip for "height.png".
  const auto stem = [](const std::string& name) { return toLower(name.substr(0, name.rfind('.'))); };
  for (const std::string& file : listFiles(folder, "?*.*")) {
    const std::string name = fileName(file);
    if (known.contains(name) || name.ends_with(".json") || name.starts_with('.')) continue;
    // Complains only while the picture it resembles is absent. Beside an existing height.png, a
    // height_old.png is left alone.
    for (const std::string& one : known)
      if (!fileExists(joinPath(folder, one)) && isLike(stem(name), stem(one)))
        throw SourceError(file, 0, "nothing reads this file; is it " + one + "?");
  }
}

// Places

static Vec2 turned(Vec2 v, float degrees) {
  // Positive degrees turn the second axis towards the first: (0, 1) turned by 90 becomes (1, 0).
  const float sine = std::sin(degrees * kDegreesToRadians), cosine = std::cos(degrees * kDegreesToRadians);
  return {v.x * cosine + v.y * sine, v.y * cosine - v.x * sine};
}

Vec2 MapPatch::toMap(Vec2 fromMiddle) const { return at + turned(fromMiddle, turn); }

bool MapPatch::contains(Vec2 place) const {
  // Turns the place back into the patch's own axes, where the test is a plain box with its edges
  // included. A patch of 4 x 2 at (10, 10) turned by 90 contains (10, 11.5), which becomes (-1.5,
  // 0); unturned it would not.
  const Vec2 own = turned(place - at, -turn);
  return std::abs(own.x) <= size.x / 2 && std::abs(own.y) <= size.y / 2;
}

// What figures walk on is no higher than the floor: their shadows lie there.
float MapSource::heightAt(Vec2 place) const {
  constexpr float kFloor = 32, kStepsInAUnit = 16;
  // Grey 32 is level 0 and 16 steps make a unit: 48 is 1 high, and black is 2 deep. Without a
  // picture the map is flat.
  const float height = heights.picture().empty() ? 0 : (heights.smooth(place) - kFloor) / kStepsInAUnit;
  // Hills sink by kLevel but not below 0, so low bumps become flat; hollows keep their depth.
  return height > 0 ? std::max(height - kLevel, 0.f) : height;
}

// The pitch is negated so that a greater one lifts the sun, up to straight overhead at 90.
Vec3 MapSource::towardsSun() const { return quatFromEuler({-light.pitch, light.turn, 0}) * Vec3(0, 0, 1); }

// map.json

namespace {

void readStyle(JsonFields& f, PropStyle& style) {
  f.need("model", style.model)("far", style.far)("quality", style.quality)("lift", style.lift);
  // Shifted by one, so "no" and an absent member give -1, "mesh" 0, "group" 1 and "flash" 2.
  style.merge = f.oneOf("merge", {"no", "mesh", "group", "flash"}) - 1;
  // Reading needs a value to write to, so one is made first and taken away again if the member is
  // absent.
  f("block", style.block.emplace());
  if (!f.has("block")) style.block.reset();
  f.object("glow", [&](JsonFields& g) { g.need("color", style.glow).need("range", style.glowRange); });
}

// Scenery may stand around the map; what lies further away would never be seen.
void needNear(JsonFields& f, const char* name, const MapSource& map, Vec2 place, float margin = MapSource::kTile) {
  // How far the place lies beyond the border on each axis, 0 within it. On a map of 64 x 64, (-3,
  // 68) gives (3, 4), a distance of 5.
  const Vec2 size(map.size), outside = glm::max(glm::max(-place, place - size), Vec2(0));
  f.check(glm::length(outside) <= margin, name,
          "lies outside the map, which is " + toText(map.size.x) + " x " + toText(map.size.y));
}

void readPatch(JsonFields& f, const MapSource& map, MapPatch& patch) {
  f.need("at", patch.at).need("size", patch.size)("turn", patch.turn);
  // A large patch may have its middle well outside and still reach in, so the margin grows with
  // its diagonal. It needs the size, which is why the check follows the reading.
  needNear(f, "at", map, patch.at, std::max(glm::length(patch.size), float(MapSource::kTile)));
}

void readLook(JsonFields& f, MapSource& map) {
  f.object("camera", [&](JsonFields& c) {
    c("fov", map.camera.fov)("far", map.camera.far)("pitch", map.camera.pitch)("turn", map.camera.turn);
  });
  f.object("fog", [&](JsonFields& c) { c.need("color", map.fog.color)("from", map.fog.from)("to", map.fog.to); });
  f("sky", map.sky)("shadows", map.shadows);
  f.object("light", [&](JsonFields& c) {
    auto& light = map.light;
    c("sun", light.sun)("shade", light.shade)("turn", light.turn)("pitch", light.pitch)("pixels", light.pixels);
    // The lower bound keeps the sun above the horizon, as baking divides by its height.
    c.check(light.pitch >= 5 && light.pitch <= 90, "pitch", "lies between 5 and 90");
    // This is the side of a square: 2048 already means about four million pixels.
    c.check(light.pixels >= 16 && light.pixels <= 2048, "pixels", "lies between 16 and 2048");
  });
  f.object("headLight", [&](JsonFields& c) {
    c("color", map.headLight.color).need("range", map.headLight.range)("strength", map.headLight.strength);
  });
}

void readGround(JsonFields& f, MapSource& map) {
  f.need("grounds", map.grounds)("groundRepeat", map.groundRepeat)("grassDistance", map.grassDistance)("wind",
                                                                                                       map.wind);
  // need() only makes sure that the member is there; an empty array is caught here.
  f.check(!map.grounds.empty() && map.grounds.size() <= 4, "grounds", "names one to four textures");
  f.check(map.groundRepeat > 0, "groundRepeat", "is above 0");
  f.object("water", [&](JsonFields& c) {
    // Made only when the object is there, so an empty map.water means a map without water.
    MapSource::Water& water = map.water.emplace(MapSource::Water{});
    c.need("material", water.material)("level", water.level);
  });
  f.each("grasses", [&](JsonFields& c) {
    DetailPrototypeVx& kind = map.grasses.emplace_back();
    Vec2 widths(0.5f), heights(0.5f);
    // Set before reading, so that either colour can be left out and stays white.
    kind.m_cHealthyColor = kind.m_cDryColor = Color::white();
    c.need("texture", kind.m_textureName)("widths", widths)("heights", heights);
    c("color", kind.m_cHealthyColor)("dryColor", kind.m_cDryColor);
    // Both pairs are given as least, then greatest.
    kind.m_minWidth = widths.x, kind.m_maxWidth = widths.y;
    kind.m_minHeight = heights.x, kind.m_maxHeight = heights.y;
    kind.m_noiseSpread = 0.2f;
  });
  f.check(map.grasses.size() <= 3, "grasses", "are three at most, one for each colour of grass.png");
}

void readTrigger(JsonFields& f, const MapSource& map, MapSource::Trigger& trigger) {
  readPatch(f, map, trigger);
  f.need("entity", trigger.entity);
  // The word's place in the list is stored as it is, so the order of the words must match the
  // values of m_visibleState.
  trigger.action.m_visibleState = f.oneOf("inside", {"same", "hidden", "shown"});
  EventTriggerEvent e;
  f("tree", e.m_in_tree)("enter", e.m_in_event)("leave", e.m_out_event);
  // Entering and leaving share one tree and differ only in their events.
  e.m_out_tree = e.m_in_tree;
  // Without a tree the action gets no event, whatever "enter" and "leave" say.
  if (f.has("tree")) trigger.action.m_event = e;
}

void readInteractive(JsonFields& f, const MapSource& map, InteractiveItem& item) {
  Vec2 at, stand;
  float turn = 0;
  f.need("at", at).need("size", item.m_colliderScale)("turn", turn).need("stand", stand);
  f("animation", item.m_animationID)("weight", item.m_pickResult->_PickWeight);
  needNear(f, "at", map, at);
  needNear(f, "stand", map, stand);
  // The collider's position is its middle, so it is lifted by half its height to stand on the
  // ground: 2 high on ground at 1 gives y = 2.
  item.m_colliderPosition = {at.x, map.heightAt(at) + item.m_colliderScale.y / 2, at.y};
  item.m_colliderRotation = quatFromEuler({0, turn, 0});
  item.m_charPosition = {stand.x, 0, stand.y};
  // Faces from where the figure stands towards the thing, level with the ground.
  item.m_charRotation = lookRotation({at.x - stand.x, 0, at.y - stand.y});
}

void readThings(JsonFields& f, MapSource& map) {
  f.each("entities", [&](JsonFields& c) {
    Placement& one = map.entities.emplace_back();
    readStyle(c, one);
    c.need("at", one.at)("turn", one.turn)("size", one.size)("name", one.name);
    c.check(one.size > 0, "size", "is above 0");
    // Far things may stand as far out as the camera sees, so the camera must have been read by
    // now.
    needNear(c, "at", map, one.at, one.far ? map.camera.far : MapSource::kTile);
  });
  f.each("scatter", [&](JsonFields& c) {
    MapSource::Scatter& rule = map.scatters.emplace_back();
    readStyle(c, rule);
    c.need("where", rule.where).need("count", rule.count)("seed", rule.seed)("sizes", rule.sizes)("apart", rule.apart);
    rule.channel = c.oneOf("channel", {"red", "green", "blue"});
    // Unlike the map's own pictures this one must exist, since the rule names it.
    c.check(fileExists(joinPath(map.folder, rule.where)), "where", "is a picture in the map's folder");
    c.check(rule.count >= 0 && rule.count <= 20000, "count", "is 20000 at most");
  });
  f.each("triggers", [&](JsonFields& c) { readTrigger(c, map, map.triggers.emplace_back()); });
  f.each("walls", [&](JsonFields& c) { readPatch(c, map, map.walls.emplace_back()); });
  f("roads", map.roads);
  f.each("doors", [&](JsonFields& c) {
    readPatch(c, map, map.doors.emplace_back());
    c.need("id", map.doors.back().id);
  });
  f.each("interactives", [&](JsonFields& c) {
    readInteractive(c, map, *map.interactives.emplace_back(std::make_shared<InteractiveItem>()));
  });
}

}  // namespace

MapSource::MapSource(const std::string& folder) : folder(folder) {
  const std::string file = joinPath(folder, "map.json");
  if (!fileExists(file)) throw SourceError(folder, 0, "a map is a folder with a map.json");
  Blaming(file, [&] {
    JsonFields::Read(SourceJson(file), [&](JsonFields& f) {
      f.need("id", id).need("size", size)("start", start);
      f.check(id > 0, "id", "is above 0");
      // The size must be checked before the pictures are made, because they divide places by it.
      f.check(std::min(size.x, size.y) >= kTile && std::max(size.x, size.y) <= 1024, "size",
              "lies between 16 and 1024");
      const auto picture = [&](const char* name) { return MapPicture(joinPath(folder, name), size); };
      heights = picture("height.png");
      weights = picture("ground.png");
      areas = picture("areas.png");
      grass = picture("grass.png");
      blocks = picture("block.png");
      readLook(f, *this);
      readGround(f, *this);
      readThings(f, *this);
    });
    // Runs after the reading, because only then are the pictures that scatter rules name known;
    // otherwise one of them could be taken for a slip.
    std::set<std::string> known{"height.png", "ground.png", "areas.png", "grass.png", "block.png"};
    for (const Scatter& rule : scatters) known.insert(rule.where);
    CheckPictures(folder, known);
  });
}

}  // namespace client
