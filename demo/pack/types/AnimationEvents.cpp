// The types animevent and ccevent: what figures can be told, and what goes with their animations. Both are one JSON
// file, in which animations are named as in tables/animation.csv; demo/MORE.md tells their members.
#include <algorithm>
#include <set>

#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "demo/pack/SourceJson.h"
#include "demo/pack/types/Types.h"
#include "objects/animation/AEvent.h"
#include "objects/animation/AnimationEventGroup.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {
namespace {

using Names = std::vector<std::string>;

// Reads values, and throws at the first that isn't what it should be. One that is missing is `otherwise`.
class Reader : public SourceJson {
 public:
  // Maps each animation name in column 1 of the table to its number in column 0, so that the JSON
  // can use names and the packed file gets numbers. Without the table nothing here can be read, so
  // a missing one throws at once.
  explicit Reader(PackJob& job) : SourceJson(job.source), job(job) {
    const std::string path = job.content.find("tables/animation.csv");
    if (path.empty()) throw job.wrong("it needs the table tables/animation.csv");
    SourceTable table(job.use(path));
    for (int32_t row = 0; row < table.csv.GetRows(); ++row)
      animations.set(table.csv.GetData(row, 1), table.csv.GetIntData(row, 0));
  }

  // An object with these members at least, and no others than the further ones.
  const Json& object(const Json& value, const Names& needed, const Names& further) const {
    // Unknown members are looked for before missing ones. A misspelled "event" is therefore
    // reported where it stands, not as something that is missing. A member that is allowed but
    // absent passes; the reader of its value then picks the default.
    if (!value.isObject()) throw wrong(value, "here belongs {...}");
    for (const auto& [name, member] : value.members())
      if (!std::ranges::count(needed, name) && !std::ranges::count(further, name))
        throw wrong(member, "there is no member \"" + name + "\" here");
    for (const std::string& name : needed)
      if (!value.has(name)) throw wrong(value, "\"" + name + "\" is missing");
    return value;
  }
  // Null passes, so a member that was left out is walked as an object without members. Any other
  // kind of value throws instead of being skipped silently.
  const Json::Object& named(const Json& value) const {
    if (!value.isNull() && !value.isObject()) throw wrong(value, "here belongs {...}");
    return value.members();
  }
  // As with named(), a missing list is an empty one. That is how an event without "next" or
  // "animations" gets by without a special case.
  const Json::Array& list(const Json& value) const {
    if (!value.isNull() && !value.isArray()) throw wrong(value, "here belongs [...]");
    return value.items();
  }
  std::string name(const Json& value) const {
    if (value.text().empty()) throw wrong(value, "here belongs a name");
    return value.text();
  }
  // At least one.
  Names names(const Json& value, const std::string& otherwise) const {
    // The fallback keeps the result from ever being empty. EventsFile relies on that when it takes
    // states.front(), and so that group 0 exists.
    Names all;
    for (const Json& item : list(value)) all.push_back(name(item));
    return all.empty() ? Names{otherwise} : all;
  }
  bool flag(const Json& value) const {
    if (!value.isNull() && value.kind() != Json::Kind::Bool) throw wrong(value, "here belongs true or false");
    return value.boolean();
  }
  // A value that isn't a number is asked for with -1 as its stand-by, so wrong kinds and negative
  // numbers fail the same test. Null skips that test and gives `otherwise`.
  float amount(const Json& value, float otherwise) const {
    if (!value.isNull() && value.number(-1) < 0) throw wrong(value, "here belongs a number, 0 or more");
    return float(value.number(otherwise));
  }
  // The limits are tested on the value as it was read, before it is cut to 32 bits, so a number
  // that is too large throws instead of wrapping. `otherwise` is returned untested and may lie
  // outside the limits.
  int32_t whole(const Json& value, int32_t least, int32_t most, int32_t otherwise = 0) const {
    if (value.isNull()) return otherwise;
    if (value.kind() != Json::Kind::Whole || value.whole() < least || value.whole() > most)
      throw wrong(value, "here belongs a whole number from " + toText(least) + " to " + toText(most));
    return int32_t(value.whole());
  }
  // Its place among these.
  int32_t oneOf(const Json& value, const Names& choices, int32_t otherwise = 0) const {
    // The result is the index in `choices`, so the order of such a list is part of the file
    // format: for "end", "parent" is 0, "root" 1 and "stay" 2. Reordering one changes what is
    // written.
    if (value.isNull()) return otherwise;
    const auto found = std::ranges::find(choices, value.text());
    if (found == choices.end()) throw wrong(value, "here belongs one of: " + join(choices, ", "));
    return int32_t(found - choices.begin());
  }

