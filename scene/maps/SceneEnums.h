// The small enumerations of maps and scenes.
#pragma once

#include <string_view>

#include "core/Enum.h"
#include "core/Errors.h"

namespace client {

CLIENT_ENUM(eMapType, ePelqpelq, eStandard, eDefault2D, eMap_None);  // the first is that of the ball game
struct MapType {
  static eMapType GetMapType(int32_t value) { return value == 0 || value == 2 ? eMapType(value) : eMapType::eStandard; }
  static std::string_view GetMapString(int32_t value) {
    constexpr std::string_view texts[] = {"球球地图", "标准地图", "默认2D地图"};
    return uint32_t(value) < 3 ? texts[value] : "error";
  }
};

CLIENT_ENUM(eTerrainType, eTT_None, eTT_Grass, eTT_Dirt, eTT_Stone, eTT_Metal, eTT_Wood, eTT_Snow, eTT_Sand, eTT_Carpet,
            eTT_Water, eTT_Leaf);
struct TerrainType {
  static eTerrainType GetETerrainType(uint32_t value) {
    return value <= eTerrainType::eTT_Leaf ? eTerrainType(value) : eTerrainType::eTT_None;
  }
};

CLIENT_ENUM(eWeatherType, eW_Rain, eW_Snow, eW_None);
struct WeatherType {
  static eWeatherType IntToType(int32_t value) {
    if (uint32_t(value) > eWeatherType::eW_None) throw OutOfRanceError();
    return eWeatherType(value);
  }
};

CLIENT_ENUM(eEntityStrategyType, eEST_Default, eEST_Quadtree);
// How far an entity is in its streaming.
CLIENT_ENUM(eStaticEntiyFlag, eDSEF_NONE, eDSEF_UNLOAD, eDSEF_OUTTER, eDSEF_INNER, eDSEF_CREATE);

}  // namespace client
