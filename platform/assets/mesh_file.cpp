/*
 * Writes a mesh as bytes and reads it back: a mark, then each list as a 32-bit count followed by
 * its items as they lie in memory. Both directions go through eachList(), which keeps their order
 * the same. Colors come last and apart from it, as they may be missing. toMesh() hands the lists
 * to an engine object.
 */
#include "platform/assets/mesh_file.h"

#include <algorithm>

#include "platform/base/error.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

constexpr std::string_view mark = "MSH1";

template <class F>
void eachList(MeshFile& m, F use) {
  // This order is the file format: changing it makes files already written unreadable.
  use(m.positions), use(m.normals), use(m.uvs), use(m.weights), use(m.bindPoses), use(m.triangles);
}

}  // namespace

Bytes MeshFile::write(const Mesh& mesh) {
  // The values must stand in the order of MeshFile's members.
  MeshFile lists{mesh.positions(), mesh.normals(),   mesh.uvs(0),    mesh.boneWeights(),
                 mesh.bindPoses(), mesh.triangles(), mesh.colors32()};
  Bytes file = ByteView(mark).copy();
  const auto put = [&](const auto& list) {
    const auto count = uint32_t(list.size());
    for (const ByteView part : {ByteView(&count, sizeof count), ByteView(list.data(), count * sizeof list[0])})
      file.insert(file.end(), part.begin(), part.end());
  };
  eachList(lists, put);
  if (!lists.colors.empty()) put(lists.colors);
  return file;
}

MeshFile MeshFile::read(ByteView file) {
  const auto take = [&](size_t size) {
    if (size > file.size()) throw BadData("the mesh is cut short");
    return ByteView(std::exchange(file, ByteView(file.subspan(size))).first(size));
  };
  if (take(mark.size()).text() != mark) throw BadData("it is no mesh");
  MeshFile lists;
  const auto get = [&](auto& list) {
    uint32_t count = 0;
    std::ranges::copy(take(sizeof count), reinterpret_cast<uint8_t*>(&count));
    // Taken before the resize, so a count too large for the file throws and doesn't claim memory
    // first.
    const ByteView items = take(count * sizeof list[0]);
    list.resize(count);
    std::ranges::copy(items, reinterpret_cast<uint8_t*>(list.data()));
  };
  eachList(lists, get);
  // Bytes left after the triangles mean that colors follow.
  if (!file.empty()) get(lists.colors);
  return lists;
}

Mesh* MeshFile::toMesh(const std::string& name) && {
  Mesh* mesh = create<Mesh>();
  try {
    mesh->setName(name);
    mesh->setPositions(std::move(positions));
    mesh->setNormals(std::move(normals));
    mesh->setUVs(0, std::move(uvs));
    mesh->setBoneWeights(std::move(weights));
    mesh->setBindPoses(std::move(bindPoses));
    mesh->setTriangles(triangles);
    mesh->setColors32(colors);
  } catch (...) {
    destroyNow(mesh);
    throw;
  }
  return mesh;
}

}  // namespace platform
