/*
 * Starts gtest with a listener that changes into a new temporary folder before a test, then
 * returns home and deletes the folder afterwards.
 */
#include <filesystem>
#include <gtest/gtest.h>

// The program writes into the current folder, so every test gets an empty one.
class OwnFolder : public testing::EmptyTestEventListener {
    std::filesystem::path home = std::filesystem::current_path(), folder;

    void OnTestStart(const testing::TestInfo&) override {
        std::string name = (std::filesystem::temp_directory_path() / "qarvion.XXXXXX").string();
        // mkdtemp replaces the trailing X characters in place, so name must be writable.
        folder = mkdtemp(name.data());
        std::filesystem::current_path(folder);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        std::filesystem::current_path(home);
        std::filesystem::remove_all(folder);
    }
};

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // The listener list takes ownership and deletes the object.
    testing::UnitTest::GetInstance()->listeners().Append(new OwnFolder);
    return RUN_ALL_TESTS();
}
