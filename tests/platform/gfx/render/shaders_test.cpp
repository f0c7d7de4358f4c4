#include "platform/gfx/material/shader_program.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

// Every program that the manifest can ask for; the driver's complaints go to the log.
TEST(ShadersTest, AllCompileAndLink) {
  const ShaderPack::Files files = ShaderPack::readFolder("assets/shaders");
  EXPECT_EQ(readShaderManifest(files.at("shaders.tsv")).faults, std::vector<std::string>());
  const std::vector<Shader*> all = ShaderPack::load(files);
  EXPECT_FALSE(all.empty());
  for (Shader* shader : all)
    for (int pass = 0; pass < int(shader->passes().size()); ++pass)
      for (uint64_t keywords = 0; keywords < uint64_t(1) << shader->keywords().size(); ++keywords) {
        const Program* program = shader->programs().get(pass, keywords);
        EXPECT_TRUE(program) << shader->name() << ", pass " << pass << ", keywords " << keywords;
        if (program) EXPECT_LE(program->samplers.size(), 16u) << shader->name();
      }
}

}  // namespace
}  // namespace platform
