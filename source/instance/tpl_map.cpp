/*
 * Turns a format and its arguments into the tree of nodes that loading and unpacking walk. A
 * Parser carries one cursor in the format and one in the arguments through a recursive descent:
 * parseElement reads an element, parseGroup those in its brackets, parseLengths the # behind it.
 * Arguments are taken in the order of the format, so "S(ci#)u" takes the structure, the number for
 * # and the variable of u. Errors are thrown out of the recursion, so no half-built map is
 * returned.
 */
#include "instance/tpl_map.h"
#include <algorithm>
#include <string_view>

namespace {
struct Parser {
    const std::string& format;
    const std::vector<TplArgument>& arguments;
    size_t position = 0, argument = 0;
    std::vector<uint32_t> lengths;
};
}    // namespace

static void refuse(const Parser& parser) { throw TplRefusal{"failed to parse " + parser.format + "\n"}; }

static bool follows(const Parser& parser, char character) {
    return parser.position < parser.format.size() && parser.format[parser.position] == character;
}

static void expect(Parser& parser, char character) {
    if (!follows(parser, character)) refuse(parser);
    parser.position++;
}

static const TplArgument& takeArgument(Parser& parser, char kind) {
    const size_t index = parser.argument++;
    // The kinds must be equal: an integer given by value has the kind # and can't stand for an i,
    // which needs an address.
    if (index >= parser.arguments.size() || parser.arguments[index].kind != kind) {
        tplHooks.log("argument " + std::to_string(index + 1) + " does not fit " + kind + "\n");
        refuse(parser);
    }
    return parser.arguments[index];
}

static size_t sizeInMemory(char kind) {
    switch (kind) {
    case 'c': return 1;
    case 'j':
    case 'v': return 2;
    case 'i':
    case 'u': return 4;
    case 's': return sizeof(char*);
    case 'B': return sizeof(TplBuffer);
    default: return 8;
    }
}

static size_t alignment(const TplNode& node) {
    if (node.kind != 'S') return node.size;
    size_t largest = 1;
    for (const TplNode& member : node.children) largest = std::max(largest, alignment(member));
    return largest;
}

// Gives the members the places that the compiler gives them.
static void layOut(TplNode& structure) {
    // For "S(cfc)" the members go to 0, 8 and 16, which makes 17 bytes, and the last rounding
    // gives 24, so that a following structure is aligned too.
    const auto roundUp = [](size_t size, size_t step) { return (size + step - 1) / step * step; };
    for (TplNode& member : structure.children) {
        member.offset = roundUp(structure.size, alignment(member));
        structure.size = member.offset + member.count * member.size;
    }
    structure.size = roundUp(structure.size, alignment(structure));
}

static void parseLengths(Parser& parser, TplNode& node) {
    for (int inRow = 1; follows(parser, '#'); inRow++) {
        if (inRow > 10) throw TplFatal{"contiguous # exceeds hardcoded limit\n"};
        parser.position++;
        const int64_t length = takeArgument(parser, '#').number;
        if (length < 1) throw TplFatal{"non-positive iteration count " + std::to_string(length) + "\n"};
        // Dividing keeps count * size within 32 bits without overflowing in the test itself. A
        // length beyond 32 bits makes the quotient 0 and fails as well, so none is cut when it is
        // stored. An i with # of 3 and 4 has a count of 12.
        if (node.count > UINT32_MAX / node.size / length) throw std::bad_alloc();
        node.count *= length;
        parser.lengths.push_back(length);
    }
}

static TplNode parseElement(Parser& parser, bool isMember);

static void parseGroup(Parser& parser, TplNode& parent) {
    expect(parser, '(');
    do {
        // parseElement reads a character without looking for the end, so that is done here. An
        // empty "S()" is refused there, as ) is no element.
        if (parser.position == parser.format.size()) refuse(parser);
        parent.children.push_back(parseElement(parser, parent.kind == 'S'));
    } while (!follows(parser, ')'));
    parser.position++;
}

static void parseStructure(Parser& parser, TplNode& node, bool isMember) {
    node.kind = 'S';
    // The structure's argument comes before the numbers for any # inside, so it is taken before
    // the group. A $ takes none, as it is reached by its offset.
    const TplArgument* variable = isMember ? nullptr : &takeArgument(parser, 'S');
    parseGroup(parser, node);
    // parseLengths divides by the size, so the layout has to be known before it.
    layOut(node);
    parseLengths(parser, node);
    if (!variable) return;

    // A map may leave out the last members, but not when further structures follow.
    node.address = variable->address;
    // If the members fill 4 of 16 bytes, one structure works, but a second would be looked for at
    // 4 instead of 16.
    if (node.size > variable->size || (node.count > 1 && node.size < variable->size)) {
        tplHooks.log("structure of " + std::to_string(variable->size) + " bytes does not fit its members\n");
        refuse(parser);
    }
}

static TplNode parseElement(Parser& parser, bool isMember) {
    TplNode node;
    node.kind = parser.format[parser.position++];
    // The first list only decides whether a message is logged, the second what is accepted. A #
    // that gets here stands behind nothing that can be repeated, such as an A or a B.
    const std::string_view known = "AS($)BiucsfIUjv#", allowed = isMember ? "$iucsfIUjv" : "ASBiucsfIUjv";
    if (known.find(node.kind) == known.npos)
        tplHooks.log(std::string("unsupported option ") + node.kind + "\n");
    if (allowed.find(node.kind) == allowed.npos) refuse(parser);

    if (node.kind == 'A') {
        parseGroup(parser, node);
    } else if (node.kind == 'S' || node.kind == '$') {
        parseStructure(parser, node, isMember);
    } else {
        node.size = sizeInMemory(node.kind);
        if (!isMember) node.address = takeArgument(parser, node.kind).address;
        if (node.kind != 'B') parseLengths(parser, node);
    }
    return node;
}

static void listArrays(std::vector<TplNode>& nodes, std::vector<TplNode*>& arrays) {
    // A parent comes before the arrays in it: in "A(iA(u))A(c)" the inner one is number 2 and the
    // last number 3.
    for (TplNode& node : nodes) {
        if (node.kind == 'A') arrays.push_back(&node);
        listArrays(node.children, arrays);
    }
}

std::unique_ptr<TplMap> tpl_map_va(const std::string& format, const std::vector<TplArgument>& arguments) {
    return tplGuarded(std::unique_ptr<TplMap>(), [&] {
        Parser parser{format, arguments, 0, 0, {}};
        auto map = std::make_unique<TplMap>();
        while (parser.position < format.size()) map->nodes.push_back(parseElement(parser, false));
        if (parser.argument < arguments.size()) {
            tplHooks.log("too many arguments\n");
            refuse(parser);
        }
        map->format = format;
        map->lengths = parser.lengths;
        // The list points into the vectors of the tree, so it is made when the tree is complete,
        // and no node may be added afterwards.
        listArrays(map->nodes, map->arrays);
        return map;
    });
}

static void emptyNodes(std::vector<TplNode>& nodes) {
    for (TplNode& node : nodes) {
        node.packed.clear();
        node.elements = node.left = 0;
        node.next = nullptr;
        emptyNodes(node.children);
    }
}

void tplEmpty(TplMap& map) {
    // map.values is not reset: tpl_unpack uses it only in the state loaded, and a load sets it
    // anew before that.
    emptyNodes(map.nodes);
    map.image = {};
    map.state = TplMap::State::empty;
}
