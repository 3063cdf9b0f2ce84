/*
 * Feeds markup to two rich text widgets and compares what they lay out. shown() turns a widget's
 * children into one string, and most tests compare such strings; others look at sizes and
 * positions or count the pieces. The two widgets read different dialects: CusTomRichText has one,
 * NaiveRichText one for HTML and one for formats, and escaped text must come out alike in all
 * three. The last test goes through the helpers that pick text and style from the config tables.
 */
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/game/util/levels/Dialogue.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "config/tables/Texts.h"
#include "engine/text/Label.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

constexpr Color4 Ink{0, 0, 0};
const char* const Face = "any name";

// What a widget shows, line by line from the top: each run as its words, then size and colour where they differ from 20
// and black.
std::string shown(const Node* widget)
{
    std::ostringstream text;
    std::optional<float> line;
    for (const Ref<Node>& piece : widget->children()) {
        // A change of y begins a new row, so the pieces have to come in row order. A row without
        // pieces leaves no trace here: "word<br><br>word" reads as two rows.
        if (line && piece->y() != *line) text << "/";
        line = piece->y();
        const auto* label = dynamic_cast<const Label*>(piece.get());
        if (!label) {
            text << "[picture]";
            continue;
        }
        text << "[" << label->text();
        if (label->systemFontSize() != 20) text << " " << label->systemFontSize();
        const Color4 color = label->textColor();
        // Written without leading zeros, so 00ff00 appears as "#ff00". The switch back to decimal
        // keeps later sizes readable.
        if (color != Ink) text << " #" << std::hex << (color.r << 16 | color.g << 8 | color.b) << std::dec;
        if (label->outline()) text << " outlined";
        if (label->shadow()) text << " shadowed";
        text << "]";
    }
    return text.str();
}

class RichText : public testing::Test {
protected:
    static CusTomRichText* custom(const std::string& markup, float width = 1000,
                                  RichTextAlign align = RichTextAlign::Left)
    {
        CusTomRichText* text = CusTomRichText::create(width, 0, align);
        text->setString(markup, Face, 20, Ink);
        return text;
    }
    static NaiveRichText* naive(const std::string& markup, bool html, float width = 1000)
    {
        NaiveRichText* text = NaiveRichText::create();
        text->maxWidth = width;
        (text->*(html ? &NaiveRichText::setHTMLString : &NaiveRichText::setFormatString))(markup, Face, 20, Ink);
        return text;
    }
    // Lets the tests state widths in words, independent of the font that is found.
    static float widthOf(const std::string& words) { return create<Label>(words, Face, 20.f)->contentSize().width; }

    Player player;
};

} // namespace

