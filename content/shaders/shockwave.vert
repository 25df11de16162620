// The vertex shader for effects that spread across the screen. It also passes on the vertex position.
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_projection;
varying lowp vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_position;

void main() {
    gl_Position = u_projection * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
    v_position = a_position.xy;
}
