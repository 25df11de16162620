/*
 * Loads skeletons through a cache of live data and chains their animations: when one ends, the
 * completion listener asks the owner for the next and plays it.
 */
#include "Classes/pieces/Figure.h"

#include <map>
#include <utility>

#include "engine/base/WeakPtr.h"
#include "skeleton/SkeletonData.h"

using engine::WeakPtr;

Figure* Figure::create(const std::string& name, const std::string& atlas, float scale) {
    // Weak pointers let the data go with its last figure. The scale is in the key because it is
    // applied to the data at loading.
    static auto& dataInUse = *new std::map<std::pair<std::string, float>, WeakPtr<skeleton::SkeletonData>>();
    WeakPtr<skeleton::SkeletonData>& data = dataInUse[{name, scale}];
    Figure* const figure = engine::create<Figure>();
    if (data)
        figure->initWithData(data.get());
    else if (figure->initWithBinaryFile(name + ".skel", atlas + ".atlas", scale))
        data = figure->getSkeletonData();
    return figure;
}

void Figure::play(const std::string& animation) {
    setAnimation(0, animation, false);
}

void Figure::followWith(engine::Trackable* owner, NextAnimation next) {
    setCompleteListener(
        [this, owner = WeakPtr(owner), next = std::move(next)](int, const std::string& ended) {
            // Cleared first, so that an animation that `next` starts itself is not wiped out.
            clearTracks();
            if (!owner)
                return;
            if (const std::string animation = next(ended); !animation.empty())
                play(animation);
        });
}
