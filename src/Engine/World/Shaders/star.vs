#version 330

// One corner of the square around a star.
in vec3 vertexPosition;
in vec2 vertexTexCoord;         // seen from its middle

uniform mat4 mvp;
uniform float starlight;

out vec2 off;
flat out float light;

void main()
{
    off = vertexTexCoord;
    light = smoothstep(0.0, 1.0, starlight)*smoothstep(0.05, 0.3, vertexPosition.y);        // few can be seen through the haze
    gl_Position = mvp*vec4(vertexPosition, 1.0);
}
