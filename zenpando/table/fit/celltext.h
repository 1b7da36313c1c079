// The text of a cell as it would look in another format and width. Nothing is edited. Lengths are points.
#pragma once

#include <QString>

#include <map>
#include <memory>
#include <optional>
#include <vector>

class Shape;

namespace text
{
struct TextLayoutInput;
}

// All letters of the text take it.
struct CellLook {
    double size = 0;
    std::optional<bool> bold; // else as heavy as each is
    double spacing = 0;       // between letters
    QString face;             // else each keeps its own; the same in all looks that a text is asked about
};

class CellText
{
public:
    explicit CellText(const Shape& cell);
    CellText(CellText&&) noexcept;
    ~CellText();

    int letters() const { return m_letters; }
    bool hasBullets() const { return m_hasBullets; }

    double width(const CellLook& look) const;      // of the longest paragraph in one line
    double widestWord(const CellLook& look) const; // every ideograph counts as one
    double height(const CellLook& look, double width) const;
    bool wraps(const CellLook& look, double width) const; // takes more than one line
    int lines(const CellLook& look, double width) const;
    // The width by the kinds of its letters alone, whatever the face.
    double estimateTextWidth(const CellLook& look) const;

private:
    // Of a text that isn't wrapped, with letters of one size and no room between them. All else follows from it.
    struct Natural {
        struct Piece {
            double width = 0;
            int letters = 0;
            double indent = 0;

            double at(const CellLook& look) const;
        };
        std::vector<Piece> lines;
        std::vector<Piece> words;
        double lineHeight = 0;
        int lineCount = 1;
    };

    text::TextLayoutInput inputWith(const CellLook& look, double width) const;
    const Natural& natural(const CellLook& look) const;
    double heightOfLines(const CellLook& look, double width) const;

    std::unique_ptr<text::TextLayoutInput> m_input;
    int m_letters = 0;
    bool m_hasBullets = false;
    bool m_isVertical = false;
    mutable std::map<std::optional<bool>, Natural> m_natural;
    mutable std::map<std::tuple<double, std::optional<bool>, int>, double> m_heights;
};
