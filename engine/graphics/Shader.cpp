/*
 * Builds shader programs and hands them their uniforms. A program keeps just its sources until
 * use() or location() first needs it with a graphics context, and then build() compiles and links
 * it once. Named programs live in a shared cache. For each batch with a shader of its own, the
 * renderer calls use() on the program and then apply() on the ShaderState, which looks up each
 * place through location().
 */
#include "engine/graphics/Shader.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

#include <GLES2/gl2.h>

namespace engine {
namespace {

// u_projection packs a scale in xy and an offset in zw, which is enough for a projection that
// doesn't turn.
constexpr const char* VertexSource = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform vec4 u_projection;
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
void main()
{
    gl_Position = vec4(a_position.xy * u_projection.xy + u_projection.zw, 0.0, 1.0);
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
}
)";

constexpr const char* FragmentSource = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main()
{
    gl_FragColor = v_fragmentColor * texture2D(u_texture, v_texCoord);
}
)";

// The weights add up to 1, so white stays white. Alpha is kept.
constexpr const char* GrayFragmentSource = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main()
{
    vec4 color = v_fragmentColor * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
}
)";

// The vertex colour counts too: a picture's alpha of 0.8 at a vertex alpha of 0.5 gives 0.4 and
// fails a threshold of 0.5. Discarded pixels leave no mark in the stencil.
constexpr const char* AlphaTestFragmentSource = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float u_threshold;
void main()
{
    vec4 color = v_fragmentColor * texture2D(u_texture, v_texCoord);
    if (color.a <= u_threshold) discard;
    gl_FragColor = color;
}
)";

// Fragment shaders in OpenGL ES have no default precision for floats, so init() puts this before
// each fragment source.
constexpr const char* Precision = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
)";

ObjectMap<std::string, ShaderProgram>& programs()
{
    static auto& all = *new ObjectMap<std::string, ShaderProgram>; // lives as long as the process
    return all;
}

// Errors aren't looked at here; they show when build() links.
unsigned compile(GLenum kind, const std::string& source)
{
    const unsigned shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    return shader;
}

} // namespace

// Copies the sources and always succeeds, since mistakes in them can't show before build().
bool ShaderProgram::init(const char* vertexSource, const char* fragmentSource)
{
    vertexSource_ = vertexSource ? vertexSource : VertexSource;
    fragmentSource_ = std::string(Precision) + (fragmentSource ? fragmentSource : FragmentSource);
    return true;
}

ShaderProgram::~ShaderProgram()
{
    // Without a context there is nothing to call OpenGL on.
    if (name_ && Renderer::get().hasContext()) glDeleteProgram(name_);
}

ShaderProgram* ShaderProgram::find(const std::string& name) { return valueOr(programs(), name); }

ShaderProgram* ShaderProgram::cached(const std::string& name, const char* vertexSource, const char* fragmentSource)
{
    // The name decides: if it is already taken, the sources passed here are ignored.
    if (ShaderProgram* program = find(name)) return program;
    return programs()[name] = create<ShaderProgram>(vertexSource, fragmentSource);
}

ShaderProgram* ShaderProgram::standard()
{
    // Kept in a static, as each batch without a shader asks for it. The cache never drops an
    // entry, so the pointer stays valid.
    static ShaderProgram* program = cached("standard", nullptr, nullptr);
    return program;
}

ShaderProgram* ShaderProgram::gray() { return cached("gray", nullptr, GrayFragmentSource); }

ShaderProgram* ShaderProgram::alphaTest() { return cached("alphaTest", nullptr, AlphaTestFragmentSource); }

