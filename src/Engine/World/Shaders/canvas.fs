#version 330

// Lays the canvas over the window: its first row is the highest, and its colours begin with blue.
uniform sampler2D picture;

out vec4 finalColor;

void main()
{
    ivec2 at = ivec2(gl_FragCoord.xy);
    finalColor = texelFetch(picture, ivec2(at.x, textureSize(picture, 0).y - 1 - at.y), 0).bgra;
}
