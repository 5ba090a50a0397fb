#version 330

// A ball around the eye, with all that the sky needs to know: see world.vs for why it comes this way.
in vec3 vertexPosition;

uniform mat4 mvp;
uniform vec3 skyTop;
uniform vec3 skyBottom;
uniform vec2 skyRange;          // heights where the blend begins and ends, -1 straight down .. 1 straight up
uniform vec3 fogColor;
uniform vec3 sunDirection;
uniform vec3 sunGlow;

out vec3 way;
flat out vec3 top;
flat out vec3 bottom;
flat out vec2 range;
flat out vec3 fog;
flat out vec3 toSun;
flat out vec3 glow;
#ifdef STARS
uniform float lamps;            // bring them out
flat out float starlight;
#endif

void main()
{
    way = vertexPosition;
    top = skyTop;
    bottom = skyBottom;
    range = skyRange;
    fog = fogColor;
    toSun = sunDirection;
    glow = sunGlow;
#ifdef STARS
    starlight = smoothstep(0.6, 1.0, lamps);
#endif
    gl_Position = mvp*vec4(vertexPosition, 1.0);
}
