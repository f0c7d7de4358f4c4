// The type "cut": a file NAME.cut.json, whose members demo/README.md tells. Each flight of its camera becomes a
// resource "NAME_flight1" of the type anim, and the table "cutsceneinfo" gets its row.
#include <set>

#include "core/streams/UtilCompress.h"
#include "cutscenes/data/CutSceneData.h"
#include "demo/pack/AssetFiles.h"
#include "demo/pack/SourceJson.h"
#include "demo/pack/maps/JsonFields.h"
#include "demo/pack/types/Types.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

using enum eCutSceneKeyType;

// The rate at which a blend that lasts so many seconds runs from 0 to 1: 4 seconds give 0.25. An
// infinite time gives 0 as well, and keys() counts on that for a key with nothing after it.
float perSecond(float seconds) { return seconds > 0 ? 1 / seconds : 0; }

// The position of the word in the list is cast to the enum, so the words must stay in the order of
// the enum's values.
eCutSceneTransitionMode transitionOf(JsonFields& f) {
  return eCutSceneTransitionMode(f.oneOf("then", {"blend", "jump", "hold"}));
}

// --- Flights

// No flight lasts until the next key, so nothing can be held there.
eCutSceneTransitionMode outOfFlight(JsonFields& f) {
  return eCutSceneTransitionMode(f.oneOf("then", {"blend", "jump"}));
}

// A place and direction of the camera at a time of the cut, counted in the cut's seconds and not
// from the start of the flight. The angles are in degrees, and z stays 0, so a flight never rolls.
struct Pose {
  float time = 0;
  Vec3 at, angles;
};

// Both the clip (PackFlight) and the camera's keys (CutSource::camera) are made from this, so the
// two agree about times, places and angles.
std::vector<Pose> posesOf(JsonFields& flight) {
  std::vector<Pose> poses;
  flight.each("poses", [&](JsonFields& f) {
    Pose pose;
    Vec3 look;
    f.need("time", pose.time).need("at", pose.at).need("look", look);
    // Equal times would make curveThrough divide by zero.
    f.check(poses.empty() || pose.time > poses.back().time, "time", "is later than the one before");
    const Vec3 way = look - pose.at;
    // The pitch is negative when looking up: a way of (0, 5, 5) gives x = -45 and y = 0, and a way
    // of (5, 0, 0) gives y = 90.
    pose.angles = glm::degrees(Vec3(std::atan2(-way.y, std::hypot(way.x, way.z)), std::atan2(way.x, way.z), 0));
    // After a yaw of 170 a raw one of -170 becomes 190: the remainder of -340 is 20. Otherwise the
    // curve would swing back through 340 degrees. Angles may thus leave the range of -180 to 180.
    if (!poses.empty())  // the shorter way round
      pose.angles.y = poses.back().angles.y + std::remainder(pose.angles.y - poses.back().angles.y, 360.f);
    poses.push_back(pose);
  });
  flight.check(poses.size() >= 2, "poses", "are two at least");
  return poses;
}

// Smoothly through all of them, from a standstill to a standstill.
Curve curveThrough(const std::vector<Pose>& poses, Vec3 Pose::* what, int axis) {
  std::vector<CurveKey> keys;
  // A clip starts at 0, wherever its flight lies in the cut: poses at 5 and 7 seconds become keys
  // at 0 and 2.
  for (const Pose& pose : poses) keys.push_back({pose.time - poses[0].time, (pose.*what)[axis]});
  // An inner key gets the slope between its two neighbours: with (0, 0), (1, 2) and (4, 6) the
  // middle tangent is 6 / 4 = 1.5. The first and last key keep their default tangents, and with
  // two poses the loop does nothing.
  for (size_t i = 1; i + 1 < keys.size(); ++i)
    keys[i].inTangent = keys[i].outTangent =
        (keys[i + 1].value - keys[i - 1].value) / (keys[i + 1].time - keys[i - 1].time);
  return Curve(std::move(keys));
}

// Counts from 0 but names from 1: flight 0 of "lobby" is "lobby_flight1". FlightsOfCut gives the
// resources these names and CutSource::camera looks them up, so both must build them here.
std::string flightName(const ResInfo& cut, size_t number) {
  return cut.m_OrgName + "_flight" + std::to_string(number + 1);
}

