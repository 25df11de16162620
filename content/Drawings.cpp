/*
 * Turns drawings with a shorthand of their own into plain SVG, in two stages. When a file is first
 * needed, load() parses it, unfold() writes out its repetitions, includes and symmetries, and the
 * result stays in files_. A Translation then copies one drawing for one look, drops what the look
 * leaves out, replaces colours and placements, and puts what is referred to into definitions at
 * the front. The look, a hue and a list of variants, passes from each element to its children in a
 * Context. The cached documents serve many looks, so a translation changes only copies of them.
 */
#include "content/Drawings.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "engine/base/Strings.h"

namespace content {

namespace {

constexpr const char* outlineWidth = "3";

bool isNamed(pugi::xml_node node, std::string_view name) {
    return node.name() == name;
}

/// Removes the attribute and returns its value, which is empty if there was none.
std::string take(pugi::xml_node node, const char* attribute) {
    std::string value = node.attribute(attribute).value();
    node.remove_attribute(attribute);
    return value;
}

void setUnlessGiven(pugi::xml_node node, const char* attribute, const std::string& value) {
    if (!node.attribute(attribute))
        node.append_attribute(attribute) = value.c_str();
}

pugi::xml_node findById(pugi::xml_node root, const std::string& id) {
    return root.find_node([&](pugi::xml_node node) { return node.attribute("id").value() == id; });
}

// Returns a list of its own, because the callers' loops remove children and insert others beside
// them, which would upset a walk over the live nodes.
std::vector<pugi::xml_node> childElements(pugi::xml_node element) {
    std::vector<pugi::xml_node> children;
    std::copy_if(element.begin(), element.end(), std::back_inserter(children),
                 [](pugi::xml_node child) { return child.type() == pugi::node_element; });
    return children;
}

/// Replaces the element by a group of copies, one for each placement, and returns the group.
pugi::xml_node multiply(pugi::xml_node element, const Words& placements) {
    pugi::xml_node group = element.parent().insert_child_before("g", element);
    // The id moves to the group, so that a reference to it finds all the copies and the id does
    // not occur several times.
    if (const std::string id = take(element, "id"); !id.empty())
        group.append_attribute("id") = id.c_str();
    for (const std::string& placement : placements) {
        pugi::xml_node copy = group.append_child("g");
        copy.append_attribute("at") = placement.c_str();
        copy.append_copy(element);
    }
    element.parent().remove_child(element);
    return group;
}

/// Applies the element's attributes "mirror" and "turns".
void applySymmetries(pugi::xml_node element) {
    // Both attributes are taken before anything is copied, or the copies would carry them too. The
    // turns then apply to the mirrored group as a whole.
    const std::string axis = take(element, "mirror");
    Words turns = splitWords(take(element, "turns"));
    // A mirror at x = 50 gives "100 0 0 -1 1", which takes x = 20 to 100 - 20 = 80. The last 1 is
    // needed, because a missing vertical scale would follow the horizontal one.
    if (!axis.empty())
        element = multiply(element, {"0 0", engine::format("%g 0 0 -1 1", 2 * toNumber(axis))});
    if (turns.empty())
        return;
    // Without a centre, the turns go around 0 0.
    turns.resize(3, "0");
    const int count = int(toNumber(turns[0]));
    const double x = toNumber(turns[1]), y = toNumber(turns[2]);
    Words placements;
    for (int i = 0; i < count; ++i) {
        const double angle = 2 * std::numbers::pi * i / count;
        // SVG rotates about the origin, so each copy is also shifted by the centre minus the
        // turned centre. With the centre 50 50 and a quarter turn, the turned centre is -50 50,
        // and the shift is 100 0.
        placements.push_back(engine::format("%g %g %g", x - x * std::cos(angle) + y * std::sin(angle),
                                            y - x * std::sin(angle) - y * std::cos(angle),
                                            360.0 * i / count));
    }
    multiply(element, placements);
}

void applyPlacement(pugi::xml_node element) {
    const std::string text = take(element, "at");
    if (text.empty())
        return;
    const Placement at = Placement::parse(text);
    // The old transform is taken out while the new text is made, so the attribute is free when
    // setUnlessGiven() looks for it. It stands last in the list and therefore acts first, inside
    // the placement.
    setUnlessGiven(element, "transform",
                   engine::format("translate(%g %g) rotate(%g) scale(%g %g) %s", at.x, at.y, at.angle,
                                  at.scaleX, at.scaleY, take(element, "transform").c_str()));
}

}  // namespace

Placement Placement::parse(const std::string& text) {
    const Words words = splitWords(text);
    const auto number = [&](size_t i, float otherwise) {
        return i < words.size() ? toNumber(words[i]) : otherwise;
    };
    // A single scale counts for both directions: "10 20 0 2" gives 10, 20, 0, 2, 2, while "10 20"
    // leaves the angle at 0 and both scales at 1.
    return {number(0, 0), number(1, 0), number(2, 0), number(3, 1), number(4, number(3, 1))};
}

/// The making of one plain document. Whatever an element refers to is copied into the document's definitions,
/// once for each look in which it is needed, so ids of different files never clash.
class Drawings::Translation {
public:
    explicit Translation(Drawings* drawings) : drawings_(drawings) {}

