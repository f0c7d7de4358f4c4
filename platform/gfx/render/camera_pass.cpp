/*
 * Draws one camera: its callbacks may change it first, then its picture is cleared and drawn, and
 * image filters carry the result to the target. A CameraPass exists for one such drawing, and
 * currentPass with outer_ chains the passes when cameras draw each other. color_ and depth_ are
 * what is drawn into, which may be a temporary image for the filters; samples_, when not 0, takes
 * the drawing in their place and is resolved into them. Callbacks can switch off or destroy
 * cameras and components, so these are asked again before use. drawCameras() does this for the
 * enabled cameras once a frame.
 */
#include "platform/gfx/render/camera_pass.h"

#include <algorithm>

#include "platform/app/window.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/blit.h"
#include "platform/gfx/render/draw_list.h"
#include "platform/gfx/render/frame.h"
#include "platform/gfx/render/light_table.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/gfx/render/samples.h"
#include "platform/gfx/render/view.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// The outermost pass has level 1, so a fifth camera inside four others is refused.
constexpr int kDeepest = 4;  // cameras drawn from inside other cameras' filters

// The innermost pass at work, or null while no camera is being drawn.
CameraPass* currentPass = nullptr;

const int camDepth = propertyId("_CamDepth");

}  // namespace

CameraPass::CameraPass(Camera& camera) : camera_(camera), outer_(currentPass), level_(outer_ ? outer_->level_ + 1 : 1) {
  // A camera drawn from inside another replaces _CamDepth; the outer one's texture is kept here so
  // that its remaining filters find it again.
  globalProperties().get(camDepth, outerDepthCopy_);
  currentPass = this;
}

CameraPass::~CameraPass() {
  currentPass = outer_;
  // Comes before the copy is given back, so that _CamDepth does not go on naming a texture that
  // others may take.
  setGlobalTexture(camDepth, outerDepthCopy_.get());
  if (depthCopy_) giveBackTemporary(depthCopy_);
  // drawPicture() gives its samples back itself; they are still held here only if an exception cut
  // it short.
  if (samples_) giveBackSamples(samples_);
}

const Camera* CameraPass::current() { return currentPass ? &currentPass->camera_ : nullptr; }

void CameraPass::run(Camera& camera) {
  CameraPass pass(camera);
  // Checked after the pass has been entered, so its destructor also unwinds the refused case.
  if (pass.level_ > kDeepest) {
    logError("camera " + camera.name() + ": cameras draw each other more than " + std::to_string(kDeepest) +
             " levels deep");
    return;
  }
  const GraphicsGroup group([&] { return camera.name(); });
  pass.render();
  checkGraphics(camera.name().c_str());
}

std::vector<CameraPass::Listener> CameraPass::listeners() const {
  std::vector<Listener> out;
  for (Component* c : camera_.object().components())
    if (auto* callbacks = dynamic_cast<CameraCallbacks*>(c); callbacks && c->activeAndEnabled())
      out.push_back({c, callbacks});
  return out;
}

std::string CameraPass::Listener::title(const char* callback) const {
  // The component may be gone by the time its name is wanted for a log; then the callback's name
  // has to do.
  return component ? component->classInfo().name() + "." + callback : callback;
}

template <class F>
void CameraPass::tell(const char* what, F&& call) const {
  // The list is settled before the first call, so a component attached by a callback is not told
  // in this round. The try encloses a single turn of the loop: a listener that throws is logged
  // and the next ones still get their call.
  for (const Listener& l : listeners()) try {
      if (!l.active()) continue;
      [[maybe_unused]] const GraphicsGroup group([&] { return l.title(what); });
      call(*l.callbacks);
    } catch (const std::exception& e) {
      logException(l.title(what), e);
    }
}

