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
    float strength = exp(-abs(behindFront) * 12.0) * calm * smoothstep(0.0, 0.03, distance);
    // The slope of the displacement stays below 1, so the picture never folds over itself.
    float height = sin(behindFront * 70.0) * strength * 0.012;
    vec4 colour = v_color * texture2D(u_texture, v_texCoord + way / distance * height / vec2(u_xRatio, 1.0));
    float gleam = pow(max(cos(behindFront * 70.0), 0.0), 4.0) * strength * 0.45;
    // The board is hidden when the ripple ends, so its picture has faded away by then.
    float opacity = smoothstep(0.0, 0.45, calm);
    gl_FragColor = vec4(mix(colour.rgb, vec3(0.85, 0.95, 1.0) * colour.a, gleam), colour.a) * opacity;
}
