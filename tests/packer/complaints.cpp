/*
 * Feeds the packer small faulty sources and checks the complaints it returns. Single mistakes are
 * listed in a table and tried one by one, each in a workshop of its own; rules that span several
 * rows or files have tests of their own. Those tests compare the whole list of complaints, so they
 * also show which rows are accepted and in what order the complaints come.
 */
#include "Workshop.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The file is a path below the sources folder. The complaint need only be a part of the real
// message, which is why many rows leave out the file name.
struct Mistake {
    const char* file;
    const char* text;
    const char* complaint;
};

const Mistake mistakes[] = {
    {"tables/TextTemplate.tsv", "Key\ttexten\ttextfr\n1\ta\tb\n",
     "TextTemplate.tsv:1: TextTemplate has no column 'textfr'"},
    {"tables/TextTemplate.tsv", "texten\na\n", "TextTemplate.tsv:1: the column Key is missing"},
    {"tables/TextTemplate.tsv", "Key\ttexten\n7\ta\n\tb\n", "TextTemplate.tsv:3: the row has no Key"},
    {"tables/TextTemplate.tsv", "Key\ttexten\n7\ta\n# nothing\n7\tb\n",
     ":4: the key 7 is taken by sources/tables/TextTemplate.tsv:2"},
    {"tables/TextTemplate.tsv", "Key\ttexten\n7\ta\tb\n", ":2: the row has 3 cells, but there are only 2 columns"},
    {"tables/ItemTemplate.tsv", "Key\tstar\n10001\tmany\n", ":2: star: \"many\" is no int"},
    {"tables/SoundTemplate.tsv", "Key\tIsLoop\nBG:map\t1\n", ":2: IsLoop: \"1\" is no bool"},
    {"tables/TextTemplate.tsv", "Key\tlabel_id\n7\t99\n", ":2: UILabelTemplate has no row 99"},
    {"tables/LevelScoreTemplate.tsv", "Key\ttag1\n7\tGardn\n", ":2: NewFilterTemplate.TextId has no row Gardn"},
    {"tables/ActivityTemplate.tsv", "Key\tActivityType\tItemId17\n7\t1\t99\n", ":2: ItemTemplate has no row 99"},
    {"tables/ActivityTemplate.tsv", "Key\tActivityType\tItemId1\n7\t22\t99\n", ":2: RechargeReward has no row 99"},
    {"tables/ActivityTemplate.tsv", "Key\tActivityType\n12\t15\n", ":2: ActivityChapterTemplate has no row 1200"},
    {"tables/ActivityTemplate.tsv", "Key\tOpenType\tStartTime\n7\t1\t2030023011\n", ":2: '2030023011' is no time"},
    {"tables/CompetitionTemplate.tsv", "Key\tdate\n7\t20300230\n", ":2: '20300230' is no time"},
    {"tables/PackageTemplate.tsv", "Key\tStartTime\n7\t2030131011\n", ":2: '2030131011' is no time"},
    {"tables/ActivityTemplate.tsv", "Key\tOpenType\tStartTime\n7\t2\t101\n", ":2: LevelScoreTemplate has no row 101"},
    {"tables/ActivityTemplate.tsv", "Key\tActivityType\tDisplayType\n7\t99\t1\n", ":2: the event list has no page"},
    {"tables/ActivityTemplate.tsv", "Key\tActivityType\tPara\n7\t5\tRomantik\n",
     ":2: no piece of clothing has the tag"},
    {"tables/Texts.tsv", "Key\n1\n", "Texts.tsv: the game has no table Texts"},
    {"tables/ChapterTemplate.tsv", "Key\tscenepath\n1\tgame/map1.json\n", ":2: there is no layout game/map1.json"},
    {"tables/DyeingTemplate.tsv", "Key\tgroupId\n320001..320007\t4\n", ":2: the group 4 has more than 6 colours"},
    {"tables/UpdateTemplate.tsv", "Key\tupid\n1\t2\n2\t3\n3\t2\n", ":3: the upgrades of 2 go in a circle"},

    {"layouts/a.layout", "layer a 9x9\n    spite b 1,1\n", "a.layout:2: there is no node kind 'spite'"},
    {"layouts/a.layout", "layer a 9x9\n    label b 1,1 50x20 4711\n", "a.layout:2: TextTemplate has no row 4711"},
    {"layouts/a.layout", "layer a 9x9\n    nested b 1,1 game/other\n",
     "a.layout:2: there is no layout game/other.json"},
    {"layouts/a.layout", "layer a 9x9\n    layer b 1,1 hiden\n", "a.layout:2: a layer has no option 'hiden'"},
    {"layouts/a.layout", "layer a 9x9\n    sprite b 1,1 x/y alpha=half\n", "a.layout:2: 'half' is no value for alpha"},
    {"layouts/a.layout", "layer a 9x9\ntimeline 60\n    move b\n        0 1,1\n",
     "a.layout:3: the layout has no node 'b'"},

    {"pictures/a.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>\n<rect fill='var(--sky)'/></svg>",
     "a.svg:2: the drawing needs a value for sky"},
    {"pictures/a.svg", "<svg xmlns='http://www.w3.org/2000/svg'/>", "a.svg: the drawing needs width and height"},
    {"sounds/a.score", "tempo 90\nharp\n    c4 h4\n", "a.score:3: 'h4' is no note"},
    {"sounds/a.score", "tempo 90\nhurdy\n    c4\n", "a.score:2: there is no instrument 'hurdy'"},
    {"skeletons/a.skeleton", "bone root\nslot s arm -\n", "a.skeleton:2: there is no bone 'arm' above"},
    {"particles/a.particle", "picture a/b\nsparkle 3\n", "a.particle:2: particles have no such line"},
    {"server/start.json", "{\"start\": {\"10001\": 5}}", "start.json: ItemTemplate has no row 10001"},
};

} // namespace

