/*
 * Holds two tables of printf-style message texts, each looked up by position, so the place of an
 * entry is its number. The first covers the definition of a block and its parameters and signals,
 * the second covers storage management. Code that prints an entry must pass arguments that fit its
 * conversions in count, order and type, since the compiler can't check a format picked at run
 * time. A const array at namespace scope is local to its file unless an earlier declaration makes
 * it extern, so the include matters to users elsewhere.
 */
#include "messages/numbered_messages.h"

// The index is the message number less 1000: 1016 is entry 16, and 1053 is the last, entry 53.
// Unused numbers keep a filler text so that later entries stay in place. Adjacent literals join
// into one text and only the comma ends an entry; a lost comma would merge two messages, shift the
// later ones down and leave a null pointer in the last slot. Arguments differ between neighbours:
// 1015 takes two integers, 1016 a double and then an integer, and 1005 a string and then four
// integers. The fillers take none, unlike entry 0, which takes the number.
const char* const dserruTexts[54] = {
    /*    0 */ "No error text available (wrong error number %d).\n",
    /* 1001 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Argument INFO(1) (= %d) has to be\n"
    "in the range 0 <= INFO(1) <= 3.\n",
    /* 1002 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Argument INFO(2) (= %d) has to be 0 or 1.\n",
    /* 1003 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Argument SIG(%d) = %d.\n"
    "Must be greater than or equal to zero.\n",
    /* 1004 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Argument DIM(%d) = %d.\n"
    "Must be greater than or equal to zero.\n",
    /* 1005 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Arguments DIM(1) (=%d), DIM(12) (=%d),\n"
    "DIM(13) (=%d) and DIM(14) (=%d) are not compatible\n"
    "to each other\n"
    "(if DIM(14) > 0, DIM(12)+DIM(13)+DIM(14) = DIM(1) required).\n",
    /* 1006 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Arguments DIM(1) (=%d), DIM(12) (=%d),\n"
    "DIM(13) (=%d) and DIM(15) (=%d) are not compatible\n"
    "to each other\n"
    "(if DIM(15) > 0, DIM(12)+DIM(13)+DIM(15) = DIM(1) required).\n",
    /* 1007 */
    "Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Arguments DIM(1) (=%d), DIM(12) (=%d)\n"
    "and DIM(13) (=%d) are not compatible to each other\n"
    "(if DIM(14)=0 and DIM(15)=0, DIM(12)+DIM(13) = DIM(1) required).\n",
    /* 1008 */
    " Error in DSblock %s, when calling subroutine blockB\n"
    "with iopt=2: Argument INFO(3) (= %d) has to be 0 or 1.\n",
    /* 1009 */
    "Vector SUBNAM too short to hold all subroutine names of a DSblock.\n"
    "(dim(SUBNAM) = %d; required dimensions = %d).\n",
    /* 1010 */
    "Error should never occur:\n"
    "Block identifier IDBLO (= %d) is not in the range\n"
    "1 <= IDBLO <= %d.\n",
    /* 1011 */ "DSblock %s is not defined.\n",
    /* 1012 */ "No error text available (wrong error number 12).\n",
    /* 1013 */ "No error text available (wrong error number 13).\n",
    /* 1014 */ "No error text available (wrong error number 14).\n",
    /* 1015 */
    "Warning in DSblock utility subroutine BLO3DD:\n"
    "Argument TYPE (=%d) out of range.\n"
    "1 <= TYPE <= %d required. Call of BLO3DD is ignored.\n",
    /* 1016 */
    "Warning in DSblock utility subroutine BLO3DD:\n"
    "Argument DVAL (=%e) must be greater than 0.0D0\n"
    "for TYPE = %d. Call of BLO3DD is ignored.\n",
    /* 1017 */
    "Warning in DSblock utility subroutine BLO3DE:\n"
    "BLO3DE has to be called in blockB subroutine, if IOPT=3.\n"
    "Call of BLO3DE is ignored.\n",
    /* 1018 */
    "Warning in DSblock utility subroutine BLO3DE:\n"
    "Length of x-scaling vector (=%d) is wrong.\n"
    "Has to be %d. Call of BLO3DE is ignored.\n",
    /* 1019 */
    "Warning in DSblock utility subroutine BLO3DE:\n"
    "Argument TYPE (=%d) must be 1.\n"
    "Call of BLO3DE is ignored.\n",
    /* 1020 */ "No error text available (wrong error number 20).\n",
    /* 1021 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "Argument TYPE (=%d) has to be in the range\n"
    "1 <= TYPE <= 6 (other argument IVAL=%d).\n"
    "Call of BLO3DI is ignored.\n",
    /* 1022 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "(TYPE = %d) Argument IVAL (=%d) > 0 required.\n"
    "Call of BLO3DI is ignored.\n",
    /* 1023 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "(TYPE = %d) Argument IVAL (=%d) >= 0 required.\n"
    "Call of BLO3DI is ignored.\n",
    /* 1024 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "(TYPE = %d) Argument IVAL (=%d) has to be 0 or 1.\n"
    "Call of BLO3DI is ignored.\n",
    /* 1025 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "(TYPE = %d) Argument IVAL (=%d) has to be 1, 2 or 3.\n"
    "Call of BLO3DI is ignored.\n",
    /* 1026 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "(TYPE = %d) Argument IVAL (=%d) has to be 2 or 3.\n"
    "Call of BLO3DI is ignored.\n",
    /* 1027 */
    "Warning in DSblock utility subroutine BLO3DI:\n"
    "(TYPE = %d) Argument IVAL (=%d) has to be >= 0.\n"
    "Call of BLO3DI is ignored.\n",
    /* 1028 */ "No error text available (wrong error number 28).\n",
    /* 1029 */ "No error text available (wrong error number 29).\n",
    /* 1030 */ "No error text available (wrong error number 30).\n",
    /* 1031 */
    "Warning in DSblock utility subroutine BLO3UX:\n"
    "Argument GU (=%d) has to be 0, 1 or 2. GU = 1 assumed.\n",
    /* 1032 */
    "Warning in DSblock utility subroutine BLO3UX:\n"
    "Argument GXD (=%d) has to be 0 or 1. GXD = 1 assumed.\n",
    /* 1033 */
    "Warning in DSblock utility subroutine BLO3UX:\n"
    "Argument KXD (=%d) has to be 0 or 1. KXD = 1 assumed.\n",
    /* 1034 */
    "Warning in DSblock utility subroutine BLO3SID:\n"
    "Argument TYPE (=%d) has to be in the range\n"
    "1 <= TYPE <= 5. DVAL = 0 and IERR = 1 are returned.\n",
    /* 1035 */
    "Warning in DSblock utility subroutine BLO3SII:\n"
    "Argument TYPE (=%d) has to be in the range\n"
    "1 <= TYPE <= 4. IVAL = 0 and IERR = 1 are returned.\n",
    /* 1036 */
    "Warning in DSblock utility subroutine BLO3MD:\n"
    "Subroutine called at wrong place\n"
    "(number of already defined parameters: %d\n"
    " maximum number of parameters        : %d\n"
    " Type of parameter (must be 3)       : %d )\n"
    "Call of BLO3MD is ignored.\n",
    /* 1037 */
    "Warning in DSblock utility subroutine BLO3MI:\n"
    "Subroutine called at wrong place\n"
    "(number of already defined parameters: %d\n"
    " maximum number of parameters        : %d\n"
    " Type of parameter (must be 1)       : %d )\n"
    "Call of BLO3MI is ignored.\n",
    /* 1038 */
    "Error in DSblock utility subroutine BLO3Rx:\n"
    "Argument NDIM (= %d) of %s parameter %s is wrong.\n"
    "Must be in the range 1 <= NDIM <= 6.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1039 */
    "Error in DSblock utility subroutine BLO3Rx:\n"
    "Argument DIM(%d) = %d of %s parameter %s is wrong.\n"
    "Must be greater than zero.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1040 */
    "Error in DSblock utility subroutine BLO3Px/BLO3Rx:\n"
    "Definition of %s parameter %s is rejected, since all\n"
    "required %d parameters are already defined.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1041 */
    "Error in DSblock utility subroutine BLO3Rx:\n"
    "Definition of %s parameter %s with its\n"
    "%d array elements is rejected, since more\n"
    "parameter elements defined as required\n"
    "(number of already defined parameter elements: %d,\n"
    " maximum number of parameter elements        : %d).\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1042 */
    "Error in DSblock, after subroutine blockB has been called\n"
    "with iopt=2: Not enough parameters defined\n"
    "(number of defined parameters          : %d,\n"
    " number of required parameters (SIG(6)): %d)\n",
    /* 1043 */
    "Error in DSblock, after subroutine blockB has been called\n"
    "with iopt=2: Not enough parameter elements defined\n"
    "(number of defined parameter elements : %d,\n"
    " number of required parameter elements: %d)\n",
    /* 1044 */ "No error text available (wrong error number 44).\n",
    /* 1045 */
    "Error in DSblock utility subroutine BLO3Tx:\n"
    "Argument NDIM (= %d) of %s-signal %s is wrong.\n"
    "Must be in the range 1 <= NDIM <= 6.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1046 */
    "Error in DSblock utility subroutine BLO3Tx:\n"
    "Argument DIM(%d) = %d of %s-signal %s is wrong.\n"
    "Must be greater than zero.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1047 */
    "Error in DSblock utility subroutine BLO3Sx/BLO3Tx:\n"
    "Definition of %s-signal %s is rejected, since all\n"
    "required %d signals are already defined.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1048 */
    "Error in DSblock utility subroutine BLO3Sx:\n"
    "Definition of signal \"%s\" is rejected since for this signal\n"
    "category already %d elements defined, which is the maximum.\n"
    "You have to modify your blockB subroutine correspondingly.\n",
    /* 1049 */ "No error text available (wrong error number 49).\n",
    /* 1050 */ "No error text available (wrong error number 50).\n",
    /* 1051 */
    "Error in DSblock, after subroutine blockB has been called\n"
    "with iopt=2: Not enough %s-signals defined\n"
    "(number of defined signals : %d,\n"
    " number of required signals: %d)\n",
    /* 1052 */
    "Error in DSblock, after subroutine blockB has been called\n"
    "with iopt=2: Not enough %s-signal elements defined\n"
    "(number of defined signal elements : %d,\n"
    " number of required signal elements: %d)\n",
    /* 1053 */
    "Error in DSblock auxiliary subroutine BLOLUB:\n"
    "No more logical unit numbers available\n"
    "(maximum number of unit numbers: %d).\n",
};

// Here the index is the message number itself, with nothing subtracted. Entry 1 takes an integer
// and then a string, entries 2 to 6 take no arguments, and entry 7 prints a ready-made string on a
// line of its own. Passing such a string as the argument of entry 7, not as the format, keeps
// percent signs in it from being read as conversions. Entry 6 gives just an empty line. As in the
// table above, entry 0 takes the unknown number as its argument, and a new message belongs at the
// end, with the array size raised to match.
const char* const dserrrTexts[8] = {
    /* 0 */ "No error text available (wrong error number %d).\n",
    /* 1 */ "Error in storage management (%d in %s).\n",
    /* 2 */ "Not enough character work space\n",
    /* 3 */
    "Error in storage management: returned character\n"
    "address is out of range.\n",
    /* 4 */ "Error in storage management: illegal memory location.\n",
    /* 5 */ "Work space not large enough. Storage exceeded.\n",
    /* 6 */ "\n",
    /* 7 */ "%s\n",
};
