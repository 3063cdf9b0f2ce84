/*
 * Joins pieces of shader source into fragment programs and gives each sprite a state of its own
 * that holds the uniforms. During init a sprite gets its program from makeProgram, attaches the
 * state, lets onInitShaderEnded set the starting values and then passes the texture's size to
 * onPictureSize. Later setters change uniforms, not the program. Programs are shared by name, so
 * two different sources must not go by one name.
 */
#include "framework/nodes/QzSpriteShader.h"

namespace {

constexpr char Inputs[] = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
)";

// Hue, saturation and lightness, each from 0 to 1.
constexpr char Hsl[] = R"(
vec3 toHsl(vec3 c)
{
    float low = min(c.r, min(c.g, c.b));
    float high = max(c.r, max(c.g, c.b));
    float delta = high - low;
    float light = (high + low) / 2.0;
    if (delta == 0.0) return vec3(0.0, 0.0, light);
    float saturation = delta / (light < 0.5 ? high + low : 2.0 - high - low);
    vec3 part = ((high - c) / 6.0 + delta / 2.0) / delta;
    float hue = c.r == high ? part.b - part.g : c.g == high ? 1.0 / 3.0 + part.r - part.b : 2.0 / 3.0 + part.g - part.r;
    return vec3(hue < 0.0 ? hue + 1.0 : hue > 1.0 ? hue - 1.0 : hue, saturation, light);
}

float channel(float f1, float f2, float h)
{
    if (h < 0.0) h += 1.0;
    if (h > 1.0) h -= 1.0;
    if (6.0 * h < 1.0) return f1 + (f2 - f1) * 6.0 * h;
    if (2.0 * h < 1.0) return f2;
    if (3.0 * h < 2.0) return f1 + (f2 - f1) * (2.0 / 3.0 - h) * 6.0;
    return f1;
}

vec3 toRgb(vec3 hsl)
{
    if (hsl.y == 0.0) return vec3(hsl.z);
    float f2 = hsl.z < 0.5 ? hsl.z * (1.0 + hsl.y) : hsl.z + hsl.y - hsl.y * hsl.z;
    float f1 = 2.0 * hsl.z - f2;
    return vec3(channel(f1, f2, hsl.x + 1.0 / 3.0), channel(f1, f2, hsl.x), channel(f1, f2, hsl.x - 1.0 / 3.0));
}
)";

// Hue wraps round once, so shifts from -360 to 360 degrees stay in range: 0.9 and 72 degrees give
// 1.1, then 0.1. towardsEnd goes part of the way to 1 for a positive percentage and to 0 for a
// negative one: 0.4 becomes 0.7 at 50 and 0.2 at -50.
constexpr char ShiftHsl[] = R"(
uniform float u_deltaHue;
uniform float u_deltaSat;
uniform float u_deltaLight;

float towardsEnd(float value, float percent)
{
    return percent > 0.0 ? value + (1.0 - value) * percent / 100.0 : value * (1.0 + percent / 100.0);
}

vec3 shifted(vec3 color)
{
    vec3 hsl = toHsl(color);
    hsl.x += u_deltaHue / 360.0;
    if (hsl.x > 1.0) hsl.x -= 1.0;
    if (hsl.x < 0.0) hsl.x += 1.0;
    return clamp(toRgb(vec3(hsl.x, towardsEnd(hsl.y, u_deltaSat), towardsEnd(hsl.z, u_deltaLight))), 0.0, 1.0);
}
)";

constexpr char ShiftStraight[] = R"(
void main()
{
    vec4 t = texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(shifted(t.rgb), t.a);
}
)";

// For colours already multiplied by alpha: they are divided by it before the shift and multiplied
// again after. A pixel with alpha 0 is passed on as it is, since it can't be divided.
constexpr char ShiftPremultiplied[] = R"(
void main()
{
    vec4 t = texture2D(u_texture, v_texCoord);
    gl_FragColor = t.a == 0.0 ? t : vec4(shifted(t.rgb / t.a) * t.a, t.a);
}
)";

