/*
 * Turns a shader's texts into linked GL programs, one for each combination of pass, keywords and
 * bone count, built when it is first asked for. Programs::get puts the defines together,
 * linkProgram compiles and links the two stages, and then blocks and texture units are connected
 * once, since a GL program remembers them. Complaints of all steps gather in one log string. A
 * program that fails a step is deleted, but its entry stays in the cache with the name 0, so the
 * failure is remembered too.
 */
#include "platform/gfx/material/shader_program.h"

#include <map>

#include "platform/base/log.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/material/uniform_blocks.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// `LIT` becomes `#define LIT 1` and `SKINNED=4` becomes `#define SKINNED 4`. Without an equals
// sign `equals` is npos, and substr then takes the whole word as the name.
std::string define(std::string_view word) {
  const size_t equals = word.find('=');
  std::string name(word.substr(0, equals));
  return "#define " + name + " " + (equals == word.npos ? "1" : std::string(word.substr(equals + 1))) + "\n";
}

// Indexed by the enum's value, so the names must keep the order of Blend. Blend::None is called
// FILTER in shader sources.
const char* blendName(Blend blend) {
  constexpr const char* names[] = {"OPAQUE", "CUTOUT", "ALPHA", "ADD", "PREMULTIPLIED", "FILTER"};
  return names[int(blend)];
}

template <class GetNumber, class GetText>
std::string infoLog(unsigned name, GetNumber getNumber, GetText getText) {
  int length = 0;
  getNumber(name, GL_INFO_LOG_LENGTH, &length);
  // The reported length counts the closing zero and may be 0. One byte at least is kept, and the
  // resize below cuts the text to what was really written.
  std::string text(size_t(length > 0 ? length : 1), '\0');
  getText(name, int(text.size()), &length, text.data());
  text.resize(size_t(length));
  return text;
}

// 0 when it fails, with the driver's complaints in `log`.
unsigned compileStage(unsigned stage, const std::string& text, std::string& log) {
  const unsigned name = glCreateShader(stage);
  const char* source = text.c_str();
  glShaderSource(name, 1, &source, nullptr);
  glCompileShader(name);
  int good = 0;
  glGetShaderiv(name, GL_COMPILE_STATUS, &good);
  if (good) return name;
  log += infoLog(name, glGetShaderiv, glGetShaderInfoLog);
  glDeleteShader(name);
  return 0;
}

// What a texture property reads while nothing is set.
Texture& plainTexture(const std::string& name) {
  static std::map<std::string, Ref<Texture2D>> all;
  Ref<Texture2D>& texture = all[name];
  if (!texture) {
    // Names other than white, grey and clear give opaque black; clear is black with alpha 0.
    const uint8_t level = name == "white" ? 255 : name == "grey" ? 128 : 0;
    texture = create<Texture2D>(1, 1);
    texture->setName(name);
    const Color32 pixel{level, level, level, uint8_t(name == "clear" ? 0 : 255)};
    texture->setPixels32({&pixel, 1});
    texture->apply();
  }
  return *texture;
}

// Connects a block to its binding point and makes sure that both sides mean the same bytes.
bool bindBlock(unsigned program, const char* block, unsigned binding, size_t bytes, std::string& log) {
  const unsigned index = glGetUniformBlockIndex(program, block);
  // A block that the linked program doesn't use is no fault. The false tells `get` that this
  // program needs no such buffer.
  if (index == GL_INVALID_INDEX) return false;
  glUniformBlockBinding(program, index, binding);
  int size = 0;
  glGetActiveUniformBlockiv(program, index, GL_UNIFORM_BLOCK_DATA_SIZE, &size);
  // Only a block larger than our buffer is a fault, as the shader would read past the end: 12
  // floats give 48 bytes, so a block of 64 is refused.
  if (size_t(size) > bytes)
    log += std::string("the block ") + block + " has " + std::to_string(size) + " bytes instead of " +
           std::to_string(bytes);
  return true;
}

}  // namespace

unsigned linkProgram(const std::string& vertex, const std::string& fragment, std::string& log) {
  const unsigned v = compileStage(GL_VERTEX_SHADER, vertex, log);
  // Skipped when the vertex stage failed, so the log holds the complaints of one stage only.
  const unsigned f = v ? compileStage(GL_FRAGMENT_SHADER, fragment, log) : 0;
  unsigned name = 0;
  if (f) {
    name = glCreateProgram();
    glAttachShader(name, v);
    glAttachShader(name, f);
    glLinkProgram(name);
    int good = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &good);
    if (!good) {
      log += infoLog(name, glGetProgramiv, glGetProgramInfoLog);
      glDeleteProgram(name);
      name = 0;
    }
  }
  // GL ignores the name 0, so this also serves the failed cases. Shaders attached to a program
  // live on until that program is deleted.
  glDeleteShader(v);
  glDeleteShader(f);
  return name;
}

