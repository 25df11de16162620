// A shockwave: an expanding ring that displaces the image outwards.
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
uniform vec2 vertOffset;
uniform vec2 resolution;
uniform float currentRadius;
// x is the displacement in points, y the falloff exponent and z the width of the ring.
uniform vec3 shockParams;

void main() {
    vec2 way = v_position - vertOffset - center;
    float distance = max(length(way), 0.001);
    float fromRing = abs(distance - currentRadius) / max(shockParams.z * 0.5, 0.001);
    float push = shockParams.x * max(1.0 - pow(fromRing + 0.0001, max(shockParams.y, 0.01)), 0.0);
    gl_FragColor = v_color * texture2D(u_texture, v_texCoord - way / distance * push / resolution);
}
