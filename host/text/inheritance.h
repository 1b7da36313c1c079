// What a text takes from elsewhere: lists of its own body, placeholders of layout and master, the master's text styles,
// the shape's style, the table's style, the presentation's defaults.
#pragma once

#include "host/text/textstyle.h"

#include <pugixml.hpp>

#include <array>
#include <memory>

class Shape;

namespace drawing
{
class AbstractShape;
} // namespace drawing

namespace text
{

constexpr int levelCount = 9;

class Inheritance
{
public:
    // The body may be null, the cell too.
    Inheritance(const drawing::AbstractShape& shape, pugi::xml_node body, pugi::xml_node cell);

    // What characters and paragraphs of a level look like without values of their own.
    const std::shared_ptr<const PropertySet::Values>& run(int level) const;
    const std::shared_ptr<const PropertySet::Values>& paragraph(int level) const;
    const FrameStyle& frame() const { return m_frame; }

    // Grows when anything changes that the text takes from layouts, masters and themes.
    static quint64 revision(const drawing::AbstractShape& shape);

    // What the table's style says about a cell's text; asked again after each edit of the table.
    static PropertySet::Values valuesOfTable(const drawing::AbstractShape& cell);
    const PropertySet::Values& styleValues() const { return m_styleValues; }

private:
    struct Source {
        pugi::xml_node levels; // a:lstStyle, p:titleStyle, p:defaultTextStyle ...
        const package::Part* part = nullptr;
    };
    void readFrame(const std::vector<pugi::xml_node>& bodies, pugi::xml_node cell);
    PropertySet::Values merged(PropertySet::Kind kind, int level) const;

    std::vector<Source> m_sources; // the strongest first
    size_t m_styleBefore = 0;      // the style's values stand before the source with this number
    PropertySet::Values m_styleValues;
    FrameStyle m_frame;
    mutable std::array<std::shared_ptr<const PropertySet::Values>, levelCount> m_runs;
    mutable std::array<std::shared_ptr<const PropertySet::Values>, levelCount> m_paragraphs;
};

// The shape of the table that a cell belongs to; null for other shapes.
Shape* tableShapeOf(const drawing::AbstractShape& cell);

} // namespace text
