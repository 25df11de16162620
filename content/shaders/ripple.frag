// A water ripple on the screen: rings spread outwards and die down.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_position;
uniform sampler2D u_texture;
uniform vec2 u_center;
uniform vec2 resolution;
uniform float u_xRatio;
// The velocity is in screen heights per second; the times are in seconds.
uniform float u_velocity;
uniform float u_duration;
uniform float u_time;

void main() {
    vec2 way = (v_position - u_center) / resolution.y;
    float distance = max(length(way), 0.0001);
    float behindFront = u_time * u_velocity - distance;
    float calm = max(1.0 - u_time / u_duration, 0.0);
    float height = sin(behindFront * 70.0) * exp(-abs(behindFront) * 12.0) * calm * 0.02;
    gl_FragColor = v_color * texture2D(u_texture, v_texCoord + way / distance * height / vec2(u_xRatio, 1.0));
}