  int32_t animation(const Json& value) const {
    const int32_t* id = animations.find(name(value));
    if (!id) throw wrong(value, "the animation \"" + value.text() + "\" has no row in tables/animation.csv");
    return *id;
  }
  std::vector<int32_t> animationList(const Json& value) const {
    std::vector<int32_t> ids;
    for (const Json& item : list(value)) ids.push_back(animation(item));
    return ids;
  }
  // Names are resolved to resource numbers while packing. `where` is only the value that an error
  // points to.
  int32_t resource(eResType type, const std::string& name, const Json& where) const {
    const SourceRow* found = job.find(type, name);
    if (!found) throw wrong(where, "there is no resource \"" + name + "\" of the type " + ResType::Type2String(type));
    return found->row->m_ResID;
  }
  // An id of 0 means that no sound was found, so 0 can't be the number of a sound here.
  int32_t sound(const std::string& event, const Json& where) const {
    if (const int32_t id = SoundOfEvent(job, event)) return id;
    throw wrong(where, "no sound has the event \"" + event + "\"");
  }

 private:
  PackJob& job;
  OrderedMap<std::string, int32_t> animations;
};

// --- Events

class EventsFile {
 public:
  explicit EventsFile(PackJob& job) : in(job) {}

  // The order of reading matters: states and groups come first, since events name their group, and
  // events come before trees, whose leaves look them up by name. The output has an order of its
  // own: version, states, trees, events, fades, groups. Each list stands behind its count.
  Bytes write() {
    in.object(in.root, {"events", "trees"}, {"states", "groups", "fade", "fades"});
    states = in.names(in.root["states"], "normal");
    groups = in.names(in.root["groups"], "all");
    if (groups.size() > AnimationEventGroup::kGroups) throw in.wrong(in.root["groups"], "there are 8 groups at most");
    for (const auto& [name, event] : in.named(in.root["events"])) readEvent(name, event);

    out.WriteInt(AnimationEventResouce::s_Version);
    writeNames(states);
    out.WriteInt(int32_t(in.named(in.root["trees"]).size()));
    for (const auto& [name, tree] : in.named(in.root["trees"])) writeTree(name, tree);
    out.WriteInt(int32_t(events.size()));
    for (const auto& [name, node] : events) node.SaveNode(out);
    writeFades();
    return out.PopBuffer();
  }

