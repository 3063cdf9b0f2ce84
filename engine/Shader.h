#pragma once

#include "engine/Geometry.h"
#include "engine/Object.h"

#include <map>
#include <string>
#include <variant>
#include <vector>

namespace engine {

class Texture;

// A program with position at 0, colour at 1 and texture coordinate at 2. Vertices arrive transformed; the standard
// vertex source hands on `v_fragmentColor` and `v_texCoord`, and the picture is `u_texture`.
class ShaderProgram : public Object {
public:
    ~ShaderProgram() override;
    // Null sources mean the standard ones. Without a graphics context the program exists but draws nothing.
    bool init(const char* vertexSource, const char* fragmentSource);

    // Cached by name; made at the first call.
    static ShaderProgram* cached(const std::string& name, const char* vertexSource, const char* fragmentSource);
    static ShaderProgram* standard();
    static ShaderProgram* gray();

    static const char* standardVertexSource();

    // For the renderer.
    void use(const Transform& projection);
    int location(const std::string& uniform);

private:
    unsigned name_ = 0;
    int projection_ = -1;
    std::string vertexSource_, fragmentSource_;
    bool built_ = false;
    std::map<std::string, int> locations_;
    void build();
};

// One node's program and the values of its uniforms, applied at each of its drawings.
class ShaderState : public Object {
public:
    using Uniform = std::variant<int, float, Vec2, std::vector<float>, Ref<Texture>>;

    bool init(ShaderProgram* program);
    ShaderProgram* program() const { return program_; }
    void set(const std::string& uniform, Uniform value);
    // A vector of 2 to 4 floats, an array of floats otherwise.
    const std::map<std::string, Uniform>& uniforms() const { return uniforms_; }

private:
    Ref<ShaderProgram> program_;
    std::map<std::string, Uniform> uniforms_;
};

} // namespace engine
