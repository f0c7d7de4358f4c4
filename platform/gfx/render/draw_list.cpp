/*
 * Turns a sequence of objects into driver calls. add() resolves shader values, textures and pass
 * state at once, so that a Command holds little more than names and offsets; the values lie in
 * data_, which later becomes one uniform buffer. Passes that must wait are set aside in lists of
 * their own, and endSolid() puts them into the main list. draw() calls it once more, joins like
 * neighbours into instanced calls, uploads the buffer and replays the commands. Joining and
 * padding change the arrays for good, so a list can be drawn only once.
 */
#include "platform/gfx/render/draw_list.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <unordered_map>
#include <utility>

#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/mesh/mesh_buffers.h"
#include "platform/gfx/render/view.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

using Place = PropertySet::Place;

const int lightMap = propertyId("_LightMap"), lightMapOffset = propertyId("_LightMapOffset");
const int decodeConst = propertyId("_DecodeConst");
const int srcBlend = propertyId("_SrcBlend"), dstBlend = propertyId("_DstBlend"), cullMode = propertyId("_Cull");

// Numbers of _SrcBlend and _DstBlend.
constexpr unsigned kFactors[] = {GL_ZERO,
                                 GL_ONE,
                                 GL_DST_COLOR,
                                 GL_SRC_COLOR,
                                 GL_ONE_MINUS_DST_COLOR,
                                 GL_SRC_ALPHA,
                                 GL_ONE_MINUS_SRC_COLOR,
                                 GL_DST_ALPHA,
                                 GL_ONE_MINUS_DST_ALPHA,
                                 GL_SRC_ALPHA_SATURATE,
                                 GL_ONE_MINUS_SRC_ALPHA};
constexpr int kUsualQueue = 2000;  // of solid objects
constexpr uint8_t kNoFactor = 255;

// Negative numbers, NaN and numbers past the table give kNoFactor, which leaves the factor to the
// pass. Fractions are cut off: 5.9 gives 5, GL_SRC_ALPHA.
uint8_t factor(float number) {
  return number >= 0 && number < float(std::size(kFactors)) ? uint8_t(number) : kNoFactor;
}

// Asked of the driver once. At least 16, because reserve() counts in whole Vec4 and divides by it;
// 256 stays if the query writes nothing.
size_t alignment() {
  static const size_t bytes = [] {
    openGraphics();
    int value = 256;
    glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &value);
    return size_t(std::max(value, 16));
  }();
  return bytes;
}

bool hasNumbers(const PropertySet& set) {
  for (const auto& e : set.entries())
    if (e.kind != PropertySet::Entry::Kind::Texture) return true;
  return false;
}

void enable(unsigned what, bool on) { on ? glEnable(what) : glDisable(what); }

