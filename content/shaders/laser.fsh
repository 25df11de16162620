// A beam: two strands wind around a white core, in a glow that runs through the colours of the rainbow.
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

// Returns the brightness of a strand that lies `shift` beam widths off the middle, and is `thinness` times as
// thin as the beam.
float strand(float shift, float thinness) {
    return texture2D(u_texture, vec2(0.5, clamp((v_texCoord.y - 0.5 - shift) * thinness + 0.5, 0.0, 1.0))).a;
}

void main() {
    float place = v_texCoord.x * u_length;
    float ends = smoothstep(0.0, 16.0, min(place, u_length - place));
    vec3 rainbow = 0.55 + 0.45 * cos(place * 0.025 - u_time * 9.0 + vec3(0.0, 2.1, 4.2));
    float twist = sin(place * 0.07 - u_time * 24.0) * 0.26 * ends;
    float pulse = 0.85 + 0.15 * sin(place * 0.03 - u_time * 16.0);
    vec3 light = rainbow * sqrt(strand(0.0, 1.0)) * pulse + rainbow.gbr * strand(twist, 5.0) +
                 rainbow.brg * strand(-twist, 5.0) + strand(twist * 0.15, 2.6);
    gl_FragColor = v_color * vec4(light, strand(0.0, 1.0)) * ends;
}