    std::string run(const std::string& name, pugi::xml_node root, const Words& look) {
        pugi::xml_node copy = result_.append_copy(root);
        // The root's own "with" comes first, so a hue in the look replaces the drawing's.
        const Context context = with(with({name, {}, {}}, splitWords(take(copy, "with"))), look);
        definitions_ = scratch_.append_child("defs");
        translate(copy, context);
        // The definitions are added only after the walk, because translate() removes whatever lies
        // directly in a "defs" except styles.
        copy.prepend_copy(definitions_);
        std::ostringstream text;
        result_.save(text, "", pugi::format_raw);
        return text.str();
    }

private:
    /// The drawing that an element comes from, and the look that it is shown in.
    struct Context {
        std::string drawing;
        std::string hue;
        Words variants;
    };

    pugi::xml_node findColour(const std::string& name) const {
        const pugi::xml_node named =
            drawings_->palette_.find_child_by_attribute("colour", "name", name.c_str());
        // A name takes precedence over an alias. Without either, the node is null, which callers
        // use to tell colours from other words.
        return named ? named : drawings_->palette_.find_child_by_attribute("colour", "alias", name.c_str());
    }

    // Returns the context changed by the words of a look. The last colour wins, and is stored by
    // its name even if an alias was given; the variants only add up, without duplicates. The word
    // "hue" changes nothing, so it stands for the current colour.
    Context with(Context context, const Words& look) const {
        for (const std::string& word : look) {
            if (const pugi::xml_node colour = findColour(word))
                context.hue = colour.attribute("name").value();
            else if (word != "hue" && !isChosen(word, context))
                context.variants.push_back(word);
        }
        return context;
    }

    // Returns whether at least one of the words is the hue or a variant. An empty list is never
    // chosen.
    static bool isChosen(const std::string& words, const Context& context) {
        const Words list = splitWords(words);
        return std::any_of(list.begin(), list.end(), [&](const std::string& word) {
            return word == context.hue ||
                   std::count(context.variants.begin(), context.variants.end(), word) > 0;
        });
    }

    /// Returns the value of "COLOUR.SHADE".
    std::string shade(const std::string& name, const Context& context) const {
        const Words parts = engine::split(name, '.');
        const pugi::xml_node colour = findColour(parts.front() == "hue" ? context.hue : parts.front());
        const pugi::xml_attribute value = colour.attribute(parts.back().c_str());
        if (!value)
            throw Error(context.drawing + ": there is no colour $" + name + " (hue is \"" + context.hue +
                        "\")");
        return value.value();
    }

    /// Returns the element that "#ID", "#COLOUR", "#COLOUR.ID", "DRAWING.svg" or "DRAWING.svg#ID" refers to,
    /// and changes the context to that element's.
    pugi::xml_node resolve(const std::string& reference, Context* context) {
        const Words fileAndId = engine::split(reference, '#');
        if (const std::string& file = fileAndId.front(); !file.empty()) {
            context->drawing = file.substr(0, file.rfind('.'));
            const pugi::xml_node root = drawings_->get(context->drawing);
            const Context given = *context;
            *context = with(with(given, splitWords(root.attribute("with").value())), splitWords(given.hue));
            if (fileAndId.size() == 1)
                return root;
        }
        std::string id = fileAndId.back();
        // The drawing's own ids come before colours and the palette's ids, so a drawing can put
        // its own shape in place of a shared one.
        if (const pugi::xml_node own = findById(drawings_->get(context->drawing), id))
            return own;
        const Words colourAndId = engine::split(id, '.');
        if (colourAndId.front() == "hue" || findColour(colourAndId.front())) {
            *context = with(*context, {colourAndId.front()});
            // The colour is now in the context, so only the shape is left to find: "#red.ball"
            // goes on as "#ball", and "#red" as "#shaded".
            return resolve(colourAndId.size() > 1 ? "#" + colourAndId.back() : "#shaded", context);
        }
        if (const pugi::xml_node shared = findById(drawings_->palette_, id))
            return shared;
        throw Error(context->drawing + ": there is no " + reference);
    }

