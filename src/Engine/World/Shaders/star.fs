#version 330

in vec2 off;
flat in float light;

out vec4 finalColor;

void main()
{
    finalColor = vec4(1.0, 1.0, 1.0, light*(1.0 - smoothstep(0.16, 1.0, dot(off, off))));
}