// Runs as the job of one flight's own row. The source is still the whole cut file, from which the
// number picks the flight.
Bytes PackFlight(PackJob& job, size_t number) {
  const SourceJson file(job.source);
  AnimationClip& clip = *create<AnimationClip>();
  clip.setName(job.row.m_OrgName);
  clip.wrapMode = WrapMode::Hold;
  JsonFields::Read(file.root["camera"]["flights"][number], "camera.flights", [&](JsonFields& f) {
    const std::vector<Pose> poses = posesOf(f);
    // The clip has no use for this word, so the result is dropped; the cut itself stores it in the
    // flight's key.
    outOfFlight(f);
    for (int axis = 0; axis < 3; ++axis) {
      clip.bind("", "Transform", std::string("m_LocalPosition.") + "xyz"[axis], curveThrough(poses, &Pose::at, axis));
      clip.bind("", "Transform", std::string("localEuler.") + "xyz"[axis], curveThrough(poses, &Pose::angles, axis));
    }
  });
  KerrowStream out;
  WriteClip(out, clip);
  // The clip is held by a plain pointer, so it is destroyed by hand, and only once WriteClip has
  // put it into the stream.
  destroyNow(&clip);
  return UtilCompress::CompressInZlib(out.GetBuffer());
}

// --- The cut

class CutSource {
 public:
  // The names of all roles are gathered before anything else is read, because the camera comes
  // before the roles and a role may look at one further down the list.
  CutSource(PackJob& job, const SourceJson& file) : m_job(job) {
    for (const Json& role : file.root["roles"].items()) m_roles.push_back(role["name"].text());
    JsonFields::Read(file, [this](JsonFields& f) { cut(f); });
  }
  CutSceneData data;

 private:
  void cut(JsonFields& f) {
    // The length must be read before any item, since item() takes it as the end of those that name
    // none.
    f.need("seconds", data.mTotalTime)("mute", data.mbCutSceneSoundOnly)("gameUI", data.mbNeedGameUI);
    f("fog", data.mbFog)("lockedAreas", data.mbUseTerrainAreaEffect);
    // "all" is 1 and sets mbTrueWorld, "nothing" is 2 and sets mOnlyCutScene; "map" leaves both
    // false.
    const int32_t shows = f.oneOf("shows", {"map", "all", "nothing"});
    data.mbTrueWorld = shows == 1;
    data.mOnlyCutScene = shows == 2;

    // Items are played from the last to the first, and the camera must see where the roles have got to.
    f.object("camera", item<CameraCutSceneData>(&CutSource::camera));
    f.each("roles", item<ObjectCutSceneData>(&CutSource::role));
    f.each("effects", item<ElementCutSceneData>(&CutSource::effect));
    f.each("views", item<UICutSceneData>(&CutSource::view));
    f.each("sounds", item<SoundCutSceneData>(&CutSource::sound));
    f.each("shakes", item<ShakeCutSceneData>(&CutSource::shake));
    // Players count from 1 in the file and from 0 in the data. They are bound last, when every
    // role has been read.
    for (const auto& [player, roleId] : m_players) data.BindCutRoleEditID_PlayerIdx(roleId, player - 1);
  }

  template <class Item>
  JsonFields::Reader item(void (CutSource::*read)(JsonFields&, Item&)) {
    // The reader for one kind of item: it sets the span, lets the given method fill in the rest,
    // and only then hands the item to the data. Until then the method may keep pointers into it.
    return [=, this](JsonFields& f) {
      auto one = std::make_unique<Item>();
      one->m_fEnd = data.mTotalTime;
      f("from", one->m_fBegin)("until", one->m_fEnd);
      // shake() divides by this span, so it must not be empty.
      f.check(one->m_fEnd > one->m_fBegin, "until", "is later than its beginning");
      (this->*read)(f, *one);
      data.AddItem(std::move(one));
    };
  }

  // Each key blends to the next in the time between them, or to a flight that comes first.
  template <class Key>
  std::vector<Key*> keys(JsonFields& owner, const char* name, CutSceneItemBaseData& item, eCutSceneKeyType type,
                         const std::function<void(JsonFields&, Key&)>& read) {
    // Only pointers for the caller and for the second loop; the keys themselves belong to the
    // item.
    std::vector<Key*> all;
    owner.each(name, [&](JsonFields& f) {
      Key& key = static_cast<Key&>(item.AddKey(type));
      // A key without a time sits at the item's beginning, so two that both leave it out fail the
      // check below.
      key.mKeyTime = item.m_fBegin;
      f("time", key.mKeyTime);
      f.check(all.empty() || key.mKeyTime > all.back()->mKeyTime, "time", "is later than the one before");
      read(f, key);
      all.push_back(&key);
    });
    // A second pass, because a key's successor is known only when all have been added.
    for (Key* key : all) {
      // The last key has no successor and gets the rate 0. With keys at 2 and 6 seconds the first
      // gets 1 / 4, but a flight that starts at 4 cuts that to 1 / 2.
      float until = key->_Next ? key->_Next->mKeyTime : INFINITY;
      // Finds flights only because camera() adds them before it calls moves().
      for (auto* clip = item.First<CutSceneKeyBase>(eCamClip); clip; clip = clip->_Next)
        if (clip->mKeyTime > key->mKeyTime) until = std::min(until, clip->mKeyTime);
      key->_inner_coe = perSecond(until - key->mKeyTime);
    }
    return all;
  }

