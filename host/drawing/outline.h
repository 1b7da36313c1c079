// How the edge of a shape is drawn. A value. Lengths are in EMU.
#pragma once

#include "host/drawing/fill.h"

#include <optional>

namespace drawing
{

enum class DashType : int {
    Solid = 1,
    Dot = 3,
    Dash,
    DashDot,
    SystemDashDotDot,
    LongDash,
    LongDashDot,
    LongDashDotDot,
    SystemDash = 10,
    SystemDot,
    SystemDashDot,
    Custom = 100,
};
enum class JoinType : int { Round = 0, Bevel, Miter };
enum class LineCap : int { Round = 0, Square, Flat };
enum class CompoundLine : int { Single = 0, Double, ThickThin, ThinThick, Triple };
enum class PenAlignment : int { Center = 0, Inset };
enum class LineEndType : int { None = 0, Triangle, Stealth, Diamond, Oval, Arrow };
enum class LineEndSize : int { Small = 0, Medium, Large };

class Outline
{
public:
    static constexpr int defaultWidth = 9525;
    static constexpr double standardMiterLimit = 8; // widths of the line

    // Absent members are left to the shape's style.
    const std::optional<Fill>& fill() const { return m_fill; }
    void setFill(const std::optional<Fill>& fill) { m_fill = fill; }
    bool hasWidth() const { return m_width >= 0; }
    int width() const { return m_width < 0 ? defaultWidth : m_width; }
    void setWidth(int emu) { m_width = emu; }

    DashType dashType() const { return m_dash.value_or(DashType::Solid); }
    void setDashType(DashType type) { m_dash = type; }
    // Pairs of dash and space in widths of the line, for the kind Custom.
    const QVector<double>& customDash() const { return m_customDash; }
    JoinType joinType() const { return m_join.value_or(JoinType::Round); }
    void setJoinType(JoinType type) { m_join = type; }
    double miterLimit() const { return m_miterLimit; }
    void setMiterLimit(double limit) { m_miterLimit = limit; }
    LineCap endingCap() const { return m_cap.value_or(LineCap::Flat); }
    void setEndingCap(LineCap cap) { m_cap = cap; }
    CompoundLine compoundLine() const { return m_compound.value_or(CompoundLine::Single); }
    void setCompoundLine(CompoundLine compound) { m_compound = compound; }
    PenAlignment alignment() const { return m_alignment.value_or(PenAlignment::Center); }
    void setAlignment(PenAlignment alignment) { m_alignment = alignment; }

    struct End {
        LineEndType type = LineEndType::None;
        LineEndSize width = LineEndSize::Medium;
        LineEndSize length = LineEndSize::Medium;
        bool operator==(const End&) const = default;
    };
    End head() const { return m_head.value_or(End()); } // at the start of the path
    End tail() const { return m_tail.value_or(End()); }
    void setHead(const End& end) { m_head = end; }
    void setTail(const End& end) { m_tail = end; }
    LineEndType headEndType() const { return head().type; }
    LineEndSize headEndWidth() const { return head().width; }
    LineEndSize headEndLength() const { return head().length; }
    LineEndType tailEndType() const { return tail().type; }
    LineEndSize tailEndWidth() const { return tail().width; }
    LineEndSize tailEndLength() const { return tail().length; }

    // True when there is something to see.
    bool isVisible() const { return m_fill && m_fill->kind() != FillType::None; }
    // This one, with what it leaves open taken from the other.
    Outline over(const Outline& base) const;
    Outline withPlaceholder(const Color& color) const;

    bool operator==(const Outline&) const = default;
    bool isEqual(const Outline& other) const { return *this == other; }

    static Outline fromElement(pugi::xml_node ln, const package::Part* part); // "a:ln", or a table's "a:lnL" ...
    // Creates or changes the element with that name; an equal outline makes no edit.
    void writeTo(package::Journal& journal, package::Part& part, pugi::xml_node properties,
                 const char* name = "a:ln") const;

private:
    void writeDash(package::Journal& journal, pugi::xml_node line) const;
    void writeJoin(package::Journal& journal, pugi::xml_node line) const;

    std::optional<Fill> m_fill;
    int m_width = -1;
    std::optional<DashType> m_dash;
    QVector<double> m_customDash;
    std::optional<JoinType> m_join;
    double m_miterLimit = standardMiterLimit;
    std::optional<LineCap> m_cap;
    std::optional<CompoundLine> m_compound;
    std::optional<PenAlignment> m_alignment;
    std::optional<End> m_head;
    std::optional<End> m_tail;
};

} // namespace drawing
