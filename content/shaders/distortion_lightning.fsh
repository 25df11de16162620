// Lightning distortion: shifts horizontal bands of the texture sideways by random, changing amounts.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float u_time;

float random(float seed) {
    return fract(sin(seed * 12.9898) * 43758.5453);
}

void main() {
    float band = floor(v_texCoord.y * 12.0) + floor(u_time * 20.0) * 13.0;
    float jump = (random(band) - 0.5) * 0.06;
    gl_FragColor = v_color * texture2D(u_texture, vec2(clamp(v_texCoord.x + jump, 0.0, 1.0), v_texCoord.y));
}
