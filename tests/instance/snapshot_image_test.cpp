/*
 * Turns snapshots of running instances into byte images and back. An image must let another
 * process go on exactly where the first one stopped, and an image that is damaged or comes from
 * another model must be refused without touching the slot or the run. The length of an image is
 * part of the promise to the host, so it is checked against short buffers and after calls that
 * change the instance.
 */
#include "instance/hosted_model.h"
#include "instance/instance_services.h"
#include "instance/snapshot_image.h"
#include "instance/stopping_run.h"
#include "instance/tpl_image.h"
#include "models/models.h"
#include "platform/paths.h"
#include <filesystem>
#include <fstream>

// Asks for the size first and then fills a string of exactly that size, the order in which a host
// has to make the two calls.
static std::string imageOf(SimInstance* instance, const FmuStateSlot& snapshot) {
    size_t size = 0;
    EXPECT_EQ(SerializedFMUstateSize(instance, snapshot.get(), &size), 0);
    std::string image(size, '\0');
    EXPECT_EQ(SerializeFMUstate(instance, snapshot.get(), image.data(), size), 0);
    return image;
}
static std::string imageOf(StoppingRun& run, const FmuStateSlot& snapshot) {
    return imageOf(&run.instance, snapshot);
}

static std::string contents(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The test runs itself again. The second process starts its instance, and goes on from the image of the
// first.
TEST(SnapshotImages, goOnInAnotherProcess) {
    // The variable decides the role: without it the process is the first one, which writes the
    // image and starts the second; with it the process reads the image at the given path.
    const char* const given = std::getenv("SNAPSHOT_IMAGE");
    const std::string path = given ? given : std::filesystem::current_path() / "image";
    HostedModel host(echoModel, 8);
    simApiSetMethod(host.instance,
                    {.hmax = 0.01});    // the past is known by straight lines between the steps
    ASSERT_EQ(simApiInitialize(host.instance), 1) << host.errors;
    FmuStateSlot snapshot;
    if (given) {
        const std::string image = contents(path);
        ASSERT_EQ(DeSerializeFMUstate(host.instance, image.data(), image.size(), &snapshot), 0);
        ASSERT_EQ(setFMUState(host.instance, snapshot.get()), 0);
    } else {
        host.stepTo(0.6);
        ASSERT_EQ(getFMUState(host.instance, snapshot), 0);
        // The temporary stream is closed at the end of the statement, so the whole image is on
        // disk before the second process is started.
        std::ofstream(path, std::ios::binary) << imageOf(host.instance, snapshot);
        // The filter keeps the second process to this one test. Its output goes to a file that is
        // shown only when it fails.
        const std::string command = "SNAPSHOT_IMAGE='" + path + "' '" + executablePath() +
                                    "' --gtest_filter=SnapshotImages.goOnInAnotherProcess > output";
        ASSERT_EQ(std::system(command.c_str()), 0) << contents("output");
    }
    // Both processes pass here at time 0.6, the first by stepping and the second by setFMUState,
    // and do the same from here on.
    EXPECT_NEAR(host.get("x"), 0.445, 1e-5);
    host.stepTo(0.9);
    EXPECT_NEAR(host.get("x"), 0.2755, 1e-5);
    ASSERT_EQ(getFMUState(host.instance, snapshot), 0);
    const std::string end = imageOf(host.instance, snapshot);
    // std::system returned only after the second process had ended, so its end image exists when
    // the first process compares it with its own, byte for byte.
    if (given)
        std::ofstream(path + ".end", std::ios::binary) << end;
    else
        EXPECT_TRUE(contents(path + ".end") == end);
}

// The image is from time 0.2, while slot and before hold the state at 0.5. An image that got into
// the slot in spite of a refusal would therefore show as a difference between the two.
struct RefusedImages : testing::Test {
    StoppingRun run{ballModel, 4};
    std::string image;
    FmuStateSlot before, slot;

    void SetUp() override {
        ASSERT_TRUE(run.prepare());
        ASSERT_TRUE(run.reach(0.2));
        image = imageOf(run, run.state());
        ASSERT_TRUE(run.reach(0.5));
        before = run.state();
        slot = run.state();
    }
    bool refuses(const std::string& changed) {
        // Without room behind it, so that tools notice who reads on.
        const std::vector<char> exact(changed.begin(), changed.end());
        return DeSerializeFMUstate(&run.instance, exact.data(), exact.size(), &slot) == 1;
    }
};

TEST_F(RefusedImages, areCutOrChanged) {
    for (size_t i = 0; i < image.size(); i++) {
        std::string changed = image;
        // Flips one bit in each byte, moving up by one bit from byte to byte: byte 10 gets bit 2
        // flipped, since 10 % 8 = 2. The second check cuts the image to each length from 0 to one
        // byte less than the whole.
        changed[i] ^= char(1 << i % 8);
        ASSERT_TRUE(refuses(changed)) << "byte " << i;
        ASSERT_TRUE(refuses(image.substr(0, i))) << i << " bytes";
    }
    // The loop above flips only bit 3 of byte 3, so the values of its two lowest bits get a turn
    // here.
    for (const char flags : {1, 2, 3}) {
        std::string changed = image;
        changed[3] = flags;
        EXPECT_TRUE(refuses(changed));
    }
    EXPECT_TRUE(refuses(image + '\0'));
    EXPECT_TRUE(run.says("fmi2SerializeFMUstate: tpl_load failed\n"));
    // After all the refusals neither the slot nor the run has changed. Only then is the intact
    // image taken, which proves that the changes were the reason for the refusals.
    EXPECT_TRUE(sameBits(slot, before));
    EXPECT_TRUE(sameBits(run.state(), before));
    EXPECT_FALSE(refuses(image));
}

TEST_F(RefusedImages, areOfAnotherModel) {
    // The image made from this is well formed and differs only in the model it names, so the
    // comparison of models has to refuse it.
    before->model++;    // of the same sizes
    EXPECT_TRUE(refuses(imageOf(run, before)));
    EXPECT_TRUE(run.says("the image belongs to another model or another version of the program\n"))
        << run.messages;

    // A valid tpl image too, but of the format "i" instead of that of a snapshot.
    TplImage number;
    ASSERT_EQ(tpl_jot(TPL_MEMORY, &number, "i", &before->state.integers[0]), 0);
    EXPECT_TRUE(refuses({number.bytes.get(), number.size}));
    EXPECT_TRUE(run.says("format signature mismatch\n")) << run.messages;

    StoppingRun other(stiffModel, 4);
    FmuStateSlot none;
    EXPECT_EQ(DeSerializeFMUstate(&other.instance, image.data(), image.size(), &none), 1);
    EXPECT_TRUE(other.says("not a valid tpl file\nthe image belongs to another model")) << other.messages;
    // The refused call may have put a snapshot into the empty slot, but then one without state.
    EXPECT_TRUE(!none || none->state.size() == 0);
}

TEST(SnapshotImages, haveTheSizeOfTheirSnapshot) {
    StoppingRun run(ballModel, 4);
    // Taken before prepare(), when there is less to store than after the run has reached 0.2.
    const std::string atFirst = imageOf(run, run.state());
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.2));
    const FmuStateSlot later = run.state();
    std::string image = imageOf(run, later);
    EXPECT_GT(image.size(), atFirst.size());

    run.takeMessages();
    // With one byte too little the call fails and names the size that it needs. The second search
    // begins at the first message, so the order of the two is checked as well.
    EXPECT_EQ(SerializeFMUstate(&run.instance, later.get(), image.data(), image.size() - 1), 1);
    const size_t first =
        run.messages.find("tpl_dump: buffer too small, need " + std::to_string(image.size()) + " bytes\n");
    ASSERT_NE(first, std::string::npos) << run.messages;
    EXPECT_NE(run.messages.find("SerializeFMUstate: tpl_dump failed\n", first), std::string::npos);
}

