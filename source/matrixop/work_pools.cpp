/*
 * Hands out room for reals, integers, array sizes and string pointers from fixed static arrays by
 * moving a pointer upwards; single blocks are not freed. One set of arrays serves temporaries, the
 * other holds data that stays. A caller opens a nested region with SaveMark, fills it through the
 * Alloc functions and gives the room back by passing the saved mark to RestoreMark, while a
 * CommitMark in between keeps what was taken. Both sets go through take, which checks the
 * remaining room before it moves a pointer.
 */
#include "matrixop/work_pools.h"
#include "dsmodel/model_error.h"
#include "matrixop/strings.h"

// Static memory that starts as zero takes no room until it is used.
static double reals[7'000'000], realsNon[70'000];
static int integers[5'000'000], integersNon[500'000];
static int sizes[50'000], sizesNon[500'000];
static const char *strings[10'000], *stringsNon[10'000];

static constexpr PoolPlace bottom{reals, integers, sizes, strings};
// The start half is the floor that ReleaseTemporaries falls back to, and the place half is the
// next free element of each of the four pools.
static PoolMark currentMark{bottom, bottom};
static PoolPlace currentMarkNon{realsNon, integersNon, sizesNon, stringsNon};

// Raises the floor to the current place, so that ReleaseTemporaries in the nested region can't
// drop the outer region's blocks. With start 0 and place 100 it returns {0, 100} and leaves {100,
// 100}; the caller must keep the result for RestoreMark.
PoolMark SaveMark() {
    const PoolMark saved = currentMark;
    currentMark.start = currentMark.place;
    return saved;
}
// Makes the blocks taken so far survive both later releases. If saved is {0, 100} and place is now
// 150, the current mark becomes {150, 150} and saved {0, 150}, so RestoreMark(saved) keeps the 50
// elements as temporaries of the outer region. Pass null when no saved mark has to follow.
void CommitMark(PoolMark* saved) {
    currentMark.start = currentMark.place;
    if (saved) saved->place = currentMark.place;
}
// Pointers taken since the floor was set go stale here: the memory isn't cleared, and the next
// allocation hands it out again.
void ReleaseTemporaries() { currentMark.place = currentMark.start; }
void RestoreMark(const PoolMark& saved) { currentMark = saved; }
// Drops all temporaries at once, so marks saved earlier must not be restored afterwards. The
// permanent pools keep their contents.
void ResetMarks() {
    currentMark = {bottom, bottom};
    ReleaseTexts();
}

// The last element of a pool stays free.
template <class T>
static T* take(T*& top, const T* end, long long n, const char* condition, const char* message) {
    // Comparing n with the room left, before adding it, avoids forming a pointer past the array.
    // The test is strict: a pool of 10'000 yields at most 9'999 elements. A request for 0 passes
    // without moving top, so the next request gets the same address.
    modelAssert(n >= 0 && n < end - top, condition, message);
    T* const taken = top;
    top += n;
    return taken;
}

// Shared by the temporary and the permanent pool of reals; the condition string passed along with
// it tells the two apart.
static const char realsFull[] =
    "Out of memory for reals\n"
    "It could due to too large matrices, infinite recursion, or uninitialized variables.\n"
    "You can change the memory size by setting the variable Advanced.RealBufferSize.";
static const char integersFull[] =
    "Out of memory for integers\n"
    "It could due to too large matrices, infinite recursion, or uninitialized variables.\n"
    "You can increase the size of 'Integerbuffer' in qarela/source/matrixop.";
static const char sizesFull[] =
    "Out of memory for array dimensions\n"
    "It could due to too many matrices, infinite recursion, or uninitialized variables.\n"
    "You can increase the size of 'Sizebuffer' in qarela/source/matrixop.";
static const char stringsFull[] =
    "Out of memory for strings\n"
    "It could due to too large matrices, infinite recursion, or uninitialized variables.\n"
    "You can increase the size of 'Stringbuffer' in qarela/source/matrixop.";

double* RealbufferAlloc(long long n) {
    return take(currentMark.place.Realbuffer, std::end(reals), n,
                "currentMark.place.Realbuffer<EndRealbuffer", realsFull);
}
int* IntegerbufferAlloc(long long n) {
    return take(currentMark.place.Integerbuffer, std::end(integers), n,
                "currentMark.place.Integerbuffer<EndIntegerbuffer", integersFull);
}
int* SizebufferAlloc(long long n) {
    return take(currentMark.place.Sizebuffer, std::end(sizes), n,
                "currentMark.place.Sizebuffer<EndSizebuffer", sizesFull);
}
const char** StringbufferAlloc(long long n) {
    return take(currentMark.place.Stringbuffer, std::end(strings), n,
                "currentMark.place.Stringbuffer<EndStringbuffer", stringsFull);
}

// These blocks lie outside the marks, so neither RestoreMark nor ResetMarks gives their room back,
// and repeated calls use it up for good.
double* RealbufferNonAlloc(long long n) {
    return take(currentMarkNon.Realbuffer, std::end(realsNon), n,
                "currentMarkNon.place.Realbuffer<EndRealbufferNon", realsFull);
}
int* IntegerbufferNonAlloc(long long n) {
    return take(currentMarkNon.Integerbuffer, std::end(integersNon), n,
                "currentMarkNon.place.Integerbuffer<EndIntegerbufferNon", integersFull);
}
int* SizebufferNonAlloc(long long n) {
    return take(currentMarkNon.Sizebuffer, std::end(sizesNon), n,
                "currentMarkNon.place.Sizebuffer<EndSizebufferNon", sizesFull);
}
const char** StringbufferNonAlloc(long long n) {
    return take(currentMarkNon.Stringbuffer, std::end(stringsNon), n,
                "currentMarkNon.place.Stringbuffer<EndStringbufferNon", stringsFull);
}
