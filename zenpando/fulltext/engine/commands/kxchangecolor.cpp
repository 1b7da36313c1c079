#include "zenpando/fulltext/engine/commands/kxchangecolor.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/fulltext/engine/commands/color_rebinding.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"
#include "zenpando/theme/colour/color_values.h"

using namespace BEAUTIFYDOCUMENT;

static const FullTextCommandItem<KxChangeColor> item("ChangeColor");

namespace
{

using Flag = KSlideThemeColorChanger::Flag;
constexpr int smartFlags = Flag::RecolourShapes | Flag::RecolourTexts | Flag::CorrectShapes | Flag::CorrectTexts;
constexpr int titleFlags = Flag::RecolourTitles | Flag::CorrectTitles;

// Blank templates that come with a ground of their own, which the new colours would not reach.
void colorGroundOfBlankTemplate(Design& design)
{
    static const QStringList templates{"20205081", "20205175", "20205176", "20187308"};
    const TemplateName name = templateOf(&design);
    if (name.category == "custom" && templates.contains(name.index))
        setBackgroundFillThemeColor(&design.master(), theme_color::Light2);
}

// Of the layout and the master. Their colours get names of a theme in which they may look quite different, and can't be
// compared from then on.
class WordsBehind
{
public:
    explicit WordsBehind(_Slide& former)
    {
        for (SlideBase* page = former.parentPage(); page; page = page->parentPage())
            m_before.push_back(hasOwnWords(*page) ? TextContrasts(*page) : TextContrasts());
    }

    HRESULT keepReadable(_Slide& slide) const
    {
        SlideBase* page = slide.parentPage();
        for (const TextContrasts& words : m_before) {
            if (const HRESULT code = page && !words.isNull() ? keepTextsReadable(*page, words) : S_OK; failed(code))
                return code;
            page = page ? page->parentPage() : nullptr;
        }
        return S_OK;
    }

private:
    std::vector<TextContrasts> m_before; // null without any
};

} // namespace

QVector<QColor> KxChangeColor::colors() const
{
    constexpr int schemeSize = 12;
    QVector<QColor> colors;
    for (const QString& name : parameters()["color"].toMap()["color_scheme"].toStringList())
        colors.append(QColor(name));
    return colors.size() == schemeSize ? colors : QVector<QColor>();
}

// Pages count the standard backgrounds from 1, with the two dark ones the other way round.
int KxChangeColor::backgroundMode() const
{
    constexpr int usualStyle = 2;
    const int style = parameters().value("style", usualStyle).toInt();
    return style == 3 ? BackgroundDark2 : style == 4 ? BackgroundDark1 : style - 1;
}

HRESULT KxChangeColor::change(CommandResult& result)
{
    const QVector<QColor> scheme = colors();
    if (!slide() || !controller() || !controller()->workingCopy() || scheme.isEmpty())
        return E_FAIL;
    // As the user has it: what the copy shares with slides before it has changed already.
    _Slide* source = controller()->workingCopy()->sourceSlide(result.slideIndex());
    _Slide& former = source ? *source : *slide();
    HRESULT named = source ? returnOwnColors(*slide()) : S_OK; // before they get other names
    if (succeeded(named) && !slide()->hasOwnColorScheme())
        named = nameByStrength(*slide(), former, scheme);
    if (succeeded(named) && !slide()->hasOwnColorScheme()) // its master may have changed for slides before it
        named = joinGroundGradient(*slide(), former, scheme);
    if (succeeded(named))
        named = joinEqualAccents(*slide(), former, scheme);
    if (succeeded(named) && slide()->colorScheme() != former.colorScheme()) // else the master's change sees to it
        named = nameByLightness(*slide(), former, scheme);
    if (failed(named))
        return named;
    SlideMemory before(*slide(), SlideMemory::Colors, source);
    const WordsBehind behind(former);
    const bool isSmart = parameters().value("smartChangeColor", true).toBool();
    const bool changesTitles = parameters().value("changeTitleColor", true).toBool();
    if (isSmart || changesTitles)
        if (const HRESULT code = rebindSlideColors(*controller(), *slide(), scheme[drawing::Color::Dark2], source);
            failed(code))
            return code;
    slide()->clearLockFlag();
    if (const HRESULT code = controller()->applyCopyDesign(*slide()); failed(code))
        return code;
    colorGroundOfBlankTemplate(*slide()->design());

    KSlideThemeColorChanger changer;
    changer.setFormerSlide(former);
    if (recognition() && recognition()->store)
        changer.setRecognitionContext(*recognition()->store);
    const int flags = Flag::ChangeMaster | (isSmart ? smartFlags : 0) | (changesTitles ? titleFlags : 0);
    HRESULT code = changer.applyThemeColors(slide(), scheme, flags, backgroundMode());
    if (!failed(code))
        code = behind.keepReadable(*slide());
    return failed(code) ? code : before.settle();
}
