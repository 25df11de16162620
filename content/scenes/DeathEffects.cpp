// The effects of pieces that are hit or cleared, and the trails of coins and bells.

#include "content/scenes/Bursts.h"
#include "engine/particle/ParticleEmitter.h"

namespace content {

namespace {

using namespace flights;
using Names = std::vector<std::string>;

// These four sprays are fixed, while the functions below build the ones whose picture depends on a
// colour. All of them are set up before `source` at the end of the file, because objects of one
// file are initialised in the order of their definitions.
const Spray sparkles{"glint_gold", 4, 44, floating};
const Spray frost{"glint_ice", 4, 40, floating};
const Spray smoke{"puff_white", 4, 52, floating};
const Spray stars{"star_gold", 5, 32, tossed};

// The colour becomes part of the picture's name: shards("ice") asks for "shard_ice". A new colour
// therefore needs a picture of that name.
Spray shards(const std::string& colour, int count = 5) {
    return {"shard_" + colour, count, 42, tossed};
}

// Shares its picture with shards(), but takes 24 in place of 42 and the splashed flight, so a
// burst with both shows one picture in two ways.
Spray chips(const std::string& colour) {
    return {"shard_" + colour, 4, 24, splashed};
}

Spray drops(const std::string& colour, int count = 6) {
    return {"drop_" + colour, count, 19, splashed};
}

Spray leaves(const std::string& colour, int count = 6) {
    return {"leaf_" + colour, count, 40, fluttering};
}

Spray splinters(const std::string& colour, int count = 5) {
    return {"splinter_" + colour, count, 46, tossed};
}

Spray sweets(const std::string& colour) {
    return {"sweet_" + colour, 2, 46, tossed};
}

/// Returns the names PREFIX1 to PREFIXcount.
Names numbered(const std::string& prefix, int count) {
    // numbered("p1_", 4) gives "p1_1" to "p1_4". A count of 0 gives an empty list.
    Names names;
    for (int i = 1; i <= count; i++)
        names.push_back(prefix + std::to_string(i));
    return names;
}

/// One timeline of the scene efx_die_Candy_NAME.
struct Impact {
    // Rows may share a name. They then become timelines of one scene, so their `timeline` values
    // have to differ.
    std::string name;
    Burst burst;
    // Passed on to addBurst(). A row that lists several names has as many as its burst has sprays,
    // so add or remove both together. Rows of one scene use different names, such as "p1_1" and
    // "p2_1".
    Names members = {};
    std::string timeline = "impact";
};

// Fixed rows come first, then the rows that are worked out for each candy colour. deathEffects()
// turns each row into one timeline.
std::vector<Impact> impacts() {
    const Names five = numbered("p", 5);
    std::vector<Impact> table = {
        // The doughnut.
        {"7",
         {"pink",
          {{"crumb_pink", 5, 32, tossed},
           {"sprinkle_yellow", 5, 22, splashed},
           {"sprinkle_blue", 5, 22, splashed}}},
         {"p2", "p3", "p4"}},
        // The hat loses its bow, and then its lid.
        {"7_0_3", {"mint", {leaves("mint", 4), stars, sparkles}}},
        {"7_0_2", {"gold", {shards("gold", 4), stars, sparkles}}},
        {"10_7_1", {"ice", {shards("silver", 7), chips("silver"), drops("yellow"), frost}, 1.1f}},
        // The leaves.
        {"46_0_2", {"green", {leaves("green", 5), leaves("white", 5), drops("yellow")}}},
        {"46_0_1", {"mint", {leaves("mint", 8), drops("green"), sparkles}}},
        {"Puzzle", {"mint", {chips("mint"), drops("white"), sparkles}}},
        {"Box",
         {"gold", {splinters("gold", 4), shards("pink", 3), chips("gold"), drops("pink"), sparkles}},
         five},
        // The snow.
        {"22_0_1",
         {"ice", {smoke, shards("ice", 3), {"flake_ice", 4, 38, fluttering}, drops("white"), frost}},
         five},
        {"Rabbit", {"green", {leaves("green", 8), drops("chocolate"), sparkles}}},
        // The pearl's shell, and the soap.
        {"24_0_1", {"pink", {shards("mint"), {"bubble_ice", 5, 34, floating}, drops("ice"), frost}}},
        {"35_0_2", {"ice", {smoke, {"bubble_ice", 12, 40, floating}, drops("ice")}, 1.5f}},
        // The melon. Its timeline is numbered by the layers that are left.
        {"17",
         {"red", {shards("red"), drops("red", 8), shards("green", 3), drops("chocolate", 4)}},
         numbered("p1_", 4),
         "impact_1"},
        {"17",
         {"green", {shards("green"), chips("green"), drops("red"), leaves("green", 2), sparkles}},
         numbered("p2_", 5),
         "impact_2"},
        {"17",
         {"green", {shards("green"), chips("green"), drops("green"), leaves("green", 4), sparkles}},
         numbered("p3_", 5),
         "impact_3"},
        // The big flower that eats candies.
        {"27", {"orange", {leaves("orange", 10), leaves("mint", 8), sparkles}, 1.8f}, {"p1"}, "impact_1"},
        {"27", {"mint", {leaves("mint", 8), drops("purple")}, 1.5f}, {"p2"}, "impact_2"},
        {"BirdEgg", {"gold", {shards("cream"), chips("cream")}, 0.8f}, {}, "impact_1"},
        {"BirdEgg", {"gold", {leaves("white"), shards("cream", 4)}}, {}, "impact_2"},
        {"NestBig", {"gold", {smoke, splinters("wood", 12), leaves("white", 4), sparkles}, 1.7f}},
        // A small monster's blast covers 3 x 3 cells.
        {"MonsterSmall_1",
         {"orange", {smoke, {"star_gold", 10, 24, splashed}, drops("orange", 10), sparkles}, 2.6f}},
    };
    // The six colours add twelve rows. Number 3 gives "1_3", with the timeline "impact_1" and the
    // members "p1" to "p5", and "7_3", which keeps the default timeline "impact" and names no
    // members.
    for (int number = 1; number <= 6; number++) {
        const std::string colour = candyColour(number), suffix = std::to_string(number);
        const Burst candy{colour,
                          {shards(colour, 3), chips(colour), sweets(colour), drops(colour), sparkles}};
        // The coloured drop flies in two ways here, tossed with 30 and splashed with the 19 of
        // drops(). The shards and the frost stay icy whatever the colour is.
        const Burst jar{colour, {shards("ice", 4), {"drop_" + colour, 6, 30, tossed}, drops(colour), frost}};
        table.push_back({"1_" + suffix, candy, five, "impact_1"});
        table.push_back({"7_" + suffix, jar});
    }
    return table;
}

/// A small monster's other blast, which runs up and down its column as fast as the hits do.
SceneBuilder columnBlast() {
    constexpr int reach = 9;
    constexpr float secondsPerCell = 1.0f / 15;
    SceneBuilder scene;
    const SceneSequence impact = scene.sequence("impact", burstSeconds);
    const SceneNode root = pointRoot(scene);
    // Both passes share one body, which `direction` mirrors. A head starts one cell out, at 90,
    // and reaches 90 * (9 + 1) = 900 after 9 / 15 = 0.6 seconds, so it covers 15 cells a second.
    // The fade starts at 0.45 and lasts 0.15, ending together with the movement. Its times are
    // plain numbers, so they must be adjusted by hand when `reach` or the speed changes.
    for (const float direction : {1.0f, -1.0f}) {
        // The scene starts when the first neighbours are hit.
        const SceneNode head = addGroup(root)
                                   .animate(impact, "position",
                                            change(0, reach * secondsPerCell, position(0, direction * 90),
                                                   position(0, direction * 90 * (reach + 1))))
                                   .animate(impact, "opacity", fadeOut(0.45f, 0.15f));
        // The streak trails its head by 130, on the side opposite to the movement. The negative
        // vertical scale turns the picture over for the head that runs down.
        addPicture(head, sheets::effects, "efx_streak.png", 0, -direction * 130)
            .set("scale", scaleLock(2.2f, direction * 2.4f))
            .set("color", color3(255, 220, 120));
        // Two full turns, spread over the whole length of the timeline.
        addPicture(head, sheets::effects, "burst_flash_gold.png")
            .animate(impact, "rotation", change(0, burstSeconds, degrees(0), degrees(720)));
    }
    addBurst(root, impact, {"gold", {stars, sparkles}, 1.4f}, numbered("p", 2));
    return scene;
}

/// A bubble pops into droplets, which the game scatters.
SceneBuilder bubblePop() {
    constexpr int dropletCount = 11;
    SceneBuilder scene;
    const SceneNode root = pointRoot(scene, "EfxPaperDie");
    // The film and the droplets rest at scale 0, so nothing shows until one of the timelines
    // plays.
    const SceneNode film = addPicture(root, sheets::effects, "burst_ring_ice.png", 0, 0, 0);
    std::vector<SceneNode> droplets;
    for (const std::string& name : numbered("b", dropletCount))
        droplets.push_back(
            addPicture(root, sheets::effects, "burst_bubble_ice.png", 0, 0, 0).member(name, ofRoot));

    // The three timelines move the same nodes. The film does the same in each; only the droplets'
    // sizes and end times vary.
    for (int variant = 1; variant <= 3; variant++) {
        const SceneSequence impact = scene.sequence("impact_" + std::to_string(variant), 0.75f);
        film.animate(impact, "scale", change(0, 0.2f, scaled(0.65f), scaled(1.05f), EasingType::CubicOut))
            .animate(impact, "opacity", fadeOut(0.05f, 0.15f));
        for (int i = 0; i < dropletCount; i++) {
            // The remainder runs from 0 to 4, so sizes go from 0.3 to 0.82. Droplet 6 in variant 1
            // has 7 % 5 = 2 and gets 0.56.
            const float size = 0.3f + 0.13f * static_cast<float>((i + variant) % 5);
            // The product is taken before the remainder: droplet 6 in variant 1 has 12 % 11 = 1
            // and starts to vanish at 0.285. As 11 shares no factor with the multipliers 2, 3 and
            // 4, no two droplets of a variant vanish at once. The latest starts at 0.6 and is gone
            // at 0.72, within the timeline's 0.75 seconds. Another `dropletCount` can break both
            // properties.
            const float end = 0.25f + 0.035f * static_cast<float>(i * (variant + 1) % dropletCount);
            droplets[i].animate(impact, "scale", popIn(0, 0.12f, size) + popOut(end, 0.12f, size));
        }
    }
    return scene;
}

/// The sparkles behind a coin or a bell on its way to the goal.
SceneBuilder trail(bool isCoin) {
    constexpr Flight drifting{55, 180, -120, 0.55f, 120, 0};
    const Spray sprays[] = {{"glint_gold", 20, 68, drifting},
                            {"star_gold", 9, 34, drifting},
                            {"drop_yellow", 14, 16, drifting},
                            {isCoin ? "glint_gold" : "flake_ice", 8, 38, drifting}};
    SceneBuilder scene;
    // With cascading on, the root's opacity also applies to its children, so the whole trail can
    // be faded through one node.
    const SceneNode root = pointRoot(scene).set("cascadeOpacityEnabled", check(true));
    // The names follow the number of sprays, from "tail_particle1" to "tail_particle4", so the
    // loop can index both lists alike.
    const Names members = numbered("tail_particle", std::size(sprays));
    for (size_t i = 0; i < members.size(); i++) {
        // The emitter never stops by itself. Emitting `count` particles per lifetime keeps about
        // `count` of them alive at any moment, since new ones replace those that expire.
        addSpray(root, sprays[i])
            .member(members[i], ofRoot)
            .set("duration", floatValue(engine::ParticleEmitter::endless))
            .set("emissionRate", floatValue(static_cast<float>(sprays[i].count) / drifting.life));
    }
    // The bell's scene gets no timeline at all, so "goal_low" can be played on the coin's scene
    // only.
    if (isCoin)
        addFlash(root, scene.sequence("goal_low", burstSeconds), "gold");
    return scene;
}

Scenes deathEffects() {
    Scenes scenes;
    std::map<std::string, SceneNode> roots;
    for (const Impact& impact : impacts()) {
        SceneBuilder& scene = scenes["efx_die_Candy_" + impact.name];
        // The root is made once per name and kept, so that later rows with this name, such as the
        // three of "17", add their bursts to the same root instead of making a second one.
        if (!roots.contains(impact.name))
            roots.emplace(impact.name, pointRoot(scene));
        addBurst(roots.at(impact.name), scene.sequence(impact.timeline, burstSeconds), impact.burst,
                 impact.members);
    }
    // These names must not occur in the table: emplace() leaves an existing entry as it is and
    // would drop the new scene.
    scenes.emplace("efx_die_Candy_MonsterSmall_2", columnBlast());
    scenes.emplace("efx_die_Paper_1", bubblePop());
    scenes.emplace("goal_coin", trail(true));
    scenes.emplace("goal_bell", trail(false));
    return scenes;
}

// Hands the function over during static initialisation. It stands last so that the sprays above
// exist even if the function is called at once.
const SceneSource source(deathEffects);

}  // namespace

}  // namespace content
