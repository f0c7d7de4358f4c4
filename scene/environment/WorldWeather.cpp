/*
 * Keeps particle weather above the ground around the focus and crossfades it when the environment
 * changes. A set is applied with one ApplyEnvironment for each weather and closed with EndApply;
 * Update then steps the fades by the blend that all slots share and moves the instances whose
 * block has changed. A prefab may finish loading after its weather has begun, so a Weather keeps
 * look, places and strength itself and hands them to its instances once they exist.
 */
#include "scene/environment/WorldWeather.h"

#include <algorithm>

#include "components/ParticleSystemProxy.h"
#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/base/random.h"
#include "platform/base/rounding.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"

namespace client {

// The blocks

std::optional<uint32_t> WeatherBlocks::Update(Vec2 focus, float height) {
  const Vec2 at = focus / c_nEnvBlock;
  const glm::ivec2 block(floorToInt(at.x), floorToInt(at.y));
  // The half of the block in which the focus lies picks the neighbours: x = 17 is 1.7 blocks, so
  // columns 1 and 2 are needed; x = 13 needs columns 1 and 0.
  const glm::ivec2 side(at.x - float(block.x) > 0.5f ? 1 : -1, at.y - float(block.y) > 0.5f ? 1 : -1);
  if (block == m_block && side == m_side) return std::nullopt;
  if (block != m_block) m_height = height;
  m_block = block;
  m_side = side;

  const std::array needed{block, block + glm::ivec2(0, side.y), block + glm::ivec2(side.x, 0), block + side};
  // What is no longer needed goes first. The four needed blocks differ, so each one that isn't
  // held yet then finds a free place below.
  for (std::optional<glm::ivec2>& held : m_blocks)
    if (held && !std::ranges::count(needed, *held)) held.reset();
  uint32_t moved = 0;
  for (const glm::ivec2& one : needed) {
    if (std::count(m_blocks.begin(), m_blocks.end(), one)) continue;
    const auto free = std::find(m_blocks.begin(), m_blocks.end(), std::nullopt);
    *free = one;
    moved |= 1u << (free - m_blocks.begin());
  }
  return moved;
}

// The y of a block becomes the z of the world. A place without a block counts as block (0, 0).
WeatherPlaces WeatherBlocks::middles() const {
  WeatherPlaces places;
  for (size_t i = 0; i < places.size(); ++i) {
    const Vec2 middle = (Vec2(m_blocks[i].value_or(glm::ivec2(0))) + 0.5f) * c_nEnvBlock;
    places[i] = {middle.x, m_height, middle.y};
  }
  return places;
}

// One weather

class EnvironmentWorldWeatherController::Weather {
 public:
  explicit Weather(int32_t id) : id(id) {
    m_resource = ResourceSingleton::Inst()->LoadResourceByID(id, bind<&Weather::OnLoaded>(this), 1);
    if (!m_resource) LDebug::Error("天气系统加载资源(" + toText(id) + ")失败");
    if (m_resource && m_resource->IsLoaded()) OnLoaded(m_resource);
  }
  ~Weather() {
    ResourceSingleton* resources = ResourceSingleton::Inst();
    if (!m_resource || !resources) return;
    for (const Value& instance : m_instances)
      if (!instance.isNone()) m_resource->DestroyGameObject(instance);
    resources->UnLoadResource(m_resource, bind<&Weather::OnLoaded>(this));
  }
  const int32_t id;

  void Begin(const EnvironmentWorldWeather& look, const WeatherPlaces& places) {
    // Compared before FadeTo sets the new target. After a FadeOut that is 0, so a weather that
    // returns with some strength is placed anew.
    const bool same = m_shown && look.ParticleStrength == m_strength.to;
    m_strength.FadeTo(look.ParticleStrength);
    if (same) return;
    m_look = look;
    m_shown = true;
    Place(places, ~0u);
  }
  void FadeOut() { m_strength.FadeTo(0); }
  void Hide() {
    m_shown = false;
    m_strength = {};
    show();
  }
  void Step(float progress) {
    m_strength.Step(progress);
    emit();
  }
  void Place(const WeatherPlaces& places, uint32_t moved) {
    // With an ObjectSize of 2 an instance strays up to 3 units from the middle of its block. Those
    // whose bit isn't set keep their offset.
    const float stray = m_look.RandomPosition ? WeatherBlocks::c_nEnvBlock / 2 - m_look.ObjectSize : 0;
    for (size_t i = 0; i < places.size(); ++i)
      if (moved >> i & 1) m_offsets[i] = {randomFloat(-stray, stray), m_look.HeightOffset, randomFloat(-stray, stray)};
    m_places = places;
    show();
  }

