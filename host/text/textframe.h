// The automation door to a text: ranges, fonts and paragraph formats, in points. All are values that look
// their text up again at each call.
#pragma once

#include "host/base/result.h"
#include "host/drawing/effects.h"
#include "host/drawing/fill.h"
#include "host/drawing/outline.h"

#include <QRectF>
#include <QString>

class Shape;

namespace text
{
class TextBody;
struct TextSpan;
} // namespace text

class TextRange;

// Values of all characters of a range; -2 (size -2.0, name empty) when they differ.
class Font
{
public:
    Font(text::TextBody* body, int start, int length);

    float size() const; // as shown: shrunk text answers the smaller size
    HRESULT setSize(float points);
    QString name() const;                 // a face, never a theme reference
    HRESULT setName(const QString& name); // "+mj-lt", "+mn-ea" ... make a theme reference
    QString eastAsianName() const;
    HRESULT setEastAsianName(const QString& name);
    enum Script { Latin = 0, EastAsian = 1 };
    enum ThemeFont : quint32 { OwnFace = 0, MajorFont = 0x10000, MinorFont = 0x20000 };
    quint32 themeReference(Script script) const;
    int bold() const;
    HRESULT setBold(bool on);
    int italic() const;
    HRESULT setItalic(bool on);
    int underline() const;
    HRESULT setUnderline(bool on);
    int shadow() const;
    drawing::Fill fill() const;
    HRESULT setFill(const drawing::Fill& fill);
    drawing::Color color() const;
    HRESULT setColor(const drawing::Color& color);
    drawing::Color highlight() const; // invisible when there is none; an invisible one takes it away
    HRESULT setHighlight(const drawing::Color& color);
    drawing::Outline line() const;
    HRESULT setLine(const drawing::Outline& line);
    drawing::Effects effects() const;
    HRESULT setEffects(const drawing::Effects& effects);

private:
    text::TextBody* m_body;
    int m_start;
    int m_length;
};

enum Alignment : int { AlignMixed = -2, AlignLeft = 1, AlignCenter = 2, AlignRight = 3, AlignJustify = 4 };
enum BulletKind : int { BulletMixed = -2, BulletNone = 0, BulletCharacter = 1, BulletNumbered = 2, BulletPicture = 3 };

class ParagraphFormat
{
public:
    ParagraphFormat(text::TextBody* body, int start, int length);

    int alignment() const;
    HRESULT setAlignment(int alignment);
    int level() const; // 1 to 9
    HRESULT setLevel(int level);
    float leftIndent() const;
    HRESULT setLeftIndent(float points);
    float firstLineIndent() const;
    HRESULT setFirstLineIndent(float points);
    int lineRule() const; // -1 = spacing counts lines, 0 = points; the same for before and after
    HRESULT setLineRule(bool lines);
    float spaceWithin() const;
    HRESULT setSpaceWithin(float value);
    int ruleBefore() const;
    HRESULT setRuleBefore(bool lines);
    float spaceBefore() const;
    HRESULT setSpaceBefore(float value);
    int ruleAfter() const;
    HRESULT setRuleAfter(bool lines);
    float spaceAfter() const;
    HRESULT setSpaceAfter(float value);
    int bulletKind() const;
    HRESULT setBulletKind(int kind);
    QString bulletCharacter() const;
    HRESULT setBulletCharacter(const QString& character);

private:
    text::TextBody* m_body;
    int m_start;
    int m_length;
};

// A stretch of text. "start" reads from 1; paragraphs and lines take a span so counted and answer what it touches;
// only characters() counts from 0. The text leaves out the final mark.
class TextRange
{
public:
    TextRange() = default;
    TextRange(text::TextBody* body, int start, int length); // from 0

    bool isNull() const { return !m_body; }
    QString text() const;
    HRESULT setText(const QString& text); // keeps the first run's and paragraph's format
    int start() const;
    int length() const;
    int count() const; // of the paragraphs, lines or runs that it was made from; else 1

    TextRange paragraphs(int start = 1, int length = -1) const;
    int paragraphCount() const;
    TextRange paragraph(int number) const; // from 1
    TextRange lines(int start = 1, int length = -1) const;
    int lineCount() const;
    TextRange line(int number) const;
    TextRange runs(int start = 1, int length = -1) const;
    int runCount() const;
    TextRange run(int number) const;
    TextRange characters(int start, int length = -1) const; // from 0

    Font font() const;
    ParagraphFormat paragraphFormat() const;
    float boundLeft() const; // points, on the page
    float boundTop() const;
    float boundWidth() const;
    float boundHeight() const;
    HRESULT remove();

    text::TextBody* body() const { return m_body; }

private:
    enum class Item { Paragraph, Line, Run };
    int at(Item item, int position) const;
    text::TextSpan span(Item item, int number) const;
    TextRange spanned(int start, int length, Item item) const;
    TextRange numbered(int number, Item item) const;
    int countOf(Item item) const;

    text::TextBody* m_body = nullptr;
    int m_start = 0;
    int m_length = 0;
    int m_count = 1;
};

enum TextAnchor : int { AnchorTop = 1, AnchorMiddle = 3, AnchorBottom = 4 };
enum TextFit : int { FitNone = 0, FitGrowShape = 1, FitShrinkText = 2 };

class TextFrame
{
public:
    explicit TextFrame(text::TextBody* body = nullptr)
        : m_body(body)
    {
    }

    bool isNull() const { return !m_body; }
    int hasText() const; // prompts are no text
    TextRange textRange() const;
    int anchor() const;
    HRESULT setAnchor(int anchor);
    int horizontalAnchor() const;
    HRESULT setHorizontalAnchor(bool centred);
    int orientation() const; // 1 horizontal; others vertical
    HRESULT setOrientation(int orientation);
    int autoSize() const;
    HRESULT setAutoSize(int fit);
    float marginLeft() const;
    float marginTop() const;
    float marginRight() const;
    float marginBottom() const;
    HRESULT setMargins(float left, float top, float right, float bottom);
    int wordWrap() const;
    HRESULT setWordWrap(bool wrap);
    int columnCount() const;
    HRESULT setColumnCount(int count);
    int overflows() const; // -1 when the text is larger than the frame less its margins

    text::TextBody* body() const { return m_body; }

private:
    text::TextBody* m_body;
};