// Mixes the picture's colour t with the mask's colour m. The mixings below also know them as hue, saturation and
// lightness: a and b.
constexpr char MaskStart[] = R"(
uniform sampler2D u_mask;
float over(float b, float l) { return b < 0.5 ? 2.0 * b * l : 1.0 - 2.0 * (1.0 - b) * (1.0 - l); }
void main()
{
    vec4 t = texture2D(u_texture, v_texCoord), m = texture2D(u_mask, v_texCoord);
    vec3 a = toHsl(t.rgb), b = toHsl(m.rgb);
    bool both = t.a != 0.0 && m.a != 0.0;
    gl_FragColor = v_fragmentColor * ()";

// The expression goes between the open bracket that ends MaskStart and the closing one that
// maskProgram adds; the program is shared under the name.
struct Mixing {
    const char* name;
    const char* color;
};
// In the order of MaskBlend, whose value is the index: Overlay is 6 and takes the last entry. Its
// over() keeps the picture's value where the mask is 0.5: 0.75 gives 1 - 2 * 0.25 * 0.5 = 0.75.
constexpr Mixing mixings[] = {
    {"hue", "both ? vec4(toRgb(vec3(b.x, a.y, a.z)), t.a) : t"},
    {"saturation", "both ? vec4(toRgb(vec3(a.x, b.y, a.z)), t.a) : t"},
    {"luminosity", "both ? vec4(toRgb(vec3(a.x, a.y, b.z)), t.a) : t"},
    {"color", "both ? vec4(toRgb(vec3(b.x, b.y, a.z)), t.a) : t"},
    {"screen", "vec4(1.0 - (1.0 - t.rgb) * (1.0 - m.rgb), t.a)"},
    {"multiply", "t * m"},
    {"overlay", "vec4(over(t.r, m.r), over(t.g, m.g), over(t.b, m.b), t.a)"},
};

// Takes the hue from c_mask and multiplies the saturations and the lightnesses: 0.8 in the picture
// and 0.5 in c_mask give 0.4 at l_scale 1.
constexpr char Tint[] = R"(
uniform float s_scale;
uniform float l_scale;
uniform vec3 c_mask;
void main()
{
    vec4 t = texture2D(u_texture, v_texCoord);
    vec3 a = toHsl(t.rgb), b = toHsl(c_mask);
    gl_FragColor = v_fragmentColor * vec4(toRgb(vec3(b.x, b.y * a.y * s_scale, a.z * b.z * l_scale)), t.a);
}
)";

// Loops need a fixed end; the samples stop at the radius.
constexpr char Blur[] = R"(
uniform vec2 resolution;
uniform float blurRadius;
uniform float sampleStep;
void main()
{
    vec4 sum = vec4(0.0);
    float total = 0.0;
    for (int i = 1; i < 64; ++i) {
        float x = sampleStep * float(i) - blurRadius;
        if (x >= blurRadius) break;
        for (int j = 1; j < 64; ++j) {
            float y = sampleStep * float(j) - blurRadius;
            if (y >= blurRadius) break;
            float weight = (blurRadius - abs(x)) * (blurRadius - abs(y));
            sum += texture2D(u_texture, v_texCoord + vec2(x, y) * resolution) * weight;
            total += weight;
        }
    }
    gl_FragColor = sum / total * v_fragmentColor;
}
)";

// Weights fall off with the distance from the middle; their sum is 225.
constexpr char BlurQuick[] = R"(
uniform vec2 resolution;
void main()
{
    vec4 sum = vec4(0.0);
    for (int x = -2; x <= 2; ++x) {
        for (int y = -2; y <= 2; ++y) {
            vec2 offset = vec2(float(x), float(y)) * 1.666667;
            float weight = (5.0 - abs(offset.x)) * (5.0 - abs(offset.y));
            sum += texture2D(u_texture, v_texCoord + offset * resolution) * weight;
        }
    }
    gl_FragColor = sum / 225.0 * v_fragmentColor;
}
)";

// Rows of the screen count upwards, those of the picture downwards.
constexpr char Mosaic[] = R"(
uniform vec2 resolution;
uniform float mosaic;
void main()
{
    vec2 inCell = floor(mod(gl_FragCoord.xy, mosaic));
    vec2 corner = v_texCoord + vec2(-inCell.x, inCell.y) / resolution;
    vec4 sum = vec4(0.0);
    float count = 0.0;
    for (int x = 0; x < 64; ++x) {
        if (float(x) >= mosaic) break;
        for (int y = 0; y < 64; ++y) {
            if (float(y) >= mosaic) break;
            sum += texture2D(u_texture, corner + vec2(float(x), -float(y)) / resolution);
            count += 1.0;
        }
    }
    gl_FragColor = sum / count;
}
)";

// One pixel in texture coordinates: for 200 by 100 it is 0.005 by 0.01. Neither side may be 0.
Vec2 pixelOf(Size picture) { return {1 / picture.width, 1 / picture.height}; }

} // namespace

ShaderProgram* QzSpriteShader::addShader(const std::string& name, const std::string& fragmentSource)
{
    return ShaderProgram::cached(name, nullptr, fragmentSource.c_str());
}

