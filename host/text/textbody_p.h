// What reading, editing and fitting of a body share.
#pragma once

#include "host/text/inheritance.h"
#include "host/text/textbody.h"
#include "host/text/textcontent.h"
#include "host/text/textlayout.h"
#include "host/text/textlayoutinput.h"

#include <functional>
#include <optional>

namespace text
{

struct TextBody::Private {
    Private(drawing::AbstractShape& owner, pugi::xml_node cell);

    drawing::AbstractShape& owner;
    pugi::xml_node cell;

    pugi::xml_node node() const;
    package::Part& part() const;
    package::Journal& journal() const;

    // --- read from the tree when the shape has changed ---
    const TextContent& content() const;
    const std::vector<TextSpan>& runs() const; // neighbours with equal looks are one
    const Inheritance& inheritance() const;
    const drawing::ThemeFontScheme* fonts() const;
    PropertySet paragraphSet(const TextParagraph& paragraph) const;
    PropertySet runSet(pugi::xml_node properties, int level) const;
    std::shared_ptr<const std::vector<LayoutParagraph>> layoutParagraphs(const TextContent& content) const;

    // --- layout ---
    QRectF area() const; // where the shape's form lets text stand
    TextLayoutInput layoutInput() const;
    const TextLayout& layout() const;
    const TextLayout& layoutOn(const SlideBase& page) const;
    const TextLayout& promptLayout() const;
    std::unique_ptr<TextLayout> fittingLayout(TextLayoutInput input, double& fontScale) const;
    double shownFontScale() const;

    // --- edits ---
    // Runs the edit as one change, then fits shape and text to each other.
    HRESULT change(const std::function<HRESULT()>& edit);
    pugi::xml_node ensureNode(); // with one paragraph at least
    HRESULT applyToRuns(const PropertySet& set, int start, int end, bool clearMissing);
    HRESULT applyToParagraphs(const PropertySet& set, int start, int end, bool clearMissing);
    HRESULT fit();
    HRESULT growShape();
    HRESULT shrinkText();
    HRESULT writeFactors(int fontScale, int reduction); // thousandths of a percent
    HRESULT growRow();
    bool isFitting = false;

    void dropCaches()
    {
        m_cache = {};
        m_looks = {};
    }

    std::vector<NumberingList> lists;
    void collectLists();

private:
    struct Cache {
        quint64 revision = 0;
        int slideNumber = 0;
        TextContent content;
        std::optional<std::vector<TextSpan>> runs;
    };
    struct Looks {
        quint64 revision = 0;
        quint64 tableRevision = 0;
        std::unique_ptr<Inheritance> inheritance;
        std::shared_ptr<const std::vector<LayoutParagraph>> paragraphs;
        std::unique_ptr<TextLayout> layout;
        double fontScale = 1; // that the layout was made with
        std::unique_ptr<TextLayout> prompt;
        std::unique_ptr<TextLayout> onSlide;
        TextLayoutInput laidOut;
        int slideNumber = 0;
    };
    int slideNumber() const { return numberOf(owner.page()); }
    static int numberOf(const SlideBase& page); // 0 for masters and layouts
    Looks& looks() const;

    mutable Cache m_cache;
    mutable Looks m_looks;
};

// The look of the characters at a paragraph's end; for an empty one the look that typed text will take.
pugi::xml_node endFormatOf(const TextParagraph& paragraph);

} // namespace text
