/*
 * Checks what a model keeps outside its equations: its string variables, the external objects it
 * owns and the directory of its resources. All of this is reached through global functions, so
 * each test first brings the state it depends on into a known condition. Messages go through the
 * callback of the simulator instance into a vector that the tests compare as a whole.
 */
#include "dsmodel/instance.h"
#include "dsmodel/relations.h"
#include "dsmodel/scripted_model.h"
#include "instance/sim_instance.h"
#include "platform/paths.h"
#include <gtest/gtest.h>

namespace {

// The callback stays installed after a test, so the vector it writes to must outlive the tests.
std::vector<std::string> messages;
void collectMessages() {
    messages.clear();
    simInstance().log.messageCallback = [](int, const std::string& text) {
        messages.push_back(text);
        return 0;
    };
}

TEST(Texts, EndAfter499Characters) {
    collectMessages();
    modelSetString("steel", 1251);
    EXPECT_STREQ(modelGetString(1251), "steel");
    EXPECT_TRUE(messages.empty());

    const std::string longText(500, 'x'), cut(499, 'x');
    modelSetString(longText, 0);
    EXPECT_EQ(modelGetString(0), cut);
    EXPECT_EQ(messages, (std::vector<std::string>{"Truncated string variable to", cut}));

    collectMessages();
    modelSetString("none", 1252);
    modelSetString("none", -1);
    int three = 3;
    const char* texts[] = {"a", "b", "c"};
    // Three texts from 1250 on would end at 1252, one past the last place. The array is refused as
    // a whole, so 1250 stays empty too; from 1249 on it just fits.
    modelSetStringArray({1, &three, texts}, 1250);
    EXPECT_STREQ(modelGetString(1250), "");
    modelSetStringArray({1, &three, texts}, 1249);
    EXPECT_STREQ(modelGetString(1251), "c");
    EXPECT_STREQ(modelGetString(1252), "");
    EXPECT_EQ(messages, (std::vector<std::string>{"Internal error in String handling.",
                                                  "Internal error in String handling.",
                                                  "Internal error in String array handling."}));
}

TEST(ExternalObjects, EndWithTheModelInReverseOrder) {
    // Static, so that the function below can reach it without a capture.
    static std::vector<int> ended;
    static int numbers[] = {0, 1, 2};
    ended.clear();
    ScriptedModel model({});
    auto& slots = modelExternalObjects();
    slots.resize(6);
    const auto end = [](void* number) { ended.push_back(*static_cast<int*>(number)); };
    slots[0] = {&numbers[0], end};
    // Without a function to end it, the object is left alone, but the reset still empties its
    // slot.
    slots[1] = {&numbers[1], nullptr};    // somebody else's
    slots[5] = {&numbers[2], end};
    modelReset(model.model);
    EXPECT_EQ(ended, (std::vector<int>{2, 0}));
    EXPECT_EQ(slots[1].object, nullptr);
    // A second reset finds empty slots and ends nothing twice.
    modelReset(model.model);
    EXPECT_EQ(ended.size(), 2u);
}

TEST(Resources, LieBesideTheProgram) {
    const std::string program = executablePath();
    EXPECT_EQ(modelResourcesDirectory(), program.substr(0, program.rfind('/')) + "/QarvionResources/");
    const std::pair<const char*, const char*> folders[] = {
        {"/data", "/data/"}, {"/data/", "/data/"}, {"C:\\data\\", "C:\\data\\"}};
    for (const auto& [set, found] : folders) {
        modelSetResourcesDirectory(set);
        EXPECT_EQ(modelResourcesDirectory(), found);
    }
    // An empty text brings back the default, which also undoes the setting for later tests.
    modelSetResourcesDirectory("");
    EXPECT_EQ(modelResourcesDirectory(), program.substr(0, program.rfind('/')) + "/QarvionResources/");
}

}    // namespace