  void moves(JsonFields& owner, CutSceneItemBaseData& item) {
    keys<CutScenePositionKey>(owner, "way", item, ePosition, [](JsonFields& f, CutScenePositionKey& key) {
      Vec3 at;
      std::vector<Vec2> rests;
      f.need("at", at)("curve", key.mData)("rests", rests);
      // Checked while mData holds just the curve's points, which leaves room for the key's own
      // place, put in front of them.
      f.check(key.mData.size() < key.MaxPoint, "curve", "has one or two points");
      key.mData.insert(key.mData.begin(), at);
      key.mTransitionType = transitionOf(f);
      for (const Vec2& rest : rests) {
        key.mStopList.push_back({rest.x, rest.y});
        // The second number of each rest is its length: rests of 1 and 2 seconds make 3.
        key.mTotalStopTime += rest.y;
      }
    });
    keys<CutSceneRotateKey>(owner, "turns", item, eRotation, [this](JsonFields& f, CutSceneRotateKey& key) {
      using enum eCutSceneDirectionType;
      // The three answers count as 0 or 1, so the sum is 1 just when a single one is given.
      f.check(f.has("angles") + f.has("along") + f.has("look") == 1, "angles",
              "or along or look is needed, one of them");
      f("angles", key.mEuler)("offset", key.mLookRoleOffset);
      const bool level = f.oneOf("along", {"way", "ground"}) == 1;
      key.mLookRoleID = roleOf(f, "look");
      // Since exactly one member is there, the two tangent types are reached only with "along".
      key.mDirType = f.has("look") ? eTargetObject : f.has("angles") ? eEulerKey : level ? eLevelTangent : eTangent;
      key.mTransitionType = transitionOf(f);
    });
  }

  void sizes(JsonFields& owner, CutSceneItemBaseData& item) {
    keys<CutSceneScaleKey>(owner, "sizes", item, eScale, [](JsonFields& f, CutSceneScaleKey& key) {
      f.need("size", key.mScale);
      key.mTransitionType = transitionOf(f);
    });
  }

  void camera(JsonFields& f, CameraCutSceneData& item) {
    float fov = 45, near = 0.3f, far = 200;
    f("fov", fov)("near", near)("far", far)("background", item.m_Color);
    f.check(fov > 0 && fov < 180, "fov", "is between 0 and 180");
    item.setFov(fov), item.setNearClip(near), item.setFarClip(far), item.setColor(item.m_Color);

    std::vector<CutSceneCamAnimClipKey*> clips;
    f.each("flights", [&](JsonFields& flight) {
      const std::vector<Pose> poses = posesOf(flight);
      // A flight may begin at the very moment the one before it ends, but not earlier.
      flight.check(clips.empty() || poses[0].time >= clips.back()->ClipTimeEnd(), "poses", "follow the flight before");
      auto& clip = static_cast<CutSceneCamAnimClipKey&>(item.AddKey(eCamClip));
      // The number of flights so far is this one's number, so the name must be made before the key
      // is added to clips.
      clip.mAnimationName = flightName(m_job.row, clips.size());
      clip.mAnimationID = m_job.numberOf(eResType::eAnim, clip.mAnimationName);
      clip.mKeyTime = poses.front().time;
      clip.mAnimClipTimeLen = poses.back().time - clip.mKeyTime;
      clip.mBeginPos = poses.front().at, clip.mBeginAngle = poses.front().angles;
      clip.mEndPos = poses.back().at, clip.mEndAngle = poses.back().angles;
      clip.mbUseCtrlData = true;
      clip.mPosOutType = clip.mRotOutType = outOfFlight(flight);
      clips.push_back(&clip);
    });
    moves(f, item);
    item.OnAdded();  // links the clips to the keys
    for (CutSceneCamAnimClipKey* clip : clips) {
      // From the end of the flight the camera blends to the next key of its own kind, or to the
      // next flight when there is none. A flight that ends at 5 with a key at 7 gets 0.5; with
      // nothing after it, 0.
      const auto speedTo = [clip](const CutSceneKeyBase* key) {
        if (!key) key = clip->_Next;
        return key ? perSecond(key->mKeyTime - clip->ClipTimeEnd()) : 0;
      };
      clip->_inner_coe_pos = speedTo(clip->nextPos);
      clip->_inner_coe_rot = speedTo(clip->nextRot);
    }
  }

