// Stands before every shader. The blocks match platform/gfx/material/uniform_blocks.h member for member.
precision highp float;
precision highp int;
precision highp sampler2D;

layout(std140) uniform Frame {
  vec4 time;        // game seconds (each hour begins anew), seconds of this frame, real seconds (the same)
  vec4 screenSize;  // pixels, 1 / pixels
  vec4 fogColor;    // a: 0 no fog, 1 linear, 2 exponential, 3 squared
  vec4 fogRange;    // start, end, density
  vec4 ambientSky, ambientEquator, ambientGround;
};

layout(std140) uniform Camera {
  mat4 viewProjection, view, projection, cameraToWorld;
  vec4 cameraPosition;
  vec4 cameraPlanes;  // near, far, 1 when orthographic, 0 when fog doesn't count
  vec4 targetSize;    // pixels, 1 / pixels
  vec4 sunDirection[8], sunColor[8];       // towards the sun
  vec4 lampPosition[32], lampColor[32];    // w: 1 / range
};

// What the objects of one draw share: lightmap decoding, winding, grey, lights.
uniform vec4 objectLook;
#define _DecodeConst objectLook.x
#define objectWinding objectLook.y
#define objectGrey objectLook.z

#ifdef VERTEX
// What is each one's own: three rows of its matrix, the lightmap's scale and offset.
layout(std140) uniform Places { vec4 placeRows[256]; };
vec4 objectRow(int row) { return placeRows[gl_InstanceID * 4 + row]; }
#define _LightMapOffset objectRow(3)

// Points and directions of the object in the world.
vec3 objectOrigin() { return vec3(objectRow(0).w, objectRow(1).w, objectRow(2).w); }
vec3 toWorld(vec3 p) { return vec4(p, 1.0) * mat3x4(objectRow(0), objectRow(1), objectRow(2)); }
vec3 directionToWorld(vec3 d) { return d * mat3(objectRow(0).xyz, objectRow(1).xyz, objectRow(2).xyz); }
// Normals stay upright on stretched objects. Not of unit length.
vec3 normalToWorld(vec3 n) {
  vec3 a = objectRow(0).xyz, b = objectRow(1).xyz, c = objectRow(2).xyz;
  return vec3(dot(cross(b, c), n), dot(cross(c, a), n), dot(cross(a, b), n)) * objectWinding;
}
#endif

vec3 greyed(vec3 c, float amount) { return mix(c, vec3(dot(c, vec3(0.299, 0.587, 0.114))), amount); }

// "scaled(uv0.xy, _MainTex_ST)": what every family does with its texture coordinates.
vec2 scaled(vec2 uv, vec4 scaleOffset) { return uv * scaleOffset.xy + scaleOffset.zw; }

// Pictures may keep their alpha in a texture of its own.
vec4 textureWithAlpha(sampler2D colors, sampler2D alphas, vec2 uv) {
  vec4 c = texture(colors, uv);
  c.a *= texture(alphas, uv).r;
  return c;
}

// Where the textures of a figure's five parts lie in the one that they share: x, y, width, height.
vec4 partRegion(int part) {
  return part == 0   ? vec4(0.0, 0.0, 0.5, 0.5)
         : part == 1 ? vec4(0.5, 0.0, 0.5, 0.5)
         : part == 2 ? vec4(0.0, 0.5, 0.5, 0.5)
         : part == 3 ? vec4(0.5, 0.5, 0.5, 0.25)
                     : vec4(0.5, 0.75, 0.5, 0.25);
}

// From a place in the world to the eye, of length 1.
vec3 towardsEye(vec3 place) {
  return cameraPlanes.z > 0.5 ? cameraToWorld[2].xyz : normalize(cameraPosition.xyz - place);
}

#ifdef VERTEX

#ifdef SKINNED
// 2 or 4 bones hold a vertex. The family's main() runs after skinVertex() and sees the posed position and normal.
layout(std140) uniform Bones { vec4 boneRows[384]; };
layout(location = 0) in vec3 boundPosition;
layout(location = 1) in vec3 boundNormal;
layout(location = 7) in vec4 boneNumbers;
layout(location = 8) in vec4 boneWeights;
vec3 position, normal;

