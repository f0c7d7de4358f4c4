/*
 * Draws the weather's pictures over the screen and cross-fades them when the weather changes. A
 * set comes as one ApplyEnvironment call for each picture and then EndApply; m_count gives each
 * call the next slot and returns to 0 at the end. A slot holds the picture that comes in and the
 * one that goes out. All slots share one blend, whose progress Update hands to both pictures
 * before it moves the scrolling, turns the frames and drops what has faded out.
 */
#include "scene/environment/ScreenWeather.h"

#include <algorithm>
#include <cmath>

#include "core/LDebug.h"
#include "graphics/ScreenQuads.h"
#include "graphics/ShaderManager.h"
#include "platform/base/number.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/HeldTexture.h"

namespace client {

// One picture

class EnvironmentScreenWeatherController::Overlay {
 public:
  Overlay(int32_t id, SceneObject& root, int32_t slot) : id(id), m_quad(MeshEx::Make<ScreenQuad>()) {
    constexpr int32_t kShader = 30601;
    m_quad->Mesh()->setBounds({{}, Vec3(1000)});  // the shader places it, wherever its node is
    m_material = create<Material>(ShaderManager::Inst()->GetShader(kShader));
    m_material->setFloat("_alpha", 0);
    m_object = SceneObject::make("ScreenEffect" + toText(slot));
    m_object->setActive(false);
    m_object->transform().setParent(&root.transform(), Transform::Keep::Local);
    m_object->transform().setLocalPosition({0, -slot, 0});
    m_object->add<MeshFilter>().setSharedMesh(m_quad->Mesh());
    auto& renderer = m_object->add<MeshRenderer>();
    renderer.setSharedMaterial(m_material.get());
    renderer.sortingLayer = SortingLayer::idOf("Top Most");  // above the crowns of flat trees
    renderer.sortingOrder = INT16_MAX;
    const auto show = [this](Texture* texture) {
      m_material->setMainTexture(texture);
      if (m_object) m_object->setActive(texture != nullptr);
    };
    if (!m_picture.Load(id, show)) LDebug::Error("天气系统加载资源(" + toText(id) + ")失败");
  }
  ~Overlay() {
    destroyNow(m_object);
    destroyNow(m_material);
    m_quad->Destroy();
  }
  const int32_t id;
  eEnvScreenType type() const { return m_look.eScreenType; }

  // It keeps the place that it got first.
  void Begin(const EnvironmentScreenWeather& look, float time) {
    // Must be read before m_look changes: ApplyEnvironment lets no eNone through, so the type is
    // eNone only until the first Begin.
    const bool first = type() == eEnvScreenType::eNone;
    m_look = look;
    m_fLastFrameTime = time;
    m_alpha.FadeTo(1);
    if (first) place();
  }
  void SetScrollScreenFull() {
    m_material->setVector("_posoffset", {-1, 1, 2, -2});
    // One and a half pictures across, from -0.25 to 1.25, which puts a whole one in the middle.
    m_material->setTextureScale("_MainTex", {1.5f, 1});
    m_material->setTextureOffset("_MainTex", m_offset = {-0.25f, 0});
  }
  void FadeOut() { m_alpha.FadeTo(0); }
  void Step(float progress) { m_material->setFloat("_alpha", m_alpha.Step(progress)); }

  void Update(float time, float dTime) {
    if (type() == eEnvScreenType::eScroll && m_look.NeedScroll) {
      // The fraction keeps the offset between 0 and 1: 0.1 - 0.5 * 0.4 = -0.1 becomes 0.9.
      m_offset = glm::fract(m_offset - m_look.ScrollSpeed * dTime);
      m_material->setTextureOffset("_MainTex", m_offset);
    } else if (type() == eEnvScreenType::eUVAnimate && time - m_fLastFrameTime > m_look.UVAnimateSpeed) {
      // Goes on by one frame's time and not to the present, so that lost time is made up in the
      // next updates, one frame in each.
      m_fLastFrameTime += m_look.UVAnimateSpeed;
      if (++m_frame.x >= sheet().x) m_frame = {0, m_frame.y + 1 < sheet().y ? m_frame.y + 1 : 0};
      showFrame();
    }
  }

