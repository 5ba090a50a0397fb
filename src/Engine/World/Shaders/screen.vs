#version 330

// One triangle over all that is drawn on, halfway into the depth.
void main()
{
    gl_Position = vec4(4.0*vec2(gl_VertexID & 1, gl_VertexID >> 1) - 1.0, 0.0, 1.0);
}
