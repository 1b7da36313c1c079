// What holds for a shape of the slide, or a cell, where it says nothing itself: by its layout, its master, or the deck.
#pragma once

#include "service/package/theme.h"

#include <QRectF>

#include <vector>

class Inheritance
{
public:
    Inheritance(const SlideFile& file, const pugi::xml_node& shape);

    QRectF box() const;
    QColor fill(const Theme& theme) const;    // invalid when nothing is said, clear for none
    QColor outline(const Theme& theme) const; // the same; without its style
    pugi::xml_attribute ofFrame(const char* attribute) const;
    pugi::xml_attribute ofParagraph(const pugi::xml_node& paragraph, const char* attribute) const;
    double spacingOf(const pugi::xml_node& paragraph) const;  // of its lines, against the usual; 1 for exact points
    double spaceAbove(const pugi::xml_node& paragraph) const; // in points
    double spaceBelow(const pugi::xml_node& paragraph) const;
    pugi::xml_node bulletOf(const pugi::xml_node& paragraph) const; // "a:buNone", "a:buChar", ...; null for none
    QColor inkOfBullet(const pugi::xml_node& paragraph, const Theme& theme) const; // invalid for that of its words

    // A run is any child of a paragraph.
    pugi::xml_attribute ofRun(const pugi::xml_node& run, const char* attribute) const;
    double sizeOf(const pugi::xml_node& run) const;                                  // points, as it is shown
    QString faceOf(const pugi::xml_node& run, const char* script = "a:latin") const; // or "a:ea"
    QColor inkOf(const pugi::xml_node& run, const Theme& theme) const;

    // Writes what the shape inherits into it. It is no placeholder any more, and looks the same on any layout. Colour
    // and faces of its letters come along only when it stays with its theme.
    void standAlone(bool staysWithTheme = false);

private:
    double spaceAt(const char* side, const pugi::xml_node& paragraph) const;
    std::vector<pugi::xml_node> paragraphSources(const pugi::xml_node& paragraph) const; // the nearest first
    std::vector<pugi::xml_node> runSources(const pugi::xml_node& run) const;
    void writeOut(pugi::xml_node paragraph) const;
    void writeOutInkAndFaces(const pugi::xml_node& run) const;

    std::vector<pugi::xml_node> m_shapes; // itself, and the placeholders behind it
    pugi::xml_node m_styles;
};

// "title", "subTitle", "footer" or "body"; empty for a shape that is no placeholder.
QString placeholderKind(const pugi::xml_node& shape);
