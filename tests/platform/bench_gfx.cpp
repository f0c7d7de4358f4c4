// What the renderer adds to the driver's own cost.
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/material/uniform_blocks.h"
#include "platform/gfx/mesh/mesh_buffers.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/skin/bake.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/clone.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "tests/bench.h"

using namespace platform;

namespace {

constexpr int kDraws = 2000;

// Small cubes with their own materials, 50 meshes and 20 textures among them, in one small picture.
struct Crowd {
  std::vector<Ref<Material>> materials;
  std::vector<Ref<Mesh>> meshes;
  std::vector<Ref<Texture2D>> textures;
  Ref<RenderTexture> target = create<RenderTexture>(64, 64, 24);
  Camera& camera = SceneObject::make("camera")->add<Camera>();

  Crowd() {
    for (int i = 0; i < 50; ++i) meshes.emplace_back(static_cast<Mesh*>(cloneAsset(sharedMesh(Shape::Cube))));
    for (int i = 0; i < 20; ++i) textures.emplace_back(create<Texture2D>(4, 4));
    Shader* const shader = Shader::find("varnel/3d/normal/opaque/texture");
    for (int i = 0; i < kDraws; ++i) {
      SceneObject* object = makePrimitive(Shape::Cube, "cube");
      // A grid of 50 by 40 at steps of 0.1, centred near the origin.
      object->transform().setPosition({float(i % 50 - 25) * 0.1f, float(i / 50 - 20) * 0.1f, 0});
      // Tiny, so that the cost lies in the calls and not in the pixels.
      object->transform().setLocalScale(Vec3(0.01f));
      // Neighbours differ in mesh, and below in texture, so one object can't simply reuse what the
      // last one bound. BareLoop repeats both formulas and has to keep to them for a fair
      // comparison.
      object->get<MeshFilter>()->setSharedMesh(meshes[size_t(i * 7 % 50)].get());
      Material* m = materials.emplace_back(create<Material>(shader)).get();
      // The red part differs for every cube, so no two materials are equal.
      m->setColor(Color{float(i) / kDraws, 1, 0, 1});
      m->setMainTexture(textures[size_t(i * 3 % 20)].get());
      object->get<MeshRenderer>()->setSharedMaterial(m);
    }
    camera.transform().setPosition({0, 0, -5});
    camera.setEnabled(false);
    camera.setTarget(target.get());
  }
};

// The calls that such a picture needs at least, one object after another.
struct BareLoop {
  Crowd& crowd;
  unsigned program = 0, buffer = 0;
  int object = 0, step = 256;
  std::vector<uint8_t> values;

  explicit BareLoop(Crowd& c) : crowd(c) {
    const auto compile = [](unsigned kind, const char* text) {
      const unsigned name = glCreateShader(kind);
      glShaderSource(name, 1, &text, nullptr);
      glCompileShader(name);
      return name;
    };
    program = glCreateProgram();
    // The first three vectors of object are the rows of the matrix that places the cube, each
    // applied with a dot product.
    glAttachShader(program, compile(GL_VERTEX_SHADER, R"(#version 300 es
      uniform vec4 object[5];
      layout(location = 0) in vec3 position;
      layout(location = 3) in vec4 uv0;
      out vec2 uv;
      void main() {
        uv = uv0.xy;
        vec4 p = vec4(position, 1.0);
        gl_Position = vec4(dot(object[0], p), dot(object[1], p), dot(object[2], p), 4.0);
      })"));
    glAttachShader(program, compile(GL_FRAGMENT_SHADER, R"(#version 300 es
      precision highp float;
      layout(std140) uniform Material { vec4 color, more[4]; };
      uniform sampler2D picture;
      in vec2 uv;
      out vec4 pixel;
      void main() { pixel = texture(picture, uv) * color + more[3]; })"));
    glLinkProgram(program);
    // Ties the block to the binding point that the loop fills with glBindBufferRange.
    glUniformBlockBinding(program, glGetUniformBlockIndex(program, "Material"), ValuesBinding);
    object = glGetUniformLocation(program, "object");
    glGenBuffers(1, &buffer);
    glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &step);
    step = std::max(step, 80);
    step = (80 + step - 1) / step * step;
    // One block for each draw. A block is five vec4, or 80 bytes. The values stay zero, as only
    // the cost of sending them matters here.
    values.resize(size_t(step) * kDraws);
  }
  void operator()() {
    glBindFramebuffer(GL_FRAMEBUFFER, crowd.target->glFramebuffer());
    glViewport(0, 0, 64, 64);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glBindBuffer(GL_UNIFORM_BUFFER, buffer);
    // Sends all the blocks in one call and gives the buffer new storage, so the driver needn't
    // wait for the last picture. The loop then only moves the range.
    glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(values.size()), values.data(), GL_STREAM_DRAW);
    glUseProgram(program);
    for (int i = 0; i < kDraws; ++i) {
      // The twelve numbers are three rows with the scale on the diagonal and the position at the
      // end. The other eight are zero.
      const float at[20] = {0.01f, 0,     0, float(i % 50 - 25) * 0.1f, 0, 0.01f, 0, float(i / 50 - 20) * 0.1f, 0,
                            0,     0.01f, 0};
      glBindBufferRange(GL_UNIFORM_BUFFER, ValuesBinding, buffer, i * step, 80);
      glBindTexture(GL_TEXTURE_2D, crowd.textures[size_t(i * 3 % 20)]->glName());
      glUniform4fv(object, 5, at);
      const Mesh::Buffers& mesh = crowd.meshes[size_t(i * 7 % 50)]->buffers();
      glBindVertexArray(mesh.vertexArray);
      glDrawElements(GL_TRIANGLES, mesh.indexCount, mesh.indexType, nullptr);
    }
    // Makes the driver finish its queued work inside the measured time, as the renderer's side
    // does too.
    glFinish();
  }
};

constexpr int kFigures = 500, kBones = 60, kVertices = 2000;

// Figures that share a mesh, each with its own bones; a vertex hangs on two of them.
struct Figures {
  // Has no triangles, as these figures are baked and never drawn.
  Ref<Mesh> mesh = create<Mesh>();
  Ref<Mesh> baked = create<Mesh>();
  std::vector<SkinnedMeshRenderer*> all;

