/*
 * Checks the calls by which a model announces its signals and parameters and then defines them one
 * by one. BLO3PSTART and BLO3SSTART fix the numbers, the definitions add records to the signal
 * store in their order, and BLO3SCHK and BLO3PCHK tell at the end whether everything announced has
 * come. After a failure the later definitions of that group are ignored, so its first message is
 * the one that counts. The fixture announces the same set for each test, and some tests announce
 * anew to begin again.
 */
#include "dsblock/definitions.h"
#include "dsblock/model_under_test.h"
#include <gtest/gtest.h>

namespace {

// Room for two states, one output, an array of six elements and two aliases; one parameter array.
struct Definitions : testing::Test {
    Definitions() : model(ballModel) {
        // Two parameters with five elements together, and one string. Below, p takes one element
        // and q, 2 by 2, the other four.
        BLO3PSTART(2, 5, 1);
        // The first list counts signals by kind, the second their elements. They differ only for
        // the array: one signal, six elements. The last number is that of the aliases.
        BLO3SSTART({2, 0, 1, 1, 0, 2, 2}, {2, 0, 1, 6, 0, 2, 2});
    }
    bool said(const std::string& text) const { return model.messages.find(text) != std::string::npos; }
    ModelUnderTest model;
};

}    // namespace

TEST_F(Definitions, EverythingAnnounced) {
    BLO3SX("x1", "");
    BLO3SX("x2", "");
    BLO3SY("y", "");
    // Applies to the signal defined just before, here y. The flag calls below work the same way,
    // for b and for p.
    blo3co(3);
    BLO3TZ("Z", "", {3, 2});
    BLO3SD("d1", "");
    BLO3SD("d2", "");
    // An alias of kind 1, the states, with an index that counts from one: the second state with
    // its sign reversed. The store counts from zero, hence index 1 in the check below.
    BLO3SA("b", "", 1, 2, -1);
    BLO3SFL(0x141);
    BLO3SAN("c", "", "Z(3,2)", 1);
    BLO3PD("p", "");
    BLO3PFL(0x11a);
    BLO3PD("q", "", {2, 2});
    BLO3PS("file", "a.txt");
    EXPECT_EQ(BLO3SCHK(), 0);
    EXPECT_EQ(BLO3PCHK(), 0);
    EXPECT_EQ(model.messages, "");

    const SignalStore& t = simInstance().signals;
    std::string names;
    for (const SignalRecord& r : t.records) names += std::string(r.name) + ' ';
    // Time comes first without being defined. Arrays are stored by columns, the first index
    // running fastest.
    EXPECT_EQ(names,
              "Time x1 x2 y Z(1,1) Z(2,1) Z(3,1) Z(1,2) Z(2,2) Z(3,2) d1 d2 b c p q(1,1) q(2,1) q(1,2) "
              "q(2,2) file ");
    const auto find = [](const char* name) {
        int group, index, sign = 0;
        sigFindByName(name, group, index, sign);
        return std::array{group, index, sign};
    };
    EXPECT_EQ(find("b"), (std::array<int, 3>{Group::X, 1, -1}));
    // Z(3,2) is the last of six elements by columns, so its index is 5.
    EXPECT_EQ(find("c"), (std::array<int, 3>{Group::Z, 5, 1}));
    // The blank within the brackets does not matter. The index runs over all parameters: p has 0
    // and q has 1 to 4.
    EXPECT_EQ(find("q(2, 2)"), (std::array<int, 3>{Group::P, 4, 1}));
    EXPECT_TRUE(t.records[3].constant);
    EXPECT_FALSE(t.records[2].constant);
    EXPECT_EQ(t.records[12].flags, 0x141);
    EXPECT_EQ(t.records[14].flags, 0x11a);
    EXPECT_EQ(t.records.back().flags, 0x21b);
}