void CameraPass::render() {
  const Ref<Camera> alive = &camera_;
  tell("onBeforeCull", [this](CameraCallbacks& c) { c.onBeforeCull(camera_); });
  // onBeforeCull may have destroyed the camera. The Ref then tests false, and camera_ must not be
  // touched any more.
  if (!alive) return;

  // Read after onBeforeCull, which may change the target. With only a depth buffer set, colour
  // goes to the screen; with only a colour buffer set, that texture's own depth serves.
  const bool split = camera_.colorBuffer_ || camera_.depthBuffer_;
  RenderTexture* const target = camera_.target_.get();
  RenderTexture& whole = target ? *target : screenTarget();
  color_ = split && camera_.colorBuffer_ ? camera_.colorBuffer_.get() : &whole;
  depth_ = split && camera_.depthBuffer_ ? camera_.depthBuffer_.get() : color_;

  if (!color_->make() || !depth_->make()) return;

  const auto all = listeners();
  const bool filtered =
      std::any_of(all.begin(), all.end(), [](const Listener& l) { return l.callbacks->filtersImage(); });
  // With split buffers the filters begin with that colour; otherwise with an image of their own.
  std::optional<TemporaryTarget> own;
  if (filtered && !split) {
    // Has the target's size and format, as blitPixels() needs. The optional is declared outside
    // this block because the filters read the image until the end of render().
    RenderTexture* const image = own.emplace(color_->width(), color_->height(), 24, color_->format()).get();
    if (mustKeepPicture())
      blitPixels(*color_, *image, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    color_ = depth_ = image;
  }

  // GL rejects negative sizes for viewport and scissor. An empty box skips the picture alone;
  // onAfterRender and the filters still run.
  if (const PixelBox box = pixelBox(); box.width > 0 && box.height > 0) drawPicture();
  tell("onAfterRender", [this](CameraCallbacks& c) { c.onAfterRender(camera_); });
  if (filtered) runFilters(*color_, split ? nullptr : target);
}

void CameraPass::drawPicture() {
  // Fresh samples hold nothing of what the target already shows, and resolving them overwrites it.
  // They are therefore used when nothing has to be kept, or when drawObjects() can first draw the
  // earlier picture into them.
  if (camera_.msaa && (!mustKeepPicture() || drawsOver())) samples_ = takeSamples(*color_);
  bindImage();
  clear();
  drawObjects(View(camera_));
  if (!samples_) return;
  // Colour and depth are resolved separately because they may belong to different textures.
  // Filters and later cameras read these, not the samples.
  resolveSamples(samples_, *color_, GL_COLOR_BUFFER_BIT);
  resolveSamples(samples_, *depth_, GL_DEPTH_BUFFER_BIT);
  giveBackSamples(std::exchange(samples_, 0));
}

// The filters write the whole target, so what the camera leaves alone has to be in their image too.
bool CameraPass::mustKeepPicture() const {
  return camera_.clearMode == ClearMode::Depth || camera_.clearMode == ClearMode::Nothing ||
         camera_.viewport() != Rect{0, 0, 1, 1};
}

// Its picture lies on that of other cameras.
bool CameraPass::drawsOver() const {
  return camera_.clearMode == ClearMode::Depth && camera_.viewport() == Rect{0, 0, 1, 1};
}

void CameraPass::bindImage() const {
  if (samples_) {
    glBindFramebuffer(GL_FRAMEBUFFER, samples_);
  } else if (depth_ == color_) {
    glBindFramebuffer(GL_FRAMEBUFFER, color_->glFramebuffer());
  } else {
    // One framebuffer serves every split pair for as long as the program runs; its attachments are
    // set again at each bind.
    static const unsigned both = [] {
      unsigned name = 0;
      glGenFramebuffers(1, &name);
      return name;
    }();
    const unsigned color = color_->glName(), depth = depth_->glDepthName();
    glBindFramebuffer(GL_FRAMEBUFFER, both);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
  }
  const PixelBox box = pixelBox();
  glViewport(box.x, box.y, box.width, box.height);
}

// Whole pixels; cameras side by side leave no gap.
CameraPass::PixelBox CameraPass::pixelBox() const {
  const Rect r = camera_.pixelRect();
  // Edges are rounded, not sizes. Halves of a 1001 pixel target meet at 500.5, which becomes 501
  // for both: the boxes are 501 and 500 wide and share that edge. Rounding each width by itself
  // would give 501 twice and an overlap.
  const int x = roundHalfUp(r.x), y = roundHalfUp(r.y);
  return {x, y, roundHalfUp(r.xMax()) - x, roundHalfUp(r.yMax()) - y};
}

void CameraPass::clear() const {
  const ClearMode mode = camera_.clearMode;
  const PixelBox box = pixelBox();
  // glClear() ignores the viewport, so the scissor box is what protects neighbouring cameras. It
  // does obey the write masks, which earlier draws may have left closed.
  glEnable(GL_SCISSOR_TEST);
  glScissor(box.x, box.y, box.width, box.height);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
  glStencilMask(~0u);
  const Color& c = camera_.background;
  glClearColor(c.r, c.g, c.b, c.a);
  glClearDepthf(1);
  glClearStencil(0);
  unsigned what = GL_STENCIL_BUFFER_BIT;  // only means something within one camera
  // Sky mode clears the colour too, so the background shows when no skybox is set.
  if (mode == ClearMode::Sky || mode == ClearMode::Color) what |= GL_COLOR_BUFFER_BIT;
  if (mode != ClearMode::Nothing) what |= GL_DEPTH_BUFFER_BIT;
  glClear(what);
  glDisable(GL_SCISSOR_TEST);
}

void CameraPass::drawObjects(const View& view) {
  const RenderQueue queue(camera_, view);
  CameraBlock block = view.block(camera_, *color_);
  const LightTable lights(camera_, view.position, block);
  CameraBlock flat = block;  // for what covers the whole image
  flat.viewProjection = Mat4(1.0f);

  DrawList behind(flat);
  // Puts the earlier cameras' picture into the samples first; otherwise resolving them would wipe
  // it out.
  if (samples_ && drawsOver()) {
    PropertySet picture;
    picture.setTexture(propertyId("_MainTex"), color_);
    behind.add(fullTargetMesh(), copyMaterial(), {.block = &picture, .flat = true});
  }
  if (camera_.clearMode == ClearMode::Sky) addSky(behind);
  if (!camera_.backdropInFront_) addBackdrop(behind);
  bindImage();
  behind.draw();

  DrawList objects(block);
  add(objects, queue.opaque, lights);
  objects.endSolid();
  // Transparent objects can read _CamDepth only once the opaque ones are drawn and their depth is
  // copied, so they need a second list. Otherwise one list holds both.
  if (camera_.depthTextureMode) {
    // add() runs beforeRender callbacks, which may draw into other targets; hence the image is
    // bound after it, right before drawing.
    bindImage();
    objects.draw();
    copyDepth();
    DrawList rest(block);
    add(rest, queue.transparent, lights);
    bindImage();
    rest.draw();
  } else {
    add(objects, queue.transparent, lights);
    bindImage();
    objects.draw();
  }

  if (camera_.backdropInFront_) {
    DrawList front(flat);
    addBackdrop(front);
    front.draw();
  }
}

void CameraPass::addSky(DrawList& list) const {
  if (Material* sky = renderSettings().skybox.get()) list.add(fullTargetMesh(), *sky, {.flat = true});
}

void CameraPass::addBackdrop(DrawList& list) const {
  Texture* texture = camera_.backdrop_.get();
  if (!texture || texture->height() <= 0) return;
  // It covers the whole image undistorted; what sticks out is cut off on both sides alike.
  const float wider = float(texture->width()) / float(texture->height()) / camera_.aspect();
  // A 1920 by 1080 picture in a 4:3 image has wider = 1.33, so shown is (0.75, 1) and the offset
  // (0.125, 0): an eighth of the width is cut off on the left and on the right.
  const Vec2 shown(std::min(1.0f, 1 / wider), std::min(1.0f, wider));
  const int main = propertyId("_MainTex");
  PropertySet picture;
  picture.setTexture(main, texture);
  picture.setTextureScale(main, shown);
  picture.setTextureOffset(main, (Vec2(1, 1) - shown) * 0.5f);
  list.add(fullTargetMesh(), copyMaterial(), {.block = &picture, .flat = true});
}

// The replacement answers when it names the value that the object's own shader has; several are parted by "|".
static bool answers(const Shader& replacement, const Shader& own, const std::string& key) {
  // Without a key every object is drawn with the replacement. With one, an object whose shader has
  // no value for it is left out.
  if (key.empty()) return true;
  const std::string_view wanted = own.tag(key);
  std::string_view values = replacement.tag(key);
  while (!wanted.empty() && !values.empty()) {
    // For "Cutout" in "Opaque|Cutout", bar is 6, "Opaque" differs and 7 characters are dropped. No
    // bar is left then, so the size, 6, ends the last value and it matches. Both bounds keep the
    // cuts inside the string.
    const size_t bar = std::min(values.find('|'), values.size());
    if (values.substr(0, bar) == wanted) return true;
    values.remove_prefix(std::min(bar + 1, values.size()));
  }
  return false;
}

void CameraPass::add(DrawList& list, const std::vector<RenderQueue::Item>& items, const LightTable& lights) {
  const RenderSettings& settings = renderSettings();
  Shader* const replacement = camera_.replacement_.get();
  // The try encloses one item, so an object that fails is logged and the others are still drawn.
  for (const RenderQueue::Item& item : items) try {
      DrawList::Look look{.replacement = replacement};
      DrawItem what;
      int layer;
      if (Renderer* r = item.renderer) {
        if (!RenderQueue::present(*r)) continue;
        if (!r->beforeRender.empty()) {
          const GraphicsGroup group([&] { return r->name() + ".beforeRender"; });
          r->beforeRender(*r, camera_);
        }
        // Asked a second time because beforeRender may have hidden or destroyed the renderer.
        if (!RenderQueue::present(*r) || !r->submit(camera_, what)) continue;
        // A block that came with the submitted item goes before the renderer's own.
        look.block = what.block ? what.block : r->propertyBlock();
        look.grey = r->grey;
        layer = r->object().layer();
        // An index that is negative or past the list means no lightmap.
        if (r->lightmapIndex >= 0 && size_t(r->lightmapIndex) < settings.lightmaps.size()) {
          look.lightmap = settings.lightmaps[size_t(r->lightmapIndex)].color.get();
          look.lightmapScaleOffset = r->lightmapScaleOffset;
        }
        RenderQueue::markDrawn(*r);
      } else {
        const LooseMesh& loose = looseMeshes()[size_t(item.loose)];
        what = {loose.mesh.get(), loose.matrix, loose.material.get()};
        look.block = &loose.block;
        layer = loose.layer;
      }
      if (!what.mesh || !what.material) continue;
      if (replacement && !answers(*replacement, what.material->shader(), camera_.replacementTag_)) continue;
      look.matrix = what.matrix;
      look.pose = what.pose;
      // The shader that will really draw decides whether lights are looked up, so a lit material
      // under an unlit replacement skips the search. The bounds go through the item's matrix, as
      // the lights are matched in world space.
      if ((replacement ? *replacement : what.material->shader()).programs().lit)
        look.lights = lights.shiningOn(layer, transformed(what.matrix, what.mesh->bounds()));
      list.add(*what.mesh, *what.material, look);
    } catch (const std::exception& e) {
      logException("drawing " + (item.renderer ? item.renderer->name() : std::string("a loose mesh")), e);
    }
}

// Transparent objects and filters read the depth while the original is still in use.
void CameraPass::copyDepth() {
  // Taken on first use and held until the pass ends, since filters may read it after the picture
  // is finished.
  if (!depthCopy_) depthCopy_ = takeTemporary(depth_->width(), depth_->height(), 24, TargetFormat::Depth);
  if (samples_)
    resolveSamples(samples_, *depthCopy_, GL_DEPTH_BUFFER_BIT);
  else
    blitPixels(*depth_, *depthCopy_, GL_DEPTH_BUFFER_BIT);
  setGlobalTexture(camDepth, depthCopy_);
}

void CameraPass::runFilters(RenderTexture& first, RenderTexture* last) {
  // Passes the image from filter to filter. With three, the first reads `first` and writes a
  // temporary, the second reads that and writes another, and the third writes `last`. A temporary
  // goes back as soon as the filter reading it is done, so at most two are held at once.
  std::vector<Listener> filters = listeners();
  std::erase_if(filters, [](const Listener& l) { return !l.callbacks->filtersImage(); });
  const auto active = [](const Listener& l) { return l.active() && l.callbacks->filtersImage(); };

  RenderTexture* source = &first;
  bool finished = false;
  for (size_t i = 0; i < filters.size() && !finished; ++i) {
    if (!active(filters[i])) continue;
    // Settled before the filter runs, because the last active one writes straight to the final
    // destination and needs no temporary.
    finished = std::none_of(filters.begin() + ptrdiff_t(i) + 1, filters.end(), active);
    RenderTexture* destination = last;
    if (!finished) {
      destination = takeTemporary(first.width(), first.height(), 0, first.format());
      // A filter that leaves pixels unwritten then passes on transparent black, not what the
      // texture held before.
      clearColor(destination, {0, 0, 0, 0});
    }
    try {
      const GraphicsGroup group([&] { return filters[i].title("onFilterImage"); });
      filters[i].callbacks->onFilterImage(*source, destination);
    } catch (const std::exception& e) {
      logException(filters[i].title("onFilterImage"), e);
      // A plain copy replaces the failed filter's output, so the chain goes on with a whole
      // picture.
      blit(source, destination);
    }
    // `first` belongs to the caller and must not go back to the temporaries.
    if (source != &first) giveBackTemporary(source);
    source = finished ? &first : destination;
  }
  // Those that were left got switched off meanwhile.
  if (!finished) {
    blit(source, last);
    if (source != &first) giveBackTemporary(source);
  }
}

void drawCameras() {
  const auto all = windowHidden() ? std::vector<Camera*>() : Camera::all();
  // Holds Refs, because one camera's callbacks may destroy another that is still to come; that one
  // then tests false and is passed over.
  for (const Ref<Camera>& camera : std::vector<Ref<Camera>>(all.begin(), all.end())) try {
      if (camera && camera->activeAndEnabled()) camera->render();
    } catch (const std::exception& e) {
      logException("drawing a camera", e);
    }
  // Cleared after the last camera, since each may draw them, and also while the window is hidden,
  // so that they do not pile up.
  looseMeshes().clear();
}

}  // namespace platform
