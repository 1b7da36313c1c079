// Describes one shape as JSON for the recognition services: place, kind, tags, look, text, and what tables, charts,
// groups and embedded objects hold. Lengths are points on the page. Made for one shape and one export; nothing in the
// document changes.
#pragma once

#include "host/base/result.h"
#include "host/text/textframe.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QMap>

#include <vector>

class Shape;

class ShapeJsonExporter
{
public:
    struct Options {
        bool isOnLastSlide = false;    // words of thanks stay readable there
        bool maskText = true;          // see TextInfoHelper
        bool rawText = false;          // exactly as it is
        bool includeEmptyText = false; // frames without text, too; empty placeholders say what they ask for
        bool keepEmptyParagraphs = false;
        bool filterDecorations = false; // no lines, textless shapes and sounds; only tags of units
        QMap<int, QString> unitTypes;   // by shape id: they hold in place of the shapes' own
    };
    ShapeJsonExporter(Shape* shape, const Options& options);

    // Failure: leave the shape out. minParagraphs: the first paragraph is repeated until there are as many; -1 for
    // none.
    HRESULT exportSlideShapesJson(QJsonObject* out, int minParagraphs = -1);
    bool hasDiagram() const { return m_hasDiagram; } // the shape, or a member of it, is part of one

    // Only the paragraphs. The factors scale all places and lengths.
    struct Scale {
        float x = 1;
        float y = 1;
    };
    HRESULT exportShapeText(QJsonArray* out, int minParagraphs, Scale scale) const;
    // The same, measured in the shape: from its corner, before it is turned. The words go out as they are.
    HRESULT exportLayoutText(QJsonArray* out, Scale scale) const;

    // What ends in a paragraph mark or a line break.
    struct Line {
        QString text;
        int start = 0;
        bool isInEmptyText = false;
    };
    static std::vector<Line> linesOf(QString text);

private:
    enum class Measure { OnPage, InShape };

    QJsonObject common(Shape& shape);
    QJsonObject tagsOf(Shape& shape);
    QJsonArray groupMembers();
    bool exportContent(Shape& shape, QJsonObject& json, int minParagraphs) const;
    bool exportObject(const Shape& shape, QJsonObject& json) const;
    QJsonArray cellRanges(Shape& shape) const;

    QJsonObject textAttribute(const TextFrame& frame) const;
    HRESULT exportText(const Shape& shape, QJsonArray* out, int minParagraphs, Scale scale, Measure measure) const;
    QJsonObject exportLine(const Shape& shape, const TextRange& whole, const Line& line, Scale scale,
                           Measure measure) const;
    HRESULT exportInheritedText(const Shape& shape, QJsonArray* out, Scale scale) const;
    QJsonArray cellParagraphs(const Shape& table, const QString& text) const;
    QJsonObject lineText(const Shape& shape, const Line& line) const;

    Shape* m_shape;
    Options m_options;
    bool m_hasDiagram = false;
};