 private:
  void OnLoaded(const ResourcePtr& resource) {
    for (size_t i = 0; i < m_instances.size(); ++i) {
      m_instances[i] = resource->InstantiateGameObjectAndCombine(0);
      if (SceneObject* object = InstanceAs<SceneObject>(m_instances[i]))
        m_particles[i] = object->getInChildren<ParticleSystem>(true);
    }
    emit();
    show();
  }
  void emit() const {
    for (const Ref<ParticleSystem>& system : m_particles)
      if (system) ParticleSystemProxy::SetROTConst(system.get(), m_strength.now);
  }
  void show() const {
    for (size_t i = 0; i < m_instances.size(); ++i) {
      SceneObject* object = InstanceAs<SceneObject>(m_instances[i]);
      if (!object) continue;
      object->transform().setPosition(m_places[i] + m_offsets[i]);
      object->transform().setLocalEuler(m_look.WeatherRotation);
      object->setActive(m_shown);
    }
  }

  ResourcePtr m_resource;
  std::array<Value, 4> m_instances;
  std::array<Ref<ParticleSystem>, 4> m_particles;
  EnvironmentWorldWeather m_look;
  WeatherPlaces m_places, m_offsets;
  Fading<float> m_strength;
  bool m_shown = false;
};

// All of them

EnvironmentWorldWeatherController::EnvironmentWorldWeatherController() = default;
// Defined here, where Weather is complete, because the unique_ptrs in the slots need its
// destructor.
EnvironmentWorldWeatherController::~EnvironmentWorldWeatherController() = default;

void EnvironmentWorldWeatherController::ApplyEnvironment(const EnvironmentWorldWeather& weather, float time) {
  if (m_count == m_slots.size())
    return LDebug::Error("环境数据出错，世界环境效果不能应用超过" + toText(int32_t(m_count)) + "份数据");
  m_blend.Start(time, weather.EffectChangeTime);
  auto& [active, last] = m_slots[m_count++];
  // With rain active and snow fading out, a call for snow swaps the two, and snow goes on from its
  // present strength. A call for fog swaps them as well, but then fog replaces the snow, and rain
  // is what fades out.
  const auto isIt = [&](const std::unique_ptr<Weather>& one) { return one && one->id == weather.PrefabResId; };
  if (!isIt(active)) {
    std::swap(active, last);
    if (!isIt(active))
      active = weather.PrefabResName.empty() ? nullptr : std::make_unique<Weather>(weather.PrefabResId);
  }
  if (last) last->FadeOut();
  if (active) active->Begin(weather, places());
}

void EnvironmentWorldWeatherController::EndApply() {
  // After two weathers this ends slots 2 and 3, and the count is back at 0 for the next set. An
  // ended weather stays in last, so that it can return without a new load.
  for (size_t i = std::exchange(m_count, 0); i < m_slots.size(); ++i) {
    auto& [active, last] = m_slots[i];
    if (active) last = std::move(active);
    if (last) last->Hide();
  }
}

bool EnvironmentWorldWeatherController::Update(Vec2 focus, float height, float time) {
  const std::optional<float> progress = m_blend.Update(time);
  const std::optional<uint32_t> moved = m_blocks.Update(focus, height);
  for (auto& [active, last] : m_slots) {
    if (active && progress) active->Step(*progress);
    // At the end of the blend the old weather is hidden instead of stepped. While it fades it
    // keeps its places, even if the blocks move.
    if (last && progress) *progress < 1 ? last->Step(*progress) : last->Hide();
    if (active && moved) active->Place(places(), *moved);
  }
  return moved.has_value();
}

}  // namespace client
