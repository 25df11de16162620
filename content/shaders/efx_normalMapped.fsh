// A normal-mapped particle, lit by a point light. `alphaTexture` is the normal map.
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
uniform vec2 u_contentSize;
uniform vec4 u_lightPosInLocalSpace;
// The diffuse and ambient colours of the material (M) and of the light (L).
uniform vec4 u_diffuseM;
uniform vec4 u_ambientM;
uniform vec4 u_diffuseL;
uniform vec4 u_ambientL;

void main() {
    vec4 colour = v_color * texture2D(u_texture, v_texCoord);
    vec3 facing = normalize(texture2D(alphaTexture, v_texCoord).rgb * 2.0 - 1.0);
    vec3 place = vec3(v_texCoord.x * u_contentSize.x, (1.0 - v_texCoord.y) * u_contentSize.y, 0.0);
    float lit = max(dot(facing, normalize(u_lightPosInLocalSpace.xyz - place)), 0.0);
    vec3 light = u_ambientM.rgb * u_ambientL.rgb + u_diffuseM.rgb * u_diffuseL.rgb * lit;
    gl_FragColor = vec4(colour.rgb * light * color_power, colour.a);
}