 private:
  // Members that are left out keep what a new AnimationEventNode holds, because its own fields are
  // passed as the defaults. The group is the exception: without one the event belongs to group 0,
  // the first that is named.
  void readEvent(const std::string& name, const Json& event) {
    in.object(event, {"id", "animations"}, {"level", "protected", "end", "again", "group"});
    if (name.find('@') != std::string::npos) throw in.wrong(event, "the name of an event can't have an @");
    AnimationEventNode node;
    node.m_strName = name;
    node.m_AnimEventID = in.whole(event["id"], 1, AnimationEventNode::kMaxEvents - 1);
    node.m_uAnimationID = in.animationList(event["animations"]);
    node.m_uBreakLevel = in.whole(event["level"], 0, INT32_MAX, node.m_uBreakLevel);
    node.m_fProtectedTime = in.amount(event["protected"], node.m_fProtectedTime);
    node.m_endReturn = in.oneOf(event["end"], {"parent", "root", "stay"}, node.m_endReturn);
    node.m_sameBreak = in.oneOf(event["again"], {"replay", "keep", "other"}, node.m_sameBreak);
    node.m_nGroup = in.oneOf(event["group"], groups);
    // Leaves store the id and not the name, so two events with one id couldn't be told apart in a
    // tree. The search goes through all earlier events, and the error names the one that has the
    // id.
    for (const auto& [other, earlier] : events)
      if (earlier.m_AnimEventID == node.m_AnimEventID) throw in.wrong(event["id"], "that is the id of " + other);
    events.set(name, node);
  }

  // The phases of skills are there without an entry, and go by their numbers.
  int32_t eventId(const Json& value) const {
    // A number is taken only from s_SkillEvent1 to s_SkillEvent3. Every other event has to be
    // given by name, even though it has an id too.
    if (value.isNumber()) return in.whole(value, AEvent::s_SkillEvent1, AEvent::s_SkillEvent3);
    const AnimationEventNode* node = events.find(in.name(value));
    if (!node) throw in.wrong(value, "there is no event \"" + value.text() + "\"");
    return node->m_AnimEventID;
  }

  // Writes the count, then each name behind its index. {"normal", "swim"} becomes 2, 0, "normal",
  // 1, "swim". The indices are those that other parts of the file use, such as a group in the key
  // of a fade.
  void writeNames(const Names& names) {
    out.WriteInt(int32_t(names.size()));
    for (size_t i = 0; i < names.size(); ++i) {
      out.WriteInt(int32_t(i));
      out.WriteString(names[i]);
    }
  }

  // A state that it doesn't tell is like the first.
  void writeTree(const std::string& name, const Json& tree) {
    // The first state is needed because the others fall back to it. Passing all states as the
    // further members makes a misspelled state an error, where it would otherwise quietly turn
    // into a copy of the first.
    in.object(tree, {"id", states.front()}, states);
    const int32_t id = in.whole(tree["id"], 1, AnimationEventTree::kMaxTrees - 1);
    if (!treeIds.insert(id).second) throw in.wrong(tree["id"], "another tree has that id");
    out.WriteInt(id);
    out.WriteString(name);
    // Exactly one root leaf is written for each state, in the order of `states` and without a
    // count or a name. With the states "normal" and "swim", a tree that has only "normal" writes
    // that leaf twice.
    for (const std::string& state : states) writeLeaf(tree[tree.has(state) ? state : states.front()], 0);
  }

  // An event alone, or with animations of its own and what may follow it. Answers the event.
  int32_t writeLeaf(const Json& leaf, int32_t depth) {
    // The root has depth 0, and a leaf at kMaxDepth itself is still accepted. The test comes
    // before anything of the leaf is written.
    if (depth > AnimationEventLeaf::kMaxDepth) throw in.wrong(leaf, "the tree is too deep");
    if (leaf.isObject()) in.object(leaf, {"event"}, {"animations", "next"});
    const int32_t id = eventId(leaf.isObject() ? leaf["event"] : leaf);
    out.WriteInt(id);
    // Writes a leaf before those that follow it: id, animations, number of followers, then each
    // follower whole, in the same form. A leaf that is only a name has neither animations nor
    // followers.
    AnimationEventNode::WriteAnimations(out, in.animationList(leaf["animations"]));
    out.WriteInt(int32_t(in.list(leaf["next"]).size()));
    // Holds the ids of the direct followers only. The same event may stand again deeper down or
    // under another leaf, but not twice side by side, even when once it is given by name and once
    // by number.
    std::set<int32_t> children;
    for (const Json& next : in.list(leaf["next"]))
      if (!children.insert(writeLeaf(next, depth + 1)).second) throw in.wrong(next, "this event stands here twice");
    return id;
  }