bool QzSpriteShader::init(Texture* texture, const Rect& rect, bool rotated)
{
    if (!QzSpriteBlendEquation::init(texture, rect, rotated)) return false;
    // setUniform writes to the state, so that must be attached before onInitShaderEnded runs. A
    // sprite that already has a state keeps it.
    if (!shader()) {
        setShader(engine::create<ShaderState>(makeProgram()));
        onInitShaderEnded();
    }
    // Done at each init, since another texture may have another size.
    if (texture) onPictureSize(texture->size());
    return true;
}

ShaderState* QzSpriteShader::blurQuick(Size picture)
{
    auto* state = engine::create<ShaderState>(QzSpriteShaderBlurQuick::getShader());
    state->set("resolution", pixelOf(picture));
    return state;
}

// --- colours ---

QzSpriteShaderHSL* QzSpriteShaderHSL::createWithTexture(Texture* texture, bool premultiplied)
{
    auto sprite = Ref<QzSpriteShaderHSL>::adopt(new QzSpriteShaderHSL);
    // Must come before init, where makeProgram chooses the program by it.
    sprite->premultiplied_ = premultiplied;
    return texture && sprite->init(texture) ? sprite.handOver() : nullptr;
}

ShaderProgram* QzSpriteShaderHSL::makeProgram() const
{
    // Two names, because a second source under a known name would be ignored and both kinds would
    // draw alike.
    const std::string common = std::string(Inputs) + Hsl + ShiftHsl;
    return premultiplied_ ? addShader("ShaderPhotoShopHSLAlpha", common + ShiftPremultiplied)
                          : addShader("ShaderPhotoShopHSL", common + ShiftStraight);
}

void QzSpriteShaderHSL::onInitShaderEnded()
{
    setHueDelta(0);
    setSaturationDelta(0);
    setLightnessDelta(0);
}

ShaderProgram* maskProgram(MaskBlend blend)
{
    const Mixing& mixing = mixings[static_cast<int>(blend)];
    return QzSpriteShader::addShader(mixing.name, std::string(Inputs) + Hsl + MaskStart + mixing.color + ");\n}\n");
}

ShaderProgram* QzSpriteShaderColorHSL::makeProgram() const
{
    return addShader("colorhsl", std::string(Inputs) + Hsl + Tint);
}

// Black has lightness 0, so the product in Tint is 0 and the picture comes out black until
// setMaskColor is given another colour.
void QzSpriteShaderColorHSL::onInitShaderEnded()
{
    setSaturationScale(1);
    setLuminosityScale(1);
    setMaskColor({0, 0, 0});
}

void QzSpriteShaderColorHSL::setMaskColor(Color3 color)
{
    setUniform("c_mask", std::vector<float>{color.r / 255.f, color.g / 255.f, color.b / 255.f});
}

// --- blurs and mosaic ---

ShaderProgram* QzSpriteShaderBlur::getShader() { return addShader("blur", std::string(Inputs) + Blur); }

void QzSpriteShaderBlur::setBlurRadius(float radius)
{
    if (radius <= 0) return;
    radius_ = radius;
    bindBlur();
}

void QzSpriteShaderBlur::setBlurSampleNum(float count)
{
    if (count <= 1) return;
    samples_ = count;
    bindBlur();
}

// With radius 5 and 3 samples the step is 1.67, and the shader visits -3.33, -1.67, 0, 1.67 and
// 3.33 in each direction, 25 places in all. The edge is left out, as its weight would be 0. Its
// loops have 63 steps for 2 * samples - 1 places, so up to 32 samples fit.
void QzSpriteShaderBlur::bindBlur()
{
    setUniform("blurRadius", radius_);
    setUniform("sampleStep", radius_ / samples_);
}

void QzSpriteShaderBlur::onPictureSize(Size size) { setUniform("resolution", pixelOf(size)); }

// Gives the same blur as QzSpriteShaderBlur at radius 5 with 3 samples, but with the numbers fixed
// in the source.
ShaderProgram* QzSpriteShaderBlurQuick::getShader() { return addShader("blurQuick", std::string(Inputs) + BlurQuick); }

void QzSpriteShaderBlurQuick::onPictureSize(Size size) { setUniform("resolution", pixelOf(size)); }

ShaderProgram* QzSpriteShaderMosaic::getShader() { return addShader("mosaic", std::string(Inputs) + Mosaic); }

// At 12, the screen pixel at (30.5, 17.5) lies 6 columns and 5 rows into its square. The shader
// steps back to the square's corner and averages 144 samples from there. The pixels of a square
// share that corner, and so one colour, when a picture pixel covers one screen pixel.
void QzSpriteShaderMosaic::setMosaic(float size)
{
    if (size <= 0) return;
    size_ = size;
    setUniform("mosaic", size);
}