TEST_F(RichText, ReadsItsTags)
{
    // Inner fonts inherit what they don't set. Sizes end at 200, unreadable values are passed
    // over, unknown tags stay as text, and a closing tag too many vanishes but still splits the
    // run. Pictures that can't be found leave nothing behind.
    struct {
        const char* markup;
        const char* shown;
    } cases[] = {
        {"", ""},
        {"plain", "[plain]"},
        {"one<br>two<br/>", "[one]/[two]"},
        {R"(<font color="#ff0000">a<font size="30">b</font>c</font>d)", "[a #ff0000][b 30 #ff0000][c #ff0000][d]"},
        {R"(<font outline="#112233" shadow="#112233">x</font><font shadow="#000000">y</font>)",
         "[x outlined][y shadowed]"},
        {"a <b> c < d", "[a <b> c < d]"},
        {"a</font>b", "[a][b]"},
        {R"(<font size="999999">x)", "[x 200]"},
        {R"(<font color="red" size=>x)", "[x]"},
        {R"(<image src="nothing.png"><image>x)", "[x]"},
    };
    for (const auto& [markup, expected] : cases) EXPECT_EQ(shown(custom(markup)), expected) << markup;
}

TEST_F(RichText, ReadsHtmlAndFormats)
{
    // In the HTML dialect "<br>" only splits the run while "<br/>" ends the row, and an empty row
    // holds a blank. In the format dialect a colour that is never closed stays as text, and so
    // does "<b>", but "<abc>" is swallowed.
    struct {
        bool html;
        const char* markup;
        const char* shown;
    } cases[] = {
        {true, R"(a<font size="30">b<font color="#00ff00">c</font></font>d)", "[a][b 30][c 30 #ff00][d]"},
        {true, "a<br>b<br/><br/>c", "[a][b]/[ ]/[c]"},
        {true, "a < b", "[a < b]"},
        {false, "a<size:30>b<color:00ff00>c</color></size>d", "[a][b 30][c 30 #ff00][d]"},
        {false, "a<br/>b<abc>c", "[a]/[b]"},
        {false, "a<color:00ff00>b", "[a<color:00ff00>b]"},
        {false, "a<b>c", "[a<b>c]"},
    };
    for (const auto& [html, markup, expected] : cases) EXPECT_EQ(shown(naive(markup, html)), expected) << markup;

    NaiveRichText* story = NaiveRichText::create();
    story->maxWidth = 1000;
    story->setDialogueList(
        {{.character = "Ada", .text = "Hi"}, {.character = "Aside", .text = "Rain."}, {.character = "CG"}}, Face, 20,
        Ink);
    // The name is a run of its own that ends in a blank, hence the two blanks before its colour.
    // "Aside" speaks without a name, and an entry without text adds no row.
    EXPECT_EQ(shown(story), "[Ada:  #cf11ff][Hi]/[Rain.]");
    story->setDialogueList({{.character = "Ada", .text = "<size:30>"}}, Face, 20, Ink);
    // A text that is nothing but an opening tag leaves the earlier story standing.
    EXPECT_EQ(shown(story), "[Ada:  #cf11ff][Hi]/[Rain.]");
}

TEST_F(RichText, NeverObeysPlayers)
{
    for (const std::string wrote : {"<image src=\"icons/gold.png\">", "<font size=\"200\">", "</font><br>",
                                    "<size:90>x</size>", "&lt;br&gt; &amp;", "a > b : c <3"}) {
        const std::string safe = markup::escape(wrote);
        // The words must come back letter by letter at the size of the font around them. The "!"
        // at the usual size proves that nothing in them closed that font or kept it open. Entities
        // such as "&lt;" must stay visible too, so escaping covers the "&" as well.
        EXPECT_EQ(shown(custom(R"(<font size="30">)" + safe + "</font>!")), "[" + wrote + " 30][!]");
        EXPECT_EQ(shown(naive(R"(<font size="30">)" + safe + "</font>!", true)), "[" + wrote + " 30][!]");
        EXPECT_EQ(shown(naive("<size:30>" + safe + "</size>!", false)), "[" + wrote + " 30][!]");
    }
}

TEST_F(RichText, BreaksBetweenWords)
{
    const float width = widthOf("some longer");
    for (const auto& read :
         {std::function([&](const std::string& text) -> Node* { return custom(text, width); }),
          std::function([&](const std::string& text) -> Node* { return naive(text, true, width); })}) {
        // The blank at which the row breaks disappears.
        EXPECT_EQ(shown(read("some longer words")), "[some longer]/[words]");
        // A tag inside a word is no place to break: "some" and "where" stay together, and the row
        // ends before "else".
        EXPECT_EQ(shown(read("some<font>where else</font>")), "[some][where]/[else]");
        // A word goes to the next line as a whole; one that fits nowhere is split, and nothing gets lost.
        EXPECT_EQ(shown(read("some <font>nonsense</font>")), "[some ]/[nonsense]");
        const Node* split = read("incomprehensibilities");
        EXPECT_EQ(split->children().size(), 2u);
        for (const Ref<Node>& piece : split->children()) EXPECT_LE(piece->contentSize().width, width);
        // There are no blanks here, so the rows must break between the characters.
        EXPECT_GT(read("天地玄黄宇宙洪荒日月盈昃辰宿列张")->children().size(), 2u);
    }
    // However narrow, it ends.
    EXPECT_EQ(naive("abc", true, 0)->children().size(), 3u);
    // Bytes that aren't valid UTF-8 must come to an end too: three of them give two pieces.
    EXPECT_EQ(custom("\xff\xfe\x80", 1)->children().size(), 2u);
}

// A server's news can be as long as a reply.
TEST_F(RichText, MeasuresALongTextOnceOrSo)
{
    std::string text;
    for (int i = 0; i < 5000; ++i) text += "word ";
    std::size_t measured = 0;
    markup::Rows(600).addText(text, [&](const std::string& part) {
        measured += part.size();
        return create<Label>(part, Face, 20.f);
    });
    // The text has 25000 bytes, so at most 1250000 may be measured. Measuring all that remains for
    // each row would grow with the square of the length.
    EXPECT_LT(measured, 50 * text.size());
}

TEST_F(RichText, PlacesItsRows)
{
    const float word = widthOf("word"), height = custom("word")->contentSize().height;
    struct {
        RichTextAlign align;
        float x;
    } aligned[] = {
        {RichTextAlign::Left, 0}, {RichTextAlign::Center, (300 - word) / 2}, {RichTextAlign::Right, 300 - word}};
    for (const auto& [align, x] : aligned) {
        const CusTomRichText* text = custom("word<br><br>word", 300, align);
        // The empty row between two words counts with the full height of a text row, though it has
        // no child of its own.
        EXPECT_EQ(text->contentSize(), (Size{300, 3 * height}));
        EXPECT_FLOAT_EQ(text->children()[0]->x(), x);
        EXPECT_FLOAT_EQ(text->children()[0]->y(), 2 * height);
        EXPECT_FLOAT_EQ(text->children()[1]->y(), 0);
    }
    // Before any text has come, an empty row is as high as the font size, 20, so two of them make
    // 40.
    EXPECT_EQ(custom("<br><br>", 300)->contentSize(), (Size{300, 40}));
    EXPECT_EQ(custom("<br>word", 300)->contentSize(), (Size{300, 20 + height}));

    // Without a width the first text gives it.
    CusTomRichText* free = custom("word", 0);
    EXPECT_FLOAT_EQ(free->contentSize().width, word);
    // The width found for the first text stays, so the second has to wrap within it.
    free->setString("word word", Face, 20, Ink);
    EXPECT_EQ(shown(free), "[word]/[word]");

    const NaiveRichText* lines = naive("word<br/>word word", true, 300);
    EXPECT_EQ(lines->contentSize(), (Size{300, 2 * height}));
    // The content size keeps the width that was allowed; the actual size is that of the longest
    // row.
    EXPECT_FLOAT_EQ(lines->getActualSize().width, widthOf("word word"));
    // This widget places a piece by its middle, so the upper of two rows stands at one and a half
    // heights, where CusTomRichText counts from the lower edge.
    EXPECT_FLOAT_EQ(lines->children()[0]->y(), height * 1.5f);
}

TEST_F(RichText, TakesTheStyleOfItsPlaceholder)
{
    ConfigWorld world;
    world.set<UILabelTemplate>(
        {{.Key = "1080", .font = Face, .fontSize = 20, .fontColor = "000000"},
         {.Key = "7", .font = Face, .fontSize = 22.5f, .fontColor = "#ff0000", .outline = true}});
    world.set<TextTemplate>({{.Key = "500", .texten = "greeting", .label_id = 7}});

    auto* scene = create<QzLayer>();
    auto* placeholder = create<QzLayer>();
    placeholder->setContentSize({300, 50});
    placeholder->setPosition(40, 60);
    // The user string names a row of TextTemplate, which in turn names the label style: 500 leads
    // to "greeting" and to label 7.
    placeholder->setUserString("500");
    scene->addChild(placeholder, 5);

    NaiveRichText* text = RichTextHelper::createRichText(placeholder, "", false);
    EXPECT_EQ(shown(text), "[greeting 22.5 #ff0000]");
    EXPECT_EQ(text->maxWidth, 300);
    EXPECT_EQ(text->position(), placeholder->position());
    EXPECT_EQ(placeholder->userObject(), text);
    EXPECT_EQ(text->parent(), scene);
    // A label id given last overrides the one that the placeholder's text leads to.
    EXPECT_EQ(shown(RichTextHelper::createRichText(placeholder, "hi", false, scene, 1080)), "[hi]");
    // Given before the text, the id is only a fallback: the placeholder still leads to label 7, so
    // 1080 isn't used.
    EXPECT_EQ(shown(RichTextHelper::createRichText(placeholder, 1080, "hi", false)), "[hi 22.5 #ff0000]");

    placeholder->setUserString("no id");
    // Now the user string leads to no row, and the fallback decides.
    EXPECT_EQ(shown(RichTextHelper::createRichText(placeholder, 7, "hi", false)), "[hi 22.5 #ff0000]");
    // Without a text of its own and without a row to look up, the user string itself is shown.
    EXPECT_EQ(shown(RichTextHelper::createRichText(placeholder, "", false)), "[no id]");
    CusTomRichText* custom =
        CusTomRichTextHelper::createCustomRichText(placeholder, "hi", nullptr, 300, RichTextAlign::Center);
    EXPECT_EQ(shown(custom), "[hi]");
    CusTomRichTextHelper::reloadCustomRichTextWithConfig(custom, "ho", 7, 0, RichTextAlign::Left);
    EXPECT_EQ(shown(custom), "[ho 22.5 #ff0000]");
    // Width 0 on a reload keeps the width from creation, while the alignment does change from
    // centre to left.
    EXPECT_EQ(custom->contentSize().width, 300);
    EXPECT_EQ(custom->children()[0]->x(), 0);
}
