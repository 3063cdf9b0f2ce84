/*
 * Checks how labels measure, wrap and draw text. Many tests compare the content size a label
 * reports with the ink it leaves in a picture. Labels made by text() have their anchor in the
 * corner, so both are counted from the same origin. Fonts of the system, font files and bitmap
 * fonts are covered, as are outline, shadow, colours and the fallback when a font can't be loaded.
 */
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/text/Label.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Labels : public testing::Test {
protected:
    static Label* text(const std::string& words, Size dimensions = {}, HAlign h = HAlign::Left, VAlign v = VAlign::Top)
    {
        Label* label = create<Label>(words, std::string("any name"), 20.f, dimensions, h, v);
        label->setAnchor(0, 0);
        return label;
    }
    // The box around everything that is drawn, in a picture of 200 x 100.
    static Rect ink(Node* node)
    {
        const auto target = Ref<RenderTarget>(create<RenderTarget>(200, 100));
        target->begin();
        target->drawNode(node);
        target->end();
        Image* image = target->readBack();
        std::optional<Rect> box;
        // Pixels with an alpha of 60 or less are left out, so that soft edges don't widen the box.
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 200; ++x)
                if (image->pixel(x, y)[3] > 60) {
                    // Rows of the picture run downwards, but nodes count upwards: row 0 becomes y
                    // 99 and row 99 becomes y 0.
                    const Rect dot(static_cast<float>(x), static_cast<float>(99 - y), 1, 1);
                    box = box ? box->united(dot) : dot;
                }
        // Without any ink the box is an empty Rect, which tests use to tell that nothing was
        // drawn.
        return box.value_or(Rect());
    }
    // This font has to be installed on the machine that runs the tests.
    static std::string font() { return "/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"; }

    Player player;
};

} // namespace

TEST_F(Labels, AreMeasuredAtOnce)
{
    Label* label = text("Hello");
    const Size one = label->contentSize();
    EXPECT_GT(one.width, 40);
    EXPECT_GE(one.height, 20);
    // The scale belongs to the node and leaves its own measure as it is.
    label->setScale(3);
    EXPECT_EQ(label->contentSize(), one);
    label->setText("Hello\nHello");
    EXPECT_FLOAT_EQ(label->contentSize().width, one.width);
    EXPECT_FLOAT_EQ(label->contentSize().height, 2 * one.height);
    // Twice the 20 that text() sets, so the width has to double exactly.
    label->setSystemFontSize(40);
    EXPECT_FLOAT_EQ(label->contentSize().width, 2 * one.width);
    label->setText("");
    EXPECT_EQ(label->contentSize(), Size());

    // Parts of a line add up to it, as rich text needs it.
    EXPECT_NEAR(text("rich ")->contentSize().width + text("text")->contentSize().width,
                text("rich text")->contentSize().width, 0.01);
}

