/*
 * Holds what outlives a single call of the model: its state, its texts, its external objects and
 * the folder of its resources. Each lives in a static inside a function, which is created at first
 * use. modelReset replaces the state by a new one, sizes its lists by the description and the
 * prepared model, and destroys the external objects. Texts are reached by slot number, and a
 * number out of range gives a message or an empty text.
 */
#include "dsmodel/instance.h"
#include "dsmodel/model_error.h"
#include "messages/log.h"
#include "platform/paths.h"
#include <algorithm>
#include <utility>

ModelInstance& modelInstance() {
    static ModelInstance instance;
    return instance;
}

// Later objects may use earlier ones.
static void destroy(ExternalObjects& slots) {
    for (auto slot = slots.rbegin(); slot != slots.rend(); ++slot) {
        // The slot is emptied before its destructor runs, so a second round finds nothing to
        // destroy twice. The slots themselves remain.
        const auto [object, destructor] = std::exchange(*slot, {});
        if (object && destructor) destructor(object);
    }
}

ExternalObjects& modelExternalObjects() {
    static struct Objects {
        ExternalObjects slots;
        // Objects that are still there when the program ends are released here.
        ~Objects() { destroy(slots); }
    } objects;
    return objects.slots;
}
void modelDestroyExternalObjects() { destroy(modelExternalObjects()); }

void modelReset(const ModelInUse& model) {
    const ModelDescription& description = model.description;
    // Assigns a fresh state to the one instance, so references to the instance stay valid while
    // pointers into its old lists do not.
    ModelInstance& m = modelInstance() = {};
    m.relations.resize(description.relations);
    m.whenClauses.resize(description.whenClauses);
    m.delays.resize(description.delays);
    m.samples.resize(description.samples);
    m.preValues.resize(model.discreteVariables.size());
    m.homotopyValues.resize(model.homotopyVariables.size());
    m.history.solutions.resize(model.solutionHistory.size());
    for (std::vector<int>* counts : {&m.nonlinearSolves, &m.nonlinearResiduals, &m.nonlinearJacobians})
        counts->resize(description.nonlinearSystems);
    m.nonlinearMemory.resize(description.nonlinearSystems);
    std::ranges::fill(description.memory, std::byte(0));
    modelDestroyExternalObjects();
}

// Texts

void modelSetString(const std::string& text, int slot) {
    std::vector<std::string>& strings = modelInstance().strings;
    if (slot < 0 || size_t(slot) >= strings.size()) return modelMessage("Internal error in String handling.");
    constexpr size_t longest = 499;
    // A text of 600 characters keeps its first 499, and the message shows what is left.
    strings[slot] = text.substr(0, longest);
    if (text.size() > longest) {
        modelMessage("Truncated string variable to");
        modelMessage(strings[slot]);
    }
}

void modelSetStringArray(const StringArray& texts, int firstSlot) {
    size_t count = 1;
    for (int i = 0; i < texts.ndims; i++) count *= texts.dims[i];
    const size_t slots = modelInstance().strings.size();
    // The whole range is tested first, so nothing is written if a part does not fit. With 10 slots
    // and 4 texts, firstSlot may be 6 at most. The count is compared before the subtraction, which
    // would wrap around otherwise.
    if (firstSlot < 0 || count > slots || firstSlot > int(slots - count))
        return modelMessage("Internal error in String array handling.");
    for (size_t i = 0; i < count; i++) modelSetString(texts.data[i], firstSlot + int(i));
}

const char* modelGetString(int slot) {
    const std::vector<std::string>& strings = modelInstance().strings;
    // The pointer refers to the stored text and holds only until that slot is set again or the
    // model is reset.
    return slot < 0 || size_t(slot) >= strings.size() ? "" : strings[slot].c_str();
}

// Files

static std::string& resources() {
    static std::string folder;
    return folder;
}

std::string modelResourcesDirectory() {
    if (!resources().empty()) return resources();
    static const std::string program = executablePath();
    // For /opt/app/run this starts with /opt/app/. A path without a slash gives a relative folder,
    // as npos + 1 is 0.
    return program.substr(0, program.rfind('/') + 1) + "QarvionResources/";
}

void modelSetResourcesDirectory(const std::string& folder) {
    // An empty folder brings back the default beside the program.
    resources() = folder;
    if (!folder.empty() && folder.back() != '/' && folder.back() != '\\') resources() += '/';
}
