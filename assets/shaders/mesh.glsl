// Figures, props and sprites: texture x colour, and what makes some of them special.
VARYING vec2 uv;
VARYING vec4 tint;
#ifdef PARTS
// Five parts in one mesh: their textures share one, and each has its own values.
flat VARYING int part;
#define OWN(value) value[part]
#else
#define OWN(value) value
#endif
#if defined(RIM) || defined(SHINE) || defined(FLOW_LIGHT)
#define SHAPED
VARYING vec3 spot;
VARYING vec3 facing;
#endif
#if defined(CUT_X) || defined(CUT_Y)
VARYING float above;  // 0 where the object is cut off
#endif
#ifdef VIEW_RANGE
VARYING float fromMiddle;
#endif

#ifdef VERTEX

#ifdef PASS_OUTLINE
// The hull around a figure: as wide on the screen wherever it stands, 1 is a 500th of the picture's height.
void placeHull() {
  // A limb's width behind the surface, or the line around a collar or a belt would lie on the figure itself; but
  // not below the floor that it stands on.
  vec3 at = toWorld(position), eye = towardsEye(at);
  placeWorld(at - eye * clamp((at.y - objectOrigin().y) / max(eye.y, 0.01), 0.01, 0.2));
  vec4 outward = viewProjection * vec4(normalToWorld(normal), 0.0);
  vec2 direction = outward.xy * targetSize.xy;
  float size = length(direction);
  float width = targetSize.y * _OutLineWidth / 500.0;
  if (size > 0.0) gl_Position.xy += direction / size * width * 2.0 * targetSize.zw * gl_Position.w;
}
#endif

#ifdef PASS_SHADOW
// The posed mesh, laid along the light's direction onto the ground at height w.
void placeShadow() {
  vec3 world = toWorld(position);
  float height = max(world.y - _SDirection.w, 0.0);
  if (_SDirection.y > -0.01) vanish();
  else placeWorld(vec3(world.x, _SDirection.w, world.z) - _SDirection.xyz * vec3(1, 0, 1) * height / _SDirection.y);
}
#endif

#ifdef WARP
// What lies behind _WorldPos, towards _Params.xy, is drawn out to a drop: the faster (z), the nearer to twice as long.
void placeWarped() {
  vec3 world = toWorld(position);
  vec2 back = _Params.xy / max(length(_Params.xy), 0.0001), from = world.xy - _WorldPos.xy;
  float pull = max(_Params.z, 0.0) / (1.0 + max(_Params.z, 0.0));
  float behind = max(dot(from, back), 0.0) / max(length(from), 0.0001);
  world.xy += back * length(from) * behind * behind * behind * pull;
  placeWorld(world);
}
#endif

void main() {
  uv = scaled(uv0.xy, _MainTex_ST);
  tint = _Color;
#ifdef PARTS
  part = clamp(int(uv2.x + 0.5), 0, 4);
#endif
#ifdef VERTEX_COLOR
  tint *= color;
#endif
#ifdef SHAPED
  spot = toWorld(position);
  facing = normalToWorld(normal);
#endif
#ifdef CUT_X
  above = (position.x - _CutX) * (_Rev > 0.5 ? 1.0 : -1.0);
#elif defined(CUT_Y)
  above = _ClipY - toWorld(position).y;
#endif
#ifdef VIEW_RANGE
  fromMiddle = length(position.xy) * 2.0 * (_Param.x + 1.0 / _Param.y);  // the mesh is a disc as wide as all of it
#endif
#ifdef SIDE_ALPHA
  tint.a *= uv1.x;
#endif

#if defined(PASS_SHADOW)
  tint = vec4(0.0, 0.0, 0.0, 0.35 * tint.a);
  placeShadow();
#elif defined(PASS_OUTLINE)
  // From one colour at the feet to the other at a man's height.
  float height = clamp((toWorld(position).y - objectOrigin().y) / 2.0, 0.0, 1.0);
  tint = mix(_OutLineColor1, _OutLineColor2, height) * vec4(1.0, 1.0, 1.0, tint.a);
  placeHull();
#elif defined(WARP)
  placeWarped();
#else
  place(position);
#endif
}

#else

#ifdef SHAPED
// 0 where the surface faces the eye, 1 at the silhouette.
float edge() { return 1.0 - abs(dot(normalize(facing), towardsEye(spot))); }
#endif

// A texture that the parts share is read from the region of this one.
vec4 ownTexture(sampler2D picture) {
#ifdef PARTS
  vec4 region = partRegion(part);
  vec2 border = 0.5 / (vec2(textureSize(picture, 0)) * region.zw);
  return texture(picture, clamp(fract(uv), border, 1.0 - border) * region.zw + region.xy);
#else
  return texture(picture, uv);
#endif
}

