// Covers the screen, and passes on each vertex's place on it from 0 to 1.
attribute vec4 a_position;
attribute vec4 a_color;
uniform mat4 u_projection;
varying lowp vec4 v_color;
varying vec2 v_place;

void main() {
    gl_Position = u_projection * a_position;
    v_color = a_color;
    v_place = gl_Position.xy / gl_Position.w * 0.5 + 0.5;
}
