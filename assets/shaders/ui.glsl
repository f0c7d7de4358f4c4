// Interface: coloured pictures and texts in the space of their panel. CLIP is the number of panels that cut them off.
VARYING vec2 uv;
VARYING vec4 tint;
VARYING float grey;
#ifdef PACKED
VARYING vec4 channel;
#endif
#ifdef MERGED
flat VARYING int slot;  // which of eight textures
flat VARYING float isText;
#endif
#ifdef CLIP
VARYING vec2 clipAt[CLIP];
#elif defined(TEXTURE_CLIP)
VARYING vec2 clipAt[3];  // the mask, and two regions around or within it
#endif
#ifdef FLOW
VARYING vec2 corner;
flat VARYING vec3 flowColors[3];
#endif

#ifdef VERTEX

// Where a vertex is in a clip region: -1..1 inside. The region's panel may be turned against this one.
vec2 inRegion(vec4 range, vec4 arguments) {
  float s = arguments.z, c = arguments.w;
  return vec2(position.x * c - position.y * s, position.x * s + position.y * c) * range.zw + range.xy;
}

vec3 unpacked(float c) { return vec3(floor(c / 65536.0), mod(floor(c / 256.0), 256.0), mod(c, 256.0)) / 255.0; }

void main() {
#ifdef NO_GREY
  grey = 0.0;
#else
  // Widgets that are to look grey add 20 to v.
  grey = uv0.y > _PanelAlphaMix.y ? 1.0 : 0.0;
#endif
  uv = uv0.xy - vec2(0.0, 20.0 * grey);
#ifdef MERGED
  // Widgets in one mesh add 2 to u for each slot, and texts 2 to v.
  slot = int(floor((uv.x + 0.5) / 2.0));
  isText = step(1.5, uv.y);
  uv -= 2.0 * vec2(slot, isText);
#else
  uv = scaled(uv, _MainTex_ST);
#endif
  tint = color;
#ifdef PACKED
  // Each channel of the texture holds glyphs of its own. The one that counts is above a half in the vertex colour, and
  // the colour itself is squeezed into the other half.
  channel = step(0.5, color);
  if (dot(channel, vec4(1.0)) == 1.0)
    tint = (color - 0.51 * channel) / 0.49;
  else
    channel = vec4(0.0, 0.0, 0.0, 1.0);
#endif
  tint *= _Color;
#if defined(CLIP)
  clipAt[0] = inRegion(_ClipRange0, _ClipArgs0);
#if CLIP > 1
  clipAt[1] = inRegion(_ClipRange1, _ClipArgs1);
#endif
#if CLIP > 2
  clipAt[2] = inRegion(_ClipRange2, _ClipArgs2);
#endif
#elif defined(TEXTURE_CLIP)
  clipAt[0] = inRegion(_ClipRange0, _ClipArgs0);
  clipAt[1] = inRegion(_ClipRange1, _ClipArgs1);
  clipAt[2] = inRegion(_ClipRange2, _ClipArgs2);
#endif
#ifdef FLOW
  corner = vec2(uv1.x > 1.5, mod(uv1.x, 2.0) > 0.5);
  for (int i = 0; i < 3; ++i) flowColors[i] = unpacked(uv1[i + 1]);
#endif
  place(position);
}

#else

#if defined(CLIP) || defined(TEXTURE_CLIP)
// Fades out towards the edge, as softly as the panel wants it.
float inside(vec2 p, vec4 arguments) {
  vec2 d = (1.0 - abs(p)) * arguments.xy;
  return clamp(min(d.x, d.y), 0.0, 1.0);
}
#endif

float visibleShare() {
#if defined(CLIP)
  float a = inside(clipAt[0], _ClipArgs0);
#if CLIP > 1
  a *= inside(clipAt[1], _ClipArgs1);
#endif
#if CLIP > 2
  a *= inside(clipAt[2], _ClipArgs2);
#endif
  return a;
#elif defined(TEXTURE_CLIP)
  if (max(abs(clipAt[0].x), abs(clipAt[0].y)) > 1.0) return 0.0;
  float a = texture(_ClipTex, clipAt[0] * 0.5 + 0.5).a;
  return a * inside(clipAt[1], _ClipArgs1) * inside(clipAt[2], _ClipArgs2);
#else
  return 1.0;
#endif
}

#ifdef FLOW
// A streak of light that crosses the icon every two seconds, in one of its colours after the other.
vec3 flowingLight() {
  float cycle = time.x * 0.5, along = dot(corner, vec2(0.6, 0.4));
  float streak = smoothstep(0.16, 0.0, abs(along - fract(cycle) * 1.6 + 0.3));
  float turn = mod(cycle, 3.0);
  return (turn < 1.0 ? flowColors[0] : turn < 2.0 ? flowColors[1] : flowColors[2]) * streak;
}
#endif

#ifdef MERGED
vec4 merged() {
  vec2 dx = dFdx(uv), dy = dFdy(uv);
  vec4 c;
#ifdef ALPHA_TEXTURE
#define READ(number, colors, alphas) \
  case number: c = textureGrad(colors, uv, dx, dy); c.a *= textureGrad(alphas, uv, dx, dy).r; break;
#else
#define READ(number, colors, alphas) \
  case number: c = textureGrad(colors, uv, dx, dy); break;
#endif
  switch (slot) {
    READ(1, _Texture2, _TextureAlpha2)
    READ(2, _Texture3, _TextureAlpha3)
    READ(3, _Texture4, _TextureAlpha4)
    READ(4, _Texture5, _TextureAlpha5)
    READ(5, _Texture6, _TextureAlpha6)
    READ(6, _Texture7, _TextureAlpha7)
    READ(7, _Texture8, _TextureAlpha8)
    default: READ(0, _MainTex, _MainTex_Alpha)
  }
  return isText > 0.5 ? vec4(1.0, 1.0, 1.0, c.a) : c;
}
#endif

void main() {
#if defined(MERGED)
  vec4 c = merged();
#elif defined(ALPHA_TEXTURE)
  vec4 c = textureWithAlpha(_MainTex, _MainTex_Alpha, uv);
#else
  vec4 c = texture(_MainTex, uv);
#endif
#if defined(PACKED)
  c = vec4(1.0, 1.0, 1.0, dot(c, channel));
#elif defined(TEXT)
  c = vec4(1.0, 1.0, 1.0, c.a);
#endif
#ifdef FLOW
  c.rgb += flowingLight() * (0.3 + 0.6 * c.rgb);
#endif
  c *= tint;
  c.rgb = greyed(c.rgb, grey);
#if defined(LIGHTS)
  c.a *= visibleShare();
  c.rgb *= c.a;
  if (mod(floor(_Lights / exp2(float(slot))), 2.0) > 0.5) c.a = 0.0;  // a light covers nothing
#elif defined(STATE_PREMULTIPLIED)
#ifdef PHOTO
  c.rgb *= tint.a;  // the picture holds its own alpha already, the vertex colours do not
#endif
  c *= visibleShare();
#else
  c.a *= visibleShare();
#endif
  finish(c);
}

#endif
