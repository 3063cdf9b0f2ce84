#pragma once

#include "engine/graphics/Shader.h"
#include "framework/nodes/QzSpriteBlendEquation.h"

// Sprites that draw their picture with a program of their own. Make them from a texture:
//
//     auto* blurred = engine::create<QzSpriteShaderBlur>(texture);
//     blurred->setBlurRadius(8);
//
// Programs are made once for each name and shared.
class QzSpriteShader : public QzSpriteBlendEquation {
public:
    using Sprite::init;
    bool init(Texture* texture, const Rect& rect, bool rotated) override;

    // The source counts only for a new name.
    static ShaderProgram* addShader(const std::string& name, const std::string& fragmentSource);
    // Null when no program of that name has been made.
    static ShaderProgram* getShader(const std::string& name) { return ShaderProgram::find(name); }
    // The quick blur for any node that shows a picture of this size.
    static ShaderState* blurQuick(Size picture);

    // The second picture, for the kinds that mix two.
    // Nothing in the game calls this.
    void setMaskTexture(Texture* texture) { setUniform("u_mask", Ref<Texture>(texture)); }

protected:
    virtual ShaderProgram* makeProgram() const = 0;
    virtual void onInitShaderEnded() {}
    // The texture has this size now.
    virtual void onPictureSize(Size) {}
    void setUniform(const std::string& name, ShaderState::Uniform value) { shader()->set(name, std::move(value)); }
};

// Turns colours around the colour circle (degrees) and moves saturation and lightness (-100 to 100 percent).
class QzSpriteShaderHSL : public QzSpriteShader {
public:
    static QzSpriteShaderHSL* createWithTexture(Texture* texture, bool premultiplied);

    void setHueDelta(float degrees) { setUniform("u_deltaHue", degrees); }
    void setSaturationDelta(float percent) { setUniform("u_deltaSat", percent); }
    void setLightnessDelta(float percent) { setUniform("u_deltaLight", percent); }

protected:
    ShaderProgram* makeProgram() const override;
    void onInitShaderEnded() override;

private:
    bool premultiplied_ = false;
};

// Mixes the picture with the mask. The first four take hue, saturation, lightness or colour from the mask and the rest
// from the picture; where either is transparent, the picture stays as it is.
enum class MaskBlend { Hue, Saturation, Luminosity, Color, Screen, Multiply, Overlay };
ShaderProgram* maskProgram(MaskBlend blend);

template <MaskBlend Blend>
class QzSpriteShaderMask : public QzSpriteShader {
protected:
    ShaderProgram* makeProgram() const override { return maskProgram(Blend); }
};
using QzSpriteShaderHue = QzSpriteShaderMask<MaskBlend::Hue>;
using QzSpriteShaderSaturation = QzSpriteShaderMask<MaskBlend::Saturation>;
using QzSpriteShaderLuminosity = QzSpriteShaderMask<MaskBlend::Luminosity>;
using QzSpriteShaderColor = QzSpriteShaderMask<MaskBlend::Color>;
using QzSpriteShaderScreen = QzSpriteShaderMask<MaskBlend::Screen>;
using QzSpriteShaderMultiply = QzSpriteShaderMask<MaskBlend::Multiply>;
using QzSpriteShaderOverlay = QzSpriteShaderMask<MaskBlend::Overlay>;

// Tints the picture with one colour and keeps its light and shade.
class QzSpriteShaderColorHSL : public QzSpriteShader {
public:
    void setSaturationScale(float scale) { setUniform("s_scale", scale); }
    void setLuminosityScale(float scale) { setUniform("l_scale", scale); }
    void setMaskColor(Color3 color);

protected:
    ShaderProgram* makeProgram() const override;
    void onInitShaderEnded() override;
};

class QzSpriteShaderBlur : public QzSpriteShader {
public:
    static ShaderProgram* getShader();

    // Nothing in the game calls these.

    // Pixels; values up to 0 are ignored.
    void setBlurRadius(float radius);
    float getBlurRadius() const { return radius_; }
    // Samples from the middle to the edge; values up to 1 are ignored.
    void setBlurSampleNum(float count);
    float getBlurSampleNum() const { return samples_; }

protected:
    ShaderProgram* makeProgram() const override { return getShader(); }
    void onInitShaderEnded() override { bindBlur(); }
    void onPictureSize(Size size) override;

private:
    void bindBlur();
    float radius_ = 5, samples_ = 3;
};

// A blur of fixed strength with 25 samples.
class QzSpriteShaderBlurQuick : public QzSpriteShader {
public:
    static ShaderProgram* getShader();

protected:
    ShaderProgram* makeProgram() const override { return getShader(); }
    void onPictureSize(Size size) override;
};

// Squares that stand still on the screen while the sprite moves under them.
class QzSpriteShaderMosaic : public QzSpriteShader {
public:
    static ShaderProgram* getShader();
    // Pixels, at most 64; values up to 0 are ignored.
    void setMosaic(float size);

    // Nothing in the game calls this.
    float getMosaic() const { return size_; }

protected:
    ShaderProgram* makeProgram() const override { return getShader(); }
    void onInitShaderEnded() override { setMosaic(size_); }
    void onPictureSize(Size size) override { setUniform("resolution", Vec2{size.width, size.height}); }

private:
    float size_ = 12;
};