  void writeFades() {
    // Keyed by the pair of groups, so a later entry replaces an earlier one for the same pair, and
    // the pairs are written in the order of their keys.
    std::map<int32_t, float> seconds;
    const auto count = int32_t(groups.size());
    // A missing end stands for every group, because oneOf() then answers the very index that is
    // being tried. With the groups "all" and "arms", {"from": "arms", "seconds": 0.3} sets the
    // pairs (1, 0) and (1, 1). A name that is no group throws, as both ends are looked up at least
    // once.
    const auto set = [&](const Json& from, const Json& to, float fade) {
      for (int32_t src = 0; src < count; ++src)
        for (int32_t dst = 0; dst < count; ++dst)
          if (in.oneOf(from, groups, src) == src && in.oneOf(to, groups, dst) == dst)
            seconds[AnimationEventGroup::key(src, dst)] = fade;
    };
    set({}, {}, in.amount(in.root["fade"], 0.15f));
    // These come after the general fade, which has filled every pair, and overwrite it. Among
    // themselves the last one wins, so wide rules belong before narrow ones.
    for (const Json& fade : in.list(in.root["fades"])) {
      in.object(fade, {"seconds"}, {"from", "to"});
      set(fade["from"], fade["to"], in.amount(fade["seconds"], 0));
    }

    out.WriteInt(int32_t(seconds.size()));
    for (const auto& [pair, fade] : seconds) {
      out.WriteInt(pair);
      out.WriteFloat(fade);
    }
    out.WriteInt(0);  // fades that are a part of the event's life
    writeNames(groups);
  }

  // Holds the parsed file, to which the references to Json values in the other methods point, so
  // it has to live as long as the writing lasts.
  Reader in;
  KerrowStream out;
  Names states, groups;
  OrderedMap<std::string, AnimationEventNode> events;
  std::set<int32_t> treeIds;
};

// --- Companions

ConcomitantEffectData readCompanion(const Reader& in, const Json& source) {
  // Every part is optional. One that is absent leaves its fields as ConcomitantEffectData sets
  // them. One that is there needs both its name and its seconds.
  in.object(source, {}, {"effect", "sound", "material", "shake", "endsWithFigure"});
  // Sets the name through the reference and returns the number, so that the two kept in the data
  // always belong to the same resource.
  const auto resource = [&](const Json& part, eResType type, std::string& name) {
    name = in.name(part["name"]);
    return in.resource(type, name, part["name"]);
  };
  ConcomitantEffectData data;
  if (const Json& effect = source["effect"]; !effect.isNull()) {
    in.object(effect, {"name", "seconds"}, {"delay", "follows"});
    data.m_uEffectID = resource(effect, eResType::eEffect, data.m_strEffectName);
    data.m_fEffectDelayTime = in.amount(effect["delay"], 0);
    data.m_fEDestroyTime = in.amount(effect["seconds"], 0);
    data.m_bFollower = in.flag(effect["follows"]);
  }
  if (const Json& sound = source["sound"]; !sound.isNull()) {
    in.object(sound, {"name", "seconds"}, {"delay"});
    data.m_strAudioName = in.name(sound["name"]);
    data.m_AudioID = in.sound(data.m_strAudioName, sound["name"]);
    data.m_fAudioDelayTime = in.amount(sound["delay"], 0);
    data.m_fADestroyTime = in.amount(sound["seconds"], 0);
  }
  if (const Json& material = source["material"]; !material.isNull()) {
    in.object(material, {"name", "seconds"}, {});
    data.m_uMatID = resource(material, eResType::eMaterial, data.m_strMaterialName);
    data.m_fMaterialDelayDestroyTime = in.amount(material["seconds"], 0);
  }
  // Whether it shakes is decided by the presence of the member, not by its value: "shake": 0 still
  // sets the flag, with an end time of 0.
  data.m_uShake = source.has("shake");
  data.m_fShakeEndTime = in.amount(source["shake"], 0);
  data.m_bDependObject = in.flag(source["endsWithFigure"]);
  return data;
}

// Companions are numbered from 1 as they stand in the file.
std::map<int32_t, ConDataExt> readPlacements(const Reader& in, const Json& uses, const Names& companions) {
  // For each state there are two lists of equal length, both indexed by the animation's number. In
  // Anim, 0 means no companion, which is why companions count from 1.
  std::map<int32_t, ConDataExt> states;
  for (const Json& use : in.list(uses)) {
    in.object(use, {"animation", "companion"}, {"state", "position"});
    ConDataExt& table = states[in.whole(use["state"], 0, INT32_MAX)];
    // The cast turns a negative number into a huge one, so the single comparison below refuses
    // both ends. It also limits how far the lists can grow.
    const auto animation = size_t(in.animation(use["animation"]));
    if (animation > INT16_MAX) throw in.wrong(use["animation"], "its number in tables/animation.csv can't be");
    // Grows the lists to reach this animation and never shrinks them. Animation 7 as the first
    // entry makes 8 places, of which 0 to 6 stay empty; a later entry for 3 fits in without a
    // change.
    table.Anim.resize(std::max(table.Anim.size(), animation + 1));
    table.Pos.resize(table.Anim.size());
    if (table.Anim[animation] != 0) throw in.wrong(use, "this animation has a companion already");
    // oneOf() counts from 0, so the third companion gives 2 and is stored as 3. PackCompanions
    // must number them in the same way.
    table.Anim[animation] = 1 + in.oneOf(use["companion"], companions);

    const Json& at = use["position"];
    if (!at.isNull() && (at.items().size() != 3 || !std::ranges::all_of(at.items(), &Json::isNumber)))
      throw in.wrong(at, "here belongs [x, y, z]");
    table.Pos[animation] = Vec3(at[0].number(), at[1].number(), at[2].number());
  }
  return states;
}

}  // namespace

