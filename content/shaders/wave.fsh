// Water: crossing swells bend a copy of the screen, and their crests catch the light.
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying lowp vec4 v_color;
varying vec2 v_place;
uniform sampler2D tex0;
uniform vec2 resolution;
uniform float time;

void main() {
    vec2 point = v_place * resolution;
    vec2 swell = sin(point.yx * 0.031 + time * vec2(2.1, 1.7) + sin(point * 0.017 - time));
    float crest = pow(max(swell.x * swell.y, 0.0), 3.0) * 0.16;
    vec3 seen = texture2D(tex0, v_place + swell * 4.0 / resolution).rgb;
    gl_FragColor = v_color * vec4(seen + crest, 1.0);
}
