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
    float swell = smoothstep(0.0, 1.0, 1.0 - pow(fromRing + 0.0001, max(shockParams.y, 0.01)));
    // Near the centre the push is limited, or the picture would turn inside out there.
    float push = min(shockParams.x * swell, distance * 0.5);
    vec4 colour = v_color * texture2D(u_texture, v_texCoord - way / distance * push / resolution);
    // The crest glows, and fades as the wave loses its force.
    float glow = pow(swell, 12.0) * 0.55 * smoothstep(8.0, 26.0, shockParams.x);
    gl_FragColor = vec4(mix(colour.rgb, vec3(1.0, 0.95, 0.8) * colour.a, glow), colour.a);
}
