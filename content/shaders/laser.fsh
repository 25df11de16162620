// A beam: pulses of light run along a glow with a white core.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
// The beam's cross-section, which is the same along its whole length.
uniform sampler2D u_texture;
uniform float u_time;
uniform float u_length;

void main() {
    float place = v_texCoord.x * u_length;
    float sway = sin(place * 0.05 - u_time * 24.0) * 0.05;
    float glow = texture2D(u_texture, vec2(v_texCoord.x, clamp(v_texCoord.y + sway, 0.0, 1.0))).a;
    float pulse = 0.8 + 0.2 * sin(place * 0.03 - u_time * 16.0);
    vec4 colour = v_color * glow * pulse;
    gl_FragColor = mix(colour, vec4(v_color.a), smoothstep(0.7, 1.0, glow));
}