TEST(Packer, SaysWhatIsWrongAndWhere)
{
    for (const Mistake& mistake : mistakes) {
        // Names the faulty text when a check fails, since all rows share the same lines of this
        // test.
        SCOPED_TRACE(mistake.text);
        Workshop workshop;
        // Looks for one matching complaint among possibly several, as one mistake may lead to
        // others.
        EXPECT_THAT(workshop.with(mistake.file, mistake.text).pack().complaints,
                    Contains(HasSubstr(mistake.complaint)));
        EXPECT_FALSE(workshop.has("version/project.manifest")) << "a faulty package was written";
    }
}

// A wanted kind may be met by a more special one: c is a button and passes as a sprite, d is a
// scroll and passes as a layer. But d is no sprite, and b, a sprite, is no button. The row for e
// gives no kind, so the node would only have to exist.
TEST(Packer, ComparesLayoutsWithTheNodesThatTheCodeLooksUp)
{
    Workshop workshop;
    workshop.with("layouts/a.layout", "layer a 9x9\n    sprite b 1,1 x/y\n    button c 1,1 x/y\n    scroll d 1,1 5x5\n")
        .with("wanted/nodes.tsv", "layout\tkind\tnodes\na\tsprite\tb c d\na\tlayer\td\na\tbutton\tb\na\t\te\n");
    // The order follows the nodes and not the wanted rows: b comes first although its row is the
    // third.
    EXPECT_THAT(workshop.pack().complaints,
                ElementsAre("sources/layouts/a.layout: the node b is a sprite and should be a button",
                            "sources/layouts/a.layout: the node d is a scroll and should be a sprite",
                            "sources/layouts/a.layout: the node e is missing"));
}

// The two files fill the same table. Group 5 belongs to the first, so the second may not use it;
// its two rows with 5 give one complaint, and group 6 is free.
TEST(Packer, GivesADropGroupToOneFeatureOnly)
{
    Workshop workshop;
    workshop.with("tables/DropTemplate.tsv", "Key\tdropID\n1\t5\n")
        .with("tables/DropTemplate.store.tsv", "Key\tdropID\n3\t5\n4\t5\n5\t6\n");
    EXPECT_THAT(workshop.pack().complaints,
                ElementsAre(HasSubstr("the group 5 is taken by sources/tables/DropTemplate")));
}

TEST(Packer, WantsPassesWhosePurchaseIsRemembered)
{
    Workshop workshop;
    workshop.with("tables/PackageTemplate.tsv", "Key\tLimitType\n1\t0\n2\t1\n")
        .with("tables/ActivityTemplate.tsv", "Key\tActivityType\tPara\n7\t30\t1\n8\t30\t2\n9\t30\t3\n");
    EXPECT_THAT(workshop.pack().complaints,
                ElementsAre(HasSubstr(":2: the pass '1' is no package"), HasSubstr(":4: the pass '3' is no package")));
}

// The key "1 2" covers two pieces, and package 7 holds both. Piece 3 is in neither of its
// packages, and each gets its own complaint; 8 has no row at all and is reported in the same
// words.
TEST(Packer, SendsNobodyToAPackageWithoutThePiece)
{
    Workshop workshop;
    workshop.with("tables/ItemTemplate.tsv", "Key\n1..3\n")
        .with("tables/PackageTemplate.tsv", "Key\tItemId1\tItemId2\n7\t1\t2\n")
        .with("tables/ItemAccessTemplate.tsv", "Key\tiapGiftPkg\n1 2\t7\n3\t7;8\n");
    EXPECT_THAT(workshop.pack().complaints, ElementsAre(HasSubstr(":3: the package 7 doesn't hold 3"),
                                                        HasSubstr(":3: the package 8 doesn't hold 3")));
}

// A mistake in one file doesn't stop the packer from reading the others. The list is compared in
// order: the sound comes first, then the two rows of the table from top to bottom.
TEST(Packer, ShowsAllMistakesAtOnce)
{
    Workshop workshop;
    workshop.with("tables/TextTemplate.tsv", "Key\tlabel_id\n1\t5\n2\t6\n").with("sounds/a.score", "harp\n    q\n");
    EXPECT_THAT(workshop.pack().complaints,
                ElementsAre(HasSubstr("'q' is no note"), HasSubstr("no row 5"), HasSubstr("no row 6")));
}
