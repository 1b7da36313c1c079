// The characters of a body and the nodes that hold them, read from the tree.
#pragma once

#include <QString>

#include <pugixml.hpp>

#include <vector>

namespace text
{

struct TextPiece {
    enum Kind {
        Run,
        Break,
        Field,
        Foreign, // a formula and the like: shown and removed whole
    };
    Kind kind = Run;
    pugi::xml_node node;
    int start = 0; // in the body
    QString text;

    int end() const { return start + text.size(); }
};

struct TextParagraph {
    pugi::xml_node node; // null while the body has nothing written
    int start = 0;
    int length = 1; // with the mark
    std::vector<TextPiece> pieces;

    int end() const { return start + length; }
    int mark() const { return start + length - 1; }
    QString text() const; // without the mark
};

struct TextContent {
    std::vector<TextParagraph> paragraphs; // at least one
    int length = 1;
    bool hasSlideNumber = false;

    static TextContent read(pugi::xml_node body, int slideNumber); // 0 = show what is stored
    int paragraphAt(int position) const;
    QString text() const; // with all marks
};

} // namespace text
