// Measures loading an interface scene of 200 entities, including the look-up of its images. The reference is parsing
// the same scene as XML.
#include <pugixml.hpp>

#include "BuildPaths.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/formats/Aeb.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "Race.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr int kGroups = 20, kPerGroup = 9;
const char* const kImages[] = {"ResourceIcon_Coins", "Bar_Frame", "Bar_Fill_Green", "Lozenge_Button", "Icon_Hourglass"};

struct Scene {
  std::string strings = std::string(1, '\0'), entities, xml = "<scene>";

  int Text(const std::string& text) {
    const int offset = int(strings.size());
    strings += text + '\0';
    return offset;
  }
  void Add(int kind, int number, int children) {
    Aeb::AebEntity record{};
    const std::string name = "HUD_Panel_Item" + std::to_string(number), image = kImages[number % 5];
    const float f = float(number);
    record = {Text(name), kind, children, 40 + f,      30.5f, f * 3.25f, f * 2, 0, .5f,
              1,          1,    f * .01f, 0xFFFFFF00u, {},    {},        {},    0};
    if (kind != Aeb::AebEntityType_Group) record.source = Text(image);
    entities.append(reinterpret_cast<const char*>(&record), sizeof record);
    xml += (children ? "<group" : "<image");
    const auto attribute = [&](const char* key, const auto& value) {
      xml += std::string(" ") + key + "=\"" + value + "\"";
    };
    attribute("name", name), attribute("image", image), attribute("colour", std::to_string(0xFFFFFF00u));
    for (const auto& [key, value] : {std::pair{"w", record.w},
                                     {"h", record.h},
                                     {"px", record.px},
                                     {"py", record.py},
                                     {"ax", record.ax},
                                     {"ay", record.ay},
                                     {"sx", record.sx},
                                     {"sy", record.sy},
                                     {"r", record.r}})
      attribute(key, std::to_string(value));
    xml += children ? ">" : "/>";
  }
  std::string File() const {
    Aeb::AebHeader header{};
    header.stringtable = {0, sizeof header, int(strings.size())};
    header.entitytable = {0, int(sizeof header + strings.size()), int(entities.size())};
    return std::string(reinterpret_cast<const char*>(&header), sizeof header) + strings + entities;
  }
};

void scene_load(benchmark::State& state) {
  Resources::SetFolder(dataFolder());
  auto& pages = Scenes::CreateObject("Pages").AddComponent<TexturePageLoader>();
  pages.AddPageFile({.m_TexturePagePath = "Pages/Menus.xml", .m_Tag = "Menus"});
  pages.LoadTexturePages();
  SVGHost::Get().texturePages = &pages;
  for (const char* image : kImages)
    if (!pages.DoesTextureExist(image)) return state.SkipWithError("an image is on no texture page");
  Scene scene;
  for (int group = 0; group < kGroups; group++) {
    scene.Add(Aeb::AebEntityType_Group, group * 10, kPerGroup);
    for (int i = 1; i <= kPerGroup; i++) scene.Add(Aeb::AebEntityType_Image, group * 10 + i, 0);
    scene.xml += "</group>";
  }
  scene.xml += "</scene>";
  const std::string file = scene.File();
  race(
      state, 1,
      [&] {
        SVGResource resource;
        benchmark::DoNotOptimize(resource.ParseAEB(file));
      },
      [&] {
        pugi::xml_document document;
        benchmark::DoNotOptimize(document.load_buffer(scene.xml.data(), scene.xml.size()));
      });
}
BENCHMARK(scene_load)->UseManualTime();

}  // namespace
