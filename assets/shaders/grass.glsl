// Grass: many upright blades in one mesh that bend in the wind. uv2.x says how freely a corner moves.
VARYING vec2 uv;
VARYING vec2 lightUv;
VARYING vec4 tint;
VARYING float left;  // of the way to where no grass is drawn; negative beyond

#ifdef VERTEX

void main() {
  uv = scaled(uv0.xy, _MainTex_ST);
  lightUv = scaled(uv1.xy, _Texture2_ST);
  tint = color * _Color;
  vec3 at = toWorld(position);

  // Four waves cross the field. _Wind: share of the x axis, speed, height of the waves.
  vec4 phase = 6.2831853 * (at.x * _Wavex + at.z * _Wavez) + time.x * _Wave * (0.5 + _Wind.y) * 1.5;
  float bend = dot(sin(phase), vec4(0.4, 0.3, 0.2, 0.1)) * _Wind.z * uv2.x;
  at.xz += bend * vec2(_Wind.x, 1.0 - _Wind.x);
  tint.rgb *= 1.0 + 0.15 * bend;  // leaning blades shimmer

  vec2 away = at.xz - _Posit.xy;
  left = _Posit.z > 0.0 ? 1.0 - dot(away, away) / _Posit.z : 1.0;
  placeWorld(at);
}

#else

void main() {
  vec4 c = texture(_MainTex, uv) * tint;
#ifdef LIGHT_TEXTURE
  c.rgb *= texture(_Texture2, lightUv).rgb * 2.0;
#endif
  c.a *= clamp(left * 6.0, 0.0, 1.0);  // thins out before it ends
  finish(c);
}

#endif
