/*
 * Captures what the print functions send through the callback of the global simulation instance
 * and compares it character by character: cut texts, appended numbers, vectors and wrapped lines.
 * The fixture joins the pieces in one string, which take() hands over and empties, so a check sees
 * only what was printed since the one before. The FixedText tests need no instance; they cover
 * abbreviated names and positions in texts, both counted from 1.
 */
#include "instance/sim_instance.h"
#include "messages/fixed_text.h"
#include "messages/unit_lines.h"
#include <gtest/gtest.h>
#include <sstream>

namespace {

// Collects messages as a host does, without their types.
struct Lines : testing::Test {
    Lines() {
        simInstanceReset();
        simInstance().log.messageCallback = [this](int type, const std::string& text) {
            types.push_back(type);
            written += text;
            return 0;
        };
    }
    // The callback captures this, so it must not stay installed when the fixture is gone.
    ~Lines() { simInstanceReset(); }

    std::string take() { return std::exchange(written, {}); }
    std::vector<int> types;
    std::string written;
};

TEST_F(Lines, TextsWithNumbers) {
    const std::string x(250, 'x');
    unitPutText(1, x);
    EXPECT_EQ(take(), x.substr(0, 198) + '\n');
    // The text is cut so that the number survives: 178 characters stay ahead of a real, 183 ahead
    // of an integer.
    unitPutTextReal(1, x, 1e-10);
    EXPECT_EQ(take(), x.substr(0, 178) + " 1E-10\n");
    unitPutTextInt(1, x, -7);
    EXPECT_EQ(take(), x.substr(0, 183) + " -7\n");
    // The two blanks at the end of the first text become one. The nine characters of "h = 0.5 s"
    // and 189 more fill a line of 198.
    unitPutTextRealText(1, "h =  ", 0.5, " s" + x);
    EXPECT_EQ(take(), "h = 0.5 s" + x.substr(0, 189) + '\n');
    unitPutText(2, " ");
    EXPECT_EQ(take(), " \n");
    // Five lines came in ten calls, two for each line with the same type; take() doesn't empty
    // this list.
    EXPECT_EQ(types, (std::vector{1, 1, 1, 1, 1, 1, 1, 1, 2, 2}));

    // The log of the model gets the line without its end, in one piece.
    types.clear();
    unitLogTextInt("steps", 3);
    EXPECT_EQ(take(), "steps 3");
    EXPECT_EQ(types, std::vector{0});
}

TEST_F(Lines, Vectors) {
    const double values[] = {1, 2, 3, 4, 5, 6, 7};
    const auto vector = [&](const std::string& text, int count, int indentation) {
        unitPutVectorIndented(1, text, values, count, indentation);
        return take();
    };
    EXPECT_EQ(vector("x", 7, 0), "x{ 1, 2, 3, 4, 5,\n  6, 7 }\n");
    EXPECT_EQ(vector("x", 3, 0), "x{ 1, 2, 3 }\n");
    EXPECT_EQ(vector("x", 5, 0), "x{ 1, 2, 3, 4, 5 }\n");
    EXPECT_EQ(vector("", 0, 0), "{ }\n");
    EXPECT_EQ(vector("x", 6, 4), "    x{ 1, 2, 3, 4, 5,\n      6 }\n");

    // Behind a long text some values are dropped, however far it is indented.
    const std::string x(250, 'x');
    EXPECT_EQ(vector(x, 7, 0), x.substr(0, 178) + "{ 1 }\n");
    // The indentation is limited to 100; with 78 characters of the text there are again 178 ahead
    // of the brace.
    EXPECT_EQ(vector(x, 7, 1000), std::string(100, ' ') + x.substr(0, 78) + "{ 1 }\n");
}

TEST_F(Lines, LongTextsAreWrapped) {
    std::string words;
    while (words.size() < 200) words += "gearset ";
    words.resize(200);
    const auto lines = [&](const std::string& text, int indentation) {
        termWriteLong(1, text, indentation);
        std::istringstream in(take());
        std::vector<std::string> lines;
        for (std::string line; std::getline(in, line);) lines.push_back(line);
        return lines;
    };

    std::vector<std::string> broken = lines(words, 5);
    ASSERT_EQ(broken.size(), 4u);
    EXPECT_EQ(broken[0], "");
    EXPECT_EQ(broken[1], words.substr(0, 79));
    // Indentation 5 means that following lines start in column 5, behind 4 blanks. The blank at
    // index 79 was dropped at the break. Another word would lengthen this line from 75 to 83
    // characters, beyond the 80 allowed.
    EXPECT_EQ(broken[2], "    " + words.substr(80, 71));
    EXPECT_EQ(broken[3], "    " + words.substr(152, 47));

    // Without a place to break lines are full; outside its range the indentation is ignored.
    const std::string x(200, 'x');
    broken = lines(x, 5);
    ASSERT_EQ(broken.size(), 4u);
    EXPECT_EQ(broken[1], x.substr(0, 80));
    EXPECT_EQ(broken[2], "    " + x.substr(0, 76));
    EXPECT_EQ(broken[3], "    " + x.substr(0, 44));
    // One empty line, one of 80 characters, and the other 120 characters each alone behind 79
    // blanks: 122 lines.
    EXPECT_EQ(lines(x, 80).size(), 122u);
    EXPECT_EQ(lines(x, 81), (std::vector<std::string>{"", x}));
}

TEST(FixedText, NamesMayBeAbbreviated) {
    const std::vector<std::string> methods{"RKFIX2", "RKFIX3  ", "DASSL", "DASSLRT"};
    struct Case {
        const char* name;
        NameMatch match;
        int index;
    };
    // The index is 0 without a unique match. "DASSL  " is exact although DASSLRT begins with it
    // too, and an empty name matches nothing.
    const Case cases[] = {
        {"RK", NameMatch::ambiguous, 0},        {"RKFIX2", NameMatch::exact, 1},
        {"RKFIX3", NameMatch::exact, 2},        {"DASSL  ", NameMatch::exact, 3},
        {"DASSLR", NameMatch::abbreviation, 4}, {"LSODAR", NameMatch::notFound, 0},
        {"RKFIX22", NameMatch::notFound, 0},    {"", NameMatch::notFound, 0},
    };
    for (const Case& c : cases) {
        int index = -1;
        EXPECT_EQ(textMatchName(c.name, methods, index), c.match) << c.name;
        EXPECT_EQ(index, c.index) << c.name;
    }

    const auto select = [&](std::string name, int selector) {
        int index = 0;
        EXPECT_EQ(termMatchName(name, selector, methods, index), 0);
        return name + '/' + std::to_string(index);
    };
    // Selector 0 keeps the abbreviation, 1 replaces it by the full name, and -1 takes the first
    // method whatever the name says.
    EXPECT_EQ(select("DASSLR", 0), "DASSLR/4");
    EXPECT_EQ(select("DASSLR", 1), "DASSLRT/4");
    EXPECT_EQ(select("DASSLR", -1), "RKFIX2/1");
    std::string unknown = "RK";
    int index = 0;
    EXPECT_EQ(termMatchName(unknown, 1, methods, index), 2);
    EXPECT_EQ(unknown, "RK");
}

TEST(FixedText, BlanksAtTheEndDoNotCount) {
    struct Case {
        const char* text;
        int first, last, length;
    };
    for (const Case& c : {Case{"  ab ", 3, 4, 4}, Case{"   ", 0, 0, 1}, Case{"", 0, 0, 1}}) {
        EXPECT_EQ(textFirstNonBlank(c.text), c.first);
        EXPECT_EQ(textLastNonBlank(c.text), c.last);
        EXPECT_EQ(textLength(c.text), c.length);
    }
}

}    // namespace