TEST_F(Labels, OfGiantLettersShowNothing)
{
    Label* label = text("M");
    for (const float size : {300.f, 20'000.f}) {
        label->setSystemFontSize(size);
        // Letters of size 300 are still drawn, those of 20'000 not at all.
        EXPECT_EQ(ink(label) == Rect(), size > 1000) << size;
    }
    label->setTrueType({font(), 30});
    // An outline this wide is left out, while the letter itself is still drawn.
    label->enableOutline(Color4{0, 0, 0}, 20'000);
    EXPECT_LT(ink(label).width, 40) << "the letter alone";
}

TEST_F(Labels, WrapAtTheirWidth)
{
    const std::string words = "several words that do not fit";
    const Size natural = text(words)->contentSize();
    Label* label = text(words, {natural.width * 0.6f, 0});
    EXPECT_EQ(label->lineCount(), 2);
    // A label with a set width reports that width, not the width of its longest line.
    EXPECT_FLOAT_EQ(label->contentSize().width, natural.width * 0.6f);
    EXPECT_FLOAT_EQ(label->contentSize().height, natural.height * 2);
    label->setDimensions({});
    EXPECT_EQ(label->contentSize(), natural);
    // A label as wide as its text must stay on one line; rounding must not push the last word
    // down.
    label->setDimensions({natural.width, 0});
    EXPECT_EQ(label->lineCount(), 1);
    // A set height counts as well, however little of it the text fills.
    label->setDimensions({natural.width, 300});
    EXPECT_EQ(label->contentSize(), (Size{natural.width, 300}));

    // A word without a gap breaks inside, Chinese between any two characters but not before a closing mark.
    EXPECT_EQ(text("wwwwwwwwww", {text("wwww")->contentSize().width + 1, 0})->lineCount(), 3);
    // At size 20 a character is 20 wide, so 41 holds two of them and four characters need two
    // lines.
    EXPECT_EQ(text("一二三四", {41, 0})->lineCount(), 2);
    EXPECT_EQ(text("一二，三", {41, 0})->lineCount(), 2);
}

TEST_F(Labels, AreDrawnWhereTheyMeasure)
{
    const Size size = text("HHH")->contentSize();
    const Rect free = ink(text("HHH"));
    // The ink is a little narrower than the measure, as letters have some space at their sides.
    EXPECT_NEAR(free.width, size.width, 5);
    EXPECT_GE(free.bottom(), 0);
    EXPECT_LE(free.top(), size.height);

    // Upwards is positive: text at the top of a label 100 high lies above 75, and text at the
    // bottom lies below 25.
    const Rect right = ink(text("HHH", {200, 100}, HAlign::Right, VAlign::Top));
    EXPECT_NEAR(right.right(), 200, 4);
    EXPECT_GT(right.bottom(), 75);
    const Rect middle = ink(text("HHH", {200, 100}, HAlign::Center, VAlign::Center));
    EXPECT_NEAR(middle.center().x, 100, 1);
    EXPECT_NEAR(middle.center().y, 50, 5);
    EXPECT_LT(ink(text("HHH", {200, 100}, HAlign::Left, VAlign::Bottom)).top(), 25);
}

// Prices and names come from phones in all languages.
TEST_F(Labels, ShowNoBoxesForWhatCannotBeSeen)
{
    // A narrow no-break space has to look like a plain one. Direction marks, the variation
    // selector and the joiner take no room and leave no ink.
    const std::pair<const char*, const char*> texts[] = {
        {"1\u202f990 Ft", "1 990 Ft"}, {"\u200e14.99\u200f", "14.99"}, {"\u2764\ufe0f\u200dHi", "\u2764Hi"}};
    for (const auto& [written, seen] : texts) {
        EXPECT_FLOAT_EQ(text(written)->contentSize().width, text(seen)->contentSize().width) << seen;
        EXPECT_EQ(ink(text(written)), ink(text(seen))) << seen;
    }
    EXPECT_EQ(ink(text("\u202f\u200f\ufe0f")), Rect());
}

TEST_F(Labels, HaveColoursAndEffectsOfTheirOwn)
{
    Label* label = text("H", {200, 100}, HAlign::Center, VAlign::Center);
    label->setSystemFontSize(80);
    const Rect plain = ink(label);
    label->enableOutline({0, 0, 255}, 4);
    // An outline of 4 adds 4 on the left and 4 on the right.
    EXPECT_NEAR(ink(label).width, plain.width + 8, 2);
    label->enableShadow({0, 0, 0, 255}, {10, 0});
    // The shadow is outlined too and lies 10 further right, so the box grows by 8 + 10.
    EXPECT_NEAR(ink(label).width, plain.width + 18, 2);
    label->disableOutline();
    label->disableShadow();
    EXPECT_EQ(ink(label), plain);

    label->setTextColor({255, 0, 0, 128});
    label->setOpacity(128);
    // Four pixels from the left edge and at half height lies the left stem of the H. Both alphas
    // multiply there: 128 * 128 / 255 is about 64.
    const Color4 inside = Canvas(200, 100).draw(label).at(static_cast<int>(plain.x) + 4, 50);
    EXPECT_NEAR(inside.a, 64, 2);
    EXPECT_EQ(inside.g, 0);
    // Text colour and node colour are kept apart: neither the opacity nor the node's white changes
    // what was set.
    EXPECT_EQ(label->textColor(), (Color4{255, 0, 0, 128}));
    EXPECT_EQ(label->color(), White);
}

TEST_F(Labels, ChangeTheirFontAndStayUsable)
{
    Label* label = text("Hello");
    EXPECT_TRUE(label->trueType().file.empty());
    const Size before = label->contentSize();
    Log::clearRecent();
    // A font that can't be loaded gives false and one line in the log, and the label goes on with
    // the font it had.
    EXPECT_FALSE(label->setTrueType({"fonts/missing.ttf", 30}));
    EXPECT_EQ(Log::recent().size(), 1u);
    EXPECT_EQ(label->contentSize(), before);
    EXPECT_TRUE(label->trueType().file.empty());

    label->setTextColor({1, 2, 3});
    EXPECT_TRUE(label->setTrueType({font(), 20}));
    EXPECT_NE(label->contentSize(), before);
    // The settings are a copy. Changing the size does nothing until they are handed back.
    Label::TrueType settings = label->trueType();
    settings.size = 40;
    const float width = label->contentSize().width;
    EXPECT_TRUE(label->setTrueType(settings));
    EXPECT_FLOAT_EQ(label->contentSize().width, 2 * width);
    EXPECT_EQ(label->textColor(), (Color4{1, 2, 3}));
    // Letters that the font lacks come from the built-in face.
    label->setText("你");
    // The character comes from another face but takes the label's size, so it is 40 wide.
    EXPECT_FLOAT_EQ(label->contentSize().width, 40);

    EXPECT_EQ(create<Label>("x", Label::TrueType{"fonts/missing.ttf", 20}), nullptr);
    // This file exists but holds no font, and it has to fail like a missing one.
    Files::get().writeText("no font", Files::get().writablePath() + "broken.ttf");
    EXPECT_EQ(create<Label>("x", Label::TrueType{Files::get().writablePath() + "broken.ttf", 20}), nullptr);
}

TEST_F(Labels, AreMadeOfPicturesToo)
{
    const std::string folder = Files::get().writablePath();
    // Two red columns for the digit 1 and a green one for the digit 2, both two pixels high.
    ASSERT_TRUE(Canvas::image("rrg\nrrg")->save(folder + "digits.png"));
    Files::get().writeText("info face=\"Digits\" size=2\n"
                           "common lineHeight=3 base=2 scaleW=3 scaleH=2 pages=1\n"
                           "page id=0 file=\"digits.png\"\n"
                           "chars count=2\n"
                           "char id=49 x=0 y=0 width=2 height=2 xoffset=0 yoffset=0 xadvance=3 page=0\n"
                           "char id=50 x=2 y=0 width=1 height=2 xoffset=0 yoffset=0 xadvance=1 page=0\n",
                           folder + "digits.fnt");
    // The new label already counts one reference, which adopt takes over without adding another.
    const auto label = Ref<Label>::adopt(new Label);
    ASSERT_TRUE(label->initWithBitmapFont("212", folder + "digits.fnt"));
    label->setAnchor(0, 0);
    // The advances of "212" are 1 + 3 + 1, and the line height is 3. The digit 1 is only 2 wide,
    // which leaves a gap after it, and the lowest row stays empty.
    EXPECT_EQ(label->contentSize(), (Size{5, 3}));
    EXPECT_EQ(Canvas(5, 3).draw(label).rows(), "grr.g\ngrr.g\n.....");
    EXPECT_FALSE(label->initWithBitmapFont("1", folder + "missing.fnt"));
}

TEST_F(Labels, CountCharacters)
{
    EXPECT_EQ(utf8Length("grüße 你好 👗"), 10);
    // Bytes that form no valid character count as one each, also the start of a sequence that is
    // cut off.
    EXPECT_EQ(utf8Length("\xff\xe4"), 2);
}