    /// Makes sure that the definitions hold what `reference` refers to, and returns the reference to that
    /// copy.
    std::string define(const std::string& reference, Context context) {
        const pugi::xml_node original = resolve(reference, &context);
        // The entry is made before the copy is translated, so a reference back to the same element
        // in the same look finds its id instead of recursing without end. Translating may add
        // further entries, which leaves this iterator valid because a map does not move its
        // elements.
        const auto [entry, isNew] =
            ids_.try_emplace({original, context.hue, context.variants}, "d" + std::to_string(ids_.size()));
        if (isNew) {
            pugi::xml_node holder = definitions_.append_child("g");
            pugi::xml_node copy = holder.append_copy(original);
            if (original == original.root().first_child()) {
                // A whole drawing becomes a group within the other one. resolve() has already
                // applied its "with"; applied once more in translate(), it would override the hue
                // that was asked for.
                copy.set_name("g");
                copy.remove_attribute("with");
            }
            translate(copy, context);
            // A shape that this look leaves out is replaced by the empty holder.
            (holder.first_child() ? holder.first_child() : holder).append_attribute("id") =
                entry->second.c_str();
        }
        return "#" + entry->second;
    }

    /// Replaces each "$COLOUR.SHADE" and "url(REFERENCE)" in the text.
    std::string substitute(std::string text, const Context& context) {
        // The search goes on at the start of the inserted value, so a shade may itself refer to
        // another one. A name ends at a space, a semicolon, a closing brace or the end of the
        // text.
        for (size_t at = text.find('$'); at != std::string::npos; at = text.find('$', at)) {
            const size_t end = std::min(text.find_first_of(" ;}", at), text.size());
            text.replace(at, end - at, shade(text.substr(at + 1, end - at - 1), context));
        }
        const std::string_view opening = "url(";
        for (size_t at = text.find(opening); at != std::string::npos; at = text.find(opening, at)) {
            at += opening.size();
            const size_t length = text.find(')', at) - at;
            text.replace(at, length, define(text.substr(at, length), context));
        }
        return text;
    }

    static void applyPaint(pugi::xml_node element) {
        const std::string paint = take(element, "paint");
        if (paint.empty())
            return;
        // The values are still in shorthand: "hue" gives the fill "url(#hue)" and the stroke
        // "$hue.line", which translate() resolves afterwards.
        setUnlessGiven(element, "fill", "url(#" + paint + ")");
        setUnlessGiven(element, "stroke", "$" + engine::split(paint, '.').front() + ".line");
        setUnlessGiven(element, "stroke-width", outlineWidth);
        setUnlessGiven(element, "stroke-linejoin", "round");
        setUnlessGiven(element, "stroke-linecap", "round");
    }

    static bool isLeftOut(pugi::xml_node element, const Context& context) {
        // What lies in a "defs" reaches the result through define(), once something refers to it.
        // A style is kept, since it takes effect without being referred to.
        if (isNamed(element.parent(), "defs"))
            return !isNamed(element, "style");
        // A hidden element appears only if its "part" is chosen. A missing "unless" reads as an
        // empty list, which leaves nothing out.
        return (element.attribute("when") && !isChosen(element.attribute("when").value(), context)) ||
               (element.attribute("hidden") && !isChosen(element.attribute("part").value(), context)) ||
               isChosen(element.attribute("unless").value(), context);
    }