void ShaderProgram::build()
{
    // Set first, because location() at the end would otherwise call build() again without end. It
    // also means that a failed program isn't tried again.
    built_ = true;
    const unsigned vertex = compile(GL_VERTEX_SHADER, vertexSource_);
    const unsigned fragment = compile(GL_FRAGMENT_SHADER, fragmentSource_);
    name_ = glCreateProgram();
    glAttachShader(name_, vertex);
    glAttachShader(name_, fragment);
    // Places take effect at linking, so they are bound before it. They must match the attributes
    // 0, 1 and 2 in Renderer::send().
    glBindAttribLocation(name_, 0, "a_position");
    glBindAttribLocation(name_, 1, "a_color");
    glBindAttribLocation(name_, 2, "a_texCoord");
    glLinkProgram(name_);
    int linked = 0;
    glGetProgramiv(name_, GL_LINK_STATUS, &linked);
    if (!linked) {
        char reason[512] = "";
        // The fragment shader's own log is preferred; if it is empty, the program's log tells
        // about the rest.
        glGetShaderInfoLog(fragment, sizeof reason, nullptr, reason);
        if (!*reason) glGetProgramInfoLog(name_, sizeof reason, nullptr, reason);
        Log::print(Log::Error, "Shader", "a program doesn't build: %s", reason);
        glDeleteProgram(name_);
        // A name of 0 makes use() return false, and the renderer then skips the batch.
        name_ = 0;
    }
    // Both stay alive while attached, so a linked program keeps them until it is deleted.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    projection_ = location("u_projection");
}

bool ShaderProgram::use(const Transform& projection)
{
    // Unlike location(), this doesn't check for a context; the caller must have one.
    if (!built_) build();
    if (!name_) return false;
    glUseProgram(name_);
    glUniform4f(projection_, projection.a, projection.d, projection.tx, projection.ty);
    return true;
}

int ShaderProgram::location(const std::string& uniform)
{
    if (!built_ && Renderer::get().hasContext()) build();
    if (!name_) return -1;
    // A missing uniform is remembered as -1, so OpenGL is asked once per name. Without a built
    // program nothing is remembered, and a later call can still find the place.
    const auto [place, isNew] = locations_.try_emplace(uniform, -1);
    if (isNew) place->second = glGetUniformLocation(name_, uniform.c_str());
    return place->second;
}

bool ShaderState::init(ShaderProgram* program)
{
    program_ = program;
    return program != nullptr;
}

// Values are read when a batch is sent, not when it is collected. A change between two quads of
// one batch therefore holds for both.
void ShaderState::set(const std::string& uniform, Uniform value) { uniforms_[uniform] = std::move(value); }

void ShaderState::apply() const
{
    int unit = 0;
    for (const auto& [name, uniform] : uniforms_) {
        const int place = program_->location(name);
        // The program has no such uniform, or the compiler dropped it as unused.
        if (place < 0) continue;
        if (const int* number = std::get_if<int>(&uniform))
            glUniform1i(place, *number);
        else if (const float* real = std::get_if<float>(&uniform))
            glUniform1f(place, *real);
        else if (const Vec2* point = std::get_if<Vec2>(&uniform))
            glUniform2f(place, point->x, point->y);
        else if (const auto* texture = std::get_if<Ref<Texture>>(&uniform)) {
            // Unit 0 holds the node's own picture.
            glActiveTexture(GL_TEXTURE0 + ++unit);
            // Textures take units 1, 2 and so on in the order of their uniforms' names. Unit 0
            // needs no uniform call, since samplers start out at 0.
            glBindTexture(GL_TEXTURE_2D, *texture ? (*texture)->name() : 0);
            glUniform1i(place, unit);
        } else {
            const auto& floats = std::get<std::vector<float>>(uniform);
            // The length picks the type: three floats go to a vec3, nine to an array of nine
            // floats.
            switch (floats.size()) {
            case 2:
                glUniform2fv(place, 1, floats.data());
                break;
            case 3:
                glUniform3fv(place, 1, floats.data());
                break;
            case 4:
                glUniform4fv(place, 1, floats.data());
                break;
            default:
                glUniform1fv(place, static_cast<GLsizei>(floats.size()), floats.data());
            }
        }
    }
}

} // namespace engine
