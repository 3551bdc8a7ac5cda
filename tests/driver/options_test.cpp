/*
 * Checks how the words of a command line become an Options record and which complaint is left when
 * a word is wrong. Each case goes through read, which puts a program path in front and hands the
 * words to readOptions.
 */
#include "driver/options.h"
#include <gtest/gtest.h>

static Options read(std::vector<const char*> words) {
    words.insert(words.begin(), "/some/where/qarvion");
    return readOptions(int(words.size()), const_cast<char**>(words.data()));
}

TEST(Options, LettersShareAWordUntilOneTakesTheNext) {
    // In "-nfv" the f takes final.txt and the v after it is dropped, just as the o in "-do", so
    // verify and oldFormat stay false. After in.txt even "-v" is a file.
    const Options options = read({"-tb", "-", "-nfv", "final.txt", "-do", "defaults.txt", "in.txt", "-v"});
    EXPECT_EQ(options.action, Action::trim);
    EXPECT_TRUE(options.binary && options.defaultKinds);
    EXPECT_FALSE(options.verify || options.oldFormat);
    EXPECT_EQ(options.finalStatesFile, "final.txt");
    EXPECT_EQ(options.defaultsFile, "defaults.txt");
    EXPECT_EQ(options.files, (std::vector<std::string>{"in.txt", "-v"}));
    EXPECT_FALSE(options.complaint);
}

TEST(Options, TheFirstMistakeIsReportedAndTheRestStillCounts) {
    const Options options = read({"-xy", "-h", "-c", "ls", "-w"});
    EXPECT_EQ(options.complaint, "qarvion: illegal option \"x\".\n");
    EXPECT_EQ(options.action, Action::usage);
    EXPECT_EQ(options.command, "ls");
}

TEST(Options, AWordThatIsMissing) {
    for (const char* option : {"-c", "-d", "-u", "-w"})
        EXPECT_EQ(read({option}).complaint,
                  std::string("qarvion: argument for option ") + option + " is missing.\n");
    for (const char* option : {"-N", "-1", "-2", "-3", "-f"})
        EXPECT_EQ(read({option}).complaint, "") << option;
}