#ifdef FLOW_LIGHT
vec3 flow(vec4 layer) { return texture(_Texture2, uv * OWN(_Tiling).xy + layer.xy * time.x).rgb * layer.z; }

// Three layers of light run over the parts that the mask's channels mark, coloured by a cycle from one body colour to
// the next. While it plays, a pulse of two seconds runs through it.
vec3 flowLight() {
  vec3 mask = ownTexture(_Texture3).rgb;
  vec3 light = flow(OWN(_FlowLight1)) * OWN(_FlowLightColor).rgb * mask.r;
  light += flow(OWN(_FlowLight2)) * OWN(_FlowLightColor2).rgb * mask.g;
  light += flow(OWN(_FlowLight3)) * OWN(_FlowLightColor3).rgb * mask.b;
  vec3 cycle = mix(OWN(_Color1).rgb, OWN(_Color2).rgb, fract(time.x * OWN(_ChangeSpeed) * 2.0));
  float pulse = sin(fract(time.x * 0.5) * 3.1415927);
  light *= OWN(_ColorReinforce).rgb * cycle * (1.0 + _Playing * pulse * pulse);
  // Mirrored surroundings: the same light texture by where the surface faces.
  vec2 mirrored = (mat3(view) * normalize(facing)).xy * 0.5 + 0.5;
  vec3 reflection = texture(_Texture2, mirrored * OWN(_ReflectFlowLight).xy + OWN(_ReflectFlowLight).zw * time.x).rgb;
  return light + reflection * OWN(_Reflection).rgb * OWN(_Reflection).a * max(mask.r, max(mask.g, mask.b));
}
#endif

#ifdef SPRITE_OUTLINE
// How much of the sprite is within a few texels.
float nearbyAlpha() {
  vec2 reach = _Thickness / vec2(textureSize(_MainTex, 0));
  float most = 0.0;
  for (int i = 0; i < 12; ++i) {
    float angle = float(i) * 0.5235988;
    most = max(most, texture(_MainTex, uv + reach * vec2(cos(angle), sin(angle))).a);
  }
  return most;
}
#endif

vec4 surface() {
#if defined(NO_TEXTURE)
  vec4 c = tint;
#else
#ifdef ALPHA_TEXTURE
  vec4 c = textureWithAlpha(_MainTex, _MainTex_Alpha, uv);
#else
  vec4 c = ownTexture(_MainTex);
#endif
#ifdef HOLES
  if (c.a < 0.5) discard;
#endif
#ifdef SPRITE_OUTLINE
  vec4 line = vec4(_OutLineColor.rgb, _OutLineColor.a * nearbyAlpha());
  c = mix(line, vec4(c.rgb, 1.0), c.a);
#endif
#ifdef ADD_COLOR
  c.rgb += tint.rgb;
  c.a *= tint.a;
#else
  c *= tint;
#endif
#endif
#ifdef VIEW_RANGE
  c.a *= 1.0 - clamp(fromMiddle * _Param.y - _Param.z, 0.0, 1.0);  // whole in the middle, gone at the rim
#endif
#ifdef SECOND_TEXTURE
  vec2 second = scaled(uv, _Texture2_ST) + _Scroll_X_Y_2X_2Y.zw * time.x;
#ifdef STATE_ADD
  c *= texture(_Texture2, second);
#else
  c.rgb += texture(_Texture2, second).rgb;
#endif
#endif
#ifdef FLOW_LIGHT
  c.rgb += flowLight();
#endif
#ifdef RIM
  float rim = pow(edge(), mix(3.0, 0.5, clamp(_Range, 0.0, 1.0)));
  c.rgb += _RimColor.rgb * _RimValue * rim;
#endif
#ifdef SHINE
  c.rgb += _Parameter.x * pow(1.0 - edge(), 16.0) + _Parameter.z;  // a highlight towards the eye, a flash
#endif
#if defined(PARTS)
  c.rgb += _FlashCol[part];
#elif defined(FLASH)
  c.rgb += _FlashCol.rgb;
#endif
#ifdef GRAY
  c.rgb = greyed(c.rgb, 1.0);
#endif
  return c;
}

void main() {
#if defined(CUT_X) || defined(CUT_Y)
  if (above < 0.0) discard;
#endif
#if defined(PASS_SHADOW) || defined(PASS_OUTLINE)
  finish(tint);
#elif defined(PASS_XRAY)
  // Even, or arms and belt would be seen within the body. Who is faint keeps it, who is gone has none.
  finish(vec4(_alphacolor.rgb, _alphacolor.a * min(4.0 * tint.a, 1.0)));
#else
  vec4 c = surface();
#ifdef PASS_DEPTH
  if (c.a < 0.5 * tint.a) discard;
#endif
  finish(c);
#endif
}

#endif
