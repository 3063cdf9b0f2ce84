#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <map>
#include <string>
#include <variant>
#include <vector>

namespace engine {

class Texture;

// A program with position at 0, colour at 1 and texture coordinate at 2. Vertices arrive transformed; the standard
// vertex source hands on `v_fragmentColor` and `v_texCoord`, and the picture is `u_texture`. Fragment sources declare
// these themselves; the default precision is set for them.
class ShaderProgram : public Object {
public:
    ~ShaderProgram() override;
    // Null sources mean the standard ones. Without a graphics context the program exists but draws nothing. One that
    // doesn't compile draws nothing either and says so in the log.
    bool init(const char* vertexSource, const char* fragmentSource);

    // Cached by name; made at the first call.
    static ShaderProgram* cached(const std::string& name, const char* vertexSource, const char* fragmentSource);
    // Null when no program of that name has been made.
    static ShaderProgram* find(const std::string& name);
    static ShaderProgram* standard();
    static ShaderProgram* gray();
    // Leaves out pixels whose alpha is not above `u_threshold`.
    static ShaderProgram* alphaTest();

    // For the renderer; false when there is nothing to draw with.
    bool use(const Transform& projection);
    // -1 when the program has no such uniform.
    int location(const std::string& uniform);

private:
    void build();

    unsigned name_ = 0;
    int projection_ = -1;
    std::string vertexSource_, fragmentSource_;
    bool built_ = false;
    std::map<std::string, int> locations_;
};

// One node's program and the values of its uniforms, applied at each of its drawings.
class ShaderState : public Object {
public:
    // A vector holds 2 to 4 floats; longer ones are arrays of floats.
    using Uniform = std::variant<int, float, Vec2, std::vector<float>, Ref<Texture>>;

    bool init(ShaderProgram* program);
    ShaderProgram* program() const { return program_; }
    void set(const std::string& uniform, Uniform value);
    // For the renderer, while the program is in use.
    void apply() const;

    // Nothing in the game calls this.
    const std::map<std::string, Uniform>& uniforms() const { return uniforms_; }

private:
    Ref<ShaderProgram> program_;
    std::map<std::string, Uniform> uniforms_;
};

} // namespace engine
