/*
 * Passes the names and values of the parameters, the names of the results and the memkey of a run
 * to other programs, in a file of class UdsShare. shareDescribe collects them from the current
 * instance, shareWrite stores them as four matrices, and shareRead gets them back and checks them
 * against the numbers in dim. dim holds ndp, nip, nlp, the number of results and memkey; writer
 * and reader must agree on this order.
 */
#include "results/share_info.h"
#include "instance/sim_instance.h"
#include "matrixfile/get.h"
#include "messages/text_format.h"
#include "signals/signal_queries.h"

ShareInfo shareDescribe() {
    const std::vector<double>& DP = blockVectors().DP;    // has the integer and logical ones too
    // All parameters are counted in ndp here, and nip and nlp stay 0. The sum of the three, which
    // readInfo compares with the lists, is still the size of DP.
    return {.ndp = int(DP.size()),
            .memkey = simInstance().method.memkey,
            .parameterNames = sigParameterNames(),
            .resultNames = sigResultNames(),
            .parameterValues = DP};
}

int shareWrite(const std::string& path, const ShareInfo& info, const std::string& description) {
    // One text for each element of dim below, in the same order.
    const std::vector<std::string_view> meanings{
        "                        # ndp      number of double  parameters",
        "                        # nip      number of integer parameters",
        "                        # nlp      number of logical parameters",
        "                        # nres     number of result  variables",
        "                        # memkey   key of shared memory",
    };
    // The number of results has no field in ShareInfo; it comes from the list of names.
    const std::vector<int> dim{info.ndp, info.nip, info.nlp, int(info.resultNames.size()), info.memkey};
    const AmatMatrix param{"param", int(info.parameterValues.size()), 1, info.parameterValues};
    const std::vector<AmatPutItem> items{
        {{"dim", 5, 1, dim}, 0, meanings, "\n#    Dimensions of vectors"},
        {amatTextMatrix("param_names", info.parameterNames), 0, {}, "#    Names of model parameters"},
        {param,
         7,
         {info.parameterNames.begin(), info.parameterNames.end()},
         "#    dp/ip/lp  actual values of model parameters"},
        {amatTextMatrix("res_names", info.resultNames), 0, {}, "#    Names of result variables"},
    };
    if (amatPutClassFile(path, false, "UdsShare", "1.0", description, items) == 0) return 0;
    simMessage(2, amatMessageBuffer());
    return 1;
}

// Reading

static int checkLength(const AmatMatrix& matrix, const std::string& path, long long required) {
    if (matrix.nrow == required) return 0;
    return amatFailed(1, clocSprintf("Length of array \"%s\" (= %d) on file \"%s\"\ndoes not correspond to "
                                     "the required dimension = %lld\n",
                                     matrix.name.c_str(), matrix.nrow, path.c_str(), required));
}

static int readInfo(const std::string& path, ShareInfo& info) {
    using Texts = std::vector<std::string_view>;
    std::vector<AmatReadSpec> specs{{{"dim", 5, 1, std::vector<int>()}, true},
                                    {{"param_names", 0, 0, Texts()}},    // empty lists count as missing ones
                                    {{"param", 0, 1, std::vector<double>()}},
                                    {{"res_names", 0, 0, Texts()}}};
    if (amatReadClassFile(path, "UdsShare", "1.0", specs)) return 1;

    const std::vector<int>& dim = std::get<std::vector<int>>(specs[0].matrix.data);
    // Checked one by one before they are added: 5, -2 and 0 would otherwise pass for 3 parameters.
    for (int i = 0; i < 3; i++)
        if (dim[i] < 0)
            return amatFailed(1,
                              clocSprintf("Element %d of matrix \"dim\" on file \"%s\" is negative (= %d)\n",
                                          i + 1, path.c_str(), dim[i]));
    // Added as long long, since the sum can be too large for an int even if each number fits:
    // 2000000000 + 1000000000 already is.
    const long long parameters = (long long)dim[0] + dim[1] + dim[2];
    if (checkLength(specs[1].matrix, path, parameters) || checkLength(specs[2].matrix, path, parameters))
        return 1;
    if (!specs[3].found && checkLength(specs[3].matrix, path, dim[3])) return 1;
    const auto& parameterNames = std::get<Texts>(specs[1].matrix.data);
    const auto& resultNames = std::get<Texts>(specs[3].matrix.data);
    // Filled only after all checks. The texts in specs are views, so they are copied into strings
    // that info owns.
    info = {.ndp = dim[0],
            .nip = dim[1],
            .nlp = dim[2],
            .memkey = dim[4],
            .parameterNames = {parameterNames.begin(), parameterNames.end()},
            .resultNames = {resultNames.begin(), resultNames.end()},
            .parameterValues = std::get<std::vector<double>>(specs[2].matrix.data)};
    return 0;
}

int shareRead(const std::string& path, ShareInfo& info) {
    // Cleared first, so that after a failure the caller has an empty ShareInfo and not an old one.
    info = {};
    if (readInfo(path, info) == 0) return 0;
    simMessage(2, amatMessageBuffer());
    return 1;
}