const Program* Shader::Programs::get(int pass, uint64_t wanted, int bonesAVertex) {
  // Keywords take the low 32 bits, the pass starts at bit 32 and the bones at bit 48. Pass 1 with
  // 4 bones and keywords 5 gives 0x0004000100000005. A keyword bit above 31 would run into the
  // pass.
  const uint64_t key = uint64_t(bonesAVertex) << 48 | uint64_t(pass) << 32 | wanted;
  if (const auto found = compiled_.find(key); found != compiled_.end())
    return found->second.name ? &found->second : nullptr;

  openGraphics();
  // Entered before compiling, so that a failure is cached as well. References into an
  // unordered_map survive rehashing, which keeps pointers returned earlier valid.
  Program& program = compiled_[key];
  std::string defines;
  for (const std::string& word : switches) defines += define(word);
  // Bit i stands for keywords[i]: 5 switches on the first and the third.
  for (size_t i = 0; i < keywords.size(); ++i)
    if (wanted >> i & 1) defines += define(keywords[i]);
  const ShaderPass& p = passes[size_t(pass)];
  defines += define("PASS_" + (p.name.empty() ? std::string("BASE") : p.name));
  defines += define(std::string("STATE_") + blendName(states[size_t(pass)].blend));

  // The family's own lines keep their numbers in the driver's complaints.
  const std::string body = *common + declarations + "#line 1\n" + *source;
  std::string log;
  // The skinned variant expects the body's `main` to be a macro for skinnedMain. Undoing the macro
  // allows a real main that skins the vertex first.
  const std::string vertex = bonesAVertex ? define("SKINNED=" + std::to_string(bonesAVertex)) + body +
                                                "\n#undef main\nvoid main() { skinVertex(); skinnedMain(); }\n"
                                          : body;
  // GLSL wants the version before everything else, so the defines come after it.
  program.name = linkProgram("#version 300 es\n#define VERTEX 1\n" + defines + vertex,
                             "#version 300 es\n#define FRAGMENT 1\n" + defines + body, log);
  if (program.name) {
    bindBlock(program.name, "Frame", FrameBinding, sizeof(FrameBlock), log);
    bindBlock(program.name, "Camera", CameraBinding, sizeof(CameraBlock), log);
    program.usesValues = bindBlock(program.name, "Material", ValuesBinding, values.floats * 4, log);
    program.usesArrays = bindBlock(program.name, "Arrays", ArraysBinding, arrays.floats * 4, log);
    bindBlock(program.name, "Bones", BonesBinding, kBonesBlockSize, log);
    bindBlock(program.name, "Places", PlacesBinding, kPlacesBlockSize, log);
    program.look = glGetUniformLocation(program.name, "objectLook");
    // glUniform1i writes to the program in use, so it must be this one.
    glUseProgram(program.name);
    for (const auto& [property, fallback] : textures) {
      const int place = glGetUniformLocation(program.name, propertyName(property).c_str());
      // Textures that this variant doesn't read take no unit, so units run from 0 without gaps.
      if (place < 0) continue;
      const int unit = int(program.samplers.size());
      glUniform1i(place, unit);
      program.samplers.push_back({property, unit, &plainTexture(fallback)});
    }
    if (program.samplers.size() > kMostTextures)
      log += "it reads more than " + std::to_string(kMostTextures) + " textures";
    // Stages that compile and link add nothing to the log, so text here comes from the checks
    // above.
    if (!log.empty()) {
      glDeleteProgram(program.name);
      program.name = 0;
    }
  }
  if (program.name) {
    if (programCompiled) programCompiled(*this, pass, wanted, bonesAVertex);
    return &program;
  }
  logError("shader " + shaderName + (p.name.empty() ? "" : ", pass " + p.name) + " (" + family + ".glsl): " + log);
  return nullptr;
}

Shader::Programs::~Programs() {
  for (const auto& [key, program] : compiled_)
    if (program.name) glDeleteProgram(program.name);
}

}  // namespace platform