    /// Turns the element into plain SVG, or removes it if the look leaves it out.
    void translate(pugi::xml_node element, const Context& outer) {
        if (isLeftOut(element, outer)) {
            element.parent().remove_child(element);
            return;
        }
        // An element's own "with" applies to its attributes and children, but not to its own
        // "when" or "unless", which have been judged by the outer look.
        const Context context = with(outer, splitWords(take(element, "with")));
        // Plain SVG has no use for these. The id goes too, so that copies do not clash; define()
        // gives its copy a new one after this.
        for (const char* attribute : {"id", "when", "unless", "hidden", "part", "pivot", "blend"})
            element.remove_attribute(attribute);
        applyPlacement(element);
        applyPaint(element);
        // This must follow applyPaint(), whose fill and stroke may still hold references.
        for (pugi::xml_attribute attribute : element.attributes()) {
            const bool isReference = std::string_view(attribute.name()).ends_with("href");
            attribute =
                (isReference ? define(attribute.value(), context) : substitute(attribute.value(), context))
                    .c_str();
        }
        if (isNamed(element, "style"))
            element.text() = substitute(element.text().get(), context).c_str();
        for (const pugi::xml_node child : childElements(element))
            translate(child, context);
    }

    Drawings* drawings_;
    pugi::xml_document result_;
    /// Holds the definitions until the drawing has been translated.
    pugi::xml_document scratch_;
    pugi::xml_node definitions_;
    /// The id of each element's copy, by hue and variants.
    std::map<std::tuple<pugi::xml_node, std::string, Words>, std::string> ids_;
};

// Filling palette_ needs folder_ and files_, so the class must declare both before it.
Drawings::Drawings(std::string folder)
    : folder_(std::move(folder)), palette_(load(folder_ + "/palette.svg")) {}

// Returns the root of the cached document itself, so whoever wants to change it must copy it
// first.
pugi::xml_node Drawings::get(const std::string& name) {
    return load(folder_ + "/pictures/" + name + ".svg");
}

// A "#ID" within `root` is looked up in the file called `name`, not in `root`, so that file must
// exist if there is such a reference.
std::string Drawings::toPlainSvg(const std::string& name, pugi::xml_node root, const Words& look) {
    return Translation(this).run(name, root, look);
}

// Writes a rule for make that lists the files loaded so far, so it belongs after the last
// translation. A space in a path is escaped, or make would read two files.
void Drawings::writeDependencies(const std::string& path, const std::string& target) const {
    const auto escaped = [](const std::string& file) { return replaceAll(file, " ", "\\ "); };
    std::string rule = escaped(target) + ":";
    for (const auto& [file, document] : files_)
        rule += " " + escaped(file);
    writeFile(path, rule + "\n");
}

pugi::xml_node Drawings::load(const std::string& path) {
    // The document is entered before it is unfolded, so an include from the same file finds it
    // here instead of loading it again without end. Such an include sees only the elements before
    // it unfolded.
    const auto [entry, isNew] = files_.try_emplace(path);
    if (isNew) {
        if (const pugi::xml_parse_result result = entry->second.load_file(path.c_str()); !result)
            throw Error(
                engine::format("%s: %s at byte %td", path.c_str(), result.description(), result.offset));
        const pugi::xml_node root = entry->second.document_element();
        at(path, [&] { unfold(root, {}); });
    }
    return entry->second.document_element();
}

void Drawings::unfold(pugi::xml_node element, const Words& values) {
    // Taking "each" off first keeps it out of the copies, which would otherwise repeat forever.
    // The element stays unchanged as their template until the last copy is made.
    if (const std::string pattern = take(element, "each"); !pattern.empty()) {
        for (Words combination : listCombinations(fillIn(pattern, values))) {
            // The outer values stay in front, so they keep their positions in a nested repetition:
            // {a} outside and {b} inside give {a, b}.
            combination.insert(combination.begin(), values.begin(), values.end());
            unfold(element.parent().insert_copy_before(element, element), combination);
        }
        element.parent().remove_child(element);
        return;
    }
    for (pugi::xml_attribute attribute : element.attributes())
        attribute = fillIn(attribute.value(), values).c_str();
    for (const pugi::xml_node child : childElements(element))
        unfold(child, values);
    // The children have been unfolded before this, so the copy is not filled in a second time with
    // this file's values. Unlike a reference, an include makes the copy part of this drawing: a
    // "#ID" inside it is looked up here.
    if (isNamed(element, "include")) {
        const std::string reference = take(element, "href");
        const pugi::xml_node original =
            findById(get(reference.substr(0, reference.find(".svg"))), engine::split(reference, '#').back());
        if (!original)
            throw Error("there is no " + reference + " to include");
        element.set_name("g");
        // The group keeps the include's own id, if it has one, and the original's id stays with
        // its file.
        element.append_copy(original).remove_attribute("id");
    }
    // This comes last, so that the copies are made of finished content and need no unfolding
    // themselves.
    applySymmetries(element);
}

}  // namespace content
