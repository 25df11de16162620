/*
 * Builds skeleton files and their atlases from a script. The script is first cut into blocks, each
 * with its headings and the statements that apply to all of them. Every heading then expands these
 * statements with its own values, which yields its motions, skins and animations, and its skeleton
 * is written at once. The pictures gather in one map per atlas and are rasterized and packed at
 * the end, because several skeletons may add to the same atlas.
 */
#include "content/figures/tool/FigureScript.h"

#include <filesystem>

#include "content/SheetPacker.h"
#include "content/figures/tool/Figure.h"
#include "engine/base/Strings.h"
#include "skeleton/tools/BinaryWriter.h"

namespace content {

namespace {

using Statements = std::vector<Statement>;

/// What a statement "skeleton" says about one skeleton.
struct Heading {
    std::string name;
    std::string drawing;
    std::string atlas;
    float gameScale = 1;
    Words look;
    /// The alternatives that were chosen in the name, which the statements below call %1, %2 and so on.
    Words values;
};

/// Consecutive statements "skeleton", and the statements that follow them.
struct Block {
    std::vector<Heading> headings;
    Statements body;
};

// Having exactly `first` words is enough and gives an empty list. Callers that call this first can
// then read the words before `first` by index.
Words wordsFrom(const Words& words, size_t first) {
    if (words.size() < first)
        throw Error("the statement is incomplete");
    return {words.begin() + ptrdiff_t(first), words.end()};
}

/// Calls `handle` with each expansion of the statements that begin with `keyword`.
template <typename Handler>
void forEach(const Statements& statements, std::string_view keyword, const Words& values, Handler handle) {
    // The statement is copied because the placeholders are replaced in it, and the same body is
    // expanded again for the next heading. With the values "red" and "big", the word "%2-cat"
    // becomes "big-cat".
    for (Statement statement : statements) {
        if (statement.words.front() != keyword)
            continue;
        for (std::string& word : statement.words) {
            for (size_t i = 0; i < values.size(); ++i)
                word = replaceAll(word, "%" + std::to_string(i + 1), values[i]);
        }
        at(statement.place, [&] {
            for (const Words& words : expandPatterns(statement.words, 1))
                handle(words);
        });
    }
}

void defineMotions(const Statements& statements, const Words& values, bool areShared, Motions* motions) {
    forEach(statements, "motion", values,
            [&](const Words& words) { motions->define(words[1], wordsFrom(words, 2), areShared); });
}

void addHeadings(const Statement& statement, std::vector<Heading>* headings) {
    // Expansion number n takes combination number n of the name's alternatives, so
    // expandPatterns() and listCombinations() must go through them in the same order.
    size_t index = 0;
    forEach({statement}, "skeleton", {}, [&](const Words& words) {
        const Words options = wordsFrom(words, 3);
        // Unless an option says otherwise, the atlas is named after the skeleton and the scale is
        // 1.
        Heading heading{words[1], words[2], words[1], 1, {}, listCombinations(statement.words[1])[index++]};
        for (const std::string& option : options) {
            // An option without "=" is a word of the look, which all skins of the skeleton start
            // with.
            const Words keyAndValue = engine::split(option, '=');
            if (keyAndValue.size() == 1)
                heading.look.push_back(option);
            else if (keyAndValue.front() == "atlas")
                heading.atlas = keyAndValue.back();
            else if (keyAndValue.front() == "scale")
                heading.gameScale = toNumber(keyAndValue.back());
            else
                throw Error("there is no option \"" + option + "\"");
        }
        headings->push_back(std::move(heading));
    });
}

/// The first block has no headings. It holds the motions that come before the first skeleton.
std::vector<Block> readBlocks(const std::string& script) {
    std::vector<Block> blocks(1);
    // Only a "skeleton" that does not directly follow another one opens a block. The sequence
    // skeleton A, skeleton B, play, skeleton C gives one block with A and B, which share the
    // "play", and another with C.
    bool followsHeading = false;
    for (const Statement& statement : readStatements(script)) {
        const std::string& keyword = statement.words.front();
        if (keyword == "skeleton") {
            if (!followsHeading)
                blocks.emplace_back();
            addHeadings(statement, &blocks.back().headings);
        } else if (keyword == "motion" || (blocks.size() > 1 && (keyword == "play" || keyword == "skin"))) {
            blocks.back().body.push_back(statement);
        } else {
            throw Error(statement.place + ": \"" + keyword + "\" is not expected here");
        }
        followsHeading = keyword == "skeleton";
    }
    return blocks;
}

std::vector<Figure::Skin> readSkins(const Heading& heading, const Statements& body) {
    std::vector<Figure::Skin> skins;
    forEach(body, "skin", heading.values, [&](const Words& words) {
        skins.push_back({words[1], heading.look});
        skins.back().look.insert(skins.back().look.end(), words.begin() + 2, words.end());
    });
    // The constructor of Figure needs at least one skin.
    if (skins.empty())
        skins.push_back({"default", heading.look});
    return skins;
}

void writeAtlas(const AtlasPictures& pictures, const std::string& work, const std::string& page) {
    std::vector<RasterJob> jobs;
    Words paths;
    for (const auto& [svg, job] : pictures) {
        // Until now the job's path was a bare name, the one that the skeletons use for the
        // picture. Frames are named after their files, so the file must keep that name inside the
        // work folder.
        paths.push_back(work + "/" + job.path);
        jobs.push_back({svg, job.width, paths.back()});
    }
    rasterize(jobs);
    if (!packAtlas(paths, page))
        throw Error(page + " cannot be packed");
}

}  // namespace

void buildFigures(const std::string& script, const std::string& motions, Drawings* drawings,
                  const std::string& work, const std::string& assets) {
    const std::vector<Block> blocks = readBlocks(script);
    Motions common;
    // The motions of the separate file are defined first, then those before the first skeleton,
    // and each block's own last.
    defineMotions(readStatements(motions), {}, true, &common);
    defineMotions(blocks.front().body, {}, false, &common);

    // A figure keeps a pointer to its atlas in here. Adding further atlases to a std::map does not
    // move the existing ones.
    std::map<std::string, AtlasPictures> atlases;
    for (const Block& block : blocks) {
        for (const Heading& heading : block.headings) {
            // Each heading works on a copy, since its values can change what a motion says, and
            // its definitions must not reach the next skeleton.
            Motions own = common;
            defineMotions(block.body, heading.values, false, &own);
            Figure figure(Rig(drawings, heading.drawing), heading.gameScale, readSkins(heading, block.body),
                          &atlases[heading.atlas]);
            forEach(block.body, "play", heading.values, [&](const Words& words) {
                // This comes first because it rejects a statement that lacks the name or the
                // seconds, which are read by index afterwards.
                const Words items = wordsFrom(words, 3);
                const float seconds = toNumber(words[2]);
                figure.addAnimation(words[1], seconds, own.toCues(items, seconds));
            });
            writeFile(assets + "/" + heading.name + ".skel", skeleton::toBinary(figure.getDescription()));
        }
    }
    std::filesystem::create_directories(work);
    for (const auto& [name, pictures] : atlases)
        writeAtlas(pictures, work, engine::format("%s/%s.png", assets.c_str(), name.c_str()));
}

}  // namespace content
