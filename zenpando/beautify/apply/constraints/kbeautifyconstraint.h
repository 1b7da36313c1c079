// What the author of a template allows the shapes of a slide: where they may lie, how large they may be, and which are
// treated alike. Shapes are named by their adjust-layout ids; lengths are twips on the template's slide.
#pragma once

#include <QString>

#include <optional>
#include <variant>
#include <vector>

namespace Json
{
class Value;
}

class KBeautifyConstraint
{
public:
    using Ids = std::vector<int>;

    // A measure of a rectangle; in a series, what its groups have in common.
    enum Measure : int {
        Left = 1,
        Right = 2,
        Top = 4,
        Bottom = 8,
        VerticalCentre = 16,
        HorizontalCentre = 32,
        Width = 64,
        Height = 128,
        FontSize = 512
    };
    enum ValueType : int { Offset = 0, Ratio = 1 };
    enum LayoutType : int { NotAligned = -1, AlignedHorizontally = 0, AlignedVertically = 1 };

    struct AbsoluteRange {
        float minimum = 0;
        float maximum = 0;
    };
    struct RelativeRange {
        float minimum = 0;
        float maximum = 0;
        Ids references; // none: the slide
        int positionType = 0;
        int valueType = Offset;
    };
    using ConstraintValue = std::variant<AbsoluteRange, RelativeRange>;

    // Width, left, right and the x of the centre, or the same downwards.
    struct Axis {
        std::optional<ConstraintValue> size, start, end, centre;
    };
    struct SingleArea {
        Ids ids; // none: the whole slide
        Axis horizontal;
        Axis vertical;
        int serialConstraintIndex = -1; // the series to fit right after it, among those not yet fitted
        int areaTextMark = 0;           // 1: its place is that of its text
        int pictureProcessMark = 0;
    };
    struct SeriesArea {
        std::vector<Ids> groups;
        int positionBits = 0;
        int layoutType = NotAligned;
    };

    // JSON, percent-encoded or plain. Reading ends at the first value of a wrong kind; the areas before it stay.
    explicit KBeautifyConstraint(const QString& tagText);

    std::vector<SingleArea> singleAreaCopies() const { return m_singleAreas; }
    std::vector<SeriesArea> seriesAreaCopies() const { return m_seriesAreas; }

private:
    void parse(const QString& tagText);
    void parseSingleAreas(const Json::Value& list);
    void parseSeriesAreas(const Json::Value& list);
    static std::optional<ConstraintValue> parseConstraintValue(const Json::Value& object);

    std::vector<SingleArea> m_singleAreas;
    std::vector<SeriesArea> m_seriesAreas;
};
