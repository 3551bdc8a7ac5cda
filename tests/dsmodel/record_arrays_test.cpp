/*
 * Slices an array of records by a pointer to one of their fields, and turns enumeration values
 * into padded names or refuses them. The array types hold pointers to their sizes and data, so
 * changing a local size variable changes an array already built from it, even a const one. The
 * failure cases rely on that.
 */
#include "dsmodel/enumerations.h"
#include "dsmodel/record_arrays.h"
#include "matrixop/model_errors.h"

namespace {

struct Gear {
    double ratio;
    int teeth;
    const char* name;
    RealArray losses;
};

TEST(RecordArrays, SlicesOfFields) {
    double losses[3][2] = {{1, 2}, {3, 4}, {5, 6}};
    int two = 2, one = 1, three = 3;
    Gear gears[] = {{2.5, 25, "first", {1, &two, losses[0]}},
                    {1.5, 15, "second", {1, &two, losses[1]}},
                    {1, 10, "third", {1, &two, losses[2]}}};
    const ArrayOf<Gear> a{1, &three, gears};
    EXPECT_EQ(modelRecordSlice(a, &Gear::ratio).data[1], 1.5);
    EXPECT_EQ(modelRecordSlice(a, &Gear::teeth).data[2], 10);
    EXPECT_STREQ(modelRecordSlice(a, &Gear::name).data[0], "first");

    // A field that is itself an array adds its dimension after that of the records: three gears
    // with two losses give a 3 by 2 matrix, stored gear after gear.
    const RealArray all = modelRecordSlice(a, &Gear::losses);
    EXPECT_EQ(std::vector(all.dims, all.dims + all.ndims), (std::vector{3, 2}));
    EXPECT_EQ(std::vector(all.data, all.data + 6), (std::vector<double>{1, 2, 3, 4, 5, 6}));

    // The second gear now has one loss and the others two, so no matrix fits them.
    gears[1].losses.dims = &one;
    expectFailure("RealMatchingSizes(elemi,elem)", "Can only slice homogenous record arrays",
                  [&] { modelRecordSlice(a, &Gear::losses); });
    // Empties `a`, whose size is read through the pointer to `three`.
    three = 0;
    expectFailure("RealNrElements(a)>0", "Can only make record slices of non-empty arrays",
                  [&] { modelRecordSlice(a, &Gear::losses); });
    ResetMarks();
}

TEST(Enumerations, NamesAndLimits) {
    const char* colours[] = {"red", "green"};
    int count = 2;
    const StringArray names{1, &count, colours};
    // Values count from 1, so 2 is "green".
    EXPECT_STREQ(modelEnumerationString(2, 0, 0, names), "green");
    EXPECT_STREQ(modelEnumerationString(1, 0, 5, names), "  red");
    EXPECT_STREQ(modelEnumerationString(1, 1, 5, names), "red  ");
    for (int value : {0, 3})
        expectFailure("names.ndims==1 && x>=1 && x<=names.dims[0]", "",
                      [&] { modelEnumerationString(value, 0, 0, names); });

    EXPECT_EQ(modelEnumCheck(3, 3, "no such gear"), 3);
    for (int value : {0, 4})
        expectFailure("toConvert >= 1 && toConvert <= maxEnumValue", "no such gear",
                      [&] { modelEnumCheck(value, 3, "no such gear"); });
    ResetMarks();
}

}    // namespace