mat3x4 bone(int i) {
  int row = int(boneNumbers[i]) * 3;
  return mat3x4(boneRows[row], boneRows[row + 1], boneRows[row + 2]) * boneWeights[i];
}
void skinVertex() {
  mat3x4 rows = bone(0) + bone(1);
#if SKINNED > 2
  rows += bone(2) + bone(3);
#endif
  position = vec4(boundPosition, 1.0) * rows;
  normal = vec4(boundNormal, 0.0) * rows;
}
#define main skinnedMain
#else
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;   // absent: (0, 0, -1)
#endif
layout(location = 2) in vec4 color;    // absent: white
layout(location = 3) in vec4 uv0;      // absent: 0
layout(location = 4) in vec4 uv1;
layout(location = 5) in vec4 uv2;
layout(location = 6) in vec4 tangent;  // absent: 0

#define VARYING out
invariant gl_Position;  // passes of one object meet in the same depth
#ifdef FOG
out float fogDepth;
#endif

// Every vertex stage ends with one of these.
void placeWorld(vec3 p) {
  gl_Position = viewProjection * vec4(p, 1.0);
#ifdef FOG
  fogDepth = -(view * vec4(p, 1.0)).z;
#endif
}
void place(vec3 p) { placeWorld(toWorld(p)); }
// Nothing of this triangle is drawn.
void vanish() {
  gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
#ifdef FOG
  fogDepth = 0.0;
#endif
}

#else

#define VARYING in
out vec4 pixel;
#ifdef FOG
in float fogDepth;

float fogVisibility() {
  float d = max(fogDepth, 0.0);
  float mode = fogColor.a * cameraPlanes.w;
  if (mode < 0.5) return 1.0;
  if (mode < 1.5) return clamp((fogRange.y - d) / max(fogRange.y - fogRange.x, 1e-4), 0.0, 1.0);
  d *= fogRange.z;
  return mode < 2.5 ? exp(-d) : exp(-d * d);
}
#endif

// Effects in clipped panels stay inside a rectangle of the world: left, top, right, bottom. An empty one cuts nothing.
bool cutOff(vec2 at, vec4 range) {
  return range.z > range.x && (at.x < range.x || at.x > range.z || at.y > range.y || at.y < range.w);
}

// Every fragment stage ends with this: cuts out, greys, fogs, and writes the alpha that the state wants.
void finish(vec4 c) {
#ifdef STATE_CUTOUT
  if (c.a < 0.5) discard;
#endif
#ifdef GREY
  c.rgb = greyed(c.rgb, objectGrey);
#endif
#ifdef FOG
  float seen = fogVisibility();
#if defined(STATE_ADD)
  c.rgb *= seen;
#elif defined(STATE_PREMULTIPLIED)
  c.rgb = mix(fogColor.rgb * c.a, c.rgb, seen);
#else
  c.rgb = mix(fogColor.rgb, c.rgb, seen);
#endif
#endif
#if defined(STATE_OPAQUE) || defined(STATE_CUTOUT)
  c.a = 1.0;
#endif
  pixel = c;
}

#endif

// Distance along the view that a stored depth of 0..1 means.
float linearDepth(float stored) {
  float near = cameraPlanes.x, far = cameraPlanes.y;
  if (cameraPlanes.z > 0.5) return mix(near, far, stored);
  return near * far / (far - stored * (far - near));
}

#ifdef LIT
// Light that arrives at a place of the world.
vec3 lightAt(vec3 place, vec3 facing) {
  vec3 sum = facing.y > 0.0 ? mix(ambientEquator.rgb, ambientSky.rgb, facing.y)
                            : mix(ambientEquator.rgb, ambientGround.rgb, -facing.y);
  // Which lights: three bits for the sun, five for each lamp, 0 for none.
  int lights = int(objectLook.w + 0.5);
  sum += sunColor[lights & 7].rgb * max(dot(facing, sunDirection[lights & 7].xyz), 0.0);
  for (lights >>= 3; lights > 0; lights >>= 5) {
    int lamp = lights & 31;
    vec3 away = lampPosition[lamp].xyz - place;
    float range = length(away) * lampPosition[lamp].w;
    float fade = clamp(1.0 - range * range, 0.0, 1.0);
    sum += lampColor[lamp].rgb * fade * fade * max(dot(facing, normalize(away + 1e-5)), 0.0);
  }
  return sum;
}
#endif
