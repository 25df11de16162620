// A shine: a slanted band of light, followed by a thin one, crosses a sprite from its upper left corner.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
// The texture coordinates of the sprite's upper left (xy) and lower right (zw) corners.
uniform vec4 corners;
// The place and the width of the band, in diagonals of the sprite.
uniform float offset;
uniform float width;
uniform vec3 color;
uniform float factor;

float band(float fromMiddle, float halfWidth) {
    return 1.0 - smoothstep(halfWidth * 0.4, halfWidth, abs(fromMiddle));
}

void main() {
    vec2 place = (v_texCoord - corners.xy) / (corners.zw - corners.xy);
    float behind = offset - width * 0.5 - (place.x + place.y) * 0.5;
    float light = band(behind, width * 0.5) + band(behind - width * 0.8, width * 0.15);
    vec4 colour = v_color * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(min(colour.rgb + color * factor * light * colour.a, 1.0), colour.a);
}
