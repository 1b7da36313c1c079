/*
 * Gives a theme to the chosen slides but spares those whose layout holds a shape tagged "#fgm#";
 * these keep their layout, which is copied to the theme's master. The slides are sorted in
 * prepareSlides(), which notes the spared ones by master and layout, and finishDesigns() works
 * through these notes once the theme's design is known. If no slide is left to change, the design
 * is imported alone, and the overrides test m_slideIndexes for that case. The class with a window
 * adds only signal connections and the progress bar around the same course.
 */
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/oneclick/ithemeschedule.h"

#include <algorithm>

using namespace slide_theme;

namespace theme
{

namespace
{

const QString logTag = QStringLiteral("zenpando customApplyTheme");

bool hasShapeTagged(SlideBase& page, const QString& name, const QString& value)
{
    return std::ranges::any_of(page.shapes().range(), [&](Shape* shape) { return shape->tags().value(name) == value; });
}

bool hasFgmShape(CustomLayout* layout)
{
    return hasShapeTagged(*layout, TagKey::beautifyFlag, QStringLiteral("#fgm#"));
}

// The shape that says so is taken off the masters whenever slides are moved onto standard layouts.
bool isThemeMaster(_Master& master)
{
    return hasShapeTagged(master, TagKey::templateSubcategory, TagKey::themeSubcategoryValue) ||
           master.tags().value(TagKey::templateSubcategory) == TagKey::themeSubcategoryValue;
}

} // namespace

HRESULT KxCustomApplyTheme::prepareSlides(const QVariantMap& theme)
{
    // Without slides the base class's handling of the downloaded template is bypassed, so the
    // colours are taken from the theme here.
    const HRESULT code = updateSlideIndexes();
    if (m_slideIndexes.empty())
        m_colors = theme.value("color").toMap();
    return code;
}

// Splits the chosen slides in two. Of indexes 0, 2 and 5, with the slide at 2 on a tagged layout,
// 0 and 5 stay in m_slideIndexes, still ascending, and the other is noted under its layout's id.
// Slides without a layout or master drop out of both.
HRESULT KxCustomApplyTheme::updateSlideIndexes()
{
    m_masterLayouts.clear();
    m_preservedMasters.clear();
    std::vector<int> kept;
    for (const int index : m_slideIndexes) {
        const _Slide* slide = presentation()->slides().item(index + 1);
        const _Master* master = slide->layout() ? slide->master() : nullptr;
        if (!master)
            continue;
        // Keeps the design from going away when its slides leave it. Only masters preserved here
        // are noted, so that handleDesign() doesn't undo a setting that was there before.
        if (!master->design()->preserved()) {
            if (const HRESULT code = master->design()->setPreserved(true); failed(code))
                return code;
            m_preservedMasters.insert(master->id());
        }
        // The entry is made even if no slide of this master is spared: finishDesigns() visits just
        // the masters that have one.
        SlidesByLayout& spared = m_masterLayouts[master->id()];
        if (hasFgmShape(slide->layout()))
            spared.insert(slide->layout()->id(), slide->id());
        else
            kept.push_back(index);
    }
    setSlideIndexes(kept);
    return S_OK;
}

void KxCustomApplyTheme::onTemplateDownloaded(int templateId, const TemplataData& file)
{
    if (!m_slideIndexes.empty())
        return KxApplyTheme::onTemplateDownloaded(templateId, file);
    // No controller runs in this case, so the design is imported directly and the end of the
    // slides is announced by hand.
    m_templateDesign = presentation() ? file.importDesign(*presentation()) : nullptr;
    if (!m_templateDesign)
        return fail(logTag, QStringLiteral("handle CloudeTemplate load Design Error"));
    m_templateDesign->setPreserved(false);
    onAllSlideFinished();
}

void KxCustomApplyTheme::applyTemplatePresentation()
{
    // With no slides there is nothing to search, and m_templateDesign was already set by the
    // import.
    if (!m_slideIndexes.empty())
        KxApplyTheme::applyTemplatePresentation();
}

HRESULT KxCustomApplyTheme::finishDesigns()
{
    if (!m_templateDesign) { // one that no slide has kept is free by now
        KxLoggerLite::writeError(logTag, QStringLiteral("Design After Change Theme Is Null"));
        return E_FAIL;
    }
    // A list of its own, since handleDesign() may remove designs during the loop.
    const std::vector<_Master*> masters = presentation()->designs().masters();
    for (auto master = masters.rbegin(); master != masters.rend(); ++master)
        if (m_masterLayouts.contains((*master)->id()))
            handleDesign(**master);
    return KxApplyTheme::finishDesigns();
}

void KxCustomApplyTheme::handleDesign(_Master& master)
{
    const bool isTemplate = isThemeMaster(master);
    // Where that fails the slides stay on the design that they have.
    presentation()->transactionTool().change([&] { return carryLayouts(master, isTemplate); });

    Design& design = *master.design();
    // The mark is withdrawn only after the layouts are carried over; until then it protects the
    // design.
    if (m_preservedMasters.erase(master.id()) > 0)
        design.setPreserved(false);
    // A design goes only if it is a theme's, is not preserved, has no users and holds no tagged
    // layout. If carrying failed, the tagged layouts are still there and keep it.
    if (isTemplate && !design.preserved() && !master.isUsed() && std::ranges::none_of(master.layouts(), hasFgmShape))
        design.remove();
}

HRESULT KxCustomApplyTheme::carryLayouts(_Master& master, bool isTemplate)
{
    const SlidesByLayout& spared = m_masterLayouts[master.id()];
    // Runs over a copy of the list, because layouts are removed on the way. Besides the layouts of
    // spared slides, a theme master's unused tagged layouts are carried too.
    for (CustomLayout* layout : std::vector(master.layouts())) {
        const QList<int> slideIds = spared.values(layout->id());
        // One that only slides use which were not chosen stays theirs.
        if (slideIds.isEmpty() && !(isTemplate && hasFgmShape(layout) && !layout->isUsed()))
            continue;
        CustomLayout* copy = layout->copyTo(m_templateDesign->master(), -1);
        if (!copy)
            return E_FAIL;
        // Any failure ends the whole carrying, and the change around it takes back the copies made
        // so far.
        for (const int id : slideIds) {
            _Slide* slide = presentation()->findSlideById(id);
            if (const HRESULT code = slide ? slide->setLayoutOnly(*copy) : E_FAIL; failed(code))
                return code;
        }
        // Slides that were not chosen may still use the layout: if three use it and two are
        // spared, those two move to the copy and the original stays for the third. A master's last
        // layout is left in place.
        if (!layout->isUsed() && master.layoutCount() > 1)
            layout->remove();
    }
    return S_OK;
}

KxCustomApplyThemeWithUi::KxCustomApplyThemeWithUi(_Presentation* presentation, const std::vector<int>& slideIndexes,
                                                   const ApplyThemeOptions& options)
    : KxCustomApplyTheme(presentation, slideIndexes, options)
    , m_schedule(createThemeSchedule(0))
{
    // The schedule is the context of the connections that capture it, so they end with it and
    // never call a deleted window.
    IThemeSchedule* schedule = m_schedule.get();
    connect(schedule, &IThemeSchedule::canceled, this, &KxApplyTheme::onCancelApply);
    connect(this, &KxApplyTheme::addSchedulePercent, schedule, [=](int slides) { schedule->addPercent(slides); });
    connect(this, &KxApplyTheme::updateScheduleExternPercent, schedule, &IThemeSchedule::updateExternPercent);
    connect(this, &KxApplyTheme::switchFontPercent, schedule, &IThemeSchedule::switchFontProcess);
    connect(this, &KxApplyTheme::showSchedule, schedule, [=] { schedule->show(false); });
    const auto tellFailure = [this, schedule] {
        if (this->presentation())
            schedule->showFailed();
    };
    connect(this, &KxApplyTheme::failure, schedule, tellFailure);
    connect(this, &KxApplyTheme::downloadFailure, schedule, tellFailure);
    connect(this, &KxApplyTheme::applyThemeFinished, this, &KxCustomApplyThemeWithUi::onCloseSchedule);
}

KxCustomApplyThemeWithUi::~KxCustomApplyThemeWithUi() = default;

HRESULT KxCustomApplyThemeWithUi::apply(const QVariantMap& data, const QVariantMap& theme, qint64 startTime,
                                        const TemplataData* given, bool skipStandardLayout)
{
    constexpr int fontShare = 20; // percent of the bar
    const HRESULT code = KxCustomApplyTheme::apply(data, theme, startTime, given, skipStandardLayout);
    // Set up only once the base class has accepted the change, and from the slide list as it
    // stands then, which may be shorter than the one given to the constructor.
    if (succeeded(code))
        m_schedule->init(m_finishedSlides, qint64(m_slideIndexes.size()), fontShare);
    return code;
}

// Tied to applyThemeFinished(), which follows good and bad ends alike, so the window is closed
// after a failure was shown as well.
void KxCustomApplyThemeWithUi::onCloseSchedule()
{
    if (m_schedule->close())
        collectStay();
}

} // namespace theme
