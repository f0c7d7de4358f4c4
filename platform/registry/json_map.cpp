/*
 * Turns described objects into JSON and back by walking the TypeInfo of their fields. read()
 * matches members to fields by name and hands each value to readValue(), which goes down into
 * records and lists; write() and writeValue() take the same path the other way. Kinds made of a
 * few floats share one route: partsOf() names the parts, toParts() and fromParts() carry them
 * through an array of doubles. While reading, place_ grows and shrinks with the depth, so that
 * fault() can tell where a value didn't fit. The object is filled as reading goes on: a fault that
 * throws leaves what was read before it in place.
 */
#include "platform/registry/json_map.h"

#include <cmath>
#include <limits>
#include <span>

#include "platform/base/curve.h"
#include "platform/base/number.h"

namespace platform {

namespace {

constexpr const char* vectorNames[] = {"x", "y", "z", "w"};
constexpr const char* colorNames[] = {"r", "g", "b", "a"};
constexpr const char* rectNames[] = {"x", "y", "width", "height"};

// The kinds that are a few floats.
std::span<const char* const> partsOf(Kind kind) {
  switch (kind) {
    case Kind::Vec2:
      return {vectorNames, 2};
    case Kind::Vec3:
      return {vectorNames, 3};
    case Kind::Vec4:
    case Kind::Quat:
      return vectorNames;
    case Kind::Rect:
      return rectNames;
    case Kind::Color:
    case Kind::Color32:
      return colorNames;
    default:
      return {};
  }
}

// Needs four readable doubles for the kinds with four parts. Byte colours come in as 0 to 255 and
// leave as a Color of 0 to 1, so 51 becomes 0.2; Vec4, Quat and Rect all leave as a Vec4.
Value fromParts(Kind kind, const double* p) {
  const auto f = [&](int i) { return float(p[i]); };
  if (kind == Kind::Vec2) return Vec2(f(0), f(1));
  if (kind == Kind::Vec3) return Vec3(f(0), f(1), f(2));
  if (kind == Kind::Color) return Color{f(0), f(1), f(2), f(3)};
  if (kind == Kind::Color32) return Color{f(0) / 255, f(1) / 255, f(2) / 255, f(3) / 255};
  return Vec4(f(0), f(1), f(2), f(3));
}

// Fills as many doubles as partsOf() has names for the kind. Byte colours are read directly,
// because their parts stand in JSON as 0 to 255, the range that fromParts() divides again.
void toParts(const TypeInfo& type, const void* at, double* p) {
  if (type.kind == Kind::Color32) {
    const auto& c = *static_cast<const Color32*>(at);
    p[0] = c.r, p[1] = c.g, p[2] = c.b, p[3] = c.a;
    return;
  }
  const Value v = type.box(at);
  if (const Vec2* two = v.as<Vec2>()) p[0] = two->x, p[1] = two->y;
  if (const Vec3* three = v.as<Vec3>()) p[0] = three->x, p[1] = three->y, p[2] = three->z;
  if (const Vec4* four = v.as<Vec4>()) p[0] = four->x, p[1] = four->y, p[2] = four->z, p[3] = four->w;
  if (const Color* c = v.as<Color>()) p[0] = c->r, p[1] = c->g, p[2] = c->b, p[3] = c->a;
}

// Floats are written with the digits that identify them, not those of their double.
Json number(double v) {
  // 2.0 is written as 2. The limit keeps the conversion to int64_t in range, and infinity fails
  // it, so that it goes on to the next line and becomes null like NaN.
  if (v == std::floor(v) && std::abs(v) < 1e15) return int64_t(v);
  return std::isfinite(v) ? Json(v) : Json();
}
// 0.1f as a double is 0.10000000149..., but its shortest text is "0.1", and that is parsed into
// the double to write. Infinity and NaN skip the detour through text and end as null.
Json number(float v) { return number(std::isfinite(v) ? *parseDouble(shortest(v)) : double(v)); }

// --- Curves: {"keys": [[time, value, slope in, slope out], ...], "before": 0, "after": 2}; a null slope is a step.

float slope(const Json& j) { return j.isNull() ? std::numeric_limits<float>::infinity() : float(j.number()); }

// True for an array of at least `least` items that are all numbers, or also nulls with nullToo.
// Longer arrays pass, so a caller that needs an exact length checks it itself.
bool allNumbers(const Json& list, size_t least, bool nullToo = false) {
  if (!list.isArray() || list.size() < least) return false;
  for (const Json& item : list.items())
    if (!item.isNumber() && !(nullToo && item.isNull())) return false;
  return true;
}

// The keys are gathered first, so a malformed key returns false before `out` is touched. A key may
// leave out its slopes, [0, 1] for instance, and then keeps the defaults of CurveKey.
bool readCurve(const Json& json, Curve& out) {
  std::vector<CurveKey> keys;
  for (const Json& k : json["keys"].items()) {
    if (!allNumbers(k, 2, true)) return false;
    CurveKey key{.time = float(k[0].number()), .value = float(k[1].number())};
    if (k.size() > 2) key.inTangent = slope(k[2]);
    if (k.size() > 3) key.outTangent = slope(k[3]);
    keys.push_back(key);
  }
  out = Curve(std::move(keys));
  out.before = CurveWrap(json["before"].whole());
  out.after = CurveWrap(json["after"].whole());
  return json.isObject();
}

// An infinite slope becomes null through number(), which slope() reads back as infinity.
Json writeCurve(const Curve& curve) {
  Json keys = Json::Array();
  for (const CurveKey& k : curve.keys())
    keys.add(Json::Array{number(k.time), number(k.value), number(k.inTangent), number(k.outTangent)});
  Json out;
  out.set("keys", std::move(keys)).set("before", int(curve.before)).set("after", int(curve.after));
  return out;
}

// --- Gradients: {"colors": [[time, r, g, b], ...], "alphas": [[time, alpha], ...], "mode": 0}

bool readGradient(const Json& json, Gradient& out) {
  std::vector<ColorKey> colors;
  std::vector<AlphaKey> alphas;
  for (const Json& k : json["colors"].items()) {
    if (!allNumbers(k, 4)) return false;
    // A colour key has no alpha in JSON; it gets 1 here, as transparency has its own list of keys.
    colors.push_back({float(k[0].number()), {float(k[1].number()), float(k[2].number()), float(k[3].number()), 1}});
  }
  for (const Json& k : json["alphas"].items()) {
    if (!allNumbers(k, 2)) return false;
    alphas.push_back({float(k[0].number()), float(k[1].number())});
  }
  out = Gradient(std::move(colors), std::move(alphas), Gradient::Mode(json["mode"].whole()));
  return json.isObject();
}

Json writeGradient(const Gradient& gradient) {
  Json colors = Json::Array(), alphas = Json::Array();
  for (const ColorKey& k : gradient.colors())
    colors.add(Json::Array{number(k.time), number(k.color.r), number(k.color.g), number(k.color.b)});
  for (const AlphaKey& k : gradient.alphas()) alphas.add(Json::Array{number(k.time), number(k.alpha)});
  Json out;
  out.set("colors", std::move(colors)).set("alphas", std::move(alphas)).set("mode", int(gradient.mode));
  return out;
}

// A value without a kind of its own, for enumerations, boxed fields and plain kinds.
Value plain(const Json& json) {
  switch (json.kind()) {
    case Json::Kind::Bool:
      return json.boolean();
    case Json::Kind::Whole: {
      const int64_t whole = json.whole();
      // The comparison finds out whether narrowing loses anything: 7 comes back as 7 and is boxed
      // as int32_t, while 3000000000 comes back as another number and stays int64_t.
      return whole == int32_t(whole) ? Value(int32_t(whole)) : Value(whole);
    }
    case Json::Kind::Double:
      return json.number();
    case Json::Kind::Text:
      return json.text();
    default:
      return {};
  }
}

// Completes the "expected ..." messages of readValue(). Kinds made of parts are left to the end,
// where a Vec3 gives "3 numbers".
std::string wanted(const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Bool:
      return "true or false";
    case Kind::Byte:
    case Kind::Int16:
    case Kind::Int32:
    case Kind::UInt32:
    case Kind::Int64:
      return "a whole number in its range";
    case Kind::Float:
    case Kind::Double:
      return "a number";
    case Kind::Text:
      return "a text";
    case Kind::Enum:
      return "a number or a member of " + type.members().name;
    case Kind::List:
      return "a list";
    case Kind::Record:
      return "an object with members";
    case Kind::Ref:
      return "the name of a " + type.classInfo().name();
    case Kind::Curve:
    case Kind::Gradient:
      return "keys";
    case Kind::Mat4:
      return "16 numbers";
    default:
      break;
  }
  if (const auto parts = partsOf(type.kind); !parts.empty()) return std::to_string(parts.size()) + " numbers";
  return "nothing: it is not stored";
}

}  // namespace

