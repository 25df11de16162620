// The shockwave for individual sprites, which it brightens as the ring passes over them.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_position;
uniform sampler2D u_texture;
uniform vec2 center;
uniform vec2 resolution;
uniform float currentRadius;
uniform vec3 shockParams;

void main() {
    float fromRing = abs(distance(v_position, center) - currentRadius) / max(shockParams.z * 0.5, 0.001);
    float light = max(1.0 - pow(fromRing + 0.0001, max(shockParams.y, 0.01)), 0.0);
    // The light fades as the ring approaches the edge of the screen.
    light *= 0.6 * max(1.0 - currentRadius / resolution.y, 0.0);
    vec4 colour = v_color * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(mix(colour.rgb, vec3(colour.a), light), colour.a);
}
