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
flat out vec2 blend;            // how much more of it comes with the height, and how much there would be at 0
flat out float haze;            // where that ends
flat out vec3 fog;
flat out vec3 toSun;
flat out vec3 glow;

void main()
{
    way = vertexPosition;
    top = skyTop;
    bottom = skyBottom;
    blend = vec2(1.0, -skyRange.x)/(skyRange.y - skyRange.x);
    haze = skyRange.x + 0.12;
    fog = fogColor;
    toSun = sunDirection;
    glow = sunGlow;
    gl_Position = mvp*vec4(vertexPosition, 1.0);
}
