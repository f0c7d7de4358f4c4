/*
 * Gets shader programs compiled before the game needs them, by drawing a tiny triangle for each
 * noted combination of shader, pass, keywords and bones. beginWarmUp() fills the queue in `state`
 * from the list among the shaders and then from the player's file, and hooks up note(). warmUp()
 * works the queue off in slices of time. Combinations that turn up later are appended by note() to
 * the player's file, for the next start.
 */
#include "platform/gfx/render/warm_up.h"

#include <algorithm>
#include <deque>
#include <optional>
#include <set>

#include "platform/app/time.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/material/shader_pack.h"
#include "platform/gfx/render/draw_list.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

constexpr size_t kMostPrograms = 300;  // a game draws about fifty
constexpr int64_t kMostBytes = 64 << 10;

struct Wanted {
  Ref<Shader> shader;
  int pass;
  std::vector<std::string> keywords;
  int bones;
};

struct State {
  std::string file;             // empty: nothing is noted
  std::set<std::string> known;  // the lines of all lists
  std::deque<Wanted> next;
} state;

// A line holds, parted by tabs, the shader's name, the pass's number, its keywords and the bones of a vertex.
std::string lineOf(const Shader::Programs& programs, int pass, uint64_t keywords, int bonesAVertex) {
  std::string words;
  // Bit i stands for programs.keywords[i]: with A, B, C and the value 5 the cell reads "A C".
  for (size_t i = 0; i < programs.keywords.size(); ++i)
    if (keywords >> i & 1) words += (words.empty() ? "" : " ") + programs.keywords[i];
  return programs.shaderName + "\t" + std::to_string(pass) + "\t" + words + "\t" + std::to_string(bonesAVertex);
}

// Nothing for what the shaders don't have.
std::optional<Wanted> read(std::string_view line) {
  const std::vector<std::string_view> cells = splitViews(line, "\t");
  if (cells.size() != 4) return {};
  Shader* shader = Shader::find(cells[0]);
  // A number that can't be read becomes -1, which the checks below refuse.
  const int pass = parseInt32(cells[1]).value_or(-1), bones = parseInt32(cells[3]).value_or(-1);
  if (!shader || pass < 0 || pass >= int(shader->passes().size()) || (bones != 0 && bones != 2 && bones != 4))
    return {};
  Wanted wanted{shader, pass, {}, bones};
  for (const std::string_view keyword : splitViews(cells[2], " ", Empty::Drop)) {
    if (!std::ranges::count(shader->keywords(), keyword)) return {};
    wanted.keywords.emplace_back(keyword);
  }
  return wanted;
}

// False, and nothing is taken, when a line can't be read.
bool take(std::string_view list) {
  // Collected first and handed over after the last line, so that a bad line leaves `state` as it
  // was. 300 lines pass; a 301st refuses the whole list.
  std::vector<std::pair<std::string, Wanted>> all;
  for (const std::string_view line : splitViews(list, "\n", Empty::Drop)) {
    auto wanted = read(line);
    if (!wanted || all.size() == kMostPrograms) return false;
    all.emplace_back(line, std::move(*wanted));
  }
  for (auto& [line, wanted] : all)
    if (state.known.insert(std::move(line)).second) state.next.push_back(std::move(wanted));
  return true;
}

// The player's list; "" when there is none that can be read.
std::string ownList(const std::string& file) {
  try {
    // The size is checked before reading, so a file that has grown too large isn't loaded. It then
    // counts as unreadable, and beginWarmUp() starts it afresh.
    return fileExists(file) && fileSize(file) <= kMostBytes ? readText(file) : "";
  } catch (const std::exception&) {
    return "";
  }
}

// Lines that came from a list are already known, so warming them up doesn't write them again.
// Noting ends at 300 known lines, or when the file can't be written: its name is then cleared,
// which the first line checks.
void note(const Shader::Programs& programs, int pass, uint64_t keywords, int bonesAVertex) {
  if (state.file.empty() || state.known.size() >= kMostPrograms) return;
  const std::string line = lineOf(programs, pass, keywords, bonesAVertex);
  if (!state.known.insert(line).second) return;
  try {
    appendFile(state.file, line + "\n");
  } catch (const std::exception& e) {
    logWarning(std::string("programs are no longer noted: ") + e.what());
    state.file.clear();
  }
}

// The draw itself is what makes the program get compiled, so shader, pass, keywords and bones must
// be those of the line. It goes into a temporary target of 4 by 4 pixels, away from the picture.
// The framebuffer binding and the viewport are left changed.
void make(const Wanted& wanted) {
  const Ref<Mesh> triangle = create<Mesh>();
  triangle->copyLook(fullTargetMesh());
  const BoneWeight two{.weight = {1}}, four{.weight = {0.25f, 0.25f, 0.25f, 0.25f}};
  if (wanted.bones) triangle->setBoneWeights(std::vector(3, wanted.bones == 4 ? four : two));
  const Ref<Material> material = create<Material>(wanted.shader.get());
  for (const std::string& keyword : wanted.keywords) material->enableKeyword(keyword);
  // A pass may wait for a value.
  if (const int needs = wanted.shader->passes()[size_t(wanted.pass)].needs; needs >= 0)
    material->setVector(needs, {0, -1, 0, 0});

  DrawList list({});
  const Mat4 pose[] = {Mat4(1.0f), Mat4(1.0f)};
  list.add(*triangle, *material,
           {.pose = wanted.bones ? std::span<const Mat4>(pose) : std::span<const Mat4>(), .pass = wanted.pass});
  const TemporaryTarget target(4, 4, 24);
  glBindFramebuffer(GL_FRAMEBUFFER, target.get()->glFramebuffer());
  glViewport(0, 0, 4, 4);
  list.draw();
  // Hands the commands to the driver without waiting until they are done.
  glFlush();
  destroyNow(material);
  destroyNow(triangle);
}

}  // namespace

size_t beginWarmUp(const std::string& file) {
  state = {};
  // The sum covers the name and text of each shader, so one changed shader gives another head. The
  // player's list then no longer matches and is begun anew with the head alone.
  std::string sums;
  for (const auto& [name, text] : ShaderPack::newest()) sums += name + md5(text);
  const std::string head = "shaders " + md5(sums) + "\n";
  if (const auto brought = ShaderPack::newest().find("programs.tsv"); brought != ShaderPack::newest().end())
    if (!take(brought->second)) logWarning("programs.tsv names what the shaders don't have; it should be made again");
  try {
    const std::string own = ownList(file);
    // take() runs only behind a matching head. A single line that can't be read costs the whole
    // file, too.
    if (!own.starts_with(head) || !take(std::string_view(own).substr(head.size()))) replaceFile(file, head, false);
    // Reached only if the file could be used or replaced; after an exception the name stays empty
    // and note() writes nothing.
    state.file = file;
  } catch (const std::exception& e) {
    logWarning(std::string("programs aren't noted: ") + e.what());
  }
  programCompiled = &note;
  return state.next.size();
}

// Returns how many are left, so it can be called once a frame until it gives 0. The clock is read
// before each program, not during it: one that takes 30 ms may begin with 1 ms left, and the call
// then ends 29 ms late.
size_t warmUp(double seconds) {
  const double end = realSeconds() + seconds;
  while (!state.next.empty() && realSeconds() < end) {
    const Wanted wanted = std::move(state.next.front());
    state.next.pop_front();
    // The shader may have gone since the list was read; its entry is then dropped.
    if (wanted.shader) make(wanted);
  }
  return state.next.size();
}

}  // namespace platform