// Finds nothing, so with the plain mapper any text in a reference field is a fault, while null can
// still clear the reference.
Object* JsonMapper::find(const std::string&, const ClassInfo&) { return nullptr; }

// Gives messages such as ".items[2].x: expected a number". An override may return, so the callers
// here must be able to go on after it.
void JsonMapper::fault(const std::string& what) { throw BadData(place_.empty() ? what : place_ + ": " + what); }

// Goes by the members that the JSON has, not by the fields, which is why fields without a member
// keep their values. Unknown members are skipped unless strict_ is set.
void JsonMapper::read(const ClassInfo& type, void* object, const Json& members) {
  if (!members.isObject()) return fault("expected an object with members");
  for (const auto& [name, value] : members.members()) {
    // Must come before the lookup, so that a fault about an unknown field names its place too.
    const At at(*this, "." + name);
    if (const Field* field = type.field(name))
      readValue(*field->type, field->in(object), value);
    else if (strict_)
      fault(type.name() + " has no such field");
  }
}

void JsonMapper::readValue(const TypeInfo& type, void* at, const Json& json) {
  bool fits = false;
  if (const auto names = partsOf(type.kind); !names.empty()) {
    double parts[4];
    // The present value is loaded first, so parts that an object leaves out stay as they are:
    // {"y": 5} read into (1, 2, 3) gives (1, 5, 3).
    toParts(type, at, parts);
    fits = json.isObject() || (json.isArray() && json.size() == names.size());
    for (size_t i = 0; i < names.size(); ++i) {
      const Json& part = json.isArray() ? json[i] : json[names[i]];
      // Only an object may leave parts out or null. A list must have exactly as many items as
      // there are parts, each of them a number.
      if (part.isNull() && json.isObject()) continue;
      fits = fits && part.isNumber();
      parts[i] = part.number();
    }
    if (fits) type.unbox(at, fromParts(type.kind, parts));
  } else if (type.kind == Kind::Record) {
    // The flag is true only for an object, so null or a wrong kind of value doesn't ask for a
    // record. read() reports its own faults, hence the return without a further message.
    void* record = type.record(at, json.isObject());
    if (json.isObject() && record) return read(type.classInfo(), record, json);
    // Null is passed on as an empty Value; whether the field can take that is up to unbox().
    fits = json.isNull() && type.unbox(at, {});
  } else if (type.kind == Kind::List) {
    fits = json.isArray();
    // The list takes the length of the JSON before its items are read, so surplus elements go and
    // those that remain are read over in place.
    if (fits) type.resize(at, json.size());
    for (size_t i = 0; fits && i < json.size(); ++i) {
      const At place(*this, "[" + std::to_string(i) + "]");
      // No list has holes where its records should be, whatever is wrong with them.
      const bool missing = type.element->held && type.element->record(type.at(at, i), true) && json[i].isNull();
      if (!missing)
        readValue(*type.element, type.at(at, i), json[i]);
      else if (strict_)
        fault("expected " + wanted(*type.element));
    }
  } else if (type.kind == Kind::Ref) {
    if (json.isNull()) {
      fits = type.setTarget(at, nullptr);
    } else if (json.isText()) {
      Object* target = find(json.text(), type.classInfo());
      // Returns at once, since this message says more than the general one at the end, which would
      // otherwise follow when fault() doesn't throw.
      if (!target) return fault("there is no " + type.classInfo().name() + " \"" + json.text() + "\"");
      fits = type.setTarget(at, target);
    }
  } else if (type.kind == Kind::Curve) {
    fits = readCurve(json, *static_cast<Curve*>(at));
  } else if (type.kind == Kind::Gradient) {
    fits = readGradient(json, *static_cast<Gradient*>(at));
  } else if (type.kind == Kind::Mat4) {
    // allNumbers() only sets a lower bound, so the second check refuses longer lists. Item 6 goes
    // to [1][2].
    fits = allNumbers(json, 16) && json.size() == 16;
    for (int i = 0; fits && i < 16; ++i) (*static_cast<Mat4*>(at))[i / 4][i % 4] = float(json[i].number());
  } else if (type.kind == Kind::Float || type.kind == Kind::Double) {
    fits = json.isNumber() &&
           type.unbox(at, type.kind == Kind::Float ? Value(float(json.number())) : Value(json.number()));
  } else if (type.kind != Kind::Other) {
    // Enumerations come through here as well, as a number or as text. Kind::Other never gets here,
    // so `fits` stays false and a member for such a field is a fault.
    fits = !json.isNull() && !json.isArray() && !json.isObject() && type.unbox(at, plain(json));
  }
  if (!fits) fault("expected " + wanted(type));
}

