/*
 * Turns property lists of Bezier points into lists of positions or into movement actions, and
 * starts particle effects. Both readers go through preReadBezierPlist, which resolves the numbers
 * of each curve into points; a segment then runs from one point's anchor over its outgoing handle
 * and the next point's incoming handle to the next anchor. The position reader samples these
 * segments with getPointVector, while the action reader leaves the movement to bezierTo.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/animation/Action.h"
#include "engine/data/PropertyList.h"
#include "engine/nodes/Particles.h"
#include "framework/nodes/QzBase.h"

namespace {

Vec2 pointFrom(const std::string& text)
{
    Vec2 point;
    QzUtils::parsePositionString(text, point.x, point.y);
    return point;
}

const ValueList& member(const ValueMap& file, std::string_view key)
{
    // Static, because a reference to it is returned when the key is missing; callers then loop
    // over nothing.
    static const ValueList none;
    const auto found = file.find(key);
    return found == file.end() ? none : found->second.list();
}

Vec2 onCurve(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t)
{
    const float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

} // namespace

// The file has a table of points, and curves that run through some of them by number.
std::vector<std::vector<QzUtils::BezierPoint>> QzUtils::preReadBezierPlist(const std::string& file)
{
    const ValueMap path = PropertyList::readMap(file);
    std::vector<BezierPoint> table;
    for (const Value& entry : member(path, "points")) {
        std::vector<std::string> parts;
        split(entry.asText(), "|", parts);
        // An entry with fewer than three pieces is filled up with empty texts, which pointFrom
        // turns into default points, so the three accesses below stay in range.
        parts.resize(3);
        table.push_back({pointFrom(parts[0]), pointFrom(parts[1]), pointFrom(parts[2])});
    }
    std::vector<std::vector<BezierPoint>> curves;
    for (const Value& entry : member(path, "curves")) {
        std::vector<int> numbers;
        parseIntString(entry.asText(), numbers);
        // The curve is added before its numbers are checked. Numbers outside the table are
        // dropped, but even a curve left empty keeps its place, so results line up with the list
        // in the file.
        std::vector<BezierPoint>& curve = curves.emplace_back();
        for (const int number : numbers)
            if (number >= 0 && number < static_cast<int>(table.size())) curve.push_back(table[number]);
    }
    return curves;
}

std::vector<std::vector<Vec2>> QzUtils::readBezierPonitsFromPlist(const std::string& file, int spacing, int samples)
{
    std::vector<std::vector<Vec2>> result;
    for (const std::vector<BezierPoint>& curve : preReadBezierPlist(file)) {
        std::vector<Vec2>& points = result.emplace_back();
        if (curve.size() < 2) continue;
        for (std::size_t i = 1; i < curve.size(); ++i)
            getPointVector(points, curve[i - 1].anchor, curve[i - 1].handleOut, curve[i].handleIn, curve[i].anchor,
                           spacing, samples);
        // getPointVector leaves out the end of each segment, which keeps joints from appearing
        // twice; only the very last anchor has to be added here.
        points.push_back(curve.back().anchor);
    }
    return result;
}

std::vector<Action*> QzUtils::readBezierActionPlist(const std::string& file, float duration, bool closed)
{
    std::vector<Action*> actions;
    for (const std::vector<BezierPoint>& curve : preReadBezierPlist(file)) {
        std::vector<Action*> steps;
        // bezierTo is given no starting point, so the node is first put on the first anchor.
        if (!curve.empty()) steps.push_back(act::place(curve.front().anchor));
        for (std::size_t i = 1; i < curve.size(); ++i) {
            // A closed curve leads back to its start instead of to its last point.
            const bool back = closed && i + 1 == curve.size();
            const BezierPoint &from = back ? curve[i] : curve[i - 1], &to = back ? curve.front() : curve[i];
            // The duration holds for one segment, not for the curve: four points at duration 2
            // take 6.
            steps.push_back(act::bezierTo(duration, from.handleOut, to.handleIn, to.anchor));
        }
        actions.push_back(act::sequence(steps));
    }
    return actions;
}

void QzUtils::getPointVector(std::vector<Vec2>& points, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, int spacing, int samples)
{
    const int steps = std::max(samples, 2);
    float length = 0;
    for (int i = 1; i < steps; ++i) {
        const auto at = [&](int step) { return onCurve(p0, p1, p2, p3, static_cast<float>(step) / steps); };
        length += at(i).distance(at(i - 1));
    }
    // A length of 95 at spacing 10 gives 9 points, at t = 0, 1/9 and so on up to 8/9. They are
    // even in t, not in distance. If the length is below the spacing, count is 0 and the loop with
    // its division does not run.
    const int count = static_cast<int>(length / std::max(spacing, 1));
    for (int i = 0; i < count; ++i) points.push_back(onCurve(p0, p1, p2, p3, static_cast<float>(i) / count));
}

Particles* QzUtils::playParticle(const std::string& file, Node* parent, int zOrder, bool autoRemove,
                                 const ParticlePlace& place)
{
    // The caller gets null when the effect cannot be created, and the parent is then left
    // untouched.
    auto* particles = create<Particles>(file);
    if (!particles) return nullptr;
    particles->setRemovesWhenFinished(autoRemove);
    if (place.atCentre) {
        // A QzBase parent supplies its own content rectangle; for other nodes the rectangle is
        // made from the content size.
        QzBase* base = QzBase::convertToQzBase(parent);
        particles->setPosition((base ? base->getContentRectInNode() : Rect({}, parent->contentSize())).center());
    } else {
        particles->setPosition(place.position);
    }
    particles->setScale(place.scale);
    particles->setRotation(place.rotation);
    particles->setName(file);
    parent->addChild(particles, zOrder);
    return particles;
}