// Hosts may ask once how much room an image takes.
TEST(SnapshotImages, keepTheirSizeWhateverTheHostDoes) {
    for (const ModelDescription* model : {&inputsModel, &pendulumModel()}) {
        HostedModel host(*model);
        SimInstance* const instance = host.instance;
        // Takes a new snapshot at each call, so that a change in the instance would show in the
        // length.
        const auto size = [&] {
            FmuStateSlot snapshot;
            EXPECT_EQ(getFMUState(instance, snapshot), 0);
            return imageOf(instance, snapshot).size();
        };
        host.stepTo(0.1);
        const size_t before = size();
        const ValueReference y = valueReference(Category::output, 0), u = valueReference(Category::input, 0);
        const int order = 1;
        double value = 0.5;
        // Each call from here on reads or changes something else in the instance: output
        // derivatives, input derivatives, the Jacobian, a parameter, a string and finally the
        // time. The size found at 0.1 must hold after each of them, or a buffer allocated once
        // would become too small.
        GetRealOtuputDerivatives(instance, {&y, 1}, &order, &value);
        EXPECT_EQ(size(), before);
        SetRealInputDerivatives(instance, {&u, 1}, &order, &value);
        EXPECT_EQ(size(), before);
        EXPECT_EQ(instJacobianUpdate(instance), 0);
        EXPECT_EQ(size(), before);
        sigSetValue(instance->signals, Category::parameter, 0, 2);
        EXPECT_EQ(size(), before);
        instSetString(instance, Category::stringParameter, 0, "aluminium");
        EXPECT_EQ(size(), before);
        host.stepTo(0.5);
        EXPECT_EQ(size(), before);
    }
}

TEST(SnapshotImages, needAllArguments) {
    StoppingRun run(ballModel, 4);
    SimInstance* const instance = &run.instance;
    const FmuStateSlot snapshot = run.state();
    FmuStateSlot slot;
    size_t size;
    char byte;
    // The six calls run in their order while the table is being built. The loop below only looks
    // at results and messages that are already there.
    const struct {
        int result;
        const char* message;
    } cases[] = {
        {SerializedFMUstateSize(instance, nullptr, &size),
         "SerializedFMUstateSize: called with fmuState == NULL\n"},
        {SerializedFMUstateSize(instance, snapshot.get(), nullptr),
         "SerializedFMUstateSize: called with size == NULL\n"},
        {SerializeFMUstate(instance, nullptr, &byte, 1), "SerializeFMUstate: called with fmuState == NULL\n"},
        {SerializeFMUstate(instance, snapshot.get(), nullptr, 1),
         "SerializeFMUstate: called with serializedState == NULL\n"},
        {DeSerializeFMUstate(instance, nullptr, 1, &slot),
         "fmi2SerializeFMUstate: called with serializedState == NULL\n"},
        {DeSerializeFMUstate(instance, &byte, 1, nullptr),
         "fmi2SerializeFMUstate: called with FMUstate == NULL\n"}};
    for (const auto& c : cases) {
        EXPECT_EQ(c.result, 1);
        EXPECT_TRUE(run.says(c.message)) << c.message;
    }
}