  void role(JsonFields& f, ObjectCutSceneData& item) {
    int32_t player = 0;
    item.m_useClone = false;
    f.need("name", item.mDisplayName).need("display", item.mDisplayId)("player", player)("copy", item.m_useClone);
    checkDisplay(f, "display", item.mDisplayId);
    item.mRoleEditId = roleOf(f, "name");
    // This role joins the data only after this method returns, so a number found here belongs to
    // an earlier role with the same name.
    f.check(!data.RoleManager().Has(item.mRoleEditId), "name", "is that of another role");
    f.check(player >= 0 && player <= data.cMultiPlayerCount, "player", "is 1, 2 or 3");
    // 0 means that no player is bound; emplace refuses a player that another role has taken.
    if (player > 0) f.check(m_players.emplace(player, item.mRoleEditId).second, "player", "has another role");
    moves(f, item);
    sizes(f, item);
    keys<CutSceneAnimKey>(f, "plays", item, eAnim, [this](JsonFields& play, CutSceneAnimKey& key) {
      // A key at time 0 has nothing to fade from; later ones take 0.2 seconds unless "fade" says
      // otherwise.
      key.mCrossTime = key.mKeyTime > 0 ? 0.2f : 0;
      play.need("animation", key.mAnimName)("fade", key.mCrossTime)("mount", key.mHouseID);
      play("mountAnimation", key.mHouseAnimName)("rides", key.mPlayLength);
      checkDisplay(play, "mount", key.mHouseID);
      key.mAnim = animationOf(play, "animation", key.mAnimName);
      if (!key.mHouseAnimName.empty()) key.mHouseAnim = animationOf(play, "mountAnimation", key.mHouseAnimName);
    });
    keys<CutSceneEquipKey>(f, "equipment", item, eEquip, [this](JsonFields& change, CutSceneEquipKey& key) {
      // What is taken off goes into the list before what is put on.
      for (const bool on : {false, true})
        change.each(on ? "on" : "off", [&](JsonFields& one) { key.mEquipKeyDatas.push_back(piece(one, on)); });
    });
  }

  CutSceneEquipKeyData piece(JsonFields& f, bool on) {
    using enum eCutSceneEquipType;
    CutSceneEquipKeyData entry;
    std::string bone;
    f("bone", bone)("model", entry.mName)("display", entry.mID);
    checkDisplay(f, "display", entry.mID);
    // With a model, mID is the number of a resource; otherwise it stays the number of a display
    // row.
    if (f.has("model")) entry.mID = m_job.numberOf(eResType::eModel, entry.mName);
    const int32_t part = f.oneOf("part", {"body", "helmet", "hands", "legs", "shoes"});
    if (f.has("part")) {
      entry.mType = eChangePart;
      // The word's position is added to the first part: "legs" is ePart_body + 3. The words must
      // keep the order of the enum.
      entry.mBoneName = eBoneName(eBoneName::ePart_body + part);
      f.check(on == f.has("model"), "model", "names the suit that is put on");
      return entry;
    }
    entry.mBoneName = BoneName::StringToType(bone);
    f.check(entry.mBoneName != eBoneName::eMax_Bone, "bone", "is one like \"v_weapon_r\"");
    f.check(f.has("model") != f.has("display"), "model", "or display is needed, one of them");
    entry.mType = f.has("model") ? (on ? eAttachRes : eDetachRes) : (on ? eAttachDisplay : eDetachDisplay);
    return entry;
  }

  void effect(JsonFields& f, ElementCutSceneData& item) {
    f.need("effect", item.mElementCombineID);
    // Either end is the name of a role or a place: a text is looked up among the roles, all else
    // is read as a position.
    const auto end = [&](const char* name, int32_t& roleId, Vec3& place) {
      if (f.take(name).isText())
        roleId = roleOf(f, name);
      else
        f(name, place);
    };
    end("source", item.mSrcRoleID, item.mSrcPos);
    end("target", item.mDestRoleID, item.mDestPos);
  }

