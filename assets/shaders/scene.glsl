// What stands in scenes: texture x colour x light, which comes from lightmaps or (LIT) from lamps and the sky, and up to
// four small lights that colour what is near them.
VARYING vec2 uv;
VARYING vec2 lightUv;
VARYING vec3 spot;
#if defined(LIT) || defined(SPARK) || defined(TWO_TONE) || defined(WATER)
#define SHAPED
VARYING vec3 facing;
#endif
#ifdef ROWS
flat VARYING int row;  // merged objects find their own values there
#endif

#ifdef VERTEX

void main() {
  uv = scaled(uv0.xy, _MainTex_ST);
  lightUv = scaled(uv1.xy, _LightMapOffset);
  spot = toWorld(position);
#ifdef SHAPED
  facing = normalToWorld(normal);
#endif
#ifdef ROWS
  row = clamp(int(ROWS.x + 0.5), 0, ROW_COUNT - 1);
#endif
#ifdef SWAY
  // Crowns move, trunks stand.
  float loose = clamp((spot.y - objectOrigin().y) / 4.0, 0.0, 1.0);
  vec2 phase = time.x * vec2(1.3, 1.7) + dot(spot, vec3(0.6, 0.9, 0.7));
  spot.xz += sin(phase) * 0.06 * loose * loose;
#endif
  placeWorld(spot);
}

#else

// What a small light adds to a surface: p is its place and range, c its colour and strength. Height doesn't count.
vec3 smallLight(vec4 p, vec4 c) {
  if (p.w <= 0.001) return vec3(0.0);
  return c.rgb * c.a * clamp(1.0 - distance(spot.xz, p.xz) / p.w, 0.0, 1.0);
}

vec3 smallLights() {
#if defined(GROUND) && defined(SMALL_LIGHT)
  return smallLight(_centerPos0, _maskColor0) + smallLight(_centerPos1, _maskColor1) +
         smallLight(_centerPos2, _maskColor2) + smallLight(_centerPos3, _maskColor3);
#elif defined(SMALL_LIGHT)
  return smallLight(_centerPos, _maskColor);
#else
  return vec3(0.0);
#endif
}

#ifdef TWO_TONE
// Lit on one side, in shadow on the other.
vec3 twoTones(vec4 light, vec4 shadow, vec4 direction, float shadowStrength, float ambient) {
  float lit = dot(normalize(facing), normalize(direction.xyz + vec3(0.0, 1e-5, 0.0))) * 0.5 + 0.5;
  return mix(shadow.rgb * shadowStrength, light.rgb, smoothstep(0.2, 0.8, lit)) * ambient;
}
#endif

vec4 surface() {
#if defined(GROUND)
  // The weights' red, green and blue say how much of the second, third and fourth ground there is; the first fills up.
  vec2 plain = (uv - _MainTex_ST.zw) / _MainTex_ST.xy;
  vec3 w = texture(_WeightMap, scaled(plain, _WeightMap_ST)).rgb;
  w /= max(1.0, w.r + w.g + w.b);
  return texture(_MainTex, uv) * (1.0 - w.r - w.g - w.b) + texture(_Texture2, scaled(plain, _Texture2_ST)) * w.r +
         texture(_Texture3, scaled(plain, _Texture3_ST)) * w.g + texture(_Texture4, scaled(plain, _Texture4_ST)) * w.b;
#elif defined(WATER)
  // Two layers of ripples slide over each other; where they meet, they glint.
  vec4 scroll = _Scroll_X_Y_2X_2Y * time.x;
  vec4 a = texture(_MainTex, uv + scroll.xy), b = texture(_MainTex, uv * 1.37 + scroll.zw);
  vec4 c = 0.5 * (a + b);
  c.rgb += smoothstep(0.45, 0.8, a.g * b.g) * 0.5;
  c.a *= mix(0.7, 1.0, 1.0 - abs(dot(normalize(facing), towardsEye(spot))));
  return c;
#else
  return texture(_MainTex, uv);
#endif
}

void main() {
  vec4 c = surface() * _Color;
#ifdef ROW_COLORS
  c *= _ArrColor[row];
#endif
  vec3 light = texture(_LightMap, lightUv).rgb * _DecodeConst;
#ifdef LIT
  light *= lightAt(spot, normalize(facing));
#endif
#if defined(TWO_TONE) && defined(ROWS)
  light *= twoTones(_lightingColorArr[row], _shadowColorArr[row], _rotXArr[row], _shadowColorIntensityArr[row],
                    _ambientColorIntensityArr[row]);
#elif defined(TWO_TONE)
  light *= twoTones(_lightingColor, _shadowColor, _rotX, _shadowColorIntensity, _ambientColorIntensity);
#endif
  light += smallLights();
#ifdef SPARK
  // A glint on the side that faces the light, or with a w of 1 on the far one.
  if (_LightDir.xyz != vec3(0.0)) {
    vec3 mirrored = reflect(normalize(_LightDir.xyz) * (2.0 * _LightDir.w - 1.0), normalize(facing));
    light += pow(max(dot(mirrored, towardsEye(spot)), 0.0), 24.0);
  }
#endif
  c.rgb *= light;
  finish(c);
}

#endif