Json JsonMapper::write(const ClassInfo& type, const void* object) {
  // Starts as an object, so that a class without stored fields still gives something that read()
  // accepts.
  Json out = Json::Object();
  for (const Field* field : type.fields())
    if (field->type->kind != Kind::Other) out.set(field->name, writeValue(*field->type, field->in(object)));
  return out;
}

// Has to write what readValue() takes back, in both forms: a Vec2 is {"x": 1, "y": 0.5}, or [1,
// 0.5] with readable_.
Json JsonMapper::writeValue(const TypeInfo& type, const void* at) {
  if (const auto names = partsOf(type.kind); !names.empty()) {
    double parts[4];
    toParts(type, at, parts);
    Json out;
    for (size_t i = 0; i < names.size(); ++i)
      readable_ ? out.add(number(float(parts[i]))) : out.set(names[i], number(float(parts[i])));
    return out;
  }
  switch (type.kind) {
    case Kind::Record: {
      // With false, writing doesn't ask for a record that isn't there; it becomes null.
      const void* record = type.record(const_cast<void*>(at), false);
      return record ? write(type.classInfo(), record) : Json();
    }
    case Kind::List: {
      Json out = Json::Array();
      for (size_t i = 0, n = type.count(at); i < n; ++i)
        out.add(writeValue(*type.element, type.at(const_cast<void*>(at), i)));
      return out;
    }
    case Kind::Ref: {
      const Object* target = type.target(at);
      // An empty link, which is what the plain mapper gives for any target, is written as null
      // like a missing target.
      const std::string link = target ? linkTo(*target) : "";
      return link.empty() ? Json() : Json(link);
    }
    case Kind::Curve:
      return writeCurve(*static_cast<const Curve*>(at));
    case Kind::Gradient:
      return writeGradient(*static_cast<const Gradient*>(at));
    case Kind::Mat4: {
      Json out;
      for (int i = 0; i < 16; ++i) out.add(number((*static_cast<const Mat4*>(at))[i / 4][i % 4]));
      return out;
    }
    default:
      break;
  }
  const Value v = type.box(at);
  // A value without a name of its own falls through and is written as a number.
  if (type.kind == Kind::Enum && readable_)
    if (const std::string_view name = type.members().text(int64_t(v.number())); !name.empty()) return name;
  if (const bool* b = v.as<bool>()) return *b;
  if (const std::string* text = v.as<std::string>()) return *text;
  // Stays whole instead of going through number(), since a double holds each whole number exactly
  // only up to 2^53.
  if (const int64_t* whole = v.as<int64_t>()) return *whole;
  if (const float* f = v.as<float>()) return number(*f);
  return v.isNumber() ? number(v.number()) : Json();
}

}  // namespace platform
