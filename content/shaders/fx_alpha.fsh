// A particle that is masked by the red channel of `alphaTexture`.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform sampler2D alphaTexture;
uniform float color_power;

void main() {
    vec4 colour = v_color * texture2D(u_texture, v_texCoord) * texture2D(alphaTexture, v_texCoord).r;
    gl_FragColor = vec4(colour.rgb * color_power, colour.a);
}