 private:
  Vec2 sheet() const { return glm::max(Vec2(m_look.UVAnimateData), 1.f); }
  void showFrame() const {
    const Vec4& data = m_look.UVAnimateData;
    // Rows count from the top but the offset from the bottom: with a height of 0.25, row 0 begins
    // at 0.75.
    m_material->setTextureOffset("_MainTex", {m_frame.x * data.z, 1 - (m_frame.y + 1) * data.w});
  }
  void place() const {
    constexpr float kNarrower = 2.f / 3;  // a square on a screen of 3 : 2
    Vec4 uv = m_look.UVData;
    if (type() == eEnvScreenType::eUVAnimate) {
      if (uv == Vec4(0)) uv = {0, 0, 1, 1};
      uv.x *= kNarrower;
      // In a square sheet of 4 columns and 2 rows a frame is half as wide as high, hence the
      // factor 2 / 4.
      uv.z *= sheet().y / sheet().x;
      m_material->setTextureScale("_MainTex", 1.f / sheet());
      showFrame();
    }
    // UVData holds the middle and half the size: (0, 0, 1, 1) gives a left edge of -2/3, a top of
    // 1, a width of 4/3 and a height of 2.
    m_material->setVector("_posoffset", {uv.x - uv.z * kNarrower, uv.y + uv.w, 2 * uv.z * kNarrower, -2 * uv.w});
  }

  const std::shared_ptr<ScreenQuad> m_quad;
  Ref<Material> m_material;
  Ref<SceneObject> m_object;
  HeldTexture m_picture;
  EnvironmentScreenWeather m_look;
  Fading<float> m_alpha;
  Vec2 m_offset, m_frame;  // column and row
  float m_fLastFrameTime = 0;
};

// All of them

EnvironmentScreenWeatherController::EnvironmentScreenWeatherController()
    : m_root(SceneObject::make("EnvironmentScreenRoot")) {}

EnvironmentScreenWeatherController::~EnvironmentScreenWeatherController() {
  // The pictures' nodes hang on the root, so they go first; left to the members' own end they
  // would outlive it.
  m_slots = {};
  destroyNow(m_root);
}

void EnvironmentScreenWeatherController::Slot::Unset() {
  if (incoming) outgoing = std::move(incoming);
  if (outgoing) outgoing->FadeOut();
}

void EnvironmentScreenWeatherController::ApplyEnvironment(const EnvironmentScreenWeather& weather, float time) {
  const auto number = int32_t(m_count);
  if (m_count == m_slots.size())
    return LDebug::Error("环境数据出错，屏幕环境效果不能应用超过" + toText(number) + "份数据");
  // Each picture starts the shared blend anew, so the last one of a set decides how long all of
  // them take.
  m_blend.Start(time, m_fChangeTime = weather.EffectChangeTime);
  Slot& slot = m_slots[m_count++];
  if (weather.eScreenType == eEnvScreenType::eNone) {
    LDebug::Error("环境数据出错，摄屏幕环境出现未知的动画类型 ", "eNone");
    return slot.Unset();
  }

  slot.outgoing = nullptr;
  // The same picture stays and only takes the new settings, without a fade from itself to itself.
  if (!slot.incoming || slot.incoming->id != weather.ScreenResId) {
    slot.Unset();
    slot.incoming = std::make_unique<Overlay>(weather.ScreenResId, *m_root, number);
  } else if (slot.incoming->type() != weather.eScreenType) {
    constexpr char kText[] = "暂时不支持相同图片UV动画到简单滚动的平滑过渡(一般来说也不会有需要支持的情况)";
    weather.eScreenType == eEnvScreenType::eScroll ? LDebug::Error(kText) : LDebug::Warning(kText);
  }
  slot.incoming->Begin(weather, time);
}

void EnvironmentScreenWeatherController::EndApply(float time) {
  if (m_count == 0) m_blend.Start(time, m_fChangeTime / 2);
  // After a set of two, slots 2 and 3 fade out, and the next set begins at slot 0 again.
  for (size_t i = std::exchange(m_count, 0); i < m_slots.size(); ++i) m_slots[i].Unset();
}

void EnvironmentScreenWeatherController::SetScrollScreenFull(size_t slot) {
  if (const auto& overlay = m_slots.at(slot).incoming) overlay->SetScrollScreenFull();
}

void EnvironmentScreenWeatherController::Update(Vec2 focus, float height, float time, float dTime) {
  const std::optional<float> progress = m_blend.Update(time);
  m_root->transform().setLocalPosition({focus.x, height - 10, focus.y});
  for (Slot& slot : m_slots) {
    if (progress == 1.f) slot.outgoing = nullptr;
    for (Overlay* overlay : {slot.incoming.get(), slot.outgoing.get()}) {
      if (overlay && progress) overlay->Step(*progress);
      if (overlay) overlay->Update(time, dTime);
    }
  }
}

}  // namespace client
