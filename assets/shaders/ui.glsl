// Interface: coloured pictures and texts in the space of their panel.
VARYING vec2 uv;
VARYING vec4 tint;
VARYING float grey;

#ifdef VERTEX

void main() {
  // Widgets that are to look grey add 20 to v.
  grey = uv0.y > _PanelAlphaMix.y ? 1.0 : 0.0;
  uv = scaled(uv0.xy - vec2(0.0, 20.0 * grey), _MainTex_ST);
  tint = color * _Color;
  place(position);
}

#else

void main() {
  vec4 c = texture(_MainTex, uv);
#ifdef TEXT
  c = vec4(1.0, 1.0, 1.0, c.a);
#endif
  c *= tint;
  c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), grey);
  finish(c);
}

#endif
