// The sky behind everything: a gradient by height, or a panorama that goes once around.
VARYING vec3 direction;

#ifdef VERTEX

void main() {
  gl_Position = vec4(position.xy, 1.0, 1.0);
  vec4 far = inverse(projection) * gl_Position;
  direction = mat3(cameraToWorld) * (far.xyz / far.w);
}

#else

void main() {
  vec3 d = normalize(direction);
#ifdef PANORAMA
  vec2 uv = vec2(atan(d.x, d.z) / 6.2831853 + 0.5, asin(clamp(d.y, -1.0, 1.0)) / 3.1415927 + 0.5);
  finish(textureLod(_MainTex, scaled(uv, _MainTex_ST), 0.0) * _Color);
#else
  vec4 up = d.y > 0.0 ? _SkyColor : _GroundColor;
  finish(mix(_HorizonColor, up, pow(abs(d.y), 0.6)));
#endif
}

#endif
