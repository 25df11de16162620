/*
 * Turns XML into the flat node list of a Tree. pugixml parses the text, then the elements are
 * walked depth first, and each appends its node before those of its children, so a subtree is one
 * unbroken range of indexes. The texts of actions and conditions go through CallReader. The first
 * error ends the walk, and the half-built tree is dropped.
 */
#include "behaviour/TreeReader.h"

#include <pugixml.hpp>

#include <algorithm>
#include <iterator>

#include "behaviour/CallReader.h"

namespace behaviour {
namespace {

using Kind = TreeNode::Kind;

// Deeper nesting is rejected, because its only use would be to overflow the stack.
constexpr int maximumDepth = 50;
// Each agent keeps its progress in every node.
constexpr size_t maximumNodes = 2000;
// More seconds, frames or rounds than any tree needs, and few enough to add up exactly.
constexpr double maximumAmount = 1e9;

struct Element {
    const char* name;
    const char* amount;  ///< the attribute with the node's amount, or null
    Kind kind;
};

constexpr Element elements[] = {
    {"sequence", nullptr, Kind::Sequence},  {"selector", nullptr, Kind::Selector},
    {"parallel", nullptr, Kind::Parallel},  {"loop", "times", Kind::Loop},
    {"action", nullptr, Kind::Action},      {"condition", nullptr, Kind::Condition},
    {"wait", "seconds", Kind::WaitSeconds}, {"wait", "frames", Kind::WaitFrames},
};

class TreeReader {
public:
    TreeReader(const OperationTable& operations, std::string* error)
        : operations_(operations), error_(error) {}

    bool read(pugi::xml_node element, int depth, Tree* tree) {
        if (depth == maximumDepth)
            return fail(element, "nodes are nested too deeply");
        // Checked before the node is added, so a tree can have exactly 2000 nodes but not more.
        if (tree->nodes.size() == maximumNodes)
            return fail(element, "there are too many nodes");
        const Element* const known =
            std::find_if(std::begin(elements), std::end(elements), [&](const Element& each) {
                // The two "wait" entries differ only in their attribute, so a wait with frames
                // passes over the one for seconds, and a wait with neither matches nothing. A loop
                // matches without "times" and keeps the amount 0, which makes it endless.
                return std::string_view(each.name) == element.name() &&
                       (each.kind == Kind::Loop || !each.amount || element.attribute(each.amount));
            });
        if (known == std::end(elements))
            return fail(element, "there is no such node");
        // A misspelled "times" would leave a loop without an end.
        for (const pugi::xml_attribute attribute : element.attributes()) {
            // This also refuses a wait with both seconds and frames: the entry for seconds matches
            // first, and frames is then unknown to it.
            if (!known->amount || std::string_view(attribute.name()) != known->amount)
                return fail(element, "there is no attribute \"" + std::string(attribute.name()) + "\"");
        }

        const size_t index = tree->nodes.size();
        TreeNode& node = tree->nodes.emplace_back();
        node.kind = known->kind;
        if (known->amount && element.attribute(known->amount)) {
            node.amount = std::min(element.attribute(known->amount).as_double(), maximumAmount);
            // Text that is no number is read as 0 and fails here. The negated comparison catches
            // NaN as well. An endless loop therefore has to omit "times"; writing 0 is an error.
            if (!(node.amount > 0))
                return fail(element, std::string(known->amount) + " must be a number above 0");
        }
        if (node.kind == Kind::Action || node.kind == Kind::Condition) {
            // The reference to the node is still valid here, because reading a call adds no nodes.
            if (!readCall(element, &node))
                return false;
        } else {
            for (const pugi::xml_node child : element.children()) {
                // Only elements become nodes; text between them is passed over.
                if (child.type() == pugi::node_element && !read(child, depth + 1, tree))
                    return false;
            }
        }
        // The children may have made the vector reallocate, so the node is looked up again by its
        // index. A sequence at 0 with actions at 1 and 2 gets the end 3, and the actions get 2 and
        // 3.
        tree->nodes[index].end = static_cast<uint32_t>(tree->nodes.size());
        return true;
    }

private:
    bool readCall(pugi::xml_node element, TreeNode* node) {
        // CallReader only views the text, so this string has to outlive it.
        const std::string text = element.text().get();
        CallReader reader(operations_, text);
        const bool isRead =
            node->kind == Kind::Action ? reader.readCall(&node->call) : reader.readCondition(&node->call);
        return isRead || fail(element, reader.getError());
    }

    bool fail(pugi::xml_node element, const std::string& error) {
        *error_ = "<" + std::string(element.name()) + ">" + element.text().get() + ": " + error;
        return false;
    }

    const OperationTable& operations_;
    std::string* error_;
};

}  // namespace

std::shared_ptr<const Tree> readTree(std::string_view xml, const OperationTable& operations,
                                     std::string* error) {
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
    if (!parsed) {
        *error = parsed.description();
        return nullptr;
    }
    const auto tree = std::make_shared<Tree>();
    return TreeReader(operations, error).read(document.document_element(), 0, tree.get()) ? tree : nullptr;
}

}  // namespace behaviour