  Figures() {
    std::vector<Vec3> positions, normals;
    std::vector<BoneWeight> weights;
    for (int i = 0; i < kVertices; ++i) {
      positions.emplace_back(float(i % 7), float(i) * 0.01f, float(i % 5));
      normals.emplace_back(0, 0, -1);
      // Rises from 0 to 58 along the vertices, so that bone + 1 is at most 59, the last bone.
      const int bone = i * (kBones - 1) / kVertices;
      weights.push_back({{bone, bone + 1}, {0.75f, 0.25f}});
    }
    mesh->setPositions(positions);
    mesh->setNormals(normals);
    mesh->setBoneWeights(weights);
    mesh->setBindPoses(std::vector<Mat4>(kBones, Mat4(1.0f)));
    for (int f = 0; f < kFigures; ++f) {
      SceneObject* figure = SceneObject::make("figure");
      std::vector<Ref<Transform>> bones;
      for (int b = 0; b < kBones; ++b) {
        Transform& bone = SceneObject::make("bone")->transform();
        // Three children to a bone: 1 to 3 hang on 0, and 4 to 6 on 1.
        bone.setParent(b ? bones[size_t(b - 1) / 3].get() : &figure->transform(), Transform::Keep::Local);
        bones.emplace_back(&bone);
      }
      auto& renderer = figure->add<SkinnedMeshRenderer>();
      renderer.setSharedMesh(mesh.get());
      renderer.setBones(bones);
      all.push_back(&renderer);
    }
  }
  void pose() {
    // Keeps growing from call to call, so each call asks for a new pose and an earlier result
    // can't serve again.
    static float angle = 0;
    angle += 0.1f;
    for (SkinnedMeshRenderer* r : all) {
      // Turning the root changes the place of all 60 bones, though only one is touched.
      r->bones()[0]->setLocalEuler({0, angle, 0});
      // All figures share one target, which in the end holds the vertices of the last.
      bake(*r, *baked);
    }
  }
};

// The same vertices for as many figures, by the formula.
struct PlainSkinning {
  const Mesh& mesh;
  // Matrices that change nothing cost as much to multiply as others, so the plain side needs no
  // real pose.
  std::vector<Mat4> pose = std::vector<Mat4>(kBones, Mat4(1.0f));
  // Made once, so that the loop isn't charged for memory. A number can't turn into an inner
  // vector, so the braces mean 500 copies of the second value. normals copies positions and must
  // come after it.
  std::vector<std::vector<Vec3>> positions{kFigures, std::vector<Vec3>(kVertices)}, normals = positions;
  void operator()() {
    for (size_t f = 0; f < kFigures; ++f)
      for (size_t i = 0; i < kVertices; ++i) {
        const BoneWeight& w = mesh.boneWeights()[i];
        Vec3 position(0.0f), normal(0.0f);
        for (int b = 0; b < 4; ++b) {
          // Two of the four places are used here; the others have weight 0 and cost just this
          // test.
          if (w.weight[b] == 0) continue;
          const Mat4& m = pose[size_t(w.bone[b])];
          position += w.weight[b] * Vec3(m * Vec4(mesh.positions()[i], 1));
          // The 0 as fourth part keeps a bone's movement out of the normal and leaves its turn.
          normal += w.weight[b] * Vec3(m * Vec4(mesh.normals()[i], 0));
        }
        positions[f][i] = position;
        normals[f][i] = normal;
      }
  }
};

}  // namespace

int main() {
  Bench bench;
  // Must come before openGraphics, as the driver reads it when it starts. The last 0 keeps a value
  // that is already set.
  setenv("GALLIUM_NOOP", "1", 0);  // a software rasteriser on both sides would hide the difference
  openGraphics();
  // Needs the open context, and so does BareLoop, which compiles its shaders as it is built.
  Crowd crowd;
  BareLoop bare(crowd);
  const auto render = [&] {
    crowd.camera.render();
    glFinish();
  };
  bench.atMost("submitting 2,000 different draws, against a loop of the same driver calls", 3, render, bare);
  // Without this, a renderer that skipped cubes would pass for a fast one.
  bench.check("all are drawn",
              std::ranges::count_if(findActiveComponents<MeshRenderer>(), &Renderer::visible) == kDraws);

  Figures figures;
  PlainSkinning plain{*figures.mesh};
  bench.atMost(
      "500 figures of 60 bones move and are baked : a plain loop skins them", 2, [&] { figures.pose(); }, plain);
  // The last vertex lies at x 4 and z 4, off the axis of the turn, and hangs on bones 58 and 59
  // below the root, so it has to move.
  bench.check("the vertices have moved", figures.baked->positions().back() != figures.mesh->positions().back());
  return bench.result();
}