TEST_F(Definitions, FirstFailureOfTheSignalsCounts) {
    struct {
        void (*define)();
        const char* message;
    } const cases[] = {
        {[] {
             BLO3TZ("Z", "", {1, 1, 1, 1, 1, 1, 1});
         },
         "Argument NDIM (= 7) of Z-signal Z is wrong"},
        {[] {
             BLO3TZ("Z", "", {3, 0});
         },
         "Argument DIM(2) = 0 of Z-signal Z is wrong"},
        {[] {
             // The product is 2 to the power of 32, which does not fit into an int and could pass
             // for 0 elements. It has to be refused like any other size that is too large.
             BLO3TZ("Z", "", {1 << 16, 1 << 16});
         },
         "signal \"Z\" is rejected since for this signal\ncategory already 0"},
        {[] { BLO3SU("u", ""); }, "Definition of U-signal u is rejected, since all\nrequired 0 signals"},
        {[] {
             BLO3SX("x1", "");
             EXPECT_EQ(BLO3SCHK(), 1);
         },
         "Not enough X-signals defined\n(number of defined signals : 1,\n number of required signals: 2)"},
        {[] {
             for (const char* name : {"x1", "x2"}) BLO3SX(name, "");
             BLO3SY("y", "");
             // The number of signals is right here, and only the elements fall short, five of six;
             // the two are checked separately.
             BLO3TZ("Z", "", {5});
             EXPECT_EQ(BLO3SCHK(), 1);
         },
         "Not enough Z-signal elements defined\n(number of defined signal elements : 5,\n number of "
         "required signal elements: 6)"},
    };
    for (const auto& c : cases) {
        // Announcing again clears the failure of the case before, which would otherwise silence
        // this one.
        BLO3SSTART({2, 0, 1, 1, 0, 2, 2}, {2, 0, 1, 6, 0, 2, 2});
        model.messages.clear();
        c.define();
        EXPECT_TRUE(said(c.message)) << c.message << model.messages;
    }

    // After it the rest is ignored, without another message.
    BLO3SSTART({2, 0, 1, 1, 0, 2, 2}, {2, 0, 1, 6, 0, 2, 2});
    // No signal of this kind was announced, so the first one is already too many.
    BLO3SU("u", "");
    model.messages.clear();
    BLO3SX("x1", "");
    // Kind 9 would bring a warning of its own if the failure did not silence it.
    BLO3SA("b", "", 9, 1, 1);
    blo3co(1);
    EXPECT_EQ(BLO3SCHK(), 1);
    // Only Time is there; x1 and b were not entered.
    EXPECT_EQ(simInstance().signals.records.size(), 1);
    EXPECT_EQ(model.messages, "");
}

TEST_F(Definitions, FirstFailureOfTheParametersCounts) {
    struct {
        void (*define)();
        const char* message;
    } const cases[] = {
        {[] {
             BLO3PD("p", "", {1, 1, 1, 1, 1, 1, 1});
         },
         "Argument NDIM (= 7) of DOUBLE parameter p"},
        {[] { BLO3PD("p", "", {0}); }, "Argument DIM(1) = 0 of DOUBLE parameter p"},
        {[] { BLO3PD("p", "", {6}); }, "its\n6 array elements is rejected, since more\nparameter elements "
                                       "defined as required\n(number of already defined parameter "
                                       "elements: 0,\n maximum number of parameter elements        : 5)"},
        {[] {
             // The third name finds both announced places taken.
             for (const char* name : {"p", "q", "r"}) BLO3PD(name, "");
         },
         "Definition of DOUBLE parameter r is rejected, since all\nrequired 2 parameters"},
        {[] { EXPECT_EQ(BLO3PCHK(), 1); }, "Not enough parameters defined\n(number of defined parameters"},
        {[] {
             // Both places are filled, but with two elements of the five.
             for (const char* name : {"p", "q"}) BLO3PD(name, "");
             EXPECT_EQ(BLO3PCHK(), 1);
         },
         "Not enough parameter elements defined\n(number of defined parameter elements : 2"},
    };
    for (const auto& c : cases) {
        BLO3PSTART(2, 5, 1);
        BLO3SSTART({}, {});
        model.messages.clear();
        c.define();
        EXPECT_TRUE(said(c.message)) << c.message << model.messages;
    }

    // String parameters do not depend on the others.
    BLO3PSTART(2, 5, 1);
    BLO3SSTART({}, {});
    // This fails because of its size 0, and q is then ignored. The string is entered all the same,
    // which makes two records together with Time.
    BLO3PD("p", "", {0});
    BLO3PD("q", "");
    BLO3PS("file", "a.txt");
    EXPECT_EQ(simInstance().signals.records.back().name, "file");
    EXPECT_EQ(simInstance().signals.records.size(), 2);
}

TEST_F(Definitions, Warnings) {
    BLO3SX("x1", "");
    // A state cannot be constant: the call warns and leaves the record as it was.
    blo3co(0.5);
    BLO3SA("b", "", 8, 1, 1);
    // The range follows from the two states announced, not from the one defined so far.
    BLO3SA("c", "", 1, 3, 1);
    EXPECT_TRUE(said("Type (= 8) of alias signal \"b\" not in range 1..7"));
    EXPECT_TRUE(said("Index (= 3) of alias signal \"c\" is not in\nrange 1..2"));
    EXPECT_TRUE(said("state or state derivative constant (\"x1=5.000000e-01\")"));
    EXPECT_FALSE(simInstance().signals.records[1].constant);

    // An alias without a target is entered all the same.
    int group = 0, index = 0, sign = 1;
    sigFindByName("c", group, index, sign);
    // The values set before the search differ from these, so the search must have written all
    // three.
    EXPECT_EQ((std::array{group, index, sign}), (std::array{-1, -1, 0}));

    BLO3SSTART({0, 0, 0, 0, 0, 0, 1}, {0, 0, 0, 0, 0, 0, 1});
    BLO3SAN("a", "", "nobody", 1);
    EXPECT_TRUE(said("Reference name \"nobody\" for alias \"a\" is unknown."));
    EXPECT_FALSE(said("9999"));
}
