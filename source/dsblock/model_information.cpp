#include "dsblock/model_information.h"
#include "messages/numbered_messages.h"
#include "signals/signal_table.h"
#include <algorithm>

ModelInformation modelInformation(const ModelDescription& model) {
    std::array<int, 8> number{};    // of records, by their kind
    for (const ModelVariableRecord& record : model.variables()) number[record.flags & 7]++;
    const int states = number[Category::state];

    ModelInformation m;
    m.stringParameters = number[0];
    m.INFO = {model.modelType, model.stepEvents, model.analyticJacobian};
    // A model without states gets one that rests. All crossing functions together are one signal.
    m.SIG = {std::max(states, 1),     number[Category::input],     number[Category::output],
             model.relations != 0,    number[Category::auxiliary], number[Category::parameter],
             number[Category::alias], number[Category::alias]};
    std::copy_n(m.SIG.begin(), 6, m.DIM.begin());
    m.DIM[Dim::Z] = 2 * model.relations;
    m.DIM[Dim::F_1] = states;

    // The work arrays begin with the vectors F, Y, W and Z, and with their lengths. Duser and Iuser follow.
    m.DIM[Dim::DUSER] =
        states + m.DIM[Dim::Y] + m.DIM[Dim::W] + m.DIM[Dim::Z] + sizeof(Duser) / sizeof(double);
    m.DIM[Dim::IUSER] = 4 + sizeof(Iuser) / sizeof(int);
    return m;
}

int checkInformation(const ModelInformation& m, const std::string& blockName) {
    const auto refuse = [&](int message, const std::vector<int>& values) {
        dserru_(2, message, {}, values, {blockName});
        return 1;
    };
    const auto& [INFO, SIG, DIM, strings] = m;
    if (INFO[0] < 0 || INFO[0] > 3) return refuse(1001, {INFO[0]});
    if (INFO[1] < 0 || INFO[1] > 1) return refuse(1002, {INFO[1]});
    if (INFO[2] < 0 || INFO[2] > 1) return refuse(1008, {INFO[2]});
    for (int i = 0; i < int(SIG.size()); i++)
        if (SIG[i] < 0) return refuse(1003, {i + 1, SIG[i]});
    for (int i = 0; i < int(DIM.size()); i++)
        if (DIM[i] < 0) return refuse(1004, {i + 1, DIM[i]});
    if (INFO[0] == 2 && DIM[Dim::F_1] + DIM[Dim::F_2] != DIM[Dim::X])
        return refuse(1007, {DIM[Dim::X], DIM[Dim::F_1], DIM[Dim::F_2]});
    return 0;
}
