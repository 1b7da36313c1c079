// One style on its way onto a text: what is known of the box, the style's shapes on its slide, and the steps between.
#pragma once

#include "zenpando/textbox/styles/item_marks.h"
#include "zenpando/textbox/styles/style_procedures.h"

#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QColor>

#include <functional>

class StyleRun
{
public:
    StyleRun(Shape& box, _Slide& slide, TemplateType type, const StyleRequest& request);
    HRESULT run(SlideBase& styleSlide);

private:
    static constexpr double twipsPerPoint = 20;

    static HRESULT firstFailure(std::initializer_list<std::function<HRESULT()>> steps);
    bool hasItemMarks() const
    {
        return m_type == TemplateType::AiIcon || m_type == TemplateType::NumberIcon || m_type == TemplateType::AiIcon2;
    }
    bool hadDividers() const { return m_formerType == TemplateType::Icon; } // on lines that were made for them
    Shape& main() const { return *m_style.main; }
    text::TextBody& words() const { return *main().drawing().textBody(); }

    HRESULT procedure();
    HRESULT takeText();
    bool hasFilledGaps() const;
    HRESULT keepReadable();
    HRESULT keepReadableOnOwnGround();
    HRESULT animateAgain();
    HRESULT stampStyledTextbox();

    // Texts with ornaments.
    HRESULT textAndAccessories();
    HRESULT fitFrameToTitle();
    HRESULT widenMargins(double more);
    HRESULT leaveSpareToWords();
    HRESULT shrinkIntoRoom();
    HRESULT addTranslation();
    HRESULT setParagraphIconsAside();
    HRESULT placeParagraphIcons();

    // Lists with marks.
    std::vector<TextPoint> pointsOfList() const;
    HRESULT marksBesideItems();
    HRESULT iconsBesideOwnText();
    double besideMarks(double width) const;
    HRESULT placeList(Shape& list, const QRectF& target, const MarkSize& mark);
    HRESULT keepLinesWhole(const QRectF& target, const MarkSize& mark);
    HRESULT addMarks(const Shape& list, const std::vector<TextPoint>& points, const MarkSize& mark);

    Shape& m_box;
    _Slide& m_slide;
    const TemplateType m_type;
    const TemplateType m_formerType;
    const StyleRequest& m_request;
    TextboxPlace m_place;
    const QColor m_ground; // behind the words, before there was any style
    const bool m_hadGround; // of the former style's
    const QString m_titleColor; // the user's, see StyleTag
    const double m_size;
    StyleShapes m_style;
    ShapeList m_paragraphIcons;
    ShapeList m_marks; // one for each point
    bool m_hasFilledGaps = false;
    double m_spare = 0; // beside a title of one line, for other fonts
    const QStringList m_formerParagraphs;
};