Bytes PackAnimationEvents(PackJob& job) { return UtilCompress::CompressInZlib(EventsFile(job).write()); }

Bytes PackCompanions(PackJob& job) {
  const Reader in(job);
  in.object(in.root, {"companions", "models"}, {});
  const Json::Object &companions = in.named(in.root["companions"]), &models = in.named(in.root["models"]);
  // Keeps the order of the file. The same order numbers the companions further down, and the two
  // have to agree, or models would point to the wrong ones.
  Names names;
  for (const auto& [name, companion] : companions) names.push_back(name);

  KerrowStream out;
  out.WriteInt(int32_t(models.size()));
  for (const auto& [model, uses] : models) {
    out.WriteInt(in.resource(eResType::eModel, model, uses));
    const std::map<int32_t, ConDataExt> states = readPlacements(in, uses, names);
    out.WriteInt(int32_t(states.size()));
    // For each state the whole list of companions is written first and then the whole list of
    // positions, not in pairs. One count serves both, which holds because readPlacements keeps
    // them equally long.
    for (const auto& [state, table] : states) {
      out.WriteInt(state);
      out.WriteInt(int32_t(table.Anim.size()));
      for (const int32_t companion : table.Anim) out.WriteInt(companion);
      for (const Vec3& position : table.Pos) out.WriteVector3(position);
    }
  }
  out.WriteInt(int32_t(companions.size()));
  for (int32_t id = 0; const auto& [name, companion] : companions) {
    ConcomitantEffectData data = readCompanion(in, companion);
    // Counts up before use, so the first companion gets 1, which matches the numbers in the
    // placements above.
    data.m_cedID = ++id;
    data.m_strName = name;
    data.SaveData(out);
  }
  return UtilCompress::CompressInZlib(out.PopBuffer());
}

}  // namespace client