  void view(JsonFields& f, UICutSceneData& item) {
    f.need("view", item.mUIName)("id", item.mUserDefID);
    item.mUIResID = m_job.numberOf(eResType::ePlumeResource, item.mUIName);
    data.mbHaveUIItem = true;
    moves(f, item);
    sizes(f, item);
  }

  // Its event has all the rest; only of a plain clip the cut tells whether it loops. What does ends with the item.
  void sound(JsonFields& f, SoundCutSceneData& item) {
    bool loops = false;
    item._mSoundVolume = 1;
    f.need("sound", item._mSoundName)("loop", item._mbLoop);
    f.check(SoundOfEvent(m_job, item._mSoundName, &loops) != 0, "sound", "is an event of a bank");
    // A clip that loops by itself does so even when the file says "loop": false.
    item._mbLoop |= loops;
  }

  void shake(JsonFields& f, ShakeCutSceneData& item) {
    Vec3 strength;
    f.need("strength", strength);
    // The decay uses up the strength over the span of the item: 0.6 over 3 seconds loses 0.2 each
    // second.
    const Vec3 decay = strength / (item.m_fEnd - item.m_fBegin);
    CameraShakeData& s = item.mShakeData;
    s._fXSpeed = strength.x, s._fYSpeed = strength.y, s._fZSpeed = strength.z;
    s._fXDecay = decay.x, s._fYDecay = decay.y, s._fZDecay = decay.z;
  }

  // 0 when the member isn't there.
  int32_t roleOf(JsonFields& f, const char* member) const {
    if (f.take(member).isNull()) return 0;
    f.check(!m_roles.empty(), member, "names a role, and there are none");
    // Roles count from 1, which keeps 0 free for "no role".
    return f.oneOf(member, m_roles) + 1;
  }

  int32_t animationOf(JsonFields& f, const char* member, const std::string& name) {
    SourceTable table(m_job.use(m_job.content.find("tables/animation.csv")));
    for (int32_t row = 0; row < table.csv.GetRows(); ++row)
      if (table.csv.GetData(row, 1) == name) return table.csv.GetIntData(row, 0);
    // The 0 only gives the expression a value; the failed check reports the missing name.
    return f.check(false, member, "is a row of tables/animation.csv"), 0;
  }

  void checkDisplay(JsonFields& f, const char* member, int32_t number) {
    if (!f.has(member)) return;
    const std::string rows = m_job.content.find("tables/displayconfig.csv");
    // Without the table there is nothing to compare with, and any number passes.
    if (rows.empty()) return;
    // The numbers are read at the first check and kept for the later ones.
    if (m_displays.empty()) {
      SourceTable table(m_job.use(rows));
      for (int32_t row = 0; row < table.csv.GetRows(); ++row) m_displays.insert(table.csv.GetIntData(row, 0));
    }
    f.check(m_displays.contains(number), member, "is a row of tables/displayconfig.csv");
  }

  PackJob& m_job;
  std::set<int32_t> m_displays;  // the numbers of all
  std::vector<std::string> m_roles;
  std::map<int32_t, int32_t> m_players;  // their roles
};

}  // namespace

std::vector<SourceRow> FlightsOfCut(const SourceRow& cut, const Sources&) {
  const SourceJson file(cut.source);
  std::vector<SourceRow> rows;
  // The index is captured by value, since the function runs later, when this loop is over.
  for (size_t i = 0; i < file.root["camera"]["flights"].size(); ++i)
    rows.push_back({std::make_shared<ResInfo>(flightName(*cut.row, i), "anims/", 0, eResType::eAnim, 0, 0), cut.source,
                    cut.later, [i](PackJob& job) { return PackFlight(job, i); }});
  return rows;
}

Bytes PackCut(PackJob& job) {
  const SourceJson file(job.source);
  CutSource cut(job, file);
  KerrowStream out;
  cut.data.Save(out);
  // The size is that of the data before compression, in units of 1024 bytes plus 1: 4096 bytes
  // give 5.
  job.addRow("cutsceneinfo", {"name:string", "resid:int", "size:float", "time:float"},
             {toLower(job.row.m_OrgName), toText(job.row.m_ResID), toText(out.Length() / 1024 + 1),
              toText(cut.data.mTotalTime)});
  return UtilCompress::CompressInZlib(out.GetBuffer());
}

}  // namespace client
