/*
 * Converts stored positions and sizes to points in two steps. Each axis is first resolved by its
 * own unit, so x may be a percentage while y is in points. For positions, the result is then
 * measured from the chosen corner.
 */
#include "lumora/reader/AbsoluteLayout.h"

#include "lumora/reader/ORVReader.h"

namespace lumora {
namespace {

float absoluteCoordinate(float scale, float value, PositionUnit unit, float container) {
    switch (unit) {
        case PositionUnit::Points:
            return value * ORVReader::getResolutionScale();
        case PositionUnit::ScaledPoints:
            return value * scale * ORVReader::getResolutionScale();
        case PositionUnit::Percent:
            // The resolution scale is left out, because the container's size already decides the
            // result: 25 in a container 400 wide gives 100.
            return value * container / 100;
    }
    return 0;
}

float absoluteLength(float scale, float value, SizeUnit unit, float container) {
    switch (unit) {
        case SizeUnit::Points:
            return value * ORVReader::getResolutionScale();
        case SizeUnit::ScaledPoints:
            return value * scale * ORVReader::getResolutionScale();
        case SizeUnit::Percent:
            return value * container / 100;
        case SizeUnit::ParentMinusPoints:
            // Only the stored value is scaled, not the container. With a container of 300, a value
            // of 20 and a resolution scale of 2, the length is 260.
            return container - value * ORVReader::getResolutionScale();
        case SizeUnit::ParentMinusScaledPoints:
            return container - value * scale * ORVReader::getResolutionScale();
    }
    return 0;
}

}  // namespace

engine::Vec2 getAbsolutePosition(float scale, engine::Vec2 point, PositionReferenceCorner corner,
                                 PositionUnit xUnit, PositionUnit yUnit, const engine::Size& container) {
    const float x = absoluteCoordinate(scale, point.x, xUnit, container.width);
    const float y = absoluteCoordinate(scale, point.y, yUnit, container.height);
    // For a 400 by 300 container, a resolved offset of (10, 20) from TopRight becomes (390, 280).
    // BottomLeft and unknown corners keep the offset as it is.
    switch (corner) {
        case PositionReferenceCorner::BottomLeft:
            break;
        case PositionReferenceCorner::TopLeft:
            return {x, container.height - y};
        case PositionReferenceCorner::TopRight:
            return {container.width - x, container.height - y};
        case PositionReferenceCorner::BottomRight:
            return {container.width - x, y};
    }
    return {x, y};
}

engine::Size getAbsoluteSize(float scale, const engine::Size& size, SizeUnit widthUnit, SizeUnit heightUnit,
                             const engine::Size& container) {
    return {absoluteLength(scale, size.width, widthUnit, container.width),
            absoluteLength(scale, size.height, heightUnit, container.height)};
}

}  // namespace lumora
