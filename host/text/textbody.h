// The text of a shape, table cell or notes page. Offsets count from 0 in UTF-16; each paragraph ends in one mark
// (U+000D), U+000B breaks a line. An empty body has length 1: its final mark.
#pragma once

#include "host/base/result.h"
#include "host/text/propertyset.h"

#include <QRectF>
#include <QString>

#include <pugixml.hpp>

#include <memory>
#include <vector>

class SlideBase;

namespace drawing
{
class AbstractShape;
}

namespace text
{

class TextLayout;
struct FrameStyle;

struct TextSpan {
    int start = 0;
    int length = 0;
};

struct NumberingList {
    int style = 0; // see numbering.h
    int start = 1;

    bool operator==(const NumberingList&) const = default;
};

class TextBody
{
public:
    // The node is the a:txBody or p:txBody; it may be missing as long as nothing was written.
    TextBody(drawing::AbstractShape& owner, pugi::xml_node node, pugi::xml_node cell = {});
    ~TextBody();
    void dropCaches(); // the shape is gone for good, but somebody may still know the address

    drawing::AbstractShape& owner() const;
    pugi::xml_node cell() const; // the a:tc when it is a table cell's text
    pugi::xml_node node() const;
    bool isPrompt() const; // placeholders of layouts and masters

    int length() const; // the final mark included
    QString text(int start = 0, int length = -1) const;
    bool hasText() const; // false for prompts and blank bodies

    int paragraphCount() const;
    TextSpan paragraph(int number) const; // from 0, with its mark
    bool isBlank(int number) const;       // a paragraph without words
    int paragraphAt(int position) const;
    int runCount() const;
    TextSpan run(int number) const;
    int runAt(int position) const;

    HRESULT insert(int position, const QString& text, const PropertySet* runFormat = nullptr);
    HRESULT remove(int position, int length);
    HRESULT replace(int position, int length, const QString& text); // in the format of the first replaced character
    HRESULT setText(const QString& text);
    HRESULT copyFrom(const TextBody& other);
    // A stretch of one paragraph of another body, as it is written there: formats, links and fields.
    HRESULT insertCopy(int position, const TextBody& other, TextSpan span);

    PropertySet runProperties(int position) const;
    PropertySet paragraphProperties(int position) const;
    // mode: 2 = values missing in the set are cleared; all others apply the set's own values only.
    HRESULT apply(const PropertySet& set, int start, int length, int mode = 0);

    // Margins, anchor, direction, wrapping, columns and fit mode. Setting writes what differs and fits again.
    const FrameStyle& frameStyle() const;
    double shownFontScale() const; // below 1 while text is shrunk to fit
    HRESULT setFrameStyle(const FrameStyle& style);

    int numberingListCount() const;
    NumberingList numberingList(int index) const;
    int addNumberingList(int at, int style, int start);
    HRESULT takeNumberingLists(const TextBody& other);

    const TextLayout& layout() const; // of the current text, made anew only when stale
    // As a slide shows the text of its master or layout: with the slide's number. Valid until the next call.
    const TextLayout& layoutOn(const SlideBase* page) const;
    // What an edit view shows in an empty placeholder of a slide; null for all others.
    const TextLayout* promptLayout() const;
    // Fits text and shape to each other again. To be called inside each change of the shape's size.
    HRESULT layoutNow();
    QRectF outerRectangle() const; // the frame less its margins; twips, from the shape's corner
    QRectF textRectangle() const;  // what the text takes

private:
    struct Private;
    std::unique_ptr<Private> d;
};

} // namespace text
