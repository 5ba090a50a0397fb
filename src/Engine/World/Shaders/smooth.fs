#version 330

// Takes the stairs out of edges. Few pixels lie on one, and a processor that draws pays for each step on every pixel: so
// FIND copies the picture and leaves the edges far away in the depth, and only there the rest is drawn. A card has it all
// AT_ONCE, since it writes each pixel sooner than it looks for those to leave out.
uniform sampler2D picture;
uniform vec2 size;              // of what is drawn on, in pixels
uniform vec2 texel;             // a pixel's share of the picture

out vec4 finalColor;

float light(vec4 c) { return dot(c.rgb, vec3(0.3, 0.59, 0.11)) + 0.5*c.a; }
float light(vec2 at) { return light(texture(picture, at)); }
float light(ivec2 at, int x, int y) { return light(texelFetch(picture, clamp(at + ivec2(x, y), ivec2(0), textureSize(picture, 0) - 1), 0)); }

// How far the edge goes on, in pixels, and how much lighter or darker it is where it ends.
vec2 follow(vec2 at, vec2 way, float middle, float contrast)
{
    const float Steps[5] = float[](1.0, 1.5, 2.0, 4.0, 12.0);
    float far = 0.0, off = 0.0;
    for (int i = 0; i < 5 && abs(off) < contrast; i++)
    {
        far += Steps[i];
        off = light(at + way*far) - middle;
    }
    return vec2(far, off);
}

void main()
{
    vec2 at = gl_FragCoord.xy/size;
#ifdef COPY
    finalColor = texture(picture, at);
#else
    ivec2 pixel = ivec2(at/texel);
    vec4 own = texelFetch(picture, pixel, 0);
    float m = light(own), n = light(pixel, 0, 1), s = light(pixel, 0, -1), e = light(pixel, 1, 0), w = light(pixel, -1, 0);
    float most = max(m, max(max(n, s), max(e, w))), range = most - min(m, min(min(n, s), min(e, w)));
#ifdef FIND
    finalColor = own;
    gl_FragDepth = step(most*0.05, range);          // a pavement is hardly lighter than its road, and yet one sees stairs between them
#else
#ifdef AT_ONCE
    if (range <= most*0.05)
    {
        finalColor = own;
        return;
    }
#endif
    // Whether it lies or stands, on which side of this pixel it runs, and where it ends.
    float ne = light(pixel, 1, 1), nw = light(pixel, -1, 1), se = light(pixel, 1, -1), sw = light(pixel, -1, -1);
    float across = abs(ne + se - 2.0*e) + 2.0*abs(n + s - 2.0*m) + abs(nw + sw - 2.0*w);
    float along = abs(ne + nw - 2.0*n) + 2.0*abs(e + w - 2.0*m) + abs(se + sw - 2.0*s);
    bool lies = across >= along;
    float before = lies ? s : w, after = lies ? n : e;
    bool isAfter = abs(after - m) >= abs(before - m);
    float contrast = max(abs(after - m), abs(before - m)), middle = 0.5*(m + (isAfter ? after : before));
    vec2 side = (lies ? vec2(0.0, texel.y) : vec2(texel.x, 0.0))*(isAfter ? 1.0 : -1.0), way = lies ? vec2(texel.x, 0.0) : vec2(0.0, texel.y);
    vec2 right = follow(at + 0.5*side, way, middle, 0.25*contrast), left = follow(at + 0.5*side, -way, middle, 0.25*contrast);

    // The nearer its end, the more of the other side belongs in here.
    vec2 near = right.x < left.x ? right : left;
    float shift = (near.y < 0.0) != (m < middle) ? 0.5 - near.x/(right.x + left.x) : 0.0;

    // What is thinner than a pixel would flicker.
    float blur = clamp(abs((2.0*(n + s + e + w) + ne + nw + se + sw)/12.0 - m)/range, 0.0, 1.0);
    blur = blur*blur*(3.0 - 2.0*blur);
    finalColor = texture(picture, at + side*max(shift, 0.6*blur*blur));
#endif
#endif
}