// A factor from the material replaces that of the blend mode, each on its own. Blend::Alpha with
// destination number 1 keeps GL_SRC_ALPHA as source but becomes additive, and so leaves the
// target's alpha alone.
void setBlending(Blend blend, uint8_t source, uint8_t destination) {
  enable(GL_BLEND, blends(blend) || source != kNoFactor || destination != kNoFactor);
  unsigned from = GL_ONE, to = GL_ONE_MINUS_SRC_ALPHA;
  if (blend == Blend::Alpha || blend == Blend::Add) from = GL_SRC_ALPHA;
  if (blend == Blend::Add) to = GL_ONE;
  if (source != kNoFactor) from = kFactors[source];
  if (destination != kNoFactor) to = kFactors[destination];
  // A target that started clear ends with its colour multiplied by its alpha; additive parts leave the alpha alone.
  const bool adds = to == GL_ONE;
  glBlendFuncSeparate(from, to, adds ? GL_ZERO : GL_ONE, adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

}  // namespace

// Where values come from, the first one that has it.
struct DrawList::Sources {
  // In add() these are the object's block, which may be null, then the material's values, then the
  // global ones.
  const PropertySet* sets[3];

  // Sets and layouts are sorted alike, so one walk through all of them finds everything.
  struct Cursor {
    const PropertySet::Entry *at = nullptr, *end = nullptr;
    // Moves only forward, so slots must ask in ascending order of id and, within an id, of place;
    // what was passed is not found again. A match is not stepped over, so it can be asked for
    // twice.
    const PropertySet::Entry* seek(int id, Place place) {
      while (at != end && (at->id < id || (at->id == id && PropertySet::placeOf(at->kind) < place))) ++at;
      return at != end && at->id == id && PropertySet::placeOf(at->kind) == place ? at : nullptr;
    }
  };
  std::array<Cursor, 3> cursors() const {
    std::array<Cursor, 3> out;
    for (size_t i = 0; i < 3; ++i)
      if (sets[i]) out[i] = {sets[i]->entries().data(), sets[i]->entries().data() + sets[i]->entries().size()};
    return out;
  }
};

// The frame's block lies at 0 and the camera's at the next aligned place; draw() works out the
// same places again, so this order must stay. It also means that no pose can begin at 0, which
// leaves 0 free to mean "no bones".
DrawList::DrawList(const CameraBlock& camera) {
  static uint64_t last = 0;
  id_ = ++last;
  const auto put = [this](const auto& block) { std::memcpy(&data_[reserve(sizeof block) / 16], &block, sizeof block); };
  put(frameBlock());
  put(camera);
}

// Room at the next place where a block may begin; returns it in bytes.
uint32_t DrawList::reserve(size_t bytes) {
  // Counted in Vec4. With an alignment of 256 a step is 16: if 20 are in use and 40 bytes are
  // wanted, the block begins at 32, the size becomes 35 and the result is 512. Take pointers into
  // data_ only afterwards, as growing may move it.
  const size_t step = alignment() / 16, at = (data_.size() + step - 1) / step * step;
  data_.resize(at + (bytes + 15) / 16);
  return uint32_t(at * 16);
}

uint32_t DrawList::pack(const BlockLayout& layout, const Sources& from) {
  const uint32_t at = reserve(layout.floats * 4);
  float* const out = reinterpret_cast<float*>(data_.data() + at / 16);
  auto cursors = from.cursors();
  for (const BlockLayout::Slot& slot : layout.slots) {
    float* to = out + slot.place;
    const Place place = slot.count ? Place::Array : slot.kind == PropertyKind::Matrix ? Place::Matrix : Place::Number;
    const PropertySet::Entry* found = nullptr;
    // Cursors after the one that has the value stay behind; they catch up when a later slot asks
    // them.
    for (auto& cursor : cursors)
      if ((found = cursor.seek(slot.property, place))) break;
    if (place == Place::Number) {
      const Vec4& v = found ? found->value : slot.value;
      // A float writes just its own 4 bytes, so that its neighbours in the same Vec4 survive.
      std::memcpy(to, &v, slot.kind == PropertyKind::Float ? 4 : 16);
    } else if (found) {
      // In Vec4: an array of 3 matrices has room for 12. A longer array is cut off, a shorter one
      // fills only the beginning.
      const size_t room = size_t(std::max(1, slot.count)) * (slot.kind == PropertyKind::Matrix ? 4 : 1);
      std::memcpy(to, found->array.data(), std::min(room, found->array.size()) * 16);
    }
  }
  return at;
}

// Stores three rows a bone, 48 bytes, instead of four columns. The last row of an affine matrix is
// 0, 0, 0, 1 and needs no room.
uint32_t DrawList::packPose(std::span<const Mat4> pose) {
  const uint32_t at = reserve(pose.size() * 3 * sizeof(Vec4));
  Vec4* out = &data_[at / 16];
  for (const Mat4& m : pose)
    for (int row = 0; row < 3; ++row) *out++ = {m[0][row], m[1][row], m[2][row], m[3][row]};
  return at;
}

// Material and block share one packing unless the block brings numbers of its own.
void DrawList::addValues(Command& c, const Shader::Programs& programs, const Material& material, const Sources& from) {
  const auto place = [&](const BlockLayout& layout) { return layout.floats ? pack(layout, from) : 0; };
  auto& packed = material.packed_;
  // The object's own numbers are packed anew for each pass, and only into blocks that the program
  // reads.
  if (from.sets[0] && hasNumbers(*from.sets[0])) {
    c.values = c.program->usesValues ? place(programs.values) : 0;
    c.arrays = c.program->usesArrays ? place(programs.arrays) : 0;
  } else {
    // The packing kept in the material holds for this list, this version of its values and these
    // programs; if one of them differs, its offsets mean nothing here. Both blocks are packed even
    // if this pass reads one, since the next pass may read the other.
    if (packed.list != id_ || packed.version != material.values.version() || packed.layout != &programs)
      packed = {id_, material.values.version(), &programs, place(programs.values), place(programs.arrays)};
    c.values = packed.values;
    c.arrays = packed.arrays;
  }
  // Size 0 tells draw() to leave the binding alone, whatever the offset says.
  c.valuesSize = c.program->usesValues ? uint32_t(programs.values.floats * 4) : 0;
  c.arraysSize = c.program->usesArrays ? uint32_t(programs.arrays.floats * 4) : 0;
}

// Returns whether there is a lightmap among them.
bool DrawList::addTextures(Command& c, const Sources& from, Texture* lightmap) {
  bool lit = false;
  c.textures = uint32_t(textures_.size());
  for (const ProgramSampler& sampler : c.program->samplers) {
    Texture* texture = nullptr;
    for (const PropertySet* set : from.sets) {
      // An entry whose texture is empty does not end the search; the next set is asked.
      const PropertySet::Entry* e = set ? set->find(sampler.property, Place::Texture) : nullptr;
      if (e && (texture = e->texture.get())) break;
    }
    if (sampler.property == lightMap) {
      // The object's lightmap comes last, even after a global one. Wherever the texture came from,
      // the result is true.
      if (!texture) texture = lightmap;
      lit = texture;
    }
    const unsigned name = texture ? texture->glName() : 0;
    textures_.push_back(name ? name : sampler.fallback->glName());
  }
  return lit;
}

void DrawList::add(Mesh& mesh, const Material& material, const Look& look) {
  if (mesh.triangles().empty()) return;
  const Shader& shader = look.replacement ? *look.replacement : material.shader();
  const Sources from{{look.block, &material.values, &globalProperties()}};
  // The default doubles as the result: the first set that has the property overwrites it.
  const auto number = [&](int property, Vec4 otherwise) {
    for (const PropertySet* set : from.sets)
      if (set && set->get(property, otherwise)) break;
    return otherwise;
  };
  // A replacement knows neither the material's keywords nor its passes.
  const uint64_t keywords = look.replacement ? 0 : material.switches().keywords;
  const uint32_t off = look.replacement ? 0 : material.switches().disabledPasses;

  const Mat4& m = look.matrix;
  // The sign of the determinant. A scale of (-1, 1, 1) gives -1 and turns the triangles' winding
  // around; two negative axes cancel out.
  const bool mirrored = glm::dot(glm::cross(Vec3(m[0]), Vec3(m[1])), Vec3(m[2])) < 0;
  ObjectPlace place;
  for (int row = 0; row < 3; ++row) place.rows[row] = {m[0][row], m[1][row], m[2][row], m[3][row]};
  place.lightMapOffset = number(lightMapOffset, look.lightmapScaleOffset);

  // Moves only when the queue differs from that of the object before, so objects of one queue must
  // be added in a row for queueBegin_ to mark their start.
  if (std::exchange(queue_, material.renderQueue()) != material.renderQueue()) queueBegin_ = commands_.size();
  const Mesh::Buffers& buffers = mesh.buffers();
  // Packed once, before the loop, so that all passes of the object share it.
  const uint32_t bones = look.pose.empty() ? 0 : packPose(look.pose);

  Shader::Programs* programs = &shader.programs();
  bool shines = false;  // the pass for what is hidden comes first
  for (int pass = 0; pass < int(programs->passes.size()); ++pass) {
    // A pass that is asked for by number is drawn even if the material disables it. Otherwise a
    // set bit leaves its pass out: 4 skips pass 2.
    if (look.pass >= 0 ? pass != look.pass : bool(off >> pass & 1)) continue;
    if (const int needs = programs->passes[size_t(pass)].needs; needs >= 0) {
      const ShaderProperty* declared = shader.property(needs);
      // The pass is left out while x, y and z of the property it depends on are all zero; w
      // doesn't count.
      if (Vec3(number(needs, declared ? declared->value : Vec4(0.0f))) == Vec3(0.0f)) continue;
    }
    const Program* program = programs->get(pass, keywords, bones ? buffers.bonesAVertex : 0);
    if (!program) {  // the error shader draws it instead
      // If the error shader itself has no program the object is given up; otherwise this would
      // start over for ever.
      if (programs == &Shader::error().programs()) return;
      programs = &Shader::error().programs();
      // The loop's increment makes this 0, the first pass of the error shader. Commands already
      // recorded for earlier passes stay.
      pass = -1;
      continue;
    }

    Command c{};
    c.program = program;
    c.state = programs->states[size_t(pass)];
    c.source = c.destination = kNoFactor;
    if (programs->setsState) {
      // -1 stands for "not set": factor() turns it into kNoFactor, and the culling below keeps the
      // pass's own mode.
      c.source = factor(number(srcBlend, Vec4(-1)).x);
      c.destination = factor(number(dstBlend, Vec4(-1)).x);
      if (const float cull = number(cullMode, Vec4(-1)).x; cull >= 0 && cull <= 2) c.state.cull = Cull(int(cull));
    }
    if (look.flat) {
      // Clearing hidden also keeps the pass out of hidden_, so it holds its place in the order.
      c.state.depthTest = c.state.depthWrite = c.state.hidden = false;
      c.state.cull = Cull::None;
    }
    addValues(c, *programs, material, from);
    // Lightmaps store half the light, so that there is room for more than full light.
    const float decoding = addTextures(c, from, look.lightmap) ? 2 : 1;
    c.look = {number(decodeConst, Vec4(decoding)).x, mirrored ? -1 : 1, look.grey, look.lights};
    c.place = place;
    c.mirrored = mirrored;
    c.bones = bones;
    c.vertexArray = buffers.vertexArray;
    c.indexType = buffers.indexType;
    c.indexCount = buffers.indexCount;
    // Stays set for the object's remaining passes, so those that don't blend go to shining_ and
    // are drawn after what is hidden.
    shines |= c.state.hidden;
    // Only the first such pass decides. With 40 commands from earlier queues this becomes 40, and
    // endSolid() puts all hidden passes there, ahead of everything in the figure's own queue.
    if (c.state.hidden && queue_ < kUsualQueue && !covers_) covers_ = queueBegin_;
    if (!programs->solid && !shines)  // a faded figure that shines through others waits, too
      commands_.push_back(c);
    else
      (c.state.hidden ? hidden_ : blends(c.state.blend) ? waiting_ : shines ? shining_ : commands_).push_back(c);
  }
}

void DrawList::endSolid() {
  if (covers_) {
    commands_.insert(commands_.begin() + ptrdiff_t(*covers_), hidden_.begin(), hidden_.end());
    // Without this the loop below would add them a second time.
    hidden_.clear();
    covers_.reset();
  }
  for (Spare<Command>* later : {&hidden_, &shining_, &waiting_}) {
    commands_.insert(commands_.end(), later->begin(), later->end());
    later->clear();
  }
}

// But for their places.
bool DrawList::alike(const Command& a, const Command& b) const {
  // The winding is compared through look.y. Each skinned object has a pose at an offset of its
  // own, so two of them never join. Equal programs also mean equally many samplers, which the
  // comparison of textures relies on.
  const auto key = [](const Command& c) {
    return std::tie(c.vertexArray, c.indexCount, c.program, c.values, c.arrays, c.bones, c.look, c.state, c.source,
                    c.destination);
  };
  const auto first = textures_.begin() + a.textures;
  return key(a) == key(b) && std::equal(first, first + std::ssize(a.program->samplers), textures_.begin() + b.textures);
}

// Leaves the first of each run of like commands, and packs the places of all.
void DrawList::joinCommands() {
  // Works in place: kept never passes the command being read. Only neighbours join, so the order
  // of drawing holds: A A B A becomes three commands with counts 2, 1 and 1.
  size_t kept = 0;
  for (const Command& c : commands_) {
    if (!kept || commands_[kept - 1].count == kMostPlaces || !alike(commands_[kept - 1], c)) {
      commands_[kept] = c;
      // An aligned start for the run. Nothing else is packed while it grows, so its places lie in
      // a row, four Vec4 an object.
      commands_[kept++].places = reserve(0);
    }
    ++commands_[kept - 1].count;
    data_.insert(data_.end(), {c.place.rows[0], c.place.rows[1], c.place.rows[2], c.place.lightMapOffset});
  }
  commands_.resize(kept);
}

void DrawList::draw() {
  endSolid();
  if (commands_.empty()) return;
  joinCommands();
  // Poses and places are shorter than their blocks, which must lie within the buffer all the same. Lists of like sizes
  // share a buffer: for another size the driver would make a new one.
  constexpr size_t kStep = 1024;
  const size_t wanted = data_.size() + std::max(kBonesBlockSize, kPlacesBlockSize) / 16;
  // Rounded up to whole steps of 16 KiB: 2100 Vec4 become 3072.
  data_.resize((wanted + kStep - 1) / kStep * kStep);
  static std::unordered_map<size_t, unsigned> buffers;
  unsigned& buffer = buffers[data_.size()];
  if (!buffer) glGenBuffers(1, &buffer);
  glBindBuffer(GL_UNIFORM_BUFFER, buffer);
  // Replaces the whole store instead of writing into it, so draws still under way keep the old
  // contents.
  glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(data_.size() * 16), data_.data(), GL_STREAM_DRAW);
  const auto bindBlock = [buffer](unsigned binding, size_t at, size_t size) {
    glBindBufferRange(GL_UNIFORM_BUFFER, binding, buffer, GLintptr(at), GLsizeiptr(size));
  };
  bindBlock(FrameBinding, 0, sizeof(FrameBlock));
  const size_t step = alignment();
  bindBlock(CameraBinding, (sizeof(FrameBlock) + step - 1) / step * step, sizeof(CameraBlock));
  setAbsentStreams();

  // Only what differs from the command before is told to the driver.
  const Command* before = nullptr;
  // Neither value is a real binding, so the first texture of each unit is bound whatever was there
  // before.
  unsigned bound[kMostTextures] = {}, unit = ~0u;
  const auto differs = [&]<class M>(M Command::* member, const Command& c) {
    return !before || !(before->*member == c.*member);
  };
  for (const Command& c : commands_) {
    if (differs(&Command::program, c)) glUseProgram(c.program->name);
    // The size is compared too: a command whose program doesn't read the block may have the same
    // offset with size 0, and then nothing was bound for it.
    if (c.valuesSize && (differs(&Command::values, c) || differs(&Command::valuesSize, c)))
      bindBlock(ValuesBinding, c.values, c.valuesSize);
    if (c.arraysSize && (differs(&Command::arrays, c) || differs(&Command::arraysSize, c)))
      bindBlock(ArraysBinding, c.arrays, c.arraysSize);
    if (c.bones && differs(&Command::bones, c)) bindBlock(BonesBinding, c.bones, kBonesBlockSize);
    for (unsigned i = 0; i < c.program->samplers.size(); ++i) {
      const unsigned name = textures_[c.textures + i];
      if (bound[i] == name) continue;
      if (unit != i) glActiveTexture(GL_TEXTURE0 + i);
      unit = i;
      glBindTexture(GL_TEXTURE_2D, name);
      bound[i] = name;
    }

    if (differs(&Command::state, c) || differs(&Command::source, c) || differs(&Command::destination, c)) {
      const PassState& s = c.state;
      setBlending(s.blend, c.source, c.destination);
      // Without the test nothing would be written either.
      enable(GL_DEPTH_TEST, s.depthTest || s.depthWrite);
      // GL_ALWAYS serves passes that write depth without testing it.
      glDepthFunc(s.hidden ? GL_GREATER : s.depthTest ? GL_LEQUAL : GL_ALWAYS);
      glDepthMask(s.depthWrite);
      const GLboolean seen = !s.unseen;
      glColorMask(seen, seen, seen, seen);
      enable(GL_CULL_FACE, s.cull != Cull::None);
      if (s.cull != Cull::None) glCullFace(s.cull == Cull::Back ? GL_BACK : GL_FRONT);
      enable(GL_STENCIL_TEST, s.once);
      // The first fragment that passes sets the pixel's bit and later ones fail on it, so
      // overlapping parts are blended once.
      if (s.once) {
        const unsigned bit = s.hidden ? 2 : 1;  // shadows fall also where hidden things shine through
        glStencilFunc(GL_NOTEQUAL, int(bit), bit);
        glStencilMask(bit);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
      }
      enable(GL_POLYGON_OFFSET_FILL, s.lifted);
      // Negative offsets bring the surface nearer in depth, so that it wins against the one it
      // lies on.
      if (s.lifted) glPolygonOffset(-2, -200);
    }
    if (differs(&Command::mirrored, c)) glFrontFace(c.mirrored ? GL_CCW : GL_CW);

    // A uniform belongs to its program, so a change of program needs it again even if the value is
    // the same.
    if (c.program->look >= 0 && (differs(&Command::program, c) || differs(&Command::look, c)))
      glUniform4fv(c.program->look, 1, &c.look.x);
    bindBlock(PlacesBinding, c.places, kPlacesBlockSize);
    if (differs(&Command::vertexArray, c)) glBindVertexArray(c.vertexArray);
    glDrawElementsInstanced(GL_TRIANGLES, c.indexCount, c.indexType, nullptr, GLsizei(c.count));
    before = &c;
  }

  // With no vertex array bound, later changes of index buffer can't alter the last mesh's. The
  // masks are opened because glClear obeys them as well.
  glBindVertexArray(0);
  glActiveTexture(GL_TEXTURE0);
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  for (unsigned off : {GL_STENCIL_TEST, GL_POLYGON_OFFSET_FILL}) glDisable(off);
}

Mesh& fullTargetMesh() {
  static Ref<Mesh> mesh;
  if (!mesh) {
    mesh = create<Mesh>();
    mesh->setName("full target");
    // Twice the target's size, so that its long edge runs through the corner (1, 1), where the UV
    // is (1, 1) too. One triangle leaves no diagonal seam.
    mesh->setPositions({{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}});
    mesh->setUVs(0, std::vector<Vec2>{{0, 0}, {0, 2}, {2, 0}});
    const int32_t triangle[] = {0, 1, 2};
    mesh->setTriangles(triangle);
  }
  return *mesh;
}

}  // namespace platform
